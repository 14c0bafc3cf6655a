#include "graph/Actions.h"
#include "HeadlessGame.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

// A running node and the names of the steps that were called.
struct Stage {
    HeadlessGame game;
    Scene* scene = game.showScene();
    Node* node = Node::create();
    std::string calls;
    Stage() { scene->addChild(node); }
    CallFunc* call(const char* name) {
        return CallFunc::create([this, name] { calls += name; });
    }
};

} // namespace

TEST(Actions, stepsWithoutLengthEndInTheSameTick) {
    Stage stage;
    stage.node->setOpacity(0);
    int opacityAtB = -1;
    stage.node->runAction(Sequence::create({DelayTime::create(0), stage.call("A"), FadeIn::create(0),
                                            CallFunc::create([&] { opacityAtB = stage.node->getOpacity(); })}));
    stage.game.turns(1);
    EXPECT_EQ(stage.calls, "A");
    EXPECT_EQ(opacityAtB, 255);
}

TEST(Actions, timeLeftOverGoesToTheNextStep) {
    Stage stage;
    stage.node->runAction(
        Sequence::create({DelayTime::create(1), stage.call("A"), MoveBy::create(2, {120, -60}),
                          Spawn::create({stage.call("B"), FadeTo::create(0.5f, 0)}), stage.call("C")}));
    stage.game.turns(60);
    EXPECT_EQ(stage.calls, "") << "the first step counts as 0 seconds";
    stage.game.turns(1);
    EXPECT_EQ(stage.calls, "A");
    stage.game.turns(60);
    EXPECT_NEAR(stage.node->getPosition().x, 60, 0.01);
    stage.game.turns(60);
    EXPECT_EQ(stage.node->getPosition(), Vec2(120, -60));
    EXPECT_EQ(stage.calls, "AB");
    stage.game.turns(15);
    EXPECT_NEAR(stage.node->getOpacity(), 128, 1);
    stage.game.turns(100);
    EXPECT_EQ(stage.calls, "ABC");
    EXPECT_EQ(stage.node->getOpacity(), 0);
}

TEST(Actions, aStepMayStopItsOwnNodeAndRunAnotherAction) {
    Stage stage;
    auto* restart = CallFunc::create([&] {
        stage.calls += "restart ";
        stage.node->stopAllActions();
        stage.node->runAction(stage.call("new"));
    });
    stage.node->runAction(Spawn::create({Sequence::create({restart, stage.call("old")}), stage.call("old")}));
    stage.node->runAction(stage.call("old"));
    stage.game.turns(1);
    EXPECT_EQ(stage.calls, "restart ") << "new actions take their first step in the next tick";
    stage.game.turns(2);
    EXPECT_EQ(stage.calls, "restart new");
}

TEST(Actions, endWithTheCleanUpOfTheirNodeAlsoFromInside) {
    Stage stage;
    stage.node->runAction(
        Sequence::create({CallFunc::create([&] { stage.node->removeFromParent(); }), stage.call("never")}));
    Node* other = Node::create();
    stage.scene->addChild(other);
    other->runAction(Sequence::create({DelayTime::create(0.1f), stage.call("never")}));
    AutoreleasePool::getInstance().clear(); // only the tree holds the nodes from here on
    stage.game.turns(2);
    other->removeFromParent();
    stage.game.turns(20);
    EXPECT_EQ(stage.calls, "");
}

TEST(Actions, runOnAnotherNodeAndAsACopy) {
    Stage stage;
    const RefPtr<Node> other(Node::create());
    auto* both = Spawn::create({MoveBy::create(0, {10, 0}), TargetedAction::create(other, MoveBy::create(0, {0, 5}))});
    stage.node->runAction(both->clone());
    stage.node->runAction(both);
    stage.game.turns(1);
    EXPECT_EQ(stage.node->getPosition(), Vec2(20, 0));
    EXPECT_EQ(other->getPosition(), Vec2(0, 10));
}
