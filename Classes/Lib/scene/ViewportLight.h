#pragma once

#include "base/Mat4.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"

#include <functional>
#include <map>

namespace cocos2d {
class DrawNode;
class Renderer;
class RenderTexture;
class Texture2D;
} // namespace cocos2d

namespace norv {

class Object;
class PolygonShape;

namespace data {
class ObjectViewportLightSettingData;
}

// The lights of a scene's objects: fans that turn with them. They shine into the darkness of their layer. Some are a
// field of view and tell which objects their owner sees. Fans are made from the objects' present places, so that what
// is seen and what is drawn agree at any moment of a frame.
class ViewportLight : public cocos2d::Ref {
public:
    static ViewportLight* create() { return cocos2d::autoreleaseIf(true, new ViewportLight); }
    ~ViewportLight() override;
    void addObject(const Object* object); // an object of a scene layer, with the lights of its definition

    static void visitFans(const Object* owner, const std::function<void(const PolygonShape*)>& function);
    static PolygonShape* createView(const Object* owner, int lightId); // null: no field of view, or it is off
    static bool reaches(const PolygonShape* fan, const Object* object);

    // What the lights of a layer's objects make of black, as the view shows them; null: the layer has no lights.
    cocos2d::Texture2D* drawLights(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, int layerId);
    void releaseTextures(); // until they are drawn again

private:
    ViewportLight();
    void addFan(const data::ObjectViewportLightSettingData* light, const PolygonShape* fan);

    std::vector<ObjectRef> mObjects;                                  // the objects with lights
    std::map<int, cocos2d::RefPtr<cocos2d::RenderTexture>> mTextures; // by layer id
    cocos2d::RefPtr<cocos2d::DrawNode> mFans;
};

} // namespace norv
