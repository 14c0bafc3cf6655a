#pragma once

#include "Lib/object/ObjectRareParts.h"
#include "Lib/object/ObjectSilhouetteImage.h"
#include "render/DrawNode.h"

namespace norv {

// What lets an object be seen through what hides it: a mask that makes holes in that, or else its silhouette.
struct ObjectRareParts::SeeThrough {
    int mode; // 1: through tiles, 2: through objects
    cocos2d::RefPtr<cocos2d::DrawNode> mask;
    cocos2d::RefPtr<ObjectSilhouetteImage> silhouette;
};

} // namespace norv
