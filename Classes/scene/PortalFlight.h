#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"

#include <vector>

class GameScene;

namespace cocos2d {
class Node;
}

namespace norv {

class Camera;
class Object;
class PortalTouchedData;
class SceneLayer;

// Copies of the players that go through a portal, and of all that goes with them. They look like the objects, and fly
// over both scenes while these scroll.
class PortalFlight {
public:
    explicit PortalFlight(GameScene* canvas);
    ~PortalFlight();

    cocos2d::Node* createSky(); // the parent of the copies, to be put on the canvas

    void add(PortalTouchedData* player, const std::vector<Object*>& family); // the player with all that goes with it
    void remove(const PortalTouchedData* player);
    void aim(); // at the places where the players have come out
    void update(float dt);
    void end();

private:
    class Sky;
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

    cocos2d::Vec2 getWayToTarget() const; // the first player's, on the screen
    static View getView(const Camera* camera, const SceneLayer* layer, cocos2d::Vec2 place);

    GameScene* mCanvas;
    std::vector<Flight> mFlights;
};

} // namespace norv
