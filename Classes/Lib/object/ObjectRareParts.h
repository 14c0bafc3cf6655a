#pragma once

#include "base/Containers.h"

#include <memory>
#include <type_traits>
#include <vector>

namespace cocos2d {
class Node;
}

namespace norv {

class AnimationMotion;
class EventTimer;
class LimitTileSetList;
class ObjectAction;
class ObjectAfterImage;
class ObjectCourseMove;
class ObjectLoopMove;
class ObjectSilhouetteImage;
class ObjectTemplateMove;
class Slope;

// The part of Object that holds what few objects have. All other objects share one empty set, so reading needs no test.
class ObjectRareParts {
protected:
    struct HpChangeTrigger {
        int id[3]; // a tile: its cell and tileset; a slope: 0, 0 and minus its id
        float elapsed;
        bool touched;
    };
    struct SeeThrough;
    struct RareParts {
        RareParts();
        ~RareParts();
        cocos2d::RefPtr<cocos2d::Node> physicsNode;
        cocos2d::RefPtr<norv::ObjectTemplateMove> templateMove;
        cocos2d::RefPtr<norv::ObjectCourseMove> courseMove;
        cocos2d::RefPtr<norv::ObjectLoopMove> loopMove;
        cocos2d::RefPtr<norv::ObjectAfterImage> afterImage;
        cocos2d::RefPtr<cocos2d::__Array> damagedList;  // ObjectDamaged
        cocos2d::RefPtr<cocos2d::__Array> effectList;   // ObjectEffect
        cocos2d::RefPtr<cocos2d::__Array> creationList; // commands that wait for their connection point
        cocos2d::RefPtr<ObjectAction> pausedAction;
        cocos2d::RefPtr<AnimationMotion> pausedMotion;
        cocos2d::RefPtr<EventTimer> actionPause; // both timers stay after the first pause
        cocos2d::RefPtr<EventTimer> motionPause;
        std::unique_ptr<LimitTileSetList> limits;
        std::unique_ptr<SeeThrough> seeThrough;
        std::vector<HpChangeTrigger> hpChangeTriggers;
        std::vector<Slope*> passedSlopes; // slopes that the object is passing through
        double waitDuration300 = 0;
    };

    ObjectRareParts();
    ~ObjectRareParts();
    bool hasRareParts() const { return mOwnRare != nullptr; }
    RareParts& ownRare(); // the object's own set, for writing
    const RareParts* mRare = &nothingRare;

private:
    static const RareParts nothingRare;
    std::unique_ptr<RareParts> mOwnRare;

#define NORV_RARE(Type, Name, part)                                                                                    \
public:                                                                                                                \
    Type* get##Name() const { return mRare->part.get(); }                                                              \
    template<class T = Type> /* needs the complete type only where it is called */                                     \
    void set##Name(std::type_identity_t<T>* value) {                                                                   \
        ownRare().part = value;                                                                                        \
    }
    NORV_RARE(cocos2d::Node, physicsNode, physicsNode)
    NORV_RARE(norv::ObjectTemplateMove, ObjectTemplateMove, templateMove)
    NORV_RARE(norv::ObjectCourseMove, ObjectCourseMove, courseMove)
    NORV_RARE(norv::ObjectLoopMove, ObjectLoopMove, loopMove)
    NORV_RARE(norv::ObjectAfterImage, ObjectAfterImage, afterImage)
    NORV_RARE(cocos2d::__Array, DamagedList, damagedList)
    NORV_RARE(cocos2d::__Array, ObjectEffectList, effectList)
    NORV_RARE(cocos2d::__Array, ExecActionObjectCreateList, creationList)
    NORV_RARE(EventTimer, TimerPauseAction, actionPause)
    NORV_RARE(EventTimer, TimerPauseAnimation, motionPause)
#undef NORV_RARE
    const std::vector<Slope*>& getPassableSlopeTouchedList() const { return mRare->passedSlopes; }
    std::vector<Slope*>& changePassableSlopeTouchedList() { return ownRare().passedSlopes; }
    LimitTileSetList* getLimitTileSetList() const { return mRare->limits.get(); }
};

} // namespace norv
