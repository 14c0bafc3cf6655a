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

    // "Reset to Default", "OK" and "Cancel", from that place of the line on. The last two end the window.
    enum Button { none, reset, ok, cancel };
    static Button drawButtons(float place, bool* stays);

private:
    bool mIsOpen = false;
};

const char* tr(const char* text); // in the language of the user interface

} // namespace norv
