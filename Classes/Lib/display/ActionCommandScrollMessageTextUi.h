#pragma once

#include "Lib/display/ActionCommandTextUi.h"
#include "Lib/text/TextGui.h"

namespace norv {

namespace data {
class ObjectCommandScrollMessageShowData;
}

// A text of the project that moves through a window, up or down, and closes it when it has passed.
class ActionCommandScrollMessageTextUi : public ActionCommandTextUi {
public:
    // Null when the text or its font doesn't exist.
    static ActionCommandScrollMessageTextUi* create(Object* object, Object* lockObject,
                                                    data::ObjectCommandScrollMessageShowData* command);
    ~ActionCommandScrollMessageTextUi() override;
    void update(float dt) override;
    bool getObjectStop() const override { return isMoving() && ActionCommandTextUi::getObjectStop(); }
    bool getGameStop() const override { return isMoving() && ActionCommandTextUi::getGameStop(); }
    data::ObjectCommandScrollMessageShowData* getData() const { return mData; }

private:
    ActionCommandScrollMessageTextUi(Object* object, Object* lockObject,
                                     data::ObjectCommandScrollMessageShowData* command);
    bool init() override;
    bool isMoving() const; // one that never passes would hold the game for good
    float getStep();

    const cocos2d::RefPtr<data::ObjectCommandScrollMessageShowData> mData;
    TextBox mBox;
    float mShift = 0;          // of the text, upwards
    float mEnd = 0;            // the last one
    bool mWasReleased = false; // the key that makes it faster, since the window opened
};

} // namespace norv
