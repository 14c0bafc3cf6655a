#pragma once

#include "Lib/object/CourseMoveLoadData.h"

namespace norv {

class CameraObject;
class Object;
class OthersCourse;
class Scene;

// Somebody's way along a course of the scene. An object takes it in place of any move of its own, through tiles and
// slopes, and carries who stands on it; a camera only asks where it has got to.
class ObjectCourseMove : public cocos2d::Ref, public CourseProgress {
public:
    // Null when the scene has no such course.
    static ObjectCourseMove* create(Object* object, int coursePartId, int startPointId, Scene* scene);
    static ObjectCourseMove* create(CameraObject* camera, int coursePartId, int startPointId, Scene* scene);
    ~ObjectCourseMove() override;

    void update(float dt);
    bool isMoving() const { return mIsMoving; } // in the last update, also while it waits at a point
    void reset();                               // begins anew at the start point
    void setup(const Object* loaded);           // goes on where the object was when it was saved
    void restore(const CourseProgress& progress);
    cocos2d::Vec2 getStartPointPos() const; // engine coordinates

    NORV_RETAINED(OthersCourse, Course)

private:
    ObjectCourseMove(Object* object, OthersCourse* course, int startPointId);

    Object* const mObject; // its owner; null for a camera
    bool mIsMoving = false;
};

} // namespace norv
