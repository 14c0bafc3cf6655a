#pragma once

#include "base/Vec2.h"

#include <vector>

namespace norv {

// The progress of a bullet's flight, as saved games hold it.
struct BulletFlight {
    int shooterId = -1;               // instance id, also when the shooter has left
    unsigned int shooterObjectId = 0; // the definition that holds the setting
    int settingId = -1;               // the setting by which it was fired
    int connectionId = -1;            // the connection point from which it was fired
    bool isIgnored = false;           // an action of its own steers it
    int state = 0;                    // this and all following fields: as in NextBulletLocus and its subclasses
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
    std::vector<Hit> hits; // of the last frame; the bullet's links haven't seen them yet
};

} // namespace norv
