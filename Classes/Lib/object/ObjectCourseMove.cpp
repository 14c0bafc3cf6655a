#include "Lib/object/ObjectCourseMove.h"

#include "Lib/object/Object.h"
#include "Lib/scene/OthersCourse.h"
#include "Lib/scene/Scene.h"

using namespace cocos2d;

namespace norv {

ObjectCourseMove* ObjectCourseMove::create(Object* object, int coursePartId, int startPointId, Scene* scene) {
    OthersCourse* course = scene ? scene->getOthersCourse(coursePartId) : nullptr;
    return course ? autoreleaseIf(true, new ObjectCourseMove(object, course, startPointId)) : nullptr;
}

ObjectCourseMove* ObjectCourseMove::create(CameraObject*, int coursePartId, int startPointId, Scene* scene) {
    return create(static_cast<Object*>(nullptr), coursePartId, startPointId, scene);
}

ObjectCourseMove::ObjectCourseMove(Object* object, OthersCourse* course, int startPointId)
    : mCourse(course), mObject(object) {
    setCurrentPointId(startPointId);
    setCurrentPointIdx(-1);
    setIsFirst(true);
}

ObjectCourseMove::~ObjectCourseMove() = default;

void ObjectCourseMove::reset() {
    setIsFirst(true);
    setMoveDist(0);
    setCurrentPointIdx(-1);
    setLoopCount(0);
    setReverseMove(false);
    setReverseCourse(false);
    mCourse->setPausedBySwitch(true);
}

void ObjectCourseMove::setup(const Object* loaded) {
    if (loaded->getCourseMoveLoadData()) restore(*loaded->getCourseMoveLoadData());
}

void ObjectCourseMove::restore(const CourseProgress& progress) {
    static_cast<CourseProgress&>(*this) = progress;
    if (!getIsFirst()) mCourse->mend(this);
}

Vec2 ObjectCourseMove::getStartPointPos() const { return mCourse->getStartPointPos(this); }

void ObjectCourseMove::update(float dt) {
    mIsMoving = dt != 0;
    if (!mIsMoving) return;
    bool jumps = getIsFirst();
    const Vec2 place = mCourse->moveCourse(this, dt * 60, jumps);
    setCurrentPos(place);
    if (!mObject) return;
    if (jumps) { // no movement, or the object would push everything between the two places
        mObject->setPosition(mObject->toEngine(place));
        mObject->setOldPosition(mObject->getPosition());
    }
    setMove(place - mObject->toEngine(mObject->getPosition()));
}

} // namespace norv
