#pragma once

#include "graph/Node.h"

namespace norv {

class Object;

// The half of an object that is seen at the opposite edge of a scene that repeats: its own picture, drawn once more at
// a distance of the scene's width.
class ObjectSceneLoop : public cocos2d::Node {
public:
    static ObjectSceneLoop* create(Object* object); // its position is the distance
    using cocos2d::Node::visit;
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;

private:
    explicit ObjectSceneLoop(Object* object) : mObject(object) {}
    Object* const mObject; // whose child it is
};

} // namespace norv
