#pragma once

#include "external/spriteanimation/Player.h"
#include "graph/Node.h"
#include "render/Renderer.h"

namespace ss {

// The node that shows a player. Its parts stand where the node is drawn, whatever camera or target that is for, and so
// follow every move at once.
class SSPlayerControl : public cocos2d::Node {
public:
    SSPlayerControl();
    Player* getPlayer() { return &mPlayer; }
    const Player* getPlayer() const { return &mPlayer; }
    void setRootPosition(cocos2d::Vec2 position) { mRootPosition = position; } // of the parts, in this node's space

    cocos2d::Rect getDrawnArea() const; // where the parts are now, in this node's space

    void update(float dt) override { mPlayer.update(dt); }
    void draw(cocos2d::Renderer* renderer, const cocos2d::Mat4& transform, uint32_t flags) override;

private:
    Player mPlayer;
    cocos2d::Vec2 mRootPosition;
    cocos2d::CustomCommand mCommand; // for what can't be queued as sprites are
};

} // namespace ss
