#pragma once

#include "base/Vec2.h"
#include "data/ObjectCommands_move.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;

// The progress of an ObjectTemplateMove, as saved games hold it.
struct TemplateMoveProgress {
    bool mIsSecondLeg = false; // the leg to the right, down, or at rest
    bool mIsEndless = false;   // only walls and edges end the leg
    float mLegTime = 0;
    float mLegLength = 0;
    int mUpdatesSinceTurn = 0;
    int mWalls = 0;           // sides on which tiles stopped the object: in the last frame, or at the last bounce
    cocos2d::Vec2 mDirection; // of a bouncing move
};

// Makes an object go to and fro, bounce off walls, stray, or chase or flee other objects, as its last command says. It
// only sets the direction of the movement; the speed is the object's own.
//
// Once a frame's way is known, stopsAt() looks for walls and edges on it. At the end of the frame update() turns the
// object.
class ObjectTemplateMove : public cocos2d::Ref, private TemplateMoveProgress {
public:
    using Command = data::ObjectCommandTemplateMoveData;
    enum EnumState { idle, starting, running, ending };

    static ObjectTemplateMove* create(Object* object);
    void start(Command* command);
    void end(bool atOnce); // false: with the next update
    void finishStop();     // "Stop" has been told, but hasn't stopped the object yet
    const TemplateMoveProgress& getProgress() const { return *this; }
    void restore(Command* command, EnumState state, const TemplateMoveProgress& progress); // after a load
    void update(float dt); // seconds, scaled by the object's time
    // Ends the leg at walls and edges. True if the object must stay where it is in this frame. Engine axes.
    bool stopsAt(cocos2d::Vec2 way, cocos2d::Vec2 gravity, bool isForced);

    bool isMoving() const { return mObjCommand; }
    bool isBoundMove() const { return getMoveType() == Command::Bound; }
    bool isIgnoredObjectWall() const { return mObjCommand && mObjCommand->getIgnoreOtherObjectWallArea(); }
    bool isIgnoredTileWall() const { return mObjCommand && mObjCommand->getIgnoreWall(); }
    static constexpr int noMove = 7;
    int getMoveType() const { return mObjCommand ? mObjCommand->getMoveType() : noMove; }

    NORV_RETAINED(Command, ObjCommand) // null: no template move
    NORV_PROPERTY(EnumState, State, idle)

private:
    void begin();
    void goAbout();
    void finish();

    // --- legs: the time in one direction, in 1/300 s ---
    void startLeg(int length300, bool isEndless);
    void endLeg() { mLegTime = mLegLength; }
    bool isLegOver() const;

    void turnBack();
    void turnUpOrDown();
    void stray();
    void bounce();
    float getHeading() const;
    void chase();
    Object* findNearest(int group, bool lockedFirst) const;

    bool head(float degrees); // scene angles; false: the object has only just turned and keeps its direction
    void letGo(bool standsStill);
    bool isVehicle() const;

    // --- walls and edges on the way (ObjectTemplateMove_way.cpp) ---
    bool runsIntoWall(cocos2d::Vec2 way) const;
    bool climbsOntoTile(cocos2d::Vec2 way) const;
    bool isAtEdge(cocos2d::Vec2 way, cocos2d::Vec2 gravity, bool isForced) const;

    Object* mObject = nullptr; // its owner
    bool mSeesEdge = false;    // in this frame
};

} // namespace norv
