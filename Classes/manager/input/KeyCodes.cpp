#include "manager/input/KeyCodes.h"

#include "manager/GameManager.h"

#include <numeric>

namespace {

// Keys of the engine that count as other keys for a game.
struct KeyRun {
    int engineCode, count, keyCode; // the codes on both sides rise together
};
constexpr KeyRun folded[] = {
    {13, 1, 12},                                         // right shift, control and alt
    {15, 1, 14},  {17, 1, 16}, {31, 1, 71},              // keypad + - * /
    {32, 1, 73},  {33, 1, 70}, {34, 1, 75}, {36, 1, 21}, // keypad without Num Lock; "up" stays a key of its own
    {38, 1, 22},  {39, 1, 26}, {40, 1, 81}, {41, 1, 27}, {42, 1, 24},
    {43, 1, 29},  {44, 1, 25}, {45, 1, 20}, {46, 1, 23}, {124, 26, 93}, // a to z
    {164, 1, 10},                                                       // enter
};
constexpr int unheard[] = {11, 19, 123, 154, 155, 159, 160, 161, 162, 163};

constexpr auto keyCodes = [] {
    std::array<short, keyCodeCount> codes{};
    std::iota(codes.begin(), codes.end(), 0);
    for (const KeyRun& run : folded) std::iota(&codes[run.engineCode], &codes[run.engineCode] + run.count, run.keyCode);
    for (const int code : unheard) codes[code] = -1;
    return codes;
}();

constexpr auto reservedInputs = [] {
    std::array<int, firstKeyPcCode> inputs{};
    for (const ReservedKeyCode& reserved : reservedKeyCodes) inputs[reserved.pcCode] = reserved.keyCode;
    return inputs;
}();

// The names of keys by key code.
constexpr std::array<const char*, keyCodeCount> keyNames = {
    "*",        "Pause",     "Scrol Lock", "Print",  "SysRq", "Break",      "Esc", "Backspace",  "Tab",    "Back Tab",
    "Return",   "Caps Lock", "Shift",      "*",      "Ctrl",  "*",          "Alt", "*",          "Menu",   "Hyper",
    "Insert",   "Home",      "Page Up",    "Delete", "End",   "Page Down",  "←",   "→",          "↑",      "↓",
    "Num Lock", "*",         "*",          "*",      "*",     "Enter",      "*",   "*",          "*",      "*",
    "*",        "*",         "*",          "*",      "*",     "*",          "*",   "F1",         "F2",     "F3",
    "F4",       "F5",        "F6",         "F7",     "F8",    "F9",         "F10", "F11",        "F12",    "Space",
    "!",        "\"",        "#",          "$",      "%",     "CIRCUMFLEX", "&",   "'",          "(",      ")",
    "*",        "+",         ",",          "-",      ".",     "/",          "0",   "1",          "2",      "3",
    "4",        "5",         "6",          "7",      "8",     "9",          ":",   ";",          "<",      "=",
    ">",        "?",         "@",          "A",      "B",     "C",          "D",   "E",          "F",      "G",
    "H",        "I",         "J",          "K",      "L",     "M",          "N",   "O",          "P",      "Q",
    "R",        "S",         "T",          "U",      "V",     "W",          "X",   "Y",          "Z",      "[",
    "\\",       "]",         "_",          "`",      "a",     "b",          "c",   "d",          "e",      "f",
    "g",        "h",         "i",          "j",      "k",     "l",          "m",   "n",          "o",      "p",
    "q",        "r",         "s",          "t",      "u",     "v",          "w",   "x",          "y",      "z",
    "{",        "|",         "}",          "~",      "*",     "*",          "Yen", "Middle Dot", "Search", "*",
    "*",        "*",         "*",          "*",      "*",     "Play"};
static_assert(keyNames.back()); // no name is missing

} // namespace

int getKeyCode(int engineCode) { return engineCode >= 0 && engineCode < keyCodeCount ? keyCodes[engineCode] : -1; }
int upperKeyCode(int keyCode) { return keyCode >= 124 && keyCode <= 149 ? keyCode - 31 : keyCode; }

int resolvePcCode(int pcCode) {
    if (pcCode < 0) return 0;
    return pcCode < firstKeyPcCode ? reservedInputs[pcCode] : upperKeyCode(pcCode - firstKeyPcCode);
}

const char* getPcCodeName(int pcCode) {
    if (pcCode >= firstKeyPcCode + keyCodeCount) return "";
    if (pcCode >= firstKeyPcCode) return keyNames[pcCode - firstKeyPcCode];
    for (const ReservedKeyCode& reserved : reservedKeyCodes) {
        if (reserved.pcCode == pcCode) return GameManager::tr(reserved.name, "");
    }
    return "";
}
