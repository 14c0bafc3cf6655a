#pragma once

#include "base/Rect.h"
#include "data/DeadEnds.h"
#include "data/InputMappingData.h"
#include "data/ProjectSettingsData.h"
#include "data/TransitionData.h"

#include <list>
#include <string>
#include <unordered_map>
#include <vector>

namespace norv::data {

class AnimationData;
class AnimationOnlyData;
class BgmData;
class DatabaseData;
class FontData;
class ImageData;
class MovieData;
class ObjectData;
class PluginData;
class SceneData;
class SeData;
class SwitchData;
class TextData;
class TilesetData;
class VariableData;
class VoiceData;

enum EnumGameType : int { SideView = 0, TopView = 1 }; // which way pictures are drawn facing

// A list of the project by id, whose entries can be folders, and the look-up of a record in it:
//     NORV_RECORDS(Scene)  ->  getSceneList(), setSceneList(list), getSceneData(id), getSceneData(id, list)
// A record that stands before a folder is found before the folder's content. Null when there is none.
#define NORV_RECORDS(Name)                                                                                             \
public:                                                                                                                \
    virtual cocos2d::__Dictionary* get##Name##List() const { return m##Name##List; }                                   \
    virtual void set##Name##List(cocos2d::__Dictionary* list);                                                         \
    Name##Data* get##Name##Data(int id) const { return find(m##Name##ById, id, #Name); }                               \
    static Name##Data* get##Name##Data(int id, const cocos2d::__Dictionary* list);                                     \
                                                                                                                       \
private:                                                                                                               \
    cocos2d::RefPtr<cocos2d::__Dictionary> m##Name##List;                                                              \
    std::unordered_map<int, Name##Data*> m##Name##ById;

// The whole project document, read once when a project is loaded. Afterwards only the player's own settings change:
// display, language, volumes and input mapping. All threads may read it.
class ProjectData : public cocos2d::Ref {
public:
    static constexpr int MENU_SCENE_ID = 99999999;

    // The project's folder, with "/" at its end, is put before file names. Null when the document lacks a member that
    // the player can't run without; the log then names the member.
    static ProjectData* create(const json::Value& json, const std::string& projectPath);
    ProjectData();
    ~ProjectData() override;
    static FieldTable getFields(); // the settings

    SceneData* getMenuSceneData() const { return getSceneData(MENU_SCENE_ID); }
    SceneData* getSceneDataByName(const char* name) const; // exact; the first match through folders
    TilesetData* getTilesetDataByName(const char* name) const;
    FontData* getFontDataByName(const char* name) const;
    ImageData* getImageDataByName(const char* name) const;
    TextData* getTextDataByName(const char* name) const;
    MovieData* getMovieDataByName(const char* name) const;
    BgmData* getBgmDataByName(const char* name) const;
    SeData* getSeDataByName(const char* name) const;
    VoiceData* getVoiceDataByName(const char* name) const;
    AnimationData* getAnimationDataByName(const char* name) const;
    ObjectData* getObjectDataByName(const char* name) const;
    DatabaseData* getDatabaseDataByName(const char* name) const;
    AnimParticleImageData* getParticleImageData(int id) const {
        return getParticleImageData(id, mAnimParticleImageList);
    }
    static AnimParticleImageData* getParticleImageData(int id, const cocos2d::__Dictionary* list);

    // Portals inside folders are placed in scenes but are found neither by id nor by name: games rely on it.
    TransitionPortalData* getTransitionPortalData(int id) const;
    TransitionPortalData* getTransitionPortalDataByName(const char* name) const;
    // Adds to out the portals that have an area on that layer (counted from 1), with portals inside folders.
    void getPortalDataList(cocos2d::__Array* portals, int sceneId, int layerId, cocos2d::__Array* out) const;

    // New arrays of the records that are no folders. The content of a folder stands in the folder's place.
    cocos2d::__Array* getObjectArray() const;
    cocos2d::__Array* getPluginArray() const;
    cocos2d::__Array* getVariableArray() const;
    cocos2d::__Array* getSwitchArray() const;

    cocos2d::Size getTileSize() const;
    cocos2d::Size getScreenSize() const;
    cocos2d::Size getSceneSize(const SceneData* scene) const;

    bool getScreenEffect(int index, float* value) const; // false for an index outside the lists
    int getScreenEffectCount() const;                    // counts the effects that are on

    // The player's own settings. A document changes only what it holds.
    rapidjson::Document serializeConfig() const;
    void deserializeConfig(const json::Value& json);

    // Replaces the tags for variables, texts and object names. Texts whose ids are in the list expand to nothing. The
    // ids of expanded texts join the list. A null locale is the main language.
    std::string getExpandedText(const char* locale, const std::string& text, std::list<int>& usedTextIds) const;

    static bool isNumber(const char* text, int* value);    // 0, or digits without a leading 0
    static bool isHexNumber(const char* text, int* value); // hexadecimal digits only
    static std::vector<std::string> stringSplit(const std::string& text, char separator);

    NORV_TEXT(GameIcon)
    NORV_FIELD(EnumGameType, GameType, {})
    NORV_FIELD(int, PlayerCount, 1)
    NORV_FIELD(bool, Mode30Fps, false)
    NORV_FIELD(int, TileWidth, 0)
    NORV_FIELD(int, TileHeight, 0)
    NORV_FIELD(int, ScreenWidth, 0)
    NORV_FIELD(int, ScreenHeight, 0)
    NORV_FIELD(int, ScreenSettings, 0) // 0 window, else full screen
    NORV_FIELD(int, InitScreenSettings, 0)
    NORV_FIELD(bool, MagnifyWindow, false)
    NORV_FIELD(bool, InitMagnifyWindow, false)
    NORV_FIELD(int, WindowMagnification, 1) // counts while the window is magnified
    NORV_FIELD(int, InitWindowMagnification, 1)
    NORV_FIELD(bool, AdjustPixelMagnification, false)
    NORV_FIELD(int, PixelMagnificationType, 0)
    NORV_FIELD(bool, DisplayMenuBar, false)
    NORV_FIELD(bool, DisplayMousePointer, true)
    NORV_FIELD(int, LoadingSceneId, -1)
    NORV_FIELD(float, WallDetectionOverlapMargin, 0.6f)
    NORV_FIELD(bool, Multithreading, true)
    NORV_REF(GameInformationData, GameInformation)
    NORV_REF(SoundSettingData, SoundSetting)
    NORV_REF(ActionProgramSettingData, ActionProgramSetting)
    NORV_REF(cocos2d::__Array, ScreenEffectValueList) // of __Double
    NORV_REF(cocos2d::__Array, ScreenEffectFlagList)  // of __Bool
    NORV_REF(InputMappingData, InputMapping)
    NORV_REF(InputMappingData, InitInputMapping) // as read from the project
    NORV_RECORDS(Scene)
    NORV_RECORDS(Tileset)
    NORV_RECORDS(Font)
    NORV_RECORDS(Image)
    NORV_RECORDS(Movie)
    NORV_RECORDS(Bgm)
    NORV_RECORDS(Se)
    NORV_RECORDS(Voice)
    NORV_RECORDS(Variable)
    NORV_RECORDS(Switch)
    NORV_RECORDS(Text)
    NORV_RECORDS(AnimationOnly)
    NORV_RECORDS(Object)
    NORV_RECORDS(Animation)
    NORV_REF(ObjectActionProgramSettingsData, ObjectActionProgramSettings)
    NORV_REF(cocos2d::__Dictionary, AnimParticleImageList)
    NORV_REF(TransitionFlowData, TransitionFlow)
    NORV_REF(cocos2d::__Array, TransitionPortalList) // folders among them
    NORV_REF(PlayerCharacterData, PlayerCharacterData)
    NORV_RECORDS(Plugin)
    NORV_RECORDS(Database)
    NORV_REF(cocos2d::__Array, ObjectGroup) // names, of __String

    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::__Array* getAnimationDataAllKeys() const; // boxed ids, with those of folders

protected:
    virtual bool init(const json::Value& json, const std::string& projectPath);

private:
    void readSettings(const json::Value& json);
    void leaveOutHugeScenes(cocos2d::__Dictionary* scenes) const;
    void readLists(const json::Value& json, const std::string& projectPath);
    void readParticleImages(const json::Value& json, const std::string& projectPath);

    template<class Record>
    Record* find(const std::unordered_map<int, Record*>& records, int id, const char* kind) const {
        const auto found = records.find(id);
        if (found != records.end()) return found->second;
        mDeadEnds.tell(kind, id);
        return nullptr;
    }

    DeadEnds mDeadEnds;
};

} // namespace norv::data
