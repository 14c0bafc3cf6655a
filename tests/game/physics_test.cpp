#include "graph/Layer.h"
#include "physics/PhysicsWorld.h"
#include "PlayedGame.h"

#include <gtest/gtest.h>

using namespace cocos2d;

TEST(GamePhysics, slowsBodiesDownByTheAirButNeverTurnsThemRound) {
    const TestFolder folder;
    PlayedGame game(folder.write("game/data/project.json", projectDocument()));
    ASSERT_TRUE(game.start());
    game.turns(1);
    GameManager* manager = GameManager::getInstance();
    // A disk of 48 units (1 m) round and of 2 kg at 10 m a second: it loses 10² × 1.225 / 2 × 0.05 × 1 × air / 2.
    const struct {
        float air, mass, velocity, slower;
    } cases[] = {{0, 2, 480, 480}, {1, 2, 480, 478.46875f}, {1, 2, -480, -478.46875f}, {1000, 0.01f, 480, 0}};
    for (const auto& [air, mass, velocity, slower] : cases) {
        Node* node = Node::create();
        PhysicsBody* body = PhysicsBody::create();
        body->addShape(PhysicsShapeCircle::create(48));
        body->setMass(mass);
        node->setPhysicsBody(body);
        manager->getCurrentLayer()->addChild(node);
        manager->getPhysicsWorld()->addBodies(node);
        body->setVelocity({velocity, 0});
        manager->setAirResistance(air);
        manager->updatePhysics(1 / 60.0f);
        EXPECT_NEAR(body->getVelocity().x, slower, 0.001) << air << " " << mass << " " << velocity;
        node->removeFromParent();
    }
}
