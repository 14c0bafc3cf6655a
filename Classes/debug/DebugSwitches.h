#pragma once

namespace norv {

// Settings that authors choose in the menu "Debugging". All are off for players. They are plain values, because the
// game reads them in every frame.
struct DebugSwitches {
    bool freeMovementMode = false;                 // the players' objects fly and pass through walls
    bool invincibleMode = false;                   // the players' objects can't be hurt
    bool disableSkipDuringSceneGeneration = false; // scenes are seen from their very first frame
    bool showDebugPrimitive = false;               // shows the objects, moves and pushes of commands

    // Shapes over the layers (DebugShapes.h)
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
