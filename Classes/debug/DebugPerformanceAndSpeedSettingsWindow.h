#pragma once

#include "debug/DebugWindow.h"

namespace norv {

// Stops the game, advances it frame by frame, and sets its frame rate. Closing the window lets the game run as usual.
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
