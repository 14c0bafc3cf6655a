#include "graph/Actions.h"

#include "graph/Node.h"

#include <algorithm>

namespace cocos2d {

namespace {

using ActionList = std::vector<RefPtr<FiniteTimeAction>>;

// Null when one of the actions can't be copied.
template<class Kind>
Kind* cloneList(const ActionList& actions) {
    Vector<FiniteTimeAction*> copies;
    for (const auto& action : actions) {
        FiniteTimeAction* copy = action->clone();
        if (!copy) return nullptr;
        copies.pushBack(copy);
    }
    return Kind::create(copies);
}

} // namespace

// --- ActionInterval ---

bool ActionInterval::initWithDuration(float seconds) {
    mDuration = seconds;
    return true;
}

void ActionInterval::startWithTarget(Node* target) {
    FiniteTimeAction::startWithTarget(target);
    mElapsed = 0;
    mFirstTick = true;
}

void ActionInterval::step(float dt) {
    if (!mFirstTick) mElapsed += dt;
    mFirstTick = false;
    update(mDuration > 0 ? static_cast<float>(std::min(1.0, mElapsed / mDuration)) : 1);
}

// --- Sequence ---

Sequence* Sequence::create(const Vector<FiniteTimeAction*>& actions) {
    Sequence* sequence = new Sequence;
    return autoreleaseIf(sequence->initWithActions({actions.begin(), actions.end()}), sequence);
}

Sequence* Sequence::create(std::initializer_list<FiniteTimeAction*> actions) {
    Sequence* sequence = new Sequence;
    return autoreleaseIf(sequence->initWithActions({actions.begin(), actions.end()}), sequence);
}

bool Sequence::initWithActions(ActionList actions) {
    mActions = std::move(actions);
    double duration = 0;
    for (const auto& action : mActions) duration += action->getDuration();
    double end = 0;
    for (const auto& action : mActions) {
        end += action->getDuration();
        mEnds.push_back(duration > 0 ? static_cast<float>(end / duration) : 0);
    }
    return !mActions.empty() && initWithDuration(static_cast<float>(duration));
}

void Sequence::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    mCurrent = 0;
    mCurrentStarted = false;
}

void Sequence::stop() {
    if (mCurrentStarted) mActions[mCurrent]->stop();
    mCurrentStarted = false;
    ActionInterval::stop();
}

void Sequence::update(float share) {
    while (mTarget && mCurrent < mActions.size()) {
        FiniteTimeAction* action = mActions[mCurrent];
        if (!mCurrentStarted) action->startWithTarget(mTarget);
        mCurrentStarted = true;
        const float start = mCurrent > 0 ? mEnds[mCurrent - 1] : 0;
        const float end = mEnds[mCurrent];
        if (share < end) {
            action->update((share - start) / (end - start));
            return;
        }
        action->update(1);
        if (!mTarget) return; // the step stopped all actions of this node
        action->stop();
        mCurrentStarted = false;
        ++mCurrent;
    }
}

Sequence* Sequence::clone() const { return cloneList<Sequence>(mActions); }

// --- Spawn ---

Spawn* Spawn::create(const Vector<FiniteTimeAction*>& actions) {
    Spawn* spawn = new Spawn;
    return autoreleaseIf(spawn->initWithActions({actions.begin(), actions.end()}), spawn);
}

Spawn* Spawn::create(std::initializer_list<FiniteTimeAction*> actions) {
    Spawn* spawn = new Spawn;
    return autoreleaseIf(spawn->initWithActions({actions.begin(), actions.end()}), spawn);
}

bool Spawn::initWithActions(ActionList actions) {
    float duration = 0;
    for (const auto& action : actions) duration = std::max(duration, action->getDuration());
    for (auto& action : actions) {
        // A wait is added behind a shorter action, so that its last update comes only once.
        const float rest = duration - action->getDuration();
        if (rest > 0) action = Sequence::create({action, DelayTime::create(rest)});
    }
    mActions = std::move(actions);
    return !mActions.empty() && initWithDuration(duration);
}

void Spawn::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    for (const auto& action : mActions) action->startWithTarget(target);
}

void Spawn::stop() {
    for (const auto& action : mActions) action->stop();
    ActionInterval::stop();
}

void Spawn::update(float share) {
    for (size_t i = 0; mTarget && i < mActions.size(); ++i) mActions[i]->update(share);
}

Spawn* Spawn::clone() const { return cloneList<Spawn>(mActions); }

// --- TargetedAction ---

TargetedAction* TargetedAction::create(Node* target, FiniteTimeAction* action) {
    TargetedAction* targeted = new TargetedAction;
    targeted->mForcedTarget = target;
    targeted->mAction = action;
    return autoreleaseIf(targeted->initWithDuration(action->getDuration()), targeted);
}

void TargetedAction::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    mAction->startWithTarget(mForcedTarget);
}

void TargetedAction::stop() {
    mAction->stop();
    ActionInterval::stop();
}

void TargetedAction::update(float share) { mAction->update(share); }

TargetedAction* TargetedAction::clone() const {
    FiniteTimeAction* action = mAction->clone();
    return action ? create(mForcedTarget, action) : nullptr;
}

// --- single steps ---

DelayTime* DelayTime::create(float seconds) {
    DelayTime* delay = new DelayTime;
    return autoreleaseIf(delay->initWithDuration(seconds), delay);
}

CallFunc* CallFunc::create(std::function<void()> function) {
    CallFunc* call = new CallFunc;
    call->mFunction = std::move(function);
    return autoreleaseIf(true, call);
}

void CallFunc::update(float share) {
    if (mFunction) mFunction();
}

FadeTo* FadeTo::create(float seconds, uint8_t opacity) {
    FadeTo* fade = new FadeTo;
    fade->mTo = opacity;
    return autoreleaseIf(fade->initWithDuration(seconds), fade);
}

void FadeTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    mFrom = target->getOpacity();
}

void FadeTo::update(float share) {
    mTarget->setOpacity(static_cast<uint8_t>(std::lround(mFrom + (mTo - mFrom) * share)));
}

MoveBy* MoveBy::create(float seconds, const Vec2& distance) {
    MoveBy* move = new MoveBy;
    move->mDistance = distance;
    return autoreleaseIf(move->initWithDuration(seconds), move);
}

void MoveBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    mFrom = mLast = target->getPosition();
}

void MoveBy::update(float share) {
    mFrom += mTarget->getPosition() - mLast; // other code may move the node, too
    mLast = mFrom + mDistance * share;
    mTarget->setPosition(mLast);
}

} // namespace cocos2d
