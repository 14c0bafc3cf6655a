#pragma once

#include "Lib/display/ActionCommandTextUi.h"

#include <limits>

namespace norv {

namespace data {
class ObjectCommandMessageShowData;
}

// A message window: a text of the project, or the value of a variable as it changes. It closes after a time, at a key,
// or when its object does something else.
class ActionCommandMessageTextUi : public ActionCommandTextUi {
public:
    // Null when the text or its font doesn't exist.
    static ActionCommandMessageTextUi* create(Object* object, Object* lockObject,
                                              data::ObjectCommandMessageShowData* command);
    ~ActionCommandMessageTextUi() override;
    void update(float dt) override;
    data::ObjectCommandMessageShowData* getData() const { return mData; }

private:
    ActionCommandMessageTextUi(Object* object, Object* lockObject, data::ObjectCommandMessageShowData* command);
    bool init() override;
    SceneLayer* getFrontLayer() const override;
    const data::PlayVariableData* getPlayVariableData() const;
    void updateContent();
    void updateEnd(float dt);

    const cocos2d::RefPtr<data::ObjectCommandMessageShowData> mData;
    float mRest300;                                                // time left of a limited duration
    bool mIsNew = true;                                            // the key press that opened it can't close it
    double mShownValue = std::numeric_limits<double>::quiet_NaN(); // the variable's; not-a-number: nothing is shown
};

} // namespace norv
