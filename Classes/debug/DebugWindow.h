#pragma once

namespace norv {

// One window of the overlay. The debug manager draws it while it is open.
class DebugWindow {
public:
    virtual ~DebugWindow() = default;
    bool isOpen() const { return mIsOpen; }
    virtual void open() { mIsOpen = true; }
    virtual void close() { mIsOpen = false; } // some windows then undo what they have changed in the game
    virtual void draw() = 0;

protected:
    // For the close button that Dear ImGui draws: the button only clears the flag `stays`, and the window still has to
    // be closed.
    void closeUnless(bool stays) {
        if (!stays && mIsOpen) close();
    }

    // Sets size and place of the next window. It is smaller when the game's window is small, lies inside it and hides
    // as little as possible of the other windows. With height 0, it is as high as its content.
    static void placeNext(float width, float height);

    // Draws "Reset to Default", "OK" and "Cancel". The last two begin at the given place of the line, or farther left
    // when they would lie outside. `stays` becomes false for them.
    enum Button { none, reset, ok, cancel };
    static Button drawButtons(float place, bool* stays);

private:
    bool mIsOpen = false;
};

const char* tr(const char* text); // in the language of the user interface

} // namespace norv
