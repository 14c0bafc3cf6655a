#include "data/SystemDefinitions.h"

#include "data/ObjectData.h"
#include "data/SystemIds.h"
#include "data/SystemTables.h"

namespace norv::data {

namespace {

SwitchData* createDefinition(const SystemSwitch& row) {
    return SwitchData::create(row.id, row.name, row.initialValue, row.toBeSaved, row.memo);
}
VariableData* createDefinition(const SystemVariable& row) {
    return VariableData::create(row.id, row.name, row.initialValue, row.toBeSaved, row.memo);
}

// One set of definitions serves all objects.
template<class Row>
const cocos2d::__Dictionary* createDefinitions(std::span<const Row> rows) {
    cocos2d::__Dictionary* definitions = cocos2d::__Dictionary::create();
    for (const Row& row : rows) definitions->setObject(createDefinition(row), row.id);
    definitions->retain(); // for good
    return definitions;
}

template<class Definition>
cocos2d::__Dictionary* joinDefinitions(const cocos2d::__Array* own, const cocos2d::__Dictionary* builtIn) {
    cocos2d::__Dictionary* definitions = cocos2d::__Dictionary::create();
    for (Definition* definition : walk<Definition>(own)) {
        definitions->setObject(definition, static_cast<int>(definition->getId()));
    }
    for (Definition* definition : walk<Definition>(builtIn)) {
        const int id = definition->getId();
        if (!definitions->objectForKey(id)) definitions->setObject(definition, id);
    }
    return definitions;
}

template<class Row>
const Row* findRow(std::span<const Row> rows, int id) {
    for (const Row& row : rows) {
        if (row.id == id) return &row;
    }
    return nullptr;
}

// An object without physics settings has no part in the physics world, whatever its settings once were.
bool hasPhysicsTick(const ObjectData* object, bool ObjectPhysicsSettingData::*tick) {
    const ObjectPhysicsSettingData* setting = object->getPhysicsSetting();
    return object->getPhysicsSettingFlag() && setting && setting->*tick;
}

struct ObjectTick {
    int id;
    bool (*get)(const ObjectData* object);
};

const ObjectTick objectTicks[] = {
    {ObjectSwitchSlipOnSlopes, [](const ObjectData* object) { return object->getSlipOnSlope(); }},
    {ObjectSwitchAffectOtherPhysics,
     [](const ObjectData* object) { return hasPhysicsTick(object, &ObjectPhysicsSettingData::mAffectPhysics); }},
    {ObjectSwitchAffectedByOtherPhysics,
     [](const ObjectData* object) { return hasPhysicsTick(object, &ObjectPhysicsSettingData::mPhysicsAffected); }},
    {ObjectSwitchFollowConnectedPhysics,
     [](const ObjectData* object) {
         return hasPhysicsTick(object, &ObjectPhysicsSettingData::mFollowConnectedPhysics);
     }},
    {ObjectSwitchDisplayAfterimage, [](const ObjectData* object) { return object->getAfterimage(); }},
};

struct ObjectSetting {
    int id;
    double (*get)(const ObjectData* object);
};

const ObjectSetting objectSettings[] = {
    {ObjectVariableObjectId, [](const ObjectData* object) { return double(object->getId()); }},
    {ObjectVariableHp, [](const ObjectData* object) { return double(object->getHp()); }},
    {ObjectVariableMaxHp, [](const ObjectData* object) { return double(object->getMaxHp()); }},
    {ObjectVariableMinAttack, [](const ObjectData* object) { return double(object->getMinAttack()); }},
    {ObjectVariableMaxAttack, [](const ObjectData* object) { return double(object->getMaxAttack()); }},
    {ObjectVariableDamageRatio, [](const ObjectData* object) { return double(object->getInitialDamageRate()); }},
    {ObjectVariableDamageVariation, [](const ObjectData* object) { return double(object->getDamageVariationValue()); }},
    {ObjectVariableInvincibleDuration,
     [](const ObjectData* object) { return object->getInvincibleDuration300() / 300.0; }},
    {ObjectVariableHorizontalMove, [](const ObjectData* object) { return object->getHorizontalMove(); }},
    {ObjectVariableVerticalMove, [](const ObjectData* object) { return object->getVerticalMove(); }},
    {ObjectVariableHorizontalAccel, [](const ObjectData* object) { return object->getHorizontalAccel(); }},
    {ObjectVariableVerticalAccel, [](const ObjectData* object) { return object->getVerticalAccel(); }},
    {ObjectVariableHorizontalMaxMove, [](const ObjectData* object) { return object->getHorizontalMaxMove(); }},
    {ObjectVariableVerticalMaxMove, [](const ObjectData* object) { return object->getVerticalMaxMove(); }},
    {ObjectVariableHorizontalDecel, [](const ObjectData* object) { return object->getHorizontalDecel(); }},
    {ObjectVariableVerticalDecel, [](const ObjectData* object) { return object->getVerticalDecel(); }},
    {ObjectVariableDisplayPriority, [](const ObjectData* object) { return double(object->getDispPriority()); }},
    {ObjectVariableJumpInitialSpeed, [](const ObjectData* object) { return object->getJumpInitialSpeed(); }},
};
const ObjectSetting criticalSettings[] = {
    {ObjectVariableCriticalRatio, [](const ObjectData* object) { return object->getCriticalRatio(); }},
    {ObjectVariableCriticalIncidence, [](const ObjectData* object) { return object->getCriticalIncidence(); }},
};

// Only values are replaced, so the order of the list stays.
void apply(std::span<const ObjectSetting> settings, const ObjectData* object,
           std::vector<cocos2d::RefPtr<VariableData>>& definitions) {
    for (const ObjectSetting& setting : settings) {
        for (auto& definition : definitions) {
            if (static_cast<int>(definition->getId()) != setting.id) continue;
            const double value = setting.get(object);
            if (definition->getInitialValue() != value) definition = withInitialValue(definition.get(), value);
        }
    }
}

} // namespace

cocos2d::__Dictionary* createObjectSwitchDefinitions(const ObjectData* object) {
    static const cocos2d::__Dictionary* const builtIn = createDefinitions(objectSystemSwitches());
    cocos2d::__Dictionary* list = cocos2d::__Dictionary::create();
    for (SwitchData* definition : walk<SwitchData>(joinDefinitions<SwitchData>(object->getSwitchArray(), builtIn))) {
        const int id = static_cast<int>(definition->getId());
        for (const ObjectTick& tick : objectTicks) {
            const bool isBuiltIn = tick.id == id && builtIn->objectForKey(id) == definition;
            if (isBuiltIn && tick.get(object)) definition = withInitialValue(definition, true);
        }
        list->setObject(definition, id);
    }
    return list;
}

cocos2d::__Dictionary* createObjectVariableDefinitions(const ObjectData* object) {
    static const cocos2d::__Dictionary* const builtIn = createDefinitions(objectSystemVariables());
    std::vector<cocos2d::RefPtr<VariableData>> definitions;
    for (VariableData* definition :
         walk<VariableData>(joinDefinitions<VariableData>(object->getVariableArray(), builtIn)))
        definitions.emplace_back(definition);
    apply(objectSettings, object, definitions);
    if (object->getCritical()) apply(criticalSettings, object, definitions);

    cocos2d::__Dictionary* list = cocos2d::__Dictionary::create();
    for (const auto& definition : definitions) list->setObject(definition, static_cast<int>(definition->getId()));
    return list;
}

bool isReadOnlyObjectSwitch(int id) {
    const SystemSwitch* row = findRow(objectSystemSwitches(), id);
    return row && row->readOnly;
}

bool isReadOnlyObjectVariable(int id) {
    const SystemVariable* row = findRow(objectSystemVariables(), id);
    return row && row->readOnly;
}

PlayVariableData::EnumType typeOfObjectVariable(int id) {
    const SystemVariable* row = findRow(objectSystemVariables(), id);
    return row ? row->type : PlayVariableData::Ordinary;
}

cocos2d::__Dictionary* createProjectSystemSwitches() {
    cocos2d::__Dictionary* list = cocos2d::__Dictionary::create();
    for (const SystemSwitch& row : projectSystemSwitches()) {
        PlaySwitchData* data = PlaySwitchData::create(createDefinition(row));
        data->setReadOnly(row.readOnly);
        list->setObject(data, row.id);
    }
    return list;
}

cocos2d::__Dictionary* createProjectSystemVariables() {
    cocos2d::__Dictionary* list = cocos2d::__Dictionary::create();
    for (const SystemVariable& row : projectSystemVariables()) {
        PlayVariableData* variable = PlayVariableData::create(createDefinition(row));
        variable->setType(row.type);
        variable->setReadOnly(row.readOnly);
        list->setObject(variable, row.id);
    }
    return list;
}

SwitchData* withInitialValue(SwitchData* definition, bool value) {
    SwitchData* copy = SwitchData::create(definition->getId(), "", value, definition->getToBeSaved(), "");
    copy->mName = definition->mName;
    copy->mMemo = definition->mMemo;
    return copy;
}

VariableData* withInitialValue(VariableData* definition, double value) {
    VariableData* copy = VariableData::create(definition->getId(), "", value, definition->getToBeSaved(), "");
    copy->mName = definition->mName;
    copy->mMemo = definition->mMemo;
    return copy;
}

} // namespace norv::data
