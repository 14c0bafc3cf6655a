#include "Lib/display/Movie.h"

#include "base/Director.h"
#include "data/MovieData.h"
#include "data/ObjectCommands_show.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/PrimitiveManager.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/AudioManager.h"
#include "render/DrawNode.h"
#include "render/Sprite.h"
#include "render/Texture2D.h"
#include "video/VideoStream.h"

#include <utility>
#include <vector>

using namespace cocos2d;

namespace norv {

Movie::Movie() = default;
Movie::~Movie() = default;

Movie* Movie::create(Object* object, data::ObjectCommandMovieShowData* command) {
    auto* movie = new Movie;
    return autoreleaseIf(movie->init(object, command), movie);
}

bool Movie::init(Object* object, data::ObjectCommandMovieShowData* command) {
    mMovieShowData = command;
    data::MovieData* record = data::project()->getMovieData(command->getMovieId());
    if (!record || !record->getFilename()) return false;
    Size size(static_cast<float>(record->getWidth()), static_cast<float>(record->getHeight()));
    if (!ShownPicture::init(object, command, size)) return false;
    lieUnderImages();
    if (size == Size()) size = Director::getInstance()->getWinSize();
    const int width = static_cast<int>(size.width), height = static_cast<int>(size.height);
    mStream = VideoStream::open(record->getFilename(), width, height, command->getLoop());
    if (!mStream) return false;

    mTexture = RefPtr<Texture2D>::adopt(new Texture2D);
    const std::vector<uint8_t> black(static_cast<size_t>(width) * height * 4);
    if (!mTexture->initWithData(black.data(), black.size(), Texture2D::PixelFormat::RGBA8888, width, height, size)) {
        return false;
    }
    place(Sprite::createWithTexture(mTexture));
    mVolume = static_cast<float>(record->getVolume() * command->getVolume()) / 100;
    mStream->play();
    return true;
}

void Movie::show() {
    if (mMovieShowData->getFillBlack()) {
        const Vec2 size = getObjectLayer()->getScene()->getSceneSize();
        mBlackPlate = PrimitiveManager::getInstance()->createPlate(0, 0, size.x, size.y, Color4F::BLACK);
        showAtPlace(mBlackPlate); // behind the movie, which comes next
    }
    ShownPicture::show();
}

void Movie::remove(bool isDrawnOnceMore) {
    if (mBlackPlate) GuiManager::getInstance()->takeOff(mBlackPlate, isDrawnOnceMore);
    ShownPicture::remove(isDrawnOnceMore);
}

void Movie::update(float dt) {
    ShownPicture::update(dt);
    mStream->advance(dt);
    if (const uint8_t* picture = mStream->takePicture()) mTexture->updateWithData(picture);
    const int volume = static_cast<int>(mVolume * AudioManager::getInstance()->getBgmVolume());
    if (std::exchange(mHeardVolume, volume) != volume) mStream->setVolume(volume);
}

void Movie::setPaused(bool paused) {
    if (std::exchange(mIsPaused, paused) != paused) mStream->setPaused(paused);
}

bool Movie::isOver() { return mStream->hasEnded() || hasActionChanged(); }

} // namespace norv
