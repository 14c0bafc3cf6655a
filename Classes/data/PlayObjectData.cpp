#include "data/PlayObjectData.h"

#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/RunningGame.h"
#include "data/SavedPlay.h"
#include "data/SystemDefinitions.h"

#include <algorithm>
#include <limits>
#include <unordered_set>

namespace norv::data {

namespace {
constexpr int firstUserId = 2000; // switches and variables of the project's own; their ids differ from object to object
} // namespace

PlayObjectData::PlayObjectData() : mLockingObjectIdList(cocos2d::__Array::create()) {}
PlayObjectData::~PlayObjectData() { dropNotes(); }

PlayObjectData* PlayObjectData::create(data::ObjectData* definition) {
    return createRecord<PlayObjectData>(definition);
}
PlayObjectData* PlayObjectData::create(const json::Value& entry) { return createRecord<PlayObjectData>(entry); }

PlayObjectData* PlayObjectData::create(const SavedObjectValues& saved) { return createRecord<PlayObjectData>(saved); }

bool PlayObjectData::init(data::ObjectData* definition) {
    mId = definition->getId();
    setSwitchList(cocos2d::__Dictionary::create());
    setVariableList(cocos2d::__Dictionary::create());
    setup(definition);
    return true;
}

bool PlayObjectData::init(const json::Value& entry) { return init(read<SavedObjectValues>(entry)); }

bool PlayObjectData::init(const SavedObjectValues& saved) {
    mId = saved.id;
    setSwitchList(cocos2d::__Dictionary::create());
    setVariableList(cocos2d::__Dictionary::create());
    load(saved);
    return true;
}

void PlayObjectData::setup(data::ObjectData* definition) {
    link(definition);
    if (mSwitchDefinitions) mSwitchList->reserve(mSwitchDefinitions->count());
    if (mVariableDefinitions) mVariableList->reserve(mVariableDefinitions->count());
    for (data::SwitchData* data : walk<data::SwitchData>(mSwitchDefinitions)) {
        const int id = data->getId();
        if (PlaySwitchData* existing = getSwitchData(id)) {
            existing->setSwitchData(data);
            continue;
        }
        PlaySwitchData* added = PlaySwitchData::create(data);
        added->setReadOnly(isReadOnlyObjectSwitch(id));
        mSwitchList->setObject(added, id);
    }
    for (data::VariableData* data : walk<data::VariableData>(mVariableDefinitions)) {
        const int id = data->getId();
        if (PlayVariableData* existing = getOwnVariable(id)) {
            existing->setVariableData(data);
            continue;
        }
        PlayVariableData* added = PlayVariableData::create(data);
        added->setType(typeOfObjectVariable(id));
        added->setReadOnly(isReadOnlyObjectVariable(id));
        mVariableList->setObject(added, id);
    }
    if (mHitObjectGroupBit == 0) mHitObjectGroupBit = definition->getHitObjectGroupBit();
    listSystemData();
}

void PlayObjectData::setSwitchList(cocos2d::__Dictionary* list) {
    dropNotes();
    mSwitchList = list;
    listSystemData();
}

void PlayObjectData::setVariableList(cocos2d::__Dictionary* list) {
    dropNotes();
    mVariableList = list;
    listSystemData();
}

void PlayObjectData::listSystemData() {
    mNotes->isWritten = true;
    mNotes->switches = 0;
    std::fill(std::begin(mSystemSwitches), std::end(mSystemSwitches), nullptr);
    std::fill(std::begin(mSystemVariables), std::end(mSystemVariables), nullptr);
    for (PlaySwitchData* data : walk<PlaySwitchData>(mSwitchList)) {
        if (data->getId() < static_cast<unsigned int>(systemSwitchEnd)) mSystemSwitches[data->getId()] = data;
        data->setNotes(mNotes);
        if (data->isRequestPending()) mNotes->hasRequests = true;
    }
    for (PlayVariableData* variable : walk<PlayVariableData>(mVariableList)) {
        const unsigned int id = variable->getId();
        if (id < static_cast<unsigned int>(systemVariableEnd)) mSystemVariables[id] = variable;
        variable->setNotes(mNotes);
        if (variable->isRequestPending()) mNotes->hasRequests = true;
    }
    for (int i = 0; i < liveVariableCount; ++i) {
        PlayVariableData* variable = mSystemVariables[liveVariableIds[i]];
        if (variable) variable->setPlace(mLiveValues ? &mLiveValues->variables[i] : nullptr);
    }
}

void PlayObjectData::startLiving(LiveValues* values) {
    values->notes = *mNotes;
    mNotes = &values->notes;
    mLiveValues = values;
    listSystemData();
}

void PlayObjectData::endLiving(const LiveValues* values) {
    if (mLiveValues != values) return;
    mOwnNotes = *mNotes;
    mNotes = &mOwnNotes;
    mLiveValues = nullptr;
    listSystemData();
}

// They may outlive this record.
void PlayObjectData::dropNotes() {
    for (PlaySwitchData* data : walk<PlaySwitchData>(mSwitchList)) data->setNotes(nullptr);
    for (PlayVariableData* variable : walk<PlayVariableData>(mVariableList)) {
        variable->setNotes(nullptr);
        variable->setPlace(nullptr);
    }
}

void PlayObjectData::link(data::ObjectData* definition) {
    setObjectData(definition);
    const PlayData* play = RunningGame::get().getPlayData();
    const PlayObjectData* known = play ? play->getObjectData(definition->getId()) : nullptr;
    if (known && known->getObjectData() == definition) {
        mSwitchDefinitions = known->mSwitchDefinitions;
        mVariableDefinitions = known->mVariableDefinitions;
    } else {
        mSwitchDefinitions = createObjectSwitchDefinitions(definition);
        mVariableDefinitions = createObjectVariableDefinitions(definition);
    }
}

// --- save slots ---

json::Value PlayObjectData::json(json::Allocator& allocator) const { return write(save(), allocator); }

SavedObjectValues PlayObjectData::save() const {
    SavedObjectValues saved;
    saved.id = mId;
    for (const PlaySwitchData* data : walk<PlaySwitchData>(mSwitchList)) saved.switches.push_back(data->save());
    for (const PlayVariableData* data : walk<PlayVariableData>(mVariableList)) saved.variables.push_back(data->save());
    saved.hitObjectGroupBit = mHitObjectGroupBit;
    return saved;
}

namespace {

template<class Data, class T>
void loadList(cocos2d::__Dictionary* list, const std::vector<SavedValue<T>>& saved) {
    std::unordered_set<unsigned int> ids;
    for (const SavedValue<T>& value : saved) {
        ids.insert(value.id);
        auto* data = static_cast<Data*>(list->objectForKey(static_cast<int>(value.id)));
        if (!data) list->setObject(data = cocos2d::autoreleaseIf(true, new Data), static_cast<int>(value.id));
        data->load(value);
    }
    for (Data* data : walk<Data>(list)) {
        if (!ids.contains(data->getId())) data->reset();
    }
}

} // namespace

void PlayObjectData::load(const SavedObjectValues& saved) {
    loadList<PlaySwitchData>(mSwitchList, saved.switches);
    loadList<PlayVariableData>(mVariableList, saved.variables);
    mHitObjectGroupBit = saved.hitObjectGroupBit;
    if (mHitObjectGroupBit == 0 && mObjectData) mHitObjectGroupBit = mObjectData->getHitObjectGroupBit();
    listSystemData();
}

// --- look-up ---

PlaySwitchData* PlayObjectData::findSwitch(int id) const {
    return static_cast<PlaySwitchData*>(mSwitchList->objectForKey(id));
}

PlaySwitchData* PlayObjectData::getSwitchDataByName(const char* name) const {
    return findByDefinitionName<PlaySwitchData>(mSwitchList, &PlaySwitchData::getSwitchData, name);
}

PlayVariableData* PlayObjectData::findVariable(int id) const { return getSharedVariable(getOwnVariable(id)); }

PlayVariableData* PlayObjectData::getVariableDataByName(const char* name) const {
    return getSharedVariable(
        findByDefinitionName<PlayVariableData>(mVariableList, &PlayVariableData::getVariableData, name));
}

PlayVariableData* PlayObjectData::getOwnVariable(int id) const {
    if (id > 0 && id < systemVariableEnd) return mSystemVariables[id];
    return static_cast<PlayVariableData*>(mVariableList->objectForKey(id));
}

PlayVariableData* PlayObjectData::getSharedVariable(PlayVariableData* own) const {
    if (!own || mObjectId == 0 || !isShared(own->getId())) return own;
    const PlayData* play = RunningGame::get().getPlayData();
    const PlayObjectData* definitionRecord = play ? play->getObjectData(mObjectId) : nullptr;
    return definitionRecord ? definitionRecord->getOwnVariable(own->getId()) : own;
}

// --- the values that every object has ---

bool PlayObjectData::setSystemSwitchData(EnumObjectSystemSwitch id, bool value) {
    PlaySwitchData* data = getSwitchData(id);
    return data && data->setValue(value);
}

double PlayObjectData::setSystemVariableData(EnumObjectSystemVariable id, double value) {
    PlayVariableData* variable = getVariableData(id);
    return variable ? variable->setValue(value) : 0;
}

void PlayObjectData::setInitSystemSwitchData(EnumObjectSystemSwitch id, bool value) {
    PlaySwitchData* data = getSwitchData(id);
    if (!data || !data->getSwitchData()) return;
    if (data->getSwitchData()->getInitialValue() != value) {
        data->setSwitchData(withInitialValue(data->getSwitchData(), value));
    }
    data->reset();
}

void PlayObjectData::setInitSystemVariableData(EnumObjectSystemVariable id, double value) {
    PlayVariableData* variable = getVariableData(id);
    if (!variable || !variable->getVariableData()) return;
    if (variable->getVariableData()->getInitialValue() != value) {
        variable->setVariableData(withInitialValue(variable->getVariableData(), value));
    }
    variable->reset();
}

int PlayObjectData::getSystemVariable(int id) const {
    const PlayVariableData* variable = getVariableData(id);
    return variable ? variable->getIntValue() : 0;
}

int PlayObjectData::getInstanceId() const { return getSystemVariable(ObjectVariableInstanceId); }
int PlayObjectData::getInstanceCount() const { return getSystemVariable(ObjectVariableInstanceCount); }
int PlayObjectData::getParentObjectInstanceId() const { return getSystemVariable(ObjectVariableParentInstanceId); }
int PlayObjectData::getControllerId() const { return getSystemVariable(ObjectVariableControllerId); }
int PlayObjectData::getPlayerId() const { return getSystemVariable(ObjectVariablePlayerId); }
int PlayObjectData::getAttackAttribute() const { return getSystemVariable(ObjectVariableAttackAttribute); }

void PlayObjectData::setInstanceId(int id) {
    if (PlayVariableData* variable = getVariableData(ObjectVariableInstanceId)) variable->forceValue(id);
}

int PlayObjectData::setInstanceCount(int count) {
    const int before = getInstanceCount();
    if (PlayVariableData* variable = getVariableData(ObjectVariableInstanceCount)) variable->forceValue(count);
    return before;
}

void PlayObjectData::setParentObjectInstanceId(int id) {
    if (PlayVariableData* variable = getVariableData(ObjectVariableParentInstanceId)) variable->forceValue(id);
}

void PlayObjectData::setControllerId(int id) { setSystemVariableData(ObjectVariableControllerId, id); }
void PlayObjectData::setInitControllerId(int id) { setInitSystemVariableData(ObjectVariableControllerId, id); }
void PlayObjectData::setPlayerId(int id) { setSystemVariableData(ObjectVariablePlayerId, id); }
void PlayObjectData::setAttackAttribute(int attribute) {
    setSystemVariableData(ObjectVariableAttackAttribute, attribute);
}

double PlayObjectData::getHp() const {
    const PlayVariableData* hp = getVariableData(ObjectVariableHp);
    return hp ? hp->getValue() : 0;
}
void PlayObjectData::setHp(double hp) { setSystemVariableData(ObjectVariableHp, hp); }
double PlayObjectData::addHp(double delta) { return setSystemVariableData(ObjectVariableHp, getHp() + delta); }

bool PlayObjectData::setLockTarget(bool locked) {
    PlaySwitchData* data = getSwitchData(ObjectSwitchLockTarget);
    return data && data->forceValue(locked);
}

bool PlayObjectData::setPortalTouched(bool touched) {
    PlaySwitchData* data = getSwitchData(ObjectSwitchPortalTouched);
    return data && data->forceValue(touched);
}

// --- locking ---

// Who has locked the object twice has to let go twice. Some lock it in every frame and never let go.
void PlayObjectData::addLocking(int instanceId) {
    constexpr int mostByOne = 100;
    int count = 0;
    for (const cocos2d::__Integer* entry : walk<cocos2d::__Integer>(mLockingObjectIdList)) {
        count += entry->getValue() == instanceId;
    }
    if (count >= mostByOne) return;
    mLockingObjectIdList->addObject(cocos2d::__Integer::create(instanceId));
    ++mLockChanges;
}

void PlayObjectData::removeLocking(int instanceId) {
    for (int index = mLockingObjectIdList->count() - 1; index >= 0; --index) {
        const auto* entry = static_cast<cocos2d::__Integer*>(mLockingObjectIdList->getObjectAtIndex(index));
        if (entry->getValue() != instanceId) continue;
        mLockingObjectIdList->removeObjectAtIndex(index);
        ++mLockChanges;
        return;
    }
}

bool PlayObjectData::isLocked(int instanceId) const {
    for (const cocos2d::__Integer* entry : walk<cocos2d::__Integer>(mLockingObjectIdList)) {
        if (entry->getValue() == instanceId) return true;
    }
    return false;
}

// --- upkeep ---

void PlayObjectData::reset(bool keepInstanceIds) {
    for (PlaySwitchData* data : walk<PlaySwitchData>(mSwitchList)) data->reset();
    for (PlayVariableData* variable : walk<PlayVariableData>(mVariableList)) {
        const int id = variable->getId();
        const bool isInstanceId = id == ObjectVariableInstanceId || id == ObjectVariableSingleInstanceId;
        if (!(keepInstanceIds && isInstanceId)) variable->reset();
    }
}

void PlayObjectData::update(float dt) {
    if (!mNotes->hasRequests) return;
    mNotes->hasRequests = false;
    const cocos2d::RefPtr<PlayObjectData> alive = this; // a callback may drop the record
    const auto updateAll = [&]<class Data>(const cocos2d::__Dictionary* list) {
        for (Data* data : walk<Data>(list)) {
            data->update(dt);
            if (data->isRequestPending()) mNotes->hasRequests = true;
        }
    };
    updateAll.operator()<PlaySwitchData>(mSwitchList);
    updateAll.operator()<PlayVariableData>(mVariableList);
}

void PlayObjectData::adjustData() {
    for (const int id : {ObjectVariableHp, ObjectVariablePlayerId, ObjectVariableSingleInstanceId}) {
        adjustVariableData(getVariableData(id));
    }
}

void PlayObjectData::adjustVariableData(PlayVariableData* variable) {
    if (!variable) return;
    const double value = variable->getValue();
    if (variable->getId() == ObjectVariableHp) {
        const PlayVariableData* most = getVariableData(ObjectVariableMaxHp);
        variable->setValue(std::max(most ? std::min(value, most->getValue()) : value, 0.0));
    } else if (variable->getId() == ObjectVariablePlayerId) {
        if (value > 4 || value < 0) variable->setValue(value > 4 ? 4 : 0);
    } else if (variable->getId() == ObjectVariableSingleInstanceId) {
        adjustSingleInstanceId(variable);
    }
}

// When the single instance is gone, the one with the smallest id takes its place: among those on the same kind of layer
// as this live object, or among all when this record belongs to none.
void PlayObjectData::adjustSingleInstanceId(PlayVariableData* variable) {
    if (!getObjectData()) return;
    const int objectId = getObjectData()->getId();
    if (RunningGame::get().hasObject(objectId, variable->getIntValue())) return;
    constexpr int none = std::numeric_limits<int>::max();
    struct {
        const PlayObjectData* self;
        int ownLayer = -1;
        int smallest[2] = {none, none};
    } seen{this};
    RunningGame::get().visitObjects(objectId, [&seen](PlayObjectData* record, RunningGame::LayerType layer) {
        if (record == seen.self) seen.ownLayer = layer;
        seen.smallest[layer] = std::min(seen.smallest[layer], record->getInstanceId());
    });
    const int next = seen.ownLayer >= 0 ? seen.smallest[seen.ownLayer] : std::min(seen.smallest[0], seen.smallest[1]);
    if (next != none && next > 0) variable->setValue(next);
}

// --- taking over the values of another object ---

void PlayObjectData::takeOverSwitchList(const PlayObjectData* source) {
    for (const PlaySwitchData* from : walk<PlaySwitchData>(source->mSwitchList)) {
        const int id = from->getId();
        PlaySwitchData* to = nullptr;
        if (id < firstUserId) {
            to = getSwitchData(id);
        } else if (from->getSwitchData()) {
            to = getSwitchDataByName(from->getSwitchData()->getName());
        }
        if (to) to->setValue(from->getValue());
    }
}

void PlayObjectData::takeOverVariableList(const PlayObjectData* source) {
    for (PlayVariableData* own : walk<PlayVariableData>(source->mVariableList)) {
        const PlayVariableData* from = source->getSharedVariable(own);
        if (!from) continue;
        const int id = from->getId();
        PlayVariableData* to = nullptr;
        if (id < firstUserId) {
            to = getVariableData(id);
        } else if (from->getVariableData()) {
            to = getVariableDataByName(from->getVariableData()->getName());
        }
        if (to) to->setValue(from->getValue());
    }
}

} // namespace norv::data
