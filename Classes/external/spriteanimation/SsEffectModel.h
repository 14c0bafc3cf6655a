#pragma once

#include <cstdint>
#include <vector>

namespace ss {

struct CellEntry;

// A value that every particle takes at random.
struct Range {
    float minimum = 0, range = 0;
    static Range between(float minimum, float maximum) { return {minimum, maximum - minimum}; }
};

struct SizeRange {
    Range x{1, 0}, y{1, 0}, factor{1, 0};
};

// What the behaviour elements of a node make of its emitter. Times are frames, lengths texels, angles radians where
// nothing else is said; y goes upward.
struct SsEffectEmitter {
    int priority = 0; // higher ones are drawn later
    int lifetime = 15;
    int interval = 1;
    int particlesPerEmission = 2;
    int maximumParticles = 32;
    int lifespanMinimum = 15, lifespanRange = 15;
    bool infinite = false; // goes on beyond its lifetime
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
    float rotationFactor = 0, rotationEndTime = 0; // of the rotation speed; the time as a share of the life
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
    int parent = -1; // comes before this node; -1: none
    bool isEmitter = false;
    const CellEntry* cell = nullptr; // of the particles; null: they are not seen
    bool adds = false;               // light, instead of covering
    SsEffectEmitter emitter;
};

struct SsEffectModel {
    std::vector<SsEffectNode> nodes; // the root first
    bool lockSeed = false;           // it always looks the same
    int fixedSeed = 0;
    float layoutScaleX = 1, layoutScaleY = 1;
};

} // namespace ss
