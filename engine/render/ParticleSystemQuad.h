#pragma once

#include "graph/Node.h"
#include "render/Renderer.h"

#include <random>
#include <vector>

namespace cocos2d {

class GLProgramState;
class Texture2D;

enum class ParticleMode { GRAVITY, RADIUS };

// The values that an emitter gives its particles. A value with a variance is drawn anew for each particle, from value −
// variance to value + variance. Times are seconds, angles degrees.
struct ParticleEmitter {
    float duration = -1; // -1: without end
    float emissionRate = 10;
    float life = 1, lifeVariance = 0;
    ParticleMode mode = ParticleMode::GRAVITY;
    Vec2 sourcePosition, positionVariance;
    float angle = 0, angleVariance = 0;
    float startSize = 0, startSizeVariance = 0;
    float endSize = 0, endSizeVariance = 0;
    float startSpin = 0, startSpinVariance = 0;
    float endSpin = 0, endSpinVariance = 0;
    bool endSpinRelative = false; // the end spin counts from the particle's start spin
    Color4F startColor = Color4F::WHITE, startColorVariance{0, 0, 0, 0};
    Color4F middleColor = Color4F::WHITE, middleColorVariance{0, 0, 0, 0};
    Color4F endColor = Color4F::WHITE, endColorVariance{0, 0, 0, 0};
    float middlePercent = 50; // share of the life after which the middle colour is reached
    int hitCount = 0;         // the particle's count at its birth

    // Gravity mode
    Vec2 gravity;
    float speed = 0, speedVariance = 0;
    float radialAcceleration = 0, radialAccelerationVariance = 0;
    float tangentialAcceleration = 0, tangentialAccelerationVariance = 0;

    // Radius mode
    float startRadius = 0, startRadiusVariance = 0;
    float endRadius = 0, endRadiusVariance = 0;
    float rotatePerSecond = 0, rotatePerSecondVariance = 0;
};

struct ParticleState {
    Vec2 startPosition; // place of the emitter at the particle's birth
    Vec2 position;      // relative to startPosition
    Vec2 previousPosition;
    float size, sizeChange; // changes are per second
    float rotation, rotationChange;
    Color4F startColor, middleColor, endColor;
    float life, timeToLive;
    int remainingHits;
    bool gravityMode;

    Vec2 direction; // gravity mode; units per second
    float radialAcceleration, tangentialAcceleration;

    float angle, rotationSpeed; // radius mode; radians
    float radius, radiusChange;
};

// An emitter with its particles. Particles live in the space of the emitter's parent, so they stay behind when the
// emitter moves.
class ParticleSystem : public Node {
public:
    virtual bool initWithTotalParticles(int total); // false below 0; at most 20,000
    void setTotalParticles(int total);
    int getTotalParticles() const { return mTotal; }
    int getParticleCount() const { return static_cast<int>(mParticles.size()); }
    ParticleState& getParticle(int index) { return mParticles[index]; }
    const ParticleState& getParticle(int index) const { return mParticles[index]; }

    ParticleEmitter& getEmitter() { return mEmitter; }
    const ParticleEmitter& getEmitter() const { return mEmitter; }
    float getElapsed() const { return mElapsed; }
    void setElapsed(float seconds) { mElapsed = seconds; }
    void seed(int seed) { mRandom.seed(static_cast<uint32_t>(seed)); }

    void resetSystem();                       // removes the particles and emits from the beginning
    void stopSystem();                        // emits no more; the particles live on
    bool isActive() const { return mActive; } // whether the system still emits
    bool isFinish() const { return !mActive && mParticles.empty(); }
    void pauseEmissions() { mPaused = true; }
    void resumeEmissions() { mPaused = false; }
    bool isPaused() const { return mPaused; }
    // The system then leaves its parent after the last particle.
    void setAutoRemoveOnFinish(bool remove) { mAutoRemove = remove; }
    void update(float dt) override; // scheduled when the system enters
    void onEnter() override;

    void setTexture(Texture2D* texture);
    Texture2D* getTexture() const { return mTexture; }
    void setBlendFunc(const BlendFunc& blend) { mBlend = blend; }
    const BlendFunc& getBlendFunc() const { return mBlend; }
    void setBlendAdditive(bool additive) {
        mBlend = additive ? BlendFunc::ADDITIVE : BlendFunc::ALPHA_NON_PREMULTIPLIED;
    }
    bool isBlendAdditive() const { return mBlend == BlendFunc::ADDITIVE; }
    void setGLProgramState(GLProgramState* state);
    GLProgramState* getGLProgramState() const { return mProgramState; }

protected:
    ParticleSystem();
    float vary(float value, float variance);
    Color4F vary(const Color4F& color, const Color4F& variance);
    void emit(float dt);
    void addParticle();
    void move(ParticleState& particle, float dt) const;

    RefPtr<Texture2D> mTexture;
    RefPtr<GLProgramState> mProgramState;
    BlendFunc mBlend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    ParticleEmitter mEmitter;
    std::vector<ParticleState> mParticles;
    int mTotal = 0;
    std::mt19937 mRandom;
    float mElapsed = 0;
    double mEmitCounter = 0; // seconds since the last particle's birth
    bool mActive = true;
    bool mPaused = false;
    bool mAutoRemove = false;
};

// Shows each particle as one turned square of the texture.
class ParticleSystemQuad : public ParticleSystem {
public:
    static ParticleSystemQuad* createWithTotalParticles(int total);
    void updateParticleQuads() {} // the squares always follow the particles; nothing has to be called
    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ParticleSystemQuad() = default;

private:
    Color4B getColorOf(const ParticleState& particle) const;
    Rect getBounds() const;

    Mat4 mParentTransform; // of the visit under way
};

} // namespace cocos2d
