#pragma once

#include "Lib/display/ParticleGroup.h"

#include <vector>

// Runs the particles that objects, tiles and commands show. Particles on a layer that stands still stand still, too.
class ParticleManager : public cocos2d::Ref {
public:
    static constexpr int all = -2; // in place of an animation's id

    static ParticleManager* getInstance();
    static void purge();

    // Null when there is nothing to show.
    norv::ParticleGroup* addParticle(norv::Object* followed, const norv::ParticleGroup::Setting& setting);
    norv::ParticleGroup* addParticle(norv::SceneLayer* layer, int animationId, cocos2d::Vec2 place);

    void update(float dt);
    void stopGroup(const norv::ParticleGroup* group); // only if the group still exists
    // For groups that follow an object, by the id of their animation.
    void removeParticlesOfFollowed(const norv::Object* followed, int id); // removes them at once
    void stopEmitteParticlesOfFollowed(const norv::Object* followed, int id, bool immediate);
    void detachParticlesOfFollowed(const norv::Object* followed, int id); // emitted particles stay
    void removeParticlesOn(const norv::SceneLayer* layer);                // when the layer closes
    void removeAllParticles();
    void setAlpha(norv::SceneLayer* layer, float alpha); // 0 to 1
    void setVisible(int layerId, bool visible);
    // The endless groups, for the other side of a portal, without groups of the object's own settings.
    std::vector<norv::ParticleGroup::Setting> getParticleGroupBackupList(const norv::Object* followed) const;
    const std::vector<cocos2d::RefPtr<norv::ParticleGroup>>& getParticleGroupList() const { return mGroups; }

private:
    norv::ParticleGroup* add(norv::ParticleGroup* group);
    template<class Function>
    void forEachOf(const norv::Object* followed, int id, Function function) const;

    std::vector<cocos2d::RefPtr<norv::ParticleGroup>> mGroups;
};
