#include "data/RunningGame.h"

#include "data/PlayObjectData.h"

namespace norv::data {

namespace {
RunningGame noGame;
RunningGame* runningGame = &noGame;
} // namespace

RunningGame& RunningGame::get() { return *runningGame; }
void RunningGame::set(RunningGame* game) { runningGame = game ? game : &noGame; }

bool RunningGame::hasObject(int objectId, int instanceId) const {
    bool isFound = false;
    visitObjects(objectId,
                 [&](const PlayObjectData* object, LayerType) { isFound |= object->getInstanceId() == instanceId; });
    return isFound;
}

} // namespace norv::data
