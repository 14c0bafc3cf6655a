#pragma once

#include "base/Containers.h"
#include "base/Rect.h"
#include "Lib/values/Property.h"

#include <memory>
#include <string>

namespace cocos2d {
class ImGuiLayer;
}

namespace norv {

class DebugMenu;
class Object;

// The overlay: a menu bar with windows in which players set up the game, and for authors another menu, with tools to
// test it. It listens to two chords of the game's system keys, for the menu bar and for the full screen. While nothing
// of it is open it neither draws nor holds anything.
class DebugManager : public cocos2d::Ref {
public:
    static DebugManager* getInstance();
    static void purge(); // saves once more
    ~DebugManager() override;

    static void setFontName(const std::string& name);
    static void setForAuthors(bool forAuthors) { mIsForAuthors = forAuthors; } // they always begin with the menu bar
    static bool isForAuthors() { return mIsForAuthors; }

    void initDebugGUI(); // from now on it has its turn in every frame
    void removeDebugGUI();
    void update(float dt);

    // These do nothing as long as nobody needed the overlay.
    static void closeAllWindows(); // that go with their scene, and take back what was only being tried out
    static void objectChanged(const Object* from, const Object* to); // into one of another definition

    // The window. Full screen, it keeps the size for its return.
    static bool isFullScreen();
    static void changeScreen(bool full);
    static void changeWindowSize(const cocos2d::Size& size, float magnification);
    static void applyWindowMagnification(bool magnify, int magnification);

    void saveDebugSetting() const; // the screen shake, which belongs to no game

    bool getDisplayMenuBar() const { return mDisplayMenuBar; }
    void setDisplayMenuBar(bool shown) { mDisplayMenuBar = shown || mIsForAuthors; }
    NORV_PROPERTY(bool, DisableScreenShake, false)

private:
    DebugManager();
    void turnFullScreen();
    void showOverlay();
    void hideOverlay();
    void loadDebugSetting();

    static inline bool mIsForAuthors = false;
    const std::unique_ptr<DebugMenu> mMenu;
    cocos2d::RefPtr<cocos2d::ImGuiLayer> mLayer; // null while nothing is open
    bool mDisplayMenuBar = false;
};

} // namespace norv
