#pragma once

#include "base/Ref.h"
#include "data/ObjectCommandData.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/ParticleGroup.h"

#include <vector>

namespace norv {

class Object;

// What commands have changed on an object for good, besides its switches and variables. Whoever makes the object anew,
// a portal or a load, hands this on.
struct LastingChanges {
    struct Image {
        int id = -1;
        int opacity = 0; // 0 to 255
    };

    int resourceSetId = -1; // of its animation
    double attackRate = 100;
    std::vector<Image> images;                        // laid over its picture
    cocos2d::RefPtr<data::ObjectCommandData> filter;  // that each of its actions shows anew; in no save
    std::vector<EffectManager::EffectBackup> effects; // endless ones, as the particles are
    std::vector<ParticleGroup::Setting> particles;

    static LastingChanges of(Object* object);
    void giveTo(Object* object) const;
};

} // namespace norv
