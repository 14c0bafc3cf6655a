#include "data/FilterEffect.h"
#include "Lib/animation/Player.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/effects/FilterShaders.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/object/ObjectInvincible.h"
#include "Lib/object/ObjectRecord.h"

using namespace cocos2d;

// The rows for what is seen and heard of an object.
namespace norv {

void takeInvincibility(Object* object, ObjectRecord& record) {
    const ObjectDamageInvincible* time = object->getObjectVisible()->getObjectDamageInvincible();
    if (time->hasStarted()) record.invincible300 = time->getElapsed300();
}

// The object's switch starts the invincible time and its filter. Commands may have changed that filter, so the Filters
// row comes later.
void giveInvincibility(RenewedObject& it) {
    if (const Object* before = it.record.before.get()) {
        return it.object->getObjectVisible()->getObjectDamageInvincible()->takeOver(
            before->getObjectVisible()->getObjectDamageInvincible());
    }
    it.object->obeySwitches();
    if (it.record.invincible300) {
        it.object->getObjectVisible()->getObjectDamageInvincible()->setElapsed300(*it.record.invincible300);
    }
}

void takeAnimationSet(Object* object, ObjectRecord& record) {
    record.changes.resourceSetId = object->getResourceSetId();
}

void giveAnimationSet(RenewedObject& it) {
    it.object->setResourceSetId(it.record.changes.resourceSetId);
    if (Player* player = it.object->getPlayer()) player->setResourceSetId(it.record.changes.resourceSetId);
}

// --- filters ---

// Of each kind, the filter is kept that is seen without those of hits, which end with their hits.

namespace {

void takeShaders(const Object* object, ObjectRecord& record) {
    const RenderTextureCtrl* chain = object->getPlayer()->getRenderTexture();
    if (!chain) return;
    record.shaders.emplace();
    for (const Shader* shader : walk<Shader>(chain->getShaderList())) {
        if (chain->getShader(shader->getKind(), ofInvincibility) != shader) continue;
        ObjectRecord::AppliedShader& entry = record.shaders->emplace_back();
        entry.kind = shader->getKind();
        entry.value = shader->getValue();
        if (shader->getKind() == Shader::ColorRgba) entry.color = shader->getShaderRgbaColor();
    }
}

void takeImages(const Object* object, ObjectRecord& record) {
    for (const PlayerSprite* image : walk<PlayerSprite>(object->getPlayer()->getExecActionSpriteList())) {
        if (image->getSource() == ofHit || image->getRemoving()) continue;
        const int opacity = static_cast<int>(image->getOpacityValue()->getNextValue()); // at the end of its fade
        record.changes.images.push_back({image->getImageId(), opacity});
    }
}

} // namespace

void takeFilters(Object* object, ObjectRecord& record) {
    if (object->getPlayer()) {
        takeShaders(object, record);
        takeImages(object, record);
    }
    const ObjectVisible::Blink& blink = object->getObjectVisible()->getBlink(ofInvincibility);
    if (blink.runs) record.changes.blink = blink;
    const ObjectAction* action = object->getCurrentObjectAction();
    if (action) record.changes.filter = action->getObjectFilterEffectCommandData();
}

void giveFilters(RenewedObject& it) {
    const ObjectRecord::Changes& changes = it.record.changes;
    ObjectVisible* visible = it.object->getObjectVisible();
    // The filter of an invincible time has begun with it. What was kept of its kind is this filter, and ends with the
    // time.
    const ObjectInvincible* invincible = visible->getObjectDamageInvincible()->getObjectInvincible();
    const data::FilterEffect* begun = invincible ? invincible->getShownFilter() : nullptr;
    const int begunType = begun ? begun->getEffectType() : -1, begunShader = begun ? getShaderKind(begun) : -1;
    const auto getSource = [](bool hasBegun) { return hasBegun ? ofInvincibility : ofCommand; };
    if (Player* player = it.object->getPlayer()) {
        player->removeAllShader();
        for (const auto& [kind, value, color] :
             it.record.shaders.value_or(std::vector<ObjectRecord::AppliedShader>())) {
            Shader* shader = player->setShader(kind, value.get(), getSource(kind == begunShader));
            if (shader && color && kind == Shader::ColorRgba) shader->setShaderRgbaColor(*color);
        }
        player->removeExecActionSprite(0);
        for (const auto& [id, opacity] : changes.images) {
            const bool hasBegun = begunType == data::FilterEffect::Image && begun->getImageId() == id;
            player->setExecActionSprite(id, opacity, 0, getSource(hasBegun));
        }
    }
    visible->setBlink(changes.blink.value_or(ObjectVisible::Blink()),
                      getSource(begunType == data::FilterEffect::Blink));
    ObjectAction* action = it.object->getCurrentObjectAction();
    if (action && changes.filter) action->execute(changes.filter); // the invincible time may have hidden it
}

// --- effects and pictures ---

void takeEffects(Object* object, ObjectRecord& record) {
    record.changes.effects = EffectManager::getInstance()->getEffectBackupList(object);
    record.changes.particles = ParticleManager::getInstance()->getParticleGroupBackupList(object);
}

void giveEffects(RenewedObject& it) {
    EffectManager* effects = EffectManager::getInstance();
    for (const auto& present : effects->getEffectBackupList(it.object)) {
        effects->removeEffect(it.object, present.animationId, true);
    }
    for (const auto& effect : it.record.changes.effects) effects->addEffectAnimation(it.object, effect);
    ParticleManager* particles = ParticleManager::getInstance();
    for (const auto& present : particles->getParticleGroupBackupList(it.object)) {
        particles->removeParticlesOfFollowed(it.object, present.animationId);
    }
    for (const auto& group : it.record.changes.particles) particles->addParticle(it.object, group);
}

void takeMiddleFrames(Object* object, ObjectRecord& record) {
    const MiddleFrameStock& frames = object->getMiddleFrameStock();
    record.middleFrames = {frames.getIndex(), {frames.getFrame(0), frames.getFrame(1)}};
}

void giveMiddleFrames(RenewedObject& it) {
    const auto& frames = it.record.middleFrames;
    if (frames) it.object->getMiddleFrameStock().restore(frames->index, frames->frames);
}

// --- sounds ---

void takeSounds(Object* object, ObjectRecord& record) {
    record.sounds = AudioManager::getInstance()->getSoundsOf(object);
}

void giveSounds(RenewedObject& it) {
    for (const auto& sound : it.record.sounds) sound->setObject(it.object);
}

} // namespace norv
