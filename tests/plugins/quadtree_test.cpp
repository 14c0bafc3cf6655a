#include "collision/StandIns.h"
#include "plugins/CollisionComponent.h"

#include <gtest/gtest.h>

#include <memory>
#include <random>
#include <set>
#include <thread>

using namespace cocos2d;

namespace {

using Pairs = std::multiset<std::pair<Node*, Node*>>;

// A detector for a layer of 800 × 480. Its nodes stand for hit areas.
struct QuadtreeTest : testing::Test {
    RefPtr<Node> layer = Node::create();
    RefPtr<CollisionDetaction> detector = RefPtr<CollisionDetaction>::adopt(new CollisionDetaction);
    std::vector<RefPtr<ObjectStandIn>> objects;
    std::vector<std::unique_ptr<CollisionNode>> nodes;
    Pairs reported;

    QuadtreeTest() {
        layer->setContentSize({800, 480});
        detector->init(layer, 3, false,
                       [this](CollisionNode* a, CollisionNode* b) { reported.emplace(a->getOwner(), b->getOwner()); });
    }
    ~QuadtreeTest() override {
        for (const auto& node : nodes) node->leave();
    }
    CollisionNode* add(const Rect& rect, int type = CollisionNode::hitAreas) {
        objects.push_back(ObjectStandIn::create(rect));
        nodes.push_back(std::make_unique<CollisionNode>());
        nodes.back()->enter(objects.back(), type);
        detector->addNode(nodes.back().get());
        return nodes.back().get();
    }
    void addCrowd(int count, int type) {
        std::mt19937 random(5);
        const auto upTo = [&](float limit) { return std::uniform_real_distribution<float>(0, limit)(random); };
        for (int i = 0; i < count; ++i) add({upTo(900) - 50, upTo(580) - 50, upTo(40), upTo(40)}, type);
    }
    static int parent(int cell) { return (cell - 1) / 4; }
    static bool related(int a, int b) {
        for (int cell = a; cell >= b; cell = parent(cell)) {
            if (cell == b) return true;
            if (cell == 0) break;
        }
        return a < b && related(b, a);
    }
};

} // namespace

TEST_F(QuadtreeTest, filesByTheSmallestCellThatHoldsTheRectangleAndItsSurroundings) {
    const struct {
        const char* title;
        Rect rect;
        int cell;
    } cases[] = {
        {"a point in column 2, row 2", {250, 130, 0, 0}, 21 + 12},
        {"on the lower left corner", {0, 0, 0, 0}, 21},
        {"on the right border: outside", {800, 10, 0, 0}, 0},
        {"half its size from the border", {10, 10, 20, 20}, 21},
        {"closer than that", {9, 10, 20, 20}, 0},
        {"over two columns of one level-2 cell", {95, 10, 10, 10}, 5},
        {"over the middle line", {395, 10, 10, 10}, 0},
        {"not a number", {NAN, 10, 10, 10}, 0},
    };
    for (const auto& [title, rect, cell] : cases) {
        EXPECT_EQ(detector->calcCellIndex(add(rect)), cell) << title;
    }
    CollisionNode* bare = add({10, 10, 10, 10});
    objects.back()->hasAreas = false;
    EXPECT_EQ(detector->calcCellIndex(bare), 84);

    CollisionNode* sweep = add({210, 70, 10, 10}, CollisionNode::wallSweep);
    EXPECT_EQ(detector->calcCellIndex(sweep), 21 + 6);
    objects.back()->move = {0, 20}; // the object came from row 0
    EXPECT_EQ(detector->calcCellIndex(sweep), 5 + 1);
}

TEST_F(QuadtreeTest, reportsEveryRelatedPairOnceAndOnlyThose) {
    addCrowd(150, CollisionNode::hitAreas);
    detector->update();
    Pairs eitherWay;
    for (const auto& [a, b] : reported) {
        eitherWay.emplace(a, b);
        eitherWay.emplace(b, a);
    }
    Pairs expected;
    for (const auto& a : nodes) {
        for (const auto& b : nodes) {
            if (a != b && related(a->getCellIndex(), b->getCellIndex())) expected.emplace(a->getOwner(), b->getOwner());
        }
    }
    EXPECT_TRUE(eitherWay == expected);

    reported.clear();
    for (const auto& node : nodes) detector->checkNode(node.get());
    EXPECT_TRUE(reported == expected);
}

TEST_F(QuadtreeTest, nodesThatMoveAreFoundWhereTheyAreAndRemovedOnesNowhere) {
    CollisionNode* still = add({10, 10, 20, 20}, CollisionNode::wallSweep);
    CollisionNode* moving = add({700, 10, 20, 20}, CollisionNode::wallSweep);
    detector->rebuildForPairs();
    detector->checkNode(still);
    EXPECT_TRUE(reported.empty());

    objects[1]->rect.origin.x = 30;
    detector->updateNodeCell(moving);
    detector->checkNode(still);
    EXPECT_EQ(reported, (Pairs{{objects[1], objects[0]}}));

    reported.clear();
    detector->removeNode(moving); // the node may be destroyed at once
    detector->checkNode(still);
    detector->rebuild();
    detector->checkNode(still);
    EXPECT_TRUE(reported.empty());
}

TEST_F(QuadtreeTest, threadsMayMoveAndAskForDifferentNodes) {
    addCrowd(200, CollisionNode::wallSweep);
    detector->init(layer, 3, false, [](CollisionNode* a, CollisionNode* b) { ASSERT_NE(a, b); });
    for (const auto& node : nodes) detector->addNode(node.get());
    detector->rebuild();
    const auto work = [this](size_t first) {
        for (int round = 0; round < 20; ++round) {
            for (size_t i = first; i < nodes.size(); i += 2) {
                objects[i]->rect.origin += {37, 23};
                detector->updateNodeCell(nodes[i].get());
                detector->checkNode(nodes[i].get());
            }
        }
    };
    std::thread other(work, 1);
    work(0);
    other.join();
}

TEST_F(QuadtreeTest, componentsRegisterWhileTheirOwnerRuns) {
    const RefPtr<ObjectStandIn> object = ObjectStandIn::create({10, 10, 20, 20});
    CollisionNode asking;
    asking.setCellIndex(0); // the whole layer
    const auto countFound = [&] {
        reported.clear();
        detector->rebuild();
        detector->checkNode(&asking);
        return reported.size();
    };
    const RefPtr<CollisionComponent> component = CollisionComponent::create(detector, CollisionNode::hitAreas);
    object->addComponent(component);
    EXPECT_EQ(countFound(), 0u);
    object->onEnter();
    object->onEnter();
    EXPECT_EQ(countFound(), 1u);
    EXPECT_EQ(component->getCollisionNode()->getOwner(), object.get());
    object->onExit();
    EXPECT_EQ(countFound(), 0u);
    EXPECT_EQ(component->getCollisionNode()->getOwner(), nullptr);
    EXPECT_NE(object->getComponent("CollisionComponent2"), nullptr);
    EXPECT_EQ(CollisionComponent::getComponentName(-1), "CollisionComponent?");
}

TEST_F(QuadtreeTest, clearsItselfWithALayerWhoseExitItHooked) {
    int exits = 0;
    detector = RefPtr<CollisionDetaction>::adopt(new CollisionDetaction);
    layer->setOnExitTransitionDidStartCallback([&] { ++exits; });
    detector->init(layer, 3, true, nullptr);
    CollisionNode* node = add({10, 10, 20, 20});
    layer->onExitTransitionDidStart();
    EXPECT_EQ(exits, 1);
    detector->updateNodeCell(node); // there are no cells any more
    detector->checkNode(node);
    layer->onExitTransitionDidStart();
    EXPECT_EQ(exits, 2) << "the layer has its own callback back";
}
