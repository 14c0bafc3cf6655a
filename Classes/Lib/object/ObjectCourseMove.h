#pragma once

#include "Lib/object/CourseMoveLoadData.h"

namespace norv {

class CameraObject;
class Object;
class OthersCourse;
class Scene;

// The way of an object or a camera along a course of the scene. It replaces the object's own movement. The object
// passes through tiles and slopes, and carries objects that stand on it. A camera only reads the place.
class ObjectCourseMove : public cocos2d::Ref, public CourseProgress {
public:
    // Null when the scene has no such course.
    static ObjectCourseMove* create(Object* object, int coursePartId, int startPointId, Scene* scene);
    static ObjectCourseMove* create(CameraObject* camera, int coursePartId, int startPointId, Scene* scene);
    ~ObjectCourseMove() override;

    void update(float dt);
    bool isMoving() const { return mIsMoving; } // time passed in the last update; also true while it waits at a point
    void reset();                               // begins anew at the start point
    void setup(const Object* loaded);           // goes on from the object's saved progress
    void restore(const CourseProgress& progress);
    cocos2d::Vec2 getStartPointPos() const; // engine coordinates

    NORV_RETAINED(OthersCourse, Course)

private:
    ObjectCourseMove(Object* object, OthersCourse* course, int startPointId);

    Object* const mObject; // its owner; null for a camera
    bool mIsMoving = false;
};

} // namespace norv
