#include "data/ProjectData.h"

#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/DatabaseData.h"
#include "data/FontData.h"
#include "data/ImageData.h"
#include "data/Mistakes.h"
#include "data/MovieData.h"
#include "data/ObjectData.h"
#include "data/PluginData.h"
#include "data/RecordLists.h"
#include "data/SceneData.h"
#include "data/SoundData.h"
#include "data/SwitchVariableData.h"
#include "data/TextData.h"
#include "data/TilesetData.h"
#include "platform/Platform.h"
#include "render/PictureFormats.h"

#include <algorithm>

namespace norv::data {

namespace {

const Field settingFields[] = {
    field<&ProjectData::mGameIcon>("gameIcon", required),
    field<&ProjectData::mGameType>("gameType", required),
    field<&ProjectData::mPlayerCount>("playerCount", optional),
    field<&ProjectData::mMode30Fps>("mode30Fps", optional),
    field<&ProjectData::mTileWidth>("tileWidth", required),
    field<&ProjectData::mTileHeight>("tileHeight", required),
    field<&ProjectData::mScreenWidth>("screenWidth", required),
    field<&ProjectData::mScreenHeight>("screenHeight", required),
    field<&ProjectData::mScreenSettings>("screenSettings", required),
    field<&ProjectData::mMagnifyWindow>("magnifyWindow", optional),
    field<&ProjectData::mWindowMagnification>("windowMagnification", optional),
    field<&ProjectData::mAdjustPixelMagnification>("adjustPixelMagnification", optional),
    field<&ProjectData::mPixelMagnificationType>("pixelMagnificationType", optional),
    field<&ProjectData::mDisplayMenuBar>("displayMenuBar", required),
    field<&ProjectData::mDisplayMousePointer>("displayMousePointer", optional),
    field<&ProjectData::mLoadingSceneId>("loadingSceneId", optional),
    field<&ProjectData::mWallDetectionOverlapMargin>("wallDetectionOverlapMargin", optional),
    field<&ProjectData::mMultithreading>("multithreading", optional),
};

// The first member that the player can't run without and the document lacks. Sizes are divided by, the screen is a
// picture on the graphics card, and a game has to start somewhere.
const char* findMissing(const json::Value& json) {
    for (const char* size : {"tileWidth", "tileHeight", "screenWidth", "screenHeight"}) {
        if (json::getInt(json, size) < 1) return size;
    }
    for (const char* size : {"screenWidth", "screenHeight"}) {
        if (json::getInt(json, size) > cocos2d::maxPictureSide) return size;
    }
    if (!json::member(json, "transitionFlow").IsObject()) return "transitionFlow";
    if (!json::member(json, "transitionPortalList").IsArray()) return "transitionPortalList";
    if (!json::member(json, "playerCharacter").IsArray()) return "playerCharacter";
    return nullptr;
}

// In a larger scene a float can't tell neighbouring pixels apart, and nothing moves as it should. The grid of a layer's
// tiles, which reaches to the last tile, may take half a gigabyte, but not all memory.
constexpr float longestSide = 1 << 24, mostCells = 1 << 25; // some 1,000 screens of 1920 x 1080 with tiles of 8 x 8

bool isTooLarge(cocos2d::Size scene, cocos2d::Size tile) {
    return scene.width > longestSide || scene.height > longestSide ||
           scene.width / tile.width * scene.height / tile.height > mostCells;
}

} // namespace

ProjectData::ProjectData() = default;
ProjectData::~ProjectData() = default;
FieldTable ProjectData::getFields() { return settingFields; }

ProjectData* ProjectData::create(const json::Value& json, const std::string& projectPath) {
    auto* project = new ProjectData;
    return cocos2d::autoreleaseIf(project->init(json, projectPath), project);
}

bool ProjectData::init(const json::Value& json, const std::string& projectPath) {
    if (const char* missing = findMissing(json)) {
        cocos2d::log("The project can't be played: \"%s\" is missing or unusable.", missing);
        return false;
    }
    Mistakes mistakes(json);
    readSettings(json);
    readLists(json, projectPath);
    readParticleImages(json, projectPath);
    setTransitionFlow(TransitionFlowData::create(json::member(json, "transitionFlow")));
    setTransitionPortalList(readArray<TransitionPortalData>(json::member(json, "transitionPortalList")));
    setPlayerCharacterData(PlayerCharacterData::create(json::member(json, "playerCharacter")));
    mistakes.tell(mDeadEnds);
    return true;
}

void ProjectData::readSettings(const json::Value& json) {
    readFields(this, settingFields, json);
    mWindowMagnification = std::max(mWindowMagnification, 1);
    mInitScreenSettings = mScreenSettings;
    mInitMagnifyWindow = mMagnifyWindow;
    mInitWindowMagnification = mWindowMagnification;
    setScreenEffectValueList(readDoubles(json::member(json, "screenEffectValueList")));
    setScreenEffectFlagList(readBools(json::member(json, "screenEffectFlagList")));
    setGameInformation(GameInformationData::create(json::member(json, "gameInformation")));
    setSoundSetting(SoundSettingData::create(json::member(json, "soundSetting")));
    setActionProgramSetting(ActionProgramSettingData::create(json::member(json, "actionProgramSetting")));
    setObjectActionProgramSettings(
        ObjectActionProgramSettingsData::create(json::member(json, "objectActionProgramSettings")));
    setInputMapping(InputMappingData::create(json::member(json, "inputMapping")));
    setInitInputMapping(InputMappingData::create(*mInputMapping));
    setObjectGroup(readTexts(json::member(json, "objectGroup")));
}

void ProjectData::leaveOutHugeScenes(cocos2d::__Dictionary* scenes) const {
    for (const auto& [id, text, record] : *scenes) {
        const auto* scene = static_cast<SceneData*>(record.get());
        if (scene->getChildren()) leaveOutHugeScenes(scene->getChildren());
        const cocos2d::Size size = getSceneSize(scene);
        if (!isTooLarge(size, getTileSize())) continue;
        cocos2d::log("The scene \"%s\" is left out: %.0f x %.0f are more than %.0f tiles, or a side than %.0f units.",
                     scene->getName()->getCString(), size.width, size.height, mostCells, longestSide);
        scenes->removeObjectForKey(id);
    }
}

void ProjectData::readLists(const json::Value& json, const std::string& projectPath) {
    using json::member;
    cocos2d::__Dictionary* scenes = readDictionary<SceneData>(member(json, "sceneList"), getTileSize());
    leaveOutHugeScenes(scenes);
    setSceneList(scenes);
    setTilesetList(readDictionary<TilesetData>(member(json, "tilesetList")));
    setFontList(readDictionary<FontData>(member(json, "fontList")));
    setImageList(readDictionary<ImageData>(member(json, "imageList"), projectPath));
    setMovieList(readDictionary<MovieData>(member(json, "movieList"), projectPath));
    setBgmList(readDictionary<BgmData>(member(json, "bgmList"), projectPath));
    setSeList(readDictionary<SeData>(member(json, "seList"), projectPath));
    setVoiceList(readDictionary<VoiceData>(member(json, "voiceList"), projectPath));
    setVariableList(readDictionary<VariableData>(member(json, "variableList")));
    setSwitchList(readDictionary<SwitchData>(member(json, "switchList")));
    setTextList(readDictionary<TextData>(member(json, "textList"), mGameInformation->getLanguageList()));
    setAnimationOnlyList(readDictionary<AnimationOnlyData>(member(json, "animationOnlyList"), projectPath));
    setObjectList(readDictionary<ObjectData>(member(json, "objectList")));
    setAnimationList(readDictionary<AnimationData>(member(json, "animationList")));
    setDatabaseList(readDictionary<DatabaseData>(member(json, "databaseList")));
    setPluginList(readDictionary<PluginData>(member(json, "pluginList"), projectPath));
}

void ProjectData::readParticleImages(const json::Value& json, const std::string& projectPath) {
    setAnimParticleImageList(cocos2d::__Dictionary::create());
    const auto add = [this](AnimParticleImageData* image, const std::string& folder, const char* format, int number) {
        char name[40];
        std::snprintf(name, sizeof name, format, number);
        image->setFilename(cocos2d::__String::create(folder + name));
        mAnimParticleImageList->setObject(image, image->getId());
    };
    for (int number = AnimParticleImageData::BUILT_IN_PARTICLE_ID_START;
         number <= AnimParticleImageData::BUILT_IN_PARTICLE_ID_MAX; ++number) {
        add(AnimParticleImageData::create(-number), "", "img/particle%02d.png", number);
    }
    for (const json::Value& element : json::elements(json, "animParticleImageList")) {
        AnimParticleImageData* image = AnimParticleImageData::create(element);
        if (image) add(image, projectPath, "img/particle%03d.png", image->getId());
    }
}

} // namespace norv::data
