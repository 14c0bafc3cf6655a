// The address sanitizer brings an allocator of its own, so this test can't count there.
#ifndef __SANITIZE_ADDRESS__

#include "Allocations.h"
#include "animation/Animations.h"
#include "HeadlessGame.h"
#include "render/DrawNode.h"
#include "render/Label.h"
#include "render/ParticleSystemQuad.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"
#include "render/SpriteBatchNode.h"
#include "render/Texture2D.h"

#include <gtest/gtest.h>

using namespace cocos2d;

TEST(Allocation, aFrameInWhichNothingIsCreatedTakesNoMemory) {
    HeadlessGame game;
    Scene* scene = game.showScene();
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(nullptr, 0, Texture2D::PixelFormat::RGBA8888, 8, 8, Size(8, 8));

    SpriteBatchNode* batch = SpriteBatchNode::createWithTexture(texture);
    std::vector<Sprite*> sprites;
    for (int i = 0; i < 500; ++i) {
        sprites.push_back(Sprite::createWithTexture(texture));
        (i % 2 ? static_cast<Node*>(batch) : scene)->addChild(sprites.back());
    }
    scene->addChild(batch);
    DrawNode* shape = DrawNode::create();
    scene->addChild(shape);
    ParticleSystemQuad* particles = ParticleSystemQuad::createWithTotalParticles(100);
    particles->getEmitter().emissionRate = 1000;
    particles->getEmitter().life = 0.1f;
    particles->setTexture(texture);
    scene->addChild(particles);
    RenderTexture* target = RenderTexture::create(64, 64);
    scene->addChild(target);
    CustomCommand command;

    const TTFConfig font = {"/usr/share/fonts/truetype/liberation/LiberationSans-Regular.ttf", 20};
    const std::string texts[] = {"a text that is longer than", "another one"};
    Label* label = Label::createWithTTF(font, "");
    scene->addChild(label);

    const auto frame = [&](int i) {
        label->initWithTTF(font, texts[i % 2]);
        for (Sprite* sprite : sprites) sprite->setPosition(100 + i % 7, 100);
        sprites[0]->setGlobalZOrder(1);
        shape->clear();
        shape->drawSolidRect({0, 0}, {10, 10}, Color4F::WHITE);
        target->beginWithClear(0, 0, 0, 0);
        batch->visit();
        target->end();
        game.director->getRenderer()->addCommand(&command);
        game.turns(1);
    };
    for (int i = 0; i < 20; ++i) frame(i);
    allocations = 0;
    for (int i = 0; i < 20; ++i) frame(i);
    EXPECT_EQ(allocations, 0);
}

TEST(Allocation, animatedPlayersThatMoveTakeNoMemory) {
    HeadlessGame game;
    const std::string smooth = "'interpType': 2, 'offsetX': 3";
    const std::string members = "'frameList': " + listed({frame(7, smooth), frame(9, smooth), frame(4, smooth)}) +
                                ", 'timelineInfoList': " + listed({area(0, key(0, "0, 0, 9, 9"))});
    const std::string directions = "'directionList': " + listed({direction(members), direction(members)});
    const RefPtr<norv::Player> player = createPlayer("'motionList': " + listed({directions, directions}));
    const auto frames = [&] {
        for (int i = 0; i < 40; ++i) {
            player->play(1 + i / 10 % 2, 1 + i / 5 % 2, true, false);
            player->setPosition(static_cast<float>(i), 0);
            player->update(1 / 60.0f);
            EXPECT_EQ(player->areaQuads(0).size(), 1u);
            player->visit();
        }
    };
    frames();
    allocations = 0;
    frames();
    EXPECT_EQ(allocations, 0);
}

#endif
