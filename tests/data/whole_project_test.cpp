#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/AnimeParticleData.h"
#include "data/DatabaseData.h"
#include "data/FilterEffect.h"
#include "data/FontData.h"
#include "data/LayerData.h"
#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "data/OthersData.h"
#include "data/PhysicsPartData.h"
#include "data/PluginData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "data/SoundData.h"
#include "data/SwitchVariableAssignData.h"
#include "data/TextData.h"
#include "data/Tile.h"
#include "data/TilesetData.h"
#include "data/TimelineInfoData.h"
#include "fuzz/exercise_project.h"
#include "platform/Platform.h"

#include <gmock/gmock.h>

#include <fstream>
#include <iterator>
#include <rapidjson/pointer.h>

using namespace norv::data;
using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;

namespace {

// A document with every kind of record and every member that the player reads. Each member has a value of its own.
class WholeProject : public testing::Test {
protected:
    WholeProject() {
        std::ifstream file(FIXTURES "whole_project.json");
        const std::string text{std::istreambuf_iterator<char>(file), {}};
        document.Parse(text.c_str());
        EXPECT_FALSE(document.HasParseError());
        cocos2d::setLogReceiver([this](const std::string& line) { log += line; });
    }
    ~WholeProject() override { cocos2d::setLogReceiver(nullptr); }

    rapidjson::Document document;
    std::string log;
};

template<class Record>
const Record* in(const cocos2d::__Dictionary* list, int id) {
    return static_cast<const Record*>(list->objectForKey(id));
}
template<class Record>
const Record* in(const cocos2d::__Array* list, int index) {
    return static_cast<const Record*>(list->getObjectAtIndex(index));
}

} // namespace

TEST_F(WholeProject, valuesArriveInAllCorners) {
    const ProjectData* project = ProjectData::create(document, "game/");
    ASSERT_NE(project, nullptr);
    EXPECT_THAT(log, Not(AnyOf(HasSubstr("left out"), HasSubstr("should be"))));

    const ObjectData* object = project->getObjectData(1);
    const SceneData* scene = project->getSceneData(1);
    const AnimationData* animation = in<AnimationData>(project->getAnimationList(), 1);
    const auto* action = in<ObjectActionData>(object->getActionList(), 1);
    const auto* conditions = in<ObjectActionLinkData>(object->getActionLinkList(), 1)->getLinkConditionList();
    const auto* direction = animation->getMotionData(1)->getDirectionData(1);
    const auto* portal = project->getTransitionPortalData(1);
    const auto* tile = in<Tile>(scene->getLayer(2)->getTileList(), 0);
    const auto* gimmick = in<TilesetData>(project->getTilesetList(), 1)->getTileData(5);
    const auto* course =
        static_cast<OthersCurveCourseData*>(in<ScenePartOthersData>(scene->getScenePartOthersList(), 5)->getPart());
    const auto* placed = in<ScenePartObjectData>(scene->getScenePartObjectList(), 1);
    const auto* placedCommands = in<cocos2d::__Dictionary>(placed->getActionCommandListObject(), 3);

    const struct {
        const char* path; // of the member from which the value must come
        double value;
    } numbers[] = {
        {"/gameType", double(project->getGameType())},
        {"/soundSetting/voiceVolume", double(project->getSoundSetting()->getVoiceVolume())},
        {"/playerCharacter/3/0",
         double(in<cocos2d::__Integer>(project->getPlayerCharacterData()->getPlayer4CharacterList(), 0)->getValue())},
        {"/transitionFlow/flowLinkList/0/priority",
         double(project->getTransitionFlow()->getFlowLinkData(1)->getPriority())},
        {"/transitionPortalList/0/areaSettingList/1/layerIndex",
         double(in<AreaSettingData>(portal->getAreaSettingList(), 1)->getLayerIndex())},
        {"/transitionPortalList/0/moveSettingList/1/preMoveSwitchVariableAssignList/0/assignValue",
         in<SwitchVariableAssignData>(
             in<MoveSettingData>(portal->getMoveSettingList(), 1)->getPreMoveSwitchVariableAssignList(), 0)
             ->getAssignValue()},
        {"/animationList/0/motionList/0/directionList/0/frameList/0/rotation",
         in<FrameData>(direction->getFrameList(), 1)->getRotation()},
        {"/animationList/0/motionList/0/directionList/0/timelineInfoList/0/areaList/0/width",
         direction->getTimelineInfoData(1)->getAreaData(0)->getWidth()},
        {"/animationOnlyList/0/animationInfoList/0/originY",
         double(project->getAnimationOnlyData(1)->getAnimationInfoData(0)->getOriginY())},
        {"/objectList/0/hp", double(object->getHp())},
        {"/objectList/0/physicsSetting/density", object->getPhysicsSetting()->getDensity()},
        {"/objectList/0/fireBulletSettingList/0/freeBulletMoveSpeed",
         object->getFireBulletSettingData(1)->getFreeBulletMoveSpeed()},
        {"/objectList/0/actionList/0/moveSpeed", action->getMoveSpeed()},
        {"/objectList/0/actionList/0/objCommandList/4/objectMove/changeMoveSpeed",
         in<ObjectCommandObjectMoveData>(action->getObjCommandList(), 5)->getChangeMoveSpeed()},
        {"/objectList/0/actionList/0/objCommandList/21/soundPlay/pitch",
         double(in<ObjectCommandSoundPlayData>(action->getObjCommandList(), 22)->getPitch())},
        {"/objectList/0/actionLinkList/0/linkConditionList/16/waitTime/time",
         in<ObjectActionLinkConditionWaitTimeData>(conditions, 17)->getTime()},
        {"/sceneList/0/gravityAccel", scene->getGravityAccel()},
        {"/sceneList/0/layer2/tile/3,12/tilesetId", double(tile->getTilesetId())},
        {"/sceneList/0/layer2/tile/3,12/subtileInfo/3/1", double(tile->getSubtileY(1, 1))},
        {"/sceneList/0/scenePartList/0/scalingY", placed->getScalingY()},
        {"/sceneList/0/scenePartList/0/actionCommandListObject/3/0/id",
         double(in<ObjectCommandData>(placedCommands, 1)->getId())},
        {"/sceneList/0/scenePartList/4/curveCourse/pointList/0/offsetY",
         double(in<OthersData::Point>(course->getPointList(), 0)->getOffsetY())},
        {"/sceneList/0/scenePartList/8/disk/mass",
         static_cast<PhysicsDiskData*>(in<PhysicsPartData>(scene->getScenePartPhysicsList(), 20)->getPhysicsData())
             ->getMass()},
        {"/sceneList/0/sceneFilterEffectList/0/filterEffect/sepia",
         double(in<SceneFilterEffectData>(scene->getSceneFilterEffectList(), 1)->getFilterEffect()->getSepia())},
        {"/tilesetList/0/tileData/5/gravityEffectChange", gimmick->getGravityEffectChange()},
        {"/variableList/0/initialValue", project->getVariableData(1)->getInitialValue()},
        {"/voiceList/0/pan", double(project->getVoiceData(1)->getPan())},
    };
    for (const auto& row : numbers) {
        const rapidjson::Value* expected = rapidjson::Pointer(row.path).Get(document);
        ASSERT_NE(expected, nullptr) << row.path;
        EXPECT_EQ(row.value, expected->GetDouble()) << row.path;
    }

    const struct {
        const char* path;
        std::string value;
    } texts[] = {
        {"/gameInformation/genre", project->getGameInformation()->getGenre()},
        {"/databaseList/0/databaseValueList/0/val", project->getDatabaseData(1)->getDatabaseValue(20, 21)},
        {"/fontList/0/localeSettings/ja_JP/ttfName", project->getFontData(1)->getTTFName()},
        {"/textList/0/text/en_US", project->getTextData(1)->getText("en_US")},
        {"/objectGroup/0", in<cocos2d::__String>(project->getObjectGroup(), 0)->getValue()},
        {"/objectList/0/switchList/0/memo", object->getSwitchData(1)->getMemo()},
    };
    for (const auto& row : texts) {
        const rapidjson::Value* expected = rapidjson::Pointer(row.path).Get(document);
        ASSERT_NE(expected, nullptr) << row.path;
        EXPECT_EQ(row.value, expected->GetString()) << row.path;
    }
}

namespace {

void collect(rapidjson::Value& value, std::vector<rapidjson::Value*>& all) {
    if (value.IsObject()) {
        for (auto& member : value.GetObject()) collect(member.value, all);
    } else if (value.IsArray()) {
        for (rapidjson::Value& element : value.GetArray()) collect(element, all);
    }
    all.push_back(&value);
}

} // namespace

// Each part of the project is tested alone with the members that the player requires, because that is quicker.
TEST_F(WholeProject, noMemberOfTheWrongTypeDoesHarm) {
    const char* const needed[] = {"tileWidth",      "tileHeight",           "screenWidth",    "screenHeight",
                                  "transitionFlow", "transitionPortalList", "playerCharacter"};
    const auto isNeeded = [&](const rapidjson::Value& name) {
        return std::any_of(std::begin(needed), std::end(needed), [&](const char* key) { return name == key; });
    };
    auto& allocator = document.GetAllocator();
    for (const auto& part : document.GetObject()) {
        if (isNeeded(part.name)) continue;
        rapidjson::Value project(rapidjson::kObjectType);
        for (const char* key : needed) {
            rapidjson::Value copy(document[key], allocator);
            project.AddMember(rapidjson::StringRef(key), copy, allocator);
        }
        project.AddMember(rapidjson::Value(part.name, allocator), rapidjson::Value(part.value, allocator), allocator);
        std::vector<rapidjson::Value*> values;
        collect(project[part.name], values);
        int turn = 0;
        for (rapidjson::Value* value : values) {
            rapidjson::Value wrong[] = {rapidjson::Value("text"), rapidjson::Value(-7.5), rapidjson::Value(true),
                                        rapidjson::Value(rapidjson::kArrayType),
                                        rapidjson::Value(rapidjson::kObjectType)};
            do ++turn;
            while (wrong[turn % 5].GetType() == value->GetType());
            value->Swap(wrong[turn % 5]);
            EXPECT_TRUE(exerciseProject(project)) << part.name.GetString();
            value->Swap(wrong[turn % 5]);
        }
    }
}
