#pragma once

namespace norv {

// The physics world counts this many units as a metre. Also, a move of one unit a frame becomes a speed of this many
// units a second.
inline constexpr float unitsPerMeter = 48;

} // namespace norv
