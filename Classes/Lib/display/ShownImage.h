#pragma once

#include "Lib/display/ShownPicture.h"

namespace norv {

class EventTimer;
namespace data {
class ObjectCommandImageShowData;
}

// An image that a command shows, for a time or until the player confirms.
class Image : public ShownPicture {
public:
    static Image* create(Object* object, data::ObjectCommandImageShowData* command); // null: it can't be shown
    ~Image() override;
    void update(float dt) override;
    bool isOver() override;

private:
    Image();
    bool belongsToObjectOfMenu() const override { return true; }
    bool init(Object* object, data::ObjectCommandImageShowData* command);

    cocos2d::RefPtr<data::ObjectCommandImageShowData> mImageShowData;
    cocos2d::RefPtr<EventTimer> mEventTimer; // null: the image has no end by itself
    bool mIsNew = true;                      // the key press that showed the image can't close it
};

} // namespace norv
