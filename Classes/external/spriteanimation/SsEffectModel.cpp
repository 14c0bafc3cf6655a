#include "external/spriteanimation/SsEffectModel.h"

#include "external/spriteanimation/FileBytes.h"
#include "external/spriteanimation/SpriteFile.h"

#include <algorithm>

namespace ss {

namespace {

constexpr float radians = 0.01745329f;
constexpr int mostParticles = 10000; // of an emitter

int atLeastZero(int value) { return std::max(value, 0); }

void setColors(const uint8_t (&a)[4], const uint8_t (&b)[4], Range (&channels)[4]) {
    constexpr int places[] = {2, 1, 0, 3}; // places of red, green, blue and alpha in the file
    for (int i = 0; i < 4; ++i) {
        const auto [least, most] = std::minmax(a[places[i]], b[places[i]]);
        channels[i] = Range::between(least, most);
    }
}

// The elements of a behaviour: their values as they lie in the file, and the change that each makes to the emitter.
// Later elements overwrite earlier ones.

struct ParticleElementBasic {
    int32_t priority, maximumParticles, particlesPerEmission, interval, lifetime;
    float speedMin, speedMax;
    int32_t lifespanMin, lifespanMax;
    float angle, angleVariance; // degrees; 0 is up

    void initialize(SsEffectEmitter& emitter) const { // begins anew: elements before this one have no effect
        emitter = {};
        emitter.priority = priority;
        emitter.maximumParticles = std::clamp(maximumParticles, 0, mostParticles);
        emitter.interval = atLeastZero(interval);
        emitter.lifetime = atLeastZero(lifetime);
        emitter.particlesPerEmission = std::max(particlesPerEmission, 1);
        emitter.lifespanMinimum = atLeastZero(lifespanMin);
        emitter.lifespanRange = atLeastZero(lifespanMax) - emitter.lifespanMinimum;
        emitter.speed = Range::between(speedMin, speedMax);
        emitter.angle = (angle + 90) * radians;
        emitter.angleVariance = angleVariance * radians;
    }
};

struct ParticleElementRndSeedChange {
    int32_t seed;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasSeed = true;
        emitter.seed = static_cast<uint32_t>(seed) + seedStep;
    }
};

struct ParticleElementDelay {
    int32_t delay;
    void initialize(SsEffectEmitter& emitter) const { emitter.delay = atLeastZero(delay); }
};

struct ParticleElementGravity {
    float x, y;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasGravity = true;
        emitter.gravityX = x;
        emitter.gravityY = y;
    }
};

struct ParticleElementPosition {
    float minX, maxX, minY, maxY;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasPosition = true;
        emitter.offsetX = Range::between(minX, maxX);
        emitter.offsetY = Range::between(minY, maxY);
    }
};

struct ParticleElementRotation {
    float min, max, speedMin, speedMax;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasRotation = true;
        emitter.rotation = Range::between(min, max);
        emitter.rotationSpeed = Range::between(speedMin, speedMax);
    }
};

struct ParticleElementRotationTrans {
    float factor, endTime; // percent of the life
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasRotationTrans = true;
        emitter.rotationFactor = factor;
        emitter.rotationEndTime = endTime / 100;
    }
};

struct ParticleElementTransSpeed {
    float min, max;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasEndSpeed = true;
        emitter.endSpeed = Range::between(min, max);
    }
};

struct ParticleElementTangentialAcceleration {
    float min, max;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasTangential = true;
        emitter.tangential = Range::between(min, max);
    }
};

struct ParticleElementInitColor {
    uint8_t a[4], b[4];
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasColor = true;
        setColors(a, b, emitter.color);
    }
};

struct ParticleElementTransColor {
    uint8_t a[4], b[4];
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasEndColor = true;
        setColors(a, b, emitter.endColor);
    }
};

struct ParticleElementAlphaFade {
    float inEnd, outStart;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasAlphaFade = true;
        emitter.fadeInEnd = inEnd;
        emitter.fadeOutStart = outStart;
    }
};

struct FileSizeRange {
    float minX, maxX, minY, maxY, minFactor, maxFactor;
    SizeRange get() const {
        return {Range::between(minX, maxX), Range::between(minY, maxY), Range::between(minFactor, maxFactor)};
    }
};

struct ParticleElementSize {
    FileSizeRange size;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasSize = true;
        emitter.size = size.get();
    }
};

struct ParticleElementTransSize {
    FileSizeRange size;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasEndSize = true;
        emitter.endSize = size.get();
    }
};

struct ParticlePointGravity {
    float x, y, power;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.hasPointGravity = true;
        emitter.pointX = x;
        emitter.pointY = y;
        emitter.pointPower = power;
    }
};

struct ParticleTurnToDirectionEnabled {
    float offset;
    void initialize(SsEffectEmitter& emitter) const {
        emitter.turnsToDirection = true;
        emitter.directionOffset = offset;
    }
};

template<class Element>
void apply(FileBytes& file, int64_t place, SsEffectEmitter& emitter) {
    file.get<Element>(place).initialize(emitter);
}

void emitForEver(FileBytes&, int64_t, SsEffectEmitter& emitter) { emitter.infinite = true; }

constexpr void (*elements[])(FileBytes&, int64_t, SsEffectEmitter&) = {
    nullptr, // types begin at 1
    apply<ParticleElementBasic>,
    apply<ParticleElementRndSeedChange>,
    apply<ParticleElementDelay>,
    apply<ParticleElementGravity>,
    apply<ParticleElementPosition>,
    apply<ParticleElementRotation>,
    apply<ParticleElementRotationTrans>,
    apply<ParticleElementTransSpeed>,
    apply<ParticleElementTangentialAcceleration>,
    apply<ParticleElementInitColor>,
    apply<ParticleElementTransColor>,
    apply<ParticleElementAlphaFade>,
    apply<ParticleElementSize>,
    apply<ParticleElementTransSize>,
    apply<ParticlePointGravity>,
    apply<ParticleTurnToDirectionEnabled>,
    emitForEver,
};

struct FileEffect {
    int32_t name;
    int16_t framesPerSecond, lockSeed, fixedSeed, scaleX, scaleY, nodeCount; // scales in percent
    int32_t nodes;
};
static_assert(sizeof(FileEffect) == 20);

struct FileNode {
    int16_t index, parent, type, cell, blendType, elementCount;
    int32_t elements;
};
static_assert(sizeof(FileNode) == 16);

SsEffectNode readNode(FileBytes& file, const FileNode& record, int index, const std::vector<CellEntry>& cells) {
    SsEffectNode node;
    if (record.parent >= 0 && record.parent < index) node.parent = record.parent;
    node.isEmitter = record.type == 1;
    node.adds = record.blendType != 0;
    if (record.cell >= 0) {
        if (record.cell >= static_cast<int>(cells.size())) throw DamagedFile();
        node.cell = &cells[record.cell];
    }
    file.requireArray(record.elements, record.elementCount, sizeof(int32_t));
    for (int i = 0; i < record.elementCount; ++i) {
        const int64_t element = file.get<int32_t>(record.elements + i * int64_t(sizeof(int32_t)));
        const auto type = file.get<int32_t>(element);
        if (type > 0 && type < static_cast<int>(std::size(elements)))
            elements[type](file, element + int64_t(sizeof type), node.emitter);
    }
    return node;
}

} // namespace

SsEffectModel readEffect(FileBytes& file, int64_t record, const std::vector<CellEntry>& cells) {
    const auto effect = file.get<FileEffect>(record);
    SsEffectModel model;
    model.lockSeed = effect.lockSeed != 0;
    model.fixedSeed = effect.fixedSeed;
    model.layoutScaleX = static_cast<float>(effect.scaleX) / 100;
    model.layoutScaleY = static_cast<float>(effect.scaleY) / 100;
    file.requireArray(effect.nodes, effect.nodeCount, sizeof(FileNode));
    for (int i = 0; i < effect.nodeCount; ++i) {
        const auto node = file.get<FileNode>(effect.nodes + i * int64_t(sizeof(FileNode)));
        model.nodes.push_back(readNode(file, node, i, cells));
    }
    return model;
}

} // namespace ss
