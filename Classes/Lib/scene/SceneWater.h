#pragma once

#include "Lib/values/Property.h"

namespace norv {

// The resistance of water. No record or command sets it; plug-ins may.
class SceneWater : public cocos2d::Ref {
public:
    static SceneWater* create() { return cocos2d::autoreleaseIf(true, new SceneWater); }
    void update(float dt) {}

    NORV_PROPERTY(float, Water, 0) // percent; 0: none
};

} // namespace norv
