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

// The common part of message windows and scrolling messages: a text in a frame that stands at an object or on the
// screen. The command says what the frame covers, and whether it holds the objects or the game.
class ActionCommandTextUi : public Gui {
public:
    ~ActionCommandTextUi() override;
    bool checkRemove(const Object* leaving) const override {
        return Gui::checkRemove(leaving) || mLockObject == leaving;
    }
    bool getObjectStop() const override;
    bool getGameStop() const override;
    bool isOutdated() const override;
    bool liesOn(const ActionCommandTextUi* other) const;
    Object* getLockObject() const { return mLockObject.get(); } // the object at which the window stands; null: none
    int getFirstActionId() const { return mActionId; }          // the object's action when the window opened
    void setFirstActionId(int id) { mActionId = id; }

protected:
    ActionCommandTextUi(Object* object, Object* lockObject, data::ObjectCommandTextData* command);
    // False when the font doesn't exist.
    bool open(MessageWindowNode* window, int fontId, float alignY);

    TextGui* getText() const { return mText; }
    const cocos2d::Size& getWindowSize() const;
    TextBox getTextBox(int letterSpace = 0, int lineSpace = 0) const;
    void showText(const std::string& text, const TextBox& box);
    void showText(const data::TextData* text); // in the player's language, with the present values
    void scrollText(const TextBox& box, float shift);

    // Called each frame, in this order. findPlace() is false when an object has gone: the window is over.
    bool findPlace(cocos2d::Vec2* place);
    bool changeHolder(); // true: the text has to be shown anew
    void putAt(cocos2d::Vec2 place);

    virtual SceneLayer* getFrontLayer() const; // of the scene or menu that holds the object's layer
    bool isOfMenu() const;

private:
    void findParent();
    int getActionId() const;
    cocos2d::Vec2 getScreenCorner() const;
    const SceneLayer* getLayerOfPlace() const;

    const cocos2d::RefPtr<data::ObjectCommandTextData> mCommand;
    const ObjectRef mLockObject;
    cocos2d::RefPtr<TextGui> mText;
    cocos2d::RefPtr<MessageWindowNode> mWindow;
    cocos2d::RefPtr<cocos2d::ClippingRectangleNode> mClipping; // round the text; null: the text is a picture
    bool mLiesInScene = true;                                  // false: on the screen, as menus do
    cocos2d::Vec2 mAlign;                                      // the text's alignment
    int mActionId = -1;
};

} // namespace norv
