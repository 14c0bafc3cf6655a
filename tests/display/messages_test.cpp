#include "action/Commands.h"
#include "Allocations.h"
#include "Lib/display/ActionCommandMessageTextUi.h"
#include "Lib/display/ActionCommandScrollMessageTextUi.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ObjectParameterUi.h"
#include "Lib/text/TextGui.h"
#include "manager/input/InputManager.h"

#include <algorithm>

using namespace norv;
using cocos2d::Vec2;

namespace {

constexpr int left = 26; // of the arrow keys, in the engine's numbers

// Text 1 says "Hello" in a font of the size 20; text 2 has no font. Object 1 has actions that lead nowhere; the third
// one waits.
const std::string texts =
    "'gameInformation': {'language': ['en_US']}, 'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 20}],"
    "'textList': [{'id': 1, 'fontId': 1, 'text': {'en_US': 'Hello'}}, {'id': 2, 'fontId': 9, 'text': {}}],"
    "'variableList': [{'id': 100, 'initialValue': 7}], 'inputMapping': {'operationKeyList': [], 'inputMappingList': "
    "[{'id': 1, 'keyId': 1, 'pcInput': 58, 'custom1Input': -1, 'custom2Input': -1, 'diInput': -1}]}";

class Messages : public testing::Test {
protected:
    SettledWorld world{{object("'actionList': " + listed({action(), action(), action(commands({wait(300)}))}) +
                               ", 'additionalDisplayList': " +
                               listed({"'showText': true, 'textId': 1", "'paramDisplayType': 1, 'variableId': 100",
                                       "'paramDisplayType': 1, 'variableId': 100", "'hide': true"}))},
                       {placed(1, 100, 200), placed(1, 300, 200)},
                       "",
                       texts};
    GuiManager* const gui = GuiManager::getInstance();

    void show(const std::string& fields, int place = 1) {
        run(world.at(place), command(26, "messageShow", with(fields, "'textFlag': true, 'textId': 1")));
    }
    void scroll(const std::string& fields) {
        run(world.at(1), command(27, "scrollMessageShow", with(fields, "'textId': 1, 'scrollSpeed': 2")));
    }
    int count(int place = 1) const {
        cocos2d::__Array* windows = cocos2d::__Array::create();
        gui->getActionCommandMessageGui(world.at(place), windows);
        const int messages = windows->count();
        gui->getActionCommandScrollMessageGui(world.at(place), windows);
        return messages + windows->count();
    }
    int countSeen() const {
        const auto isSeen = [](const auto& part) {
            return dynamic_cast<ActionCommandTextUi*>(part.get()) && part->isVisible();
        };
        const auto& parts = world.at(1)->getChildren();
        return static_cast<int>(std::count_if(parts.begin(), parts.end(), isSeen));
    }
};

} // namespace

TEST_F(Messages, closeWhenTheirTimeIsOverAlsoWhileTheyStopTheGame) {
    show("'gameStop': true, 'duration300': 50");
    EXPECT_FALSE(gui->getGameStop());
    world.frames(1);
    EXPECT_TRUE(gui->getGameStop());
    EXPECT_TRUE(gui->getObjectStop());
    const float time = world.scene->getElapsedTime();
    world.frames(9);
    EXPECT_EQ(count(), 1);
    EXPECT_EQ(world.scene->getElapsedTime(), time);
    world.frames(1);
    EXPECT_EQ(count(), 0);
    EXPECT_FALSE(gui->getGameStop());
}

TEST_F(Messages, closeWithTheirActionAndWithTheirObject) {
    show("'durationUnlimited': true, 'actionChangeHide': true");
    show("'durationUnlimited': true");
    show("'durationUnlimited': true", 2);
    show("'durationUnlimited': true, 'positionType': 1");
    EXPECT_EQ(count(), 2) << "it has locked no object";
    world.at(2)->getPlayObjectData()->addLocking(world.at(1)->getInstanceId());
    show("'durationUnlimited': true, 'positionType': 1");
    EXPECT_EQ(count(), 3);
    world.at(1)->playAction(2, -1, -1);
    world.frames(2);
    EXPECT_EQ(count(), 2);
    world.at(2)->removeSelf(false, false, 0);
    EXPECT_EQ(count(), 1);
}

// Each window stays for so many frames after its last one, or until another one opens in its place.
TEST_F(Messages, areSeenUntilTheNextTextCanFollow) {
    const std::string large = "'windowWidth': 90, 'windowHeight': 30, ";
    const struct {
        const char* window;
        int actionId; // begun by a command while the window is open
        int frames;
    } cases[] = {{"'duration300': 5", 1, 0},
                 {"'duration300': 5, 'objectStop': true", 1, 1},
                 {"'duration300': 5, 'gameStop': true", 1, 1},
                 {"'durationUnlimited': true, 'actionChangeHide': true", 2, 0}, // it has no commands
                 {"'durationUnlimited': true, 'actionChangeHide': true", 3, 1}};
    for (const auto& [window, actionId, frames] : cases) {
        for (const bool isFollowed : {false, true}) {
            world.at(1)->playAction(1, -1, -1);
            world.frames(1);
            show(large + window);
            world.frames(1);
            EXPECT_EQ(countSeen(), 1) << window;
            if (actionId != 1) world.at(1)->playAction(actionId, -1, -1);
            if (isFollowed) show(large + "'duration300': 5");
            gui->update(1 / 60.0f);
            EXPECT_EQ(countSeen(), isFollowed ? 1 : frames) << window << ", action " << actionId;
            EXPECT_EQ(count(), isFollowed) << "for the game it is over";
            world.frames(2);
            EXPECT_EQ(countSeen(), 0) << window << ", action " << actionId;
        }
    }
}

TEST_F(Messages, giveWayInTheirLastFrameToANewOneInTheirPlace) {
    const struct {
        const char* place; // of the new one
        int seen;
    } cases[] = {{"'adjustX': 80", 1}, {"'adjustX': 90", 2}};
    for (const auto& [place, seen] : cases) {
        const std::string window = "'windowWidth': 90, 'windowHeight': 30, 'duration300': 10";
        show(window);
        world.frames(1);
        show(with(place, window));
        world.frames(1);
        EXPECT_EQ(countSeen(), seen) << place;
        world.frames(2);
        EXPECT_EQ(countSeen(), 0);
    }
}

TEST_F(Messages, closeByAKeyThatIsPressedWhileTheyAreSeen) {
    InputManager* input = InputManager::getInstance();
    input->init(GameManager::getInstance()->getProjectData()->getInputMapping());
    const auto frameWith = [&](bool isDown) {
        isDown ? input->getInputDataRaw()->registerKeyPressed(left, 1)
               : input->getInputDataRaw()->registerKeyReleased(left, 1);
        input->update(1 / 60.0f);
        world.frames(1);
    };
    show("'durationUnlimited': true, 'closeByKey': true, 'keyId': 1");
    frameWith(true);
    frameWith(true);
    EXPECT_EQ(count(), 1) << "the key that opened it";
    frameWith(false);
    frameWith(true);
    world.frames(1);
    EXPECT_EQ(count(), 0);
}

TEST_F(Messages, scrollUntilTheTextHasPassed) {
    const int height = 22; // of the text; it passes a window of 100 with a margin of 10 in (100 + 22) / 2 steps
    for (const char* direction : {"true", "false"}) {
        scroll(std::string("'backgroundHeight': 100, 'backgroundWidth': 90, 'topBottomMargin': 10, 'scrollUp': ") +
               direction);
        world.frames((100 + height) / 2);
        EXPECT_EQ(count(), 1);
        world.frames(1);
        EXPECT_EQ(count(), 0);
    }
    scroll("'backgroundHeight': 100, 'backgroundWidth': 90, 'scrollSpeed': 0, 'gameStop': true");
    world.frames(1);
    EXPECT_EQ(count(), 1);
    EXPECT_FALSE(gui->getGameStop()) << "for it would never end";
}

TEST_F(Messages, standBesideTheirObject) {
    cocos2d::__Array* displays = cocos2d::__Array::create();
    ASSERT_EQ(gui->getGuiList(displays, world.at(1)), 3) << "one is hidden";
    const auto at = [&](int place) { return static_cast<cocos2d::Node*>(displays->getObjectAtIndex(place)); };
    EXPECT_EQ(at(2)->getLocalZOrder(), at(1)->getLocalZOrder() + 1) << "the last gauge lies in front";
    EXPECT_GT(at(1)->getLocalZOrder(), world.at(1)->getPlayer()->getLocalZOrder()) << "and all before the picture";
    world.at(1)->setPosition(Vec2(150.7f, 210));
    world.frames(1);
    EXPECT_EQ(at(0)->getChildren()[0]->getPosition(), Vec2(151, 270));
    run(world.at(1), command(3, "objectChange", "'objectId': 1, 'probability': 100"));
    EXPECT_EQ(gui->getGuiList(displays, world.at(1)), 3 + 3) << "the successor's don't blink";
    world.frames(1);
    EXPECT_EQ(gui->getGuiList(displays, world.at(1)), 6 + 3);
    world.at(1)->removeSelf(false, false, 0);
    EXPECT_EQ(gui->getGuiList(displays, world.at(2)), 9 + 3);
}

TEST_F(Messages, takeNoMemoryForNumbersThatChange) {
    show("'textFlag': false, 'fontId': 1, 'variableObjectId': -2, 'variableId': 2, 'windowWidth': 90,"
         "'windowHeight': 30, 'durationUnlimited': true");
    size_t before = 0;
    for (int hp = 10; hp < 50; ++hp) {
        if (hp == 30) before = allocations; // every digit has been shown once
        world.at(1)->getPlayObjectData()->setHp(hp);
        gui->update(1 / 60.0f);
    }
    EXPECT_EQ(allocations, before);
}

TEST_F(Messages, needATextAndItsFont) {
    show("'textId': 2, 'durationUnlimited': true");
    show("'textId': 3, 'durationUnlimited': true");
    show("'textId': -1, 'durationUnlimited': true");
    show("'textFlag': false, 'fontId': 3, 'durationUnlimited': true");
    scroll("'textId': -1");
    EXPECT_EQ(count(), 0);
}
