#include "action/Commands.h"
#include "Lib/display/Gui.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ImageManager.h"
#include "Lib/display/ShownPicture.h"
#include "Lib/scene/Camera.h"
#include "render/Sprite.h"

using namespace norv;
using cocos2d::Node;
using cocos2d::Vec2;

namespace {

Vec2 seenPlace(const Node* node) { return node->getParent()->convertToWorldSpace(node->getPosition()); }

} // namespace

// The layers scroll at half and at one and a half of the scene's speed. The object is on the second one.
TEST(ShownThings, standStillBesideTheirObjectAndOnTheScreenWhateverHoldsThem) {
    for (const char* holder : {"'priority': false", "'priority': true, 'priorityType': 0",
                               "'priority': true, 'priorityType': 1", "'priority': true, 'priorityType': 2"}) {
        const SettledWorld world(
            {object()}, {placed(1, 100, 200, "'layerIndex': 1")}, "'horzScreenCount': 4, 'layerMoveSpeed': [150, 50]",
            "'gameInformation': {'language': ['en_US']}, 'fontList': [{'id': 1, 'fontName': "
            "'arial', 'fontSize': 20}], 'textList': [{'id': 1, 'fontId': 1, 'text': {'en_US': "
            "'Hello'}}], 'imageList': [{'id': 1, 'name': '', 'filename': '" FIXTURES "three_by_two.png'}]");
        const Object* speaker = world.at(1);
        const std::string fields = with(holder, "'durationUnlimited': true, 'positionType': ");
        for (const char* position : {"0", "2"}) {
            run(speaker, command(26, "messageShow", fields + position + ", 'textFlag': true, 'textId': 1"));
        }
        run(speaker, command(30, "imageShow", fields + "0, 'imageId': 1, 'defaultSize': true"));
        cocos2d::__Array* texts = cocos2d::__Array::create();
        ASSERT_EQ(GuiManager::getInstance()->getGuiList(texts, speaker), 2);
        const auto windowOf = [&](int place) {
            return static_cast<Node*>(texts->getObjectAtIndex(place))->getChildren()[0].get();
        };
        const auto* image =
            static_cast<ShownPicture*>(ImageManager::getInstance()->getImageList()->getObjectAtIndex(0));
        Camera* camera = world.scene->getCamera();
        for (const float x : {320.0f, 700.0f, 1500.0f}) {
            camera->setPosition({x, 240}, 0);
            world.scene->update(1 / 60.0f);
            const Vec2 place =
                speaker->getSceneLayer()->convertToWorldSpace(speaker->toEngine(speaker->getCenterPosition()));
            EXPECT_EQ(seenPlace(windowOf(0)), place) << holder << ", view at " << x;
            EXPECT_EQ(seenPlace(image->getSprite()), place) << holder << ", view at " << x;
            EXPECT_EQ(seenPlace(windowOf(1)), Vec2(x - 320, 480)) << holder << ", view at " << x;
        }
    }
}
