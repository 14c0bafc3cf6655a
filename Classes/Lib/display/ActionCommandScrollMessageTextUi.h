#pragma once

#include "Lib/display/ActionCommandTextUi.h"
#include "Lib/text/TextGui.h"

namespace norv {

namespace data {
class ObjectCommandScrollMessageShowData;
}

// A text of the project that moves through a window, up or down. The window closes when the text has passed.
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
    bool isMoving() const; // a text that never passes would hold the game for good
    float getStep();

    const cocos2d::RefPtr<data::ObjectCommandScrollMessageShowData> mData;
    TextBox mBox;
    float mShift = 0;          // how far the text has moved up
    float mEnd = 0;            // the shift at which the text has passed
    bool mWasReleased = false; // whether the key for more speed was up since the window opened
};

} // namespace norv
