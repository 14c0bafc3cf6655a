#include "data/ObjectCommandData.h"
#include "data/ObjectData.h"
#include "data/ObjectReappearData.h"
#include "data/ObjectSettings.h"
#include "data/PlayObjectData.h"
#include "data/SceneData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectCourseMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/Later.h"
#include "manager/save/SaveDocument.h"
#include "manager/save/SaveMembers.h"

using namespace cocos2d;

namespace norv {

namespace {

using Value = Members::Value;
using Allocator = Members::Allocator;

Value buildShader(const Shader* shader, Allocator& allocator) {
    Value json = Members(allocator)
                     .add("kind", static_cast<int>(shader->getKind()))
                     .add("ignored", shader->getValue()->getIgnored())
                     .take();
    shader->getValue()->getJsonData(json, allocator);
    if (shader->getKind() != Shader::ColorRgba) return json;
    const Color4B color = shader->getShaderRgbaColor();
    json.AddMember("color",
                   Members(allocator)
                       .add("r", static_cast<unsigned int>(color.r))
                       .add("g", static_cast<unsigned int>(color.g))
                       .add("b", static_cast<unsigned int>(color.b))
                       .add("a", static_cast<unsigned int>(color.a))
                       .take(),
                   allocator);
    return json;
}

Value buildConnected(const Object* object, Allocator& allocator) {
    return buildList<ConnectObject>(object->getConnectObjectList(), allocator, [&](const ConnectObject* connected) {
        return Members(allocator)
            .add("instanceId", connected->getInstanceId())
            .add("settingId", connected->getObjectConnectSettingData()->getId())
            .take();
    });
}

Value buildPriorities(const Object* object, Allocator& allocator) {
    using Priority = Object::ConnectObjectDispPriority;
    return buildList<Priority>(object->getConnectObjectDispPriorityList(), allocator, [&](const Priority* entry) {
        const Object* other = entry->getObject();
        return Members(allocator)
            .add("instanceId", other ? other->getInstanceId() : -1)
            .add("lowerPriority", entry->getLowerPriority())
            .take();
    });
}

Value buildChildren(const Object* object, Allocator& allocator) {
    return buildList<Object>(object->getChildrenObjectList(), allocator, [&](const Object* child) {
        return Members(allocator)
            .add("instanceId", child->getInstanceId())
            .add("offsetX", child->getParentFollowPosOffset().x)
            .add("offsetY", child->getParentFollowPosOffset().y)
            .add("connectId", child->getParentFollowConnectId())
            .take();
    });
}

Value buildCourseMove(const CourseProgress* state, Allocator& allocator) {
    return Members(allocator)
        .add("isFirst", state->getIsFirst())
        .add("moveDist", state->getMoveDist())
        .add("currentPointId", state->getCurrentPointId())
        .add("currentPointIdx", state->getCurrentPointIdx())
        .add("loopCount", state->getLoopCount())
        .add("reverseMove", state->getReverseMove())
        .add("reverseCourse", state->getReverseCourse())
        .add("moveX", state->getMove().x)
        .add("moveY", state->getMove().y)
        .add("currentPosX", state->getCurrentPos().x)
        .add("currentPosY", state->getCurrentPos().y)
        .take();
}

template<class Window>
Value buildWindows(const Object* owner, const __Array* windows, Allocator& allocator) {
    return buildList<Window>(windows, allocator, [&](const Window* window) {
        const Object* locked = window->getLockObject();
        return Members(allocator)
            .add("actionId", owner->getActionId(window->getData()))
            .add("commandDataId", static_cast<int>(window->getData()->getId()))
            .add("targetObjectInstanceId", owner->getInstanceId())
            .add("lockObjectInstanceId", locked ? locked->getInstanceId() : -1)
            .take();
    });
}

Value buildMiddleFrame(const MiddleFrame& frame, Allocator& allocator) {
    Members json(allocator);
    json.add("hasMiddleFrame", frame.changed);
    if (!frame.changed) return json.take();
    return json.add("objectPosX", frame.position.x)
        .add("objectPosY", frame.position.y)
        .add("centerRotation", frame.centerRotation)
        .add("innerScaleX", frame.transform.scale.x)
        .add("innerScaleY", frame.transform.scale.y)
        .add("innerRotation", frame.transform.rotation)
        .add("offsetX", frame.transform.offset.x)
        .add("offsetY", frame.transform.offset.y)
        .add("centerX", frame.transform.center.x)
        .add("centerY", frame.transform.center.y)
        .take();
}

Value buildMiddleFrames(const MiddleFrameStock& stock, Allocator& allocator) {
    Value frames(rapidjson::kArrayType);
    for (const int place : {0, 1}) frames.PushBack(buildMiddleFrame(stock.getFrame(place), allocator), allocator);
    return Members(allocator).add("middleFrameIndex", stock.getIndex()).add("frameData", std::move(frames)).take();
}

void addWindows(Members& json, Object* object, Allocator& allocator) {
    GuiManager* gui = GuiManager::getInstance();
    __Array* windows = __Array::create();
    if (gui->getActionCommandMessageGui(object, windows)) {
        json.add("messageText", buildWindows<ActionCommandMessageTextUi>(object, windows, allocator));
    }
    if (gui->getActionCommandScrollMessageGui(object, windows)) {
        json.add("messageScrollText", buildWindows<ActionCommandScrollMessageTextUi>(object, windows, allocator));
    }
}

} // namespace

rapidjson::Value buildObjectStateJson(Object* object, Allocator& allocator) {
    const Vec2 position = object->isFixedInCamera() ? object->getObjectPosInCamera() : object->getPosition();
    const ObjectAction* action = object->getCurrentObjectAction();
    const data::ObjectReappearData* created = object->getObjectReappearData();
    Members json(allocator);
    json.add("objectId", object->getObjectData()->getId())
        .add("instanceId", object->getInstanceId())
        .add("layerId", object->getLayerId())
        .add("px", position.x)
        .add("py", position.y)
        .add("sx", object->getScaleX())
        .add("sy", object->getScaleY())
        .add("sceneId", object->getSceneIdOfFirstCreated())
        .add("currentSceneId", object->getSceneLayer()->getSceneData()->getId())
        .add("scenePartsId", object->getScenePartsId())
        .add("initialActionId", action ? action->getId() : -1)
        .add("prevActionId", object->getPrevObjectActionId())
        .add("directionNo", object->getMoveDirection())
        .add("moveDirection", buildPair(object->getObjectMovement()->getDirectionDirect(), allocator))
        .add("courseId", created->getInitialCourseId())
        .add("coursePointId", created->getInitialCoursePointId())
        .add("takeOverAnimMotionId", object->getTakeOverAnimMotionId())
        .add("playData", object->getPlayObjectData()->json(allocator));
    const RenderTextureCtrl* chain = object->getPlayer() ? object->getPlayer()->getRenderTexture() : nullptr;
    if (chain) {
        json.add("shader", buildList<Shader>(chain->getShaderList(), allocator,
                                             [&](const Shader* shader) { return buildShader(shader, allocator); }));
    }
    json.add("connectObject", buildConnected(object, allocator))
        .add("connectObjectDispPriority", buildPriorities(object, allocator))
        .add("childObject", buildChildren(object, allocator));
    if (const ObjectCourseMove* course = object->getObjectCourseMove()) {
        json.add("objectCourseMoveData", buildCourseMove(course, allocator));
    }
    addWindows(json, object, allocator);
    return json.add("middleFrameStock", buildMiddleFrames(object->getMiddleFrameStock(), allocator)).take();
}

} // namespace norv
