#pragma once

#include "Lib/object/Object.h"
#include "Lib/physics/PhysicsPlace.h"
#include "physics/PhysicsShape.h"

#include <vector>

namespace norv {

float getBodyPace(const Object* object); // units a second for each unit that the object moves in a frame

// What an object with physics settings holds besides its body.
struct Object::PhysicsState {
    static constexpr float farthest = 48; // units in a frame; a longer way is a leap, not a movement

    struct Role { // by the object's switches
        bool affects, isAffected, follows;
        bool operator==(const Role&) const = default;
    };
    static Role getRole(const Object* object);
    void build(Object* object); // gives the body the shapes and mass for the object's role

    Role role{}; // for which the body is built
    cocos2d::PhysicsMaterial material;
    std::vector<cocos2d::Rect> boxes; // the shapes of the body
    cocos2d::Vec2 ledTo;              // where the object last put its body
    bool isStepped = false;           // in this frame, the physics world finds anew what the body touches
    cocos2d::RefPtr<cocos2d::__Array> parts;
    cocos2d::RefPtr<cocos2d::Node> front, back;  // hold the parts
    std::vector<PhysicsPlace> places; // of removed parts
};

} // namespace norv
