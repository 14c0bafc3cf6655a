#pragma once

#include "base/Color.h"
#include "base/Ref.h"
#include "base/Vec2.h"
#include "Lib/object/ObjectRef.h"

#include <vector>

namespace cocos2d {
class GLProgramState;
}

namespace norv {

class Particle;
class SceneLayer;
namespace data {
class AnimationData;
}

// All emitters of one particle animation. They stand at one place of a layer, or follow an object or one of its
// connection points. While the object's animation lacks that point, nothing is emitted.
class ParticleGroup : public cocos2d::Ref {
public:
    // Where and how long the group is shown. The offset counts from the object's position; without an object it is a
    // place of the scene. y is downward.
    struct Setting {
        int animationId;
        cocos2d::Vec2 offset;
        int connectionId; // below 1: none
        float duration300;
        bool isUnlimited;
        bool forceBack;               // behind the object, at a place of the scene
        cocos2d::Vec2 fromPoint = {}; // replaces the offset at a connection point
    };

    // Null without emitters.
    static ParticleGroup* create(Object* followed, SceneLayer* layer, const Setting& setting);
    ~ParticleGroup() override;
    void update(float dt);
    void stop(bool immediate); // ends the emission
    void deleteParticle();
    void detach(); // from its object: emitted particles stay where they are

    bool isStopped() const;
    bool isEndless() const; // only the end of its object or a command ends the group
    Object* getFollowed() const { return mFollowed.get(); }
    SceneLayer* getLayer() const; // null when the layer has gone
    const Setting& getSetting() const { return mSetting; }
    void setAlpha(float alpha);
    void setVisible(bool visible);
    void setShaderAfterimage(); // draws the group as an after-image, which can be filled with a colour and fade
    void setAfterimageColor(cocos2d::Color4B color);
    void setAfterimageAlpha(float alpha);

    // --- only for plug-ins: no part of the program calls these ---
    const std::vector<cocos2d::RefPtr<Particle>>& getEmitters() const { return mEmitters; }

private:
    ParticleGroup();
    bool init(Object* followed, SceneLayer* layer, const Setting& setting);
    void addEmitter(Particle* emitter, SceneLayer* layer) const;
    bool findPlace(cocos2d::Vec2* place) const;
    void updateBackside();
    void changeLayer(SceneLayer* layer);

    Setting mSetting{};
    double mTicksLeft = 0;
    ObjectRef mFollowed;
    int mLayerId = -1;
    bool mIsMenu = false;
    bool mIsBehind = false;
    bool mIsPaused = false;
    std::vector<cocos2d::RefPtr<Particle>> mEmitters;
    cocos2d::RefPtr<cocos2d::GLProgramState> mAfterimage; // null: no after-image
};

} // namespace norv
