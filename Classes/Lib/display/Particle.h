#pragma once

#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"
#include "render/GLProgramState.h"
#include "render/ParticleSystemQuad.h"
#include "render/Texture2D.h"

namespace norv {

class SceneLayer;
namespace data {
class AnimeParticleData;
}

// One emitter of a particle animation. Its particle group places and updates it.
class Particle : public cocos2d::ParticleSystemQuad {
public:
    // The object plays the emitter's sounds; null: they belong to no object. Returns null when the record can't be
    // used.
    static Particle* create(data::AnimeParticleData* record, const Object* object);
    ~Particle() override;
    void onEnter() override;

    void play();
    void touchWalls(const SceneLayer* layer, float dt); // after each update; acts if the author wants that
    void stop(bool immediate);                          // immediate: the emitter's particles go at once
    void reset();                                       // emits from the beginning
    void deleteParticle();                              // removes the emitter with all its particles
    void setAlpha(float alpha);                         // of all the emitter's particles, 0 to 1
    void forgetObject() { mObject = {}; }

    NORV_PROPERTY(bool, Stopped, false) // the emitter makes no more particles
    NORV_RETAINED(data::AnimeParticleData, AnimeParticleData)

private:
    Particle();
    bool init(data::AnimeParticleData* record, const Object* object);
    void readEmitter();
    void readColors();
    void emitBeforehand();
    void playSounds() const;
    float getEmissionRate() const;

    // --- walls (Particle_walls.cpp) ---
    struct Obstacles;
    void collectObstacles(const SceneLayer* layer, Obstacles& obstacles) const;
    void hit(cocos2d::ParticleState& particle, cocos2d::Vec2 place, cocos2d::Vec2 velocity) const;

    ObjectRef mObject;
    float mRepulsion = 0;
};

} // namespace norv
