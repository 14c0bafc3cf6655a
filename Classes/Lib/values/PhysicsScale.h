#pragma once

namespace norv {

// The physics world counts in metres: a move of one unit a frame becomes this many units a second.
inline constexpr float unitsPerMeter = 48;

} // namespace norv
