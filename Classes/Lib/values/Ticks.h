#pragma once

namespace norv {

// Durations in the records of a game are counted in 1/300 s; a frame of 1/60 s is 5 of these ticks.
constexpr float toSeconds(int duration300) { return static_cast<float>(duration300) / 300; }

// Whether more than a duration has passed, both in ticks. The sum of many frames is never quite exact.
constexpr bool isPast(double duration300, double passed300) { return passed300 > duration300 + 0.01; }

} // namespace norv
