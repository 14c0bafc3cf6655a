#include "data/ObjectReappearData.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectTakeoverStatesData.h"
#include "Lib/scene/Camera.h"
#include "Lib/values/ValueTimers.h"
#include "object/World.h"
#include "save/SaveDocument.h"
#include "Sounds.h"

#include <gmock/gmock.h>

#include <limits>

using namespace norv;
using testing::ElementsAre;

namespace {

namespace json = data::json;

// Members of the document that the expected one lacks don't matter.
void expectMembers(const rapidjson::Value& actual, const std::string& expected) {
    const Parsed document("{" + expected + "}");
    const rapidjson::Value& wanted = document;
    for (const auto& [name, value] : json::members(wanted)) {
        const rapidjson::Value* found = json::find(actual, json::text(name));
        ASSERT_TRUE(found) << json::text(name);
        EXPECT_EQ(json::write(*found), json::write(value)) << json::text(name);
    }
}

std::vector<std::string> namesOf(const rapidjson::Value& object) {
    std::vector<std::string> names;
    for (const auto& entry : json::members(object)) names.emplace_back(json::text(entry.name));
    return names;
}

std::string saveText() { return json::write(createSaveDocument()); }

} // namespace

TEST(SaveDocument, tellsTheSceneWithItsEffects) {
    ObjectWorld world({object()});
    world.scene->setShader(Scene::backgroundTarget, Shader::Mosaic, 0.5f, 0);
    world.scene->setShader(1, Shader::Blur, 1, 0);
    world.scene->createEffectChain(1)->getShader(Shader::Blur)->getValue()->setIgnored(true);
    world.scene->getCamera()->getCameraRotationZ()->setValue(-90, 0);
    world.scene->getCamera()->getCameraRotationZ()->update(0);
    const rapidjson::Document save = createSaveDocument();
    EXPECT_THAT(namesOf(save), ElementsAre("sceneData", "playerDataList", "initObjDataList", "initEndTakeoverObjList",
                                           "reappearDataList", "scriptPluginInternals", "playData"));
    expectMembers(save["sceneData"], R"('sceneId': 1, 'rotation': -90.0, 'flipX': 0.0, 'duration300': -1, 'bgm': [],
        'bgShaderList': [{'kind': 3, 'value': 0.5, 'seconds': 0.0, 'ignored': false}], 'topMostShaderList': [],
        'sceneLayerEffectList': {'layer1': [{'kind': 1, 'value': 0.0, 'seconds': 0.0, 'ignored': true}]})");
    expectMembers(save, "'playerDataList': {}, 'initObjDataList': [], 'scriptPluginInternals': '{}'");
}

// A frame has no time to fill much memory.
TEST(SaveDocument, takesLessMemoryThanItsText) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    rapidjson::Document save = createSaveDocument();
    EXPECT_LT(save.GetAllocator().Size(), json::write(save).size());
}

TEST(SaveDocument, tellsEveryObjectAndHowTheyHangTogether) {
    const std::string setting = "'objectId': 2, 'objectSwitch': true, 'objectSwitchId': 2000, 'systemSwitchId': -1,"
                                "'positionType': 0, 'connectionId': -1, 'adjustX': 10, 'adjustY': 0";
    ObjectWorld world({object("'group': 0, 'connectSettingFlag': true, 'connectSettingList': " + listed({setting}) +
                              ", 'switchList': [{'id': 2000, 'name': 'Carry', 'initialValue': true}]"),
                       object("'group': 1"), object("'group': 1, 'fixedInCamera': true")},
                      {placed(1, 100, 200), placed(2, 300, 200), placed(3, 400, 240)});
    world.frames(1);
    world.at(1)->addChildObject(world.at(2), {5, -10}, -1);
    world.create(2, {50, 60});

    const rapidjson::Document save = createSaveDocument();
    const auto& objects = json::elements(save, "initObjDataList");
    ASSERT_EQ(objects.count(), 5);
    expectMembers(objects.at(0), R"('objectId': 1, 'instanceId': 1, 'layerId': 1, 'px': 100.0, 'py': 200.0, 'sx': 1.0,
        'currentSceneId': 1, 'scenePartsId': 1, 'initialActionId': 1, 'courseId': -1, 'takeOverAnimMotionId': -1,
        'connectObject': [{'instanceId': 4, 'settingId': 1}],
        'childObject': [{'instanceId': 2, 'offsetX': 5.0, 'offsetY': -10.0, 'connectId': -1}],
        'middleFrameStock': {'middleFrameIndex': 0, 'frameData': [{'hasMiddleFrame': false},
                                                                  {'hasMiddleFrame': false}]})");
    expectMembers(objects.at(2), "'objectId': 3, 'px': 80.0, 'py': 0.0"); // from the middle of the view
    expectMembers(objects.at(4), "'objectId': 2, 'instanceId': 5, 'scenePartsId': 0, 'px': 50.0, 'py': 60.0");
    for (const char* name : {"shader", "messageText", "messageScrollText", "objectCourseMoveData"}) {
        EXPECT_FALSE(json::find(objects.at(0), name)) << name;
    }
    EXPECT_THAT(namesOf(save["playerDataList"]), ElementsAre("instance1"));
    EXPECT_EQ(json::write(save["playerDataList"]["instance1"]), json::write(objects.at(0)));
}

TEST(SaveDocument, tellsWhichObjectsComeBack) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    auto* gone = data::ObjectReappearData::create();
    gone->setObjectId(1);
    gone->setInitialPosition({7, 8});
    gone->setReappearFlag(true);
    world.layer()->getDeleteObjectList()->addObject(gone);
    GameManager* manager = GameManager::getInstance();
    manager->getSceneEndTakeoverStatesObjectList()->addObject(ObjectTakeoverStatesData::create(world.at(1)));
    const rapidjson::Document save = createSaveDocument();
    expectMembers(json::elements(save, "reappearDataList").at(0),
                  "'objectId': 1, 'initialPositionX': 7.0, 'initialPositionY': 8.0, 'initialScaleX': 1.0,"
                  "'reappearFlag': true, 'InitialCoursePointId': -1");
    expectMembers(json::elements(save, "initEndTakeoverObjList").at(0),
                  "'id': 1, 'layerId': 1, 'px': 100.0, 'py': 200.0, 'sceneId': 1, 'scenePartsId': 1, 'actionNo': 1");
}

TEST(SaveDocument, tellsTheMusicThatPlaysOrIsAboutTo) {
    ObjectWorld world({object()}, {placed(1, 100, 200)}, "", sounds("bgmList", {5, 6, 7}));
    GameManager* manager = GameManager::getInstance();
    AudioManager* audio = AudioManager::getInstance();
    audio->playBgm(5, true);
    audio->stopBgm(5, 9, AudioManager::allInstances);
    audio->playBgm(6, true);
    AudioManager::AudioInfo* seventh = audio->playBgm(7, true, 53, 0, 0, 9, 0); // the music still fades in
    manager->getRegisteringStopBgm() = {{6, false, 0, 0, 0}};
    manager->getLoadedBgm() = {{7, true, 53, 0, 0}, {7, true, 80, 0, 0}};
    manager->getRegisteringBgm() = {{8, false, 100, -20, 0}, {8, false, 100, -20, 0}};
    const auto entry = [](const char* members) { return std::string("{") + members + "}"; };
    expectMembers(createSaveDocument()["sceneData"],
                  "'bgm': [" + entry("'bgmId': 7, 'bgmLoop': true, 'bgmVolume': 53, 'bgmPan': 0, 'bgmPitch': 0") + "," +
                      entry("'bgmId': 7, 'bgmLoop': true, 'bgmVolume': 80, 'bgmPan': 0, 'bgmPitch': 0") + "," +
                      entry("'bgmId': 8, 'bgmLoop': false, 'bgmVolume': 100, 'bgmPan': -20, 'bgmPitch': 0") + "]");

    // A volume that went through a fraction is its percent again, at every save; values in between are cut.
    for (int percent = 0; percent <= 100; ++percent) {
        seventh->getVolume()->init(percent * 0.01f);
        EXPECT_THAT(saveText(), testing::HasSubstr("\"bgmVolume\": " + std::to_string(percent) + ",")) << percent;
    }
    seventh->getVolume()->init(0.999f);
    EXPECT_THAT(saveText(), testing::HasSubstr("\"bgmVolume\": 99,"));

    seventh->setObject(world.at(1)); // the object may stop the music after a load, too
    EXPECT_THAT(saveText(), testing::HasSubstr("\"objectInstanceId\": 1"));
    seventh->setIsRenewed(true); // as the music of an invincibility, which begins anew
    EXPECT_THAT(saveText(), testing::Not(testing::HasSubstr("\"objectInstanceId\": 1")));
}

TEST(SaveDocument, isWholeWithAnyNumbersOfAGame) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    world.at(1)->getObjectMovement()->setDirectionDirect({std::numeric_limits<float>::quiet_NaN(), 1});
    std::string text = saveText();
    rapidjson::Document save;
    ASSERT_TRUE(json::parse(save, text));
    expectMembers(json::elements(save, "initObjDataList").at(0), "'moveDirection': [null, 1.0]");
}
