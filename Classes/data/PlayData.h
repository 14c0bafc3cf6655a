#pragma once

#include "data/PlayObjectData.h"

namespace norv::data {

class ProjectData;
struct SavedPlay;

// The play state of a loaded project: the common switches and variables and one record for each object definition.
class PlayData : public cocos2d::Ref {
public:
    static constexpr int COMMON_PLAY_DATA_ID = 0; // as object id: the common switches and variables

    static PlayData* create(ProjectData* project);
    PlayData();
    ~PlayData() override;
    virtual bool init(ProjectData* project);

    PlaySwitchData* getCommonSwitchData(int id) const;
    PlayVariableData* getCommonVariableData(int id) const;
    PlayVariableData* getCommonVariableDataByName(const char* name) const;
    PlayObjectData* getObjectData(int objectId) const;
    PlaySwitchData* getSwitchData(int objectId, int id) const;
    PlayVariableData* getVariableData(int objectId, int id) const;
    // Whether the variable is there without any object: a common one, or a definition's count of instances.
    static bool existsAlone(int objectId, int id);
    PlayVariableData* getVariableDataByName(int objectId, const char* name) const;

    void reset(bool keepsLiving); // to initial values, except what the scene keeps for living objects
    void update(float dt);        // once a frame: the delayed writes
    void adjustData();            // brings values that were written freely back into their bounds
    void adjustCommonVariableData(PlayVariableData* variable);
    void adjustVariableData(int objectId, PlayVariableData* variable);
    void adjustSwitchData(int, PlaySwitchData*) {}

    // Loading writes the values into the existing records, since other code holds on to these.
    json::Value saveData(json::Allocator& allocator) const;
    void loadData(const json::Value& json, bool switches, bool variables, bool objects);
    SavedPlay save() const;
    void load(const SavedPlay& saved, bool switches, bool variables, bool objects);

    NORV_REF(cocos2d::__Dictionary, CommonSwitchList)
    NORV_REF(cocos2d::__Dictionary, CommonVariableList)
    NORV_REF(cocos2d::__Dictionary, ObjectList) // PlayObjectData by the definition's id
    NORV_RETAINED(data::ProjectData, ProjectData)

public:
    // --- only for plug-ins: no part of the program calls these ---
    void adjustCommonSwitchData(PlaySwitchData*) {}
};

} // namespace norv::data
