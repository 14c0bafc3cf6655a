#include "animation/Animations.h"
#include "animation/GifFile.h"
#include "data/ImageData.h"
#include "Lib/animation/GifPlayer.h"
#include "Lib/animation/ImagePlayer.h"
#include "render/Texture2D.h"

using namespace cocos2d;
using namespace norv;

namespace {

// Two sheets, a picture that is missing, and a GIF file of 4 × 2 pixels; each resource set of the animation shows one.
class Pictures : public AnimationTest {
protected:
    void SetUp() override {
        useProject("'imageList': " + listed({"'filename': 'three_by_two.png'", "'filename': 'three_by_two.png'",
                                             "'filename': 'missing.png'", "'filename': 'moving.gif'"}));
        const std::string gif = mFolder.write("moving.gif", makeGif(4, 2, {{0, 0, 4, 2, 0, 10}, {0, 0, 4, 2, 1, 10}}));
        data::ProjectData* project = GameManager::getInstance()->getProjectData();
        project->getImageData(4)->setFilename(__String::create(gif));
        project->getImageData(1)->setTexWidth(128);
        project->getImageData(1)->setTexHeight(96);
    }

    static RefPtr<Player> walker(const std::string& directionMembers, int columns, int rows) {
        const std::string counts =
            ", 'hdivCount': " + std::to_string(columns) + ", 'vdivCount': " + std::to_string(rows);
        return playing(directionMembers, "'infiniteLoop': true",
                       "'resourceSetIdNameList': [1, 'plain', 2, 'other', 3, 'lost', 4, 'moving'],"
                       "'resourceInfoList': [{'id': 1, 'image': true, 'imageId': 1,"
                       "'resourceSetIdImageIdList': [1, 1, 2, 2, 3, 3, 4, 4]" +
                           counts + "}]");
    }

    // The picture node as it would be drawn.
    static const Sprite& pictureOf(Player* player) {
        player->visit(Director::getInstance()->getRenderer(), Mat4::IDENTITY, 0);
        return *dynamic_cast<Sprite*>(player->getBasePlayer()->getPictureNode());
    }

    TestFolder mFolder;
};

} // namespace

TEST_F(Pictures, areCellsOfTheSheet) {
    const std::string frames =
        "'frameList': " + listed({frame(5, "'imageTileX': 3, 'imageTileY': 1, 'flipX': true, 'alpha': 100, 'g': 7")});
    const RefPtr<Player> player = walker(frames, 4, 2);
    const Sprite& picture = pictureOf(player);
    EXPECT_EQ(picture.getTextureRect(), Rect(96, 48, 32, 48));
    EXPECT_TRUE(picture.isFlippedX());
    EXPECT_EQ(picture.getColor(), Color3B(255, 7, 255));
    player->setOpacity(51); // fading the player also fades its picture
    EXPECT_EQ(picture.getDisplayedOpacity(), 20);
    EXPECT_EQ(pictureOf(walker("", 0, 2)).getTextureRect(), Rect(0, 0, 128, 48));
}

TEST_F(Pictures, changeWithTheResourceSetWhileTheMotionGoesOn) {
    const RefPtr<Player> player = walker("'frameList': " + listed({frame(10), frame(20)}), 4, 2);
    for (int i = 0; i < 3; ++i) player->update(step);
    const auto frameNumber = [&] { return player->getBasePlayer()->getCurrentAnimationMotion()->getCurrentFrameNo(); };
    EXPECT_EQ(frameNumber(), 1);

    player->setResourceSetName("unknown");
    EXPECT_EQ(player->getNodePlayer()->getContentSize(), Size(32, 48));
    player->setResourceSetName("other");
    EXPECT_EQ(player->getNodePlayer()->getContentSize(), Size(0, 1)); // 3 × 2 pixels cut into 4 × 2
    player->setResourceSetName("lost");
    EXPECT_EQ(player->getNodePlayer()->getContentSize(), Size(32, 48)); // the size that the direction names
    EXPECT_EQ(pictureOf(player).getTexture(), nullptr);
    player->setResourceSetName("moving");
    EXPECT_NE(dynamic_cast<GifPlayer*>(player->getBasePlayer()), nullptr);
    EXPECT_EQ(player->getNodePlayer()->getContentSize(), Size(4, 2));
    EXPECT_EQ(player->getNodePlayer()->getChildrenCount(), 1);
    EXPECT_EQ(frameNumber(), 1);
    player->setResourceSetId(77); // a set that the resource doesn't have: it shows its first picture
    EXPECT_NE(dynamic_cast<ImagePlayer*>(player->getBasePlayer()), nullptr);
    EXPECT_EQ(frameNumber(), 1);
}

TEST_F(Pictures, ofAGifFileFollowTheMotionAndCountAsFrames) {
    const RefPtr<Player> player = walker("", 1, 1);
    player->setResourceSetId(4);
    AnimationMotion* motion = player->getBasePlayer()->getCurrentAnimationMotion();
    std::string shown;
    const Texture2D* first = pictureOf(player).getTexture();
    for (int i = 0; i < 14; ++i) {
        player->update(step);
        shown += pictureOf(player).getTexture() == first ? '0' : '1';
    }
    EXPECT_EQ(shown, "00000011111100"); // 30 ticks each
    motion->setFixedFrame(1);
    player->update(step);
    EXPECT_NE(pictureOf(player).getTexture(), first);
    motion->setFixedFrame(-1);
    motion->setFixedFrame(-2);
    EXPECT_EQ(motion->getFixedFrame(), 1);
}
