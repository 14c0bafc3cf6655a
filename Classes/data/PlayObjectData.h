#pragma once

#include "base/LineMemory.h"
#include "data/PlaySwitchData.h"
#include "data/PlayValueList.h"
#include "data/PlayVariableData.h"
#include "data/SystemIds.h"
#include "Lib/values/Property.h"

#include <functional>

namespace norv::data {

class ObjectData;
struct SavedObjectValues;

// The switches and variables of an object: either the record of a definition, held by the play state, or the record of
// one live object.
//
// All live objects of a definition share two variables: their number (20) and the id of the single instance (21). A
// live record, whose object id is set, looks them up in the definition's record.
//
// A switch or variable is made when it is first asked for; until then it is as its definition says. Every object has
// fifty of them, and few are ever asked for. Callers that only want a value use isOn() or getSystemVariable(), which
// make none.
class PlayObjectData : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    static PlayObjectData* create(ObjectData* definition);
    static PlayObjectData* create(const json::Value& entry); // from a save; to be linked with setup()
    static PlayObjectData* create(const SavedObjectValues& saved);
    PlayObjectData();
    ~PlayObjectData() override;
    virtual bool init(ObjectData* definition);
    virtual bool init(const json::Value& entry);
    bool init(const SavedObjectValues& saved);

    // Links a record from a save with its definition. Values that the save lacks come from the definition.
    void setup(ObjectData* definition);
    json::Value json(json::Allocator& allocator) const;
    SavedObjectValues save() const;
    // Loads into the existing switches and variables. Those that the save lacks go back to their initial values.
    void load(const SavedObjectValues& saved);

    // The built-in ones are found without a search. Null when the record lacks the id.
    PlaySwitchData* getSwitchData(int id) const { return getOrMake(mSwitches, id); }
    bool isOn(EnumObjectSystemSwitch id) const { return mNotes->isOn(id); } // false when the record lacks the switch
    PlaySwitchData* getSwitchDataByName(const char* name) const;            // exact; the first in the list
    PlayVariableData* getVariableData(int id) const {
        return mObjectId != 0 && isShared(id) ? getSharedVariable(id) : getOrMake(mVariables, id);
    }
    PlayVariableData* getVariableDataByName(const char* name) const;
    PlayVariableData* findMadeVariable(int id) const { return mVariables.find(id); } // null: it isn't made yet

    // The values that every object has. The read-only flag doesn't hold for writes by these functions. A record that
    // lacks the value reads 0 and ignores the write.
    bool setSystemSwitchData(EnumObjectSystemSwitch id, bool value); // these two return the value before
    double setSystemVariableData(EnumObjectSystemVariable id, double value);
    double getSystemVariable(int id) const;
    void setInitSystemVariableData(EnumObjectSystemVariable id, double value);
    int getInstanceId() const;
    void setInstanceId(int id);
    static constexpr bool isShared(int id) { // by all instances of a definition
        return id == ObjectVariableInstanceCount || id == ObjectVariableSingleInstanceId;
    }
    int getInstanceCount() const;
    int setInstanceCount(int count); // returns the count before
    int getParentObjectInstanceId() const;
    void setParentObjectInstanceId(int id);
    int getControllerId() const;
    void setInitControllerId(int id);
    int getPlayerId() const;
    void setPlayerId(int id);
    int getAttackAttribute() const;
    void setAttackAttribute(int attribute);
    double getHp() const;
    void setHp(double hp);
    double addHp(double delta); // returns the HP before
    bool setLockTarget(bool locked);
    bool setPortalTouched(bool touched);

    // The objects that lock onto this one. An object that does so twice stands in the list of instance ids twice.
    cocos2d::__Array* getLockingObjectIdList() const; // a new array of __Integer
    void addLocking(int instanceId);
    void removeLocking(int instanceId);
    bool isLocked(int instanceId) const;
    bool getLock() const { return !mLockers.empty(); }
    // The locking objects have new instance ids now. The function gives the new id for an old one, -1 for an object
    // that has gone.
    void renameLockers(const std::function<int(int)>& getNewId);
    static unsigned int getLockChanges() { return mLockChanges; } // grows when any getLock() has changed

    // The live object has to call endLiving(). Of two objects with the same record, the one that took it over keeps it.
    void startLiving(PlayNotes* notes, LiveValues* values, const norv::Object* object);
    void endLiving(const LiveValues* values);
    void drive(LiveVariable which, double value); // by the live object; other code's value wins once
    void lockPhysicsSwitches();                   // without physics settings: these switches stay off

    // Is given the switch "Invincible" as soon as that switch exists.
    class InvincibleListener {
    public:
        virtual void switchMade(PlaySwitchData* data) = 0;

    protected:
        ~InvincibleListener() = default;
    };
    void setInvincibleListener(InvincibleListener* listener); // not retained
    InvincibleListener* getInvincibleListener() const { return mInvincibleListener; }

    int getHitObjectGroupBit() const { return mNotes->hitObjectGroupBit; }
    void setHitObjectGroupBit(int groups) { mNotes->hitObjectGroupBit = groups; }
    int getHitTileGroupBit() const { return mNotes->hitTileGroupBit; }
    void setHitTileGroupBit(int groups) { mNotes->hitTileGroupBit = groups; }
    bool isHitObjectGroup(int group) const { return getHitObjectGroupBit() >> (group & 31) & 1; }

    void reset(bool keepsLiving);
    void update(float dt);
    void adjustData(); // brings values that were written freely back into their bounds
    void adjustVariableData(PlayVariableData* variable);
    void adjustSwitchData(PlaySwitchData*) {} // no switch has bounds

    // Gives this object the values of another: built-in switches and variables by id, the project's own by name.
    void takeOverSwitchList(const PlayObjectData* source);
    void takeOverVariableList(const PlayObjectData* source);
    PlayVariableData* getCounterpart(const PlayVariableData* variable) const; // for another object's; null: none

    // --- only for plug-ins: no part of the program calls these ---
    void setInitSystemSwitchData(EnumObjectSystemSwitch id, bool value); // the initial value in this record alone
    void setControllerId(int id);

private:
    PlayNotes* mNotes = &mOwnNotes; // read in every frame, so it stands first
    PlayNotes mOwnNotes;            // used while there is no live object
    LiveValues* mLiveValues = nullptr;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(unsigned int, ObjectId, 0) // of a live object's definition; 0 in the play state's own records
    // These return new lists of all switches or variables, which makes each of them.
    virtual cocos2d::__Dictionary* getSwitchList() const;
    virtual void setSwitchList(cocos2d::__Dictionary* list);
    virtual cocos2d::__Dictionary* getVariableList() const;
    virtual void setVariableList(cocos2d::__Dictionary* list);
    NORV_RETAINED(data::ObjectData, ObjectData) // the definition, or null

private:
    static constexpr int systemSwitchEnd = ObjectSwitchDisplayAfterimage + 1;
    static constexpr int systemVariableEnd = ObjectVariableParentInstanceId + 1;

    using Switches = PlayValueList<PlaySwitchData, SwitchData, systemSwitchEnd>;
    using Variables = PlayValueList<PlayVariableData, VariableData, systemVariableEnd>;

    void link(ObjectData* definition);
    void tie();
    void untie();
    void makeDrivenVariables() const;
    PlaySwitchData* build(SwitchData* definition) const; // with its present value, but not yet in the list
    PlayVariableData* build(VariableData* definition) const;
    template<class List>
    typename List::Value* make(List& list, int id) const; // null when the definition lacks it
    template<class List>
    typename List::Value* getOrMake(List& list, int id) const {
        typename List::Value* made = list.find(id);
        return made ? made : make(list, id);
    }
    template<class List>
    cocos2d::__Dictionary* listAll(List& list) const;
    template<class List>
    void replace(List& list, cocos2d::__Dictionary* values);
    template<class List, class Saved>
    void save(const List& list, std::vector<Saved>& saved) const;
    template<class List, class Saved>
    void load(List& list, const std::vector<Saved>& saved);

    PlayVariableData* getSharedVariable(int id) const;
    bool takeOverUnmade(int id, double value);
    bool getSwitchValue(int id) const;
    int getSystemInt(int id) const;
    void adjustSingleInstanceId(PlayVariableData* variable);

    mutable Switches mSwitches;
    mutable Variables mVariables;
    unsigned int mSwitchesAtStart = 0; // their initial values, as bits like PlayNotes::switches
    bool mArePhysicsSwitchesLocked = false;
    ObjectRef mObject; // the object that has this record
    InvincibleListener* mInvincibleListener = nullptr;
    struct Locker {
        int instanceId;
        int times;
    };
    std::vector<Locker>::iterator findLocker(int instanceId);
    std::vector<Locker> mLockers;
    static inline unsigned int mLockChanges = 0;
};

} // namespace norv::data
