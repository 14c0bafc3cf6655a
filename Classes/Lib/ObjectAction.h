#pragma once

#include "base/Containers.h"
#include "Lib/Property.h"

#include <vector>

namespace norv {

class Object;
class Scene;
class SceneLayer;

namespace data {
class ObjectActionData;
class ObjectActionLinkData;
class ObjectCommandData;
class ObjectData;
} // namespace data

// One action of one object at run time: which link leads on, and the commands still to run.
class ObjectAction : public cocos2d::Ref {
public:
    enum ExecResult { Next = 0, Repeat = 1, Hold = 2, Break = 3 }; // of script and plug-in commands

    static ObjectAction* create(data::ObjectActionData* action, Object* owner, bool isCommon,
                                int commonActionSettingId);
    static ObjectAction* createForScript();
    ObjectAction();
    ~ObjectAction() override;
    virtual bool init(data::ObjectActionData* action, Object* owner, bool isCommon, int commonActionSettingId);

    void setup(bool reset); // with reset: entered anew, all commands are pending again
    void registActionLink(cocos2d::__Array* commonLinks);
    int checkActionLinkCondition(); // the next action's id, or -1
    void update(float dt);
    void updateOtherExecAction(); // the command dispatcher
    void logExecAction(data::ObjectCommandData* command);
    void execActionObjectFilterEffect(data::ObjectCommandData* command) {} // filter effects are still to come
    int getId() const;
    data::ObjectData* getObjectData() const;
    Scene* getScene() const;
    SceneLayer* getSceneLayer() const;
    Object* getOwner() const { return mOwner; }

    // Wait in 1/300 s, fractions of a tick kept between frames: while it is above 0 no command runs.
    double getWait() const { return mWait; }
    void setWait(double ticks) { mWait = ticks; }

    bool checkInputCondition(data::ObjectActionLinkData* link);
    int checkLinkCondition(data::ObjectActionLinkData* link); // -1 no condition counts, 0 false, 1 true

    // The objects that a command addresses; a negative kind is that of the owner's layer.
    cocos2d::__Array* getTargetObjectByGroup(int group, int kind = -1) const;
    cocos2d::__Array* getTargetObjectById(int objectId, int kind = -1) const;
    cocos2d::__Array* getTargetObjectLocked(int kind = -1) const;
    Object* getTargetObjectInstanceId(int instanceId, int kind = -1) const;
    static cocos2d::__Dictionary* getObjCommandListByInstanceConfigurable(cocos2d::__Dictionary* definitionCommands,
                                                                          cocos2d::__Dictionary* instanceCommands,
                                                                          Object* owner);

    NORV_RETAINED(data::ObjectActionData, ObjectActionData)
    NORV_RETAINED(data::ObjectActionLinkData, ObjectActionLinkData)
    NORV_RETAINED(cocos2d::__Dictionary, NextObjectActionLinkList) // priority to links, highest first
    NORV_RETAINED(cocos2d::__Array, ObjCommandList)                // pending, front first
    NORV_PROPERTY(float, Duration, 0)                              // seconds since the action was entered
    NORV_PROPERTY(bool, Ignored, false)
    NORV_PROPERTY(bool, IsCommon, false)
    NORV_PROPERTY(int, CommonActionSettingId, -1)
    NORV_PROPERTY(int, PreActionID, -1)
    NORV_PROPERTY(bool, HasHoldCommandList, false)
    NORV_PROPERTY(bool, DisableChangingFileSaveSwitchNextExecOtherAction, false)
    NORV_PROPERTY(int, DispDirection, 0)
    NORV_RETAINED(data::ObjectCommandData, ObjectFilterEffectCommandData)

private:
    Object* mOwner = nullptr;
    double mWait = 0;
};

} // namespace norv
