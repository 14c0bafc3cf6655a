#include "base/Director.h"
#include "graph/Node.h"
#include "physics/PhysicsContact.h"
#include "physics/PhysicsJoint.h"
#include "physics/PhysicsWorld.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>

using namespace cocos2d;

namespace {

constexpr float stepLength = 1 / 60.0f;
constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();

// A running root node with a world of its own, whose contacts are recorded.
class Physics : public testing::Test {
protected:
    Physics() {
        root->onEnter();
        Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, root);
    }
    ~Physics() override {
        root->onExit();
        root->cleanup();
        AutoreleasePool::getInstance().clear();
    }

    PhysicsBody* add(PhysicsShape* shape, const Vec2& position, bool dynamic = true, int group = 0) {
        Node* node = Node::create();
        node->setPosition(position);
        PhysicsBody* body = PhysicsBody::create();
        body->addShape(shape);
        body->setDynamic(dynamic);
        body->setGroup(group);
        node->setPhysicsBody(body);
        root->addChild(node);
        world->addBodies(root);
        return body;
    }
    PhysicsBody* addBox(const Vec2& position, bool dynamic = true, int group = 0) {
        return add(PhysicsShapeBox::create({20, 20}), position, dynamic, group);
    }
    void run(int steps) {
        for (int i = 0; i < steps; ++i) world->step(stepLength);
    }

    RefPtr<Node> root = Node::create();
    RefPtr<PhysicsWorld> world = PhysicsWorld::create();
    RefPtr<EventListenerPhysicsContact> listener = EventListenerPhysicsContact::create();
};

TEST_F(Physics, nodeAndBodyShareTheirPlace) {
    PhysicsBody* body = addBox({100, 100});
    Node* node = body->getNode();
    node->setContentSize({40, 20}); // the anchor is the lower left corner
    EXPECT_EQ(body->getPosition(), Vec2(120, 110));

    body->setVelocity({60, 0});
    run(60);
    EXPECT_NEAR(node->getPosition().x, 160, 0.01);
    EXPECT_EQ(node->getPosition().y, 100);

    node->setPosition(0, 0);
    node->setRotation(90);
    run(1);
    EXPECT_NEAR(node->getPosition().x, 1, 0.01);
    Vec2 right = body->convertToWorldSpace({10, 0}) - body->getPosition();
    EXPECT_NEAR(right.y, -10, 0.001); // clockwise
}

TEST_F(Physics, gravityPullsOnlyBodiesThatFeelIt) {
    PhysicsBody* falls = addBox({0, 0});
    PhysicsBody* floats = addBox({100, 0});
    floats->setGravityEnabled(false);
    world->setGravity({0, -480});
    run(60);
    EXPECT_NEAR(falls->getVelocity().y, -480, 3.1); // it sets in a hundredth of a second late
    EXPECT_NEAR(falls->getNode()->getPosition().y, -240, 5);
    EXPECT_EQ(floats->getNode()->getPosition(), Vec2(100, 0));
}

TEST_F(Physics, aBlowStopsABodyThatDoesNotBounce) {
    add(PhysicsShapeBox::create({20, 400}), {110, 0}, false);
    for (const float radius : {4, 8, 16}) {
        for (int speed = 300; speed <= 1500; speed += 50) { // many short steps until the blow, longer ones after it
            PhysicsBody* ball = add(PhysicsShapeCircle::create(radius, {1, 0, 0.5f}), {0, 0});
            ball->setVelocity({static_cast<float>(speed), 0});
            run(30);
            EXPECT_NEAR(ball->getPosition().x, 100 - radius, 2) << radius << " at " << speed;
            ball->getNode()->removeFromParent();
        }
    }
}

TEST_F(Physics, swiftBodiesStrikeThinOnes) {
    for (const float approach : {0, -600}) { // the board's own speed
        for (int speed = 900; speed <= 5700; speed += 150) {
            PhysicsBody* board = add(PhysicsShapeBox::create({8, 80}), {300, 0});
            PhysicsBody* ball = add(PhysicsShapeCircle::create(4), {0, 0});
            board->setVelocity({approach, 0});
            ball->setVelocity({static_cast<float>(speed), 0});
            run(40);
            EXPECT_GT(board->getVelocity().x, approach + 10) << speed;
            EXPECT_LT(ball->getPosition().x, board->getPosition().x) << speed;
            root->removeAllChildren();
        }
    }
}

TEST_F(Physics, swiftBodiesFlyOnBehindOneAnother) {
    PhysicsBody* last = addBox({0, 0});
    PhysicsBody* first = addBox({22, 0});
    for (PhysicsBody* body : {first, last}) body->setVelocity({3000, 0});
    run(10);
    EXPECT_NEAR(last->getPosition().x, 500, 1);
    EXPECT_NEAR(first->getPosition().x, 522, 1);
}

TEST_F(Physics, swiftBodiesLoseNoWayAtThoseOfTheirGroup) {
    listener->onContactBegin = [](PhysicsContact&) { return false; };
    PhysicsBody* ball = add(PhysicsShapeCircle::create(4), {0, 0});
    ball->setTag(4);
    for (int i = 1; i <= 15; ++i) add(PhysicsShapeBox::create({8, 80}), {30.0f * i, 0})->setTag(6);
    ball->setVelocity({3000, 0});
    run(10);
    EXPECT_NEAR(ball->getPosition().x, 500, 1);
}

TEST_F(Physics, masksDecideWhichBodiesMeet) {
    struct {
        int categoryA, maskA, categoryB, maskB;
        bool meets;
    } const cases[] = {{1, 1, 1, 1, true},  {1, 1, 2, 2, false}, {1, 2, 2, 1, true},
                       {1, 2, 2, 4, false}, {3, 2, 2, 1, true},  {1 << 31, 1 << 31, -1, -1, true}};
    for (auto& row : cases) {
        int asked = 0;
        listener->onContactBegin = [&](PhysicsContact&) { return ++asked, true; };
        PhysicsBody* a = addBox({0, 0});
        PhysicsBody* b = addBox({15, 0});
        a->setCategoryBitmask(row.categoryA);
        a->setCollisionBitmask(row.maskA);
        b->setCategoryBitmask(row.categoryB);
        b->setCollisionBitmask(row.maskB);
        run(30);
        EXPECT_EQ(asked, row.meets) << row.categoryA << " " << row.maskA << " " << row.categoryB << " " << row.maskB;
        EXPECT_EQ(b->getPosition().x > 15, row.meets);
        root->removeAllChildren();
        run(1);
    }
}

TEST_F(Physics, aRefusedPairIsAskedAgainOnlyAfterParting) {
    int asked = 0, parted = 0;
    listener->onContactBegin = [&](PhysicsContact&) { return ++asked, false; };
    listener->onContactSeparate = [&](PhysicsContact&) { ++parted; };
    addBox({0, 0}, false);
    PhysicsBody* guest = addBox({5, 0});
    run(20);
    EXPECT_EQ(guest->getPosition(), Vec2(5, 0));
    EXPECT_EQ(asked, 1);
    guest->getNode()->setPosition(500, 0);
    run(20);
    EXPECT_EQ(parted, 1);
    guest->getNode()->setPosition(5, 0);
    run(20);
    EXPECT_EQ(asked, 2);
}

TEST_F(Physics, theNormalPointsFromTheLowerGroupForAllShapes) {
    for (PhysicsShape* shape :
         std::initializer_list<PhysicsShape*>{PhysicsShapeCircle::create(10), PhysicsShapeBox::create({20, 20}),
                                              PhysicsShapePolygon::create({{-10, -10}, {10, -10}, {10, 10}, {-10, 10}}),
                                              PhysicsShapeEdgeSegment::create({-9, -10}, {-9, 10})}) {
        PhysicsBody* part = add(shape, {18, 0}, true, 2);
        PhysicsBody* object = addBox({0, 0}, true, 1);
        int contacts = 0;
        listener->onContactBegin = [&](PhysicsContact& contact) {
            ++contacts;
            EXPECT_EQ(contact.getShapeA()->getBody(), object);
            EXPECT_EQ(contact.getShapeB()->getBody(), part);
            EXPECT_NEAR(contact.getNormal().x, 1, 0.001) << "kind " << static_cast<int>(shape->getType());
            return true;
        };
        run(1);
        EXPECT_EQ(contacts, 1);
        root->removeAllChildren();
    }
}

TEST_F(Physics, contactHandlersMayChangeEverything) {
    PhysicsBody* hero = addBox({0, 0});
    for (int i = 0; i < 6; ++i) addBox({12.0f * (i % 2), 10.0f * i});
    int parted = 0;
    listener->onContactBegin = [&](PhysicsContact& contact) {
        for (PhysicsShape* shape : {contact.getShapeA(), contact.getShapeB()}) {
            PhysicsBody* body = shape->getBody();
            EXPECT_TRUE(body->getNode()) << "asked about a body that has left";
            if (body != hero && body->getNode()) body->getNode()->removeFromParent();
        }
        hero->removeAllShapes();
        hero->addShape(PhysicsShapeBox::create({20, 20}));
        addBox({5, 5});
        return true;
    };
    listener->onContactSeparate = [&](PhysicsContact&) {
        ++parted;
        hero->removeAllShapes();
        hero->addShape(PhysicsShapeCircle::create(10));
        hero->setEnabled(parted % 2);
    };
    for (int i = 0; i < 20; ++i) {
        run(1);
        AutoreleasePool::getInstance().clear();
    }
    EXPECT_GT(parted, 0);
}

TEST_F(Physics, valuesThatAreNoNumbersChangeNothing) {
    PhysicsBody* body = addBox({0, 0});
    body->setVelocity({60, 0});
    body->setMass(2);
    body->setVelocity({notANumber, 0});
    body->setAngularVelocity(INFINITY);
    body->setMass(notANumber);
    body->setMoment(INFINITY);
    body->applyImpulse({INFINITY, 0});
    body->addShape(PhysicsShapeBox::create({notANumber, 10}));
    body->addShape(PhysicsShapeBox::create({0, 10}));
    body->addShape(PhysicsShapePolygon::create({{0, 0}, {5, 5}, {10, 10}}));
    body->getNode()->setPosition(notANumber, 0);
    world->setGravity({0, notANumber});
    world->step(notANumber);
    EXPECT_EQ(body->getVelocity(), Vec2(60, 0));
    EXPECT_EQ(body->getMass(), 2);
    EXPECT_EQ(body->getShapes().size(), 1u);
    run(60);
    EXPECT_NEAR(body->getPosition().x, 60, 0.01);
}

TEST_F(Physics, extremeValuesOfGamesKeepTheWorldRunning) {
    PhysicsBody* heavy = addBox({0, 0});
    PhysicsBody* heavier = addBox({5, 0});
    PhysicsBody* light = addBox({0, 10});
    heavy->setMass(PHYSICS_INFINITY);
    heavier->setMass(PHYSICS_INFINITY);
    heavier->setRotationEnabled(false);
    light->setMass(0);
    PhysicsBody* bouncy = add(PhysicsShapeBox::create({20, 20}, {PHYSICS_INFINITY, 50, 1e30f}), {10, 10});
    world->addJoint(PhysicsJointSpring::create(light, bouncy, {3, 0}, {0, 3}, 1000, 1e12f, 1e12f));
    world->addJoint(PhysicsJointSpring::create(light, heavy, {3, 0}, {0, 3}, 1000, 1e30f, 0));
    world->setGravity({0, -1e20f});
    run(300);
    for (PhysicsBody* body : {heavy, heavier, light, bouncy}) EXPECT_TRUE(std::isfinite(body->getPosition().length()));
}

TEST_F(Physics, aStepOfNoLengthMovesNothing) {
    PhysicsBody* body = addBox({0, 0});
    body->setVelocity({60, 0});
    world->step(0);
    EXPECT_EQ(body->getPosition(), Vec2(0, 0));
}

TEST_F(Physics, massFollowsFromTheShapesUntilItIsSet) {
    PhysicsBody* body = add(PhysicsShapeBox::create({10, 20}, {0.5f, 0, 0}), {0, 0});
    EXPECT_FLOAT_EQ(body->getMass(), 100);
    EXPECT_NEAR(body->getMoment(), 100 * (10 * 10 + 20 * 20) / 12.0, 0.01);
    body->setMass(7);
    body->addShape(PhysicsShapeCircle::create(5));
    EXPECT_EQ(body->getMass(), 7);
}

TEST_F(Physics, disabledBodiesRestInTheirWorld) {
    PhysicsBody* body = addBox({0, 0});
    body->setVelocity({60, 0});
    run(1);
    body->setEnabled(false);
    run(60);
    EXPECT_NEAR(body->getPosition().x, 1, 0.01);
    EXPECT_EQ(body->getWorld(), world);
    body->setEnabled(true);
    run(59);
    EXPECT_NEAR(body->getPosition().x, 60, 0.01);
}

TEST_F(Physics, bodiesOutliveTheirWorldAndJoinTheNext) {
    RefPtr<PhysicsBody> body = addBox({0, 0});
    addBox({5, 0});
    run(1);
    world = PhysicsWorld::create();
    AutoreleasePool::getInstance().clear();
    EXPECT_EQ(body->getWorld(), nullptr);
    world->addBodies(root);
    EXPECT_EQ(body->getWorld(), world);
    EXPECT_EQ(world->getAllBodies().size(), 2u);

    RefPtr<PhysicsWorld> other = PhysicsWorld::create(); // while the first, which never steps again, lives on
    run(1);
    body->leaveWorld();
    other->addBodies(root);
    body->setVelocity({60, 0});
    for (int i = 0; i < 60; ++i) other->step(stepLength);
    EXPECT_GT(body->getPosition().x, 50);
    EXPECT_EQ(world->getAllBodies().size(), 1u);
    root->removeAllChildren();
    EXPECT_EQ(body->getWorld(), nullptr);
    EXPECT_EQ(body->getNode(), nullptr);
}

TEST_F(Physics, aWorldThatIsNeverSteppedForgetsBodiesThatLeft) {
    const std::array<RefPtr<PhysicsBody>, 2> gone = {addBox({0, 0}, false), addBox({50, 0}, false)};
    root->removeAllChildren();
    addBox({0, 0}, false);
    AutoreleasePool::getInstance().clear();
    for (const auto& body : gone) EXPECT_EQ(body->getReferenceCount(), 1u);
}

TEST_F(Physics, aPivotHoldsAndAMotorTurns) {
    PhysicsBody* anchor = addBox({0, 0}, false);
    PhysicsBody* wheel = addBox({0, 0});
    world->setGravity({0, -480});
    auto* pivot = PhysicsJointPivot::create(anchor, wheel, {0, 0});
    auto* motor = PhysicsJointMotor::create(anchor, wheel, 2 * 3.14159265f);
    pivot->setCollisionEnabled(false);
    world->addJoint(pivot);
    world->addJoint(motor);
    run(15);
    EXPECT_NEAR(wheel->getNode()->getRotation(), -90, 8); // a quarter turn, counter-clockwise
    EXPECT_NEAR(wheel->getPosition().length(), 0, 0.5);

    anchor->getNode()->removeFromParent();
    EXPECT_EQ(pivot->getWorld(), nullptr);
    run(30);
    EXPECT_LT(wheel->getPosition().y, -40);
}

TEST_F(Physics, aSpringSettlesAndALockKeepsTheAngle) {
    PhysicsBody* anchor = addBox({0, 0}, false);
    PhysicsBody* weight = addBox({60, 0});
    world->addJoint(PhysicsJointSpring::create(anchor, weight, {0, 0}, {0, 0}, 100, 5000, 200));
    world->addJoint(PhysicsJointAngleLock::create(anchor, weight));
    weight->setAngularVelocity(5);
    run(300);
    EXPECT_NEAR(weight->getPosition().x, 100, 1);
    EXPECT_NEAR(weight->getNode()->getRotation(), 0, 1);
}

TEST_F(Physics, jointsBetweenEndsThatNeverMoveAreHarmless) {
    PhysicsBody* a = addBox({0, 0}, false);
    PhysicsBody* b = addBox({50, 0}, false);
    PhysicsBody* stiff = addBox({100, 0});
    stiff->setRotationEnabled(false);
    world->addJoint(PhysicsJointPivot::create(a, b, {25, 0}));
    world->addJoint(PhysicsJointMotor::create(a, stiff, 1));
    world->addJoint(PhysicsJointAngleLock::create(b, stiff));
    run(10);
    EXPECT_EQ(stiff->getPosition(), Vec2(100, 0));
}

} // namespace
