#include "data/AnimationData.h"
#include "data/TimelineInfoData.h"
#include "script/Norv.h"
#include "script/ScriptCollection.h"

// Norv.animations: the animations, their motions, the directions of a motion, and the tracks of a direction

namespace norv {

using data::AnimationData;

namespace {

bool addMotions(JSContext* context, JS::HandleObject object, AnimationData* animation);
bool addDirections(JSContext* context, JS::HandleObject object, data::MotionData* motion);
bool addTracks(JSContext* context, JS::HandleObject object, data::DirectionData* direction);

template<auto getSets>
bool getResourceSets(ScriptCall& call);
const JSFunctionSpec animationFunctions[] = {
    JS_FN("getResourceSetIdList", native<getResourceSets<&AnimationData::getResourceSetIdList>>, 0, 0),
    JS_FN("getResourceSetNameList", native<getResourceSets<&AnimationData::getResourceSetNameList>>, 0, 0),
    JS_FS_END,
};

constexpr Collection<AnimationData> animations = {
    .name = "animations",
    .record = "animation",
    .key = "animationId",
    .list = &data::ProjectData::getAnimationList,
    .find = &data::ProjectData::getAnimationData,
    .findByName = &data::ProjectData::getAnimationDataByName,
    .listing = Listing::topLevel,
    .fields = {"type"},
    .functions = animationFunctions,
    .addLists = addMotions,
};
constexpr Collection<data::MotionData, decltype(animations)> motions = {
    .name = "motions",
    .record = "motion",
    .key = "motionId",
    .owner = &animations,
    .list = &AnimationData::getMotionList,
    .find = &AnimationData::getMotionData,
    .addLists = addDirections,
};
constexpr Collection<data::DirectionData, decltype(motions)> directions = {
    .name = "directions",
    .record = "direction",
    .key = "directionId",
    .owner = &motions,
    .list = &data::MotionData::getDirectionList,
    .find = &data::MotionData::getDirectionData,
    .addLists = addTracks,
};
constexpr Collection<data::TimelineInfoData, decltype(directions)> tracks = {
    .name = "tracks",
    .record = "track",
    .key = "trackId",
    .owner = &directions,
    .list = &data::DirectionData::getTimelineInfoList,
    .find = &data::DirectionData::getTimelineInfoData,
    .fields = {"timelineType"},
};

// Animations of other types have at most one motion, which the player made for them.
bool addMotions(JSContext* context, JS::HandleObject object, AnimationData* animation) {
    return animation->getType() != AnimationData::Motion || addCollection<motions>(context, object);
}
bool addDirections(JSContext* context, JS::HandleObject object, data::MotionData*) {
    return addCollection<directions>(context, object);
}
bool addTracks(JSContext* context, JS::HandleObject object, data::DirectionData*) {
    return addCollection<tracks>(context, object);
}

template<auto getSets>
bool getResourceSets(ScriptCall& call) {
    AnimationData* animation = nullptr;
    if (!findSelf<animations>(call, &animation) && JS_IsExceptionPending(call.context)) return false;
    if (!animation || animation->getType() != AnimationData::Motion) return call.giveList(std::vector<int>());
    return call.giveList((animation->*getSets)());
}

} // namespace

bool addAnimationObjects(JSContext* context, JS::HandleObject norv) { return addCollection<animations>(context, norv); }

} // namespace norv
