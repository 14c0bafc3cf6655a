#pragma once

#include "base/Vec2.h"

#include <vector>

namespace norv {

// How far a bullet has got on its way, for a save.
struct BulletFlight {
    int shooterId = -1;               // of the instance, also when that has left
    unsigned int shooterObjectId = 0; // the definition that holds the setting
    int settingId = -1;               // by which it was fired
    int connectionId = -1;            // from where
    bool isIgnored = false;           // an action of its own leads it
    int state = 0;                    // from here on as in NextBulletLocus and its kinds
    cocos2d::Vec2 direction, previousDirection;
    bool isSteering = false;
    int targetId = -1;
    cocos2d::Vec2 shooterPlace;
    double seconds = 0;
    int startDelay300 = 0;
    int index = 0, volleySize = 1;
    bool hasArrived = false;
    float decelSpeed = 1;
    struct Hit {
        int victimId = -1;
        int sides = 0;
    };
    std::vector<Hit> hits; // of the last frame: its links have yet to see them
};

} // namespace norv
