#pragma once

#include "debug/DebugWindow.h"

namespace norv {

// How the game is shown: window or full screen, magnified, shaking, and in which language. All but the shaking is seen
// while it is being chosen, and stays only with "OK".
class DebugScreenWindow : public DebugWindow {
public:
    void open() override;
    void close() override;
    void draw() override;

private:
    struct Settings {
        bool isFullScreen;
        bool isMagnified;
        int magnification;
        int language; // place in the project's list; -1: none of them
        bool disablesShake;
    };
    static Settings getPresent();
    static Settings getInitial();
    static void show(const Settings& settings);
    static void speak(int language);
    void keep();
    void drawScreen();
    void drawLanguage();

    Settings mKept{};
    Settings mEdited{};
};

} // namespace norv
