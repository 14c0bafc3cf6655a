#include "data/PlayObjectData.h"

#include "base/Numbers.h"
#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/RunningGame.h"
#include "data/SavedPlay.h"
#include "data/SystemDefinitions.h"

#include <algorithm>
#include <limits>
#include <type_traits>
#include <unordered_set>

namespace norv::data {

namespace {
constexpr int firstUserId = 2000; // of the project's own switches and variables, whose ids differ from object to object

bool isPhysicsSwitch(int id) {
    return id >= ObjectSwitchAffectOtherPhysics && id <= ObjectSwitchFollowConnectedPhysics;
}

// Where a live object keeps a variable that it drives; null for all other variables.
PlayValue<double>* findPlace(LiveValues* values, int id) {
    for (int i = 0; values && i < liveVariableCount; ++i) {
        if (liveVariableIds[i] == id) return &values->variables[i];
    }
    return nullptr;
}

void setDefinition(PlaySwitchData* data, SwitchData* definition) { data->setSwitchData(definition); }
void setDefinition(PlayVariableData* data, VariableData* definition) { data->setVariableData(definition); }

// Many save slots lack these marks of the built-in switches and variables: they were saved in a game that had itself
// been loaded.
void keepBuiltInMarks(PlaySwitchData* data) {
    if (isReadOnlyObjectSwitch(static_cast<int>(data->getId()))) data->setReadOnly(true);
}
void keepBuiltInMarks(PlayVariableData* variable) {
    const int id = static_cast<int>(variable->getId());
    if (isReadOnlyObjectVariable(id)) variable->setReadOnly(true);
    if (typeOfObjectVariable(id) != PlayVariableData::Ordinary) variable->setType(typeOfObjectVariable(id));
}

} // namespace

PlayObjectData::PlayObjectData() = default;
PlayObjectData::~PlayObjectData() { untie(); }

PlayObjectData* PlayObjectData::create(data::ObjectData* definition) {
    return createRecord<PlayObjectData>(definition);
}
PlayObjectData* PlayObjectData::create(const json::Value& entry) { return createRecord<PlayObjectData>(entry); }

PlayObjectData* PlayObjectData::create(const SavedObjectValues& saved) { return createRecord<PlayObjectData>(saved); }

bool PlayObjectData::init(data::ObjectData* definition) {
    mId = definition->getId();
    setup(definition);
    return true;
}

bool PlayObjectData::init(const json::Value& entry) { return init(read<SavedObjectValues>(entry)); }

bool PlayObjectData::init(const SavedObjectValues& saved) {
    mId = saved.id;
    load(saved);
    return true;
}

void PlayObjectData::setup(data::ObjectData* definition) {
    link(definition);
    const auto linkAll = [](auto& list) {
        list.forEach([&list](auto* data) {
            if (auto* known = list.getDefinition(static_cast<int>(data->getId()))) setDefinition(data, known);
        });
    };
    linkAll(mSwitches);
    linkAll(mVariables);
    if (getHitObjectGroupBit() == 0) setHitObjectGroupBit(definition->getHitObjectGroupBit());
    tie();
}

void PlayObjectData::link(data::ObjectData* definition) {
    setObjectData(definition);
    const PlayData* play = RunningGame::get().getPlayData();
    const PlayObjectData* known = play ? play->getObjectData(definition->getId()) : nullptr;
    if (known && known->getObjectData() == definition) {
        mSwitches.shareDefinitions(known->mSwitches);
        mVariables.shareDefinitions(known->mVariables);
        mSwitchesAtStart = known->mSwitchesAtStart;
        return;
    }
    mSwitches.setDefinitions(createObjectSwitchDefinitions(definition));
    mVariables.setDefinitions(createObjectVariableDefinitions(definition));
    mSwitchesAtStart = 0;
    for (const SwitchData* data : mSwitches.walkDefinitions()) {
        if (data->getId() < PlayNotes::switchCount && data->getInitialValue()) mSwitchesAtStart |= 1u << data->getId();
    }
}

// --- making switches and variables ---

PlaySwitchData* PlayObjectData::build(SwitchData* definition) const {
    PlaySwitchData* data = PlaySwitchData::create(definition);
    const int id = static_cast<int>(definition->getId());
    const bool isLocked = mArePhysicsSwitchesLocked && isPhysicsSwitch(id);
    if (isLocked) data->setValue(false);
    data->setReadOnly(isLocked || isReadOnlyObjectSwitch(id));
    return data;
}

PlayVariableData* PlayObjectData::build(VariableData* definition) const {
    PlayVariableData* variable = PlayVariableData::create(definition);
    const int id = static_cast<int>(definition->getId());
    variable->setType(typeOfObjectVariable(id));
    variable->setReadOnly(isReadOnlyObjectVariable(id));
    if (id == ObjectVariableFixedAnimationFrame) variable->setObject(mObject.get());
    if (PlayValue<double>* place = findPlace(mLiveValues, id)) variable->joinPlace(place);
    return variable;
}

template<class List>
typename List::Value* PlayObjectData::make(List& list, int id) const {
    auto* definition = list.getDefinition(id);
    if (!definition) return nullptr;
    auto* data = build(definition);
    data->setNotes(mNotes);
    list.add(data);
    if constexpr (std::is_same_v<List, Switches>) {
        if (id == ObjectSwitchInvincible && mInvincibleListener) mInvincibleListener->switchMade(data);
    }
    return data;
}
// The header calls these functions, too.
template PlaySwitchData* PlayObjectData::make(Switches& list, int id) const;
template PlayVariableData* PlayObjectData::make(Variables& list, int id) const;

// The values of driven variables may differ from those of the definitions.
void PlayObjectData::makeDrivenVariables() const {
    for (const int id : liveVariableIds) getOrMake(mVariables, id);
}

void PlayObjectData::setInvincibleListener(InvincibleListener* listener) {
    mInvincibleListener = listener;
    PlaySwitchData* made = mSwitches.find(ObjectSwitchInvincible);
    if (made && listener) listener->switchMade(made);
}

void PlayObjectData::lockPhysicsSwitches() {
    mArePhysicsSwitchesLocked = true;
    for (int id = 0; id < systemSwitchEnd; ++id) {
        if (isPhysicsSwitch(id) && mNotes->switches >> id & 1) getSwitchData(id); // a made switch is off from now on
    }
}

// --- the live object ---

// Tells all made switches and variables where the notes are, and the driven ones where the live object keeps their
// values.
void PlayObjectData::tie() {
    mNotes->hasNewSwitches = mNotes->hasNewVariables = true;
    mNotes->switches = mSwitchesAtStart;
    const auto note = [this](auto* data) {
        data->setNotes(mNotes);
        if (data->isRequestPending()) mNotes->hasRequests = true;
    };
    mSwitches.forEach(note);
    mVariables.forEach(note);
    for (int i = 0; i < liveVariableCount; ++i) {
        PlayVariableData* variable = mVariables.find(liveVariableIds[i]);
        if (variable) variable->setPlace(mLiveValues ? &mLiveValues->variables[i] : nullptr);
    }
}

// The switches and variables may outlive this record.
void PlayObjectData::untie() {
    mSwitches.forEach([](PlaySwitchData* data) { data->setNotes(nullptr); });
    mVariables.forEach([](PlayVariableData* variable) {
        variable->setNotes(nullptr);
        variable->setPlace(nullptr);
    });
}

void PlayObjectData::startLiving(PlayNotes* notes, LiveValues* values, const norv::Object* object) {
    for (int i = 0; i < liveVariableCount; ++i) {
        const double value = getSystemVariable(liveVariableIds[i]);
        values->variables[i] = mLiveValues ? mLiveValues->variables[i] : PlayValue<double>{value, value};
    }
    *notes = *mNotes;
    mNotes = notes;
    mLiveValues = values;
    mObject = object;
    if (PlayVariableData* frame = mVariables.find(ObjectVariableFixedAnimationFrame)) frame->setObject(object);
    tie();
}

void PlayObjectData::endLiving(const LiveValues* values) {
    if (mLiveValues != values) return;
    if (getReferenceCount() > 1) makeDrivenVariables(); // else no other code can ask for them
    mOwnNotes = *mNotes;
    mNotes = &mOwnNotes;
    mLiveValues = nullptr;
    tie();
}

void PlayObjectData::drive(LiveVariable which, double value) {
    if (PlayVariableData* variable = mVariables.find(liveVariableIds[which])) {
        variable->setExternalValue(value);
    } else {
        mLiveValues->variables[which].write(value);
    }
}

// --- lists ---

// In the order of the definitions, followed by values that only a save knows.
template<class List>
cocos2d::__Dictionary* PlayObjectData::listAll(List& list) const {
    cocos2d::__Dictionary* all = cocos2d::__Dictionary::create();
    for (const auto* definition : list.walkDefinitions()) {
        const int id = static_cast<int>(definition->getId());
        all->setObject(getOrMake(list, id), id);
    }
    list.forEach([&](auto* data) {
        const int id = static_cast<int>(data->getId());
        if (!list.getDefinition(id)) all->setObject(data, id);
    });
    return all;
}

template<class List>
void PlayObjectData::replace(List& list, cocos2d::__Dictionary* values) {
    untie();
    list.clear();
    for (auto* data : walk<typename List::Value>(values)) list.add(data);
    tie();
}

cocos2d::__Dictionary* PlayObjectData::getSwitchList() const { return listAll(mSwitches); }
cocos2d::__Dictionary* PlayObjectData::getVariableList() const { return listAll(mVariables); }
void PlayObjectData::setSwitchList(cocos2d::__Dictionary* list) { replace(mSwitches, list); }
void PlayObjectData::setVariableList(cocos2d::__Dictionary* list) { replace(mVariables, list); }

// --- save slots ---

json::Value PlayObjectData::json(json::Allocator& allocator) const { return write(save(), allocator); }

template<class List, class Saved>
void PlayObjectData::save(const List& list, std::vector<Saved>& saved) const {
    for (auto* definition : list.walkDefinitions()) {
        const auto* made = list.find(static_cast<int>(definition->getId()));
        saved.push_back((made ? made : build(definition))->save());
    }
    list.forEach([&](const auto* data) {
        if (!list.getDefinition(static_cast<int>(data->getId()))) saved.push_back(data->save());
    });
}

SavedObjectValues PlayObjectData::save() const {
    const cocos2d::AutoreleaseScope scope; // many records are made for their saved form alone
    SavedObjectValues saved;
    saved.id = mId;
    save(mSwitches, saved.switches);
    save(mVariables, saved.variables);
    saved.hitObjectGroupBit = getHitObjectGroupBit();
    saved.hitTileGroupBit = getHitTileGroupBit();
    for (const Locker& locker : mLockers) saved.lockedBy.insert(saved.lockedBy.end(), locker.times, locker.instanceId);
    return saved;
}

template<class List, class Saved>
void PlayObjectData::load(List& list, const std::vector<Saved>& saved) {
    std::unordered_set<unsigned int> ids;
    for (const Saved& value : saved) {
        ids.insert(value.id);
        const int id = static_cast<int>(value.id);
        auto* definition = list.getDefinition(id);
        auto* data = list.find(id);
        if (!data && definition && build(definition)->save() == value) continue; // an unmade value already is like that
        if (!data) data = make(list, id);
        if (!data) data = cocos2d::autoreleaseIf(true, new typename List::Value);
        data->load(value);
        keepBuiltInMarks(data);
        list.add(data);
    }
    list.forEach([&ids](auto* data) {
        if (!ids.contains(data->getId())) data->reset();
    });
}

void PlayObjectData::load(const SavedObjectValues& saved) {
    const cocos2d::AutoreleaseScope scope;
    if (mLiveValues) makeDrivenVariables();
    load(mSwitches, saved.switches);
    load(mVariables, saved.variables);
    setHitObjectGroupBit(saved.hitObjectGroupBit.value_or(mObjectData ? mObjectData->getHitObjectGroupBit() : 0));
    setHitTileGroupBit(saved.hitTileGroupBit);
    mLockers.clear();
    ++mLockChanges;
    for (const int id : saved.lockedBy) addLocking(id);
    tie();
}

// --- look-up ---

namespace {

template<class List>
int findIdByName(const List& list, std::string_view name) {
    for (auto* definition : list.walkDefinitions()) {
        if (definition->getName() == name) return static_cast<int>(definition->getId());
    }
    return -1;
}

} // namespace

PlaySwitchData* PlayObjectData::getSwitchDataByName(const char* name) const {
    return getSwitchData(findIdByName(mSwitches, name));
}

PlayVariableData* PlayObjectData::getVariableDataByName(const char* name) const {
    return getVariableData(findIdByName(mVariables, name));
}

PlayVariableData* PlayObjectData::getSharedVariable(int id) const {
    const PlayData* play = RunningGame::get().getPlayData();
    const PlayObjectData* definitionRecord = play ? play->getObjectData(static_cast<int>(mObjectId)) : nullptr;
    return definitionRecord ? definitionRecord->getVariableData(id) : getOrMake(mVariables, id);
}

// --- values that every object has ---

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
    if (!mVariables.find(id) && !findPlace(mLiveValues, id) && getSystemVariable(id) == value) return;
    PlayVariableData* variable = getVariableData(id);
    if (!variable || !variable->getVariableData()) return;
    if (variable->getVariableData()->getInitialValue() != value) {
        variable->setVariableData(withInitialValue(variable->getVariableData(), value));
    }
    variable->reset();
}

double PlayObjectData::getSystemVariable(int id) const {
    const PlayVariableData* made = isShared(id) ? getVariableData(id) : mVariables.find(id);
    if (made) return made->getValue();
    if (const PlayValue<double>* place = findPlace(mLiveValues, id)) return place->value;
    const VariableData* definition = mVariables.getDefinition(id);
    return definition ? definition->getInitialValue() : 0;
}

bool PlayObjectData::getSwitchValue(int id) const {
    if (const PlaySwitchData* made = mSwitches.find(id)) return made->getValue();
    const SwitchData* definition = mSwitches.getDefinition(id);
    return definition && definition->getInitialValue() && !(mArePhysicsSwitchesLocked && isPhysicsSwitch(id));
}

int PlayObjectData::getSystemInt(int id) const { return cocos2d::truncateToInt(getSystemVariable(id)); }

int PlayObjectData::getInstanceId() const { return getSystemInt(ObjectVariableInstanceId); }
int PlayObjectData::getInstanceCount() const { return getSystemInt(ObjectVariableInstanceCount); }
int PlayObjectData::getParentObjectInstanceId() const { return getSystemInt(ObjectVariableParentInstanceId); }
int PlayObjectData::getControllerId() const { return getSystemInt(ObjectVariableControllerId); }
int PlayObjectData::getPlayerId() const { return getSystemInt(ObjectVariablePlayerId); }
int PlayObjectData::getAttackAttribute() const { return getSystemInt(ObjectVariableAttackAttribute); }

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

double PlayObjectData::getHp() const { return getSystemVariable(ObjectVariableHp); }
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

cocos2d::__Array* PlayObjectData::getLockingObjectIdList() const {
    cocos2d::__Array* ids = cocos2d::__Array::create();
    for (const Locker& locker : mLockers) {
        for (int i = 0; i < locker.times; ++i) ids->addObject(cocos2d::__Integer::create(locker.instanceId));
    }
    return ids;
}

std::vector<PlayObjectData::Locker>::iterator PlayObjectData::findLocker(int instanceId) {
    return std::find_if(mLockers.begin(), mLockers.end(),
                        [=](const Locker& locker) { return locker.instanceId == instanceId; });
}

// An object that has locked this one twice has to release it twice. Some objects lock it in every frame and never
// release it.
void PlayObjectData::addLocking(int instanceId) {
    constexpr int mostByOne = 100;
    const auto locker = findLocker(instanceId);
    if (locker != mLockers.end()) {
        locker->times = std::min(locker->times + 1, mostByOne);
        return;
    }
    if (mLockers.empty()) ++mLockChanges;
    mLockers.push_back({instanceId, 1});
}

void PlayObjectData::removeLocking(int instanceId) {
    const auto locker = findLocker(instanceId);
    if (locker == mLockers.end() || --locker->times > 0) return;
    mLockers.erase(locker);
    if (mLockers.empty()) ++mLockChanges;
}

bool PlayObjectData::isLocked(int instanceId) const {
    return std::any_of(mLockers.begin(), mLockers.end(),
                       [=](const Locker& locker) { return locker.instanceId == instanceId; });
}

void PlayObjectData::renameLockers(const std::function<int(int)>& getNewId) {
    if (mLockers.empty()) return;
    for (Locker& locker : mLockers) locker.instanceId = getNewId(locker.instanceId);
    std::erase_if(mLockers, [](const Locker& locker) { return locker.instanceId < 0; });
    if (!mLockers.empty()) return;
    ++mLockChanges;
    setLockTarget(false);
}

// --- upkeep ---

void PlayObjectData::reset(bool keepsLiving) {
    // Which object it is, and where and how it stands. Commands that run right after a reset ask for both.
    static constexpr int ofLiving[] = {
        ObjectVariableInstanceId, ObjectVariableSingleInstanceId, ObjectVariableInstanceCount,
        ObjectVariablePlayerId,   ObjectVariableParentInstanceId, ObjectVariableX,
        ObjectVariableY,          ObjectVariableVelocityX,        ObjectVariableVelocityY,
        ObjectVariableScalingX,   ObjectVariableScalingY,         ObjectVariableDisplayDirection};
    if (mLiveValues) makeDrivenVariables();
    mSwitches.forEach([](PlaySwitchData* data) { data->reset(); });
    mVariables.forEach([keepsLiving](PlayVariableData* variable) {
        const bool isOfLiving = std::ranges::find(ofLiving, variable->getId()) != std::end(ofLiving);
        if (!(keepsLiving && isOfLiving)) variable->reset();
    });
}

void PlayObjectData::update(float dt) {
    if (!mNotes->hasRequests) return;
    mNotes->hasRequests = false;
    const cocos2d::RefPtr<PlayObjectData> alive = this; // a callback may drop the record
    const auto update = [this, dt](auto* data) {
        data->update(dt);
        if (data->isRequestPending()) mNotes->hasRequests = true;
    };
    mSwitches.forEach(update);
    mVariables.forEach(update);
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
        const double most = mObjectData ? getSystemVariable(ObjectVariableMaxHp) : value;
        variable->setValue(std::max(std::min(value, most), 0.0));
    } else if (variable->getId() == ObjectVariablePlayerId) {
        if (value > 4 || value < 0) variable->setValue(value > 4 ? 4 : 0);
    } else if (variable->getId() == ObjectVariableSingleInstanceId) {
        adjustSingleInstanceId(variable);
    }
}

// When the single instance is gone, the object with the smallest id takes its place. It is chosen among objects on the
// same kind of layer as this live object, or among all when this record belongs to no live object.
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

// The project's own switches and variables are found by name, as their ids differ from object to object.
namespace {

template<class List, class Definition>
int findCounterpart(const List& list, Definition* definition) {
    const int id = static_cast<int>(definition->getId());
    return id < firstUserId ? id : findIdByName(list, definition->getName());
}

} // namespace

PlayVariableData* PlayObjectData::getCounterpart(const PlayVariableData* variable) const {
    VariableData* definition = variable->getVariableData();
    return definition ? getVariableData(findCounterpart(mVariables, definition)) : nullptr;
}

void PlayObjectData::takeOverSwitchList(const PlayObjectData* source) {
    for (SwitchData* definition : source->mSwitches.walkDefinitions()) {
        const int id = findCounterpart(mSwitches, definition);
        const int sourceId = static_cast<int>(definition->getId());
        const PlaySwitchData* made = source->mSwitches.find(sourceId);
        const bool value = made ? made->getLastingValue() : source->getSwitchValue(sourceId);
        if (!mSwitches.find(id) && getSwitchValue(id) == value) continue; // an unmade switch already is like that
        if (PlaySwitchData* data = getSwitchData(id)) data->setValue(value);
    }
}

void PlayObjectData::takeOverVariableList(const PlayObjectData* source) {
    for (VariableData* definition : source->mVariables.walkDefinitions()) {
        const int id = findCounterpart(mVariables, definition);
        const double value = source->getSystemVariable(static_cast<int>(definition->getId()));
        if (takeOverUnmade(id, value)) continue;
        if (PlayVariableData* variable = getVariableData(id)) variable->setValue(value);
    }
}

// Does what setValue() would do to a variable that isn't made yet. False when the variable has to be made for that.
bool PlayObjectData::takeOverUnmade(int id, double value) {
    if (isShared(id) || mVariables.find(id)) return false;
    if (!mVariables.getDefinition(id) || isReadOnlyObjectVariable(id)) return true;
    if (typeOfObjectVariable(id) != PlayVariableData::Ordinary) return false; // its owner has to take note
    if (PlayValue<double>* place = findPlace(mLiveValues, id)) {
        place->write(value);
        mNotes->hasNewVariables = true;
        return true;
    }
    return getSystemVariable(id) == value;
}

} // namespace norv::data
