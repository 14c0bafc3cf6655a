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

    InputState* getInputData(int button); // 0 left, 1 right, 2 middle; null for a number that no button has
    const std::array<InputState, buttonCount>& getInputList() const { return mInputList; }
    bool isPressOr() const;

    cocos2d::Vec2 setPoint(cocos2d::Vec2 point); // both give the value before
    cocos2d::Vec2 setScrollPoint(cocos2d::Vec2 notches);
    cocos2d::Vec2 getPoint() const { return mPoint; }
    cocos2d::Vec2 getOldPoint() const { return mOldPoint; }
    cocos2d::Vec2 getScrollPoint() const { return mScrollPoint; } // zero while the wheel is still
    cocos2d::Vec2 getOldScrollPoint() const { return mOldScrollPoint; }
    void setMove(bool move);
    bool getMove() const { return mMove; } // in this frame

    // A point of one area, y upward, as a point of another one, y downward.
    static cocos2d::Vec2 CalcTransLeftUp(cocos2d::Vec2 point, cocos2d::Size from, cocos2d::Size to);

    NORV_PROPERTY(cocos2d::Vec2, MovePoint, {})  // of the last button event, or move with a button held
    NORV_PROPERTY(cocos2d::Vec2, StartPoint, {}) // of the last press
    NORV_PROPERTY(bool, WheelTrigger, false)     // it began to turn, or turned round, in this frame
    NORV_PROPERTY(int, WheelRelease, 0)          // in the frame after it stopped: 1 or -1, the way it had turned

private:
    void stopWheel();

    std::array<InputState, buttonCount> mInputList;
    cocos2d::Vec2 mPoint;
    cocos2d::Vec2 mOldPoint;
    cocos2d::Vec2 mScrollPoint;
    cocos2d::Vec2 mOldScrollPoint;
    bool mMove = false;
    bool mMoveChecked = false; // has had its frame
    bool mScrollChecked = false;
};
