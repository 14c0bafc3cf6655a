#include "object/World.h"

using namespace cocos2d;
using namespace norv;

// A player that knows its object reports half-way frames to it and plays sounds as the object's.
TEST(ObjectPlayer, aloneKnowsItsObject) {
    ObjectWorld world({object()}, {placed(1, 100, 200)});
    Object* owner = world.at(1);
    ASSERT_NE(owner, nullptr);
    EXPECT_EQ(owner->getPlayer()->getBasePlayer()->getObjectNode(), owner);
    for (const bool isCopy : {false, true}) {
        Player* other = Player::create(owner->getPlayer()->getAnimationData());
        owner->addChild(other);
        other->play(1, -1, false, isCopy);
        EXPECT_EQ(other->getBasePlayer()->getObjectNode(), nullptr);
    }
}
