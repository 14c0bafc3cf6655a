#include "Allocations.h"
#include "graph/Actions.h"
#include "graph/Layer.h"
#include "HeadlessGame.h"
#include "render/Renderer.h"
#include "render/Sprite.h"
#include "render/Texture2D.h"

#include <gtest/gtest.h>

using namespace cocos2d;

TEST(Frame, inWhichNothingIsMadeAllocatesNothingAndDrawsOneTextureAtOnce) {
    HeadlessGame game;
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    const std::vector<uint32_t> pixels(16 * 16, ~0u);
    texture->initWithData(pixels.data(), pixels.size() * 4, Texture2D::PixelFormat::RGBA8888, 16, 16, {16, 16});

    struct Mover : Node {
        void update(float dt) override {
            for (const auto& child : getChildren()) {
                child->setPositionX(child->getPositionX() + 60 * dt);
                child->setRotation(child->getRotation() + 1);
            }
        }
    };
    Scene* scene = Scene::create();
    const auto mover = RefPtr<Mover>::adopt(new Mover);
    scene->addChild(mover);
    mover->scheduleUpdate();
    for (int i = 0; i < 1000; ++i) {
        Sprite* sprite = Sprite::createWithTexture(texture);
        sprite->setPosition(i % 100, i % 240);
        sprite->runAction(FadeTo::create(10, 0));
        mover->addChild(sprite, i % 7);
    }
    game.director->runWithScene(scene);
    game.turns(10);

    const size_t before = allocations;
    game.turns(60);
    EXPECT_EQ(allocations - before, 0u);
    EXPECT_EQ(game.director->getRenderer()->getStats().drawCalls, 1);
    EXPECT_EQ(game.director->getRenderer()->getStats().triangles, 2000);
}
