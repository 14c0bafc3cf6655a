#pragma once

// A key or button in this frame. Presses and releases are stored just before the update of their frame, so each is
// visible for exactly one frame. Both can come in the same frame.
class InputState {
public:
    bool getTriggered() const { return mTriggered; } // went down in this frame
    bool getPressed() const { return mPressed; }     // held
    void setPressed(bool pressed) { mPressed = pressed; }
    bool getReleased() const { return mReleased; } // went up in this frame
    bool isIdle() const { return !mTriggered && !mPressed && !mReleased; }

    void press() {
        mPressed = mTriggered = true;
        mTriggeredChecked = false;
    }
    void release() {
        mPressed = false;
        mReleased = true;
        mReleasedChecked = false;
    }
    void update() {
        mTriggered = mTriggered && !mTriggeredChecked;
        mReleased = mReleased && !mReleasedChecked;
        mTriggeredChecked = mReleasedChecked = true;
    }

private:
    bool mTriggered = false;
    bool mPressed = false;
    bool mReleased = false;
    bool mTriggeredChecked = true; // whether the press was visible for one frame
    bool mReleasedChecked = true;
};
