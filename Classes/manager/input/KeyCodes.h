#pragma once

#include <array>

// The numbers of keys. The engine distinguishes keys that are one key to a game, such as the two shift keys, or a digit
// and its keypad key. A key code stands for all of them. Input mappings store PC codes: those below 32 are reserved and
// may be inputs of the mouse, and from 32 on they are a key code + 32.
constexpr int keyCodeCount = 166; // of the engine's codes, too
constexpr int firstKeyPcCode = 32;

// Operation keys that have the same meaning in every game. Keys below 0 form chords: they have an effect when all are
// held.
enum OperationKey { okKey = 26, cancelKey = 27 };
using KeyChord = std::array<int, 4>;
inline constexpr KeyChord fullScreenChord = {-1, -2, -3, -4};
inline constexpr KeyChord menuBarChord = {-5, -6, -7, -8};
inline constexpr KeyChord resetChord = {-9, -10, -11, -12};

int getKeyCode(int engineCode);        // -1 for keys that don't reach a game
int upperKeyCode(int keyCode);         // turns the code of a small letter into that of the capital one
const char* getPcCodeName(int pcCode); // in the user's language; empty when there is none

enum MouseCode { mouseLeft = -1, mouseRight = -2, mouseMiddle = -3, mouseMove = -4, wheelUp = -5, wheelDown = -6 };

struct ReservedKeyCode {
    int pcCode;
    const char* name;
    int keyCode; // or the code of a mouse input
};
inline constexpr std::array reservedKeyCodes = {
    ReservedKeyCode{0, "W", 115},
    ReservedKeyCode{1, "A", 93},
    ReservedKeyCode{2, "S", 111},
    ReservedKeyCode{3, "D", 96},
    ReservedKeyCode{4, "Left click", mouseLeft},
    ReservedKeyCode{5, "Right click", mouseRight},
    ReservedKeyCode{10, "Up", 28},
    ReservedKeyCode{11, "Right", 27},
    ReservedKeyCode{12, "Down", 29},
    ReservedKeyCode{13, "Left", 26},
    ReservedKeyCode{22, "Middle click", mouseMiddle},
    ReservedKeyCode{24, "Wheel(Up)", wheelUp},
    ReservedKeyCode{26, "Wheel(Down)", wheelDown},
    ReservedKeyCode{28, "Mouse", mouseMove},
};

int resolvePcCode(int pcCode); // gives a key code above 0, a mouse code, or 0 for no input
