#pragma once

#include "debug/DebugWindow.h"

namespace norv {

// Holds the game, lets it go on frame by frame, and sets its frame rate. Without this window the game runs as usual.
class DebugPerformanceAndSpeedSettingsWindow : public DebugWindow {
public:
    enum EnumPlayState { playing, paused, stepping }; // the canvas pauses again after one step

    static EnumPlayState getPlayState() { return mPlayState; }
    static void setPlayState(EnumPlayState state) { mPlayState = state; }

    void close() override;
    void draw() override;

private:
    static void setFrameRate(int rate);

    static inline EnumPlayState mPlayState = playing;
};

class DebugFrameRateWindow : public DebugWindow {
public:
    void draw() override;

private:
    float mFrameTime = 0.016f; // seconds, smoothed
};

} // namespace norv
