#pragma once

#include "data/RecordFields.h"

// The small settings records of the project document.
namespace norv::data {

class GameInformationData : public cocos2d::Ref {
public:
    static GameInformationData* create(const json::Value& json);
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    const char* getLanguage(int index) const;      // null outside the list
    int getLanguageId(const char* language) const; // the language's place in the list, -1 when it isn't there
    int getLanguageCount() const { return mLanguageList ? mLanguageList->count() : 0; }
    int getMainLanguageId() { return getLanguageId(getMainLanguage()); }
    int getInitMainLanguageId() { return getLanguageId(getInitMainLanguage()); }

    // The main language, as "ja_JP". The player can change it; texts and fonts follow.
    virtual cocos2d::__String* getMainLanguage() const { return mMainLanguage; }
    virtual void setMainLanguage(cocos2d::__String* language);
    const char* getMainLanguage() { return mMainLanguage ? mMainLanguage->getCString() : ""; }

    NORV_TEXT(Title)
    NORV_TEXT(Author)
    NORV_TEXT(Genre)
    NORV_TEXT(Description)
    NORV_TEXT(InitMainLanguage)              // as chosen at loading
    NORV_REF(cocos2d::__Array, LanguageList) // of __String

private:
    cocos2d::RefPtr<cocos2d::__String> mMainLanguage;
};

// Volumes in percent.
class SoundSettingData : public cocos2d::Ref {
public:
    static SoundSettingData* create(const json::Value& json);
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    json::Value serialize(json::Allocator& allocator) const;
    bool deserialize(const json::Value& json); // changes only the current volumes that the document holds

    NORV_FIELD(int, BgmVolume, 100)
    NORV_FIELD(int, SeVolume, 100)
    NORV_FIELD(int, VoiceVolume, 100)
    NORV_FIELD(int, InitBgmVolume, 100) // as read from the project
    NORV_FIELD(int, InitSeVolume, 100)
    NORV_FIELD(int, InitVoiceVolume, 100)
};

// Settings of the editor's action boards, kept as they are.
class ActionProgramSettingData : public cocos2d::Ref {
public:
    static ActionProgramSettingData* create(const json::Value& json);
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, AutoApart, false)
    NORV_FIELD(bool, GridShow, false)
    NORV_FIELD(bool, GridMagnet, false)
    NORV_FIELD(bool, ActionIconHide, false)
    NORV_TEXT(Memo)
};

class ObjectActionProgramSettingsData : public ActionProgramSettingData {
public:
    static ObjectActionProgramSettingsData* create(const json::Value& json);
};

// The objects that each of the four players can play, as lists of boxed object ids.
class PlayerCharacterData : public cocos2d::Ref {
public:
    static PlayerCharacterData* create(const json::Value& json);
    virtual bool init(const json::Value& json);

    cocos2d::__Array* getPlayerCharacterList(int player) const; // players count from 0; null for any other number

    NORV_REF(cocos2d::__Array, Player1CharacterList)
    NORV_REF(cocos2d::__Array, Player2CharacterList)
    NORV_REF(cocos2d::__Array, Player3CharacterList)
    NORV_REF(cocos2d::__Array, Player4CharacterList)

    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::__Array* getPlayerCharacterLine(int index) const; // the four players' entries; -1 where a list is shorter
};

class AnimParticleImageData : public cocos2d::Ref {
public:
    static constexpr int BUILT_IN_PARTICLE_ID_START = 1; // the built-in images have the ids -1 to -31
    static constexpr int BUILT_IN_PARTICLE_ID_MAX = 31;

    static AnimParticleImageData* create(const json::Value& json);
    static AnimParticleImageData* create(int id);
    virtual bool init(const json::Value& json); // an object, or a plain number, which is the id
    static FieldTable getFields();
    virtual bool init(int id);

    NORV_FIELD(int, Id, 0)
    NORV_TEXT(Filename)
};

} // namespace norv::data
