#include "graph/Layer.h"
#include "render/Camera.h"
#include "render/ClippingRectangleNode.h"
#include "render/DrawNode.h"
#include "render/GLProgram.h"
#include "render/GLProgramState.h"
#include "render/Graphics.h"
#include "render/Image.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"
#include "render/SpriteBatchNode.h"
#include "window/Window.h"

#include <GL/glew.h>
#include <gtest/gtest.h>
#include <ostream>
#include <random>

using namespace cocos2d;

namespace cocos2d {
std::ostream& operator<<(std::ostream& stream, const Color4B& color) {
    return stream << "(" << int(color.r) << ", " << int(color.g) << ", " << int(color.b) << ")";
}
} // namespace cocos2d

namespace {

const Color4B BLACK(0, 0, 0, 255), RED(255, 0, 0, 255), GREEN(0, 255, 0, 255), BLUE(0, 0, 255, 255);

// A rectangle of one colour; x and y are its lower left corner.
Sprite* box(const Color4B& color, float x, float y, float width, float height) {
    Sprite* sprite = Sprite::createWithTexture(plainTexture(color));
    sprite->setAnchorPoint({0, 0});
    sprite->setPosition(x, y);
    sprite->setContentSize({width, height});
    return sprite;
}

} // namespace

TEST(Drawing, aPictureStandsUprightAndShowsItsRectangle) {
    // The texture's upper row is red and green, its lower row blue and white.
    const Color4B texels[] = {RED, GREEN, BLUE, Color4B::WHITE};
    openWindow();
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(texels, sizeof texels, Texture2D::PixelFormat::RGBA8888, 2, 2, Size(2, 2));
    texture->setAliasTexParameters();

    Sprite* sprite = Sprite::createWithTexture(texture);
    sprite->setPosition(20, 20);
    sprite->setScale(10);
    Picture picture = drawn(sprite);
    EXPECT_EQ(picture.at(11, 29), RED);
    EXPECT_EQ(picture.at(29, 29), GREEN);
    EXPECT_EQ(picture.at(11, 11), BLUE);
    EXPECT_EQ(picture.at(9, 20), BLACK);
    EXPECT_EQ(picture.at(30, 20), BLACK);

    sprite->setFlippedX(true);
    sprite->setTextureRect({0, 0, 2, 1});
    picture = drawn(sprite);
    EXPECT_EQ(picture.at(11, 20), GREEN);
    EXPECT_EQ(picture.at(29, 20), RED);
    EXPECT_EQ(picture.at(20, 11), BLACK); // half as high as before
}

// Otherwise the followed object leaves its pixel of the screen for a frame.
TEST(Drawing, aPictureBetweenTwoPixelsIsSeenWhereItIsReckoned) {
    for (const float place : {10.5f, 10.503f, 10.504f, 10.505f, 10.51f}) {
        const Picture picture = drawn(box(RED, place, 10, 5, 5));
        const int pixel = static_cast<int>(Renderer::toPixel({place, 0}).x);
        EXPECT_EQ(picture.at(pixel, 12), RED) << place;
        EXPECT_EQ(picture.at(pixel - 1, 12), BLACK) << place;
    }
}

TEST(Drawing, higherGlobalZIsDrawnLaterAndEqualOnesKeepTheirOrder) {
    Node* root = Node::create();
    const Color4B colors[] = {RED, BLUE, GREEN};
    for (int i = 0; i < 3; ++i) {
        Sprite* sprite = box(colors[i], i * 5, 0, 20, 20);
        if (i == 1) sprite->setGlobalZOrder(1);
        root->addChild(sprite);
    }
    const Picture picture = drawn(root);
    EXPECT_EQ(picture.at(2, 5), RED);
    EXPECT_EQ(picture.at(12, 5), BLUE);
    EXPECT_EQ(picture.at(27, 5), GREEN);
}

// Sprites that don't touch are drawn together, which must not change the picture.
TEST(Drawing, spritesOfSeveralTexturesOverlapAsIfTheyHadOne) {
    openWindow();
    const Color4B colors[] = {RED, GREEN, BLUE, Color4B(200, 150, 100, 255)};
    const RefPtr<Texture2D> white = plainTexture(Color4B::WHITE);
    const RefPtr<Texture2D> textures[] = {plainTexture(colors[0]), plainTexture(colors[1]), plainTexture(colors[2]),
                                          plainTexture(colors[3])};
    for (const int size : {3, 12}) {
        const RefPtr<Node> severalTextures = Node::create(), oneTexture = Node::create();
        std::mt19937 random(1);
        for (int i = 0; i < 300; ++i) {
            const auto kind = random() % 4, x = random() % windowWidth, y = random() % windowHeight;
            for (const bool several : {true, false}) {
                Sprite* sprite = Sprite::createWithTexture(several ? textures[kind] : white);
                if (!several) sprite->setColor({colors[kind].r, colors[kind].g, colors[kind].b});
                sprite->setOpacity(150);
                sprite->setPosition(static_cast<float>(x), static_cast<float>(y));
                sprite->setContentSize(Size(size, size));
                (several ? severalTextures : oneTexture)->addChild(sprite);
            }
        }
        const Picture picture = drawn(severalTextures);
        EXPECT_LT(openWindow()->getRenderer()->getStats().drawCalls, 200);
        EXPECT_EQ(picture.pixels, drawn(oneTexture).pixels) << size;
    }
}

TEST(Drawing, translucentSpritesLookTheSameDirectlyAndThroughTargets) {
    Sprite* white = box(Color4B(255, 255, 255, 128), 0, 0, 20, 20);
    const Color4B direct = drawn(white).at(10, 10);
    EXPECT_NEAR(direct.r, 128, 1);

    // Ten targets, each drawn into the next.
    RefPtr<RenderTexture> target;
    const Picture picture = drawn([&](Renderer* renderer) {
        Node* shown = white;
        for (int i = 0; i < 10; ++i) {
            target = RenderTexture::create(windowWidth, windowHeight);
            target->getSprite()->setAnchorPoint({0, 0});
            target->beginWithClear(0, 0, 0, 0);
            shown->visit(renderer, Mat4::IDENTITY, 0);
            target->end();
            shown = target;
        }
        shown->visit(renderer, Mat4::IDENTITY, 0);
    });
    EXPECT_EQ(picture.at(10, 10), direct);
    EXPECT_EQ(picture.at(10, 30), BLACK); // upright

    // A target that isn't drawn into keeps its picture. Shown with less opacity, it lets more of the background
    // through.
    target->getSprite()->setOpacity(128);
    EXPECT_NEAR(drawn(target).at(10, 10).r, 64, 2);

    const auto image = RefPtr<Image>::adopt(target->newImage(true));
    const uint8_t* lowerLeft = image->getData() + (windowHeight - 1) * windowWidth * 4;
    EXPECT_NEAR(lowerLeft[0], 255, 2); // straight alpha again
    EXPECT_NEAR(lowerLeft[3], 128, 2);
}

TEST(Drawing, aTargetInTheMiddleOfADrawingRestoresItsState) {
    RenderTexture* target = RenderTexture::create(8, 8);
    CustomCommand onlyRed, all;
    onlyRed.init(0);
    onlyRed.func = [] { glColorMask(true, false, false, false); };
    all.init(0);
    all.func = [] { glColorMask(true, true, true, true); };
    const Picture picture = drawn([&](Renderer* renderer) {
        renderer->addCommand(&onlyRed);
        renderer->beginClip({0, 0, 10, 48});
        target->beginWithClear(0, 0, 0, 0);
        box(Color4B::WHITE, 0, 0, 8, 8)->visit(renderer, Mat4::IDENTITY, 0);
        target->end();
        box(Color4B::WHITE, 0, 0, 20, 10)->visit(renderer, Mat4::IDENTITY, 0);
        renderer->endClip();
        renderer->addCommand(&all);
        target->setPosition(40, 40);
        target->visit(renderer, Mat4::IDENTITY, 0);
    });
    EXPECT_EQ(picture.at(5, 5), RED);    // the colour mask still applies
    EXPECT_EQ(picture.at(15, 5), BLACK); // the clip still applies
    EXPECT_EQ(picture.at(40, 40), Color4B::WHITE);
}

TEST(Drawing, masksCutHolesIntoTargetsAndLightsAddToThem) {
    RenderTexture* target = RenderTexture::create(windowWidth, windowHeight);
    target->getSprite()->setAnchorPoint({0, 0});
    DrawNode* mask = DrawNode::create();
    mask->setBlendFunc({GL_ZERO, GL_SRC_ALPHA});
    mask->drawSolidRect({0, 0}, {10, 10}, {0, 0, 0, 0});
    Sprite* light = box(RED, 40, 0, 10, 10);
    light->setBlendFunc(BlendFunc::ADDITIVE);
    const Picture picture = drawn([&](Renderer* renderer) {
        box(BLUE, 0, 0, 64, 48)->visit(renderer, Mat4::IDENTITY, 0); // behind the target
        target->beginWithClear(0, 0, 0, 0);
        box(Color4B::WHITE, 0, 0, 20, 10)->visit(renderer, Mat4::IDENTITY, 0);
        mask->visit(renderer, Mat4::IDENTITY, 0);
        light->visit(renderer, Mat4::IDENTITY, 0);
        target->end();
        target->visit(renderer, Mat4::IDENTITY, 0);
    });
    EXPECT_EQ(picture.at(5, 5), BLUE);
    EXPECT_EQ(picture.at(15, 5), Color4B::WHITE);
    EXPECT_EQ(picture.at(45, 5), Color4B(255, 0, 255, 255)) << "light hides nothing";
    EXPECT_EQ(picture.at(30, 5), BLUE);
}

TEST(Drawing, customCommandsMayDrawFromMemoryAndLeaveTheirStateBehind) {
    CustomCommand command;
    command.init(0, Mat4::translation(10, 0));
    command.func = [&] {
        const Vec2 left = command.getTransform().transformPoint({0, 0});
        const float places[] = {left.x, 0, left.x + 10, 0, left.x, 10, left.x + 10, 10};
        const uint8_t colors[] = {0, 255, 0, 255, 0, 255, 0, 255, 0, 255, 0, 255, 0, 255, 0, 255};
        const float texels[8] = {};
        GLProgram* program = Director::getInstance()->getRenderer()->getDefaultProgram();
        program->use();
        program->setUniformsForBuiltins();
        const auto white = plainTexture(Color4B::WHITE);
        GL::bindTexture2D(white->getName());
        GL::enableVertexAttribs(GL::VERTEX_ATTRIBUTES_ALL);
        glVertexAttribPointer(GL::ATTRIBUTE_POSITION, 2, GL_FLOAT, false, 0, places);
        glVertexAttribPointer(GL::ATTRIBUTE_COLOR, 4, GL_UNSIGNED_BYTE, true, 0, colors);
        glVertexAttribPointer(GL::ATTRIBUTE_TEX_COORD, 2, GL_FLOAT, false, 0, texels);
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        glBindTexture(GL_TEXTURE_2D, 0);
        glBlendFunc(GL_ZERO, GL_ONE);
        glUseProgram(0);
    };
    const Picture picture = drawn([&](Renderer* renderer) {
        box(RED, 0, 0, 10, 10)->visit(renderer, Mat4::IDENTITY, 0);
        renderer->addCommand(&command);
        box(BLUE, 20, 0, 10, 10)->visit(renderer, Mat4::IDENTITY, 0);
    });
    EXPECT_EQ(picture.at(5, 5), RED);
    EXPECT_EQ(picture.at(15, 5), GREEN);
    EXPECT_EQ(picture.at(25, 5), BLUE);
}

TEST(Drawing, trianglesOfTheGamesOwnAreTransformedWhenQueued) {
    Vertex corners[] = {{0, 0, 0, 0, RED}, {10, 0, 0, 0, RED}, {0, 10, 0, 0, RED}};
    const uint16_t indices[] = {0, 1, 2};
    TrianglesCommand command;
    const Picture picture = drawn([&](Renderer* renderer) {
        for (float x : {10.0f, 40.0f}) {
            command.init(0, nullptr, nullptr, BlendFunc::ALPHA_NON_PREMULTIPLIED, {corners, indices, 3, 3},
                         Mat4::translation(x, 0), 0);
            renderer->addCommand(&command);
            for (Vertex& corner : corners) corner.color = GREEN;
        }
    });
    EXPECT_EQ(picture.at(12, 2), RED);
    EXPECT_EQ(picture.at(42, 2), GREEN);
    EXPECT_EQ(picture.at(19, 9), BLACK);
}

TEST(Drawing, aProgramOfItsOwnGetsItsValues) {
    openWindow();
    GLProgram* program = GLProgram::createWithByteArrays(
        "attribute vec4 a_position; attribute vec2 a_texCoord; uniform mat4 CC_MVPMatrix; varying vec2 v_texCoord;"
        "void main() { gl_Position = CC_MVPMatrix * a_position; v_texCoord = a_texCoord; }",
        "uniform sampler2D CC_Texture0; uniform sampler2D other; uniform float share; uniform vec4 fill;"
        "varying vec2 v_texCoord;"
        "void main() { vec4 own = texture2D(CC_Texture0, v_texCoord), o = texture2D(other, v_texCoord);"
        "  gl_FragColor = vec4(own.r * share, o.g, fill.b, 1.0); }");
    GLProgramState* state = GLProgramState::create(program);
    state->setUniformFloat("share", 0.5f);
    state->setUniformVec4("fill", 0, 0, 1, 0);
    state->setUniformTexture("other", plainTexture(GREEN));
    state->setUniformInt("unknown", 3);
    Sprite* sprite = box(RED, 0, 0, 10, 10);
    sprite->setGLProgramState(state);
    const Color4B color = drawn(sprite).at(5, 5);
    EXPECT_NEAR(color.r, 128, 1);
    EXPECT_EQ(color.g, 255);
    EXPECT_EQ(color.b, 255);

    EXPECT_EQ(GLProgram::createWithByteArrays("void main() { nonsense }", "void main() {}"), nullptr);
}

TEST(Drawing, aBatchShowsItsTilesWithTheirPieces) {
    const auto texture = plainTexture(Color4B::WHITE, 10, 10);
    SpriteBatchNode* batch = SpriteBatchNode::createWithTexture(texture);
    const auto tile = [&](Node* parent, float x, const Color4B& color) {
        Sprite* sprite = Sprite::createWithTexture(texture);
        sprite->setAnchorPoint({0, 0});
        sprite->setPosition(x, 0);
        sprite->setColor(Color3B(color));
        parent->addChild(sprite);
        return sprite;
    };
    Sprite* hidden = tile(batch, 0, RED);
    hidden->setOpacity(0); // its child is shown all the same
    tile(hidden, 5, GREEN);
    Sprite* moving = tile(batch, 20, BLUE);
    batch->setPosition(2, 0);

    Picture picture = drawn(batch);
    EXPECT_EQ(picture.at(4, 5), BLACK);
    EXPECT_EQ(picture.at(10, 5), GREEN);
    EXPECT_EQ(picture.at(25, 5), BLUE);

    moving->setPosition(30, 0);
    hidden->setPosition(0, 20);
    batch->setOpacity(128);
    picture = drawn(batch);
    EXPECT_EQ(picture.at(25, 5), BLACK);
    EXPECT_NEAR(picture.at(35, 5).b, 128, 1);
    EXPECT_NEAR(picture.at(10, 25).g, 128, 1);

    hidden->setVisible(false);
    batch->setTexture(plainTexture(RED, 10, 10));
    moving->setColor(Color3B::WHITE);
    picture = drawn(batch);
    EXPECT_EQ(picture.at(10, 25), BLACK);
    EXPECT_NEAR(picture.at(35, 5).r, 128, 1);
}

TEST(Drawing, shapesCoverTheirArea) {
    DrawNode* node = DrawNode::create(2);
    // Three quarters of a disk round (20, 20); the quarter to the lower right is missing.
    std::vector<Vec2> sector = {{20, 20}};
    for (int degrees = 0; degrees <= 270; degrees += 10) {
        sector.push_back(Vec2(20, 20) + Vec2::forAngle(degrees * float(M_PI) / 180) * 15);
    }
    node->drawPolygon(sector.data(), static_cast<int>(sector.size()), Color4F(GREEN), 0, {});
    node->drawRect({45, 5}, {60, 20}, {1, 0, 0, 0.5f});
    const Picture picture = drawn(node);
    for (const auto& [x, y] : {std::pair(12, 12), {12, 28}, {28, 28}}) EXPECT_EQ(picture.at(x, y), GREEN);
    EXPECT_EQ(picture.at(28, 12), BLACK);
    EXPECT_EQ(picture.at(52, 12), BLACK);
    EXPECT_EQ(picture.at(52, 5), picture.at(45, 5)); // no darker corners
    EXPECT_NEAR(picture.at(45, 5).r, 127, 1);
}

TEST(Drawing, aClippingRegionStandsOnTheScreenAndNestedOnesIntersect) {
    ClippingRectangleNode* outer = ClippingRectangleNode::create({0, 0, 20, 20});
    ClippingRectangleNode* inner = ClippingRectangleNode::create({10, 0, 20, 20});
    outer->setPosition(5, 0);
    outer->addChild(inner);
    inner->addChild(box(GREEN, -50, -50, 200, 200));
    const Picture picture = drawn([&](Renderer* renderer) {
        outer->visit(renderer, Mat4::translation(3, 0), 0); // a camera moves the children, not the region
        box(RED, 50, 0, 10, 10)->visit(renderer, Mat4::IDENTITY, 0);
    });
    EXPECT_EQ(picture.at(14, 10), BLACK);
    EXPECT_EQ(picture.at(15, 10), GREEN);
    EXPECT_EQ(picture.at(24, 10), GREEN);
    EXPECT_EQ(picture.at(25, 10), BLACK);
    EXPECT_EQ(picture.at(55, 5), RED);
}

TEST(Drawing, camerasShowTheNodesOfTheirMaskThroughTheirMatrix) {
    openWindow();
    const RefPtr<Scene> scene = Scene::create();
    Camera* menu = Camera::create(CameraFlag::USER1);
    menu->setViewMatrix(Mat4::translation(-100, -50));
    menu->setAnchorPoint({0.7f, 0.7f}); // must not move the camera's view
    scene->addChild(menu);
    Sprite* menuBox = box(GREEN, 100, 50, 10, 10);
    menuBox->setCameraMask(2);
    scene->addChild(menuBox);
    scene->addChild(box(RED, 30, 0, 10, 10));
    Sprite* unseen = box(BLUE, 0, 20, 10, 10);
    unseen->setCameraMask(2);
    scene->addChild(unseen);

    scene->onEnter();
    const Picture picture = drawn([&](Renderer* renderer) { scene->render(renderer); });
    scene->onExit();
    EXPECT_EQ(picture.at(1, 1), GREEN);
    EXPECT_EQ(picture.at(35, 5), RED);
    EXPECT_EQ(picture.at(5, 25), BLACK);
    EXPECT_EQ(drawn(unseen).at(5, 25), BLUE); // visited outside of a camera, so its mask doesn't matter
}

TEST(Drawing, oneByteTexturesReadAsWhiteWithAlpha) {
    openWindow();
    const uint8_t coverage[] = {0, 128, 255, 255, 255, 255};
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(coverage, 3, Texture2D::PixelFormat::A8, 3, 1, Size(3, 1));
    texture->setAliasTexParameters();
    Sprite* sprite = Sprite::createWithTexture(texture);
    sprite->setAnchorPoint({0, 0});
    sprite->setScale(10);
    const Picture picture = drawn(sprite);
    EXPECT_EQ(picture.at(5, 5), BLACK);
    EXPECT_NEAR(picture.at(15, 5).g, 128, 1);
    EXPECT_EQ(picture.at(25, 5), Color4B::WHITE);
}

// The target holds a picture in its middle: at all fractions of a pixel, turned, thin and cut off.
TEST(Drawing, ofATargetThatIsntKeptLooksTheSameToThePixel) {
    openWindow();
    const RefPtr<RenderTexture> target = RenderTexture::create(windowWidth, windowHeight);
    target->getTexture()->setAliasTexParameters();
    target->getSprite()->setAnchorPoint(Vec2::ZERO);
    std::vector<Color4B> texels;
    for (int i = 0; i < 64; ++i) texels.emplace_back(i * 4, i % 8 * 30, 255 - i * 3, i % 5 ? 255 : 90);
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(texels.data(), texels.size() * 4, Texture2D::PixelFormat::RGBA8888, 8, 8, {8, 8});
    texture->setAliasTexParameters();
    const RefPtr<Sprite> ground = Sprite::createWithTexture(plainTexture({200, 40, 90, 255}, 64, 30));
    const RefPtr<Sprite> sprite = Sprite::createWithTexture(texture);
    for (int i = 0; i < 40; ++i) {
        sprite->setPosition(static_cast<float>(i) * 1.7f, static_cast<float>(i) * 1.25f);
        sprite->setRotation(i % 4 ? 0 : static_cast<float>(i) * 10);
        sprite->setScale(i % 3 ? 1 : 2.5f);
        sprite->setOpacity(static_cast<uint8_t>(255 - i * 4));
        Picture pictures[2];
        for (const bool kept : {true, false}) {
            target->setKept(kept);
            pictures[kept] = drawn([&](Renderer* renderer) {
                target->beginWithClear(0, 0, 0, 0);
                ground->visit(renderer, Mat4::IDENTITY, 0);
                sprite->visit(renderer, Mat4::IDENTITY, 0);
                target->end();
                target->visit(renderer, Mat4::IDENTITY, 0);
            });
            for (size_t alpha = 3; alpha < pictures[kept].pixels.size(); alpha += 4) pictures[kept].pixels[alpha] = 255;
        }
        ASSERT_EQ(pictures[false].pixels, pictures[true].pixels) << i;
    }
    EXPECT_EQ(openWindow()->getRenderer()->getStats().drawCalls, 2) << "the second one went directly";
}

// A white cell among red ones is drawn at all quarters of a pixel.
TEST(Drawing, aCellOfAPictureNeverShowsItsNeighbours) {
    openWindow();
    std::vector<Color4B> texels(24 * 24, RED);
    for (int i = 0; i < 64; ++i) texels[(8 + i / 8) * 24 + 8 + i % 8] = Color4B::WHITE;
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(texels.data(), texels.size() * 4, Texture2D::PixelFormat::RGBA8888, 24, 24, {24, 24});
    texture->setAliasTexParameters();
    const RefPtr<Sprite> cell = Sprite::createWithTexture(texture, {8, 8, 8, 8});
    for (int i = 0; i < 150; ++i) {
        cell->setPosition(4 + static_cast<float>(i) * 0.25f, 4 + static_cast<float>(i % 40) * 0.75f);
        const Picture picture = drawn(cell);
        int red = 0;
        for (int y = 0; y < windowHeight; ++y) {
            for (int x = 0; x < windowWidth; ++x) red += picture.at(x, y) == RED;
        }
        EXPECT_EQ(red, 0) << cell->getPosition().x << ", " << cell->getPosition().y;
    }
}
