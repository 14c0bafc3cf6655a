#pragma once

namespace norv {

// Durations in the records of a game are counted in 1/300 s; a frame of 1/60 s is 5 of these ticks.
constexpr float toSeconds(int duration300) { return static_cast<float>(duration300) / 300; }

} // namespace norv
