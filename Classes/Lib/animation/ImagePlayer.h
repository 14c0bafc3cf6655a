#pragma once

#include "Lib/animation/BasePlayer.h"
#include "render/Sprite.h"

namespace norv {

// Shows the cells of a sprite sheet. Also stands in for a picture that is missing or of an unknown kind.
class ImagePlayer : public cocos2d::Sprite, public BasePlayer {
public:
    static ImagePlayer* create(Player* player);
    explicit ImagePlayer(Player* player);

    cocos2d::Node* getPictureNode() override { return this; }
    bool loadPicture(int pictureId, const char* animationName) override;
    void showPicture(data::FrameData* frame, int tick) override;

protected:
    cocos2d::Size measurePicture() const override;
};

} // namespace norv
