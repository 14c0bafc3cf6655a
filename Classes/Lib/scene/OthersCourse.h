#pragma once

#include "base/Vec2.h"
#include "data/OthersData.h"
#include "Lib/values/Property.h"

#include <vector>

namespace norv {

class CourseProgress;

namespace data {
class SceneData;
class ScenePartOthersData;
} // namespace data

// A path that objects and cameras follow: a polyline, a curve or a circle. Any number can follow one course; each
// follower keeps its own progress.
//
// All kinds are the same inside: places along the path, joined by straight lines, and the distances of the author's
// points from the first one. On a closed course the first point stands at the end once more.
class OthersCourse : public cocos2d::Ref {
public:
    // Null when the path has no end that could be reached.
    static OthersCourse* create(data::ScenePartOthersData* part, data::SceneData* scene);

    // Takes the follower on for so many frames of 1/60 s and returns its new place, in engine coordinates. `jumps` is
    // set when the follower has come there from the other end, not on the path.
    cocos2d::Vec2 moveCourse(CourseProgress* follower, float frames, bool& jumps);
    cocos2d::Vec2 getStartPointPos(const CourseProgress* follower) const; // engine coordinates
    std::vector<cocos2d::Vec2> getLine() const;                           // the whole path; engine coordinates
    void mend(CourseProgress* saved) const; // the course may have changed since the save, or the save is damaged

    // --- only for plug-ins: no part of the program calls these ---
    bool getConnectEndStart() const { return mIsClosed; }

    // --- only for plug-ins: no part of the program reads these fields ---
    NORV_PROPERTY(bool, PausedBySwitch, false) // set when a follower starts anew; each follower waits for itself

private:
    struct Place {
        float distance;
        cocos2d::Vec2 position; // engine coordinates
    };
    struct Point {
        float distance;
        int index; // in the record
        data::OthersData::Point* record;
    };

    void addPlace(cocos2d::Vec2 scenePosition);
    void addPoint(int index); // puts a point at the last place
    void addStraights(const data::OthersCourseData* record);
    void addCurves(const data::OthersCourseData* record);
    void addCircle(const data::OthersCircleCourseData* record);

    int findStart(const CourseProgress* follower) const;
    cocos2d::Vec2 getPlaceAt(float distance) const;
    void start(CourseProgress* follower) const;
    bool isHeld(const CourseProgress* follower) const;
    bool turnAtEnd(CourseProgress* follower, bool& jumps) const;
    void arrive(CourseProgress* follower, int point);

    float mSceneHeight = 0;
    int mSceneId = 0;
    int mPartId = 0;
    cocos2d::RefPtr<data::OthersCourseData> mRecord;
    bool mIsClosed = false;
    bool mRunsBackward = false; // a circle, counter-clockwise
    std::vector<Place> mPlaces;
    std::vector<Point> mPoints; // in the order of the path
};

} // namespace norv
