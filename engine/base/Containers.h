#pragma once

#include "base/LineMemory.h"
#include "base/Ref.h"

#include <climits>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace cocos2d {

// Retained objects in order. An object may stand in the list more than once. Null is never added.
//
// A range-for walk goes by place and asks for the size at every step: elements added during the walk are reached, and
// removing elements never leads outside. The walk keeps the current element alive. A loop that removes the current or
// an earlier element skips the one that moves up; to reach every element, it walks snapshot().
class __Array : public Ref, public InLineMemory {
public:
    static __Array* create() { return static_cast<__Array*>((new __Array)->autorelease()); }

    void addObject(Ref* object);
    void insertObject(Ref* object, int index); // past the end: appended
    int count() const { return static_cast<int>(mObjects.size()); }
    Ref* getObjectAtIndex(int index) const { // null outside the range
        return index >= 0 && index < count() ? mObjects[index].get() : nullptr;
    }
    Ref* getLastObject() const { return getObjectAtIndex(count() - 1); }
    bool containsObject(const Ref* object) const { return getIndexOfObject(object) >= 0; }
    int getIndexOfObject(const Ref* object) const; // by identity; -1 when missing
    void removeObject(Ref* object);                // the first match
    void removeObjectAtIndex(int index);
    void removeAllObjects();
    std::vector<RefPtr<Ref>> snapshot() const { return mObjects; }

    class Iterator {
    public:
        Iterator(const __Array* array, int index) : mArray(array), mIndex(index) {}
        Ref* operator*() {
            mCurrent = mArray->getObjectAtIndex(mIndex);
            return mCurrent;
        }
        Iterator& operator++() {
            ++mIndex;
            return *this;
        }
        bool operator!=(const Iterator&) const { return mIndex < mArray->count(); }

    private:
        const __Array* mArray;
        int mIndex;
        RefPtr<Ref> mCurrent;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, 0}; }

private:
    std::vector<RefPtr<Ref>> mObjects;
};

// Retained objects under whole numbers or under texts (one kind for each dictionary), in the order of insertion.
// An object stored under a key that is present replaces the earlier one and stands LAST: document order, save order
// and "first match" all rest on this.
//
// Walks follow the rules of __Array.
class __Dictionary : public Ref, public InLineMemory {
public:
    struct Entry { // what a walk gives
        int key = 0;
        std::string text; // the key of a dictionary by text
        RefPtr<Ref> object;
    };

    static __Dictionary* create() { return static_cast<__Dictionary*>((new __Dictionary)->autorelease()); }
    __Dictionary();
    ~__Dictionary() override;

    void reserve(int count) { mPlaces.reserve(static_cast<size_t>(count)); }
    void setObject(Ref* object, int key);
    void setObject(Ref* object, std::string_view key);
    Ref* objectForKey(int key) const; // null when missing
    Ref* objectForKey(std::string_view key) const;
    void removeObjectForKey(int key);
    void removeObjectForKey(std::string_view key);
    void removeAllObjects();
    int count() const { return mCount; }
    __Array* allKeys() const;                            // a new array of boxed keys, in order
    unsigned int getChanges() const { return mChanges; } // differs after an object has come or gone

    class Iterator {
    public:
        Iterator(const __Dictionary* dictionary, size_t index);
        ~Iterator();
        Iterator(const Iterator&) = delete;
        Iterator& operator=(const Iterator&) = delete;
        const Entry& operator*(); // a copy, which stays valid while the loop changes the dictionary
        Ref* getObject() {        // the object without its key
            mCurrent.object = mDictionary->mPlaces[mIndex].object;
            return mCurrent.object;
        }
        Iterator& operator++();
        bool operator!=(const Iterator&) const { return mIndex < mDictionary->mPlaces.size(); }

    private:
        void passHoles();
        const __Dictionary* mDictionary;
        size_t mIndex;
        Entry mCurrent;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, 0}; }

private:
    struct Index; // made when a large dictionary is first searched; a small one is searched entry by entry
    size_t find(int key) const; // the key's place in the list, or the end of the list
    size_t find(std::string_view key) const;
    template<class Key, class HasKey>
    size_t findEntry(Key key, HasKey hasKey) const;
    void append(int key, std::string_view text, Ref* object);
    void remove(size_t place);
    void closeHoles();
    void buildIndex() const;
    void addToIndex(size_t place) const;

    struct Place {
        int key;
        RefPtr<Ref> object;
    };
    LineVector<Place> mPlaces;       // a removed entry leaves a place without object, a hole
    std::vector<std::string> mTexts; // the keys of a dictionary by text, place by place
    mutable std::unique_ptr<Index> mIndex;
    int mCount = 0;
    int mLargestKey = INT_MIN; // ever added: most lists grow by ascending ids, which need no search
    unsigned int mChanges = 0;
    bool mHasTextKeys = false;
    mutable int mWalks = 0; // while any walk is under way, holes stay
};

// Typed walks over the objects of a container; a null container is an empty one:
//     for (SceneData* scene : walk<SceneData>(project->getSceneList())) ...
template<class T, class Container>
class Walk {
public:
    explicit Walk(const Container* container) : mContainer(container ? container : empty()) {}

    class Iterator {
    public:
        explicit Iterator(const Container* container) : mIterator(container->begin()) {}
        T* operator*() {
            if constexpr (std::is_same_v<Container, __Array>) {
                return static_cast<T*>(*mIterator);
            } else {
                return static_cast<T*>(mIterator.getObject());
            }
        }
        Iterator& operator++() {
            ++mIterator;
            return *this;
        }
        bool operator!=(const Iterator& other) const { return mIterator != other.mIterator; }

    private:
        typename Container::Iterator mIterator;
    };
    Iterator begin() const { return Iterator(mContainer); }
    Iterator end() const { return Iterator(mContainer); }

private:
    static const Container* empty() {
        static const RefPtr<Container> container = Container::create();
        return container;
    }
    const Container* mContainer;
};

template<class T>
Walk<T, __Array> walk(const __Array* array) {
    return Walk<T, __Array>(array);
}
template<class T>
Walk<T, __Dictionary> walk(const __Dictionary* dictionary) {
    return Walk<T, __Dictionary>(dictionary);
}

// A typed retaining list.
template<class T>
class Vector {
public:
    void pushBack(T object) { mObjects.emplace_back(object); }
    size_t size() const { return mObjects.size(); }
    T at(size_t index) const { return mObjects.at(index).get(); }
    auto begin() const { return mObjects.begin(); }
    auto end() const { return mObjects.end(); }

private:
    std::vector<RefPtr<std::remove_pointer_t<T>>> mObjects;
};

} // namespace cocos2d
