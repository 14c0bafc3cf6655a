#include "render/ParticleSystemQuad.h"
#include "render/Sprite.h"
#include "window/Window.h"

#include <gtest/gtest.h>

using namespace cocos2d;

TEST(Scene, aMovingSpriteStandsWhereSixtyTurnsTakeIt) {
    Director* director = openWindow();
    director->setAnimationInterval(1 / 120.0f);
    Scene* scene = Scene::create();
    Sprite* sprite = Sprite::create(FIXTURES "three_by_two.png");
    ASSERT_NE(sprite, nullptr);
    sprite->getTexture()->setAliasTexParameters();
    sprite->setScale(4);
    sprite->setPosition(10, 20);
    int steps = 0;
    sprite->setUpdateHandler([&](float) {
        sprite->setPosition(sprite->getPosition() + Vec2(0.5f, 0.25f));
        ++steps;
    });
    sprite->scheduleUpdate();
    scene->addChild(sprite);
    director->runWithScene(scene);
    while (steps < 60) director->mainLoop();
    EXPECT_TRUE(drawn(scene).looksLike("moving_sprite.png", 0));
}

TEST(Particles, changeTheirColourOverTheirLife) {
    const struct {
        float middlePercent, age;
        Color3B color;
    } cases[] = {
        {50, 0.25f, {128, 128, 0}}, {50, 0.5f, {0, 255, 0}},  {50, 0.75f, {0, 128, 128}},
        {0, 0.01f, {0, 252, 3}},    {0, 0.5f, {0, 128, 128}}, {100, 0.5f, {128, 128, 0}},
    };
    for (const auto& [middlePercent, age, color] : cases) {
        RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::createWithTotalParticles(1);
        system->setTexture(plainTexture(Color4B::WHITE));
        ParticleEmitter& emitter = system->getEmitter();
        emitter.emissionRate = 1000;
        emitter.startSize = emitter.endSize = 20;
        emitter.startColor = {1, 0, 0, 1};
        emitter.middleColor = {0, 1, 0, 1};
        emitter.endColor = {0, 0, 1, 1};
        emitter.middlePercent = middlePercent;
        system->setPosition(20, 20);
        system->update(age);
        const Color4B seen = drawn(system).at(20, 20);
        EXPECT_NEAR(seen.r, color.r, 2) << middlePercent << " % at " << age;
        EXPECT_NEAR(seen.g, color.g, 2) << middlePercent << " % at " << age;
        EXPECT_NEAR(seen.b, color.b, 2) << middlePercent << " % at " << age;
    }
}
