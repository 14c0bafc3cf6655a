#pragma once

#include "graph/Node.h"

namespace norv {

class Object;

// The second picture of an object on the edge of a scene that repeats. It is drawn one scene width away, where the
// other half of the object is seen.
class ObjectSceneLoop : public cocos2d::Node {
public:
    static ObjectSceneLoop* create(Object* object); // setPosition: the distance from the object
    using cocos2d::Node::visit;
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;

private:
    explicit ObjectSceneLoop(Object* object) : mObject(object) {}
    Object* const mObject; // its parent node
};

} // namespace norv
