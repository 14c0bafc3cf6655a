#include "Lib/display/GuiManager.h"

#include "data/ObjectActionData.h"
#include "data/ObjectData.h"
#include "data/ObjectSettings.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/ActionCommandMessageTextUi.h"
#include "Lib/display/ActionCommandScrollMessageTextUi.h"
#include "Lib/display/ObjectParameterUi.h"
#include "Lib/object/Object.h"

using namespace cocos2d;
using namespace norv;

namespace {

template<class Window>
bool getWindows(const __Array* list, const Object* object, __Array* windows) {
    windows->removeAllObjects();
    for (Gui* gui : walk<Gui>(list)) {
        if (gui->getTargetObject() == object && dynamic_cast<Window*>(gui)) windows->addObject(gui);
    }
    return windows->count() > 0;
}

// Whether all commands of the object's action are still to run. After a command has begun the action, they follow in
// the next frame.
bool isAboutToAct(const Object* object) {
    const ObjectAction* action = object ? object->getCurrentObjectAction() : nullptr;
    const int pending = action ? static_cast<int>(action->getObjCommandList().size()) : 0;
    return pending > 0 && pending == action->getObjectActionData()->getObjCommandList()->count();
}

} // namespace

void GuiManager::add(Gui* gui) {
    if (gui) mGuiList->addObject(gui);
}

ActionCommandTextUi* GuiManager::addWindow(ActionCommandTextUi* window) {
    add(window);
    if (window) mOpened->addObject(window);
    return window;
}

void GuiManager::addObjectParameterGui(Object* object) {
    for (auto* record : walk<data::ObjectAdditionalDisplayData>(object->getObjectData()->getAdditionalDisplayList())) {
        if (record->getHide()) continue;
        const bool isNumber = record->getParamDisplayType() == data::ObjectAdditionalDisplayData::DisplayNumber;
        if (record->getShowText() || isNumber) {
            add(ObjectParameterTextUi::create(object, record));
        } else {
            add(ObjectParameterGaugeUi::create(object, record));
        }
    }
}

ActionCommandTextUi* GuiManager::addActionCommandMessageGui(Object* object, Object* lockObject,
                                                            data::ObjectCommandMessageShowData* command) {
    return addWindow(ActionCommandMessageTextUi::create(object, lockObject, command));
}

ActionCommandTextUi* GuiManager::addActionCommandScrollMessageGui(Object* object, Object* lockObject,
                                                                  data::ObjectCommandScrollMessageShowData* command) {
    return addWindow(ActionCommandScrollMessageTextUi::create(object, lockObject, command));
}

// A window that has just closed still holds the objects or the game for this frame.
void GuiManager::update(float dt) {
    const bool haveObjectsWaited = mObjectStop;
    mObjectStop = mGameStop = false;
    orderGauges();
    for (int i = mGuiList->count() - 1; i >= 0; --i) {
        auto* gui = static_cast<Gui*>(mGuiList->getObjectAtIndex(i));
        const bool wasOver = gui->getIsDelete();
        if (!wasOver) {
            gui->update(dt);
            mObjectStop |= gui->getObjectStop();
            mGameStop |= gui->getGameStop();
        }
        // A window that closes in this frame is still seen in it.
        const bool stays = gui->getIsDelete() ? !wasOver && !isReplaced(gui) : !gui->isOutdated();
        if (stays) continue;
        // The object has had to wait in this frame, or has only just been told to begin its next action.
        const bool isNextToCome = haveObjectsWaited || isAboutToAct(gui->getTargetObject());
        const bool isNew = mOpened->containsObject(gui);
        const bool isDrawnOnceMore = isNextToCome && !isNew && !isReplaced(gui);
        takeOff(gui, isDrawnOnceMore);
        mGuiList->removeObjectAtIndex(i);
    }
    mOpened->removeAllObjects();
}

// Whether a new window lies on this older one.
bool GuiManager::isReplaced(const Gui* gui) const {
    const auto* window = dynamic_cast<const ActionCommandTextUi*>(gui);
    if (!window || mOpened->containsObject(window)) return false;
    for (const ActionCommandTextUi* other : walk<ActionCommandTextUi>(mOpened)) {
        if (other->liesOn(window)) return true;
    }
    return false;
}

void GuiManager::takeOff(Node* closed, bool isDrawnOnceMore) {
    isDrawnOnceMore ? mClosed->addObject(closed) : closed->removeFromParent();
}

// A scene that waits from now on would show them for as long, and so would its picture in a scene change.
void GuiManager::removeClosed() {
    for (Node* closed : walk<Node>(mClosed)) closed->removeFromParent();
    mClosed->removeAllObjects();
}

// The gauges of an object lie on each other in the order of their records. They were added together, so they are
// neighbours in the list.
void GuiManager::orderGauges() {
    const Object* object = nullptr;
    int order = 0;
    for (Gui* gui : walk<Gui>(mGuiList)) {
        auto* gauge = dynamic_cast<ObjectParameterGaugeUi*>(gui);
        if (!gauge) continue;
        if (gauge->getTargetObject() != object) order = 0;
        object = gauge->getTargetObject();
        gauge->setAddOrder(++order);
    }
}

template<class Condition>
void GuiManager::removeIf(Condition condition) {
    for (int i = mGuiList->count() - 1; i >= 0; --i) {
        const RefPtr<Gui> gui = static_cast<Gui*>(mGuiList->getObjectAtIndex(i));
        if (!condition(gui)) continue;
        mGuiList->removeObjectAtIndex(i);
        gui->remove();
    }
}

void GuiManager::removeGui(const Object* object) {
    removeIf([object](const Gui* gui) { return gui->checkRemove(object); });
}

// Displays of another scene stay: the next scene may run already when a loading scene ends.
void GuiManager::clearGui(const Scene* scene) {
    removeIf([scene](const Gui* gui) {
        const Object* object = gui->getTargetObject();
        return !object || object->getScene() == scene;
    });
}

bool GuiManager::getActionCommandMessageGui(const Object* object, __Array* windows) const {
    return getWindows<ActionCommandMessageTextUi>(mGuiList, object, windows);
}

bool GuiManager::getActionCommandScrollMessageGui(const Object* object, __Array* windows) const {
    return getWindows<ActionCommandScrollMessageTextUi>(mGuiList, object, windows);
}

int GuiManager::getGuiList(__Array* list, const Object* object) const {
    for (Gui* gui : walk<Gui>(mGuiList)) {
        if (gui->getTargetObject() == object) list->addObject(gui);
    }
    return list->count();
}

void GuiManager::setVisibleGui(bool visible, const Object* object) {
    for (Gui* gui : walk<Gui>(mGuiList)) {
        if (gui->getTargetObject() == object) gui->setVisible(visible);
    }
}
