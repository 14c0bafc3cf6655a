#pragma once

#include "base/Rect.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

namespace cocos2d {
class Node;
class Sprite;
} // namespace cocos2d

namespace norv {

class Object;
class Scene;
class SceneLayer;

namespace data {
class ObjectCommandPictureData;
}

// What an image and a movie shown by a command have in common: where the picture stands, what it is drawn over, how it
// follows its object, and that the world may have to wait for it.
class ShownPicture : public cocos2d::Ref {
public:
    ~ShownPicture() override;
    virtual void update(float dt);
    virtual void setPaused(bool paused) {} // while another picture holds the game
    virtual bool isOver() = 0;             // asked once a frame

    Object* getObject() const { return mObject.get(); }
    cocos2d::Sprite* getSprite() const { return mSprite; }
    bool stopsGame() const;
    virtual void show();   // from now on the world waits, if it has to
    virtual void remove(); // lifts the waits, whoever else wanted them

protected:
    ShownPicture();
    // False when there is no place for it. The size is the picture's own.
    bool init(Object* object, data::ObjectCommandPictureData* command, cocos2d::Size size);
    void place(cocos2d::Sprite* sprite); // as large and where the command says
    bool hasActionChanged() const;       // for commands that end with it
    // On a menu: a part of what its object shows, whatever else the command says.
    virtual bool belongsToObjectOfMenu() const { return false; }
    void showAtPlace(cocos2d::Node* node) const;
    SceneLayer* getObjectLayer() const { return mObjectLayer; }

private:
    bool findPosition(const Object* object, cocos2d::Vec2* position) const;
    bool choosePlace(Object* object);
    void setWaits(int duration300) const;
    void changeLayer(SceneLayer* layer);

    ObjectRef mObject;
    cocos2d::RefPtr<SceneLayer> mObjectLayer;
    cocos2d::RefPtr<data::ObjectCommandPictureData> mCommand;
    cocos2d::RefPtr<cocos2d::Sprite> mSprite;
    cocos2d::RefPtr<cocos2d::Node> mPlace; // the node that it is shown on
    int mLocalZ = 0;
    bool mIsOnMenu = false;       // else in the scene
    cocos2d::Size mSize;          // on the screen
    cocos2d::Vec2 mStart;         // engine coordinates
    cocos2d::Vec2 mObjectAtStart; // its centre, scene coordinates
    int mActionId = -1;           // of the object when it was shown
};

} // namespace norv
