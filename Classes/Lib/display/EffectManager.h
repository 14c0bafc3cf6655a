#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"

#include <vector>

namespace norv {
class EffectAnimation;
class Object;
class SceneLayer;
namespace data {
class AnimationData;
}
} // namespace norv

// Runs the effect animations that objects, tiles and commands show. Effects on a layer that stands still or is disabled
// stand still, too.
class EffectManager : public cocos2d::Ref {
public:
    // An endless effect of an object that goes through a portal.
    struct EffectBackup {
        int animationId;
        cocos2d::Vec2 offset;
        int connectionId;
        bool forceBack;
    };

    static EffectManager* getInstance();
    static void purge();

    // A duration of -1 lasts until the animation has finished. Null when nothing can be shown.
    norv::EffectAnimation* addEffectAnimation(norv::Object* object, cocos2d::Vec2 offset, int connectionId,
                                              int duration300, norv::data::AnimationData* animation, bool forceBack);
    norv::EffectAnimation* addEffectAnimation(cocos2d::Vec2 place, int layerId, int duration300,
                                              norv::data::AnimationData* animation);
    norv::EffectAnimation* addEffectAnimation(norv::Object* object, const EffectBackup& backup);

    void update(float dt);
    void updatePositions(const norv::Object* object); // for the object's effects, once more in this frame
    void stopEffect(norv::EffectAnimation* effect);   // only if the effect still exists
    // For one animation, or for all. Without `remove` the effects play on where they are.
    void removeEffect(norv::Object* object, int animationId, bool remove);
    void removeEffectAll(norv::Object* object, bool remove);
    void removeEffectsOn(const norv::SceneLayer* layer); // when the layer closes
    void clearEffect();
    bool existsEffect(const norv::EffectAnimation* effect) const;
    void setAlpha(norv::SceneLayer* layer, float alpha);                       // 0 to 1
    std::vector<EffectBackup> getEffectBackupList(norv::Object* object) const; // without effects of its own settings
    cocos2d::__Array* getEffectList() const { return mEffectList; }            // EffectAnimation

private:
    EffectManager() : mEffectList(cocos2d::__Array::create()) {}
    norv::EffectAnimation* add(norv::EffectAnimation* effect);
    template<class Condition>
    void letGo(Condition condition, bool remove);

    cocos2d::RefPtr<cocos2d::__Array> mEffectList;
};
