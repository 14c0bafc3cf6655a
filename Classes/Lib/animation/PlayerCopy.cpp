#include "Lib/animation/PlayerCopy.h"

#include "data/AnimationData.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/Player.h"

namespace norv {

void showSame(Player* copy, const Player* shown) {
    const AnimationMotion* motion = shown->getCurrentMotion();
    copy->copyTransform(shown);
    copy->play(static_cast<int>(motion->getMotionData()->getId()), shown->getCurrentDirectionNo(), false, true);
    copy->getCurrentMotion()->copyFrame(motion);
    copy->update(0);
}

} // namespace norv
