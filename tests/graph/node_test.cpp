#include "graph/Component.h"
#include "graph/Layer.h"
#include "graph/Node.h"
#include "HeadlessGame.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

// A node that writes down its life-cycle calls and draws.
class Witness : public Node {
public:
    Witness(std::string* events, const std::string& name) : mEvents(events) { setName(name); }
    static Witness* create(std::string* events, const std::string& name) {
        return autoreleaseIf(true, new Witness(events, name));
    }
    void update(float dt) override {
        *mEvents += getName() + "! ";
        if (onUpdate) onUpdate();
    }
    void onEnter() override {
        if (!isRunning()) *mEvents += "+" + getName() + " ";
        Node::onEnter();
    }
    void onExit() override {
        *mEvents += "-" + getName() + " ";
        Node::onExit();
    }
    void draw(Renderer*, const Mat4& transform, uint32_t) override {
        *mEvents += getName() + " ";
        drawnAt = transform.transformPoint({0, 0});
    }
    std::function<void()> onUpdate;
    Vec2 drawnAt;

private:
    std::string* const mEvents;
};

class CountingComponent : public Component {
public:
    void onEnter() override { entered += getOwner() != nullptr; }
    void onExit() override { ++exited; }
    int entered = 0, exited = 0;
};

} // namespace

TEST(Node, transformsPointsByItsFields) {
    HeadlessGame game;
    const struct {
        const char* title;
        std::function<void(Node&)> change;
        Vec2 point, expected;
    } cases[] = {
        {"moved",
         [](Node& n) {
             n.setPosition({7, 8});
         },
         {1, 2},
         {8, 10}},
        {"turned clockwise", [](Node& n) { n.setRotation(90); }, {0, 10}, {10, 0}},
        {"anchored",
         [](Node& n) {
             n.setAnchorPoint({0.5f, 1});
         },
         {0, 0},
         {-10, -10}},
        {"turned about its anchor",
         [](Node& n) {
             n.setAnchorPoint({0.5f, 0.5f});
             n.setPosition(100, 100);
             n.setRotation(90);
         },
         {20, 10},
         {105, 90}},
        {"scaled, then turned",
         [](Node& n) {
             n.setScale(2, 3);
             n.setRotation(-90);
         },
         {1, 1},
         {-3, 2}},
        {"turned over by a quaternion",
         [](Node& n) {
             n.setRotationQuat({0, 1, 0, 0});
             n.setPositionX(5);
         },
         {1, 2},
         {4, 2}},
    };
    for (const auto& [title, change, point, expected] : cases) {
        Node* parent = Node::create();
        Node* node = Node::create();
        parent->addChild(node);
        node->setContentSize({20, 10});
        change(*node);
        parent->setPosition(1000, 0);
        const Vec2 world = node->convertToWorldSpace(point);
        EXPECT_NEAR(world.x - 1000, expected.x, 1e-3) << title;
        EXPECT_NEAR(world.y, expected.y, 1e-3) << title;
        EXPECT_LT(node->convertToNodeSpace(world).distance(point), 1e-3) << title;
    }

    Layer* layer = Layer::create(); // a layer's anchor is only a pivot
    layer->setAnchorPoint({0.5f, 0.5f});
    layer->setScale(2);
    EXPECT_EQ(layer->getBoundingBox(), Rect(-160, -120, 640, 480));
}

TEST(Node, drawsByZThenArrival) {
    std::string events; // outlives the game, whose scene exits at the end
    HeadlessGame game;
    Node* root = Witness::create(&events, "root");
    const struct {
        const char* name;
        int z;
    } children[] = {{"a0", 0}, {"b-1", -1}, {"c0", 0}, {"d5", 5}, {"e0", 0}};
    for (const auto& [name, z] : children) root->addChild(Witness::create(&events, name), z);
    root->visit();
    EXPECT_EQ(events, "b-1 root a0 c0 e0 d5 ");

    events.clear();
    root->getChildByName("a0")->setLocalZOrder(5); // counts as newly added
    root->getChildByName("d5")->setVisible(false);
    root->getChildByName("d5")->addChild(Witness::create(&events, "hidden with its parent"));
    root->visit();
    EXPECT_EQ(events, "b-1 root c0 e0 a0 ");
}

TEST(Node, isDrawnByItsStoredFieldsWhateverItsGettersAnswer) {
    struct SpeaksForItsPlayer : Witness {
        using Witness::Witness;
        Vec2 getPosition() const override { return {500, 500}; }
        const Size& getContentSize() const override { return Size::ZERO; }
        bool isVisible() const override { return false; }
    };
    std::string events;
    HeadlessGame game;
    const auto node = RefPtr<Witness>::adopt(new SpeaksForItsPlayer(&events, "object"));
    node->Node::setPosition(3, 4);
    node->setContentSize({10, 10});
    node->setAnchorPoint({1, 0});
    node->visit(nullptr, Mat4::translation(10, 20), 0);
    EXPECT_EQ(node->drawnAt, Vec2(3, 24));
}

TEST(Node, childrenShowTheirShareOfACascadingOpacity) {
    HeadlessGame game;
    Node* parent = Node::create();
    Node* child = Node::create();
    Node* grandchild = Node::create();
    child->addChild(grandchild);
    child->setCascadeOpacityEnabled(true);
    parent->setOpacity(0);
    parent->addChild(child);
    EXPECT_EQ(child->getDisplayedOpacity(), 255) << "off by default";
    parent->setCascadeOpacityEnabled(true);
    EXPECT_EQ(grandchild->getDisplayedOpacity(), 0);
    parent->setOpacity(128);
    grandchild->setOpacity(128);
    EXPECT_EQ(grandchild->getDisplayedOpacity(), 64);
    EXPECT_EQ(grandchild->getOpacity(), 128);
    child->removeFromParent();
    EXPECT_EQ(child->getDisplayedOpacity(), 255);
}

// --- life ---

TEST(Node, enteringAgainReachesOnlyNewChildren) {
    std::string events;
    HeadlessGame game;
    Scene* scene = game.showScene();
    Node* canvas = Witness::create(&events, "canvas");
    scene->addChild(canvas);
    const RefPtr<Node> detached(Witness::create(&events, "new"));
    canvas->scheduleUpdate();
    detached->scheduleUpdate();
    auto component = RefPtr<CountingComponent>::adopt(new CountingComponent);
    detached->addComponent(component);
    game.turns(1);
    EXPECT_EQ(events, "+canvas canvas! canvas ") << "a node that has not entered rests";

    canvas->setRunning(false); // so that the child does not enter by itself
    canvas->addChild(detached);
    canvas->setRunning(true);
    events.clear();
    canvas->onEnter();
    canvas->onEnter();
    game.turns(1);
    EXPECT_EQ(events, "+new canvas! new! canvas new ");
    EXPECT_EQ(component->entered, 1);

    events.clear();
    detached->removeFromParent();
    game.turns(1);
    EXPECT_EQ(events, "-new canvas! canvas ");
    EXPECT_EQ(component->exited, 1);
}

TEST(Node, movesBetweenParentsUndisturbedWhileTheirRunningFlagsAreCleared) {
    std::string events;
    HeadlessGame game;
    Scene* scene = game.showScene();
    Node* object = Node::create();
    Node* layer = Node::create();
    scene->addChild(object);
    scene->addChild(layer);
    const RefPtr<Node> emitter(Witness::create(&events, "emitter"));
    object->addChild(emitter);
    emitter->scheduleUpdate();
    events.clear();

    object->setRunning(false);
    layer->setRunning(false);
    emitter->removeFromParentAndCleanup(false);
    layer->addChild(emitter);
    object->setRunning(true);
    layer->setRunning(true);
    game.turns(1);
    EXPECT_EQ(events, "emitter! emitter ");
}

TEST(Node, mayRemoveItselfAndOthersWhileItUpdates) {
    std::string events;
    HeadlessGame game;
    Scene* scene = game.showScene();
    auto* first = Witness::create(&events, "first");
    Node* second = Witness::create(&events, "second");
    for (Node* node : {static_cast<Node*>(first), second}) {
        scene->addChild(node);
        node->scheduleUpdate();
    }
    AutoreleasePool::getInstance().clear(); // only the scene holds the nodes from here on
    events.clear();
    first->onUpdate = [&events, first, scene] {
        scene->removeAllChildren();
        events += first->getName(); // the removed node still exists while it updates
    };
    game.turns(2);
    EXPECT_EQ(events, "first! -second -first first");
}

TEST(Node, runsAnUpdateFunctionThatMayReplaceItself) {
    HeadlessGame game;
    Node* node = Node::create();
    int calls = 0;
    EXPECT_FALSE(node->hasUpdateHandler());
    node->setUpdateHandler([&calls, node, text = std::string(100, 'x')](float) {
        node->setUpdateHandler(nullptr);
        calls += static_cast<int>(text.size());
    });
    EXPECT_TRUE(node->hasUpdateHandler());
    node->update(0);
    node->update(0);
    EXPECT_EQ(calls, 100);
}
