#include "scene/PortalFlight.h"

#include "base/Angles.h"
#include "base/Director.h"
#include "data/AnimationData.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/Player.h"
#include "Lib/display/EffectAnimation.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ObjectParameterUi.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/physics/PhysicsLook.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Portal.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "Lib/scene/ViewportLight.h"
#include "Lib/text/TextGui.h"
#include "render/Camera.h"
#include "render/GLProgramState.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"
#include "scene/GameScene.h"
#include "scene/PortalCarryOver.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

Player* copyPlayer(const Player* model, Vec2 place) {
    const AnimationMotion* motion = model ? model->getCurrentMotion() : nullptr;
    Player* copy = motion ? Player::create(model->getAnimationData()) : nullptr;
    if (!copy) return nullptr;
    copy->copyTransform(model);
    copy->play(static_cast<int>(motion->getMotionData()->getId()), model->getCurrentDirectionNo(), false, true);
    copy->getCurrentMotion()->copyFrame(motion);
    copy->takeOverEffects(model);
    copy->setPosition(place);
    copy->update(0);
    return copy;
}

// Copies what is drawn in front of the object or behind it: its disks, rectangles, ropes and joints.
Node* copyPhysicsParts(const Node* parts) {
    Node* copy = Node::create();
    for (const auto& part : parts->getChildren()) {
        for (const auto& child : part->getChildren()) {
            Node* look = static_cast<const PhysicsLook*>(child.get())->createCopy();
            look->setPosition(part->getPosition());
            look->setRotation(part->getRotation());
            copy->addChild(look, part->getLocalZOrder());
        }
    }
    return copy;
}

// A copy of the object as it looks now, at the origin, with its physics parts, gauges, texts and effects. Null when the
// object isn't seen.
Node* copyLook(const Object* object) {
    const bool isSeen = !object->getDisabled() && object->getObjectVisible()->getVisibleTimer()->getValue();
    if (!isSeen) return nullptr;
    const Vec2 place = object->toEngine(object->getPosition());
    Node* copy = Node::create();
    for (const Node* parts : {object->getBackPhysicsNode(), object->getFrontPhysicsNode()}) {
        if (!parts) continue;
        Node* same = copyPhysicsParts(parts);
        same->setPosition(-place);
        copy->addChild(same, parts->getLocalZOrder());
    }
    Player* picture = copyPlayer(object->getPlayer(), Vec2::ZERO); // null: the object has none
    if (picture) copy->addChild(picture);
    __Array* shown = __Array::create();
    GuiManager::getInstance()->getGuiList(shown, object);
    for (Gui* gui : walk<Gui>(shown)) {
        if (!gui->isVisible()) continue;
        if (const auto* text = dynamic_cast<ObjectParameterTextUi*>(gui)) copy->addChild(text->createCopy());
        DummyParameterGaugeUi::create(picture, dynamic_cast<ObjectParameterGaugeUi*>(gui));
    }
    for (const EffectAnimation* effect : walk<EffectAnimation>(EffectManager::getInstance()->getEffectList())) {
        const Player* player = effect->getPlayer();
        if (effect->getTargetObject() != object || !player->isVisible()) continue;
        Player* same = copyPlayer(player, effect->getPosition() + player->getPosition() - place);
        if (same) copy->addChild(same, effect->getLocalZOrder());
    }
    return copy;
}

} // namespace

// The parent of the copies. It has the effects of the layer that the copies are leaving or coming to, and of the whole
// scene. The light that falls on the first object's place there goes with that object.
class PortalFlight::Sky : public Node {
public:
    explicit Sky(const PortalFlight* owner) : mOwner(owner) {}

    void visit(Renderer* renderer, const Mat4& transform, uint32_t flags) override {
        const auto drawCopies = [&] { Node::visit(renderer, transform, flags); };
        const GameScene* canvas = mOwner->mCanvas;
        const Scene* scene = mOwner->mFlights.empty() ? nullptr : canvas->getScene();
        if (!isVisible() || !isSeenByCurrentCamera() || !scene) return drawCopies();

        const bool isLeaving = canvas->getSceneChangeState() == GameScene::leavingScene;
        const SceneLayer* layer = scene->getSceneLayer(PortalCarryOver::getLayerId(isLeaving));
        const Mat4& view = scene->getCamera()->getCamera()->getViewMatrix();
        std::vector<RenderTextureCtrl*> chains;
        if (layer) chains.push_back(layer->getRenderTexture());
        chains.push_back(scene->getSceneTopMost()->getRenderTexture());
        std::erase_if(chains, [](const RenderTextureCtrl* chain) { return !chain || !chain->hasEffect(); });
        if (chains.empty()) return drawCopies();

        if (layer) shineOn(renderer, view, layer);
        std::function<void()> draw = drawCopies;
        for (RenderTextureCtrl* chain : chains) {
            chain->render(renderer, view, draw);
            draw = [=] { chain->getLastRenderTexture()->getSprite()->visit(renderer, Mat4::IDENTITY, 0); };
        }
        const bool hasImage = std::any_of(chains.begin(), chains.end(), [](const RenderTextureCtrl* chain) {
            return chain->getShader(Shader::Image) != nullptr;
        });
        hasImage ? drawWithin(renderer, view, drawCopies, chains.back()->getLastRenderTexture()->getSprite()) : draw();
    }

private:
    void shineOn(Renderer* renderer, const Mat4& view, const SceneLayer* layer) const {
        RenderTextureCtrl* chain = layer->getRenderTexture();
        Shader* darkness = chain ? chain->getShader(Shader::ColorDarkLayer) : nullptr;
        if (!darkness) return;
        const Vec2 way = mOwner->getWayToTarget();
        Texture2D* lights = layer->getScene()->getViewportLight()->drawLights(
            renderer, Mat4::translation(-way.x, -way.y) * view, layer->getLayerId());
        darkness->getGLProgramState()->setUniformTexture("lightTexture", lights);
    }

    // Fog covers all of a picture, and lies over the pictures of the scenes already. So it is drawn only within the
    // copies' shapes.
    void drawWithin(Renderer* renderer, const Mat4& view, const std::function<void()>& shape, Sprite* picture) {
        const Size screen = Director::getInstance()->getVisibleSize();
        if (!mCut)
            mCut = RenderTextureCtrl::create(static_cast<int>(screen.width), static_cast<int>(screen.height), true);
        mCut->render(renderer, view, [&] {
            shape();
            const BlendFunc blend = picture->getBlendFunc();
            picture->setBlendFunc({0x0304, 0}); // multiplies by the alpha that is there
            picture->visit(renderer, Mat4::IDENTITY, 0);
            picture->setBlendFunc(blend);
        });
        mCut->getLastRenderTexture()->getSprite()->visit(renderer, Mat4::IDENTITY, 0);
    }

    const PortalFlight* mOwner;
    RefPtr<RenderTextureCtrl> mCut;
};

PortalFlight::PortalFlight(GameScene* canvas) : mCanvas(canvas) {}
PortalFlight::~PortalFlight() = default;

Node* PortalFlight::createSky() { return autoreleaseIf(true, new Sky(this)); }

Vec2 PortalFlight::getWayToTarget() const {
    return mFlights.front().target.position - mFlights.front().copy->getPosition();
}

// Where a point of a layer is on the screen.
PortalFlight::View PortalFlight::getView(const Camera* camera, const SceneLayer* layer, Vec2 place) {
    const Mat4& view = camera->getCamera()->getViewMatrix();
    const Vec2 right(view.m[0], view.m[1]), up(view.m[4], view.m[5]);
    const float width = right.length();
    return {view.transformPoint(layer->getPosition() + place),
            {width, width > 0 ? right.cross(up) / width : 1}, // negative: mirrored
            -right.getAngle() * degreesPerRadian};
}

void PortalFlight::add(PortalTouchedData* player, const std::vector<Object*>& family) {
    const Object* head = player->getObject();
    for (const Object* object : family) {
        Node* copy = copyLook(object);
        if (!copy) continue;
        mCanvas->getMoveObjectParent()->addChild(copy, static_cast<int>(object->getDispPriority()));
        const View view =
            getView(mCanvas->getScene()->getCamera(), object->getSceneLayer(), object->toEngine(object->getPosition()));
        mFlights.push_back({copy, player, object->getPosition() - head->getPosition(), view, view});
    }
}

void PortalFlight::remove(const PortalTouchedData* player) {
    std::erase_if(mFlights, [player](const Flight& flight) { return flight.player == player; });
}

void PortalFlight::aim() {
    const Camera* camera = mCanvas->getScene()->getCamera();
    for (Flight& flight : mFlights) {
        const Object* player = flight.player->getObject();
        flight.target =
            getView(camera, player->getSceneLayer(), player->toEngine(player->getPosition() + flight.offset));
    }
    update(0);
}

void PortalFlight::update(float dt) {
    // The copies are as far on their way as the pictures of the scenes. With a time of their own they would run ahead.
    const Vec2 moved = mCanvas->getFadeSpriteBefore()->getPosition();
    const Size screen = Director::getInstance()->getVisibleSize();
    const float share = std::max(std::abs(moved.x) / screen.width, std::abs(moved.y) / screen.height);
    for (const Flight& flight : mFlights) {
        const View &from = flight.start, &to = flight.target;
        flight.copy->setPosition(from.position.lerp(to.position, share));
        const Vec2 scale = from.scale.lerp(to.scale, share);
        flight.copy->setScale(scale.x, scale.y);
        flight.copy->setRotation(from.rotation + (to.rotation - from.rotation) * share);
        for (const auto& part : flight.copy->getChildren()) part->update(dt);
    }
}

void PortalFlight::end() {
    mFlights.clear();
    mCanvas->getMoveObjectParent()->removeAllChildren();
}

} // namespace norv
