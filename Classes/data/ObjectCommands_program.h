#pragma once

#include "data/ObjectCommandData.h"

// Commands for switches and variables, waiting, timers, scripts, saved games, databases, controllers and plug-ins.
namespace norv::data {

class ObjectCommandSwitchVariableChangeData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSwitchVariableChangeData)
    enum EnumSwitchAssignValue : int { AssignOn, AssignOff, Toggle };
    enum EnumVariableAssignValueType : int { AssignConstant, AssignVariable, AssignRandom, AssignByScript };

    NORV_FIELD(bool, Swtch, false)
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(EnumQualifierType, SwitchQualifierId, {})
    NORV_FIELD(EnumSwitchAssignValue, SwitchValue, {})
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(EnumQualifierType, VariableQualifierId, {})
    NORV_FIELD(EnumVariableAssignOperatorType, VariableAssignOperator, {})
    NORV_FIELD(EnumVariableAssignValueType, VariableAssignValueType, {})
    NORV_FIELD(double, AssignValue, 0)
    NORV_FIELD(int, AssignVariableObjectId, 0)
    NORV_FIELD(int, AssignVariableId, 0)
    NORV_FIELD(EnumQualifierType, AssignVariableQualifierId, {})
    NORV_FIELD(int, RandomMin, 0)
    NORV_FIELD(int, RandomMax, 0)
    NORV_TEXT(AssignScript)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandSwitchVariableResetData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSwitchVariableResetData)
    class SwitchVariableData : public cocos2d::Ref {
    public:
        static SwitchVariableData* create(const json::Value& json) { return createRecord<SwitchVariableData>(json); }
        static SwitchVariableData* create(void* context, void* object) {
            return createRecord<SwitchVariableData>(context, object);
        }
        virtual bool init(const json::Value& json);
        static FieldTable getFields();
        bool init(void* context, void* object);

        NORV_FIELD(bool, Swtch, false) // a switch, else a variable
        NORV_FIELD(int, ObjectId, 0)   // 0: the common ones; -2: this object's; else those of that definition
        NORV_FIELD(int, ItemId, 0)
    };

    NORV_REF(cocos2d::__Array, SwitchVariableResetList)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandWaitData : public ObjectCommandData {
    NORV_TYPED_RECORD(ObjectCommandWaitData)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, StopGame, false)
};

class ObjectCommandTimerData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandTimerData)
    NORV_FIELD(bool, Start, false)
    NORV_FIELD(int, TimerVariableObjectId, 0)
    NORV_FIELD(int, TimerVariableQualifierId, -1)
    NORV_FIELD(int, TimerVariableId, 0)
    NORV_FIELD(bool, CountUp, false)
    NORV_FIELD(int, SecondType, 0)
    NORV_FIELD(int, Second300, 0)
    NORV_FIELD(int, SecondVariableObjectId, 0)
    NORV_FIELD(int, SecondVariableQualifierId, -1)
    NORV_FIELD(int, SecondVariableId, 0)
};

class ObjectCommandScriptEvaluate : public ObjectCommandData {
    NORV_TYPED_RECORD(ObjectCommandScriptEvaluate)
    NORV_TEXT(Script)

    bool readRest(const json::Value& own) override;
};

class ObjectCommandFileLoadData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandFileLoadData)
    NORV_FIELD(bool, ProjectCommonVariables, false)
    NORV_FIELD(bool, ProjectCommonSwitches, false)
    NORV_FIELD(bool, SceneAtTimeOfSave, false)
    NORV_FIELD(bool, ObjectsStatesInSceneAtTimeOfSave, false)
    NORV_FIELD(int, EffectType, -1)
    NORV_FIELD(int, Duration300, 300)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandDatabaseReflectData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandDatabaseReflectData)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(int, DatabaseId, 0)
    NORV_FIELD(bool, FromObject, false)
    NORV_FIELD(bool, FromRow, false)
    NORV_FIELD(int, ColumnIndex, 0)
    NORV_FIELD(int, RowIndex, 0)
    NORV_FIELD(bool, RowIndexFromName, false)
    NORV_FIELD(bool, ColumnIndexFromName, false)
    NORV_FIELD(bool, RowNumberFromValue, false)
    NORV_FIELD(bool, ColumnNumberFromValue, false)
    NORV_FIELD(int, RowVariableObjectId, 0)
    NORV_FIELD(int, RowVariableId, 0)
    NORV_FIELD(int, RowVariableQualifierId, 0)
    NORV_FIELD(int, ColumnVariableObjectId, 0)
    NORV_FIELD(int, ColumnVariableId, 0)
    NORV_FIELD(int, ColumnVariableQualifierId, 0)
    NORV_FIELD(int, ReflectObjectId, 0)
    NORV_FIELD(int, ReflectVariableId, 0)
    NORV_FIELD(EnumQualifierType, ReflectQualifierId, {})
    NORV_FIELD(EnumVariableAssignOperatorType, ReflectVariableAssignOperator, {})
};

class ObjectCommandkNXVibrateControlData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandkNXVibrateControlData)
    NORV_FIELD(int, VibrationPattern, 0)
};

class ObjectCommandNXShowControllerAppletData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandNXShowControllerAppletData)
    NORV_FIELD(int, PlayerCount, 0)
};

class ObjectCommandCustomData : public ObjectCommandData {
    NORV_TYPED_RECORD(ObjectCommandCustomData)
    NORV_FIELD(int, CustomId, -1)
    NORV_TEXT(ValueJson)
};

} // namespace norv::data
