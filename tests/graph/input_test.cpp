#include "HeadlessGame.h"
#include "input/Controller.h"
#include "input/Events.h"
#include "input/WindowInput.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>
#include <SDL2/SDL.h>

using namespace cocos2d;

namespace {

// Writes down the input that a running node gets.
struct Ear {
    HeadlessGame game;
    Scene* scene = game.showScene();
    Node* node = Node::create();
    std::string heard;
    WindowInput window{game.director->getEventDispatcher()};

    Ear() {
        scene->addChild(node);
        auto* keyboard = EventListenerKeyboard::create();
        keyboard->onRawKeyPressed = [this](int code, int scan) { write("down", code, scan); };
        keyboard->onRawKeyReleased = [this](int code, int scan) { write("up", code, scan); };
        keyboard->onRawKeyRepeated = [this](int code, int scan) { write("again", code, scan); };
        keyboard->onCharacterInput = [this](int codePoint) { write("character", codePoint, 0); };
        listen(keyboard);
        auto* mouse = EventListenerMouse::create();
        mouse->onMouseDown = [this](const EventMouse& event) { write("click", event.x, event.y); };
        mouse->onMouseScroll = [this](const EventMouse& event) { write("wheel", event.scrollX, event.scrollY); };
        listen(mouse);
        auto* controller = EventListenerController::create();
        controller->onConnected = [this](Controller* pad) { heard += "[" + pad->getDeviceName() + "] "; };
        controller->onDisconnected = [this](Controller* pad) { write("gone", pad->getDeviceId(), 0); };
        controller->onButtonDown = [this](Controller* pad, int button) { write("down", pad->getDeviceId(), button); };
        controller->onButtonUp = [this](Controller* pad, int button) { write("up", pad->getDeviceId(), button); };
        controller->onAxis = [this](Controller* pad, int axis) { write("axis", axis, pad->getAxisRawStatus(axis)); };
        listen(controller);
    }
    void listen(EventListener* listener) {
        game.director->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, node);
    }
    void write(const std::string& what, float a, float b) {
        char text[64];
        snprintf(text, sizeof text, "%s %g %g, ", what.c_str(), a, b + 0); // turns -0 into 0
        heard += text;
    }
    std::string take() { return std::exchange(heard, {}); }
};

} // namespace

TEST(Input, keysHaveTheCodesOfStoredProjects) {
    for (char sign : {'\'', ',', '-', '.', '/', '0', '9', ';', '=', '[', '\\', ']'}) {
        EXPECT_EQ(WindowInput::keyCode(sign, false), sign + 28) << sign;
    }
    for (char letter = 'A'; letter <= 'Z'; ++letter) EXPECT_EQ(WindowInput::keyCode(letter, false), letter + 59);
    const struct {
        int key, code;
    } cases[] = {
        {GLFW_KEY_ESCAPE, 6},     {GLFW_KEY_ENTER, 10},      {GLFW_KEY_RIGHT_SHIFT, 13}, {GLFW_KEY_LEFT_CONTROL, 14},
        {GLFW_KEY_RIGHT_ALT, 17}, {GLFW_KEY_DELETE, 23},     {GLFW_KEY_LEFT, 26},        {GLFW_KEY_RIGHT, 27},
        {GLFW_KEY_UP, 28},        {GLFW_KEY_DOWN, 29},       {GLFW_KEY_KP_DIVIDE, 34},   {GLFW_KEY_KP_ENTER, 35},
        {GLFW_KEY_F1, 47},        {GLFW_KEY_F12, 58},        {GLFW_KEY_SPACE, 59},       {GLFW_KEY_GRAVE_ACCENT, 123},
        {GLFW_KEY_F13, -1},       {GLFW_KEY_LEFT_SUPER, -1}, {GLFW_KEY_UNKNOWN, -1},     {GLFW_KEY_KP_EQUAL, -1},
    };
    for (const auto& [key, code] : cases) EXPECT_EQ(WindowInput::keyCode(key, false), code) << key;
}

TEST(Input, aReleaseHasTheCodeOfItsPressWhateverNumLockSays) {
    Ear ear;
    ear.window.key(GLFW_KEY_KP_8, 80, GLFW_PRESS, GLFW_MOD_NUM_LOCK);
    ear.window.key(GLFW_KEY_KP_8, 80, GLFW_REPEAT, 0);
    ear.window.key(GLFW_KEY_KP_8, 80, GLFW_RELEASE, 0);
    EXPECT_EQ(ear.take(), "down 84 80, again 84 80, up 84 80, ");
    ear.window.key(GLFW_KEY_KP_8, 80, GLFW_PRESS, 0);
    ear.window.key(GLFW_KEY_LEFT_SUPER, 133, GLFW_PRESS, 0);
    ear.window.character(0x65e5);
    EXPECT_EQ(ear.take(), "down 37 80, character 26085 0, ");
}

TEST(Input, theWheelSendsWholeNotchesDownwardPositive) {
    Ear ear;
    ear.window.mouseMove({100, 190});
    ear.window.mouseButton(GLFW_MOUSE_BUTTON_LEFT, GLFW_PRESS);
    for (int i = 0; i < 3; ++i) ear.window.scroll(0, -0.4);
    EXPECT_EQ(ear.take(), "click 100 190, wheel 0 1, ");
    for (int i = 0; i < 10; ++i) ear.window.scroll(0, 0.1);
    ear.window.scroll(0, 2.2);
    EXPECT_EQ(ear.take(), "wheel 0 -3, ");
}

TEST(Input, onlyRunningNodesHearAndEachAsLongAsItIsNotCleanedUp) {
    Ear ear;
    auto* second = EventListenerKeyboard::create();
    second->onKeyPressed = [&](int) {
        ear.heard += "second ";
        ear.node->removeFromParent(); // removes the listeners while they are being called
    };
    ear.listen(second);
    auto* third = EventListenerKeyboard::create();
    third->onKeyPressed = [&](int) { ear.heard += "third "; };
    ear.listen(third);
    const RefPtr<Node> keep(ear.node);
    ear.window.key(GLFW_KEY_A, 38, GLFW_PRESS, 0);
    EXPECT_EQ(ear.take(), "down 124 38, second ");
    ear.scene->addChild(ear.node);
    ear.window.key(GLFW_KEY_A, 38, GLFW_RELEASE, 0);
    EXPECT_EQ(ear.take(), "");
}

// Uses virtual pads of the input library, so that none has to be plugged in. Their own names don't matter.
TEST(Input, padsSpeakAsTheFamilyOfTheirLayoutAndRestWithoutTheFocus) {
    const struct {
        SDL_JoystickType type;
        Uint16 vendor, product;
        const char* name;
        const char* heard;
        const char* letGo;
    } cases[] = {
        {SDL_JOYSTICK_TYPE_GAMECONTROLLER, 0x045e, 0x0b13, "Some Wireless Controller",
         "[Xbox 360 Controller] axis 4 -1, axis 5 -1, down 0 0, down 0 13, axis 1 1, axis 4 1, ",
         "up 0 0, up 0 13, axis 1 0, axis 4 -1, "},
        {SDL_JOYSTICK_TYPE_GAMECONTROLLER, 0x054c, 0x0ce6, "Some pad",
         "[Wireless Controller] axis 3 -1, axis 4 -1, down 0 1, down 0 6, down 0 17, axis 1 -1, axis 3 1, ",
         "up 0 1, up 0 6, up 0 17, axis 1 0, axis 3 -1, "},
        {SDL_JOYSTICK_TYPE_UNKNOWN, 1, 1, "Some Wireless Controller",
         "[Some Wireless Gamepad] down 0 0, down 0 13, axis 1 -1, axis 4 1, ", "up 0 0, up 0 13, axis 1 0, axis 4 0, "},
    };
    Controller::poll(true);
    for (const auto& [type, vendor, product, name, heard, letGo] : cases) {
        SDL_VirtualJoystickDesc description{};
        description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
        description.type = type;
        description.naxes = SDL_CONTROLLER_AXIS_MAX;
        description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
        description.vendor_id = vendor;
        description.product_id = product;
        description.name = name;
        const int index = SDL_JoystickAttachVirtualEx(&description);
        ASSERT_GE(index, 0) << SDL_GetError();
        Ear ear;
        Controller::poll(true);
        SDL_Joystick* pad = SDL_JoystickOpen(index);
        SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_A, 1);
        SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_DPAD_LEFT, 1);
        SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, -32768); // the stick is up
        SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_TRIGGERLEFT, 32767);
        Controller::poll(true);
        EXPECT_EQ(ear.take(), heard);
        Controller::poll(false);
        EXPECT_EQ(ear.take(), letGo);
        SDL_JoystickClose(pad);
        SDL_JoystickDetachVirtual(index);
        Controller::poll(true);
        EXPECT_EQ(ear.take(), "gone 0 0, ");
    }
}

TEST(Input, aPadSendsItsChangesAndIsFoundAgain) {
    Ear ear;
    Controller::Reading pad{"Some pad", {0, 0}, {0}};
    Controller::report(0, &pad);
    Controller::report(0, &pad);
    EXPECT_EQ(ear.take(), "[Some pad] ");
    pad.buttons[1] = 1;
    pad.axes[0] = 0.25f;
    Controller::report(0, &pad);
    pad.buttons[1] = 0;
    Controller::startDiscoveryController();
    Controller::report(0, &pad);
    EXPECT_EQ(ear.take(), "down 0 1, axis 0 0.25, [Some pad] up 0 1, ");
    ASSERT_EQ(Controller::s_allController.size(), 1u);
    Controller::report(0, nullptr);
    Controller::report(0, nullptr);
    EXPECT_EQ(ear.take(), "gone 0 0, ");
    EXPECT_TRUE(Controller::s_allController.empty());
}
