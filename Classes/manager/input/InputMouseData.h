#pragma once

#include "base/Rect.h"
#include "Lib/values/Property.h"
#include "manager/input/InputState.h"

#include <array>

// The mouse in this frame. Points are in the engine's view coordinates, y upward; wheel amounts are notches, positive
// downward.
class InputMouseData : public cocos2d::Ref {
public:
    static constexpr int buttonCount = 8;

    static InputMouseData* create() { return cocos2d::autoreleaseIf(true, new InputMouseData); }
    void reset();
    void update();

    InputState* getInputData(int button); // 0 left, 1 right, 2 middle; null for a number without a button
    const std::array<InputState, buttonCount>& getInputList() const { return mInputList; }
    bool isPressOr() const;

    cocos2d::Vec2 setPoint(cocos2d::Vec2 point); // both functions give the former value
    cocos2d::Vec2 setScrollPoint(cocos2d::Vec2 notches);
    cocos2d::Vec2 getPoint() const { return mPoint; }
    cocos2d::Vec2 getScrollPoint() const { return mScrollPoint; } // zero while the wheel is still
    void setMove(bool move);
    bool getMove() const { return mMove; } // whether the mouse moved in this frame

    // Place of the last button event, or of the last move with a button held. Only plug-ins ask for it.
    NORV_PROPERTY(cocos2d::Vec2, MovePoint, {})
    NORV_PROPERTY(cocos2d::Vec2, StartPoint, {}) // place of the last press
    NORV_PROPERTY(bool, WheelTrigger, false)     // the wheel began to turn, or changed its direction, in this frame
    NORV_PROPERTY(int, WheelRelease, 0)          // in the frame after the wheel stopped: its last direction, 1 or -1

public:
    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::Vec2 getOldPoint() const { return mOldPoint; }
    cocos2d::Vec2 getOldScrollPoint() const { return mOldScrollPoint; }
    // Converts a point of one area, with y upward, to a point of another area, with y downward.
    static cocos2d::Vec2 CalcTransLeftUp(cocos2d::Vec2 point, cocos2d::Size from, cocos2d::Size to);

private:
    void stopWheel();

    std::array<InputState, buttonCount> mInputList;
    cocos2d::Vec2 mPoint;
    cocos2d::Vec2 mOldPoint;
    cocos2d::Vec2 mScrollPoint;
    cocos2d::Vec2 mOldScrollPoint;
    bool mMove = false;
    bool mMoveChecked = false; // whether the move was visible for one frame
    bool mScrollChecked = false;
};
