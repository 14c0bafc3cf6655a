#include "data/PlayData.h"
#include "data/RunningGame.h"
#include "data/SystemDefinitions.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"
#include "script/Norv.h"
#include "script/ScriptCall.h"
#include "script/ScriptInstance.h"

// Norv.switches and Norv.variables, which the whole project shares, and the switches and variables of each instance.
// All work alike: get(id) gives an object with getValue() and setValue().

namespace norv {

using data::PlayObjectData;
using data::PlaySwitchData;
using data::PlayVariableData;
using Constant = ScriptObjectType::Constant;

namespace {

// --- differences between switches and variables ---

struct Switches {
    using Value = PlaySwitchData;
    static constexpr const char* name = "switches";
    static constexpr const char* record = "switch";
    static constexpr const char* key = "switchId";
    static constexpr auto commonList = &data::PlayData::getCommonSwitchList;
    static constexpr auto definition = &PlaySwitchData::getSwitchData;
    static constexpr auto find = &PlayObjectData::getSwitchData;
    static constexpr auto findByName = &PlayObjectData::getSwitchDataByName;
    static constexpr auto adjust = &PlayObjectData::adjustSwitchData;

    static bool read(const ScriptCall& call, bool* value) {
        int number;
        if (!call.arguments.get(0).isBoolean()) return call.getWhole(0, &number) && (*value = number != 0, true);
        *value = call.arguments[0].toBoolean();
        return true;
    }
    template<class Change>
    static void change(const Change& change) {
        const Scene* scene = GameManager::getInstance()->getCurrentScene();
        scene ? scene->changeSwitch(change) : change();
    }
};

struct Variables {
    using Value = PlayVariableData;
    static constexpr const char* name = "variables";
    static constexpr const char* record = "variable";
    static constexpr const char* key = "variableId";
    static constexpr auto commonList = &data::PlayData::getCommonVariableList;
    static constexpr auto definition = &PlayVariableData::getVariableData;
    static constexpr auto find = &PlayObjectData::getVariableData;
    static constexpr auto findByName = &PlayObjectData::getVariableDataByName;
    static constexpr auto adjust = &PlayObjectData::adjustVariableData;

    static bool read(const ScriptCall& call, double* value) {
        if (!call.arguments.get(0).isNumber()) return false;
        *value = call.arguments[0].toNumber();
        return true;
    }
    template<class Change>
    static void change(const Change& change) {
        change();
    }
};

// --- where they are ---

template<class Kind>
struct Common {
    bool readKeys(const ScriptCall&) { return true; }
    bool writeKeys(JSContext*, JS::HandleObject) const { return true; }

    const cocos2d::__Dictionary* getList() const {
        const data::PlayData* play = data::play();
        return play ? (play->*Kind::commonList)() : nullptr;
    }
    typename Kind::Value* find(int id) const {
        const cocos2d::__Dictionary* list = getList();
        return list ? static_cast<typename Kind::Value*>(list->objectForKey(id)) : nullptr;
    }
    typename Kind::Value* findByName(const std::string& name) const {
        return data::findByDefinitionName(getList(), Kind::definition, name);
    }
    void adjust(typename Kind::Value*) const {}
};

template<class Kind>
struct OfInstance {
    int instanceId = -1, objectId = -1;

    bool readKeys(const ScriptCall& call) {
        return call.getOwn("instanceId", &instanceId) && call.getOwn("objectId", &objectId);
    }
    bool writeKeys(JSContext* context, JS::HandleObject object) const {
        return addCopy(context, object, "instanceId", instanceId) && addCopy(context, object, "objectId", objectId);
    }
    PlayObjectData* getRecord() const {
        const Object* object = findInstance(objectId, instanceId);
        return object ? object->getPlayObjectData() : nullptr;
    }
    typename Kind::Value* find(int id) const {
        const PlayObjectData* record = getRecord();
        return record ? (record->*Kind::find)(id) : nullptr;
    }
    typename Kind::Value* findByName(const std::string& name) const {
        const PlayObjectData* record = getRecord();
        return record ? (record->*Kind::findByName)(name.c_str()) : nullptr;
    }
    void adjust(typename Kind::Value* value) const { // such as HP, which can't be above the greatest HP
        if (PlayObjectData* record = getRecord()) (record->*Kind::adjust)(value);
    }
};

// --- their functions ---

template<class Kind, class Place>
bool getValue(ScriptCall& call) {
    Place place;
    int id;
    if (!call.getOwn(Kind::key, &id) || !place.readKeys(call)) return false;
    const auto* value = place.find(id);
    return value ? call.give(value->getValue()) : call.giveNull();
}

template<class Kind, class Place>
bool setValue(ScriptCall& call) {
    Place place;
    int id;
    decltype(std::declval<typename Kind::Value>().getValue()) number;
    if (!Kind::read(call, &number) || !call.getOwn(Kind::key, &id) || !place.readKeys(call)) return false;
    const cocos2d::RefPtr<typename Kind::Value> value = place.find(id);
    if (!value) return call.giveNull();
    Kind::change([&] {
        value->setValue(number);
        place.adjust(value);
    });
    return call.give(true);
}

template<class Kind, class Place>
const JSFunctionSpec valueFunctions[] = {
    JS_FN("getValue", (native<getValue<Kind, Place>>), 0, 0),
    JS_FN("setValue", (native<setValue<Kind, Place>>), 0, 0),
    JS_FS_END,
};
template<class Kind, class Place>
ScriptObjectType valueType{Kind::record, valueFunctions<Kind, Place>};

template<class Kind, class Place>
bool getValueObject(ScriptCall& call) {
    Place place;
    int id;
    if (!call.getNumber(0, &id) || !place.readKeys(call)) return false;
    if (!place.find(id)) return call.giveNull();
    const JS::RootedObject object(call.context, valueType<Kind, Place>.create(call.context));
    return object && place.writeKeys(call.context, object) && addKey(call.context, object, Kind::key, id) &&
           call.giveMember(Kind::record, object);
}

template<class Kind, class Place>
bool getIdByName(ScriptCall& call) {
    Place place;
    std::string name;
    if (!call.getText(0, &name) || !place.readKeys(call)) return false;
    const auto* value = place.findByName(name);
    return call.give(value ? static_cast<int>(value->getId()) : -1);
}

template<class Kind, class Place>
const JSFunctionSpec listFunctions[] = {
    JS_FN("get", (native<getValueObject<Kind, Place>>), 0, 0),
    JS_FN("getIdByName", (native<getIdByName<Kind, Place>>), 0, 0),
    JS_FS_END,
};

// --- names of the switches and variables that every game has ---

constexpr Constant commonSwitches[] = {
    {"InitId", data::ProjectSwitchInit},
    {"SaveFileId", data::ProjectSwitchSaveFile},
    {"LoadFileId", data::ProjectSwitchLoadFile},
    {"CopyFileId", data::ProjectSwitchCopyFile},
    {"DeleteFileId", data::ProjectSwitchDeleteFile},
    {"InitialCameraId", data::ProjectSwitchInitialCamera},
    {"LoadingSceneId", data::ProjectSwitchLoadingScene},
    {"QuitTheGameId", data::ProjectSwitchQuitGame},
    {"FileExistsId", data::ProjectSwitchFileExists},
};

constexpr Constant commonVariables[] = {
    {"PlayerCountId", data::ProjectVariablePlayerCount},
    {"_1PObjectId", data::ProjectVariableCharacter1},
    {"_2PObjectId", data::ProjectVariableCharacter1 + 1},
    {"_3PObjectId", data::ProjectVariableCharacter1 + 2},
    {"_4PObjectId", data::ProjectVariableCharacter1 + 3},
    {"_1PInstanceId", data::ProjectVariableInstance1},
    {"_2PInstanceId", data::ProjectVariableInstance1 + 1},
    {"_3PInstanceId", data::ProjectVariableInstance1 + 2},
    {"_4PInstanceId", data::ProjectVariableInstance1 + 3},
    {"_1PControllerId", data::ProjectVariableController1},
    {"_2PControllerId", data::ProjectVariableController1 + 1},
    {"_3PControllerId", data::ProjectVariableController1 + 2},
    {"_4PControllerId", data::ProjectVariableController4},
    {"PortalMoveStartTimeId", data::ProjectVariablePortalMoveStartTime},
    {"FileSlotId", data::ProjectVariableFileSlot},
    {"CopyDestinationFileSlotId", data::ProjectVariableCopyFileSlot},
    {"MouseXId", data::ProjectVariableMouseX},
    {"MouseYId", data::ProjectVariableMouseY},
    {"BgmVolume", data::ProjectVariableBgmVolume},
    {"SeVolume", data::ProjectVariableSeVolume},
    {"VoiceVolume", data::ProjectVariableVoiceVolume},
};

constexpr Constant objectSwitches[] = {
    {"InvincibleId", data::ObjectSwitchInvincible},
    {"FreeMoveId", data::ObjectSwitchFreeMove},
    {"LockTargetId", data::ObjectSwitchLockTarget},
    {"PortalTouchedId", data::ObjectSwitchPortalTouched},
    {"CriticalDamagedId", data::ObjectSwitchCriticalDamaged},
    {"DisabledId", data::ObjectSwitchDisabled},
    {"SlipOnSlopeId", data::ObjectSwitchSlipOnSlopes},
    {"AffectOtherObjectsId", data::ObjectSwitchAffectOtherPhysics},
    {"AffectedByOtherObjectsId", data::ObjectSwitchAffectedByOtherPhysics},
    {"FollowConnectedPhysicsId", data::ObjectSwitchFollowConnectedPhysics},
    {"DisplayAfterimageId", data::ObjectSwitchDisplayAfterimage},
};

constexpr Constant objectVariables[] = {
    {"ObjectIDId", data::ObjectVariableObjectId},
    {"HPId", data::ObjectVariableHp},
    {"MaxHPId", data::ObjectVariableMaxHp},
    {"MinimumAttackId", data::ObjectVariableMinAttack},
    {"MaximumAttackId", data::ObjectVariableMaxAttack},
    {"DamageRatioId", data::ObjectVariableDamageRatio},
    {"DamageVariationValueId", data::ObjectVariableDamageVariation},
    {"AttackAttributeId", data::ObjectVariableAttackAttribute},
    {"AreaAttributeId", data::ObjectVariableAreaAttribute},
    {"XId", data::ObjectVariableX},
    {"YId", data::ObjectVariableY},
    {"DisplayDirectionId", data::ObjectVariableDisplayDirection},
    {"ParentObjectInstanceIDId", data::ObjectVariableParentInstanceId},
    {"VelocityXId", data::ObjectVariableVelocityX},
    {"VelocityYId", data::ObjectVariableVelocityY},
    {"PlayerIDId", data::ObjectVariablePlayerId},
    {"DamageValueId", data::ObjectVariableDamageValue},
    {"CriticalRatioId", data::ObjectVariableCriticalRatio},
    {"CriticalIncidenceId", data::ObjectVariableCriticalIncidence},
    {"InvincibleDurationId", data::ObjectVariableInvincibleDuration},
    {"FixedAnimationFrameId", data::ObjectVariableFixedAnimationFrame},
    {"InstanceIDId", data::ObjectVariableInstanceId},
    {"InstanceCountId", data::ObjectVariableInstanceCount},
    {"SingleInstanceIDId", data::ObjectVariableSingleInstanceId},
    {"ControllerIDId", data::ObjectVariableControllerId},
    {"HorizontalMoveId", data::ObjectVariableHorizontalMove},
    {"VerticalMoveId", data::ObjectVariableVerticalMove},
    {"HorizontalAccelId", data::ObjectVariableHorizontalAccel},
    {"VerticalAccelId", data::ObjectVariableVerticalAccel},
    {"HorizontalMaxMoveId", data::ObjectVariableHorizontalMaxMove},
    {"VerticalMaxMoveId", data::ObjectVariableVerticalMaxMove},
    {"HorizontalDecelId", data::ObjectVariableHorizontalDecel},
    {"VerticalDecelId", data::ObjectVariableVerticalDecel},
    {"DurationToTakeOverAccelerationMoveSpeedId", data::ObjectVariableAccelTakeoverDuration},
    {"ScalingXId", data::ObjectVariableScalingX},
    {"ScalingYId", data::ObjectVariableScalingY},
    {"DispPriorityId", data::ObjectVariableDisplayPriority},
    {"InitialJumpSpeedId", data::ObjectVariableJumpInitialSpeed},
};

template<class Kind>
ScriptObjectType instanceListType{Kind::name, listFunctions<Kind, OfInstance<Kind>>,
                                  std::is_same_v<Kind, Switches> ? std::span<const Constant>(objectSwitches)
                                                                 : std::span<const Constant>(objectVariables)};

// The list is made when a script first asks for it, because most scripts only use other members of an instance. It then
// stays the instance's member.
template<class Kind>
bool getInstanceList(ScriptCall& call) {
    OfInstance<Kind> place;
    if (!call.getOwn("id", &place.instanceId) || !call.getOwn("objectId", &place.objectId)) return false;
    const JS::RootedObject list(call.context, instanceListType<Kind>.create(call.context));
    return list && place.writeKeys(call.context, list) && call.giveMember(Kind::name, list);
}

} // namespace

bool getInstanceSwitches(ScriptCall& call) { return getInstanceList<Switches>(call); }
bool getInstanceVariables(ScriptCall& call) { return getInstanceList<Variables>(call); }

bool addValueObjects(JSContext* context, JS::HandleObject norv) {
    return addNewObject(context, norv, Switches::name, listFunctions<Switches, Common<Switches>>, commonSwitches) &&
           addNewObject(context, norv, Variables::name, listFunctions<Variables, Common<Variables>>, commonVariables);
}

} // namespace norv
