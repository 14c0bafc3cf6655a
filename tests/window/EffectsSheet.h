#pragma once

#include "Picture.h"

// What changes the look of characters, the shapes of particles, and lights, on dark and on bright ground: rims that
// don't belong there and pictures that are twice as thin as they should be are seen at once.
Picture drawEffectsSheet();
constexpr int effectsSheetWidth = 924;
