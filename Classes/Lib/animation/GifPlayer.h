#pragma once

#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/GifAnimation.h"
#include "render/Sprite.h"

namespace norv {

// Shows the picture of a GIF file that fits the playing time of the motion.
class GifPlayer : public cocos2d::Sprite, public BasePlayer {
public:
    static GifPlayer* create(Player* player);
    explicit GifPlayer(Player* player);

    cocos2d::Node* getPictureNode() override { return this; }
    int getPictureLength() const override { return mAnimation ? mAnimation->getLength() : 0; }
    int getPictureTick(int picture) const override { return mAnimation ? mAnimation->getFirstTick(picture) : 0; }
    bool loadPicture(int pictureId, const char* animationName) override;
    void showPicture(data::FrameData* frame, int tick) override;

protected:
    cocos2d::Size measurePicture() const override;

private:
    cocos2d::RefPtr<GifAnimation> mAnimation;
};

} // namespace norv
