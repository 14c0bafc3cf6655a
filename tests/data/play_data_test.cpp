#include "data/ObjectData.h"
#include "data/TestGame.h"
#include "Lib/object/Object.h"

#include <gmock/gmock.h>

#include <array>
#include <cmath>
#include <limits>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using namespace norv::data;
using cocos2d::walk;
using testing::ElementsAre;

namespace {

const char* const cast = R"('switchList': [{'id': 10, 'name': 'Camera', 'initialValue': false, 'toBeSaved': true},
        {'id': 50, 'name': 'Door', 'toBeSaved': true}, {'id': 51, 'name': 'Blink', 'toBeSaved': false}],
    'variableList': [{'id': 60, 'name': 'Coins', 'initialValue': 3, 'toBeSaved': true},
        {'id': 61, 'name': 'Combo', 'initialValue': 1, 'toBeSaved': false}],
    'objectList': [{'id': 5, 'name': 'Cat', 'hp': 90, 'maxHp': 100, 'invincibleDuration300': 90, 'hitObjectGroupBit': 6,
            'variableList': [{'id': 2, 'name': 'Life', 'initialValue': 7, 'toBeSaved': true},
                {'id': 2005, 'name': 'Speed', 'initialValue': 1, 'toBeSaved': true}],
            'switchList': [{'id': 2001, 'name': 'Awake', 'toBeSaved': true}]},
        {'id': 6, 'name': 'Dog', 'hp': 10, 'maxHp': 10,
            'variableList': [{'id': 2007, 'name': 'Speed', 'initialValue': 2, 'toBeSaved': true}],
            'switchList': [{'id': 2009, 'name': 'Awake', 'toBeSaved': true}]}])";

// Saves as a slot does, in which only the text is kept.
std::string save(const PlayData* play) {
    rapidjson::Document document;
    const json::Value saved = play->saveData(document.GetAllocator());
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    EXPECT_TRUE(saved.Accept(writer)) << "the text would end in the middle";
    return text.GetString();
}

PlayVariableData* createVariable(int id, double value) {
    return PlayVariableData::create(VariableData::create(id, "", value, true, ""));
}

} // namespace

TEST(PlaySwitch, callsBackWhenItsValueChanges) {
    auto* data = PlaySwitchData::create(SwitchData::create(7, "", false, true, ""));
    std::vector<std::string> calls;
    const auto note = [&calls](int id, bool value, void* name) {
        calls.push_back(static_cast<const char*>(name) + std::to_string(id) + (value ? "on" : "off"));
    };
    char first[] = "a", second[] = "b";
    const int handle = data->registerChangeCallback(note, first);
    data->registerChangeCallback(note, second);
    EXPECT_FALSE(data->setValue(true));
    EXPECT_EQ(data->isState(), PlaySwitchData::TurnedOn);
    EXPECT_TRUE(data->setValue(true));
    EXPECT_EQ(data->isState(), PlaySwitchData::Unchanged);
    EXPECT_THAT(calls, ElementsAre("a7on", "b7on"));

    data->unregisterChangeCallback(handle);
    data->unregisterChangeCallback(99);
    data->setReadOnly(true);
    EXPECT_TRUE(data->setValue(false)) << "refused";
    data->setReadOnly(false);
    data->setValue(false);
    EXPECT_THAT(calls, ElementsAre("a7on", "b7on", "b7off"));
}

TEST(PlaySwitch, callbacksMayRemoveThemselvesAndEachOther) {
    auto* data = PlaySwitchData::create(SwitchData::create(7, "", false, true, ""));
    int calls = 0;
    data->registerChangeCallback(
        [&](int, bool, void*) {
            ++calls;
            data->unregisterChangeCallback(0);
            data->unregisterChangeCallback(1);
            data->registerChangeCallback([&](int, bool, void*) { calls += 100; }, nullptr);
        },
        nullptr);
    data->registerChangeCallback([&](int, bool, void*) { calls += 10; }, nullptr);
    data->setValue(true);
    EXPECT_EQ(calls, 1);
    data->setValue(false);
    EXPECT_EQ(calls, 101);
}

TEST(PlayVariable, aValueWrittenByOthersWinsOnceOverItsOwners) {
    auto* variable = createVariable(9, 5);
    variable->setType(PlayVariableData::ExternallyDriven);
    EXPECT_EQ(variable->setValue(7), 5);
    EXPECT_TRUE(variable->isExternalValue());
    EXPECT_EQ(variable->setExternalValue(3), 7);
    EXPECT_EQ(variable->getValue(), 7);
    variable->setReadOnly(true);
    variable->setExternalValue(3);
    EXPECT_EQ(variable->getValue(), 3) << "its owner writes it all the same";
}

TEST(PlayVariable, delayedWritesComeWhenTheirTimeHasPassed) {
    const struct {
        float delay;
        int updates;
    } cases[] = {{0, 1}, {0.05f, 4}};
    for (const auto& row : cases) {
        auto* variable = createVariable(60, 0);
        variable->requestValue(1, row.delay);
        int updates = 0;
        while (variable->getValue() == 0 && updates < 10) {
            variable->update(1 / 60.f);
            ++updates;
        }
        EXPECT_EQ(updates, row.updates);
    }
}

TEST(PlayVariable, fixesTheFrameOfItsObject) {
    TestGame game(createProject());
    auto* variable = createVariable(18, -1);
    const auto object = cocos2d::RefPtr<norv::Object>::adopt(new norv::Object);
    variable->setObject(object);
    variable->setValue(2.9);
    EXPECT_EQ(game.fixedFrame, 2);
    variable->setValue(std::numeric_limits<double>::quiet_NaN());
    EXPECT_EQ(game.fixedFrame, -1);
}

TEST(PlayData, definitionsOfTheProjectReplaceTheBuiltInOnes) {
    TestGame game(createProject(cast));
    PlayData* play = game.play;
    EXPECT_FALSE(play->getCommonSwitchData(10)->getValue());
    EXPECT_EQ(keysOf(play->getCommonSwitchList()), (std::vector<int>{1, 6, 7, 8, 9, 10, 11, 12, 13, 50, 51}));
    EXPECT_TRUE(play->getSwitchData(0, 13)->getReadOnly());
    EXPECT_EQ(play->getVariableData(0, 18)->getType(), PlayVariableData::ExternallyDriven);

    const PlayObjectData* cat = play->getObjectData(5);
    EXPECT_EQ(cat->getVariableDataByName("Life")->getValue(), 90) << "the object's settings know the HP";
    EXPECT_EQ(cat->getVariableDataByName("HP"), nullptr);
    EXPECT_EQ(game.project->getObjectData(5)->getVariableData(2)->getInitialValue(), 7) << "the project stays as it is";
    EXPECT_EQ(cat->getVariableDataByName("X")->getId(), 9u) << "the position, not the scaling";
    EXPECT_EQ(cat->getVariableData(17)->getValue(), 0.3);
    EXPECT_EQ(cat->getVariableData(1)->getValue(), 5);
    EXPECT_EQ(cat->getVariableList()->count(), 39);
    EXPECT_EQ(cat->getSwitchList()->count(), 12);
}

TEST(PlayObject, startsWithTheTicksOfItsDefinition) {
    const std::string ticks = "'slipOnSlope': true, 'afterimage': true, 'physicsSetting': {'physicsAffected': true,"
                              "'affectPhysics': true, 'followConnectedPhysics': true}";
    const struct {
        std::string members;
        std::vector<int> on;
    } cases[] = {
        {ticks + ", 'physicsSettingFlag': true", {7, 8, 9, 10, 11}},
        {ticks, {7, 11}},
        {ticks + ", 'switchList': [{'id': 7, 'name': 'Slip', 'initialValue': false}]", {11}},
    };
    for (const auto& [members, on] : cases) {
        TestGame game(createProject("'objectList': [{'id': 5, " + members + "}]"));
        std::vector<int> found;
        for (int id = 1; id <= 11; ++id) {
            if (game.play->getSwitchData(5, id)->getValue()) found.push_back(id);
        }
        EXPECT_EQ(found, on) << members;
    }
}

TEST(PlayObject, sharesTwoVariablesWithAllOfItsDefinition) {
    TestGame game(createProject(cast));
    PlayObjectData *one = game.addObject(5, 7), *two = game.addObject(5, 8);
    one->setInstanceCount(2);
    EXPECT_EQ(two->getInstanceCount(), 2);
    EXPECT_EQ(two->getVariableData(20), game.play->getVariableData(5, 20));
    EXPECT_EQ(two->getInstanceId(), 8);
    two->getVariableData(19)->setValue(9);
    EXPECT_EQ(two->getInstanceId(), 8) << "read-only";
    one->setInitControllerId(3);
    EXPECT_EQ(one->getControllerId(), 3);
    two->reset(true);
    EXPECT_EQ(two->getControllerId(), -1) << "the initial value was changed for one object only";
}

// Otherwise there would be two heroes in the next scene, and one key would move both. An object that notes its place in
// its first action would note 0.
TEST(PlayObject, resetsTheNumbersOfLivingInstancesOnlyWhenAsked) {
    TestGame game(createProject(cast));
    PlayObjectData* cat = game.addObject(5, 12);
    PlayVariableData* firstPlayer = game.play->getCommonVariableData(ProjectVariableInstance1);
    cat->setInstanceId(15);
    cat->setInstanceCount(3);
    cat->setPlayerId(2);
    cat->setParentObjectInstanceId(4);
    cat->getVariableData(ObjectVariableX)->forceValue(200);
    cat->setHp(1);
    firstPlayer->forceValue(15);
    const auto getLiving = [&] {
        return std::array{cat->getInstanceId(),
                          cat->getInstanceCount(),
                          cat->getPlayerId(),
                          cat->getParentObjectInstanceId(),
                          cat->getVariableData(ObjectVariableX)->getIntValue(),
                          firstPlayer->getIntValue()};
    };
    for (const bool keepsLiving : {true, false}) {
        game.play->reset(keepsLiving);
        cat->reset(keepsLiving);
        EXPECT_EQ(cat->getHp(), 90);
        EXPECT_EQ(getLiving(), keepsLiving ? (std::array{15, 3, 2, 4, 200, 15}) : (std::array{12, 0, 0, -1, 0, -1}));
    }
}

TEST(PlayObject, valuesAreBroughtBackIntoTheirBounds) {
    TestGame game(createProject(cast));
    PlayObjectData* cat = game.addObject(5, 7);
    const struct {
        int id;
        double written, adjusted;
    } cases[] = {{2, 150, 100}, {2, -3, 0}, {2, 50, 50}, {13, 2.5, 2.5}, {13, 6, 4}, {13, -1, 0}, {5, 999, 999}};
    for (const auto& row : cases) {
        cat->getVariableData(row.id)->setValue(row.written);
        cat->adjustData();
        EXPECT_EQ(cat->getVariableData(row.id)->getValue(), row.adjusted) << row.id << " at " << row.written;
    }
    game.play->getCommonVariableData(24)->setValue(130);
    game.play->adjustData();
    EXPECT_EQ(game.play->getCommonVariableData(24)->getValue(), 100);
}

TEST(PlayObject, theSingleInstanceIsAlwaysALivingObject) {
    TestGame game(createProject(cast));
    PlayVariableData* single = game.play->getVariableData(5, 21);
    single->setValue(4);
    game.play->adjustData();
    EXPECT_EQ(single->getValue(), 4) << "no object, no change";

    game.addObject(5, 2, RunningGame::MenuLayers);
    PlayObjectData* cat = game.addObject(5, 9);
    game.addObject(5, 6);
    game.play->adjustData();
    EXPECT_EQ(single->getValue(), 2) << "the smallest of all";
    single->setValue(4);
    cat->adjustData();
    EXPECT_EQ(single->getValue(), 6) << "the smallest on the object's own kind of layer";
    single->setValue(9);
    cat->adjustData();
    EXPECT_EQ(single->getValue(), 9);
}

TEST(PlayObject, countsTheObjectsThatLockOntoIt) {
    TestGame game(createProject(cast));
    PlayObjectData* cat = game.addObject(5, 7);
    cat->addLocking(3);
    cat->addLocking(3);
    cat->removeLocking(3);
    EXPECT_TRUE(cat->isLocked(3));
    EXPECT_FALSE(cat->isLocked(4));
    cat->removeLocking(3);
    EXPECT_FALSE(cat->getLock());
}

TEST(PlayObject, takesOverValuesWithTheSameName) {
    TestGame game(createProject(cast));
    PlayObjectData *cat = game.addObject(5, 7), *dog = game.addObject(6, 8);
    cat->getVariableData(2005)->setValue(20);
    cat->getSwitchData(2001)->setValue(true);
    cat->getSwitchData(1)->setValue(true);
    cat->getSwitchData(5)->setValue(true);
    cat->getSwitchData(5)->requestValue(false, 1);
    cat->setHp(33);
    dog->takeOverVariableList(cat);
    dog->takeOverSwitchList(cat);
    EXPECT_EQ(dog->getVariableData(2007)->getValue(), 20);
    EXPECT_TRUE(dog->getSwitchData(2009)->getValue());
    EXPECT_TRUE(dog->getSwitchData(1)->getValue());
    EXPECT_FALSE(dog->getSwitchData(5)->getValue()) << "nothing would turn it off";
    EXPECT_EQ(dog->getHp(), 33);
    EXPECT_EQ(dog->getInstanceId(), 8) << "read-only";
}

TEST(Save, comesBackTheSameAlsoTheSecondTime) {
    TestGame game(createProject(cast));
    PlayData* play = game.play;
    play->getCommonSwitchData(50)->setValue(true);
    play->getCommonSwitchData(51)->setValue(true);
    play->getCommonVariableData(60)->setValue(0.1 + 0.2);
    play->getCommonVariableData(61)->setValue(8);
    play->getCommonVariableData(19)->setValue(2);
    play->getObjectData(5)->setHp(std::numeric_limits<double>::quiet_NaN());
    play->getObjectData(6)->setInstanceCount(4);
    play->getObjectData(6)->setHitObjectGroupBit(3);
    const std::string saved = save(play);

    TestGame next(createProject(cast));
    std::string text = saved;
    for (int round = 1; round <= 2; ++round) {
        SCOPED_TRACE(round);
        next.play->getCommonVariableData(19)->setValue(round);
        next.play->loadData(Parsed(text), true, true, true);
        EXPECT_TRUE(next.play->getCommonSwitchData(50)->getValue());
        EXPECT_FALSE(next.play->getCommonSwitchData(51)->getValue()) << "not to be saved";
        EXPECT_EQ(next.play->getCommonVariableData(60)->getValue(), 0.1 + 0.2);
        EXPECT_EQ(next.play->getCommonVariableData(61)->getValue(), 1);
        EXPECT_EQ(next.play->getCommonVariableData(19)->getValue(), round) << "controllers stay where they are";
        const PlayObjectData* cat = next.play->getObjectData(5);
        EXPECT_TRUE(std::isnan(cat->getHp()));
        EXPECT_EQ(cat->getVariableData(9)->getType(), PlayVariableData::ExternallyDriven);
        EXPECT_TRUE(cat->getVariableData(1)->getReadOnly());
        const PlayObjectData* dog = next.play->getObjectData(6);
        EXPECT_EQ(dog->getInstanceCount(), 4);
        EXPECT_EQ(dog->getHitObjectGroupBit(), 3);
        EXPECT_EQ(dog->getVariableDataByName("HP"), dog->getVariableData(2)) << "still linked to its definition";
        text = save(next.play);
    }
    next.play->reset(false);
    EXPECT_EQ(next.play->getObjectData(6)->getHp(), 10);
}

TEST(Save, isLoadedIntoTheExistingRecords) {
    TestGame game(createProject(cast));
    PlaySwitchData* door = game.play->getCommonSwitchData(50);
    const PlayVariableData* hp = game.play->getObjectData(5)->getVariableData(2);
    door->setValue(true);
    PlaySwitchData* critical = game.play->getObjectData(5)->getSwitchData(5);
    critical->setValue(true);
    critical->requestValue(false, 1);
    const std::string saved = save(game.play);
    int changes = 0;
    door->registerChangeCallback([&changes](int, bool, void*) { ++changes; }, nullptr);
    door->setValue(false);
    door->requestValue(false, 0);
    game.play->getObjectData(5)->setHp(1);
    game.play->loadData(Parsed(saved), true, true, true);
    game.play->update(0);
    EXPECT_TRUE(door->getValue()) << "a write that waited belongs to the game that was left";
    EXPECT_EQ(changes, 1) << "a load is no change";
    EXPECT_FALSE(critical->getValue()) << "nothing would turn it off";
    EXPECT_EQ(hp->getValue(), 90);
    door->setValue(false);
    EXPECT_EQ(changes, 2);
}

TEST(Save, fitsAProjectThatHasChangedSince) {
    TestGame game(createProject(cast));
    game.play->loadData(Parsed(R"({'switchList': [{'id': 777, 'value': true}, 3], 'variableList': 5, 'objectList': [
        {'id': 5, 'variableList': [{'id': 2, 'value': 3}, {'id': 9, 'value': 40}, {'id': 19, 'value': 7}]},
        {'id': 99}]})"),
                        true, true, true);
    EXPECT_EQ(game.play->getCommonSwitchData(777), nullptr);
    EXPECT_EQ(game.play->getCommonVariableList()->count(), 23);
    const PlayObjectData* cat = game.play->getObjectData(5);
    EXPECT_EQ(cat->getHp(), 3);
    EXPECT_EQ(cat->getVariableData(2005)->getValue(), 1) << "new since the save";
    EXPECT_TRUE(cat->getVariableData(19)->getReadOnly());
    EXPECT_EQ(cat->getVariableData(9)->getType(), PlayVariableData::ExternallyDriven) << "writing X moves the object";
    EXPECT_EQ(cat->getHitObjectGroupBit(), 6);
    EXPECT_EQ(game.play->getObjectData(99)->getObjectData(), nullptr);
    EXPECT_EQ(game.play->getObjectData(99)->getHp(), 0);

    game.play->getObjectData(6)->setHp(4);
    game.play->loadData(Parsed("{'objectList': [{'id': 6}]}"), true, true, false);
    EXPECT_EQ(game.play->getObjectData(6)->getHp(), 4) << "objects were not asked for";
}
