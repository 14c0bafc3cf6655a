#pragma once

#include "base/Ref.h"

namespace cocos2d {

class Node;

// A change of a node over time. The action manager calls startWithTarget once, step every turn until isDone, then stop.
// What an action calls may stop it, even from inside its own update. Its target is then null, and a list of steps ends
// there.
class FiniteTimeAction : public Ref, public Clonable {
public:
    float getDuration() const { return mDuration; }
    Node* getTarget() const { return mTarget; }

    virtual void startWithTarget(Node* target) { mTarget = target; }
    virtual void stop() { mTarget = nullptr; }
    virtual bool isDone() const { return true; }
    virtual void step(float dt) {}
    virtual void update(float share) {} // 0 to 1
    FiniteTimeAction* clone() const override { return nullptr; }
    virtual FiniteTimeAction* reverse() const { return nullptr; }

protected:
    Node* mTarget = nullptr; // not retained: the manager holds it while the action runs
    float mDuration = 0;
};

// An action without length: done after its first step.
class ActionInstant : public FiniteTimeAction {
public:
    void step(float dt) override { update(1); }
};

class ActionInterval : public FiniteTimeAction {
public:
    bool initWithDuration(float seconds);
    void startWithTarget(Node* target) override;
    void step(float dt) override; // the first step counts as 0 seconds, whatever dt is
    bool isDone() const override { return !mFirstTick && mElapsed >= mDuration; }
    float getElapsed() const { return static_cast<float>(mElapsed); }

protected:
    double mElapsed = 0; // double, because sixty sixtieths added up as floats fall short of a second
    bool mFirstTick = true;
};

} // namespace cocos2d
