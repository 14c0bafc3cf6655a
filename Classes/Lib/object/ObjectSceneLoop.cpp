#include "Lib/object/ObjectSceneLoop.h"

#include "Lib/animation/Player.h"
#include "Lib/object/Object.h"

using namespace cocos2d;

namespace norv {

ObjectSceneLoop* ObjectSceneLoop::create(Object* object) {
    ObjectSceneLoop* copy = autoreleaseIf(true, new ObjectSceneLoop(object));
    object->addChild(copy);
    return copy;
}

void ObjectSceneLoop::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    Player* player = mObject->getPlayer();
    if (isVisible() && player) player->visit(renderer, parentTransform * getNodeToParentTransform(), parentFlags);
}

} // namespace norv
