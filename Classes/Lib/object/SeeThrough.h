#pragma once

#include "Lib/object/ObjectRareParts.h"
#include "Lib/object/ObjectSilhouetteImage.h"
#include "render/DrawNode.h"

namespace norv {

// Lets an object be seen through tiles and objects that hide it: a mask makes holes in them, or a silhouette is drawn
// over them.
struct ObjectRareParts::SeeThrough {
    int mode; // 1: through tiles, 2: through objects
    cocos2d::RefPtr<cocos2d::DrawNode> mask;
    cocos2d::RefPtr<ObjectSilhouetteImage> silhouette;
};

} // namespace norv
