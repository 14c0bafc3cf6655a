#pragma once

#include "base/Vec2.h"
#include "debug/DebugWindow.h"
#include "Lib/object/ObjectRef.h"

#include <vector>

namespace cocos2d {
class __Dictionary;
}

namespace norv {

class Object;

// The common switches and variables. Authors can change them here.
class DebugResourcesCommonWindow : public DebugWindow {
public:
    void draw() override;
};

// One object with its switches and variables.
class DebugObjectInfoWindow : public DebugWindow {
public:
    // The zero vector lets the window choose its place.
    DebugObjectInfoWindow(const Object* object, cocos2d::Vec2 position);
    Object* getObject() const { return mObject.get(); } // null when the object is gone
    cocos2d::Vec2 getWindowPosition() const { return mPosition; }
    void draw() override;

private:
    ObjectRef mObject;
    cocos2d::Vec2 mPosition;
    bool mIsPlaced = false;
};

// The objects of the scene. "Details" opens a window for an object.
class DebugObjectListWindow : public DebugWindow {
public:
    void draw() override;
    void addObjectInfoWindow(const Object* object, cocos2d::Vec2 position);
    void objectChanged(const Object* from, const Object* to); // the second object took the place of the first
    void clear() { mObjects.clear(); }                        // closes the windows of single objects
    bool hasObjects() const { return !mObjects.empty(); }
    void drawObjects();

private:
    bool isSought(const Object* object) const;
    void drawRow(const Object* object);

    bool mShowsScene = true;
    bool mShowsMenus = true;
    char mSearchText[64] = "";
    std::vector<DebugObjectInfoWindow> mObjects;
};

} // namespace norv
