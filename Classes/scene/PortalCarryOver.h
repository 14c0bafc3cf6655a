#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"
#include "Lib/object/ObjectRef.h"

#include <memory>
#include <vector>

class GameScene;

namespace cocos2d {
class Node;
}

namespace norv {

class Camera;
class Player;
class PortalTouchedData;
class SceneLayer;

// Takes players through a portal, with all that belongs to them: children, connected objects, effects, particles and
// locks. While the scenes scroll, copies of them fly over both scenes. The canvas calls these functions in this order.
class PortalCarryOver {
public:
    explicit PortalCarryOver(GameScene* canvas);
    ~PortalCarryOver();

    cocos2d::Node* createSky(); // the parent of the copies, to be put on the canvas

    bool begin();                       // false when no object is left that could go
    void takeOff();                     // for a scroll: copies take the objects' places
    int getLayerId(bool leaving) const; // the objects' layer: everything in front of it covers them
    void leaveScene();                  // before the scene ends; the next one doesn't place the travellers
    // The players are hidden and stand still, also for some seconds after the end of the change.
    void placePlayers(float secondsAfterChange);
    void alignCamera(bool scrollsSideways) const; // for a scroll
    void fly();
    void update(float dt);   // while the copies fly
    void end();              // ends the change: the players show up
    void showLate(float dt); // shows players whose delay is over

private:
    class Sky;
    class Resettlement;
    struct View { // the place of an object on the screen
        cocos2d::Vec2 position, scale;
        float rotation;
    };
    struct Flight {
        cocos2d::RefPtr<cocos2d::Node> copy;
        cocos2d::RefPtr<PortalTouchedData> player; // the player that this object follows
        cocos2d::Vec2 offset;                      // from the player, in scene coordinates
        View start, target;
    };
    struct Arrival {
        std::vector<ObjectRef> objects;
        float delay; // seconds from the end of the change
        bool inNewScene;
    };

    cocos2d::Vec2 getWayToTarget() const; // the first player's, on the screen
    static View getView(const Camera* camera, const SceneLayer* layer, cocos2d::Vec2 place);
    void addCopies(PortalTouchedData* player, bool toNewScene);
    void moveWithin(const PortalTouchedData* player) const;
    static void show(const Arrival& arrival);

    GameScene* mCanvas;                          // the canvas that holds this
    std::unique_ptr<Resettlement> mResettlement; // while scenes are exchanged
    std::vector<Flight> mFlights;
    std::vector<Arrival> mArrivals;
    cocos2d::Vec2 mFirstPlace; // of the first player in the old scene, engine coordinates
};

} // namespace norv
