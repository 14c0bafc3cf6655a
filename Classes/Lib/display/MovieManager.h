#pragma once

#include "Lib/display/PictureManager.h"

namespace norv {
namespace data {
class ObjectCommandMovieShowData;
}
} // namespace norv

// The movies that commands show.
class MovieManager : public PictureManager {
public:
    static MovieManager* getInstance();
    static void purge();
    void update(float dt);
    void addMovie(norv::Object* object, norv::data::ObjectCommandMovieShowData* command);
    void removeMovie(norv::Object* object); // all movies of this object
    cocos2d::__Array* getMovieList() const { return mPictures; }
};
