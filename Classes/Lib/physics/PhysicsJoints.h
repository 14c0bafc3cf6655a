#pragma once

#include "Lib/physics/PhysicsBase.h"

namespace cocos2d {
class PhysicsJointMotor;
}

namespace norv {

class PhysicsLook;

// Holds two bodies together. It waits while an end names an object that isn't there. An object that has left may come
// back.
class PhysicsConnection : public PhysicsBase {
public:
    void update(float dt) override;
    cocos2d::PhysicsBody* getBodyA() const; // the upper or first body; both bodies are null before they are joined
    cocos2d::PhysicsBody* getBodyB() const;

    // --- only for plug-ins: no part of the program calls these ---
    virtual bool isPin() const { return false; } // the two bodies turn about one point

protected:
    struct End {
        int id, subId, x, y;
    };
    PhysicsConnection(const PhysicsOrigin& origin, data::PhysicsPartData* part, const End& a, const End& b);
    void connect();
    virtual void join(const PhysicsHold& a, const PhysicsHold& b) = 0;
    virtual void showAt(cocos2d::Vec2 a, cocos2d::Vec2 b) = 0; // the present places of the ends

    PhysicsLook* mLook = nullptr; // a child
    bool mIsLate = false;         // bodies that are joined later than at first may have moved apart

private:
    const End mEnds[2];
    cocos2d::Vec2 mAnchors[2]; // on the bodies
};

class PhysicsPin : public PhysicsConnection {
public:
    static PhysicsPin* create(const PhysicsOrigin& origin, data::PhysicsPartData* part);
    bool isPin() const override { return true; }

protected:
    PhysicsPin(const PhysicsOrigin& origin, data::PhysicsPartData* part, const char* picture);
    void join(const PhysicsHold& a, const PhysicsHold& b) override;
    void showAt(cocos2d::Vec2 a, cocos2d::Vec2 b) override;
};

// A pin that turns the lower body against the upper one.
class PhysicsAxis : public PhysicsPin {
public:
    static PhysicsAxis* create(const PhysicsOrigin& origin, data::PhysicsPartData* part);
    void update(float dt) override;

protected:
    using PhysicsPin::PhysicsPin;
    void join(const PhysicsHold& a, const PhysicsHold& b) override;

private:
    void drive();
    cocos2d::RefPtr<cocos2d::PhysicsJointMotor> mMotor;
};

class PhysicsSpring : public PhysicsConnection {
public:
    static PhysicsSpring* create(const PhysicsOrigin& origin, data::PhysicsPartData* part);

protected:
    PhysicsSpring(const PhysicsOrigin& origin, data::PhysicsPartData* part);
    void join(const PhysicsHold& a, const PhysicsHold& b) override;
    void showAt(cocos2d::Vec2 a, cocos2d::Vec2 b) override;
};

} // namespace norv
