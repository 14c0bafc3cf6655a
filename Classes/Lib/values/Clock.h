#pragma once

namespace norv {

// How fast frames follow each other. The 30-frames mode has 30 frames a second, of two steps each.
struct FrameRate {
    int perSecond = 60;
    float steps = 1; // of 1/60 s in a frame
};
inline FrameRate frameRate;

// Adds a frame to a clock that may run for days. A float would stand still by then, so the clock is a double. But its
// first hour is summed up as a float, because the rounding decides in which frame a time is over, and games are
// balanced with that.
inline void addFrame(double& clock, float dt) {
    constexpr float anHour = 216000; // frames
    clock = clock < anHour * dt ? static_cast<float>(clock) + dt : clock + dt;
}

} // namespace norv
