#include "data/AnimeParticleData.h"
#include "data/ImageData.h"
#include "files/FileUtils.h"
#include "Lib/display/Particle.h"
#include "Lib/effects/Shader.h"
#include "object/World.h"
#include "render/DrawNode.h"
#include "render/Sprite.h"
#include "render/TextureCache.h"
#include "window/EffectsSheet.h"
#include "window/Window.h"

#include <cmath>

using namespace cocos2d;
using norv::Player;
using norv::Shader;

namespace {

constexpr int width = effectsSheetWidth;
constexpr int playerRow = 56, particleRow = 32, lightRow = 120;
constexpr int height = 3 * playerRow + 2 * particleRow + lightRow;
constexpr Color4F dark(0.1f, 0.1f, 0.2f, 1);

// --- characters ---

constexpr Shader::ShaderKind kinds[] = {
    Shader::Image, // without an image, it changes nothing
    Shader::CrtMonitor,
    Shader::Blur,
    Shader::Mosaic,
    Shader::ColorGray,
    Shader::ColorSepia,
    Shader::ColorNega,
    Shader::ColorDark,
    Shader::ColorChromaticAberration,
    Shader::ColorRgba,
    Shader::ParticleAfterimage,
    Shader::ColorShilhouetteimage,
    Shader::Transparency,
};

RefPtr<Player> createCharacter(Shader::ShaderKind kind, bool throughTargets) {
    const RefPtr<Player> player =
        playing("'frameList': " + listed({frame(10, "'imageTileX': 3")}), "",
                "'originType': 1, 'resourceInfoList': [{'id': 1, 'image': true, 'imageId': 1, 'hdivCount': 29,"
                "'vdivCount': 1}]");
    const float strength = kind == Shader::Mosaic ? 0.1f : kind == Shader::Transparency ? 0.5f : 1;
    Shader* shader = player->setShader(kind, strength, 0);
    shader->setShaderRgbaColor({255, 120, 0, 200});
    shader->setShaderAlpha(0.7f);
    // A second effect, too weak to be seen. It makes the first effect use render targets, as effects do that change
    // more than colours.
    if (throughTargets) player->setShader(kind == Shader::ColorDark ? Shader::ColorGray : Shader::ColorDark, 0.001f, 0);
    return player;
}

// Each character stands before the border between dark and bright.
void visitCharacters(Renderer* renderer, float bottom, uint8_t opacity, bool throughTargets) {
    constexpr float cell = static_cast<float>(width) / std::size(kinds);
    const RefPtr<DrawNode> ground = DrawNode::create();
    for (size_t i = 0; i < std::size(kinds); ++i) {
        const float left = std::round(static_cast<float>(i) * cell);
        ground->drawSolidRect({left, 0}, {left + cell / 2, playerRow}, dark);
    }
    ground->visit(renderer, Mat4::translation(0, bottom), 0);
    for (size_t i = 0; i < std::size(kinds); ++i) {
        const RefPtr<Player> player = createCharacter(kinds[i], throughTargets);
        player->setOpacity(opacity);
        player->setPosition(std::round((static_cast<float>(i) + 0.5f) * cell), bottom + playerRow / 2);
        player->visit(renderer, Mat4::IDENTITY, 0);
    }
}

// --- particles ---

// Shows one particle of each shape.
void visitParticles(Renderer* renderer, float bottom, bool addsLight) {
    constexpr int shapes = 31;
    constexpr float cell = static_cast<float>(width) / shapes;
    const RefPtr<DrawNode> ground = DrawNode::create();
    constexpr float all = particleRow;
    ground->drawSolidRect({0, 0}, {width, addsLight ? all : all / 2}, dark);
    ground->visit(renderer, Mat4::translation(0, bottom), 0);
    for (int shape = 1; shape <= shapes; ++shape) {
        const RefPtr<norv::data::AnimeParticleData> record = norv::data::AnimeParticleData::create(
            Parsed("{'emitVolume': 1, 'instantEmit': true, 'lifetime300': 300, 'duration300': 300, 'startSize': 28,"
                   "'endSize': 28, 'startR': 255, 'startG': 140, 'startAlpha': 255, 'endR': 255, 'endG': 140,"
                   "'endAlpha': 255, 'addMode': " +
                   std::string(addsLight ? "true" : "false") + ", 'templateId': " + std::to_string(-shape) + "}"));
        const RefPtr<norv::Particle> particle = norv::Particle::create(record, nullptr);
        particle->setPosition(std::round((static_cast<float>(shape) - 0.5f) * cell), bottom + particleRow / 2);
        particle->play();
        particle->visit(renderer, Mat4::IDENTITY, 0);
    }
}

// --- lights ---

std::string lamp(const std::string& light) {
    const std::string plain = with(light, "'radius': 50, 'angleRange': 360, 'scaleX': 100, 'scaleY': 100,"
                                          "'systemSwitchId': -1, 'a': 255, 'r': 255, 'g': 160, 'b': 60");
    return "'hp': 1, 'maxHp': 1, 'appearCondition': 1, 'initialActionId': 1, 'actionList': [{'id': 1}],"
           "'viewportLightSettingFlag': true, 'viewportLightSettingList': " +
           listed({plain});
}

// A scene as wide as the sheet, with a dark layer.
class LitScene {
public:
    LitScene() {
        openWindow();
        FileUtils::getInstance()->addSearchPath(SOURCE_FOLDER "sample/Resources/");
        addWall();
        const std::string lamps[] = {lamp(""),
                                     lamp("'defocusCircumferenceFlag': true, 'defocusCircumference': 50"),
                                     lamp("'defocusCircumferenceFlag': true, 'defocusCircumference': 100"),
                                     lamp("'coloring': true"),
                                     lamp("'coloring': true, 'a': 100"),
                                     lamp("'angleRange': 60, 'rotation': 90, 'radius': 90"),
                                     lamp("'scaleX': 150, 'scaleY': 60, 'defocusCircumferenceFlag': true,"
                                          "'defocusCircumference': 60"),
                                     lamp("'coloring': true, 'r': 0, 'g': 120, 'b': 255, 'defocusCircumferenceFlag':"
                                          "true, 'defocusCircumference': 80")};
        std::string placements;
        for (int i = 1; i <= 8; ++i) {
            const int x = i == 8 ? 400 : i * 112 - 50; // the last light overlaps another one
            placements += (i > 1 ? ", {" : "{") + placed(i, x, lightRow / 2, "'id': " + std::to_string(i)) + "}";
        }
        auto* project = createProject(
            "'screenWidth': " + std::to_string(width) + ", 'screenHeight': " + std::to_string(lightRow) +
            ", 'imageList': [{'id': 1, 'name': '', 'filename': '" SOURCE_FOLDER "sample/Resources/img/pip.png'},"
            "{'id': 2, 'name': '', 'filename': 'wall.png'}], 'objectList': " +
            listed(lamps) +
            ", 'sceneList': [{'id': 1, 'name': '', 'horzScreenCount': 1, 'vertScreenCount': 1,"
            "'layer1': {'name': ''}, 'scenePartList': [" +
            placements + "]}]");
        project->getImageData(1)->setTexWidth(29 * 48);
        project->getImageData(1)->setTexHeight(48);
        GameManager* game = GameManager::getInstance();
        game->setProjectData(project);
        game->setPlayData(norv::data::PlayData::create(project));
        scene = norv::Scene::create(project->getSceneData(1), 0, norv::Scene::createStarted);
        scene->start(nullptr, true);
        scene->getSceneLayer(1)->createSceneSprite(2, 255, 0);
        scene->setShader(1, Shader::ColorDarkLayer, 0.9f, 0);
        scene->update(0);
    }
    ~LitScene() {
        scene->end(false);
        scene = nullptr;
        GameManager::purge();
    }

    RefPtr<norv::Scene> scene;

private:
    static void addWall() {
        std::vector<Color4B> texels;
        for (int y = 0; y < lightRow; ++y) {
            for (int x = 0; x < width; ++x) {
                const bool joint = y % 12 == 0 || (x + y / 12 % 2 * 12) % 24 == 0;
                texels.push_back(joint ? Color4B(150, 150, 140, 255) : Color4B(235, 225, 210, 255));
            }
        }
        const auto image = RefPtr<Image>::adopt(new Image);
        image->initWithRawData(reinterpret_cast<const uint8_t*>(texels.data()), width, lightRow);
        Director::getInstance()->getTextureCache()->addImage(image, "wall.png");
    }
};

} // namespace

Picture drawEffectsSheet() {
    const LitScene lit;
    Renderer* renderer = Director::getInstance()->getRenderer();
    const RefPtr<RenderTexture> sheet = RenderTexture::create(width, height);
    const RefPtr<RenderTexture> lights = RenderTexture::create(width, lightRow);
    GameManager::visitScene(renderer, lit.scene, lights);
    lights->getSprite()->setAnchorPoint(Vec2::ZERO);
    sheet->beginWithClear(1, 1, 1, 1);
    lights->visit(renderer, Mat4::IDENTITY, 0);
    visitParticles(renderer, lightRow, true);
    visitParticles(renderer, lightRow + particleRow, false);
    constexpr float characters = lightRow + 2 * particleRow;
    visitCharacters(renderer, characters, 128, true);
    visitCharacters(renderer, characters + playerRow, 128, false);
    visitCharacters(renderer, characters + 2 * playerRow, 255, false);
    sheet->end();
    renderer->render();
    return readTarget(sheet);
}

TEST(Effects, lookLikeTheirPicture) { EXPECT_TRUE(drawEffectsSheet().looksLike("effects.png")); }
