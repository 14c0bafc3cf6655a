#pragma once

#include "Lib/display/PictureManager.h"

namespace norv {
namespace data {
class ObjectCommandImageShowData;
}
} // namespace norv

// The images that commands show.
class ImageManager : public PictureManager {
public:
    static ImageManager* getInstance();
    static void purge();
    void update(float dt);
    void addImage(norv::Object* object, norv::data::ObjectCommandImageShowData* command);
    void removeImage(norv::Object* object); // all images of this object
    cocos2d::__Array* getImageList() const { return mPictures; }
};
