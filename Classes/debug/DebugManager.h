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

// The overlay: a menu bar with windows in which players set up the game, and a second menu for authors with tools to
// test it. Two chords of the game's system keys switch the menu bar and the full screen. While nothing is open, the
// overlay neither draws nor stops anything.
class DebugManager : public cocos2d::Ref {
public:
    static DebugManager* getInstance();
    static void purge(); // saves once more
    ~DebugManager() override;

    static void setFontName(const std::string& name);
    static void setForAuthors(bool forAuthors) { mIsForAuthors = forAuthors; } // authors always begin with the menu bar
    static bool isForAuthors() { return mIsForAuthors; }

    void initDebugGUI(); // from now on, the overlay is updated in every frame
    void removeDebugGUI();
    void update(float dt);

    // The following functions do nothing before the overlay was first used.
    // Closes the windows that end with their scene, and takes back changes that were only tried out.
    static void closeAllWindows();
    static void objectChanged(const Object* from, const Object* to); // an object changed into one of another definition

    // The game's window. A full screen window keeps its former size, to return to it.
    static bool isFullScreen();
    static void changeScreen(bool full);
    static void changeWindowSize(const cocos2d::Size& size, float magnification);
    static void applyWindowMagnification(bool magnify, int magnification);

    void saveDebugSetting() const; // saves the screen shake, a setting that belongs to no game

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
