#pragma once

#include "Picture.h"

// Draws all effects on characters, all shapes of particles, and lights, on dark and on bright ground. Wrong rims and
// pictures that are too transparent show at once.
Picture drawEffectsSheet();
constexpr int effectsSheetWidth = 924;
