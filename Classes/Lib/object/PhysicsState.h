#pragma once

#include "Lib/object/Object.h"
#include "physics/PhysicsShape.h"

#include <map>
#include <utility>
#include <vector>

namespace norv {

float getBodyPace(const Object* object); // units a second, for each unit of the way that its program takes in a frame

// What an object with physics settings has besides its body.
struct Object::PhysicsState {
    static constexpr float farthest = 48; // that a body is led in a frame; who gets farther was put there

    struct Place {
        cocos2d::Vec2 position; // engine coordinates
        float rotation;
    };

    struct Role { // by the object's switches
        bool affects, isAffected, follows;
        bool operator==(const Role&) const = default;
    };
    static Role getRole(const Object* object);
    void build(Object* object); // makes its body what its role asks for

    Role role{}; // for which the body is built
    cocos2d::PhysicsMaterial material;
    std::vector<cocos2d::Rect> boxes; // of which the body is made
    cocos2d::Vec2 ledTo;              // where the object has put its body last
    cocos2d::RefPtr<cocos2d::__Array> parts;
    cocos2d::RefPtr<cocos2d::Node> front, back;  // hold them
    std::map<std::pair<int, int>, Place> places; // of parts that are gone, by part id and place in the rope
};

} // namespace norv
