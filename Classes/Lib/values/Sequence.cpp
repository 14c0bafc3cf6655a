#include "Lib/values/Sequence.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

// --- IfCallFunc ---

IfCallFunc* IfCallFunc::create(const std::function<bool()>& function) {
    auto* action = new IfCallFunc;
    return autoreleaseIf(action->initWithFunction(function), action);
}

bool IfCallFunc::initWithFunction(const std::function<bool()>& function) {
    mFunction = function;
    mResult = mEvaluated = false;
    return true;
}

bool IfCallFunc::execute() {
    if (mFunction && !mEvaluated) {
        mResult = mFunction();
        mEvaluated = true;
    }
    return mResult;
}

void IfCallFunc::update(float share) {
    ActionInstant::update(share);
    mEvaluated = false;
}

// --- Sequence ---

Sequence::Step Sequence::makeStep(FiniteTimeAction* action) { return {action, dynamic_cast<IfCallFunc*>(action)}; }

Sequence* Sequence::createWithList(std::initializer_list<FiniteTimeAction*> actions) {
    std::vector<Step> steps;
    for (FiniteTimeAction* action : actions) {
        if (!action) break;
        steps.push_back(makeStep(action));
    }
    return createWithSteps(std::move(steps));
}

Sequence* Sequence::create(const Vector<FiniteTimeAction*>& actions) {
    std::vector<Step> steps;
    for (const auto& action : actions) steps.push_back(makeStep(action));
    return createWithSteps(std::move(steps));
}

Sequence* Sequence::createWithSteps(std::vector<Step> steps) {
    auto* sequence = new Sequence;
    return autoreleaseIf(sequence->init(std::move(steps)), sequence);
}

bool Sequence::init(std::vector<Step> steps) {
    if (steps.empty()) return false;
    float duration = 0;
    for (const Step& step : steps) duration += step.action->getDuration();
    float before = 0;
    for (Step& step : steps) {
        if (duration <= 0) break;
        step.start = before / duration;
        step.length = step.action->getDuration() / duration;
        before += step.action->getDuration();
    }
    mSteps = std::move(steps);
    return initWithDuration(duration);
}

Sequence* Sequence::clone() const { return createWithSteps(mSteps); }

void Sequence::startWithTarget(Node* target) {
    if (!target) return;
    ActionInterval::startWithTarget(target);
    mCurrent = 0;
    mSteps[0].action->startWithTarget(target);
}

void Sequence::stop() {
    for (const Step& step : mSteps) step.action->stop();
    ActionInterval::stop();
}

bool Sequence::isDone() const {
    if (mCurrent != static_cast<int>(mSteps.size()) - 1) return false;
    const IfCallFunc* condition = mSteps[mCurrent].condition;
    return !condition || condition->result();
}

void Sequence::step(float dt) {
    if (mFirstTick) {
        mFirstTick = false;
        mElapsed = 0;
    } else {
        IfCallFunc* condition = mCurrent < 0 ? nullptr : mSteps[mCurrent].condition;
        if (condition && !condition->execute()) {
            condition->update(dt); // so that it is asked again in the next update
            return;
        }
        mElapsed += dt;
    }
    const double share = mElapsed > 0 ? mElapsed / mDuration : 0;
    update(static_cast<float>(std::min(share, 1.0)));
}

void Sequence::update(float share) {
    if (mCurrent < 0) return;
    for (;;) {
        const Step& step = mSteps[mCurrent];
        const float local = step.length != 0 ? (share - step.start) / step.length : 0;
        const bool takesTime = step.action->getDuration() != 0;
        // At share 1 every step is over, however its share was rounded.
        const bool over = !takesTime || share >= 1 || local >= 1;
        if (!over || (step.condition && !step.condition->execute())) {
            step.action->update(local);
            return;
        }
        step.action->update(1);
        if (!mTarget) return; // the step stopped this sequence
        if (mCurrent + 1 == static_cast<int>(mSteps.size())) return;
        mSteps[++mCurrent].action->startWithTarget(mTarget);
    }
}

} // namespace norv
