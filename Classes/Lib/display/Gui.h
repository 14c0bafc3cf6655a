#pragma once

#include "graph/Node.h"
#include "Lib/object/ObjectRef.h"

namespace norv {

class Object;
namespace data {
class PlayVariableData;
}

// A readable display that belongs to an object: a message window, a number, a gauge. The GUI manager runs it. An
// object's node stays at its layer's origin, so displays that are its children stand in the layer's coordinates, too.
class Gui : public cocos2d::Node {
public:
    void update(float dt) override = 0;
    virtual void remove() { removeFromParent(); }
    virtual bool checkRemove(const Object* leaving) const { return mTargetObject == leaving; } // ends with that object
    virtual bool getObjectStop() const { return false; } // objects hold while it is there
    virtual bool getGameStop() const { return false; }   // the whole game holds while it is there
    virtual bool isOutdated() const { return false; }    // its object does something else, and it should end with that

    Object* getTargetObject() const { return mTargetObject.get(); } // null once the object has left
    bool getIsDelete() const { return mIsDelete; }                  // the display is over
    void close() {                                                  // unseen, too
        mIsDelete = true;
        setVisible(false);
    }

protected:
    explicit Gui(const Object* object) : mTargetObject(object) {}
    // From the scene coordinates of the object's layer to the engine's.
    cocos2d::Vec2 getPositionTransform(cocos2d::Vec2 point) const;
    // Whether texts can be clipped by a rectangle on the screen.
    bool isUseClipping() const;
    // Object 0 means the common variable, -2 the object's own. Any other number means the variable of an object of that
    // definition. Null when there is none.
    const data::PlayVariableData* findVariable(int objectId, int qualifierId, int id) const;

    ObjectRef mTargetObject;
    bool mIsDelete = false;
};

} // namespace norv
