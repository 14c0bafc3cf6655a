#pragma once

#include <cstdint>
#include <vector>

namespace ss {

struct CellEntry;

// By this number seeds differ from effect to effect, from particle to particle, and from the element that sets one.
constexpr uint32_t seedStep = 7573;

// Every particle takes a random value from this range.
struct Range {
    float minimum = 0, range = 0;
    static Range between(float minimum, float maximum) { return {minimum, maximum - minimum}; }
};

struct SizeRange {
    Range x{1, 0}, y{1, 0}, factor{1, 0};
};

// The emitter that results from a node's behaviour elements. Times are frames, lengths texels, and angles radians
// unless a comment says otherwise; y goes upward.
struct SsEffectEmitter {
    int priority = 0; // higher ones are drawn later
    int lifetime = 15;
    int interval = 1;
    int particlesPerEmission = 2;
    int maximumParticles = 32;
    int lifespanMinimum = 15, lifespanRange = 15;
    bool infinite = false; // emits beyond its lifetime
    int delay = 0;
    bool hasSeed = false;
    uint32_t seed = 0;

    Range speed;
    float angle = 0, angleVariance = 0;
    bool hasGravity = false;
    float gravityX = 0, gravityY = 0;
    bool hasPosition = false;
    Range offsetX, offsetY;
    bool hasRotation = false;
    Range rotation, rotationSpeed; // degrees
    bool hasRotationTrans = false;
    // The factor changes the rotation speed; the time is a share of the life.
    float rotationFactor = 0, rotationEndTime = 0;
    bool hasEndSpeed = false;
    Range endSpeed;
    bool hasTangential = false;
    Range tangential;
    bool hasColor = false, hasEndColor = false;
    Range color[4], endColor[4]; // red, green, blue, alpha; 0 to 255
    bool hasAlphaFade = false;
    float fadeInEnd = 0, fadeOutStart = 0; // percent of the life
    bool hasSize = false, hasEndSize = false;
    SizeRange size, endSize;
    bool hasPointGravity = false;
    float pointX = 0, pointY = 0, pointPower = 0;
    bool turnsToDirection = false;
    float directionOffset = 0; // degrees
};

struct SsEffectNode {
    int parent = -1; // a node before this one; -1 for none
    bool isEmitter = false;
    const CellEntry* cell = nullptr; // of the particles; null for invisible ones
    bool adds = false;               // particles add light instead of covering the background
    SsEffectEmitter emitter;
};

struct SsEffectModel {
    std::vector<SsEffectNode> nodes; // the root first
    bool lockSeed = false;           // the effect looks the same every time
    int fixedSeed = 0;
    float layoutScaleX = 1, layoutScaleY = 1;
};

} // namespace ss
