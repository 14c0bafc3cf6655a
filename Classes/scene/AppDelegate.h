#pragma once

#include "platform/Application.h"

// Start-up and shutdown of the player.
class AppDelegate : public cocos2d::Application {
public:
    ~AppDelegate() override; // the shutdown

    void initGLContextAttrs() override;
    bool applicationDidFinishLaunching() override; // false, after a message, when there is nothing to play
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

    // Numbers the action log and the crash dump: the first argument, 0 when that is no number.
    static int getLogNumber();
};
