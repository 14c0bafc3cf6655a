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
// All live objects of a definition share two variables, how many there are (20) and which is the single one (21): a
// live record, whose object id is set, looks them up in the definition's record.
//
// A switch or variable is made when somebody first asks for it; until then it is as its definition says. Of the fifty
// that every object has, few are ever asked for: who only wants a value reads it by isOn() or getSystemVariable().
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

    // Links a record from a save with its definition. What the save lacks comes from the definition.
    void setup(ObjectData* definition);
    json::Value json(json::Allocator& allocator) const;
    SavedObjectValues save() const;
    // Into the switches and variables that are there. Those that the save lacks go back to their initial values.
    void load(const SavedObjectValues& saved);

    // Those that every object has are found without a search. Null when the record lacks one.
    PlaySwitchData* getSwitchData(int id) const { return getOrMake(mSwitches, id); }
    bool isOn(EnumObjectSystemSwitch id) const { return mNotes->isOn(id); } // false when the record lacks it
    PlaySwitchData* getSwitchDataByName(const char* name) const;            // exact; the first in the list
    PlayVariableData* getVariableData(int id) const {
        return mObjectId != 0 && isShared(id) ? getSharedVariable(id) : getOrMake(mVariables, id);
    }
    PlayVariableData* getVariableDataByName(const char* name) const;
    PlayVariableData* findMadeVariable(int id) const { return mVariables.find(id); } // its own; null: nobody has asked

    // The values that every object has. Those the game keeps to itself are written past their read-only flag. A record
    // that lacks the value reads 0 and ignores the write.
    bool setSystemSwitchData(EnumObjectSystemSwitch id, bool value); // these two give the value before
    double setSystemVariableData(EnumObjectSystemVariable id, double value);
    double getSystemVariable(int id) const;
    void setInitSystemSwitchData(EnumObjectSystemSwitch id, bool value); // the initial value of this record alone
    void setInitSystemVariableData(EnumObjectSystemVariable id, double value);
    int getInstanceId() const;
    void setInstanceId(int id);
    int getInstanceCount() const;
    int setInstanceCount(int count); // the count before
    int getParentObjectInstanceId() const;
    void setParentObjectInstanceId(int id);
    int getControllerId() const;
    void setControllerId(int id);
    void setInitControllerId(int id);
    int getPlayerId() const;
    void setPlayerId(int id);
    int getAttackAttribute() const;
    void setAttackAttribute(int attribute);
    double getHp() const;
    void setHp(double hp);
    double addHp(double delta); // the HP before
    bool setLockTarget(bool locked);
    bool setPortalTouched(bool touched);

    // Who locks onto this one. An object that does so twice stands in the list of instance ids twice.
    cocos2d::__Array* getLockingObjectIdList() const; // a new one of __Integer
    void addLocking(int instanceId);
    void removeLocking(int instanceId);
    bool isLocked(int instanceId) const;
    bool getLock() const { return !mLockers.empty(); }
    // Those that lock it have other instance ids now: the function gives the new one for an old one, -1 for an object
    // that has gone.
    void renameLockers(const std::function<int(int)>& getNewId);
    static unsigned int getLockChanges() { return mLockChanges; } // another number after getLock() of any has changed

    // The live object has to end it. Of two that have the same record it stays with the one that took it over.
    void startLiving(PlayNotes* notes, LiveValues* values, const norv::Object* object);
    void endLiving(const LiveValues* values);
    void drive(LiveVariable which, double value); // by the live object; what others have written wins once over it
    void lockPhysicsSwitches();                   // of an object without physics settings: they stay off

    // Is given the switch "Invincible" as soon as that exists.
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
    PlayVariableData* getCounterpart(const PlayVariableData* variable) const; // of another object; null for none

private:
    PlayNotes* mNotes = &mOwnNotes; // asked for in every frame, so it stands first
    PlayNotes mOwnNotes;            // while there is no live object
    LiveValues* mLiveValues = nullptr;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(unsigned int, ObjectId, 0) // of a live object's definition; 0 in the play state's own records
    // New lists of all, which makes them.
    virtual cocos2d::__Dictionary* getSwitchList() const;
    virtual void setSwitchList(cocos2d::__Dictionary* list);
    virtual cocos2d::__Dictionary* getVariableList() const;
    virtual void setVariableList(cocos2d::__Dictionary* list);
    NORV_RETAINED(data::ObjectData, ObjectData) // the definition, or null

private:
    static constexpr int systemSwitchEnd = ObjectSwitchDisplayAfterimage + 1;
    static constexpr int systemVariableEnd = ObjectVariableParentInstanceId + 1;
    static constexpr bool isShared(int id) {
        return id == ObjectVariableInstanceCount || id == ObjectVariableSingleInstanceId;
    }

    using Switches = PlayValueList<PlaySwitchData, SwitchData, systemSwitchEnd>;
    using Variables = PlayValueList<PlayVariableData, VariableData, systemVariableEnd>;

    void link(ObjectData* definition);
    void tie();
    void untie();
    void makeDrivenVariables() const;
    PlaySwitchData* build(SwitchData* definition) const; // one as it is now, but not yet in the list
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
    unsigned int mSwitchesAtStart = 0; // by their definitions, as the notes have them
    bool mArePhysicsSwitchesLocked = false;
    ObjectRef mObject; // whose record this is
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
