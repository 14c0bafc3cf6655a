#pragma once

#include "debug/DebugLogWindow.h"
#include "debug/DebugOperationWindow.h"
#include "debug/DebugPerformanceAndSpeedSettingsWindow.h"
#include "debug/DebugScreenWindow.h"
#include "debug/DebugSoundWindow.h"
#include "debug/DebugValueWindows.h"

namespace norv {

// Shows the project's data about itself.
class DebugGameDataWindow : public DebugWindow {
public:
    void draw() override;
};

// The menu bar with all windows that it opens.
class DebugMenu {
public:
    void draw(bool withBar); // without the bar, the windows of the settings aren't shown
    bool isAnyWindowOpen() const;
    void closeWithScene();
    DebugObjectListWindow& getObjects() { return mObjects; }

private:
    void drawBar();
    void drawTools();

    DebugSoundWindow mSound;
    DebugOperationWindow mOperation;
    DebugScreenWindow mScreen;
    DebugGameDataWindow mGameData;
    DebugLogWindow mLog;
    DebugFrameRateWindow mFrameRate;
    DebugPerformanceAndSpeedSettingsWindow mPerformance;
    DebugObjectListWindow mObjects;
    DebugResourcesCommonWindow mCommon;
    DebugWindow* const mSettings[3] = {&mSound, &mOperation, &mScreen};
    DebugWindow* const mOthers[6] = {&mGameData, &mLog, &mFrameRate, &mPerformance, &mObjects, &mCommon};
    bool mClosesPopups = false; // whether popups of an ended scene's windows still have to be closed
};

} // namespace norv
