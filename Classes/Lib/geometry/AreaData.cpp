#include "Lib/geometry/AreaData.h"

#include "base/Angles.h"

using namespace cocos2d;

namespace norv {

AreaData* AreaData::create(Vec2 position, Size size, Vec2 pivotOffset, float degrees) {
    auto* area = new AreaData;
    area->mPosition = position;
    area->mSize = size;
    area->mPivotOffset = pivotOffset;
    area->mDegrees = degrees;
    return autoreleaseIf(true, area);
}

const Vec2* AreaData::calcArea() {
    const Vec2 turn = Vec2::forAngle(-(mDegrees * radiansPerDegree));
    const Vec2 offsets[] = {{0, 0}, {0, mSize.height}, {mSize.width, mSize.height}, {mSize.width, 0}};
    for (int i = 0; i < 4; ++i) mVertices[i] = (mPivotOffset + offsets[i]).rotate(turn) + mPosition;
    mRect = getRectFromPoints(mVertices, 4);
    return mVertices;
}

bool AreaData::intersectsPoint(const AreaData* area, Vec2 point) {
    return polygon::intersectsPoint(area->mVertices, 4, point);
}

bool AreaData::intersectsLine(const AreaData* area, Vec2 a, Vec2 b) {
    return polygon::intersectsLine(area->mVertices, 4, a, b);
}

bool AreaData::intersectsArea(const AreaData* a, const AreaData* b) {
    return a->mRect.intersectsRect(b->mRect) && polygon::intersectsPolygon(a->mVertices, 4, b->mVertices, 4);
}

} // namespace norv
