#include "Lib/animation/SSPlayer.h"

#include "data/AnimationOnlyData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "external/spriteanimation/ResourceManager.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

using data::AnimationOnlyData;

constexpr int ticksPerSecond = 300;

SSPlayer* SSPlayer::create(Player* player) {
    auto* picture = new SSPlayer(player);
    return autoreleaseIf(picture->init(), picture);
}

// --- loading ---

bool SSPlayer::loadPicture(int pictureId, const char* animationName) {
    AnimationOnlyData* file = data::project()->getAnimationOnlyData(pictureId);
    const std::string path = file->getBinFilename();
    ss::ResourceManager* files = ss::ResourceManager::getInstance();
    files->addData(path);
    const bool loaded = getPlayer()->setData(files->getDataKey(path));
    const std::string* key = loaded ? findAnimation(animationName) : nullptr;
    if (key) getPlayer()->play(*key);
    getPlayer()->setPaused(true);

    const AnimationOnlyData::AnimationInfoData* info = file->getAnimationInfoData(animationName);
    if (!info && key) info = file->getAnimationInfoData(*key);
    if (!info && key) info = file->getAnimationInfoData(getPlayer()->getAnimation()->name);
    mSize = info ? Size(info->getImageWidth(), info->getImageHeight()) : Size(512, 512);
    const Vec2 origin = info ? Vec2(info->getOriginX(), info->getOriginY()) : Vec2();
    setRootPosition({mSize.width / 2 + origin.x, mSize.height / 2 - origin.y});
    return key != nullptr;
}

// Documents name an animation with its pack or without it. The first animation may have no name at all.
const std::string* SSPlayer::findAnimation(const std::string& name) const {
    const auto& animations = getPlayer()->getData()->animations;
    const auto whole = animations.find(name);
    if (whole != animations.end()) return &whole->first;
    for (const auto& [key, animation] : animations) {
        if (name.empty() || animation.name == name) return &key;
    }
    return nullptr;
}

// --- time ---

int SSPlayer::getPictureLength() const {
    const ss::AnimationEntry* animation = getPlayer()->getAnimation();
    if (!animation || animation->frameCount == 0 || animation->framesPerSecond < 1) return 0;
    return (animation->endFrame - animation->startFrame + 1) * ticksPerSecond / animation->framesPerSecond;
}

int SSPlayer::getPictureTick(int picture) const {
    if (getPictureLength() == 0) return 0;
    const ss::AnimationEntry& animation = *getPlayer()->getAnimation();
    const int shown = std::clamp(picture, 0, animation.endFrame - animation.startFrame);
    return (shown * ticksPerSecond + animation.framesPerSecond - 1) / animation.framesPerSecond;
}

void SSPlayer::advance(float dt) {
    mSeconds += dt;
    drawAgain();
}

void SSPlayer::restart() {
    getPlayer()->restart();
    mSeconds = 0;
}

void SSPlayer::copyTime(const BasePlayer& other) {
    const auto* model = dynamic_cast<const SSPlayer*>(&other);
    if (!model) return;
    getPlayer()->copyTime(*model->getPlayer());
    mSeconds = model->mSeconds;
}

void SSPlayer::showPicture(data::FrameData* frame, int tick) {
    const ss::AnimationEntry* animation = getPlayer()->getAnimation();
    if (!animation) return;
    const int64_t passed = int64_t(tick) * std::max(animation->framesPerSecond, 0) / ticksPerSecond;
    getPlayer()->setFrame(static_cast<int>(std::min<int64_t>(animation->startFrame + passed, animation->endFrame)));
    getPlayer()->update(mSeconds);
    mSeconds = 0;
}

} // namespace norv
