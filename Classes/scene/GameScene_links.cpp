#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/SwitchVariableConditionData.h"
#include "data/TransitionData.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"
#include "manager/input/InputConditions.h"
#include "manager/input/InputManager.h"
#include "platform/Platform.h"
#include "scene/GameScene.h"

// Screens of the transition flow stand for scenes. The links that leave the screens of the current scene are looked at
// in every frame; the first one whose conditions hold leads to the next scene.

using namespace cocos2d;
using namespace norv::data;

namespace {

const TransitionFlowData* getFlow() {
    const ProjectData* project = norv::data::project();
    return project ? project->getTransitionFlow() : nullptr;
}

// --- conditions ---

// Whether the test holds for all elements of the list, or for any.
template<class List, class Test>
bool join(bool all, const List& list, const Test& test) {
    for (const auto element : list) {
        if (test(element) != all) return !all;
    }
    return all;
}

bool isNoInput() {
    // Before the first scene the player has had no chance to press anything.
    return GameManager::getInstance()->getPrevSceneId() == TransitionFlowData::start ||
           InputManager::getInstance()->isNoneInput(InputManager::anyPlayer);
}

bool isTimeOver(const FlowLinkData* link) {
    const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
    return scene && scene->getElapsedTime() * 300 > static_cast<float>(link->getTimeElapsed300());
}

bool areSwitchesSet(const FlowLinkData* link, bool all) {
    return join(
        all, walk<SwitchVariableConditionData>(link->getSwitchVariableConditionList()),
        [](const SwitchVariableConditionData* condition) { return GameManager::getInstance()->isMet(condition); });
}

// With "all" a link without conditions holds at once, with "any" it never does.
bool holds(const FlowLinkData* link) {
    const bool all = link->getChangeConditionType() == AllConditions;
    const std::initializer_list<bool> conditions = {
        link->getNoInput() ? isNoInput() : all,
        link->getUseInput() ? isInput(link->getInputConditionGroupList(), InputManager::anyPlayer, -1) : all,
        link->getSceneTerminated() ? GameManager::getInstance()->getNeedTerminateScene() : all,
        link->getTimeElapsed() ? isTimeOver(link) : all,
        link->getSwitchVariableChanged() ? areSwitchesSet(link, all) : all,
    };
    return join(all, conditions, [](bool condition) { return condition; });
}

} // namespace

void GameScene::updateCurSceneLinkDataList() {
    mCurSceneLinkDataList->removeAllObjects();
    mTargetSceneLinkDataIdx = -1;
    const TransitionFlowData* flow = getFlow();
    if (!flow) return;
    const auto leavesCurrentScene = [&](const FlowLinkData* link) {
        for (const FlowScreenData* screen : walk<FlowScreenData>(flow->getFlowScreenList())) {
            if (screen->getId() == link->getScreenId(FlowLinkData::left) && screen->getSceneMenuId() == mCurFlowSceneId)
                return true;
        }
        return false;
    };
    const auto leadsNowhere = [&](const FlowLinkData* link) {
        const FlowScreenData* target = flow->getFlowScreenData(link->getScreenId(FlowLinkData::reached));
        return target && target->getSceneMenuId() != TransitionFlowData::start &&
               !norv::Scene::exists(target->getSceneMenuId());
    };
    for (FlowLinkData* link : walk<FlowLinkData>(flow->getFlowLinkList())) {
        if (!leavesCurrentScene(link)) continue;
        if (leadsNowhere(link)) {
            cocos2d::logOnce("Link " + std::to_string(link->getId()) +
                             " of the transition flow leads to a scene that doesn't exist");
            continue;
        }
        int place = 0;
        for (const FlowLinkData* other : walk<FlowLinkData>(mCurSceneLinkDataList)) {
            if (other->getPriority() < link->getPriority()) break;
            ++place;
        }
        mCurSceneLinkDataList->insertObject(link, place);
    }
}

bool GameScene::checkSceneLinkCondition() {
    int index = -1;
    for (const FlowLinkData* link : walk<FlowLinkData>(mCurSceneLinkDataList)) {
        ++index;
        if (!holds(link)) continue;
        const FlowScreenData* target = getFlow()->getFlowScreenData(link->getScreenId(FlowLinkData::reached));
        if (!target) return false; // games rely on it: later links are not looked at
        GameManager::getInstance()->setNextSceneId(target->getSceneMenuId());
        mTargetSceneLinkDataIdx = index;
        mStartPointGroupIdx = link->getStartPointGroup();
        return true;
    }
    return false;
}
