#include "Lib/display/PrimitiveManager.h"

#include "Lib/geometry/PolygonShape.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

using namespace cocos2d;

namespace {

RefPtr<PrimitiveManager> manager;
constexpr float rounding = 0.0005f;   // seconds that a sum of frames may fall short
constexpr int aboveEverything = 1000; // z-order on a layer

} // namespace

PrimitiveNode* PrimitiveNode::createWithType(int type) {
    auto* node = new PrimitiveNode;
    node->mType = type;
    return autoreleaseIf(node->init(), node);
}

PrimitiveManager* PrimitiveManager::getInstance() {
    if (!manager) manager = RefPtr<PrimitiveManager>::adopt(new PrimitiveManager);
    return manager;
}

void PrimitiveManager::purge() {
    if (manager) manager->clear();
    manager = nullptr;
}

PrimitiveManager::PrimitiveManager() : mPrimList(__Array::create()) {}

PrimitiveNode* PrimitiveManager::add(int type) {
    PrimitiveNode* node = PrimitiveNode::createWithType(type);
    mPrimList->addObject(node);
    return node;
}

PrimitiveNode* PrimitiveManager::createPlate(float x, float y, float width, float height, Color4F color) {
    PrimitiveNode* node = add(PrimitiveNode::plate);
    node->setPosition(x, y);
    node->drawSolidRect({}, {width, height}, color);
    return node;
}

PrimitiveNode* PrimitiveManager::createLine(float x1, float y1, float x2, float y2, Color4F color) {
    PrimitiveNode* node = add(PrimitiveNode::line);
    node->setPosition(x1, y1);
    node->drawLine({}, {x2 - x1, y2 - y1}, color);
    return node;
}

PrimitiveNode* PrimitiveManager::createPolygon(const norv::PolygonShape* shape, Color4F fill, Color4F outline) {
    PrimitiveNode* node = add(PrimitiveNode::polygon);
    node->drawPolygon(shape->getVertices().data(), static_cast<int>(shape->getCount()), fill, 1, outline);
    return node;
}

void PrimitiveManager::update(float dt) {
    for (int i = mPrimList->count() - 1; i >= 0; --i) {
        auto* node = static_cast<PrimitiveNode*>(mPrimList->getObjectAtIndex(i));
        if (node->getRemaining() >= 0) {
            node->setRemaining(std::max(node->getRemaining() - dt, 0.0f));
            if (node->getRemaining() < rounding) node->removeFromParent();
        }
        // A shape without parent stays while other code holds a reference: that code has yet to add it to a node.
        if (!node->getParent() && node->getReferenceCount() == 1) mPrimList->removeObjectAtIndex(i);
    }
}

void PrimitiveManager::clear() {
    for (PrimitiveNode* node : walk<PrimitiveNode>(mPrimList)) node->removeFromParent();
    mPrimList->removeAllObjects();
}

// --- for authors ---

void PrimitiveManager::place(PrimitiveNode* node, norv::SceneLayer* layer, float seconds) {
    node->setCameraMask(layer->getCameraMask());
    layer->addChild(node, aboveEverything);
    setTimer(node, seconds);
}

void PrimitiveManager::show(norv::SceneLayer* layer, const norv::PolygonShape* shape, Color4F color, float fill,
                            float seconds) {
    if (!shape) return;
    place(createPolygon(shape, {color.r, color.g, color.b, fill}, color), layer, seconds);
}

void PrimitiveManager::showLine(norv::SceneLayer* layer, Vec2 from, Vec2 to, Color4F color, float seconds) {
    place(createLine(from.x, from.y, to.x, to.y, color), layer, seconds);
}

void PrimitiveManager::showArea(const norv::Object* object, Color4F color, float seconds) {
    const Rect rect = norv::Scene::getRectCocos2dFromScene(object->getRect(), object->getScene());
    show(object->getSceneLayer(), norv::PolygonShape::createRectangle(rect, object->getRotation()), color, 0.5f,
         seconds);
}
