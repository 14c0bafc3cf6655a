#pragma once

namespace norv {

// What authors switch on in the menu "Debugging". All are off in a game that is only played. The game asks for them in
// every frame, so that they are plain values.
struct DebugSwitches {
    bool freeMovementMode = false;                 // the players' objects fly and pass through walls
    bool invincibleMode = false;                   // and can't be hurt
    bool disableSkipDuringSceneGeneration = false; // scenes are seen from their very first frame
    bool showDebugPrimitive = false;               // what commands create, move and push

    // Drawn over the layers (DebugShapes.h)
    bool showWallArea = false;
    bool showHitArea = false;
    bool showAttackArea = false;
    bool showPhysicsDebug = false;
    bool showPortalDebug = false;
    bool showOtherParts = false; // courses and lights
    bool showGridLines = false;

    bool drawsOverLayers() const {
        return showWallArea || showHitArea || showAttackArea || showPhysicsDebug || showPortalDebug || showOtherParts;
    }
};

inline DebugSwitches debugSwitches;

} // namespace norv
