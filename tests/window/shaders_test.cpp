#include "base/Containers.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "render/DrawNode.h"
#include "render/GLProgramState.h"
#include "render/Label.h"
#include "render/Sprite.h"
#include "window/EffectsSheet.h"
#include "window/Window.h"

#include <gtest/gtest.h>
#include <stb/stb_image_write.h>

using namespace cocos2d;
using norv::RenderTextureCtrl;
using norv::Shader;

namespace {

constexpr const char* kindNames[Shader::kindCount] = {"CrtMonitor",
                                                      "Blur",
                                                      "Noisy",
                                                      "Mosaic",
                                                      "ColorGray",
                                                      "ColorSepia",
                                                      "ColorNega",
                                                      "unchanged",
                                                      "ColorDark",
                                                      "ColorDarkLayer",
                                                      "ColorChromaticAberration",
                                                      "unchanged",
                                                      "ColorRgba",
                                                      "ParticleAfterimage",
                                                      "ColorShilhouette",
                                                      "ColorMultiplyShilhouette",
                                                      "unchanged",
                                                      "unchanged",
                                                      "Image",
                                                      "unchanged",
                                                      "Transparency"};

Shader::ShaderKind kindOf(int number) { return static_cast<Shader::ShaderKind>(number); }

// --- a little landscape with a figure ---

constexpr float cellWidth = 128, cellHeight = 96;

void addDisc(DrawNode* node, Vec2 centre, float radius, const Color4F& color) {
    std::vector<Vec2> points;
    for (int i = 0; i < 32; ++i) points.push_back(centre + Vec2::forAngle(static_cast<float>(i) * 0.19635f) * radius);
    node->drawPolygon(points.data(), static_cast<int>(points.size()), color, 0, color);
}

DrawNode* createLandscape() {
    const Color4F sky(0.35f, 0.6f, 0.95f, 1), haze(0.85f, 0.9f, 1, 1), grass(0.3f, 0.7f, 0.25f, 1);
    DrawNode* node = DrawNode::create();
    node->drawTriangle({0, 0}, {cellWidth, 0}, {0, cellHeight}, haze, haze, sky);
    node->drawTriangle({cellWidth, 0}, {0, cellHeight}, {cellWidth, cellHeight}, haze, sky, sky);
    addDisc(node, {104, 76}, 11, {1, 0.9f, 0.3f, 1});
    node->drawTriangle({10, 24}, {74, 24}, {42, 70}, {0.45f, 0.4f, 0.5f, 1}, {0.45f, 0.4f, 0.5f, 1}, Color4F::WHITE);
    node->drawSolidRect({0, 0}, {cellWidth, 26}, grass);
    for (int i = 0; i < 8; ++i) { // a fence of fine lines
        const float x = 4 + static_cast<float>(i) * 6;
        node->drawSolidRect({x, 18}, {x + 2, 34}, {0.5f, 0.3f, 0.15f, 1});
    }
    return node;
}

DrawNode* createFigure() {
    DrawNode* node = DrawNode::create();
    node->drawSolidRect({80, 10}, {86, 24}, {0.2f, 0.2f, 0.5f, 1});
    node->drawSolidRect({90, 10}, {96, 24}, {0.2f, 0.2f, 0.5f, 1});
    node->drawSolidRect({78, 22}, {98, 44}, {0.9f, 0.2f, 0.2f, 1});
    addDisc(node, {88, 52}, 10, {1, 0.8f, 0.65f, 1});
    return node;
}

// A soft disc on a picture of 64 x 48. The first row is the upper one for images and the lower one for lights.
RefPtr<Texture2D> createDisc(Vec2 centre, const Color4B& color, const Color4B& ground) {
    std::vector<Color4B> texels;
    for (int y = 0; y < 48; ++y) {
        for (int x = 0; x < 64; ++x) {
            const float distance = Vec2(static_cast<float>(x), static_cast<float>(y)).distance(centre);
            const float share = std::clamp((22 - distance) / 12, 0.0f, 1.0f);
            const auto mix = [share](int a, int b) { return static_cast<int>(share * a + (1 - share) * b); };
            texels.emplace_back(mix(color.r, ground.r), mix(color.g, ground.g), mix(color.b, ground.b),
                                mix(color.a, ground.a));
        }
    }
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(texels.data(), texels.size() * 4, Texture2D::PixelFormat::RGBA8888, 64, 48, {64, 48});
    return texture;
}

// Gives a shader the settings with which its effect is clearest.
void prepare(RenderTextureCtrl* chain, Shader* shader) {
    switch (shader->getKind()) {
    case Shader::ColorDarkLayer: {
        const RefPtr<Texture2D> lamp = createDisc({44, 16}, {255, 255, 190, 255}, Color4B::BLACK);
        shader->getGLProgramState()->setUniformTexture("lightTexture", lamp);
        break;
    }
    case Shader::ColorRgba:
        shader->setShaderRgbaColor({255, 120, 0, 160});
        break;
    case Shader::ParticleAfterimage:
        shader->setShaderRgbaColor({0, 80, 255, 160});
        shader->setShaderAlpha(0.6f);
        break;
    case Shader::ColorShilhouetteimage:
        shader->setShaderRgbaColor({120, 0, 160, 220});
        break;
    case Shader::ColorMultiplyShilhouetteimage:
        shader->setShaderRgbaColor({255, 140, 140, 255});
        chain->getLastRenderTexture()->getSprite()->setBlendFunc({0, 0x0300}); // ZERO, SRC_COLOR
        break;
    case Shader::Image:
        shader->setImage({1, 2, {}}, createDisc({32, 12}, {255, 255, 0, 255}, {255, 255, 0, 0}),
                         {cellWidth, cellHeight});
        break;
    default:
        break;
    }
}

// The strength for each kind. An effect that would hide everything has a middle strength.
float getStrength(int kind) {
    if (kind == Shader::Mosaic) return 0.2f;
    return kind == Shader::ColorDark || kind == Shader::Transparency || kind == Shader::Image ? 0.6f : 1;
}

// Draws all kinds, seven in a row. Effects made for characters only change the character. Letters and grain differ
// between machines, so they are left out of comparisons.
Picture drawSheet(bool forLooking) {
    constexpr int columns = 7, rows = 3;
    constexpr float width = cellWidth + 4, height = cellHeight + 16;
    Renderer* renderer = openWindow()->getRenderer();
    RefPtr<RenderTexture> sheet =
        RenderTexture::create(columns * static_cast<int>(width), rows * static_cast<int>(height));
    const RefPtr<Node> landscape = createLandscape(), figure = createFigure();
    std::vector<RefPtr<RenderTextureCtrl>> chains;
    for (int kind = 0; kind < Shader::kindCount; ++kind) {
        RenderTextureCtrl* chain =
            RenderTextureCtrl::create(static_cast<int>(cellWidth), static_cast<int>(cellHeight), false);
        chains.emplace_back(chain);
        prepare(chain, chain->addShader(kindOf(kind), kind == Shader::Noisy && !forLooking ? 0 : getStrength(kind), 0));
        const bool figureOnly = (kind >= Shader::ParticleAfterimage && kind <= 15) || kind == Shader::Transparency;
        chain->render(renderer, Mat4::IDENTITY, [&] {
            if (!figureOnly) landscape->visit(renderer, Mat4::IDENTITY, 0);
            figure->visit(renderer, Mat4::IDENTITY, 0);
        });
    }
    sheet->beginWithClear(1, 1, 1, 1);
    for (int kind = 0; kind < Shader::kindCount; ++kind) {
        const Mat4 place = Mat4::translation(static_cast<float>(kind % columns) * width + 2,
                                             static_cast<float>(rows - 1 - kind / columns) * height + 14);
        landscape->visit(renderer, place, 0);
        chains[kind]->getLastRenderTexture()->getSprite()->visit(renderer, place, 0);
        if (!forLooking) continue;
        Label* name = Label::createWithTTF({"/usr/share/fonts/truetype/liberation/LiberationSans-Regular.ttf", 9},
                                           std::to_string(kind) + " " + kindNames[kind]);
        name->setColor(Color3B::BLACK);
        name->setAnchorPoint({0, 0});
        name->setPosition(0, -13);
        name->visit(renderer, place, 0);
    }
    sheet->end();
    renderer->render();
    return readTarget(sheet);
}

// The colour of a plain picture after one effect.
Color4B changed(int kind, float strength, const Color4B& color) {
    Renderer* renderer = openWindow()->getRenderer();
    const RefPtr<RenderTextureCtrl> chain = RenderTextureCtrl::create(8, 8, true);
    prepare(chain, chain->addShader(kindOf(kind), strength, 0));
    chain->getLastRenderTexture()->getSprite()->setBlendFunc(BlendFunc::ALPHA_NON_PREMULTIPLIED);
    const RefPtr<RenderTexture> result = RenderTexture::create(8, 8);
    const RefPtr<Sprite> picture = Sprite::createWithTexture(plainTexture(color, 8, 8));
    picture->setPosition(4, 4);
    chain->render(renderer, Mat4::IDENTITY, [&] { picture->visit(renderer, Mat4::IDENTITY, 0); });
    result->beginWithClear(0, 0, 0, 0);
    chain->getLastRenderTexture()->getSprite()->visit(renderer, Mat4::IDENTITY, 0);
    result->end();
    renderer->render();
    const Picture seen = readTarget(result);
    const uint8_t* pixel = &seen.pixels[(8 * 4 + 4) * 4];
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

testing::AssertionResult isNear(const Color4B& color, const Color4B& expected) {
    const int a[] = {color.r, color.g, color.b, color.a}, b[] = {expected.r, expected.g, expected.b, expected.a};
    for (int i = 0; i < 4; ++i) {
        if (std::abs(a[i] - b[i]) > 2) {
            return testing::AssertionFailure() << a[0] << ", " << a[1] << ", " << a[2] << ", " << a[3];
        }
    }
    return testing::AssertionSuccess();
}

} // namespace

TEST(Shaders, withoutStrengthGiveEveryPictureBack) {
    for (int kind = 0; kind < Shader::kindCount; ++kind) {
        for (const Color4B& color : {Color4B(255, 128, 0, 255), Color4B(200, 100, 40, 128), Color4B(0, 0, 0, 0)}) {
            EXPECT_TRUE(isNear(changed(kind, 0, color), color)) << kindNames[kind];
        }
    }
}

TEST(Shaders, changeColoursAsTheirNamesSay) {
    const Color4B orange(255, 128, 0, 255), thin(255, 128, 0, 100);
    const struct {
        int kind;
        Color4B from, to;
    } cases[] = {
        {Shader::ColorGray, orange, {151, 151, 151, 255}},
        {Shader::ColorGray, thin, {151, 151, 151, 100}},
        {Shader::ColorSepia, orange, {198, 176, 137, 255}},
        {Shader::ColorNega, orange, {0, 127, 255, 255}},
        {Shader::ColorDark, thin, {0, 0, 0, 100}},
        {Shader::Transparency, orange, {0, 0, 0, 0}},
        {Shader::ColorRgba, {0, 0, 0, 255}, {160, 75, 0, 255}},
        {Shader::ColorShilhouetteimage, orange, {120, 0, 160, 220}},
        {Shader::ParticleAfterimage, {0, 0, 0, 255}, {0, 50, 160, 153}},
        {19, thin, thin},
    };
    for (const auto& [kind, from, to] : cases) EXPECT_TRUE(isNear(changed(kind, 1, from), to)) << kindNames[kind];
}

TEST(Shaders, grainIsNewThirtyTimesASecondAndKeepsTheBrightness) {
    Renderer* renderer = openWindow()->getRenderer();
    const RefPtr<RenderTextureCtrl> chain = RenderTextureCtrl::create(64, 48, true);
    const RefPtr<Sprite> grey = Sprite::createWithTexture(plainTexture({128, 128, 128, 255}, 64, 48));
    grey->setAnchorPoint({0, 0});
    chain->addShader(Shader::Noisy, 0.5f, 0);
    std::vector<uint8_t> before;
    for (const bool isNew : {true, false, true}) {
        const Picture picture = drawn([&](Renderer*) {
            chain->render(renderer, Mat4::IDENTITY, [&] { grey->visit(renderer, Mat4::IDENTITY, 0); });
            chain->getLastRenderTexture()->getSprite()->visit(renderer, Mat4::IDENTITY, 0);
        });
        double sum = 0;
        for (size_t i = 0; i < picture.pixels.size(); i += 4) sum += picture.pixels[i];
        EXPECT_NEAR(sum / (64 * 48), 128, 4);
        EXPECT_EQ(picture.pixels != before, isNew);
        before = picture.pixels;
        chain->update(0.02f);
    }
}

// With SHADER_SHEET=FILE, the sheet is written with names and the other effects, so that it can be looked at:
// tools/shader_sheet.
TEST(Shaders, allKindsOnOneSheet) {
    if (const char* file = std::getenv("SHADER_SHEET")) {
        Picture sheet = drawEffectsSheet();
        const Picture upper = drawSheet(true);
        ASSERT_EQ(upper.width, sheet.width);
        sheet.height += upper.height;
        sheet.pixels.insert(sheet.pixels.end(), upper.pixels.begin(), upper.pixels.end());
        stbi_flip_vertically_on_write(1);
        EXPECT_TRUE(stbi_write_png(file, sheet.width, sheet.height, 4, sheet.pixels.data(), sheet.width * 4));
        stbi_flip_vertically_on_write(0);
        return;
    }
    EXPECT_TRUE(drawSheet(false).looksLike("shaders.png"));
}
