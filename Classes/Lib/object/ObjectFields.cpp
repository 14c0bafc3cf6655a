#include "Lib/object/ObjectFields.h"

#include "data/ObjectCommandData.h"
#include "data/ObjectData.h"
#include "data/ObjectReappearData.h"
#include "data/PlayObjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/FollowPath.h"
#include "Lib/object/CourseMoveLoadData.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectSceneLoop.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/walls/ObjectCollision.h"

namespace norv {

ObjectFields::ObjectFields() = default;
ObjectFields::~ObjectFields() = default;

} // namespace norv
