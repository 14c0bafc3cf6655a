#pragma once

#include "Lib/display/Gui.h"

#include <string>

namespace cocos2d {
class ClippingRectangleNode;
}

namespace norv {

class MessageWindowNode;
class SceneLayer;
class TextGui;
struct TextBox;

namespace data {
class ObjectCommandTextData;
class TextData;
} // namespace data

// What a message window and a scrolling message have in common: a text in a frame that stands at an object or on the
// screen, in front of what the command says, and may hold the objects or the game.
class ActionCommandTextUi : public Gui {
public:
    ~ActionCommandTextUi() override;
    bool checkRemove(const Object* leaving) const override {
        return Gui::checkRemove(leaving) || mLockObject == leaving;
    }
    bool getObjectStop() const override;
    bool getGameStop() const override;
    Object* getLockObject() const { return mLockObject.get(); } // that it stands at; null when it stands at none

protected:
    ActionCommandTextUi(Object* object, Object* lockObject, data::ObjectCommandTextData* command);
    // False without such a font.
    bool open(MessageWindowNode* window, int fontId, float alignY);

    TextGui* getText() const { return mText; }
    const cocos2d::Size& getWindowSize() const;
    TextBox getTextBox(int letterSpace = 0, int lineSpace = 0) const;
    void showText(const std::string& text, const TextBox& box);
    void showText(const data::TextData* text); // in the player's language, with the values of now
    void scrollText(const TextBox& box, float shift);

    // Each frame, in this order. The first is false when an object is gone: the window is over.
    bool findPlace(cocos2d::Vec2* place);
    bool changeHolder(); // true: the text has to be shown anew
    void putAt(cocos2d::Vec2 place);
    void closeWithAction(); // when the command says so and the object does something else

    virtual SceneLayer* getFrontLayer() const; // of those that the object's layer belongs to
    bool isOfMenu() const;

private:
    void findParent();
    int getActionId() const;
    cocos2d::Vec2 getScreenCorner() const;

    const cocos2d::RefPtr<data::ObjectCommandTextData> mCommand;
    const ObjectRef mLockObject;
    cocos2d::RefPtr<TextGui> mText;
    cocos2d::RefPtr<MessageWindowNode> mWindow;
    cocos2d::RefPtr<cocos2d::ClippingRectangleNode> mClipping; // round the text; null: the text is a picture
    bool mLiesInScene = true;                                  // else on the screen, as menus do
    cocos2d::Vec2 mAlign;                                      // as that of the text
    int mActionId = -1;                                        // of the object when the window opened
};

} // namespace norv
