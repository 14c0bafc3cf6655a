#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/DatabaseData.h"
#include "data/FontData.h"
#include "data/ImageData.h"
#include "data/MovieData.h"
#include "data/ObjectData.h"
#include "data/PluginData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/SoundData.h"
#include "data/SwitchVariableData.h"
#include "data/TextData.h"
#include "data/TilesetData.h"

#include <charconv>

namespace norv::data {

namespace {

// All look-ups go through folders in one order: a record, then its content, then the next record.

template<class Record>
void index(const cocos2d::__Dictionary* list, std::unordered_map<int, Record*>& byId) {
    for (Record* record : walk<Record>(list)) {
        byId.emplace(static_cast<int>(record->getId()), record); // the first record with this id stays
        index(record->getChildren(), byId);
    }
}

template<class Record>
Record* findById(const cocos2d::__Dictionary* list, int id) {
    for (Record* record : walk<Record>(list)) {
        if (static_cast<int>(record->getId()) == id) return record;
        if (Record* found = findById<Record>(record->getChildren(), id)) return found;
    }
    return nullptr;
}

template<class Record>
Record* findByName(const cocos2d::__Dictionary* list, std::string_view name) {
    for (Record* record : walk<Record>(list)) {
        const cocos2d::__String* own = std::as_const(*record).getName();
        if (own && own->getValue() == name) return record;
        if (Record* found = findByName<Record>(record->getChildren(), name)) return found;
    }
    return nullptr;
}

template<class Record>
void flatten(const cocos2d::__Dictionary* list, cocos2d::__Array* out) {
    for (Record* record : walk<Record>(list)) {
        flatten<Record>(record->getChildren(), out);
        if (!record->getFolder()) out->addObject(record);
    }
}

template<class Record>
cocos2d::__Array* flattened(const cocos2d::__Dictionary* list) {
    cocos2d::__Array* out = cocos2d::__Array::create();
    flatten<Record>(list, out);
    return out;
}

void addAnimationKeys(const cocos2d::__Dictionary* list, cocos2d::__Array* keys) {
    for (AnimationData* animation : walk<AnimationData>(list)) {
        keys->addObject(cocos2d::__Integer::create(static_cast<int>(animation->getId())));
        addAnimationKeys(animation->getChildren(), keys);
    }
}

bool hasAreaOn(const TransitionPortalData* portal, int sceneId, int layerId) {
    for (const AreaSettingData* area : walk<AreaSettingData>(portal->getAreaSettingList())) {
        if (area->getSceneId() == sceneId && area->getLayerIndex() == layerId - 1) return true;
    }
    return false;
}

bool parseNumber(std::string_view text, int base, int* value) {
    *value = 0;
    const bool digitFirst = !text.empty() && std::isxdigit(static_cast<unsigned char>(text.front()));
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), *value, base);
    if (digitFirst && error == std::errc() && end == text.data() + text.size()) return true;
    *value = 0;
    return false;
}

} // namespace

// LIST(Variable) gives what NORV_RECORDS(Variable) declares; NAMED_LIST(Scene) gives getSceneDataByName too.
#define LIST(Name)                                                                                                     \
    void ProjectData::set##Name##List(cocos2d::__Dictionary* list) {                                                   \
        m##Name##List = list;                                                                                          \
        m##Name##ById.clear();                                                                                         \
        index(list, m##Name##ById);                                                                                    \
    }                                                                                                                  \
    Name##Data* ProjectData::get##Name##Data(int id, const cocos2d::__Dictionary* list) {                              \
        return findById<Name##Data>(list, id);                                                                         \
    }
#define NAMED_LIST(Name)                                                                                               \
    LIST(Name)                                                                                                         \
    Name##Data* ProjectData::get##Name##DataByName(const char* name) const {                                           \
        return name ? findByName<Name##Data>(m##Name##List, name) : nullptr;                                           \
    }

NAMED_LIST(Scene);
NAMED_LIST(Tileset);
NAMED_LIST(Font);
NAMED_LIST(Image);
NAMED_LIST(Movie);
NAMED_LIST(Bgm);
NAMED_LIST(Se);
NAMED_LIST(Voice);
NAMED_LIST(Text);
NAMED_LIST(Animation);
NAMED_LIST(Object);
NAMED_LIST(Database);
LIST(Variable);
LIST(Switch);
LIST(AnimationOnly);
LIST(Plugin);

AnimParticleImageData* ProjectData::getParticleImageData(int id, const cocos2d::__Dictionary* list) {
    return list ? static_cast<AnimParticleImageData*>(list->objectForKey(id)) : nullptr;
}

TransitionPortalData* ProjectData::getTransitionPortalData(int id) const {
    for (TransitionPortalData* portal : walk<TransitionPortalData>(mTransitionPortalList)) {
        if (portal->getId() == id) return portal;
    }
    return nullptr;
}

TransitionPortalData* ProjectData::getTransitionPortalDataByName(const char* name) const {
    for (TransitionPortalData* portal : walk<TransitionPortalData>(mTransitionPortalList)) {
        if (name && std::string_view(portal->getName()) == name) return portal;
    }
    return nullptr;
}

void ProjectData::getPortalDataList(cocos2d::__Array* portals, int sceneId, int layerId, cocos2d::__Array* out) const {
    for (TransitionPortalData* portal : walk<TransitionPortalData>(portals)) {
        if (portal->getFolder()) {
            getPortalDataList(portal->getChildren(), sceneId, layerId, out);
        } else if (hasAreaOn(portal, sceneId, layerId)) {
            out->addObject(portal);
        }
    }
}

cocos2d::__Array* ProjectData::getObjectArray() const { return flattened<ObjectData>(mObjectList); }
cocos2d::__Array* ProjectData::getPluginArray() const { return flattened<PluginData>(mPluginList); }
cocos2d::__Array* ProjectData::getVariableArray() const { return flattened<VariableData>(mVariableList); }
cocos2d::__Array* ProjectData::getSwitchArray() const { return flattened<SwitchData>(mSwitchList); }

cocos2d::__Array* ProjectData::getAnimationDataAllKeys() const {
    cocos2d::__Array* keys = cocos2d::__Array::create();
    addAnimationKeys(mAnimationList, keys);
    return keys;
}

cocos2d::Size ProjectData::getTileSize() const { return {float(mTileWidth), float(mTileHeight)}; }
cocos2d::Size ProjectData::getScreenSize() const { return {float(mScreenWidth), float(mScreenHeight)}; }
cocos2d::Size ProjectData::getSceneSize(const SceneData* scene) const {
    return {float(int64_t(mScreenWidth) * scene->getHorzScreenCount()),
            float(int64_t(mScreenHeight) * scene->getVertScreenCount())};
}

bool ProjectData::getScreenEffect(int index, float* value) const {
    const auto* flag = static_cast<cocos2d::__Bool*>(mScreenEffectFlagList->getObjectAtIndex(index));
    const auto* amount = static_cast<cocos2d::__Double*>(mScreenEffectValueList->getObjectAtIndex(index));
    if (!flag || !amount) return false;
    if (value) *value = static_cast<float>(amount->getValue());
    return flag->getValue();
}

int ProjectData::getScreenEffectCount() const {
    int count = 0;
    for (const cocos2d::__Bool* flag : walk<cocos2d::__Bool>(mScreenEffectFlagList)) count += flag->getValue();
    return count;
}

bool ProjectData::isNumber(const char* text, int* value) {
    const std::string_view digits = text ? text : "";
    const bool leadingZero = digits.size() > 1 && digits.front() == '0';
    return parseNumber(leadingZero ? "" : digits, 10, value);
}

bool ProjectData::isHexNumber(const char* text, int* value) { return parseNumber(text ? text : "", 16, value); }

std::vector<std::string> ProjectData::stringSplit(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find(separator, start), text.size());
        pieces.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return pieces;
}

} // namespace norv::data
