#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"
#include "Lib/object/ObjectRef.h"
#include "scene/PortalFlight.h"

#include <memory>
#include <vector>

class GameScene;

namespace norv {

class PortalTouchedData;

// Takes players through a portal, with all that belongs to them: children, connected objects, effects, particles and
// locks. While the scenes scroll, copies of them fly over both scenes. The canvas calls these functions in this order.
class PortalCarryOver {
public:
    explicit PortalCarryOver(GameScene* canvas);
    ~PortalCarryOver();

    cocos2d::Node* createSky() { return mFlight.createSky(); } // the parent of the copies, to be put on the canvas

    bool begin();                        // false when no object is left that could go
    void takeOff();                      // for a scroll: copies take the objects' places
    static int getLayerId(bool leaving); // the objects' layer: everything in front of it covers them
    void leaveScene();                   // before the scene ends; the next one doesn't place the travellers
    // The players are hidden and stand still until their own delays are over. These begin so many seconds after the end
    // of the change, or before it.
    void placePlayers(float secondsAfterChange);
    void alignCamera(bool scrollsSideways) const; // for a scroll
    void fly() { mFlight.aim(); }
    void update(float dt) { mFlight.update(dt); } // while the copies fly
    void end();                                   // ends the change: the players show up
    void showLate(float dt);                      // shows players whose delay is over

private:
    class Resettlement;
    struct Arrival {
        std::vector<ObjectRef> objects;
        float delay; // seconds from the end of the change
        bool inNewScene;
    };

    void moveWithin(const PortalTouchedData* player) const;
    static void show(const Arrival& arrival);

    GameScene* mCanvas;                          // the canvas that holds this
    std::unique_ptr<Resettlement> mResettlement; // while scenes are exchanged
    PortalFlight mFlight;
    std::vector<Arrival> mArrivals;
    cocos2d::Vec2 mFirstPlace; // of the first player in the old scene, engine coordinates
};

} // namespace norv
