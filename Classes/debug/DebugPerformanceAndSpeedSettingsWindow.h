#pragma once

#include "debug/DebugWindow.h"

namespace norv {

// Holds the game, lets it go on frame by frame, and sets its frame rate. Without this window the game runs as usual.
class DebugPerformanceAndSpeedSettingsWindow : public DebugWindow {
public:
    void close() override;
    void draw() override;

private:
    static void setFrameRate(int rate);
};

class DebugFrameRateWindow : public DebugWindow {
public:
    void draw() override;

private:
    float mFrameTime = 0.016f; // seconds, smoothed
};

} // namespace norv
