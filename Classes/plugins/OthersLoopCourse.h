#pragma once

#include "data/OthersData.h"
#include "graph/Node.h"
#include "Lib/geometry/Box.h"
#include "Lib/values/Property.h"

#include <vector>

namespace norv {

class Object;
class ObjectLoopMove;
class Slope;

namespace data {
class SceneData;
}

// A looping: from its entry straight to the foot of a circle, once round, and straight on to its exit. Objects can run
// it the other way, too. For all other objects its track is a wall.
//
// Engine coordinates.
class OthersLoopCourse : public cocos2d::Node {
public:
    static OthersLoopCourse* create(data::OthersLoopData* record, const data::SceneData* scene);
    ~OthersLoopCourse() override;

    // Whether an object whose wall areas lie in this box runs into the looping at its entry or exit.
    bool checkHitEnter(const Object* object, cocos2d::Vec2 min, cocos2d::Vec2 max) const;
    bool checkHitExit(const Object* object, cocos2d::Vec2 min, cocos2d::Vec2 max) const;
    // Whether the box meets the track. If so, the position becomes that at which the box rests against the track.
    bool checkHit(const Object* object, cocos2d::Vec2& position, cocos2d::Vec2 min, cocos2d::Vec2 max,
                  bool& isAbove) const;

    // Takes a runner on for so many frames of 1/60 s and returns its new place. The angle is how far the track has
    // turned the runner there; `finished`: it has reached the end.
    cocos2d::Vec2 moveCourse(ObjectLoopMove* runner, float frames, float speed, float& angle, bool& finished) const;

    cocos2d::Rect getRect() const { return mRect; }
    float getLength() const { return mEnterRamp + mRound + mExitRamp; }
    bool getMoveToRightEnter() const { return mEnter.x < mCenter.x; } // an object that enters there runs to the right
    bool getMoveToRightExit() const { return mExit.x < mCenter.x; }
    const auto& getPieces() const { return mPieces; } // the pieces of its track
    const data::OthersLoopData* getLoopData() const { return mLoopData; }

private:
    bool isEntered(const Object* object, cocos2d::Vec2 point, const Box& areas) const;
    cocos2d::Vec2 getUpward(float share) const; // towards the inside, after that share of the round
    void createPieces(const data::SceneData* scene);

    cocos2d::RefPtr<data::OthersLoopData> mLoopData;
    cocos2d::Vec2 mEnter, mExit, mCenter, mFoot;
    float mRadius = 0;
    float mEnterRamp = 0, mRound = 0, mExitRamp = 0; // lengths
    cocos2d::Rect mRect;
    std::vector<cocos2d::RefPtr<Slope>> mPieces;
};

} // namespace norv
