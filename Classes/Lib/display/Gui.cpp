#include "Lib/display/Gui.h"

#include "data/PlayObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"

using namespace cocos2d;

namespace norv {

Vec2 Gui::getPositionTransform(Vec2 point) const { return mTargetObject.get()->toEngine(point); }

bool Gui::isUseClipping() const {
    const Object* object = mTargetObject.get();
    if (object && (object->getScaleX() != 1 || object->getScaleY() != 1)) return false;
    const Scene* scene = GameManager::getInstance()->getCurrentScene();
    return scene && scene->getCamera()->isUseClipping();
}

const data::PlayVariableData* Gui::findVariable(int objectId, int qualifierId, int id) const {
    if (objectId == ownerItself) return getTargetObject()->getPlayObjectData()->getVariableData(id);
    return GameManager::getInstance()->findVariable(qualifierId, objectId, id);
}

} // namespace norv
