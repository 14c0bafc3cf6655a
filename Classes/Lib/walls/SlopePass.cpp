#include "Lib/walls/SlopePass.h"

#include "data/PlayObjectData.h"
#include "Lib/geometry/Incline.h"
#include "Lib/object/Object.h"
#include "Lib/tiles/Slope.h"
#include "Lib/walls/NearWalls.h"
#include "Lib/walls/ObjectCollision.h"

#include <algorithm>
#include <tuple>

using namespace cocos2d;

namespace norv {

namespace {

bool isIn(const std::vector<Slope*>& slopes, const Slope* slope) {
    return std::find(slopes.begin(), slopes.end(), slope) != slopes.end();
}

// The order in which an area meets slopes on its way: slopes that it stands over, then slopes that it gets onto, the
// nearest first.
void sortAlong(std::vector<Slope*>& slopes, const Box& area, float way) {
    if (slopes.size() < 2 || way == 0) return;
    const Heading heading = Heading::alongX(way);
    const Box seen = heading.see(area);
    const auto rank = [&](const Slope* slope) {
        const Box span = heading.see(Box(slope->getWorldSpaceRect()));
        const bool holds = span.left <= seen.left && span.right >= seen.right;
        const bool isUpright = span.left == span.right && span.left >= seen.left && span.left <= seen.right;
        if (holds || isUpright) return std::tuple(0, -span.left);
        if (span.left >= seen.left && span.left <= seen.right) return std::tuple(1, seen.right - span.left);
        return std::tuple(2, 0.0f);
    };
    std::stable_sort(slopes.begin(), slopes.end(), [&](const Slope* a, const Slope* b) { return rank(a) < rank(b); });
}

} // namespace

void SlopePass::run() {
    std::vector<Slope*>& passing = object->changePassableSlopeTouchedList();
    std::erase_if(passing, [this](const Slope* slope) { return !isIn(walls.slopes, slope); });
    if (walls.slopes.empty()) return;
    WallHitInfoGroup& group = object->getObjectWallCollision()->getWallHitInfoGroup();
    group.remove();
    group.addWallHitInfo(areas);
    thread_local std::vector<Slope*> slopes; // one pass at a time
    slopes = walls.slopes;
    const Box before = Box(group.getRect()) + -move;
    sortAlong(slopes, before, move.x);
    for (Slope* slope : slopes) {
        const bool wasPassing = isIn(passing, slope);
        const bool isPassing = meet(slope, wasPassing || isPassedWithNext(slope, before.bottom));
        if (isPassing && !wasPassing) passing.push_back(slope);
        if (!isPassing && wasPassing) std::erase(passing, slope);
    }
}

// A hill of several slopes is passed as a whole: an object that is on its way through one isn't on the next one yet.
// But where both meet at its feet, as in a valley on the ground, the object comes out from under them.
bool SlopePass::isPassedWithNext(const Slope* slope, float feet) const {
    const auto isPassedBelow = [&](const Slope* next, Vec2 end) {
        return feet < end.y - Incline::step && isIn(object->getPassableSlopeTouchedList(), next);
    };
    return slope->isPassable(false) && (isPassedBelow(slope->getConnectStartSlope(), slope->getWorldStartPoint()) ||
                                        isPassedBelow(slope->getConnectEndSlope(), slope->getWorldEndPoint()));
}

bool SlopePass::meet(const Slope* slope, bool isPassing) {
    const WallHitInfoGroup& group = object->getObjectWallCollision()->getWallHitInfoGroup();
    const int id = slope->getCheckHitWallHitInfoId(group, move);
    if (id < 0) return false;
    const auto& before = object->getLastWallAreas();
    Rect area = group.getWallHitInfoList()[id].getRect();
    area.origin += correction;
    // No edge of the area crosses a slope that lies wholly inside it. The object is still on its way through.
    if (isPassing && Box(area).holds(Box(slope->getWorldSpaceRect()))) return true;
    const Rect old = !startsHere && id < static_cast<int>(before.size())
                         ? before[id].rect()
                         : Rect(area.origin - move - correction, area.size);
    bool passes = false;
    if (isCorrected) { // by another slope, which leads the way unless an end stands in it
        Vec2 way = move + correction;
        slope->simpleCheckHit(area, old, way, isPassing, &passes);
        if (!passes && slope->checkHitEnd(area, old, way, walls.tilesAtSlopes)) correction += way;
        return passes;
    }
    const bool slips = object->getDt() != 0 && object->getPlayObjectData()->isOn(data::ObjectSwitchSlipOnSlopes);
    Vec2 way = move;
    isCorrected = slope->checkHit(area, old, way, isPassing, object->getJumping(), &hitFromBelow, &landed, &passes,
                                  slips, object->getSlopeTouchedFrame(), object, walls.tilesAtSlopes);
    if (isCorrected) correction = way;
    return passes;
}

} // namespace norv
