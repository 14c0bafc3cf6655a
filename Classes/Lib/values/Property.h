#pragma once

#include "base/Ref.h"

#include <type_traits>
#include <vector>

// Fields of the run-time classes: the member and its accessors in one line. They are read many times per object and
// frame, so they are plain inline functions.
//
//     NORV_PROPERTY(int, LayerId, -1)       // mLayerId, getLayerId(), setLayerId()
//     NORV_RETAINED(norv::Player, Player)   // mPlayer retains what it holds; getPlayer(), setPlayer()
//     NORV_LIST(int, GroupList)             // mGroupList, a vector that its users fill in place; getGroupList()
//     NORV_VALUE(ObjectList, RiderList)     // the same for any type of value
//
// Types of retained fields may be declared only; the class then has its constructor and destructor in a .cpp file.
#define NORV_PROPERTY(Type, Name, Default)                                                                             \
public:                                                                                                                \
    Type const& get##Name() const { return m##Name; }                                                                  \
    void set##Name(Type const& value) { m##Name = value; }                                                             \
                                                                                                                       \
protected:                                                                                                             \
    Type m##Name = Default;

#define NORV_RETAINED(Type, Name)                                                                                      \
public:                                                                                                                \
    Type* get##Name() const { return m##Name.get(); }                                                                  \
    template<class T = Type> /* needs the complete type only where it is called */                                     \
    void set##Name(std::type_identity_t<T>* value) {                                                                   \
        m##Name = value;                                                                                               \
    }                                                                                                                  \
                                                                                                                       \
protected:                                                                                                             \
    cocos2d::RefPtr<Type> m##Name;

#define NORV_LIST(Type, Name) NORV_VALUE(std::vector<Type>, Name)

#define NORV_VALUE(Type, Name)                                                                                         \
public:                                                                                                                \
    Type& get##Name() { return m##Name; }                                                                              \
    const Type& get##Name() const { return m##Name; }                                                                  \
                                                                                                                       \
protected:                                                                                                             \
    Type m##Name;
