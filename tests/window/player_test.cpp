#include "animation/Animations.h"
#include "data/ImageData.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/Shader.h"
#include "render/Image.h"
#include "render/TextureCache.h"
#include "window/Window.h"

using namespace cocos2d;
using namespace norv;

namespace {

// One letter for the colour of each quarter, row by row.
std::string quartersOf(Player* player) {
    const Picture picture = drawn(player);
    std::string letters;
    for (const auto& [x, y] : {std::pair(27, 29), {37, 29}, {27, 19}, {37, 19}}) {
        const Color4B color = picture.at(x, y);
        letters += color == Color4B::WHITE ? 'w' : color.r ? 'r' : color.g ? 'g' : color.b ? 'b' : '-';
    }
    return letters;
}

} // namespace

// A picture with red and green above blue and white.
class PlayerPicture : public AnimationTest {
protected:
    void SetUp() override {
        AnimationTest::SetUp();
        const uint8_t texels[] = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255};
        const auto image = RefPtr<Image>::adopt(new Image);
        image->initWithRawData(texels, 2, 2);
        openWindow()->getTextureCache()->addImage(image, FIXTURES "quarters.png");
        useProject("'imageList': [{'id': 1, 'filename': 'quarters.png'}]");
        GameManager::getInstance()->getProjectData()->getImageData(1)->setTexWidth(2);
        GameManager::getInstance()->getProjectData()->getImageData(1)->setTexHeight(2);
    }
    RefPtr<Player> play(const std::string& directionMembers = "", const std::string& frameMembers = "") {
        const RefPtr<Player> player =
            playing(with(directionMembers, "'frameList': " + listed({frame(10, frameMembers)})), "",
                    "'originType': 1, 'resourceInfoList': [{'id': 1, 'image': true, 'imageId': 1}]");
        player->setPosition(32, 24);
        player->setScale(10);
        return player;
    }
};

TEST_F(PlayerPicture, isFlippedMirroredAndTurned) {
    const auto nothing = [](Player*) {};
    const auto heading = [](float degrees) { return [=](Player* player) { player->setCenterRotation(degrees); }; };
    const std::string turnsAlone = "'autoGeneration': true";
    const struct {
        const char* name;
        std::string frameMembers, directionMembers;
        std::function<void(Player*)> change;
        const char* quarters;
    } cases[] = {
        {"as it is", "", "", nothing, "rgbw"},
        {"flipped", "'flipX': true", "", nothing, "grwb"},
        {"flipped upside down", "'flipY': true", "", nothing, "bwrg"},
        {"mirrored by its frame", "'scalingX': -100", "", nothing, "grwb"},
        {"mirrored by its player", "", "", [](Player* player) { player->setScaleX(-10); }, "grwb"},
        {"turned by its frame", "'rotation': 90", "", nothing, "brwg"},
        {"turned by its player", "", "", [](Player* player) { player->setRotation(90); }, "brwg"},
        {"turned about its centre", "", "", heading(90), "brwg"},
        {"heading up", "", turnsAlone, heading(0), "gwrb"},
        {"heading left", "", turnsAlone, heading(270), "wbgr"},
        {"heading left, upright", "", turnsAlone + ", 'yFlip': true", heading(270), "grwb"},
    };
    for (const auto& [name, frameMembers, directionMembers, change, quarters] : cases) {
        const RefPtr<Player> player = play(directionMembers, frameMembers);
        change(player);
        EXPECT_EQ(quartersOf(player), quarters) << name;
    }
}

// A single filter that only recolours is drawn together with the picture; several filters use render targets. Both must
// look the same.
TEST_F(PlayerPicture, isChangedByItsFilters) {
    const auto showWith = [this](std::vector<std::pair<int, float>> shaders) {
        const RefPtr<Player> player = play();
        player->setRotation(30);
        for (const auto& [kind, strength] : shaders) player->setShader(kind, strength, 0);
        return drawn(player);
    };
    const Picture plain = showWith({});
    const Picture throughTargets =
        showWith({{Shader::ColorRgba, 1}, {Shader::ColorDark, 0.001f}}); // a fill without alpha
    int different = 0;
    for (size_t i = 0; i < plain.pixels.size(); ++i)
        different += std::abs(plain.pixels[i] - throughTargets.pixels[i]) > 2;
    EXPECT_EQ(different, 0) << "as large and as sharp as the picture itself";

    ASSERT_EQ(plain.at(30, 30), Color4B(255, 0, 0, 255));
    EXPECT_EQ(showWith({{Shader::ColorNega, 1}}).at(30, 30), Color4B(0, 255, 255, 255));
    EXPECT_EQ(showWith({{Shader::ColorNega, 1}, {Shader::ColorDark, 0.2f}}).at(30, 30), Color4B(0, 204, 204, 255));
}

// The squares begin at the picture's corner and end at its edges, so a fading mosaic doesn't move an object.
TEST_F(PlayerPicture, keepsItsPlaceAndSizeUnderAMosaic) {
    const auto getEdges = [](const Picture& picture) {
        std::vector<int> edges{windowWidth, windowHeight, 0, 0};
        for (int x = 0; x < windowWidth; ++x) {
            for (int y = 0; y < windowHeight; ++y) {
                if (picture.at(x, y) == Color4B::BLACK) continue;
                edges = {std::min(edges[0], x), std::min(edges[1], y), std::max(edges[2], x), std::max(edges[3], y)};
            }
        }
        return edges;
    };
    const RefPtr<Player> player = play();
    const std::vector<int> edges = getEdges(drawn(player));
    for (const float strength : {0.1f, 0.3f, 0.5f, 0.75f, 1.0f}) {
        player->setShader(Shader::Mosaic, strength, 0);
        EXPECT_EQ(getEdges(drawn(player)), edges) << strength;
    }
}

TEST_F(PlayerPicture, holdsImagesOverItsMiddle) {
    const RefPtr<Player> player = play();
    player->setExecActionSprite(-1, 255, 0);
    EXPECT_EQ(player->getExecActionSpriteList()->count(), 0);
    player->setExecActionSprite(1, 255, 1);
    player->setExecActionSprite(1, 128, 0);
    ASSERT_EQ(player->getExecActionSpriteList()->count(), 1);
    EXPECT_EQ(static_cast<PlayerSprite*>(player->getExecActionSpriteList()->getObjectAtIndex(0))->getOpacity(), 128);
    player->setExecActionSprite(1, 255, 0, ofHit);
    player->removeExecActionSpriteOf(ofHit);
    EXPECT_EQ(player->getExecActionSpriteList()->count(), 1) << "a hit takes only its own image away";
    player->removeExecActionSprite(0.5f);
    player->update(0.25f);
    EXPECT_EQ(player->getExecActionSpriteList()->count(), 1);
    for (int i = 0; i < 3; ++i) player->update(0.25f);
    EXPECT_EQ(player->getExecActionSpriteList()->count(), 0);
}
