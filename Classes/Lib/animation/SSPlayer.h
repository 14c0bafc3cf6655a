#pragma once

#include "external/spriteanimation/SSPlayerControl.h"
#include "Lib/animation/BasePlayer.h"

namespace norv {

namespace data {
class AnimationOnlyData;
}

// Shows an animation of a sprite-animation file. The motion chooses the frame. Only parts with a time of their own,
// such as particles, get the seconds that pass.
class SSPlayer : public ss::SSPlayerControl, public BasePlayer {
public:
    static SSPlayer* create(Player* player);
    explicit SSPlayer(Player* player) : BasePlayer(player) {}

    cocos2d::Node* getPictureNode() override { return this; }
    int getPictureLength() const override;
    int getPictureTick(int picture) const override;
    bool loadPicture(int pictureId, const char* animationName) override;
    void showPicture(data::FrameData* frame, int tick) override;
    void advance(float dt) override;
    void restart() override;
    void copyTime(const BasePlayer& other) override;

protected:
    cocos2d::Size measurePicture() const override { return mSize; }

private:
    const std::string* findAnimation(const std::string& name) const; // the animation's key; null: there is none

    cocos2d::Size mSize;
    float mSeconds = 0; // since the last picture
};

} // namespace norv
