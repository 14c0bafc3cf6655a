#include "data/ObjectCommands.h"
#include "data/ObjectSettings.h"
#include "data/PlayObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/Later.h"

// The command that takes its owner to another layer.

using namespace cocos2d;

namespace norv {

namespace {

// Its instance id has changed.
void tellOthers(const Object* owner, int idBefore) {
    const int id = owner->getInstanceId();
    for (const Object* child : walk<Object>(owner->getChildrenObjectList())) {
        child->getPlayObjectData()->setParentObjectInstanceId(id);
    }
    owner->getScene()->visitObjects(Scene::allLayers, [&](const Object* other) {
        data::PlayObjectData* play = other->getPlayObjectData();
        while (play->isLocked(idBefore)) {
            play->removeLocking(idBefore);
            play->addLocking(id);
        }
    });
    owner->getScene()->notePlayer(owner);
}

} // namespace

void ObjectAction::execActionLayerMove(data::ObjectCommandLayerMoveData* command) {
    const int layerId = static_cast<int>(command->getLayerIndex() + 1u); // none has the one after the largest int
    SceneLayer* layer = getScene()->getSceneLayer(layerId);
    if (command->getLayerIndex() == -1 || mOwner->getLayerId() == layerId || !layer) return;
    const RefPtr<Object> owner = mOwner;
    Camera* camera = getScene()->getCamera();
    const bool isFollowed = camera->getTargetType() == Camera::followsObject && camera->getTargetObject() == mOwner;
    const int idBefore = owner->getInstanceId();

    constexpr unsigned int keepsItsFamily = 7;
    owner->setRemoveLayerMoveFlag(true);
    owner->removeSelf(false, false, keepsItsFamily);
    owner->setRemoveLayerMoveFlag(false);
    layer->takeObjectOver(owner);

    tellOthers(owner, idBefore);
    for (ConnectObject* connected : walk<ConnectObject>(owner->getConnectObjectList())) {
        if (connected->getLayerId() != layerId) continue;
        owner->addConnectObjectDispPriority(connected, connected->getObjectConnectSettingData()->getLowerPriority());
    }
    if (!isFollowed) return;
    camera->setTargetObject(owner, true);
    camera->update(0);
}

} // namespace norv
