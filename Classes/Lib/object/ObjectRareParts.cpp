#include "Lib/object/ObjectRareParts.h"

#include "Lib/action/ObjectAction.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/object/ObjectAfterImage.h"
#include "Lib/object/ObjectCourseMove.h"
#include "Lib/object/ObjectTemplateMove.h"
#include "Lib/object/SeeThrough.h"
#include "Lib/tiles/LimitTile.h"
#include "Lib/values/EventTimer.h"
#include "plugins/ObjectLoopMove.h"

namespace norv {

const ObjectRareParts::RareParts ObjectRareParts::nothingRare;

ObjectRareParts::ObjectRareParts() = default;
ObjectRareParts::~ObjectRareParts() = default;
ObjectRareParts::RareParts::RareParts() = default;
ObjectRareParts::RareParts::~RareParts() = default;

ObjectRareParts::RareParts& ObjectRareParts::ownRare() {
    if (!mOwnRare) mRare = (mOwnRare = std::make_unique<RareParts>()).get();
    return *mOwnRare;
}

} // namespace norv
