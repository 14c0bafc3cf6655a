#pragma once

#include "debug/DebugWindow.h"

namespace norv {

// Settings of the picture: window or full screen, magnification, screen shake and language. Except for the shake, a
// change is seen at once. It stays only with "OK".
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
        int language; // place in the project's list; -1 when it isn't in the list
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
