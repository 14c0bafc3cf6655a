#pragma once

#include "graph/Node.h"
#include "Lib/object/ObjectRef.h"

namespace norv {

class Object;
namespace data {
class PlayVariableData;
}

// Something to read that belongs to an object: message windows, numbers, gauges. The GUI manager runs them. An object's
// node stays at its layer's origin, so those that are its children stand in the layer's coordinates, too.
class Gui : public cocos2d::Node {
public:
    void update(float dt) override = 0;
    virtual void remove() { removeFromParent(); }
    virtual bool checkRemove(const Object* leaving) const { return mTargetObject == leaving; } // it ends with that one
    virtual bool getObjectStop() const { return false; } // while it is there, objects hold
    virtual bool getGameStop() const { return false; }   // the same for the whole game

    Object* getTargetObject() const { return mTargetObject.get(); } // null once it has left
    bool getIsDelete() const { return mIsDelete; }                  // it is over
    void close() { mIsDelete = true; }                              // with the next update

protected:
    explicit Gui(const Object* object) : mTargetObject(object) {}
    // From the scene coordinates of the object's layer to the engine's.
    cocos2d::Vec2 getPositionTransform(cocos2d::Vec2 point) const;
    // Whether texts can be clipped by a rectangle on the screen.
    bool isUseClipping() const;
    // The common one for object 0, the own one for -2, else that of an object of the definition; null without any.
    const data::PlayVariableData* findVariable(int objectId, int qualifierId, int id) const;

    ObjectRef mTargetObject;
    bool mIsDelete = false;
};

} // namespace norv
