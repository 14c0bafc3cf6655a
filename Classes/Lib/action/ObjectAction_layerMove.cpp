#include "data/ObjectCommands.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

// The command that takes its owner to another layer.

using namespace cocos2d;

namespace norv {

void ObjectAction::execActionLayerMove(data::ObjectCommandLayerMoveData* command) {
    const int layerId = toLayerId(command->getLayerIndex());
    SceneLayer* layer = getScene()->getSceneLayer(layerId);
    if (command->getLayerIndex() == -1 || mOwner->getLayerId() == layerId || !layer) return;
    layer->takeObjectOver(mOwner);
}

} // namespace norv
