#pragma once

namespace norv {

// Adds a frame to a clock that may run for days, when a float would stand still. Yet its first hour is summed up as one:
// the rounding decides in which frame a time is over, and games are balanced with that.
inline void addFrame(double& clock, float dt) {
    constexpr float anHour = 216000; // frames
    clock = clock < anHour * dt ? static_cast<float>(clock) + dt : clock + dt;
}

} // namespace norv
