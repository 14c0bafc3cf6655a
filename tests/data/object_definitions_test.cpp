#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "data/Parsed.h"
#include "data/PhysicsPartData.h"
#include "data/ScriptObject.h"
#include "data/SwitchVariableData.h"

#include <gmock/gmock.h>

using namespace norv::data;
using cocos2d::walk;
using testing::ElementsAre;

namespace {

template<class Record>
std::vector<int> idsOf(const cocos2d::__Array* records) {
    std::vector<int> ids;
    for (Record* record : walk<Record>(records)) ids.push_back(static_cast<int>(record->getId()));
    return ids;
}

template<class Condition>
Condition* condition(const std::string& json) {
    return dynamic_cast<Condition*>(ObjectActionLinkConditionData::create(Parsed(json)));
}

} // namespace

TEST(LinkConditions, theTypeNumberDecidesWhichRecordIsMade) {
    for (int type : {0, 18, 25, 1000, 1234}) {
        auto* record = condition<ObjectActionLinkConditionData>("{'type': " + std::to_string(type) + "}");
        ASSERT_TRUE(record) << type;
        EXPECT_EQ(record->getType(), type);
        EXPECT_FALSE(record->getCondAnd()) << "An absent member is false, whatever a fresh record has";
    }
    for (int type : {-1, 26, 999})
        EXPECT_FALSE(condition<ObjectActionLinkConditionData>("{'type': " + std::to_string(type) + "}")) << type;
}

TEST(LinkConditions, directionsAreASetOrOneOldDirection) {
    using Near = ObjectActionLinkConditionObjectNearData;
    const struct {
        const char* members;
        int bits;
    } cases[] = {
        {"'directionBit': 6, 'direction': 3", 6},
        {"'direction': 3", 8},
        {"'direction': 77", 0},
        {"'distance': 1", 990},
    };
    for (const auto& expected : cases) {
        auto* near = condition<Near>(std::string("{'type': 7, 'objectNear': {") + expected.members + "}}");
        EXPECT_EQ(near->getDirectionBit(), expected.bits) << expected.members;
    }
}

TEST(LinkConditions, aScriptObjectMakesOneWithDefaultsForMissingMembers) {
    using Near = ObjectActionLinkConditionAttackAreaNearData;
    using Locked = ObjectActionLinkConditionLockedData;
    ScriptObject object("{id: 3, notFlag: true, 'objectTypeByType:': 3, distance: 2.9, attributeEqual: 5, "
                        "'lockedObjectTypeByType:': 1}");
    const auto* near = Near::create(object.context(), object.address());
    EXPECT_EQ(near->getType(), 6);
    EXPECT_EQ(near->getId(), 0u);
    EXPECT_TRUE(near->getCondAnd());
    EXPECT_FALSE(near->getNotFlag());
    EXPECT_EQ(near->getObjectGroup(), 2);
    EXPECT_EQ(near->getObjectId(), -1);
    EXPECT_EQ(near->getDirectionBit(), 990);
    EXPECT_EQ(near->getDistance(), 2);
    EXPECT_EQ(near->getAttributeEqual(), 1);
    EXPECT_EQ(Locked::create(object.context(), object.address())->getLockedObjectGroup(), 0);
}

TEST(ActionLinks, aConditionWithoutAndEndsItsGroup) {
    const auto groups = [](std::initializer_list<bool> joined) {
        std::string conditions;
        int id = 0;
        for (bool condAnd : joined) {
            conditions += ++id > 1 ? ", " : "";
            conditions += "{'id': " + std::to_string(id) + ", 'condAnd': " + (condAnd ? "true" : "false") +
                          ", 'operationKeyId': 1, 'triggerType': 0, 'directionBit': 0, 'directionInputType': 0, "
                          "'useKey': true, 'acceptFrameCount': 0}";
        }
        const auto* link = ObjectActionLinkData::create(Parsed("{'inputConditionList': [" + conditions + "]}"));
        std::vector<std::vector<int>> ids;
        for (auto* group : walk<cocos2d::__Array>(link->getInputConditionGroupList()))
            ids.push_back(idsOf<ObjectInputConditionData>(group));
        return ids;
    };
    using Groups = std::vector<std::vector<int>>;
    EXPECT_EQ(groups({true, true, false, true, false}), (Groups{{1, 2, 3}, {4, 5}}));
    EXPECT_EQ(groups({true, false, true}), (Groups{{1, 2}, {3}}));
    EXPECT_EQ(groups({}), Groups{});
}

TEST(ActionLinks, unusableConditionsAreLeftOut) {
    const auto* link =
        ObjectActionLinkData::create(Parsed("{'inputConditionList': [{'id': 1, 'useKey': true}], 'linkConditionList': "
                                            "[{'id': 1, 'type': 26}, 5, {'id': 2}]}"));
    EXPECT_EQ(link->getInputConditionList()->count(), 0);
    EXPECT_THAT(keysOf(link->getLinkConditionList()), ElementsAre(2));
    EXPECT_EQ(link->getLinkConditionGroupList().size(), 1u);
}

TEST(ObjectDefinitions, onlyLinksToActionsAreItsOwn) {
    const auto* object = ObjectData::create(Parsed(R"({'actionLinkList': [
        {'id': 1, 'typeIdPair': [[0, 3], [1, 7]]},
        {'id': 2, 'typeIdPair': [[0, 3], [0, 7]]},
        {'id': 3, 'actionIdPair': [4, 5]},
        {'id': 4, 'actionIdPair': [4]}]})"));
    EXPECT_THAT(keysOf(object->getActionLinkList()), ElementsAre(2, 3));
    EXPECT_EQ(object->getActionLinkData(2)->getPrevActionId(), 3);
    EXPECT_EQ(object->getActionLinkData(2)->getNextActionId(), 7);
}

TEST(ObjectDefinitions, actionsKeepTheirCommandsInOrder) {
    auto* object = ObjectData::create(Parsed(R"({'actionList': [{'id': 8, 'name': 'run', 'animActionId': 2,
        'animMotionId': 1, 'objCommandList': [{'id': 1, 'commandType': 34}, {'id': 2, 'commandType': 22},
        {'id': 3, 'commandType': 35}, {'id': 1, 'commandType': 7}]}]})"));
    ObjectActionData* action = object->getActionData(8);
    EXPECT_STREQ(action->getName(), "run");
    EXPECT_EQ(action->getAnimMotionId(), 2);
    EXPECT_EQ(action->getAnimDirectionId(), -1);
    EXPECT_THAT(keysOf(action->getObjCommandList()), ElementsAre(3, 1));
    EXPECT_TRUE(dynamic_cast<ObjectCommandLayerMoveData*>(action->getObjectCommandData(1)));
    EXPECT_FALSE(action->getObjectCommandData(2));
}

TEST(ObjectDefinitions, aCommonActionIsFoundWhileItsFlagIsSetAndItsLinksMayOutliveIt) {
    cocos2d::RefPtr<ObjectActionLinkData> link;
    {
        const cocos2d::AutoreleaseScope scope;
        auto* object = ObjectData::create(Parsed(
            "{'commonActionSettingFlag': true, 'commonActionSettingList': [{'id': 1, 'objAction': {'id': 9}}]}"));
        auto* common =
            static_cast<ObjectCommonActionSettingData*>(object->getCommonActionSettingList()->objectForKey(1));
        EXPECT_EQ(object->getActionData(9), common->getObjAction());
        object->setCommonActionSettingFlag(false);
        EXPECT_FALSE(object->getActionData(9));
        link = common->getObjActionLink();
        EXPECT_EQ(link->getCommonActionSettingData(), common);
    }
    EXPECT_FALSE(link->getCommonActionSettingData());
}

TEST(ObjectDefinitions, switchesAndVariablesAreSearchedThroughFoldersThatNeverMatch) {
    const auto* object = ObjectData::create(Parsed(R"({'variableList': [
        {'id': 1, 'name': 'speed', 'folder': true, 'children': [{'id': 5, 'name': 'x'}, {'id': 1, 'name': 'y'}]},
        {'id': 2, 'name': 'speed'}, {'id': 3, 'name': 'x'}]})"));
    EXPECT_STREQ(object->getVariableData(1)->getName(), "y");
    EXPECT_EQ(object->getVariableDataByName("speed")->getId(), 2u);
    EXPECT_EQ(object->getVariableDataByName("x")->getId(), 5u);
    EXPECT_FALSE(object->getVariableData(7));
    EXPECT_THAT(idsOf<VariableData>(object->getVariableArray()), ElementsAre(5, 1, 2, 3));
}

TEST(ObjectDefinitions, aFolderHoldsObjectsAndNothingElse) {
    const auto* folder = ObjectData::create(Parsed(
        "{'id': 1, 'folder': true, 'hp': 5, 'actionList': [], 'children': [{'id': 2}, {'id': 3, 'folder': true}]}"));
    EXPECT_THAT(keysOf(folder->getChildren()), ElementsAre(2, 3));
    EXPECT_FALSE(folder->getActionList());
    EXPECT_EQ(folder->getHp(), 0);
    EXPECT_FALSE(static_cast<ObjectData*>(folder->getChildren()->objectForKey(2))->getChildren());
}

TEST(ObjectDefinitions, parametersOfAllAges) {
    const auto* older = ObjectData::create(Parsed(R"({'initialAttack': 5, 'winkDuration300': 30,
        'followIntervalByTime300': -12, 'fillAfterimageR': 300, 'useAnimationAfterimage': true,
        'disappearSettingFlag': true, 'disappearSetting': {'decrement': 1}})"));
    EXPECT_EQ(older->getMinAttack(), 5);
    EXPECT_EQ(older->getWinkInterval300(), 30);
    EXPECT_EQ(older->getFollowIntervalByTime300(), 0);
    EXPECT_EQ(older->getFillAfterimageR(), 44);
    EXPECT_EQ(older->getUseAnimationAfterimage(), 1);
    EXPECT_TRUE(older->getFallOnCollideWithWall());
    EXPECT_FALSE(older->getDisappearSetting()) << "Without its members there is no such setting";
    EXPECT_FALSE(older->getAdditionalDisplayList());
    EXPECT_EQ(older->getMoveRestrictionSettingList()->count(), 0);
}

TEST(ObjectDefinitions, settings) {
    const auto* object = ObjectData::create(Parsed(R"({
        'invincibleSettingList': [{'id': 1, 'objectSwitch': true, 'objectSwitchId': 4}],
        'damagedSettingList': [{'id': 1, 'filterEffect': {}}, {'id': 2, 'filterEffectFlag': true, 'filterEffect': {}}],
        'moveDispDirectionSetting': {'downOperationKeyId': 3, 'actionInfoList': [
            {'id': 1, 'actionId': 5, 'disabled': true}, {'id': 2, 'actionId': 6}]},
        'disappearSetting': {'otherObjectDecrementHp': true, 'decrement': 1, 'targetObjectType': 0,
            'targetObjectGroup': 1, 'targetObjectId': 1, 'damageRange': 1, 'cameraRangeAdjust': 0,
            'objCommandList': [{'id': 1, 'commandType': 10}]}})"));
    const auto setting = [](auto* list, int id) { return list->objectForKey(id); };
    const auto* invincible = static_cast<ObjectInvincibleSettingData*>(setting(object->getInvincibleSettingList(), 1));
    EXPECT_TRUE(invincible->getFilterEffect());
    EXPECT_EQ(invincible->getObjectSwitchId(), 4);
    const auto damaged = [&](int id) {
        return static_cast<ObjectDamagedSettingData*>(setting(object->getDamagedSettingList(), id))->getFilterEffect();
    };
    EXPECT_FALSE(damaged(1));
    EXPECT_TRUE(damaged(2));
    const auto* direction = object->getMoveDispDirectionSetting();
    EXPECT_EQ(direction->getDownOperationKeyId(), -1) << "The four keys come together or not at all";
    EXPECT_FALSE(direction->checkExistsActionInfo(5));
    EXPECT_TRUE(direction->checkExistsActionInfo(6));
    EXPECT_THAT(keysOf(object->getDisappearSetting()->getObjCommandList()), ElementsAre(1));
}

TEST(ObjectDefinitions, twoObjectsCollideWhenBothWantIt) {
    auto* player = ObjectData::create(Parsed("{'group': 0, 'collideWithObjectGroupBit': 4}"));
    auto* stone = ObjectData::create(Parsed("{'group': 2, 'collideWithObjectGroupBit': 2}"));
    EXPECT_EQ(stone->getGroupBit(), 4);
    EXPECT_TRUE(player->isCollideWithObjectGroup(2));
    EXPECT_FALSE(player->isCollideWith(stone));
    stone->setCollideWithObjectGroupBit(1);
    EXPECT_TRUE(player->isCollideWith(stone));
}
