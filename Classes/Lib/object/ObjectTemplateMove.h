#pragma once

#include "base/Vec2.h"
#include "data/ObjectCommands_move.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;

// How far such a move has come, as saves hold it.
struct TemplateMoveProgress {
    bool mIsSecondLeg = false; // to the right, down, or standing still
    bool mIsEndless = false;   // walls and edges alone end the leg
    float mLegTime = 0;
    float mLegLength = 0;
    int mUpdatesSinceTurn = 0;
    int mWalls = 0;           // sides where tiles stopped it: of the last frame, or at the last bounce
    cocos2d::Vec2 mDirection; // of a move that bounces
};

// Makes an object go to and fro, bounce off walls, stray, or chase and flee others, as its last command says. It only
// gives the movement a direction; the object goes there at its own speed.
//
// After a frame's way is known, stopsAt() looks where it leads; at the end of the frame update() turns the object.
class ObjectTemplateMove : public cocos2d::Ref, private TemplateMoveProgress {
public:
    using Command = data::ObjectCommandTemplateMoveData;
    enum EnumState { idle, starting, running, ending };

    static ObjectTemplateMove* create(Object* object);
    void start(Command* command);
    void end(bool atOnce); // else with the next update
    const TemplateMoveProgress& getProgress() const { return *this; }
    void restore(Command* command, EnumState state, const TemplateMoveProgress& progress); // after a load
    void update(float dt); // seconds, scaled by the object's time
    // Ends the leg at walls and edges. True for an object that rather stays where it is in this frame. Engine axes.
    bool stopsAt(cocos2d::Vec2 way, cocos2d::Vec2 gravity);

    bool isMoving() const { return mObjCommand; }
    bool isBoundMove() const { return getMoveType() == Command::Bound; }
    bool isIgnoredObjectWall() const { return mObjCommand && mObjCommand->getIgnoreOtherObjectWallArea(); }
    bool isIgnoredTileWall() const { return mObjCommand && mObjCommand->getIgnoreWall(); }
    static constexpr int noMove = 7;
    int getMoveType() const { return mObjCommand ? mObjCommand->getMoveType() : noMove; }

    NORV_RETAINED(Command, ObjCommand) // null: it does nothing
    NORV_PROPERTY(EnumState, State, idle)

private:
    void begin();
    void goAbout();
    void finish();

    // --- legs: how long it goes one way, in 1/300 s ---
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

    bool head(float degrees); // scene angles; false: it has only just turned and keeps its direction
    void letGo(bool standsStill);
    bool isVehicle() const;

    // --- where its way leads (ObjectTemplateMove_way.cpp) ---
    bool runsIntoWall(cocos2d::Vec2 way) const;
    bool climbsOntoTile(cocos2d::Vec2 way) const;
    bool isAtEdge(cocos2d::Vec2 way, cocos2d::Vec2 gravity) const;

    Object* mObject = nullptr; // its owner
    bool mSeesEdge = false;    // in this frame
};

} // namespace norv
