#include "base/Angles.h"
#include "render/GLProgramState.h"
#include "render/ParticleSystemQuad.h"
#include "render/Texture2D.h"

#include <algorithm>
#include <cmath>

namespace cocos2d {

namespace {

constexpr int maximumParticles = 20000; // the number comes from the game's data

float changePerSecond(float from, float to, float life) { return life > 0 ? (to - from) / life : 0; }

} // namespace

ParticleSystem::ParticleSystem() { setAnchorPoint({0.5f, 0.5f}); }

bool ParticleSystem::initWithTotalParticles(int total) {
    if (total < 0 || !Node::init()) return false;
    setTotalParticles(total);
    return true;
}

void ParticleSystem::setTotalParticles(int total) {
    mTotal = std::clamp(total, 0, maximumParticles);
    mParticles.reserve(static_cast<size_t>(mTotal));
}

void ParticleSystem::setTexture(Texture2D* texture) { mTexture = texture; }

void ParticleSystem::setGLProgramState(GLProgramState* state) { mProgramState = state; }

void ParticleSystem::onEnter() {
    Node::onEnter();
    scheduleUpdate();
}

void ParticleSystem::resetSystem() {
    mParticles.clear();
    mActive = true;
    mElapsed = 0;
    mEmitCounter = 0;
}

void ParticleSystem::stopSystem() {
    mActive = false;
    mEmitCounter = 0;
}

void ParticleSystem::update(float dt) {
    if (mActive) emit(dt);
    for (size_t i = 0; i < mParticles.size();) {
        ParticleState& particle = mParticles[i];
        particle.timeToLive -= dt;
        if (particle.timeToLive > 0) {
            move(particle, dt);
            ++i;
        } else {
            particle = mParticles.back();
            mParticles.pop_back();
        }
    }
    if (mAutoRemove && isFinish()) removeFromParentAndCleanup(true); // may destroy this object
}

// --- birth ---

void ParticleSystem::emit(float dt) {
    if (!mPaused && mEmitter.emissionRate > 0) {
        const double interval = 1.0 / mEmitter.emissionRate;
        // Rounding must not cost a step the last particle of a whole number of them.
        const double enough = interval * 0.99;
        mEmitCounter += dt;
        while (mEmitCounter >= enough && getParticleCount() < mTotal) {
            addParticle();
            mEmitCounter -= interval;
        }
    }
    mElapsed += dt;
    if (mEmitter.duration >= 0 && mElapsed > mEmitter.duration) stopSystem();
}

float ParticleSystem::vary(float value, float variance) {
    const double share = mRandom() / static_cast<double>(std::mt19937::max()); // 0 to 1, the same on every system
    return value + variance * static_cast<float>(2 * share - 1);
}

Color4F ParticleSystem::vary(const Color4F& color, const Color4F& variance) {
    const float r = vary(color.r, variance.r);
    const float g = vary(color.g, variance.g);
    const float b = vary(color.b, variance.b);
    return {r, g, b, vary(color.a, variance.a)};
}

void ParticleSystem::addParticle() {
    const ParticleEmitter& e = mEmitter;
    ParticleState& p = mParticles.emplace_back();
    p.gravityMode = e.mode == ParticleMode::GRAVITY;
    p.life = p.timeToLive = std::max(0.0f, vary(e.life, e.lifeVariance));
    p.remainingHits = e.hitCount;
    p.startPosition = Node::getPosition();
    p.position.x = vary(e.sourcePosition.x, e.positionVariance.x);
    p.position.y = vary(e.sourcePosition.y, e.positionVariance.y);

    p.size = std::max(0.0f, vary(e.startSize, e.startSizeVariance));
    p.sizeChange = changePerSecond(p.size, std::max(0.0f, vary(e.endSize, e.endSizeVariance)), p.life);
    p.rotation = vary(e.startSpin, e.startSpinVariance);
    const float endSpin = vary(e.endSpin, e.endSpinVariance) + (e.endSpinRelative ? p.rotation : 0);
    p.rotationChange = changePerSecond(p.rotation, endSpin, p.life);
    p.startColor = vary(e.startColor, e.startColorVariance);
    p.middleColor = vary(e.middleColor, e.middleColorVariance);
    p.endColor = vary(e.endColor, e.endColorVariance);

    const float angle = vary(e.angle, e.angleVariance) * radiansPerDegree;
    if (p.gravityMode) {
        p.direction = Vec2::forAngle(angle) * vary(e.speed, e.speedVariance);
        p.radialAcceleration = vary(e.radialAcceleration, e.radialAccelerationVariance);
        p.tangentialAcceleration = vary(e.tangentialAcceleration, e.tangentialAccelerationVariance);
    } else {
        p.angle = angle;
        p.rotationSpeed = vary(e.rotatePerSecond, e.rotatePerSecondVariance) * radiansPerDegree;
        p.radius = vary(e.startRadius, e.startRadiusVariance);
        p.radiusChange = changePerSecond(p.radius, vary(e.endRadius, e.endRadiusVariance), p.life);
        p.position = Vec2::forAngle(p.angle) * -p.radius;
    }
    p.previousPosition = p.position;
}

// --- life ---

void ParticleSystem::move(ParticleState& p, float dt) const {
    p.previousPosition = p.position;
    if (p.gravityMode) {
        const Vec2 radial = p.position.getNormalized();
        const Vec2 tangential(-radial.y, radial.x);
        p.direction += (mEmitter.gravity + radial * p.radialAcceleration + tangential * p.tangentialAcceleration) * dt;
        p.position += p.direction * dt;
    } else {
        p.angle += p.rotationSpeed * dt;
        p.radius += p.radiusChange * dt;
        p.position = Vec2::forAngle(p.angle) * -p.radius;
    }
    p.size = std::max(0.0f, p.size + p.sizeChange * dt);
    p.rotation += p.rotationChange * dt;
}

} // namespace cocos2d
