#include "HeadlessGame.h"
#include "render/ParticleSystemQuad.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

RefPtr<ParticleSystemQuad> makeSystem(int total, float life) {
    RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::createWithTotalParticles(total);
    system->getEmitter().life = life;
    system->getEmitter().emissionRate = total / (life > 0 ? life : 1);
    return system;
}

} // namespace

TEST(Particles, areBornEvenlyAndNeverMoreThanTheTotal) {
    const auto system = makeSystem(50, 1);
    for (int i = 0; i < 50; ++i) system->update(1 / 50.0f);
    EXPECT_GE(system->getParticleCount(), 49);
    std::vector<float> ages;
    for (int i = 0; i < system->getParticleCount(); ++i) ages.push_back(1 - system->getParticle(i).timeToLive);
    std::sort(ages.begin(), ages.end());
    for (size_t i = 1; i < ages.size(); ++i) EXPECT_NEAR(ages[i] - ages[i - 1], 1 / 50.0f, 0.001f);
    for (int i = 0; i < 500; ++i) {
        system->update(1 / 50.0f);
        EXPECT_LE(system->getParticleCount(), 50);
        EXPECT_GE(system->getParticleCount(), 49);
    }
}

TEST(Particles, allOfThemCanBeBornInOneTinyStep) {
    for (int total : {1, 7, 250, 20000}) {
        const auto system = makeSystem(total, 1);
        system->update(0);
        EXPECT_EQ(system->getParticleCount(), 0);
        system->getEmitter().emissionRate = total / 0.00001f;
        system->update(0.00001f);
        EXPECT_EQ(system->getParticleCount(), total);
    }
}

TEST(Particles, endWithTheirSystem) {
    HeadlessGame game;
    Scene* scene = game.showScene();
    const auto system = makeSystem(10, 0.5f);
    system->getEmitter().duration = 1;
    system->setAutoRemoveOnFinish(true);
    scene->addChild(system);
    game.turns(60);
    EXPECT_GT(system->getParticleCount(), 0);
    game.turns(5);
    EXPECT_FALSE(system->isActive());
    EXPECT_FALSE(system->isFinish());
    game.turns(40);
    EXPECT_TRUE(system->isFinish());
    EXPECT_EQ(system->getParent(), nullptr);

    EXPECT_EQ(ParticleSystemQuad::createWithTotalParticles(-1), nullptr);
    EXPECT_EQ(ParticleSystemQuad::createWithTotalParticles(1000000)->getTotalParticles(), 20000);
}

TEST(Particles, followTheirForces) {
    const auto system = makeSystem(1, 10);
    ParticleEmitter& emitter = system->getEmitter();
    emitter.emissionRate = 1000;
    emitter.angle = 90;
    emitter.speed = 100;
    emitter.gravity = {50, 0};
    emitter.endSpin = 100;
    emitter.endSpinRelative = true;
    emitter.startSpin = 20;
    system->setPosition(7, 0);
    for (int i = 0; i < 100; ++i) system->update(0.01f);
    system->setPosition(1000, 0); // living particles stay behind
    const ParticleState& particle = system->getParticle(0);
    EXPECT_EQ(particle.startPosition, Vec2(7, 0));
    EXPECT_NEAR(particle.position.y, 100, 0.01f);
    EXPECT_NEAR(particle.position.x, 25, 0.5f); // half of acceleration × time²
    EXPECT_NEAR(particle.rotation, 30, 0.01f);  // a tenth of the way from 20 to 120

    system->resetSystem();
    emitter.mode = ParticleMode::RADIUS;
    emitter.angle = 0;
    emitter.rotatePerSecond = 90;
    emitter.startRadius = 10;
    emitter.endRadius = 110;
    for (int i = 0; i < 100; ++i) system->update(0.01f);
    EXPECT_NEAR(system->getParticle(0).position.x, 0, 0.01f);
    EXPECT_NEAR(system->getParticle(0).position.y, -20, 0.01f);
}

TEST(Particles, theSameSeedGivesTheSameParticles) {
    const auto lastPlace = [](int seed) {
        const auto system = makeSystem(20, 1);
        system->getEmitter().speed = 10;
        system->getEmitter().angleVariance = 180;
        system->seed(seed);
        for (int i = 0; i < 30; ++i) system->update(1 / 60.0f);
        return system->getParticle(system->getParticleCount() - 1).position;
    };
    EXPECT_EQ(lastPlace(3), lastPlace(3));
    EXPECT_NE(lastPlace(3), lastPlace(4));
}
