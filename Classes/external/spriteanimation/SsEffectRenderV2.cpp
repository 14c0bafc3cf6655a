#include "external/spriteanimation/SsEffectRenderV2.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace ss {

namespace {

constexpr float radians = 0.01745329f;
constexpr float quarterTurn = 1.5707963f;
constexpr float nearlyZero = 0.0001f;
constexpr int64_t leastLifespans = 64; // number of lifespans in an emitter's table, at least
constexpr double longestTime = 1e9;    // frames; only damaged values exceed it

uint32_t step(uint32_t state) {
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 15;
    return state;
}

class Random {
public:
    explicit Random(uint32_t state) : mState(state) {}
    uint32_t next() { return mState = step(mState); }
    float share() { return static_cast<float>(next() >> 9) / (1 << 23); } // from 0 to below 1
    float in(const Range& range) { return share() * range.range + range.minimum; }

private:
    uint32_t mState;
};

uint8_t toByte(float value) { return value > 0 ? static_cast<uint8_t>(std::min(value, 255.0f)) : 0; }

Vec2 toUnit(Vec2 vector) { // the zero vector stays zero
    const float squared = vector.x * vector.x + vector.y * vector.y;
    return squared > nearlyZero ? vector / std::sqrt(squared) : Vec2();
}

void accelerateToPoint(const SsEffectEmitter& e, Vec2 start, float age, float ageShare, Vec2* position) {
    const Vec2 point(e.pointX, e.pointY);
    const Vec2 way = point - start;
    Vec2 unit = toUnit(way);
    if (e.pointPower <= 0) {
        *position += unit * (e.pointPower * age);
        return;
    }
    float distance = std::hypot(way.x, way.y);
    if (distance == 0) {
        unit = {1, 0};
        distance = 0.1f;
    }
    const float arrival = distance / e.pointPower * 0.9f;
    if (age >= std::trunc(arrival)) age = arrival * 0.9f;
    *position += unit * (e.pointPower * age);
    const float share = arrival == 0 ? 0 : std::min(arrival, age) / arrival;
    const float pull = -share * 0.9f * (share - 2) + ageShare * 0.1f;
    *position += (point - *position) * pull;
}

float getTurn(const SsEffectEmitter& e, float speed, float age, float life) {
    if (!e.hasRotationTrans) return speed * age;
    const float endTime = e.rotationEndTime * life;
    if (endTime == 0) return e.rotationFactor * speed * age;
    const float changing = std::min(endTime, age);
    const float now = (e.rotationFactor * speed - speed) / endTime * changing + speed;
    return (now + speed) * (changing + 1) * 0.5f - speed + std::max(0.0f, age - endTime) * now;
}

float getFade(const SsEffectEmitter& e, float agePercent) {
    if (e.fadeInEnd > agePercent && e.fadeInEnd > 0) return 1 - (e.fadeInEnd - agePercent) / e.fadeInEnd;
    if (agePercent <= e.fadeOutStart) return 1;
    if (e.fadeOutStart >= 100) return 0;
    return 1 - std::min(1.0f, (agePercent - e.fadeOutStart) / (100 - e.fadeOutStart));
}

} // namespace

// --- emitters ---

SsEffectRenderV2::SsEffectRenderV2(const SsEffectModel* model, uint32_t seed, int64_t* particlesLeft)
    : mModel(model), mSeed(seed * seedStep), mEmitters(model->nodes.size()) {
    if (model->lockSeed) mSeed = static_cast<uint32_t>(model->fixedSeed) * seedStep + seedStep;
    std::vector<int> counts(model->nodes.size() + 1);
    for (int i = 0; i < static_cast<int>(model->nodes.size()); ++i) {
        const SsEffectNode& node = model->nodes[i];
        if (!node.isEmitter) continue;
        // The parent of an emitter is a particle, whose parent is another emitter.
        const int parent = node.parent > 0 ? std::max(model->nodes[node.parent].parent, 0) : 0;
        if (mayAdd(i, parent, &counts, particlesLeft)) addEmitter(i, parent);
    }
    std::stable_sort(mDrawingOrder.begin(), mDrawingOrder.end(), [this](int a, int b) {
        return mEmitters[a].node->emitter.priority < mEmitters[b].node->emitter.priority;
    });
}

// The particles of an emitter may carry up to ten other emitters. These may have one more level of emitters, but not
// two.
bool SsEffectRenderV2::mayAdd(int node, int parent, std::vector<int>* counts, int64_t* particlesLeft) const {
    if (++(*counts)[parent] > 10) return false;
    if (parent > 0) {
        const int grandParent = mModel->nodes[parent].parent;
        if (grandParent > 0 && mModel->nodes[grandParent].parent > 0) return false;
    }
    const SsEffectNode* carrier = parent > 0 ? mEmitters[parent].node : nullptr;
    const int64_t carriers = carrier ? carrier->emitter.maximumParticles : 1;
    const int64_t particles = std::max(mModel->nodes[node].emitter.maximumParticles * carriers, leastLifespans);
    if (particles > *particlesLeft) return false;
    *particlesLeft -= particles;
    return true;
}

void SsEffectRenderV2::addEmitter(int index, int parent) {
    const SsEffectNode& node = mModel->nodes[index];
    const SsEffectEmitter& e = node.emitter;
    Emitter& emitter = mEmitters[index];
    emitter.node = &node;
    emitter.parent = mEmitters[parent].node && parent != index ? parent : 0;
    emitter.seed = e.hasSeed ? e.seed : mSeed;
    emitter.period = static_cast<int64_t>(double(e.maximumParticles) * e.interval / e.particlesPerEmission + 0.5);

    Random random(emitter.seed);
    emitter.lifespans.resize(static_cast<size_t>(std::max(leastLifespans, int64_t(8) * e.maximumParticles)));
    const Range lifespan{static_cast<float>(e.lifespanMinimum), static_cast<float>(e.lifespanRange)};
    for (int& frames : emitter.lifespans) {
        frames = static_cast<int>(std::clamp(random.in(lifespan), 0.0f, static_cast<float>(longestTime)));
    }
    random = Random(emitter.seed);
    emitter.seeds.resize(static_cast<size_t>(3 * e.maximumParticles));
    for (uint32_t& value : emitter.seeds) value = random.next();

    const auto getLength = [](const SsEffectEmitter& values) {
        return int64_t(values.lifespanRange) + values.lifespanMinimum + values.lifetime + values.delay;
    };
    const int64_t length = getLength(e) + (emitter.parent ? getLength(mModel->nodes[parent].emitter) : 0);
    mLength = std::max(mLength, length);
    mIsInfinite = mIsInfinite || e.infinite;
    mDrawingOrder.push_back(index);
}

// Every slot shows one particle after the other. The slide differs for every carrying particle, so that the emitters on
// them look different.
SsEffectRenderV2::Life SsEffectRenderV2::Emitter::getLife(int slot, int64_t time, uint32_t slide) const {
    const SsEffectEmitter& e = node->emitter;
    const int lifespan = lifespans[(slide * seedStep + static_cast<uint32_t>(slot)) % lifespans.size()];
    const int64_t cycleLength = std::max<int64_t>(period, lifespan);
    const int64_t firstBirth = int64_t(e.delay) + int64_t(e.interval) * (slot / e.particlesPerEmission);
    if (cycleLength == 0 || time < firstBirth) return {};
    Life life;
    life.cycle = (time - firstBirth) / cycleLength;
    life.birth = firstBirth + life.cycle * cycleLength;
    life.end = life.birth + lifespan;
    const bool emits = e.infinite || life.birth < int64_t(e.lifetime) + e.delay;
    life.alive = emits && time < life.end;
    life.born = emits && (life.alive || !e.infinite);
    return life;
}

// --- particles ---

// The seed makes the particles, so those that were copied before stay the same.
void SsEffectRenderV2::copyParticles(const SsEffectRenderV2& other) {
    if (mSeed != other.mSeed) *this = other;
    mLoopCounter = other.mLoopCounter;
}

void SsEffectRenderV2::update() {
    mParticles.clear();
    if (!(mFrame >= 0)) return;
    double time = std::min(mFrame, longestTime);
    if (!mIsInfinite && mIsLooping && time > static_cast<double>(mLength)) {
        if (mLength == 0) return;
        const auto frame = static_cast<int64_t>(time);
        time = static_cast<double>(frame % mLength);
        setLoopCounter(static_cast<int>(frame / mLength));
    }
    for (const int index : mDrawingOrder) {
        const Emitter& emitter = mEmitters[index];
        if (!emitter.parent) {
            emit(emitter, time, nullptr);
            continue;
        }
        const Emitter& parent = mEmitters[emitter.parent];
        for (int slot = 0; slot < parent.node->emitter.maximumParticles; ++slot) {
            const Carrier carrier{parent, parent.getLife(slot, static_cast<int64_t>(time), 0),
                                  static_cast<uint32_t>(slot)};
            if (carrier.life.born) emit(emitter, time - static_cast<double>(carrier.life.birth), &carrier);
        }
    }
}

void SsEffectRenderV2::emit(const Emitter& emitter, double time, const Carrier* carrier) {
    const uint32_t parentIndex = carrier ? carrier->index : 0;
    for (int slot = 0; slot < emitter.node->emitter.maximumParticles; ++slot) {
        const Life life = emitter.getLife(slot, static_cast<int64_t>(time), parentIndex);
        if (!life.alive) continue;
        Vec2 offset;
        if (carrier) {
            const auto birth = static_cast<double>(life.birth + carrier->life.birth);
            offset = compute(carrier->emitter, carrier->index, 0, carrier->life, birth, {}, false).position;
        }
        const uint32_t index = static_cast<uint32_t>(life.cycle) + static_cast<uint32_t>(slot);
        mParticles.push_back(compute(emitter, index, parentIndex, life, time, offset, true));
    }
}

// The order in which random values are taken must not change: it is part of the effect's look.
SsEffectRenderV2::Particle SsEffectRenderV2::compute(const Emitter& emitter, uint32_t index, uint32_t parentIndex,
                                                     const Life& lived, double time, Vec2 offset, bool turns) const {
    const SsEffectEmitter& e = emitter.node->emitter;
    Particle particle{emitter.node, offset, 0, 0, {1, 1}, Color4B::WHITE};
    const auto life = static_cast<float>(lived.end - lived.birth);
    if (life == 0) return particle;
    const float age = static_cast<float>(time - static_cast<double>(lived.birth));
    const float ageShare = age / life;
    Random random(emitter.seeds[index % emitter.seeds.size()] + static_cast<uint32_t>(mLoopCounter) + emitter.seed +
                  parentIndex);

    float angle = random.share() * e.angleVariance - e.angleVariance / 2 + e.angle;
    const float speed = random.in(e.speed);
    if (e.hasTangential) {
        const float pull = random.in(e.tangential);
        angle += pull / ((speed > 0 ? speed : 0.1f) * life * 0.2f * 3.14f) * age;
    }
    const Vec2 heading(std::cos(angle), std::sin(angle));
    Vec2 way = heading * speed;
    if (e.hasEndSpeed) {
        const float change = random.in(e.endSpeed) / life;
        way = (heading * (change * age) + way) * ((age + 1) * 0.5f);
    } else {
        way *= age;
    }
    if (e.hasGravity) way += Vec2(e.gravityX, e.gravityY) * (0.5f * age * age);

    Vec2 start = offset;
    if (e.hasPosition) {
        start.x += random.in(e.offsetX);
        start.y += random.in(e.offsetY);
    }
    particle.position = start + way;
    if (e.hasRotation) {
        const float rotation = random.in(e.rotation);
        particle.rotation = rotation + getTurn(e, random.in(e.rotationSpeed), age, life);
    }

    uint8_t* const channels[] = {&particle.color.r, &particle.color.g, &particle.color.b, &particle.color.a};
    constexpr int alphaFirst[] = {3, 0, 1, 2};
    if (e.hasColor) {
        for (const int i : alphaFirst) *channels[i] = toByte(random.in(e.color[i]));
    }
    if (e.hasEndColor) {
        for (const int i : alphaFirst) {
            const float now = *channels[i];
            *channels[i] = toByte(now + (random.in(e.endColor[i]) - now) * ageShare);
        }
    }
    if (e.hasAlphaFade) particle.color.a = toByte(particle.color.a * getFade(e, ageShare * 100));

    float factor = 1;
    if (e.hasSize) {
        particle.size.x = random.in(e.size.x);
        particle.size.y = random.in(e.size.y);
        factor = random.in(e.size.factor);
    }
    if (e.hasEndSize) {
        particle.size.x += (random.in(e.endSize.x) - particle.size.x) * ageShare;
        particle.size.y += (random.in(e.endSize.y) - particle.size.y) * ageShare;
        factor += (random.in(e.endSize.factor) - factor) * ageShare;
    }
    particle.size *= factor;

    if (e.hasPointGravity) accelerateToPoint(e, start, age, ageShare, &particle.position);
    if (e.turnsToDirection && turns) {
        const Vec2 next = compute(emitter, index, parentIndex, lived, time + 1, offset, false).position;
        const Vec2 back = toUnit(particle.position - next);
        const float turn = std::acos(std::clamp(back.x, -1.0f, 1.0f));
        particle.direction = (back.y < 0 ? 4 * quarterTurn - turn : turn) + quarterTurn + e.directionOffset * radians;
    }
    return particle;
}

} // namespace ss
