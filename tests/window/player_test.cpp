#include "animation/Animations.h"
#include "data/ImageData.h"
#include "render/Image.h"
#include "render/TextureCache.h"
#include "window/Window.h"

using namespace cocos2d;
using namespace norv;

namespace {

// A letter for the colour of each quarter, row by row.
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

class PlayerPicture : public AnimationTest {};

TEST_F(PlayerPicture, isFlippedMirroredAndTurned) {
    // Red and green above blue and white.
    const uint8_t texels[] = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255};
    const auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(texels, 2, 2);
    openWindow()->getTextureCache()->addImage(image, FIXTURES "quarters.png");
    useProject("'imageList': [{'id': 1, 'filename': 'quarters.png'}]");
    GameManager::getInstance()->getProjectData()->getImageData(1)->setTexWidth(2);
    GameManager::getInstance()->getProjectData()->getImageData(1)->setTexHeight(2);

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
        const RefPtr<Player> player =
            playing(with(directionMembers, "'frameList': " + listed({frame(10, frameMembers)})), "",
                    "'originType': 1, 'resourceInfoList': [{'id': 1, 'image': true, 'imageId': 1}]");
        player->setPosition(32, 24);
        player->setScale(10);
        change(player);
        EXPECT_EQ(quartersOf(player), quarters) << name;
    }
}
