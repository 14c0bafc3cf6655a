#include "data/FilterEffect.h"
#include "Lib/animation/Player.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/effects/FilterShaders.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectDamaged.h"
#include "Lib/object/ObjectDamageInvincible.h"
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

namespace {

// Whether a hit shows a filter that fulfils the condition. Such a filter isn't kept: it ends with its hit, and nothing
// else would remove it.
template<class Condition>
bool isOfHit(const Object* object, Condition isIt) {
    for (const ObjectDamaged* damaged : walk<ObjectDamaged>(object->getDamagedList())) {
        const data::FilterEffect* filter = damaged->getShownFilter();
        if (filter && isIt(filter)) return true;
    }
    return false;
}

void takeShaders(const Object* object, ObjectRecord& record) {
    const RenderTextureCtrl* chain = object->getPlayer()->getRenderTexture();
    if (!chain) return;
    record.shaders.emplace();
    for (const Shader* shader : walk<Shader>(chain->getShaderList())) {
        const bool ends = isOfHit(object, [shader](const data::FilterEffect* filter) {
            const FilterShader* row = findFilterShader(filter);
            return row ? row->kind == shader->getKind()
                       : filter->getEffectType() == data::FilterEffect::Fill && shader->getKind() == Shader::ColorRgba;
        });
        if (ends) continue;
        ObjectRecord::AppliedShader& entry = record.shaders->emplace_back();
        entry.kind = shader->getKind();
        entry.value = shader->getValue();
        if (shader->getKind() == Shader::ColorRgba) entry.color = shader->getShaderRgbaColor();
    }
}

void takeImages(const Object* object, ObjectRecord& record) {
    for (const PlayerSprite* image : walk<PlayerSprite>(object->getPlayer()->getExecActionSpriteList())) {
        const bool ends = isOfHit(object, [image](const data::FilterEffect* filter) {
            return filter->getEffectType() == data::FilterEffect::Image && filter->getImageId() == image->getImageId();
        });
        const int opacity = static_cast<int>(image->getOpacityValue()->getNextValue()); // at the end of its fade
        if (!ends && !image->getRemoving()) record.changes.images.push_back({image->getImageId(), opacity});
    }
}

} // namespace

void takeFilters(Object* object, ObjectRecord& record) {
    if (object->getPlayer()) {
        takeShaders(object, record);
        takeImages(object, record);
    }
    const ObjectVisible* visible = object->getObjectVisible();
    const auto blinks = [](const data::FilterEffect* filter) {
        return filter->getEffectType() == data::FilterEffect::Blink;
    };
    if (visible->isBlinking() && !isOfHit(object, blinks)) record.changes.blink = visible->getBlink();
    const ObjectAction* action = object->getCurrentObjectAction();
    if (action) record.changes.filter = action->getObjectFilterEffectCommandData();
}

void giveFilters(RenewedObject& it) {
    const ObjectRecord::Changes& changes = it.record.changes;
    if (Player* player = it.object->getPlayer()) {
        player->removeAllShader();
        for (const auto& [kind, value, color] :
             it.record.shaders.value_or(std::vector<ObjectRecord::AppliedShader>())) {
            Shader* shader = player->setShader(kind, value.get());
            if (shader && color && kind == Shader::ColorRgba) shader->setShaderRgbaColor(*color);
        }
        player->removeExecActionSprite(0);
        for (const auto& [id, opacity] : changes.images) player->setExecActionSprite(id, opacity, 0);
    }
    it.object->getObjectVisible()->setBlink(changes.blink.value_or(ObjectVisible::Blink()));
    ObjectAction* action = it.object->getCurrentObjectAction();
    if (action && changes.filter) action->setObjectFilterEffectCommandData(changes.filter);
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
