#pragma once

#include "external/spriteanimation/Player.h"
#include "graph/Node.h"
#include "render/Renderer.h"

namespace ss {

// The node that shows a player. Its parts are placed while the node is drawn, for any camera or target, so they follow
// every move at once.
class SSPlayerControl : public cocos2d::Node {
public:
    SSPlayerControl();
    Player* getPlayer() { return &mPlayer; }
    const Player* getPlayer() const { return &mPlayer; }
    // Place of the root part in this node's space.
    void setRootPosition(cocos2d::Vec2 position) { mRootPosition = position; }

    cocos2d::Rect getDrawnArea() const; // the area of the parts in the present frame, in this node's space

    void update(float dt) override { mPlayer.update(dt); }
    void draw(cocos2d::Renderer* renderer, const cocos2d::Mat4& transform, uint32_t flags) override;

private:
    Player mPlayer;
    cocos2d::Vec2 mRootPosition;
    cocos2d::CustomCommand mCommand; // draws players that the renderer's queue can't take
};

} // namespace ss
