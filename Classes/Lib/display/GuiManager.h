#pragma once

#include "base/Containers.h"

namespace cocos2d {
class Node;
}

namespace norv {
class ActionCommandTextUi;
class Gui;
class Object;
class Scene;
namespace data {
class ObjectCommandMessageShowData;
class ObjectCommandScrollMessageShowData;
} // namespace data
} // namespace norv

// Runs all readable displays of objects: message windows, scrolling messages, numbers and gauges. Windows may hold the
// objects or the whole game.
//
// The pages of a dialogue follow each other without a gap. For the game a closed window is over at once, but it is
// drawn once more when its object could not show the next page yet. A window that opens in its place ends it at once,
// so that the two texts never lie on each other. Images and movies follow each other in the same way.
class GuiManager : public cocos2d::Ref {
public:
    static GuiManager* getInstance() {
        if (!manager) manager = cocos2d::RefPtr<GuiManager>::adopt(new GuiManager);
        return manager;
    }
    static void purge() { manager = nullptr; }

    void addObjectParameterGui(norv::Object* object); // the displays that its definition sets
    // Null for lockObject shows the message at the commanding object. The result is null without its font.
    norv::ActionCommandTextUi* addActionCommandMessageGui(norv::Object* object, norv::Object* lockObject,
                                                          norv::data::ObjectCommandMessageShowData* command);
    norv::ActionCommandTextUi*
    addActionCommandScrollMessageGui(norv::Object* object, norv::Object* lockObject,
                                     norv::data::ObjectCommandScrollMessageShowData* command);
    void update(float dt); // the frame's real time, also while a window stops the game
    void takeOff(cocos2d::Node* closed, bool isDrawnOnceMore); // a window, or a picture that is over
    void removeClosed();                                       // those that have been drawn once more
    void removeGui(const norv::Object* object);
    void clearGui(const norv::Scene* scene); // when the scene ends

    // Empty the list and fill it with the object's open windows; false without any.
    bool getActionCommandMessageGui(const norv::Object* object, cocos2d::__Array* windows) const;
    bool getActionCommandScrollMessageGui(const norv::Object* object, cocos2d::__Array* windows) const;
    // Adds all displays of the object, and returns the new length of the list.
    int getGuiList(cocos2d::__Array* list, const norv::Object* object) const;
    void setVisibleGui(bool visible, const norv::Object* object);

    // As of the last update.
    bool getObjectStop() const { return mObjectStop; }
    bool getGameStop() const { return mGameStop; }

private:
    GuiManager()
        : mGuiList(cocos2d::__Array::create()), mOpened(cocos2d::__Array::create()),
          mClosed(cocos2d::__Array::create()) {}
    void add(norv::Gui* gui);
    norv::ActionCommandTextUi* addWindow(norv::ActionCommandTextUi* window);
    bool isReplaced(const norv::Gui* gui) const;
    template<class Condition>
    void removeIf(Condition condition);
    void orderGauges();

    static inline cocos2d::RefPtr<GuiManager> manager;
    cocos2d::RefPtr<cocos2d::__Array> mGuiList; // in the order in which they were added
    cocos2d::RefPtr<cocos2d::__Array> mOpened;  // windows, since the last update
    cocos2d::RefPtr<cocos2d::__Array> mClosed;  // nodes that are over and only drawn once more
    bool mObjectStop = false;
    bool mGameStop = false;
};
