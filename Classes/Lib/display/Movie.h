#pragma once

#include "Lib/display/ShownPicture.h"

#include <memory>

class PrimitiveNode;

namespace cocos2d {
class Texture2D;
class VideoStream;
} // namespace cocos2d

namespace norv {

namespace data {
class MovieData;
class ObjectCommandMovieShowData;
} // namespace data

// A movie that a command shows, with its sound. A black plate may cover the whole scene behind it. The sound follows
// the master volume of the music.
class Movie : public ShownPicture {
public:
    static Movie* create(Object* object, data::ObjectCommandMovieShowData* command); // null: it can't be shown
    ~Movie() override;
    void update(float dt) override;
    void setPaused(bool paused) override;
    bool isOver() override;
    void show() override;
    void remove(bool isDrawnOnceMore) override;

private:
    Movie();
    bool init(Object* object, data::ObjectCommandMovieShowData* command);

    cocos2d::RefPtr<data::ObjectCommandMovieShowData> mMovieShowData;
    std::unique_ptr<cocos2d::VideoStream> mStream;
    cocos2d::RefPtr<cocos2d::Texture2D> mTexture;
    cocos2d::RefPtr<PrimitiveNode> mBlackPlate;
    float mVolume = 0;
    int mHeardVolume = -1; // the volume that the stream was given
    bool mIsPaused = false;
};

} // namespace norv
