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
// locks. While the scenes scroll, copies of them fly over both. The canvas calls these in this order.
class PortalCarryOver {
public:
    explicit PortalCarryOver(GameScene* canvas);
    ~PortalCarryOver();

    cocos2d::Node* createSky(); // the parent of the copies, to be put on the canvas

    bool begin();                       // false when nobody is left who could go
    void takeOff();                     // for a scroll: copies take their places
    int getLayerId(bool leaving) const; // where they are: what lies in front of it covers them
    void leaveScene();                  // before it ends; the next one doesn't place those who come
    // Hidden, and standing still, also for some seconds after the end of the change.
    void placePlayers(float secondsAfterChange);
    void alignCamera(bool scrollsSideways) const; // for a scroll
    void fly(float seconds);
    void update(float dt);   // while they fly
    void end();              // of the change: they show up
    void showLate(float dt); // some only some time later

private:
    class Sky;
    class Resettlement;
    struct View { // of something, on the screen
        cocos2d::Vec2 position, scale;
        float rotation;
    };
    struct Flight {
        cocos2d::RefPtr<cocos2d::Node> copy;
        cocos2d::RefPtr<PortalTouchedData> player; // with whom it goes
        cocos2d::Vec2 offset;                      // from him, in scene coordinates
        View start, target;
    };
    struct Arrival {
        std::vector<ObjectRef> objects;
        float delay; // seconds from the end of the change
        bool inNewScene;
    };

    cocos2d::Vec2 getWayToTarget() const; // on the screen; the first one's
    static View getView(const Camera* camera, const SceneLayer* layer, cocos2d::Vec2 place);
    void addCopies(PortalTouchedData* player, bool toNewScene);
    void moveWithin(const PortalTouchedData* player) const;
    static void show(const Arrival& arrival);

    GameScene* mCanvas;                          // which holds this
    std::unique_ptr<Resettlement> mResettlement; // while scenes are exchanged
    std::vector<Flight> mFlights;
    std::vector<Arrival> mArrivals;
    cocos2d::Vec2 mFirstPlace; // of the first player in the old scene, engine coordinates
    float mDuration = 0;       // of the flight, in seconds
    float mElapsed = 0;
};

} // namespace norv
