#include "debug/DebugShapes.h"

#include "base/Mat4.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "data/TimelineInfoData.h"
#include "debug/DebugSwitches.h"
#include "Lib/geometry/PolygonShape.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/object/Object.h"
#include "Lib/scene/OthersCourse.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/ViewportLight.h"
#include "Lib/tiles/Slope.h"
#include "manager/GameManager.h"
#include "physics/PhysicsWorld.h"
#include "plugins/OthersLoopCourse.h"
#include "render/DrawNode.h"

using namespace cocos2d;

namespace norv {

namespace {

using Part = data::ScenePartOthersData;

constexpr Color4F wallColor(0.2f, 0.5f, 1, 1), hitColor(0.2f, 1, 0.2f, 1), attackColor(1, 0.2f, 0.2f, 1),
    bodyColor(1, 0.6f, 0, 1), portalColor(0.9f, 0.2f, 1, 1), lightColor(1, 1, 0.3f, 1), gridColor(0, 0, 1, 0.7f);

void addPolygon(DrawNode* shapes, const Vec2* points, int count, const Color4F& color) {
    shapes->drawPolygon(points, count, {color.r, color.g, color.b, 0.25f}, 1, color);
}

void addLine(DrawNode* shapes, const std::vector<Vec2>& points, const Color4F& color) {
    for (size_t i = 1; i < points.size(); ++i) shapes->drawLine(points[i - 1], points[i], color);
}

void addAreas(DrawNode* shapes, const SceneLayer* layer, int type, const Color4F& color) {
    std::vector<Vertex4> quads;
    for (Object* object : walk<Object>(layer->getObjectList())) {
        object->getTimelineList(type, quads);
        for (const Vertex4& quad : quads) addPolygon(shapes, quad.addr(), Vertex4::length(), color);
    }
}

bool isOn(const Node* node, const Node* layer) {
    while (node && node != layer) node = node->getParent();
    return node;
}

void addBodies(DrawNode* shapes, const SceneLayer* layer) {
    const PhysicsWorld* world = GameManager::getInstance()->getPhysicsWorld();
    if (!world) return;
    for (const RefPtr<PhysicsBody>& body : world->getAllBodies()) {
        if (!body->isEnabled() || !isOn(body->getNode(), layer)) continue;
        for (const RefPtr<PhysicsShape>& shape : body->getShapes()) {
            std::vector<Vec2> outline = shape->getOutline();
            for (Vec2& point : outline) point = body->convertToWorldSpace(point);
            addPolygon(shapes, outline.data(), static_cast<int>(outline.size()), bodyColor);
        }
    }
}

void addPortals(DrawNode* shapes, const SceneLayer* layer) {
    for (const Node* portal : walk<Node>(layer->getPortalList())) {
        const Vec2 corner = portal->getPosition();
        const Size& size = portal->getContentSize();
        const Vec2 corners[] = {corner, corner + Vec2(size.width, 0), corner + Vec2(size.width, size.height),
                                corner + Vec2(0, size.height)};
        addPolygon(shapes, corners, 4, portalColor);
    }
}

// Draws the courses in the colours of the editor.
void addCourses(DrawNode* shapes, const SceneLayer* layer) {
    const Scene* scene = layer->getScene();
    for (Part* part : walk<Part>(scene->getSceneData()->getScenePartOthersList())) {
        const OthersCourse* course = part->getLayerIndex() == layer->getLayerId() - 1
                                         ? scene->getOthersCourse(static_cast<int>(part->getId()))
                                         : nullptr;
        if (!course) continue;
        const auto* record = static_cast<const data::OthersCourseData*>(part->getPart());
        addLine(shapes, course->getLine(), Color4F(Color3B(record->getR(), record->getG(), record->getB())));
    }
    for (const OthersLoopCourse* loop : walk<OthersLoopCourse>(layer->getLoopCourseList())) {
        for (const RefPtr<Slope>& piece : loop->getPieces()) {
            shapes->drawLine(piece->getWorldStartPoint(), piece->getWorldEndPoint(), wallColor);
        }
    }
}

void addLights(DrawNode* shapes, const SceneLayer* layer) {
    for (const Object* object : walk<Object>(layer->getObjectList())) {
        ViewportLight::visitFans(object, [shapes](const PolygonShape* fan) {
            addPolygon(shapes, fan->getVertices().data(), static_cast<int>(fan->getCount()), lightColor);
        });
    }
}

} // namespace

void visitDebugShapes(Renderer* renderer, const Mat4& view, SceneLayer* layer) {
    if (!layer->isVisible()) return;
    DrawNode* shapes = DrawNode::create();
    if (debugSwitches.showWallArea) addAreas(shapes, layer, data::TimelineInfoData::Wall, wallColor);
    if (debugSwitches.showHitArea) addAreas(shapes, layer, data::TimelineInfoData::Hit, hitColor);
    if (debugSwitches.showAttackArea) addAreas(shapes, layer, data::TimelineInfoData::Attack, attackColor);
    if (debugSwitches.showPhysicsDebug) addBodies(shapes, layer);
    if (debugSwitches.showPortalDebug) addPortals(shapes, layer);
    if (debugSwitches.showOtherParts && layer->getType() == SceneLayer::scene) {
        addCourses(shapes, layer);
        addLights(shapes, layer);
    }
    shapes->visit(renderer, view * layer->getNodeToParentTransform(), 0);
}

void visitGridLines(Renderer* renderer, const Mat4& view, const Scene* scene) {
    const Size tile = data::project()->getTileSize();
    const Vec2 size = scene->getSceneSize();
    DrawNode* shapes = DrawNode::create();
    for (float x = 0; x <= size.x; x += tile.width) shapes->drawLine({x, 0}, {x, size.y}, gridColor);
    for (float y = size.y; y >= 0; y -= tile.height) shapes->drawLine({0, y}, {size.x, y}, gridColor);
    shapes->visit(renderer, view, 0);
}

} // namespace norv
