#include "collision/StandIns.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

struct LayerDetectorsTest : testing::Test {
    RefPtr<LayerStandIn> layer = RefPtr<LayerStandIn>::adopt(new LayerStandIn({800, 480}));
    RefPtr<PortalStandIn> portal = RefPtr<PortalStandIn>::adopt(new PortalStandIn);

    RefPtr<ObjectStandIn> add(const Rect& rect, int group) {
        auto object = ObjectStandIn::create(rect);
        object->group = group;
        layer->addChild(object);
        layer->addCollisionDetaction(object);
        return object;
    }
    void addPortal(const Rect& rect) {
        portal->setContentSize(rect.size);
        portal->setPosition(rect.origin);
        layer->addChild(portal);
        layer->portals->addObject(portal);
    }
    void search(ObjectStandIn* object) {
        layer->refreshTouches();
        layer->findPortals(object);
        layer->findNearWalls(object);
    }
};

} // namespace

TEST_F(LayerDetectorsTest, objectsThatStopAnotherAreFoundWithinTheMargin) {
    const auto walker = add({100, 100, 50, 50}, 0);
    const auto near = add({150.5f, 100, 20, 20}, 1);
    add({150.8f, 100, 20, 20}, 1); // too far
    add({100, 100, 20, 20}, 2);    // a group that doesn't stop the walker
    add({100, 100, 20, 20}, -1);
    add({100, 100, 20, 20}, 9); // a group that doesn't exist
    walker->groupsInTheWay = 1 << 1 | 1 << 9;
    search(walker);
    EXPECT_EQ(walker->walls, std::vector<CollidingObject*>{near});
}

TEST_F(LayerDetectorsTest, aPortalIsTouchedFromWithinOrByAnObjectThatGoesStraightBackIn) {
    addPortal({300, 100, 50, 50});
    const auto traveller = add({350, 150, 0, 0}, 0); // on the portal's corner
    search(traveller);
    search(traveller);
    EXPECT_EQ(traveller->portals, std::vector<Node*>{portal});
    EXPECT_TRUE(traveller->portalTouched);

    traveller->portals.clear();
    traveller->rect.origin = {360, 150};
    traveller->arrival = {7, {320, 120}, 1 << 4};
    search(traveller);
    EXPECT_EQ(traveller->portals.size(), 0u) << "it walks away";
    EXPECT_EQ(traveller->arrival.portalId, 7);
    traveller->arrival.moveDirections = 1 << 6;
    search(traveller);
    EXPECT_EQ(traveller->portals.size(), 1u);
    EXPECT_EQ(traveller->arrival.portalId, -1);
}

TEST_F(LayerDetectorsTest, theWallStepFindsWallsNearTheWay) {
    const auto walker = add({100, 100, 20, 20}, 0);
    const auto crate = add({500, 100, 20, 20}, 1);
    add({300, 100, 20, 20}, 1);
    walker->groupsInTheWay = 1 << 1;
    layer->findWalls(walker);
    EXPECT_TRUE(layer->walls.empty());
    crate->rect.origin.x = 130; // moved by its action program
    layer->refreshWalls(crate);
    layer->findWalls(walker);
    EXPECT_EQ(layer->walls, std::vector<Node*>{crate});
}

TEST_F(LayerDetectorsTest, objectsMayOutliveTheLayer) {
    const auto object = add({100, 100, 20, 20}, 0);
    const RefPtr<CollisionDetaction> detector = layer->getGroupCollisionDetection(0);
    layer = nullptr;
    AutoreleasePool::getInstance().clear();
    detector->rebuild();
    detector->clear();
    object->onExit();
}
