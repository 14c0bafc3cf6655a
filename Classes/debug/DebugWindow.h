#pragma once

namespace norv {

// One window of the overlay. The debug manager draws it while it is open.
class DebugWindow {
public:
    virtual ~DebugWindow() = default;
    bool isOpen() const { return mIsOpen; }
    virtual void open() { mIsOpen = true; }
    virtual void close() { mIsOpen = false; } // takes back what was only tried out
    virtual void draw() = 0;

protected:
    // For the close button that Dear ImGui draws: it clears the flag, and what it closed is still to be closed.
    void closeUnless(bool stays) {
        if (!stays && mIsOpen) close();
    }

    // The next window opens in this size, or smaller where the game's window is small, inside and where it hides least
    // of the others. Height 0: as high as its content.
    static void placeNext(float width, float height);

    // "Reset to Default", "OK" and "Cancel", the last two from that place of the line on, or before when they would lie
    // outside. They end the window.
    enum Button { none, reset, ok, cancel };
    static Button drawButtons(float place, bool* stays);

private:
    bool mIsOpen = false;
};

const char* tr(const char* text); // in the language of the user interface

} // namespace norv
