#pragma once

#include "base/Containers.h"

namespace norv {
class Object;
class ObjectWalk;
class ShownPicture;
namespace data {
class ObjectCommandPictureData;
}
} // namespace norv

// The pictures of one kind (images or movies) that commands show. While one picture stops the game, all others hold.
//
// A picture is seen in its last frame, too, as its object can show the next one only in the next frame. For the game it
// is over at once.
class PictureManager : public cocos2d::Ref {
public:
    bool checkGameStop() const { return findStopper() != nullptr; }

protected:
    PictureManager() : mPictures(cocos2d::__Array::create()) {}
    void update(float dt, bool otherKindStopsGame); // after objects and view have moved
    void add(norv::ShownPicture* picture);          // null: a picture that can't be shown
    void removeOf(const norv::Object* object);
    // The targets are the commanding object, or all objects that it has locked.
    static void addTargets(norv::Object* object, const norv::data::ObjectCommandPictureData* command,
                           norv::ObjectWalk& targets);

    cocos2d::RefPtr<cocos2d::__Array> mPictures; // ShownPicture

private:
    const norv::ShownPicture* findStopper() const;
    template<class Condition>
    void removeIf(Condition condition, bool isDrawnOnceMore);
};
