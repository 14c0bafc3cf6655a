#include "HeadlessGame.h"
#include "render/GLProgram.h"
#include "render/GLProgramState.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"
#include "render/SpriteBatchNode.h"
#include "render/Texture2D.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

RefPtr<Texture2D> makeTexture(int width = 32, int height = 32) {
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(nullptr, 0, Texture2D::PixelFormat::RGBA8888, width, height, Size(width, height));
    return texture;
}

Renderer::Stats draw(HeadlessGame& game, Node* node) {
    node->visit(game.director->getRenderer(), Mat4::IDENTITY, 0);
    game.director->getRenderer()->render();
    return game.director->getRenderer()->getStats();
}

} // namespace

TEST(Renderer, neighboursWithTheSameMaterialAreOneDrawCall) {
    HeadlessGame game;
    const RefPtr<Texture2D> textures[] = {makeTexture(), makeTexture()};
    GLProgram* program = GLProgram::createWithByteArrays("", "");
    GLProgramState* states[] = {GLProgramState::create(program), GLProgramState::create(program)};
    const struct {
        const char* title;
        std::function<void(Sprite*, int)> change;
        int drawCalls, culled;
    } cases[] = {
        {"one texture", [](Sprite*, int) {}, 1, 0},
        {"two textures in turn", [&](Sprite* sprite, int i) { sprite->setTexture(textures[i % 2]); }, 1000, 0},
        {"two blend functions, one after the other",
         [](Sprite* sprite, int i) { sprite->setBlendFunc(i < 500 ? sprite->getBlendFunc() : BlendFunc::ADDITIVE); }, 2,
         0},
        {"a shared program state", [&](Sprite* sprite, int) { sprite->setGLProgramState(states[0]); }, 1, 0},
        {"a program state of its own for one",
         [&](Sprite* sprite, int i) { sprite->setGLProgramState(states[i == 500]); }, 3, 0},
        {"half of them outside", [](Sprite* sprite, int i) { sprite->setPosition(i % 2 ? 400 : 100, 100); }, 1, 500},
    };
    for (const auto& [title, change, drawCalls, culled] : cases) {
        Node* root = Node::create();
        for (int i = 0; i < 1000; ++i) {
            Sprite* sprite = Sprite::createWithTexture(textures[0]);
            change(sprite, i);
            root->addChild(sprite);
        }
        const Renderer::Stats stats = draw(game, root);
        EXPECT_EQ(stats.drawCalls, drawCalls) << title;
        EXPECT_EQ(stats.culledNodes, culled) << title;
        EXPECT_EQ(stats.triangles, 2 * (1000 - culled)) << title;
    }
}

TEST(Renderer, queuedObjectsMayBeReleasedBeforeTheyAreDrawn) {
    HeadlessGame game;
    Renderer* renderer = game.director->getRenderer();
    auto target = RefPtr<RenderTexture>(RenderTexture::create(16, 16));
    auto batch = RefPtr<SpriteBatchNode>(SpriteBatchNode::createWithTexture(makeTexture()));
    batch->addChild(Sprite::createWithTexture(batch->getTexture()));
    auto gone = std::make_unique<CustomCommand>();
    CustomCommand stays;
    target->begin();
    batch->visit(renderer, Mat4::IDENTITY, 0);
    renderer->addCommand(gone.get());
    renderer->addCommand(&stays);
    renderer->addCommand(&stays);
    target->end();
    gone = nullptr;
    target = nullptr;
    batch = nullptr;
    AutoreleasePool::getInstance().clear();
    renderer->render();
    EXPECT_EQ(renderer->getStats().customCommands, 2);
    EXPECT_EQ(renderer->getStats().drawCalls, 1);
}

TEST(RenderTexture, cullsByItsOwnSizeAndRefusesImpossibleOnes) {
    HeadlessGame game;
    RenderTexture* target = RenderTexture::create(1000, 100);
    Sprite* sprite = Sprite::createWithTexture(makeTexture());
    sprite->setPosition(900, 50); // outside the window
    target->beginWithClear(0, 0, 0, 0);
    sprite->visit();
    target->end();
    sprite->visit();
    game.director->getRenderer()->render();
    EXPECT_EQ(game.director->getRenderer()->getStats().drawCalls, 1);
    EXPECT_EQ(game.director->getRenderer()->getStats().culledNodes, 1);

    for (const auto& [width, height] : {std::pair(0, 10), {10, -1}, {100000, 10}}) {
        EXPECT_EQ(RenderTexture::create(width, height), nullptr) << width << " x " << height;
    }
}

TEST(Sprite, aTextureRectangleSetsTheSizeAndAnOwnSizeStretches) {
    HeadlessGame game;
    Sprite* sprite = Sprite::createWithTexture(makeTexture());
    sprite->setContentSize({64, 64});
    EXPECT_EQ(sprite->getTextureRect(), Rect(0, 0, 32, 32));
    sprite->setTextureRect({0, 0, 16, 8});
    EXPECT_EQ(sprite->getContentSize(), Size(16, 8));
    EXPECT_EQ(Sprite::create("no such picture.png"), nullptr);

    Sprite* empty = Sprite::create();
    EXPECT_EQ(draw(game, empty).drawCalls, 0);
    empty->setTexture(makeTexture());
    EXPECT_EQ(empty->getContentSize(), Size(32, 32));
}

TEST(SpriteBatchNode, uploadsOnlyChangedQuadsAndDrawsOnlyVisibleOnes) {
    HeadlessGame game;
    SpriteBatchNode* batch = SpriteBatchNode::createWithTexture(makeTexture());
    std::vector<Sprite*> tiles;
    for (int i = 0; i < 10000; ++i) { // 1,000 columns of 10, as a map is stored
        tiles.push_back(Sprite::createWithTexture(batch->getTexture()));
        tiles.back()->setPosition((i / 10) * 32, (i % 10) * 32);
        batch->addChild(tiles.back());
    }
    batch->setPosition(-16000, 0);
    draw(game, batch);
    EXPECT_EQ(batch->getUploadedQuads(), 10000);

    const Renderer::Stats stats = draw(game, batch);
    EXPECT_EQ(batch->getUploadedQuads(), 0);
    EXPECT_LE(stats.drawCalls, 3);
    EXPECT_LE(stats.triangles, 2 * 3 * 256);
    EXPECT_GE(stats.triangles, 2 * 10 * 10); // so many lie in the view, which is ten columns wide

    tiles[5000]->setTextureRect({0, 0, 16, 16});
    draw(game, batch);
    EXPECT_EQ(batch->getUploadedQuads(), 1);
}

TEST(SpriteBatchNode, spritesLeaveAndComeBackAtAnyMoment) {
    HeadlessGame game;
    RefPtr<SpriteBatchNode> batch = SpriteBatchNode::createWithTexture(makeTexture());
    const RefPtr<Sprite> tile = Sprite::createWithTexture(batch->getTexture());
    Sprite* piece = Sprite::createWithTexture(batch->getTexture());
    tile->addChild(piece);
    batch->addChild(tile);
    batch->addChild(Sprite::createWithTexture(batch->getTexture()));
    batch->addPhysicsChild(tile);
    EXPECT_EQ(draw(game, batch).triangles, 6);

    tile->removeFromParent();
    tile->setPosition(5, 5);
    EXPECT_TRUE(batch->getPhysicsChildren().empty());
    EXPECT_EQ(draw(game, batch).triangles, 2);

    batch->addChild(tile, -1);
    EXPECT_EQ(draw(game, batch).triangles, 6);
    piece->removeFromParent();
    EXPECT_EQ(draw(game, batch).triangles, 4);
    AutoreleasePool::getInstance().clear(); // destroys `piece`
    batch->removeAllChildren();
    EXPECT_EQ(draw(game, batch).triangles, 0);

    batch->addChild(tile);
    draw(game, batch);
    batch = nullptr;
    tile->setPosition(6, 6); // a sprite may change after its batch is gone
}
