#include "data/ProjectSettingsData.h"

#include "data/MainLanguage.h"
#include "data/RecordLists.h"
#include "data/RunningGame.h"

namespace norv::data {

namespace {

const Field informationFields[] = {
    field<&GameInformationData::mTitle>("title", required),
    field<&GameInformationData::mAuthor>("author", required),
    field<&GameInformationData::mGenre>("genre", required),
    field<&GameInformationData::mDescription>("description", required),
};

const Field volumeFields[] = {
    field<&SoundSettingData::mBgmVolume>("bgmVolume", required),
    field<&SoundSettingData::mSeVolume>("seVolume", required),
    field<&SoundSettingData::mVoiceVolume>("voiceVolume", required),
};

const Field playerVolumeFields[] = {
    field<&SoundSettingData::mBgmVolume>("bgmVolume", optional),
    field<&SoundSettingData::mSeVolume>("seVolume", optional),
    field<&SoundSettingData::mVoiceVolume>("voiceVolume", optional),
};

const Field boardFields[] = {
    field<&ActionProgramSettingData::mAutoApart>("autoApart", required),
    field<&ActionProgramSettingData::mGridShow>("gridShow", required),
    field<&ActionProgramSettingData::mGridMagnet>("gridMagnet", required),
    field<&ActionProgramSettingData::mActionIconHide>("actionIconHide", required),
    field<&ActionProgramSettingData::mMemo>("memo", required),
};

const Field particleImageFields[] = {
    field<&AnimParticleImageData::mId>("id", required),
    field<&AnimParticleImageData::mFilename>("filename", required),
};

} // namespace

// --- GameInformationData ---

FieldTable GameInformationData::getFields() { return informationFields; }
GameInformationData* GameInformationData::create(const json::Value& json) {
    return createRecord<GameInformationData>(json);
}

bool GameInformationData::init(const json::Value& json) {
    readFields(this, informationFields, json);
    setLanguageList(readTexts(json::member(json, "language")));
    setMainLanguage(json::getString(json, "mainLanguage", "en_US"));
    int userLanguage = getLanguageId(RunningGame::get().getUserLocale().c_str());
    if (userLanguage < 0) userLanguage = getLanguageId(RunningGame::get().getUserLanguage().c_str());
    if (userLanguage >= 0)
        setMainLanguage(static_cast<cocos2d::__String*>(mLanguageList->getObjectAtIndex(userLanguage)));
    if (getMainLanguageId() < 0) mLanguageList->addObject(mMainLanguage);
    setInitMainLanguage(mMainLanguage);
    return true;
}

void GameInformationData::setMainLanguage(cocos2d::__String* language) {
    mMainLanguage = language;
    currentMainLanguage = language ? language->getValue() : "";
}

const char* GameInformationData::getLanguage(int index) const {
    const auto* language =
        mLanguageList ? static_cast<cocos2d::__String*>(mLanguageList->getObjectAtIndex(index)) : nullptr;
    return language ? language->getCString() : nullptr;
}

int GameInformationData::getLanguageId(const char* language) const {
    int index = 0;
    for (cocos2d::__String* entry : walk<cocos2d::__String>(mLanguageList)) {
        if (entry->getValue() == language) return index;
        ++index;
    }
    return -1;
}

// --- SoundSettingData ---

FieldTable SoundSettingData::getFields() { return volumeFields; }
SoundSettingData* SoundSettingData::create(const json::Value& json) { return createRecord<SoundSettingData>(json); }

bool SoundSettingData::init(const json::Value& json) {
    readFields(this, volumeFields, json);
    mInitBgmVolume = mBgmVolume;
    mInitSeVolume = mSeVolume;
    mInitVoiceVolume = mVoiceVolume;
    return true;
}

json::Value SoundSettingData::serialize(json::Allocator& allocator) const {
    json::Value json(rapidjson::kObjectType);
    json.AddMember("bgmVolume", mBgmVolume, allocator);
    json.AddMember("seVolume", mSeVolume, allocator);
    json.AddMember("voiceVolume", mVoiceVolume, allocator);
    return json;
}

bool SoundSettingData::deserialize(const json::Value& json) { return readFields(this, playerVolumeFields, json); }

// --- action program settings ---

FieldTable ActionProgramSettingData::getFields() { return boardFields; }
ActionProgramSettingData* ActionProgramSettingData::create(const json::Value& json) {
    return createRecord<ActionProgramSettingData>(json);
}

ObjectActionProgramSettingsData* ObjectActionProgramSettingsData::create(const json::Value& json) {
    return createRecord<ObjectActionProgramSettingsData>(json);
}

bool ActionProgramSettingData::init(const json::Value& json) { return readFields(this, boardFields, json); }

// --- PlayerCharacterData ---

PlayerCharacterData* PlayerCharacterData::create(const json::Value& json) {
    return createRecord<PlayerCharacterData>(json);
}

bool PlayerCharacterData::init(const json::Value& json) {
    const json::Elements players(json);
    setPlayer1CharacterList(readIntegers(players.at(0)));
    setPlayer2CharacterList(readIntegers(players.at(1)));
    setPlayer3CharacterList(readIntegers(players.at(2)));
    setPlayer4CharacterList(readIntegers(players.at(3)));
    return true;
}

cocos2d::__Array* PlayerCharacterData::getPlayerCharacterLine(int index) const {
    cocos2d::__Array* line = cocos2d::__Array::create();
    for (int player = 0; player < 4; ++player) {
        const cocos2d::__Array* list = getPlayerCharacterList(player);
        cocos2d::Ref* character = list ? list->getObjectAtIndex(index) : nullptr;
        line->addObject(character ? character : cocos2d::__Integer::create(-1));
    }
    return line;
}

cocos2d::__Array* PlayerCharacterData::getPlayerCharacterList(int player) const {
    switch (player) {
    case 0:
        return getPlayer1CharacterList();
    case 1:
        return getPlayer2CharacterList();
    case 2:
        return getPlayer3CharacterList();
    case 3:
        return getPlayer4CharacterList();
    }
    return nullptr;
}

// --- AnimParticleImageData ---

FieldTable AnimParticleImageData::getFields() { return particleImageFields; }
AnimParticleImageData* AnimParticleImageData::create(const json::Value& json) {
    return createRecord<AnimParticleImageData>(json);
}
AnimParticleImageData* AnimParticleImageData::create(int id) { return createRecord<AnimParticleImageData>(id); }

bool AnimParticleImageData::init(const json::Value& json) {
    if (json.IsObject()) return readFields(this, particleImageFields, json);
    return json::read(json, mId);
}

bool AnimParticleImageData::init(int id) {
    mId = id;
    return true;
}

} // namespace norv::data
