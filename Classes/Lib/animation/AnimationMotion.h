#pragma once

#include "base/LineMemory.h"
#include "Lib/animation/AnimationDirection.h"
#include "Lib/animation/BasePlayer.h"

namespace norv {

class Player;

namespace data {
class MotionData;
}

// One motion of an animation player: its playing time, the frame on show and how it leads over to the next frame, the
// frames' sounds, repeating and ending. Times are ticks of 1/300 s.
class AnimationMotion : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    AnimationMotion(data::MotionData* record, Player* player);
    ~AnimationMotion() override;

    data::MotionData* getMotionData() const { return mRecord; }
    AnimationDirection* getCurrentDirection() const { return mDirection; } // null when the motion has none

    bool isAllAnimationFinished() const; // the last pass was shown to its end; never true for an endless motion
    bool getReachedLastFrame() const;    // the moment on show is the last of a pass, also for an endless motion
    int getFixedFrame() const { return mFixedFrame; }
    // 0 and more: that frame is held. -1: time goes on from the held frame. -2: holds the frame on show; the getter
    // then returns its number. Without frames, the pictures of the file count.
    void setFixedFrame(int frame);
    bool getIgnored() const { return mIgnored; } // time stands still
    void setIgnored(bool ignored) { mIgnored = ignored; }
    int getCurrentFrameNo() const;                // 0 without frames
    void copyFrame(const AnimationMotion* other); // the next update shows it

    // --- for the player ---
    void start();
    void setDirection(data::DirectionData* direction); // or that direction's picture; time goes on
    void update(float dt);                             // 0 only shows the present moment
    void showAgain() { mShown = {0, 0}; }              // the next update reads all values anew

    // --- only for plug-ins: no part of the program calls these ---
    void updateTransform(); // places the picture by the base player's present values

private:
    AnimationDirection* findDirection(data::DirectionData* record);
    int getPassCount() const;
    int getPassesPlayed() const; // passes that fit into the elapsed time
    int getTickOnShow() const;
    int getIndexOnShow() const;          // of a frame or a picture
    TickRange getTicks(int index) const; // of a frame or a picture
    int getFirstPosition(TickRange ticks) const;
    bool beginNextPass();
    void show(int tick) {
        if (!mShown.holds(tick)) change(tick);
    }
    void change(int tick);
    void readFrame(int tick, BasePlayer::Transform* transform, BasePlayer::Look* look);
    void showMiddleFrame(int previousPosition);
    void playSounds(int previousPosition, bool wrapped) const;

    // Members that every frame uses stand first.
    double mElapsed = 0; // of this pass, at the end of the moment on show
    int mPosition = -1;  // of the moment on show; -1 before the first step
    int mLength = 1;     // of a pass
    int mFixedFrame = -1;
    TickRange mShown{0, 0}; // the ticks for which the player's picture holds
    bool mIgnored = false;
    const bool mIsReverse;
    bool mHasSounds = false;
    bool mHasMovingFile = false; // the file's pictures go by time
    int mPassesDone = 0;         // not counted in an endless motion
    cocos2d::RefPtr<AnimationDirection> mDirection;
    cocos2d::RefPtr<data::MotionData> mRecord;
    Player* mPlayer; // owns this motion
    // Directions that were played before are kept: turning round takes no memory.
    cocos2d::LineVector<cocos2d::RefPtr<AnimationDirection>> mDirections;
};

} // namespace norv
