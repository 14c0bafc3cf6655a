#include "base/Containers.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/Object.h"
#include "Lib/scene/ObjectSetNode.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/ViewportLight.h"
#include "render/GLProgramState.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"

using namespace cocos2d;

// A character can be seen through tiles and objects that hide it: its mask makes them transparent, or its silhouette
// colours them. Both affect everything in the target, so the hiding tiles and objects are drawn into a target of their
// own.

namespace norv {

namespace {

enum Cover { tiles = 1, objects = 2 }; // the things that hide a character

// Calls the function for hidden characters on the layers behind this one, rearmost first, and with `withOwn` also for
// this layer's. The layer list has the same order.
template<class Function>
void forEachHidden(const SceneLayer* layer, Cover cover, bool withOwn, Function function) {
    for (const SceneLayer* other : walk<SceneLayer>(layer->getScene()->getSceneLayerList())) {
        if (other->getLayerId() < layer->getLayerId() || (other == layer && !withOwn)) continue;
        for (Object* object : walk<Object>(other->getObjectList())) {
            if (object->isTransparentMaskSilhouette(cover)) function(object, other);
        }
    }
}

} // namespace

void RenderTextureCtrl::checkOverlap(SceneLayer* layer, bool* tile, bool* object) {
    *tile = *object = false;
    forEachHidden(layer, tiles, false, [tile](Object*, const SceneLayer*) { *tile = true; });
    forEachHidden(layer, objects, true, [object](Object*, const SceneLayer*) { *object = true; });
}

void RenderTextureCtrl::renderLayer(Renderer* renderer, const Mat4& view, SceneLayer* layer) {
    if (Shader* darkness = getShader(Shader::ColorDarkLayer)) {
        Texture2D* lights = layer->getScene()->getViewportLight()->drawLights(renderer, view, layer->getLayerId());
        darkness->getGLProgramState()->setUniformTexture("lightTexture", lights);
    }
    render(renderer, view * layer->getNodeToParentTransform(), [=, this, &view] { drawLayer(renderer, view, layer); });
}

void RenderTextureCtrl::drawLayer(Renderer* renderer, const Mat4& view, SceneLayer* layer) {
    if (!mIsRenderTile && !mIsRenderObject) return layer->visit(renderer, view, 1);
    if (!layer->isVisible()) return;
    const Mat4 transform = view * layer->getNodeToParentTransform();
    layer->sortAllChildren();
    for (size_t i = 0; i < layer->getChildren().size(); ++i) {
        Node* child = layer->getChildren()[i];
        if (child == layer->getObjectSetNode() && mIsRenderObject) {
            drawObjects(renderer, view, layer);
            continue;
        }
        child->visit(renderer, transform, 1);
        if (child != layer->getTileMapNode() || !mIsRenderTile) continue;
        forEachHidden(layer, tiles, false, [&](Object* object, const SceneLayer* other) {
            const Mat4 place = view * other->getNodeToParentTransform();
            object->drawTransparentMaskNode(renderer, place, tiles);
            object->drawSilhouette(renderer, place, tiles);
        });
    }
}

// All objects in front of a hidden character are drawn into a target of their own, up to the next hidden character.
// That one only shines through the objects after it.
void RenderTextureCtrl::drawObjects(Renderer* renderer, const Mat4& view, SceneLayer* layer) {
    struct Hidden {
        Object* object;
        Mat4 place;
    };
    std::vector<Hidden> passed;
    forEachHidden(layer, objects, false, [&](Object* object, const SceneLayer* other) {
        passed.push_back({object, view * other->getNodeToParentTransform()});
    });

    ObjectSetNode* set = layer->getObjectSetNode();
    if (!set->isVisible()) return;
    set->sortObjects();
    const Mat4 layerPlace = view * layer->getNodeToParentTransform();
    const Mat4 place = layerPlace * set->getNodeToParentTransform();
    const auto end = [&] {
        for (const Hidden& hidden : passed) {
            hidden.object->drawTransparentMaskNode(renderer, hidden.place, objects);
            hidden.object->drawSilhouette(renderer, hidden.place, objects);
        }
        mObjectTarget->end();
        mObjectTarget->getSprite()->visit(renderer, Mat4::IDENTITY, 0);
    };
    if (!mObjectTarget) mObjectTarget = createTarget();
    bool begun = false;
    for (size_t i = 0; i < set->getDrawingOrder().size(); ++i) {
        Node* child = set->getDrawingOrder()[i];
        if (!begun && !passed.empty()) {
            mObjectTarget->beginWithClear(0, 0, 0, 0);
            begun = true;
        }
        child->visit(renderer, place, 1);
        auto* object = dynamic_cast<Object*>(child);
        if (!object || !object->isTransparentMaskSilhouette(objects)) continue;
        if (begun) end();
        begun = false;
        passed.push_back({object, layerPlace});
    }
    if (begun) end();
}

} // namespace norv
