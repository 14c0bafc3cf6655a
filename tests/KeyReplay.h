#pragma once

#include "base/Director.h"
#include "input/WindowInput.h"

#include <algorithm>
#include <GLFW/glfw3.h>
#include <iterator>
#include <random>
#include <utility>
#include <vector>

// A key press: GLFW's number of the key ('A', GLFW_KEY_RIGHT), the turn in which the game first sees it, and for how
// many turns it is held. With 0 turns, the key goes down and up again between two turns.
struct KeyPress {
    int key;
    int turn; // 0 is the next turn
    int turnsHeld;
};

// Plays a game without a window, turn by turn, with given key presses. They reach the game in the same way as the key
// presses of a window. The replay ends with the game.
class KeyReplay {
public:
    explicit KeyReplay(std::vector<KeyPress> presses) : mPresses(std::move(presses)) {}

    void turns(int count) {
        auto* director = cocos2d::Director::getInstance();
        for (int i = 0; i < count && !director->isEnding(); ++i, ++mTurn) {
            for (const auto& [key, turn, turnsHeld] : mPresses) {
                if (turn == mTurn) mWindow.key(key, key, GLFW_PRESS, 0);
                if (turn + turnsHeld == mTurn) mWindow.key(key, key, GLFW_RELEASE, 0);
            }
            director->mainLoop();
        }
    }

private:
    std::vector<KeyPress> mPresses;
    cocos2d::WindowInput mWindow{cocos2d::Director::getInstance()->getEventDispatcher()};
    int mTurn = 0;
};

// The key presses of a player that doesn't know the game. At the end no key is held.
inline std::vector<KeyPress> randomPresses(std::minstd_rand& random, int turns) {
    constexpr int keys[] = {GLFW_KEY_LEFT,   GLFW_KEY_RIGHT,      GLFW_KEY_UP, GLFW_KEY_DOWN,
                            GLFW_KEY_SPACE,  GLFW_KEY_Z,          GLFW_KEY_X,  GLFW_KEY_ENTER,
                            GLFW_KEY_ESCAPE, GLFW_KEY_LEFT_SHIFT, GLFW_KEY_S,  GLFW_KEY_L};
    constexpr unsigned turnsPerPress = 7, longest = 60;
    std::vector<KeyPress> presses;
    for (int i = 0; i < turns / static_cast<int>(turnsPerPress); ++i) {
        const int key = keys[random() % std::size(keys)];
        const int turn = static_cast<int>(random() % static_cast<unsigned>(turns));
        presses.push_back({key, turn, std::min(static_cast<int>(random() % longest), turns - 1 - turn)});
    }
    return presses;
}
