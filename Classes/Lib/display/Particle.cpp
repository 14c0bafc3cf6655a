#include "Lib/display/Particle.h"

#include "base/Angles.h"
#include "base/Director.h"
#include "data/AnimeParticleData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/object/Object.h"
#include "Lib/values/Ticks.h"
#include "manager/AudioManager.h"
#include "platform/Platform.h"
#include "render/Image.h"
#include "render/Texture2D.h"
#include "render/TextureCache.h"

#include <algorithm>
#include <cmath>
#include <vector>

using namespace cocos2d;

namespace norv {

namespace {

// A grey box with a white border, for particles without picture.
Texture2D* getBoxTexture(TextureCache* cache) {
    constexpr const char* key = "boundingbox";
    if (Texture2D* texture = cache->getTextureForKey(key)) return texture;
    constexpr int side = 16;
    std::vector<uint8_t> texels;
    for (int i = 0; i < side * side; ++i) {
        const int x = i % side, y = i / side;
        const bool isBorder = x == 0 || y == 0 || x == side - 1 || y == side - 1;
        const uint8_t grey = isBorder ? 255 : 128;
        texels.insert(texels.end(), {grey, grey, grey, grey});
    }
    const auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(texels.data(), side, side);
    return cache->addImage(image, key);
}

// Smooth filtering mixes each texel with its neighbours, also with transparent ones. In most files these are black, and
// would draw a dark rim. Transparent texels therefore take the colours beside them.
void colorTransparentTexels(Image* image) {
    const int width = image->getWidth(), height = image->getHeight();
    const uint8_t* texels = image->getData();
    std::vector<uint8_t> result(texels, texels + image->getDataLen());
    const auto at = [width](int x, int y) { return (static_cast<size_t>(y) * width + x) * 4; };
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (texels[at(x, y) + 3] > 0) continue;
            int sum[3] = {}, count = 0;
            for (int row = std::max(y - 1, 0); row <= std::min(y + 1, height - 1); ++row) {
                for (int column = std::max(x - 1, 0); column <= std::min(x + 1, width - 1); ++column) {
                    const uint8_t* beside = texels + at(column, row);
                    if (beside[3] == 0) continue;
                    ++count;
                    for (int i = 0; i < 3; ++i) sum[i] += beside[i];
                }
            }
            for (int i = 0; i < 3 && count > 0; ++i) result[at(x, y) + i] = static_cast<uint8_t>(sum[i] / count);
        }
    }
    image->initWithRawData(result.data(), width, height);
}

// Smooth and hard-edged textures are kept apart, because the filter belongs to the texture.
Texture2D* getParticleTexture(int imageId, bool hardEdges) {
    TextureCache* cache = Director::getInstance()->getTextureCache();
    data::AnimParticleImageData* record = data::project()->getParticleImageData(imageId);
    Texture2D* texture = nullptr;
    if (record && record->getFilename()) {
        const std::string key = record->getFilename() + std::string(hardEdges ? "_DAA" : "");
        texture = cache->getTextureForKey(key);
        if (!texture) {
            const auto image = RefPtr<Image>::adopt(new Image);
            if (image->initWithImageFile(record->getFilename())) {
                if (!hardEdges) colorTransparentTexels(image);
                texture = cache->addImage(image, key);
            }
        }
    }
    if (!texture) texture = getBoxTexture(cache);
    if (!texture) return nullptr;
    hardEdges ? texture->setAliasTexParameters() : texture->setAntiAliasTexParameters();
    return texture;
}

float number(double value) { return static_cast<float>(value); }

} // namespace

Particle::Particle() = default;
Particle::~Particle() = default;

Particle* Particle::create(data::AnimeParticleData* record, const Object* object) {
    auto* particle = new Particle;
    return autoreleaseIf(particle->init(record, object), particle);
}

bool Particle::init(data::AnimeParticleData* record, const Object* object) {
    const double count = record->getEmitVolume();
    if (!(count >= 0) || !initWithTotalParticles(static_cast<int>(std::min(count, 1e6)))) return false;
    mAnimeParticleData = record;
    mObject = object;
    mRepulsion = number(record->getRepulsion()) * 1.5f;
    seed(platform::random15());
    readEmitter();
    readColors();
    setBlendAdditive(record->getAddMode());
    setTexture(getParticleTexture(record->getTemplateId(), record->getDisableAntiAlias()));
    return true;
}

void Particle::readEmitter() {
    const data::AnimeParticleData* record = mAnimeParticleData;
    ParticleEmitter& emitter = getEmitter();
    emitter.duration = record->getLoop() ? -1 : toSeconds(record->getDuration300());
    emitter.life = toSeconds(record->getLifetime300());
    emitter.lifeVariance = number(record->getLifetimeDispersion() / 300);
    emitter.emissionRate = getEmissionRate();
    emitter.hitCount = record->getDisappearCount();
    emitter.sourcePosition = {number(record->getX()), -number(record->getY())};
    emitter.positionVariance = {number(record->getXDispersion()), number(record->getYDispersion())};
    emitter.startSize = number(record->getStartSize());
    emitter.startSizeVariance = number(record->getStartSizeDispersion());
    emitter.endSize = number(record->getEndSize());
    emitter.endSizeVariance = number(record->getEndSizeDispersion());
    emitter.startSpin = number(record->getStartRotation());
    emitter.startSpinVariance = number(record->getStartRotationDispersion());
    emitter.endSpin = number(record->getEndRotation());
    emitter.endSpinVariance = number(record->getEndRotationDispersion());
    emitter.endSpinRelative = record->getEndRotationIsRelative();
    emitter.middlePercent = static_cast<float>(record->getMiddlePercent());
    emitter.angleVariance = number(record->getDirectionDispersion());

    enum { circling = 1 };
    if (record->getEmitterMode() == circling) {
        emitter.mode = ParticleMode::RADIUS;
        emitter.angle = -90 - number(record->getDirection());
        emitter.startRadius = number(record->getStartRotationWidth());
        emitter.startRadiusVariance = number(record->getStartRotationWidthDispersion());
        emitter.endRadius = number(record->getEndRotationWidth());
        emitter.endRadiusVariance = number(record->getEndRotationWidthDispersion());
        if (emitter.endRadius < 0) { // the particle ends on the other side
            emitter.endRadius = -emitter.endRadius;
            emitter.angle = std::fmod(emitter.angle + 180, 360.0f);
        }
        emitter.rotatePerSecond = number(record->getRotations()) * 360;
        emitter.rotatePerSecondVariance = number(record->getRotationsDispersion());
        return;
    }
    emitter.mode = ParticleMode::GRAVITY;
    emitter.angle = 90 - number(record->getDirection());
    emitter.gravity =
        Vec2::forAngle((90 - number(record->getGravityDirection())) * radiansPerDegree) * number(record->getGravity());
    emitter.speed = number(record->getSpeed());
    emitter.speedVariance = number(record->getSpeedDispersion());
    emitter.radialAcceleration = number(record->getNormalAccel());
    emitter.radialAccelerationVariance = number(record->getNormalAccelDispersion());
    emitter.tangentialAcceleration = number(record->getTangentAccel());
    emitter.tangentialAccelerationVariance = number(record->getTangentAccelDispersion());
}

void Particle::readColors() {
    const data::AnimeParticleData* record = mAnimeParticleData;
    const auto color = [](int r, int g, int b, int a) {
        return Color4F(static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255,
                       static_cast<float>(a) / 255);
    };
    ParticleEmitter& emitter = getEmitter();
    emitter.startColor = color(record->getStartR(), record->getStartG(), record->getStartB(), record->getStartAlpha());
    emitter.startColorVariance = color(record->getStartRDispersion(), record->getStartGDispersion(),
                                       record->getStartBDispersion(), record->getStartAlphaDispersion());
    emitter.middleColor =
        color(record->getMiddleR(), record->getMiddleG(), record->getMiddleB(), record->getMiddleAlpha());
    emitter.middleColorVariance = color(record->getMiddleRDispersion(), record->getMiddleGDispersion(),
                                        record->getMiddleBDispersion(), record->getMiddleAlphaDispersion());
    emitter.endColor = color(record->getEndR(), record->getEndG(), record->getEndB(), record->getEndAlpha());
    emitter.endColorVariance = color(record->getEndRDispersion(), record->getEndGDispersion(),
                                     record->getEndBDispersion(), record->getEndAlphaDispersion());
}

float Particle::getEmissionRate() const {
    const float life = getEmitter().life;
    return static_cast<float>(getTotalParticles()) / (life > 0 ? life : 1);
}

// Colours fade as a whole, not only their alpha, since games are made to look right that way.
void Particle::setAlpha(float alpha) {
    const auto share = static_cast<uint8_t>(alpha * 255);
    setColor({share, share, share});
    setOpacity(share);
}

// --- time ---

void Particle::onEnter() {
    ParticleSystemQuad::onEnter();
    unscheduleUpdate(); // the particle group updates the emitter, in the time of its layer
}

void Particle::play() {
    mStopped = false;
    reset();
}

void Particle::stop(bool immediate) {
    if (mStopped) return;
    if (immediate) {
        mStopped = true;
        resetSystem();
    }
    stopSystem();
}

void Particle::deleteParticle() {
    setVisible(false);
    resetSystem();
    stopSystem();
}

void Particle::reset() {
    if (mStopped) return;
    getEmitter().emissionRate = getEmissionRate();
    resetSystem();
    emitBeforehand();
    playSounds();
}

// Emits all particles at once, or as many as if the emitter had run for a whole life already.
void Particle::emitBeforehand() {
    const bool isInstant = mAnimeParticleData->getInstantEmit(), loops = mAnimeParticleData->getLoop();
    if (!isInstant && !(loops && mAnimeParticleData->getPreviousEmit())) return;
    constexpr float moment = 0.00001f;
    ParticleEmitter& emitter = getEmitter();
    const float duration = std::exchange(emitter.duration, -1), rate = emitter.emissionRate;
    const bool wasPaused = isPaused();
    resumeEmissions();
    if (isInstant) {
        emitter.emissionRate = static_cast<float>(getTotalParticles()) / moment;
        ParticleSystemQuad::update(moment);
        emitter.emissionRate = loops ? rate : 0;
    } else if (rate > 0) {
        for (int i = 0; i < getTotalParticles(); ++i) ParticleSystemQuad::update(1 / rate);
    }
    emitter.duration = duration;
    setElapsed(0);
    if (wasPaused) pauseEmissions();
}

void Particle::playSounds() const {
    const data::AnimeParticleData* record = mAnimeParticleData;
    Object* object = mObject.get();
    if (record->getPlaySe() && record->getPlaySeId() != -1) {
        object ? object->playSeObject(record->getPlaySeId())
               : static_cast<void>(AudioManager::getInstance()->playSe(record->getPlaySeId()));
    }
    if (record->getPlayVoice() && record->getPlayVoiceId() != -1) {
        object ? object->playVoiceObject(record->getPlayVoiceId())
               : static_cast<void>(AudioManager::getInstance()->playVoice(record->getPlayVoiceId()));
    }
}

} // namespace norv
