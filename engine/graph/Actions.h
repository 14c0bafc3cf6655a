#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"
#include "graph/Action.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <vector>

namespace cocos2d {

// Runs one action after the other. Actions that end within a turn are completed in order, and the next one gets the
// time left over in the same turn.
class Sequence : public ActionInterval {
public:
    static Sequence* create(const Vector<FiniteTimeAction*>& actions);
    static Sequence* create(std::initializer_list<FiniteTimeAction*> actions);
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float share) override;
    Sequence* clone() const override;

private:
    bool initWithActions(std::vector<RefPtr<FiniteTimeAction>> actions);

    std::vector<RefPtr<FiniteTimeAction>> mActions;
    std::vector<float> mEnds; // of each action, as a share of the whole duration
    size_t mCurrent = 0;
    bool mCurrentStarted = false;
};

// Runs all its actions at once and lasts as long as the longest.
class Spawn : public ActionInterval {
public:
    static Spawn* create(const Vector<FiniteTimeAction*>& actions);
    static Spawn* create(std::initializer_list<FiniteTimeAction*> actions);
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float share) override;
    Spawn* clone() const override;

private:
    bool initWithActions(std::vector<RefPtr<FiniteTimeAction>> actions);

    std::vector<RefPtr<FiniteTimeAction>> mActions; // shorter ones are extended to the longest
};

// Runs an action on another node than its own target.
class TargetedAction : public ActionInterval {
public:
    static TargetedAction* create(Node* target, FiniteTimeAction* action);
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float share) override;
    TargetedAction* clone() const override;

private:
    RefPtr<Node> mForcedTarget;
    RefPtr<FiniteTimeAction> mAction;
};

class DelayTime : public ActionInterval {
public:
    static DelayTime* create(float seconds);
    DelayTime* clone() const override { return create(mDuration); }
};

class CallFunc : public ActionInstant {
public:
    static CallFunc* create(std::function<void()> function);
    void update(float share) override;
    CallFunc* clone() const override { return create(mFunction); }

private:
    std::function<void()> mFunction;
};

class FadeTo : public ActionInterval {
public:
    static FadeTo* create(float seconds, uint8_t opacity);
    void startWithTarget(Node* target) override;
    void update(float share) override;
    FadeTo* clone() const override { return create(mDuration, mTo); }

protected:
    uint8_t mTo = 0;

private:
    uint8_t mFrom = 0;
};

struct FadeIn {
    static FadeTo* create(float seconds) { return FadeTo::create(seconds, 255); }
};
struct FadeOut {
    static FadeTo* create(float seconds) { return FadeTo::create(seconds, 0); }
};

class MoveBy : public ActionInterval {
public:
    static MoveBy* create(float seconds, const Vec2& distance);
    void startWithTarget(Node* target) override;
    void update(float share) override;
    MoveBy* clone() const override { return create(mDuration, mDistance); }

private:
    Vec2 mDistance;
    Vec2 mFrom;
    Vec2 mLast; // the place that this action gave the node last
};

} // namespace cocos2d
