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

// What few objects have, a part of Object. All others share one set that is empty, so that reading needs no test.
class ObjectRareParts {
protected:
    struct HpChangeTrigger {
        int id[3]; // cell and tileset of a tile; 0, 0 and minus the id of a slope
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
        cocos2d::RefPtr<EventTimer> actionPause; // these two stay after the first pause
        cocos2d::RefPtr<EventTimer> motionPause;
        std::unique_ptr<LimitTileSetList> limits;
        std::unique_ptr<SeeThrough> seeThrough;
        std::vector<HpChangeTrigger> hpChangeTriggers;
        std::vector<Slope*> passedSlopes; // that it is on its way through
        double waitDuration300 = 0;
    };

    ObjectRareParts();
    ~ObjectRareParts();
    bool hasRareParts() const { return mOwnRare != nullptr; }
    RareParts& ownRare(); // to write to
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
