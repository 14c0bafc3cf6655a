#pragma once

#include "base/Color.h"
#include "base/Vec2.h"
#include "external/spriteanimation/SsEffectModel.h"

#include <vector>

namespace ss {

// Plays an effect. Each particle is computed from the time alone, by formulas and a random sequence that begins with
// the seed: any frame can be shown at once, and the same seed always gives the same picture.
//
// Times are frames of the animation that the effect is part of.
class SsEffectRenderV2 {
public:
    struct Particle {
        const SsEffectNode* node; // the node whose emitter made the particle
        cocos2d::Vec2 position;
        float rotation;  // degrees
        float direction; // direction of the flight in radians; 0 unless the particle turns to it
        cocos2d::Vec2 size;
        cocos2d::Color4B color;
    };

    // The model must outlive this object. Emitters that could show more particles than are left are left out.
    SsEffectRenderV2(const SsEffectModel* model, uint32_t seed, int64_t* particlesLeft);

    void setLoop(bool loop) { mIsLooping = loop; }
    void setLoopCounter(int loops) { mLoopCounter = mModel->lockSeed ? 0 : loops; }
    void setFrame(double frame) { mFrame = frame; } // nothing is shown at frames below 0
    void update();
    void copyParticles(const SsEffectRenderV2& other);                       // from another player of this effect
    const std::vector<Particle>& getParticles() const { return mParticles; } // in drawing order

    const SsEffectModel& getModel() const { return *mModel; }

    // --- only for plug-ins: no part of the program calls these ---
    int64_t getEffectTimeLength() const { return mLength; }

private:
    struct Life { // of a particle
        int64_t cycle = 0;
        int64_t birth = 0, end = 0;
        bool alive = false;
        bool born = false; // a particle that was born may carry emitters, even when it is gone
    };

    struct Emitter {
        const SsEffectNode* node = nullptr; // null when the node has no emitter
        int parent = 0;                     // the emitter whose particles carry this one; 0 for none
        uint32_t seed = 0;
        int64_t period = 0;
        std::vector<int> lifespans;
        std::vector<uint32_t> seeds;

        Life getLife(int slot, int64_t time, uint32_t slide) const;
    };

    struct Carrier { // the particle that an emitter hangs on
        const Emitter& emitter;
        Life life;
        uint32_t index;
    };

    bool mayAdd(int node, int parent, std::vector<int>* counts, int64_t* particlesLeft) const;
    void addEmitter(int node, int parent);
    void emit(const Emitter& emitter, double time, const Carrier* carrier);
    Particle compute(const Emitter& emitter, uint32_t index, uint32_t parentIndex, const Life& life, double time,
                     cocos2d::Vec2 offset, bool turns) const;

    const SsEffectModel* mModel;
    uint32_t mSeed;
    std::vector<Emitter> mEmitters; // one for each node
    std::vector<int> mDrawingOrder;
    std::vector<Particle> mParticles;
    int64_t mLength = 0;
    double mFrame = -1;
    int mLoopCounter = 0;
    bool mIsInfinite = false;
    bool mIsLooping = false;
};

} // namespace ss
