#include "data/ScenePartData.h"

#include "data/ObjectCommandData.h"
#include "data/PhysicsPartData.h"
#include "data/RecordLists.h"

namespace norv::data {

using cocos2d::__Dictionary;

namespace {

const Field partFields[] = {
    field<&ScenePartData::mPartType>("partType", required),
    field<&ScenePartData::mLayerIndex>("layerIndex", required),
    field<&ScenePartData::mVisible>("visible", required),
    field<&ScenePartData::mLocked>("locked", required),
    field<&ScenePartData::mPriority>("priority", required),
    field<&ScenePartData::mDispPriority>("dispPriority", optional),
};

const Field objectFields[] = {
    field<&ScenePartObjectData::mObjectId>("objectId", required),
    field<&ScenePartObjectData::mInitialActionId>("initialActionId", required),
    field<&ScenePartObjectData::mInitialDisplayDirectionFlag>("initialDisplayDirectionFlag", optional),
    field<&ScenePartObjectData::mX>("x", required),
    field<&ScenePartObjectData::mY>("y", required),
    field<&ScenePartObjectData::mScalingX>("scalingX", required),
    field<&ScenePartObjectData::mScalingY>("scalingY", required),
    field<&ScenePartObjectData::mRotation>("rotation", required),
    field<&ScenePartObjectData::mCourseScenePartId>("courseScenePartId", required),
    field<&ScenePartObjectData::mCourseStartPointId>("courseStartPointId", required),
};

const Field startPointFields[] = {
    field<&ScenePartObjectData::mStartPointGroupIndex>("startPointGroupIndex", required),
    field<&ScenePartObjectData::mStartPointPlayerBit>("startPointPlayerBit", required),
};

__Dictionary* readCommandsByAction(const json::Value& actions) {
    __Dictionary* lists = __Dictionary::create();
    for (const auto& [action, commands] : json::members(actions))
        lists->setObject(readDictionary<ObjectCommandData>(commands), toKey(action));
    return lists;
}

// Stands in the order of the types.
struct Kind {
    const char* key;
    OthersData* (*create)(const json::Value& json);
};
template<class Record>
OthersData* create(const json::Value& json) {
    return Record::create(json);
}
const Kind kinds[] = {
    {"camera", create<OthersCameraData>},
    {"lineCourse", create<OthersLineCourseData>},
    {"curveCourse", create<OthersCurveCourseData>},
    {"circleCourse", create<OthersCircleCourseData>},
    {"slope", create<OthersSlopeData>},
    {"loop", create<OthersLoopData>},
};

} // namespace

FieldTable ScenePartData::getFields() { return partFields; }
bool ScenePartData::init(const json::Value& json) {
    mId = json::getInt(json, "id");
    setName(json::getString(json, "name"));
    mFolder = json::getBool(json, "folder");
    if (!mFolder) return readFields(this, partFields, json);

    setObjectChildren(__Dictionary::create());
    setPhysicsChildren(__Dictionary::create());
    setOthersChildren(__Dictionary::create());
    setPortalChildren(__Dictionary::create());
    for (const json::Value& child : json::elements(json, "children"))
        addScenePart(child, mObjectChildren, mPhysicsChildren, mOthersChildren);
    return true;
}

FieldTable ScenePartObjectData::getFields() { return objectFields; }
bool ScenePartObjectData::init(const json::Value& json) {
    ScenePartData::init(json);
    readFields(this, objectFields, json);
    if (isStartPointObject()) readFields(this, startPointFields, json);
    if (json::has(json, "initialDisplayDirectionFlag"))
        mInitialDisplayDirection = json::getDouble(json, "initialDisplayDirection");
    if (mCourseStartPointId < 0) mCourseScenePartId = -1;

    setActionCommandListObject(readCommandsByAction(json::member(json, "actionCommandListObject")));
    setCommonActionCommandListObject(readCommandsByAction(json::member(json, "commonActionCommandListObject")));
    setDisappearActionCommandList(readDictionary<ObjectCommandData>(json::member(json, "disappearActionCommandList")));
    if (json::has(json, "physicsPartList")) {
        setPhysicsPartList(__Dictionary::create());
        for (const json::Value& element : json::elements(json, "physicsPartList")) {
            if (PhysicsPartData* part = createOrReport<PhysicsPartData>(element))
                mPhysicsPartList->setObject(part, part->getPriority());
        }
    }
    return true;
}

bool ScenePartOthersData::init(const json::Value& json) {
    ScenePartData::init(json);
    mOthersType = static_cast<enum OthersType>(json::getInt(json, "othersType"));
    if (mOthersType < 0 || mOthersType >= static_cast<int>(std::size(kinds))) return true;
    setPart(kinds[mOthersType].create(json::member(json, kinds[mOthersType].key)));
    if (mOthersType == Slope) static_cast<OthersSlopeData*>(getPart())->setDispPriority(mDispPriority);
    if (mOthersType == Loop) static_cast<OthersLoopData*>(getPart())->setDispPriority(mDispPriority);
    return true;
}

void addScenePart(const json::Value& json, __Dictionary* objects, __Dictionary* physics, __Dictionary* others) {
    const cocos2d::AutoreleaseScope scope;
    switch (json::getInt(json, "partType")) {
    case ScenePartData::Object:
        if (auto* part = createOrReport<ScenePartObjectData>(json)) addRecord(objects, part, json);
        break;
    case ScenePartData::Physics:
        if (auto* part = createOrReport<PhysicsPartData>(json)) addRecord(physics, part, json);
        break;
    case ScenePartData::Others:
        if (auto* part = createOrReport<ScenePartOthersData>(json)) addRecord(others, part, json);
        break;
    }
}

} // namespace norv::data
