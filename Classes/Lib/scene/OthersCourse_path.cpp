#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/geometry/CubicSpline.h"
#include "Lib/scene/OthersCourse.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

// How the author's points become a path.
namespace norv {

namespace {

using CoursePoint = data::OthersData::Point;

CoursePoint* getPoint(const data::OthersCourseData* record, int index) {
    return static_cast<CoursePoint*>(record->getPointList()->getObjectAtIndex(index));
}

Vec2 getPosition(const data::OthersCourseData* record, int index) {
    const CoursePoint* point = getPoint(record, index);
    return {static_cast<float>(record->getX() + point->getOffsetX()),
            static_cast<float>(record->getY() + point->getOffsetY())};
}

} // namespace

OthersCourse* OthersCourse::create(data::ScenePartOthersData* part, data::SceneData* scene) {
    auto* course = new OthersCourse;
    auto* record = static_cast<data::OthersCourseData*>(part->getPart());
    course->mRecord = record;
    course->mSceneId = scene->getId();
    course->mPartId = static_cast<int>(part->getId());
    course->mSceneHeight = data::project()->getSceneSize(scene).height;
    switch (part->getOthersType()) {
    case data::ScenePartOthersData::CurveCourse:
        course->mIsClosed = static_cast<data::OthersCurveCourseData*>(record)->getConnectEndAndStart();
        course->addCurves(record);
        break;
    case data::ScenePartOthersData::CircleCourse:
        course->mIsClosed = true;
        course->addCircle(static_cast<data::OthersCircleCourseData*>(record));
        break;
    default:
        course->mIsClosed = static_cast<data::OthersLineCourseData*>(record)->getConnectEndAndStart();
        course->addStraights(record);
    }
    if (course->mPlaces.empty()) {
        course->addPlace({static_cast<float>(record->getX()), static_cast<float>(record->getY())});
    }
    const Place& end = course->mPlaces.back();
    return autoreleaseIf(std::isfinite(end.distance + end.position.x + end.position.y), course);
}

void OthersCourse::addPlace(Vec2 scenePosition) {
    const Vec2 position(scenePosition.x, mSceneHeight - scenePosition.y);
    const float distance = mPlaces.empty() ? 0 : mPlaces.back().distance + mPlaces.back().position.distance(position);
    mPlaces.push_back({distance, position});
}

void OthersCourse::addPoint(int index) {
    mPoints.push_back({mPlaces.back().distance, index, getPoint(mRecord, index)});
}

void OthersCourse::addStraights(const data::OthersCourseData* record) {
    const int count = record->getPointList()->count();
    for (int i = 0; i < count + (mIsClosed && count > 0 ? 1 : 0); ++i) {
        addPlace(getPosition(record, i % count));
        addPoint(i % count);
    }
}

void OthersCourse::addCurves(const data::OthersCourseData* record) {
    constexpr int placesPerSpan = 16;
    const int count = record->getPointList()->count();
    const int end = count + (mIsClosed && count > 0 ? 1 : 0);
    CubicSpline x, y;
    for (int i = 0; i < end; ++i) {
        const Vec2 position = getPosition(record, i % count);
        x.addPoint(i, position.x);
        y.addPoint(i, position.y);
    }
    for (int i = 0; i < end; ++i) {
        for (int part = 1; part < placesPerSpan && i > 0; ++part) {
            const float between = static_cast<float>(i - 1) + static_cast<float>(part) / placesPerSpan;
            addPlace({x.evaluate(between), y.evaluate(between)});
        }
        addPlace(getPosition(record, i % count));
        addPoint(i % count);
    }
}

// The path runs clockwise from the first point. A point lies on the ellipse in the direction in which the author has
// put it.
void OthersCourse::addCircle(const data::OthersCircleCourseData* record) {
    constexpr int placesPerRound = 128;
    constexpr double round = 2 * M_PI;
    const double radiusX = std::abs(record->getRadiusX()), radiusY = std::abs(record->getRadiusY());
    const auto getAngle = [&](int index) { // 0: the top
        const CoursePoint* point = getPoint(record, index);
        return std::atan2(radiusX > 0 ? point->getOffsetX() / radiusX : 0,
                          radiusY > 0 ? -point->getOffsetY() / radiusY : 0);
    };
    const int count = record->getPointList()->count();
    const double start = count > 0 ? getAngle(0) : 0;
    const auto add = [&](double angle) {
        addPlace({static_cast<float>(record->getX() + radiusX * std::sin(start + angle)),
                  static_cast<float>(record->getY() - radiusY * std::cos(start + angle))});
    };
    if (count == 0) return add(0);

    struct Stop {
        double angle;
        int index; // -1: a place without a point
    };
    std::vector<Stop> stops;
    for (int i = 0; i < count; ++i) {
        const double angle = getAngle(i) - start;
        stops.push_back({angle < 0 ? angle + round : angle, i});
    }
    for (int i = 1; i < placesPerRound; ++i) stops.push_back({round * i / placesPerRound, -1});
    stops.push_back({round, 0});
    std::stable_sort(stops.begin(), stops.end(), [](const Stop& a, const Stop& b) { return a.angle < b.angle; });
    for (const Stop& stop : stops) {
        add(stop.angle);
        if (stop.index >= 0) addPoint(stop.index);
    }
    mRunsBackward = record->getReverseCourse();
}

} // namespace norv
