#include "data/DatabaseData.h"
#include "data/ObjectData.h"
#include "data/SceneData.h"
#include "data/TestGame.h"
#include "flow/FlowGame.h"
#include "platform/Platform.h"

#include <gmock/gmock.h>

using namespace norv::data;
using cocos2d::walk;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(Project, missingSettingsHaveTheirDefaults) {
    auto* project = createProject("'windowMagnification': 3, 'displayMousePointer': 'wrong'");
    EXPECT_EQ(project->getPlayerCount(), 1);
    EXPECT_TRUE(project->getDisplayMousePointer());
    EXPECT_TRUE(project->getMultithreading());
    EXPECT_EQ(project->getWallDetectionOverlapMargin(), 0.6f);
    EXPECT_EQ(project->getLoadingSceneId(), -1);
    EXPECT_EQ(project->getInitWindowMagnification(), 3);
    EXPECT_STREQ(project->getGameIcon(), "");
    EXPECT_EQ(project->getSceneList()->count(), 0);
}

TEST(Project, isRefusedWithoutRequiredMembers) {
    std::string log;
    cocos2d::setLogReceiver([&log](const std::string& line) { log += line; });
    for (const char* broken : {"'tileWidth': 0", "'screenHeight': null", "'screenWidth': 16385", "'transitionFlow': 5",
                               "'transitionPortalList': {}", "'playerCharacter': null"}) {
        log.clear();
        EXPECT_EQ(createProject(broken), nullptr) << broken;
        const std::string member = std::string(broken).substr(1, std::string(broken).find(':') - 2);
        EXPECT_THAT(log, HasSubstr(member));
    }
    EXPECT_EQ(ProjectData::create(Parsed("[]"), ""), nullptr);
    cocos2d::setLogReceiver(nullptr);
}

// Authors search the document for the text of the line.
TEST(Project, mistakesAreToldWithTheirPlace) {
    const std::string flowToNowhere =
        "'transitionFlow': {'flowScreenList': [{'id': 0, 'scene': true, 'sceneMenuId': -1}],"
        "'flowLinkList': [" +
        link(6, 0, 33) + "]}";
    const struct {
        const char* members;
        const char* line;
    } cases[] = {
        {"'playerCount': '2'", R"("playerCount": "2" should be a number)"},
        {"'objectList': [{'id': 3, 'name': 'Hero', 'hp': '3'}]",
         R"(objectList 3 "Hero": "hp": "3" should be a number)"},
        {"'objectList': [{'id': 3, 'operatable': 1}]", R"(objectList 3: "operatable": 1 should be true or false)"},
        {"'objectList': [{'id': 3, 'memo': 5}]", R"(objectList 3: "memo": 5 should be a text)"},
        {"'objectList': [{'id': 3, 'hp': 3000000000}]", R"(objectList 3: "hp": 3000000000 is too large)"},
        {"'objectList': [{'id': 3, 'actionList': {}}]", R"(objectList 3: "actionList" should be a list: [...])"},
        {"'objectList': [{'id': 3, 'folder': true, 'children': [7]}]",
         "objectList 3, children[0]: 7 can't be used and is left out"},
        {"'objectList': [{'id': 3, 'initialActionId': 9, 'actionList': [{'id': 1}]}]",
         R"(objectList 3: "initialActionId": 9 leads nowhere)"},
        {"'objectList': [{'id': 3, 'actionList': [{'id': 1, 'name': 'Run', 'objCommandList': "
         "[{'id': 4, 'commandType': 29, 'wait': {'duration300': []}}, {'id': 5, 'commandType': 22}]}]}]",
         R"(objectList 3, actionList 1 "Run", objCommandList 5 can't be used and is left out)"},
        {"'objectList': [{'id': 3, 'actionList': [{'id': 1}], 'actionLinkList': [{'id': 2, 'actionIdPair': [1, 8]}]}]",
         "objectList 3, actionLinkList 2 joins an action that isn't there"},
        {"'sceneList': [{'id': 2, 'layer1': {'tile': {'3;4': {}}}}]",
         R"(sceneList 2, layer1, tile: "3;4" is left out: its name should be a column and a row, such as "3,12")"},
        {"'objectList': [{'id': 3, 'name': 'Moss'}, {'id': 3, 'name': 'Moth'}]",
         R"(objectList 3 "Moth" has the same id as another one)"},
        {"'objectList': [{'id': 3}, {'id': 4, 'folder': true, 'children': [{'id': 3}]}]",
         "objectList 4, children 3 has the same id as another one"},
        {"'objectList': [{'id': 3, 'actionLinkList': [{'id': 2, 'actionIdPair': [1, 1]}, {'id': 2, 'actionIdPair': "
         "[1, 1]}]}]",
         "objectList 3, actionLinkList 2 has the same id as another one"},
        {"'objectList': [{'id': 3, 'horizontalMov': 4}]",
         R"(objectList 3: "horizontalMov": 4 should be called "horizontalMove")"},
        {"'objectlist': [{'id': 3}]", R"("objectlist" should be called "objectList")"},
        {"'objectList': [{'id': 3, 'colour': 1, 'leftMoveKyeId': 11}]",
         R"(objectList 3: "leftMoveKyeId": 11 should be called "leftMoveKeyId")"},
        {"'inputMapping': {'inputMappingList': [{'id': 1, 'keyId': 40}], 'operationKeyList': [{'id': 41}]},"
         "'objectList': [{'id': 3, 'upMoveKeyId': 40, 'downMoveKeyId': 41, 'leftMoveKeyId': 11, 'rightMoveKeyId': 42}]",
         R"(objectList 3: "rightMoveKeyId": 42 leads nowhere)"},
        {"'sceneList': [{'id': 2, 'initialMenuLayerId': 2}, {'id': 99999999, 'layer1': {}}]",
         R"(sceneList 2: "initialMenuLayerId": 2 leads nowhere)"},
        {"'sceneList': [{'id': 2, 'tileset': [55]}]", "sceneList 2, tileset[0]: 55 leads nowhere"},
        {"'objectList': [{'id': 3, 'actionList': [{'id': 1}]}, {'id': 4, 'actionList': [{'id': 2}]}],"
         "'sceneList': [{'id': 2, 'scenePartList': [{'id': 5, 'partType': 0, 'objectId': 3, 'initialActionId': 2}]}]",
         R"(sceneList 2, scenePartList 5: "initialActionId": 2 leads nowhere)"},
        {"'objectList': [{'id': 3, 'actionList': [{'id': 1, 'objCommandList': "
         "[{'id': 4, 'commandType': 9, 'bulletFire': {'bulletId': 7}}]}]},"
         "{'id': 4, 'fireBulletSettingList': [{'id': 7}]}]",
         R"(objectList 3, actionList 1, objCommandList 4, bulletFire: "bulletId": 7 leads nowhere)"},
        {flowToNowhere.c_str(), R"(transitionFlow, flowLinkList 6 joins a screen that "flowScreenList" lacks)"},
    };
    std::vector<std::string> lines;
    cocos2d::setLogReceiver([&lines](const std::string& line) { lines.push_back(line); });
    for (const auto& [members, line] : cases) {
        lines.clear();
        createProject(members);
        EXPECT_THAT(lines, ElementsAre("Mistake in the project: " + std::string(line)));
    }
    std::string many;
    for (int id = 1; id <= 1000; ++id) many += (id > 1 ? "," : "") + ("{'hp': '', 'id': " + std::to_string(id) + "}");
    lines.clear();
    createProject("'objectList': [" + many + "]");
    EXPECT_LT(lines.size(), 10u);
    cocos2d::setLogReceiver(nullptr);
}

// Another member may make such a number meaningless, so the mistake is only reported when the game looks the number up.
TEST(Project, numbersOfMissingRecordsAreReportedWhenTheyAreUsed) {
    auto* project = createProject(R"('objectList': [{'id': 1, 'name': 'Hero', 'animationId': 7, 'actionList': [
            {'id': 2, 'objCommandList': [{'id': 3, 'commandType': 31, 'switchVariableChange': {
                'switchObjectId': 1, 'switchId': 57, 'variableObjectId': 0, 'variableId': 7,
                'assignVariableObjectId': 0, 'assignVariableId': 77}}]}]}],
        'sceneList': [{'id': 2, 'name': 'Field', 'bgmId': 7, 'bgImageId': -1, 'scenePartList': [
            {'id': 5, 'partType': 0, 'objectId': 7}, {'id': 6, 'partType': 0, 'objectId': 1}]}])");
    const auto* play = PlayData::create(project);
    std::vector<std::string> lines;
    cocos2d::setLogReceiver([&lines](const std::string& line) { lines.push_back(line); });
    for (int frame = 0; frame < 2; ++frame) {
        EXPECT_EQ(project->getObjectData(7), nullptr);
        EXPECT_EQ(project->getAnimationData(7), nullptr);
        EXPECT_EQ(project->getImageData(-1), nullptr);
        EXPECT_EQ(project->getBgmData(8), nullptr); // as from a script, which may ask for any number
        EXPECT_EQ(play->getCommonVariableData(77), nullptr);
        EXPECT_EQ(play->getCommonSwitchData(57), nullptr);
    }
    cocos2d::setLogReceiver(nullptr);
    EXPECT_THAT(
        lines,
        ElementsAre(
            R"(Mistake in the project: sceneList 2 "Field", scenePartList 5: "objectId": 7 leads nowhere)",
            R"(Mistake in the project: objectList 1 "Hero": "animationId": 7 leads nowhere)",
            R"(Mistake in the project: objectList 1 "Hero", actionList 2, objCommandList 3, switchVariableChange: )"
            R"("assignVariableId": 77 leads nowhere)"));
}

TEST(Project, leavesOutScenesThatNoMemoryHolds) {
    cocos2d::setLogReceiver([](const std::string&) {});
    const auto* project = createProject(R"('sceneList': [{'id': 1, 'horzScreenCount': 1, 'vertScreenCount': 50000},
        {'id': 2, 'horzScreenCount': 250, 'vertScreenCount': 250}, {'id': 3, 'folder': true, 'children': [
            {'id': 4, 'horzScreenCount': 2147483647, 'vertScreenCount': 2147483647}]}])");
    cocos2d::setLogReceiver(nullptr);
    EXPECT_THAT(keysOf(project->getSceneList()), ElementsAre(2, 3));
    EXPECT_EQ(project->getSceneData(4), nullptr);
}

TEST(Project, particleImagesAreNamedByNumber) {
    const auto* project = createProject("'animParticleImageList': [{'id': 12, 'filename': 'own.png'}, 7]", "game/");
    EXPECT_STREQ(project->getParticleImageData(-1)->getFilename(), "img/particle01.png");
    EXPECT_STREQ(project->getParticleImageData(12)->getFilename(), "game/img/particle012.png");
    EXPECT_STREQ(project->getParticleImageData(7)->getFilename(), "game/img/particle007.png");
    EXPECT_EQ(keysOf(project->getAnimParticleImageList()).front(), -1);
    EXPECT_EQ(project->getAnimParticleImageList()->count(), 33);
}

TEST(Project, recordsAreFoundThroughFolders) {
    auto* project = createProject(R"('objectList': [{'id': 1, 'name': 'a'},
        {'id': 2, 'name': 'folder', 'folder': true, 'children': [{'id': 3, 'name': 'b'},
            {'id': 4, 'name': 'inner', 'folder': true, 'children': [{'id': 5, 'name': 'deep'}, {'id': 6, 'name': 'c'}]}]},
        {'id': 6, 'name': 'late'}], 'sceneList': [{'id': 99999999, 'horzScreenCount': 3, 'vertScreenCount': 2}])");
    EXPECT_STREQ(project->getObjectData(5)->getName(), "deep");
    EXPECT_EQ(project->getObjectDataByName("deep"), project->getObjectData(5));
    EXPECT_TRUE(project->getObjectData(4)->getFolder()) << "folders have ids too";
    EXPECT_STREQ(project->getObjectData(6)->getName(), "c") << "the first one in document order";
    EXPECT_EQ(project->getObjectData(6), ProjectData::getObjectData(6, project->getObjectList()));
    EXPECT_EQ(project->getObjectData(7), nullptr);
    EXPECT_EQ(project->getObjectDataByName("Deep"), nullptr);

    std::vector<int> ids;
    for (const ObjectData* object : walk<ObjectData>(project->getObjectArray())) ids.push_back(object->getId());
    EXPECT_THAT(ids, ElementsAre(1, 3, 5, 6, 6));
    const cocos2d::Size size = project->getSceneSize(project->getMenuSceneData());
    EXPECT_EQ(size.width, 1920);
    EXPECT_EQ(size.height, 960);
}

TEST(Project, screenEffectsOutsideTheListsAreOff) {
    const auto* project =
        createProject("'screenEffectFlagList': [true, false, true], 'screenEffectValueList': [0.5, 2]");
    float value = 7;
    EXPECT_TRUE(project->getScreenEffect(0, &value));
    EXPECT_EQ(value, 0.5f);
    EXPECT_FALSE(project->getScreenEffect(1, nullptr));
    EXPECT_FALSE(project->getScreenEffect(2, &value));
    EXPECT_FALSE(project->getScreenEffect(-1, &value));
    EXPECT_EQ(project->getScreenEffectCount(), 2);
}

TEST(Project, readsNumbersStrictly) {
    const struct {
        const char* text;
        bool isNumber;
        int number;
        bool isHex;
        int hex;
    } cases[] = {
        {"0", true, 0, true, 0},       {"12", true, 12, true, 18},          {"007", false, 0, true, 7},
        {"-1", false, 0, false, 0},    {"1aF", false, 0, true, 431},        {" 1", false, 0, false, 0},
        {"0x1", false, 0, false, 0},   {"99999999999", false, 0, false, 0}, {"", false, 0, false, 0},
        {nullptr, false, 0, false, 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.text ? row.text : "null");
        int value = 5;
        EXPECT_EQ(ProjectData::isNumber(row.text, &value), row.isNumber);
        EXPECT_EQ(value, row.number);
        EXPECT_EQ(ProjectData::isHexNumber(row.text, &value), row.isHex);
        EXPECT_EQ(value, row.hex);
    }
    EXPECT_THAT(ProjectData::stringSplit("a,,b,", ','), ElementsAre("a", "", "b"));
    EXPECT_THAT(ProjectData::stringSplit(",a", ','), ElementsAre("", "a"));
    EXPECT_TRUE(ProjectData::stringSplit("", ',').empty());
}

namespace {
const char* const configurable = R"('screenSettings': 1, 'windowMagnification': 2,
    'gameInformation': {'language': ['ja_JP', 'en_US'], 'mainLanguage': 'ja_JP'},
    'soundSetting': {'bgmVolume': 80, 'seVolume': 60, 'voiceVolume': 40},
    'inputMapping': {'inputMappingList': [{'id': 4, 'keyId': 1, 'pcInput': 97}], 'operationKeyList': []})";
}

TEST(Configuration, takesOverThePlayersSettings) {
    auto* project = createProject(configurable);
    project->setMagnifyWindow(true);
    project->setWindowMagnification(3);
    project->getGameInformation()->setMainLanguage(cocos2d::__String::create("en_US"));
    project->getSoundSetting()->setBgmVolume(0);
    project->getInputMapping()->getInputMapping(4)->setPcInput(126);

    auto* next = createProject(configurable);
    next->deserializeConfig(project->serializeConfig());
    EXPECT_TRUE(next->getMagnifyWindow());
    EXPECT_EQ(next->getWindowMagnification(), 3);
    EXPECT_STREQ(next->getGameInformation()->getMainLanguage(), "en_US");
    EXPECT_EQ(next->getSoundSetting()->getBgmVolume(), 0);
    EXPECT_EQ(next->getSoundSetting()->getInitBgmVolume(), 80);
    EXPECT_EQ(next->getInputMapping()->getInputMapping(4)->getPcInput(), 126);
    EXPECT_EQ(next->getInitInputMapping()->getInputMapping(4)->getPcInput(), 125);
    EXPECT_EQ(next->getInputMapping()->getOperationKeyCount(), 22);
}

TEST(Configuration, changesOnlyTheSettingsThatItHolds) {
    auto* project = createProject(configurable);
    for (const char* document :
         {"{}", "[]", "{'displayData': 3, 'soundData': [], 'inputMapping': {}}",
          "{'displayData': {'language': 'fr_FR', 'windowMagnification': 'big'}, 'soundData': {'bgmVolume': '9'}}"}) {
        SCOPED_TRACE(document);
        project->deserializeConfig(Parsed(document));
        EXPECT_EQ(project->getScreenSettings(), 1);
        EXPECT_EQ(project->getWindowMagnification(), 2);
        EXPECT_STREQ(project->getGameInformation()->getMainLanguage(), "ja_JP");
        EXPECT_EQ(project->getSoundSetting()->getBgmVolume(), 80);
        EXPECT_EQ(project->getInputMapping()->getInputMappingCount(), 1);
    }
    project->deserializeConfig(Parsed("{'displayData': {'language': 1, 'windowMagnification': 0}}"));
    EXPECT_EQ(project->getWindowMagnification(), 1);
    EXPECT_STREQ(project->getGameInformation()->getMainLanguage(), "en_US") << "older ones hold its place in the list";
}
