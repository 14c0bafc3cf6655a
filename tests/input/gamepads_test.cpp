#include "input/Controls.h"
#include "KeyReplay.h"

using namespace cocos2d;

namespace {

// A pad at rest. Triggers rest at -1, if the family has them.
Controller::Reading padOf(const std::string& name) {
    const bool isXbox = name == "Xbox 360 Controller", isWireless = name == "Wireless Controller";
    return {name,
            std::vector<unsigned char>(18, 0),
            {0, 0, 0, isWireless ? -1.f : 0.f, isXbox || isWireless ? -1.f : 0.f, isXbox ? -1.f : 0.f}};
}

} // namespace

TEST(Gamepads, pressTheDirectionsOfTheirSticks) {
    // Up, down, left and right of the left stick, up of the right one, a trigger, and a button.
    Controls controls({bound(1, -1, 24, 24, 20), bound(2, -1, 26, 26, 21), bound(3, -1, 27, 27, 18),
                       bound(4, -1, 25, 25, 19), bound(5, -1, 28, 28, 24), bound(6, -1, 23, 22),
                       bound(7, -1, 3, 3, 3)});
    const struct {
        const char* name;
        int axis;
        float position;
        int key; // the only operation key that is pressed
        float value;
    } cases[] = {
        {"Xbox 360 Controller", 1, 1, 1, 1},
        {"Xbox 360 Controller", 1, -0.7f, 2, -0.7f},
        {"Xbox 360 Controller", 0, -1, 3, -1},
        {"Xbox 360 Controller", 0, 0.45f, 4, 0.45f},
        {"Xbox 360 Controller", 3, 1, 5, 1},
        {"Xbox 360 Controller", 5, -0.3f, 6, -0.3f},
        {"Wireless Controller", 1, -1, 1, 0},
        {"Wireless Controller", 1, 1, 2, 0},
        {"Wireless Controller", 5, -1, 5, 0},
        {"Wireless Controller", 4, -0.3f, 6, -0.3f},
        {"Some pad", 1, -1, 1, -1},
        {"Some pad", 0, 1, 4, 1},
        {"Some pad", 3, -1, 5, -1},
        {"Some pad", 0, 0.3f, 0, 0},
    };
    for (const auto& [name, axis, position, key, value] : cases) {
        const std::string text =
            std::string(name) + " axis " + std::to_string(axis) + " at " + std::to_string(position);
        Controller::Reading pad = padOf(name);
        Controller::report(2, &pad);
        controls.turns(2);
        pad.axes[axis] = position;
        Controller::report(2, &pad);
        controls.turns();
        for (int other = 1; other <= 7; ++other) {
            EXPECT_EQ(controls.stateOf(other), other == key ? "tp" : "-") << text << ", key " << other;
        }
        EXPECT_EQ(controls.input->getController(3)->getOperationKeyValue(key), value) << text;
        controls.turns();
        EXPECT_EQ(controls.stateOf(key), key ? "p" : "-") << text;
        Controller::report(2, nullptr);
        controls.turns();
        EXPECT_TRUE(controls.input->isNoneInput(0)) << text;
    }
}

TEST(Gamepads, areReadAnewAfterASceneChange) {
    for (const char* name : {"Xbox 360 Controller", "Some pad"}) {
        Controls controls({bound(1, -1, 25, -1, 19), bound(2, -1, 0, -1, 0)});
        Controller::Reading pad = padOf(name);
        Controller::report(0, &pad);
        controls.turns(2);
        pad.axes[0] = 1;
        pad.buttons[0] = 1;
        Controller::report(0, &pad);
        controls.turns(2);
        GameManager::getInstance()->setIsSceneMoving(true);
        controls.input->reset(false);
        controls.turns();
        pad.axes[0] = 0; // only the stick returns, the button stays down
        Controller::report(0, &pad);
        controls.turns();
        GameManager::getInstance()->setIsSceneMoving(false);
        controls.turns(2);
        EXPECT_EQ(controls.stateOf(1), "-") << name << ": the stick was let go meanwhile";
        EXPECT_EQ(controls.stateOf(2), "p") << name;
    }
}

TEST(Gamepads, releaseAllKeysWhenTheyAreUnplugged) {
    Controls controls({bound(1, -1, 0, 0, 0)});
    Controller::Reading pad = padOf("Some pad");
    pad.buttons[0] = 1;
    Controller::report(0, &pad);
    controls.turns();
    EXPECT_EQ(controls.stateOf(1), "tp") << "a button counts from the first moment";
    EXPECT_EQ(controls.input->getTypeInput(0), InputGamepadData::otherGamepad);
    Controller::report(0, nullptr);
    controls.turns();
    EXPECT_EQ(controls.stateOf(1), "-");
    pad = padOf("Xbox 360 Controller");
    Controller::report(0, &pad);
    controls.turns();
    EXPECT_EQ(controls.stateOf(1), "-");
    EXPECT_EQ(controls.input->getTypeInput(0), InputGamepadData::xbox360);
}

// --- players ---

TEST(Players, getTheControllerOnWhichTheyPressAKey) {
    Controls controls({bound(1, 0, 0, 0, 0)}, 2);
    const Controller::Reading rest = padOf("Xbox 360 Controller");
    Controller::Reading pad = rest;
    Controller::report(4, &pad);
    controls.turns(2);
    EXPECT_EQ(controls.common(18)->getValue(), -1);
    EXPECT_TRUE(controls.input->isReleasing(1, 1)) << "without a controller no key is held";

    pad.buttons[0] = 1;
    Controller::report(4, &pad);
    controls.turns();
    EXPECT_EQ(controls.common(18)->getValue(), 5) << "in the same frame";
    EXPECT_EQ(controls.common(19)->getValue(), -1) << "the other player needs another one";
    EXPECT_TRUE(controls.input->isTriggered(1, 1, 1, 1, 1)) << "and this press counts already";
}

TEST(Players, takeAnotherControllerWhenTheirsIsGone) {
    constexpr int player1 = norv::data::ProjectVariableController1, firstPad = 1, thirdPad = 3;
    for (const int next : {0, thirdPad}) {
        Controls controls({bound(1, 0, 0, 0, 0)}, 2);
        Controller::Reading pad = padOf("Xbox 360 Controller");
        const auto press = [&](int controller, bool down) {
            pad.buttons[0] = down;
            if (controller > 0) Controller::report(controller - 1, &pad);
            if (controller == 0) KeyReplay({{'W', 0, 2}}).turns(2);
            controls.turns(2);
        };
        press(firstPad, true);
        EXPECT_EQ(controls.common(player1)->getValue(), firstPad);
        Controller::report(firstPad - 1, nullptr);
        controls.turns(2);
        EXPECT_EQ(controls.common(player1)->getValue(), firstPad) << "it may come back";
        press(next, true);
        EXPECT_EQ(controls.common(player1)->getValue(), next);
        EXPECT_EQ(controls.input->getSelectController(1), controls.input->getController(next));

        press(firstPad, true);
        EXPECT_EQ(controls.common(player1)->getValue(), next);
        EXPECT_EQ(controls.common(player1 + 1)->getValue(), firstPad) << "it is free for the second player";
    }
}

TEST(Players, takeTheControllersOfTheirObjects) {
    Controls controls({}, 9); // the game has variables for fewer players
    constexpr int firstVariable = norv::data::ProjectVariableController1;
    const struct {
        int controller, player;
    } cases[] = {{-2, -1}, {-1, -1}, {99, -1}, {0, 1}, {7, 2}, {0, 1}, {3, 3}, {4, 4}, {5, -1}, {7, 2}};
    for (const auto& [controller, player] : cases) {
        EXPECT_EQ(controls.input->getPlayControllerId(controller), player) << controller;
        if (player < 0) continue;
        EXPECT_EQ(controls.common(firstVariable + player - 1)->getValue(), controller);
    }
    EXPECT_EQ(controls.common(norv::data::ProjectVariableMouseX)->getValue(), -1);

    controls.common(firstVariable + 1)->setValue(-1); // as a command does
    controls.input->setupController(firstVariable + 1);
    EXPECT_FALSE(controls.input->getSelectController(2));
    controls.common(firstVariable + 1)->setValue(0);
    controls.input->setupController(firstVariable + 1);
    controls.turns();
    EXPECT_EQ(controls.input->getSelectController(2), controls.input->getController(0)) << "two on one keyboard";
}
