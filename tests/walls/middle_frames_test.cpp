#include "Lib/object/MiddleFrameStock.h"
#include "object/World.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

// The physics world has turned the object by a right angle. Other objects see its walls lie on the side from half-way
// in the frame on, at the object's present place.
TEST(MiddleFrames, showWallsAsPhysicsHasTurnedThem) {
    ObjectWorld world({object("'group': 1")});
    Object* crate = world.create(1, {300, 300});
    world.frames(1);
    const auto wallsSeen = [&] {
        std::vector<Vertex4> areas;
        crate->getWallTimelineList(areas);
        return areas.at(0).getRect();
    };
    const Rect upright = wallsSeen();
    EXPECT_EQ(upright, Rect(284, 180, 32, 48));

    const RefPtr<Node> body = Node::create();
    body->setRotation(90);
    crate->setphysicsNode(body);
    crate->enterFrame();
    crate->updateMiddleFrames();
    EXPECT_EQ(wallsSeen(), upright) << "the first half of the frame";
    crate->addPosition({10, 5});
    crate->placeForWallPass({1, 2});
    const Rect lying = wallsSeen();
    EXPECT_NEAR(lying.size.width, 48, 0.01);
    EXPECT_NEAR(lying.size.height, 32, 0.01);
    EXPECT_NEAR(lying.getMinX(), 310, 0.01);
    EXPECT_NEAR(lying.getMidY(), 185, 0.01);
    EXPECT_EQ(crate->getPlayer()->getCenterRotation(), 0);

    crate->enterFrame();
    EXPECT_EQ(wallsSeen().size, upright.size);
}
