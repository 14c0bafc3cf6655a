#include "input/Controls.h"

using namespace cocos2d;

TEST(Keys, reachTheGameUnderTheCodesOfItsMappings) {
    // The code that the game gets for each of the engine's codes, ten in a line. Mostly it is the same. Several keys
    // can be one to a game, and -1 is a key that the game doesn't hear.
    // clang-format off
    const std::vector<int> expected = {
        0, 1, 2, 3, 4, 5, 6, 7, 8, 9, // 0
        10, -1, 12, 12, 14, 14, 16, 16, 18, -1, // 10
        20, 21, 22, 23, 24, 25, 26, 27, 28, 29, // 20
        30, 71, 73, 70, 75, 35, 21, 37, 22, 26, // 30
        81, 27, 24, 29, 25, 20, 23, 47, 48, 49, // 40
        50, 51, 52, 53, 54, 55, 56, 57, 58, 59, // 50
        60, 61, 62, 63, 64, 65, 66, 67, 68, 69, // 60
        70, 71, 72, 73, 74, 75, 76, 77, 78, 79, // 70
        80, 81, 82, 83, 84, 85, 86, 87, 88, 89, // 80
        90, 91, 92, 93, 94, 95, 96, 97, 98, 99, // 90
        100, 101, 102, 103, 104, 105, 106, 107, 108, 109, // 100
        110, 111, 112, 113, 114, 115, 116, 117, 118, 119, // 110
        120, 121, 122, -1, 93, 94, 95, 96, 97, 98, // 120
        99, 100, 101, 102, 103, 104, 105, 106, 107, 108, // 130
        109, 110, 111, 112, 113, 114, 115, 116, 117, 118, // 140
        150, 151, 152, 153, -1, -1, 156, 157, 158, -1, // 150
        -1, -1, -1, -1, 10, 165, // 160
    };
    // clang-format on
    Controls controls({});
    EventDispatcher* dispatcher = controls.application.director->getEventDispatcher();
    for (int code = -1; code <= 166; ++code) {
        dispatcher->dispatch(EventKeyboard{EventKeyboard::Type::Pressed, code, 1});
        controls.turns();
        const __Array* keys = controls.input->getTriggeredKeyboard();
        const bool isHeard = code >= 0 && code < 166 && expected[code] >= 0;
        ASSERT_EQ(keys->count(), isHeard) << code;
        if (isHeard) {
            EXPECT_EQ(static_cast<__Integer*>(keys->getObjectAtIndex(0))->getValue(), expected[code]) << code;
        }
        dispatcher->dispatch(EventKeyboard{EventKeyboard::Type::Released, code, 1});
        controls.turns();
        EXPECT_EQ(controls.input->getPressedKeyboard()->count(), 0) << code;
    }
}

TEST(Keys, haveNamesForTheUser) {
    const Controls controls({});
    const struct {
        int pcCode;
        const char* name;
        const char* japanese;
    } cases[] = {
        {-1, "", ""},           {0, "W", "W"},          {6, "", ""},         {28, "Mouse", "マウス"},
        {32, "*", "*"},         {33, "Pause", "Pause"}, {58, "←", "←"},      {67, "Enter", "Enter"},
        {91, "Space", "Space"}, {93, "\"", "\""},       {124, "@", "@"},     {125, "A", "A"},
        {152, "\\", "\\"},      {156, "a", "a"},        {188, "Yen", "Yen"}, {190, "Search", "Search"},
        {197, "Play", "Play"},  {198, "", ""},
    };
    for (const auto& [pcCode, name, japanese] : cases) {
        GameManager::getInstance()->setEditorLocale("en_US");
        EXPECT_STREQ(InputController::getKeyCodeNamePc(pcCode), name) << pcCode;
        GameManager::getInstance()->setEditorLocale("ja_JP");
        EXPECT_STREQ(InputController::getKeyCodeNamePc(pcCode), japanese) << pcCode;
    }
}
