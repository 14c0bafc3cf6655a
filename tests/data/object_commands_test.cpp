#include "data/ObjectCommands.h"
#include "data/Parsed.h"
#include "data/ScriptObject.h"

#include <gmock/gmock.h>

using namespace norv::data;

namespace {

template<class Record>
struct ClassOf;
template<class Record, class Value>
struct ClassOf<Value (Record::*)() const> {
    using type = Record;
};

// Reads a field by its getter from a record that is known to be of the getter's class.
template<auto getter>
double value(ObjectCommandData* command) {
    using Record = typename ClassOf<decltype(getter)>::type;
    return (static_cast<Record*>(command)->*getter)();
}

using Read = double (*)(ObjectCommandData*);

} // namespace

TEST(ObjectCommands, theTypeNumberDecidesWhichRecordIsMade) {
    const struct {
        const char* json;
        int type; // -1: no record
    } cases[] = {
        {"{}", 0},
        {"{'commandType': 6}", 6},
        {"{'commandType': 61}", 61},
        {"{'commandType': 1000}", 1000},
        {"{'commandType': 1234}", 1234},
        {"{'commandType': 14}", -1},
        {"{'commandType': 22}", -1},
        {"{'commandType': 62}", -1},
        {"{'commandType': 999}", -1},
        {"{'commandType': -1}", -1},
    };
    for (const auto& expected : cases) {
        const ObjectCommandData* command = ObjectCommandData::create(Parsed(expected.json));
        EXPECT_EQ(command ? command->getCommandType() : -1, expected.type) << expected.json;
    }
    auto* custom = dynamic_cast<ObjectCommandCustomData*>(ObjectCommandData::create(
        Parsed(R"({'id': 5, 'commandType': 1203, 'ignored': true, 'custom': {'customId': 7, 'valueJson': '[1]'}})")));
    ASSERT_TRUE(custom);
    EXPECT_EQ(custom->getId(), 5u);
    EXPECT_TRUE(custom->getIgnored());
    EXPECT_EQ(custom->getCustomId(), 7);
    EXPECT_STREQ(custom->getValueJson(), "[1]");
}

TEST(ObjectCommands, titles) {
    const auto title = [](int type) {
        return ObjectCommandData::getCommandTypeName(static_cast<ObjectCommandData::EnumObjCommandType>(type));
    };
    EXPECT_STREQ(title(2), "Generate Object");
    EXPECT_STREQ(title(61), "Show Controller Applet");
    EXPECT_STREQ(title(5000), "カスタム");
    for (int untitled : {-1, 6, 14, 62, 999}) EXPECT_STREQ(title(untitled), "") << untitled;
}

TEST(ObjectCommands, documentsOfAllAges) {
    using Move = ObjectCommandTemplateMoveData;
    using Message = ObjectCommandMessageShowData;
    using Movie = ObjectCommandMovieShowData;
    using Load = ObjectCommandFileLoadData;
    const struct {
        const char* json;
        Read read;
        double value;
    } cases[] = {
        // A missing member is 0, unless its field has a default. So is a member of the wrong type.
        {"{'commandType': 4}", value<&ObjectCommandObjectMoveData::getTargetObjectGroup>, 0},
        {"{'commandType': 4}", value<&ObjectCommandObjectMoveData::getConnectId>, -1},
        {"{'commandType': 11}", value<&ObjectCommandDisappearObjectRecoverData::getObjectId>, -1},
        {"{'commandType': 25, 'soundPlay': {'volume': '7', 'pan': 2.9}}", value<&ObjectCommandSoundPlayData::getVolume>,
         100},
        {"{'commandType': 25, 'soundPlay': {'volume': '7', 'pan': 2.9}}", value<&ObjectCommandSoundPlayData::getPan>,
         2},
        {"{'commandType': 53, 'menuHide': {}}", value<&ObjectCommandMenuHideData::getDisableObjects>, 1},
        // Older names of members.
        {"{'templateMove': {'nearPlayerLockedPlayerPrior': true}}", value<&Move::getNearObjectLockedObjectPrior>, 1},
        {"{'templateMove': {'nearPlayerLockedPlayerPrior': true, 'nearObjectLockedObjectPrior': false}}",
         value<&Move::getNearObjectLockedObjectPrior>, 0},
        {"{'commandType': 26, 'messageShow': {'priorityMostFront': true}}", value<&Message::getPriority>, 1},
        {"{'commandType': 26, 'messageShow': {'priorityMostFront': false}}", value<&Message::getPriorityType>, 1},
        {"{'commandType': 26, 'messageShow': {'priority': true, 'priorityType': 2}}", value<&Message::getPriority>, 1},
        {"{'commandType': 29, 'movieShow': {'priority': true, 'priorityMostFront': false}}", value<&Movie::getPriority>,
         1},
        {"{'commandType': 29, 'movieShow': {'priority': true, 'priorityMostFront': false}}",
         value<&Movie::getPriorityType>, 0},
        // A load without an effect always takes a second.
        {"{'commandType': 55, 'loadFile': {'effectType': 2, 'duration300': 60}}", value<&Load::getDuration300>, 60},
        {"{'commandType': 55, 'loadFile': {'effectType': -1, 'duration300': 60}}", value<&Load::getDuration300>, 300},
    };
    for (const auto& expected : cases)
        EXPECT_EQ(expected.read(ObjectCommandData::create(Parsed(expected.json))), expected.value) << expected.json;
}

TEST(ObjectCommands, scriptObjectsOfAllAges) {
    using Move = ObjectCommandObjectMoveData;
    using Attack = ObjectCommandAttackSettingData;
    using Speed = ObjectCommandGameSpeedChangeData;
    using Message = ObjectCommandMessageShowData;
    using Hide = ObjectCommandEffectRemoveData;
    const struct {
        const char* object;
        ObjectCommandData* (*create)(void* context, void* object);
        Read read;
        double value;
    } cases[] = {
#define CREATE(Class) [](void* context, void* object) -> ObjectCommandData* { return Class::create(context, object); }
        {"{commandType: 9, id: 3}", CREATE(Move), value<&Move::getCommandType>, 4},
        {"{commandType: 9, id: 3}", CREATE(Move), value<&Move::getId>, 0},
        {"{}", CREATE(Move), value<&Move::getTargetObjectGroup>, -1},
        {"{targetObjectType: 3}", CREATE(Move), value<&Move::getTargetObjectGroup>, 2},
        {"{targetObjectType: 3, targetObjectGroup: 7}", CREATE(Move), value<&Move::getTargetObjectGroup>, 7},
        {"{targetObjectType: 3, targetObjectGroup: '7'}", CREATE(Move), value<&Move::getTargetObjectGroup>, -1},
        {"{playerObject: false, enemyObject: true}", CREATE(Move), value<&Move::getExcludeObjectGroupBit>, 1},
        {"{enemyObject: false}", CREATE(Move), value<&Move::getExcludeObjectGroupBit>, 2},
        {"{}", CREATE(Move), value<&Move::getExcludeObjectGroupBit>, 0},
        {"{}", CREATE(Speed), value<&Speed::getTargetObjectGroup>, 0},
        {"{excludePlayerObject: true, excludeEnemyObject: true}", CREATE(Speed),
         value<&Speed::getExcludeObjectGroupBit>, 3},
        {"{playerAttackArea: false, enemyAttackArea: false}", CREATE(Attack), value<&Attack::getObjectGroupBit>, 3},
        {"{playerAttackArea: false}", CREATE(Attack), value<&Attack::getHitObjectFlag>, 1},
        {"{playerAttackArea: false, hitObjectFlag: false}", CREATE(Attack), value<&Attack::getHitObjectFlag>, 0},
        {"{'tileAttackArea:': false}", CREATE(Attack), value<&Attack::getTileGroupBit>, 1},
        {"{}", CREATE(Attack), value<&Attack::getHitTileFlag>, 0},
        {"{}", CREATE(Message), value<&Message::getTopBottomMargin>, 10},
        {"{priorityMostFront: true}", CREATE(Message), value<&Message::getPriority>, 1},
        {"{}", CREATE(Hide), value<&Hide::getTargettingType>, 5},
        {"{targetObjectType: 2}", CREATE(Hide), value<&Hide::getTargetObjectGroup>, 1},
#undef CREATE
    };
    for (const auto& expected : cases) {
        ScriptObject object(expected.object);
        EXPECT_EQ(expected.read(expected.create(object.context(), object.address())), expected.value)
            << expected.object;
    }
}

TEST(ObjectCommands, aSceneEffectNeedsItsFilter) {
    EXPECT_FALSE(ObjectCommandData::create(Parsed("{'commandType': 19, 'sceneEffect': {'layerIndex': 1}}")));

    ScriptObject plain("{layerIndex: 2}"), full("{filterEffect: {sepia: 5}}");
    auto* command = ObjectCommandSceneEffectData::create(plain.context(), plain.address());
    EXPECT_EQ(command->getLayerIndex(), 2);
    EXPECT_EQ(command->getFilterEffect()->getSepia(), 100);
    command = ObjectCommandSceneEffectData::create(full.context(), full.address());
    EXPECT_EQ(command->getFilterEffect()->getSepia(), 5);
    auto* onObject = ObjectCommandObjectFilterEffectData::create(full.context(), nullptr);
    EXPECT_EQ(onObject->getFilterEffect()->getSepia(), 100);
}

TEST(ObjectCommands, switchesAndVariablesToReset) {
    using Reset = ObjectCommandSwitchVariableResetData;
    const auto items = [](Reset* command) {
        std::vector<int> ids;
        for (auto* entry : cocos2d::walk<Reset::SwitchVariableData>(command->getSwitchVariableResetList()))
            ids.push_back(entry->getItemId());
        return ids;
    };
    using testing::ElementsAre;
    EXPECT_THAT(items(Reset::create(Parsed("{'switchVariableReset': [{'itemId': 4}, {'itemId': 2}]}"))),
                ElementsAre(4, 2));
    ScriptObject list("[{itemId: 4}, 7]"), object("{itemId: 4}");
    EXPECT_THAT(items(Reset::create(list.context(), list.address())), ElementsAre(4, -1));
    EXPECT_FALSE(Reset::create(object.context(), object.address()));
}

TEST(ObjectCommands, aScriptIsTakenInTheLanguageThatRuns) {
    using Change = ObjectCommandSwitchVariableChangeData;
    const std::string texts = "'assignScript': 'a', 'javaScript': 'j'";
    EXPECT_STREQ(Change::create(Parsed("{'switchVariableChange': {" + texts + "}}"))->getAssignScript(), "a");
    EXPECT_STREQ(
        Change::create(Parsed("{'switchVariableChange': {'useCoffeeScript': true, " + texts + "}}"))->getAssignScript(),
        "j");
    ScriptObject number("{assignScript: 5}"), none("{}");
    EXPECT_STREQ(Change::create(number.context(), number.address())->getAssignScript(), "5");
    EXPECT_STREQ(Change::create(none.context(), none.address())->getAssignScript(), "");
}
