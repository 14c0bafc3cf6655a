#pragma once

#include "base/Containers.h"
#include "graph/Action.h"

#include <functional>
#include <initializer_list>
#include <vector>

namespace norv {

// A step of a Sequence that waits until a function gives true. The function is called at most once between two updates.
class IfCallFunc : public cocos2d::ActionInstant {
public:
    static IfCallFunc* create(const std::function<bool()>& function);
    bool initWithFunction(const std::function<bool()>& function);
    bool execute(); // the answer
    bool result() const { return mResult; }
    void update(float share) override;
    IfCallFunc* clone() const override { return create(mFunction); }
    IfCallFunc* reverse() const override { return clone(); }

private:
    std::function<bool()> mFunction;
    bool mResult = false;
    bool mEvaluated = false;
};

// Runs actions one after the other and waits at each IfCallFunc until its answer is yes; no time passes meanwhile.
//
// It ends as soon as its last step begins, unless that is an IfCallFunc: a last step that takes time never runs. Clones
// share the steps. Game flow is written for both.
class Sequence : public cocos2d::ActionInterval {
public:
    template<class... More> // up to the first null
    static Sequence* create(cocos2d::FiniteTimeAction* first, More... more) {
        return createWithList({first, static_cast<cocos2d::FiniteTimeAction*>(more)...});
    }
    static Sequence* create(const cocos2d::Vector<cocos2d::FiniteTimeAction*>& actions);

    void startWithTarget(cocos2d::Node* target) override;
    void stop() override;
    void step(float dt) override;
    void update(float share) override;
    bool isDone() const override;
    Sequence* clone() const override;
    Sequence* reverse() const override { return clone(); }

private:
    struct Step {
        cocos2d::RefPtr<cocos2d::FiniteTimeAction> action;
        IfCallFunc* condition; // the action, when it is one
        float start = 0;       // shares of the whole duration
        float length = 0;
    };
    static Sequence* createWithList(std::initializer_list<cocos2d::FiniteTimeAction*> actions);
    static Sequence* createWithSteps(std::vector<Step> steps);
    static Step makeStep(cocos2d::FiniteTimeAction* action);
    bool init(std::vector<Step> steps);

    std::vector<Step> mSteps;
    int mCurrent = -1;
};

} // namespace norv
