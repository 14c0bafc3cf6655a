#pragma once

#include "base/Director.h"
#include "input/WindowInput.h"

#include <GLFW/glfw3.h>
#include <utility>
#include <vector>

// A key of the keyboard that a player presses: GLFW's number ('A', GLFW_KEY_RIGHT), the turn in which the game first
// sees it, and for how many turns it is held. With 0 it goes down and up again between two turns.
struct KeyPress {
    int key;
    int turn; // 0 is the next one
    int turnsHeld;
};

// Plays a game without a window, turn by turn, with key presses that were written down. They take the way of those that
// a window reports.
class KeyReplay {
public:
    explicit KeyReplay(std::vector<KeyPress> presses) : mPresses(std::move(presses)) {}

    void turns(int count) {
        for (int i = 0; i < count; ++i, ++mTurn) {
            for (const auto& [key, turn, turnsHeld] : mPresses) {
                if (turn == mTurn) mWindow.key(key, key, GLFW_PRESS, 0);
                if (turn + turnsHeld == mTurn) mWindow.key(key, key, GLFW_RELEASE, 0);
            }
            cocos2d::Director::getInstance()->mainLoop();
        }
    }

private:
    std::vector<KeyPress> mPresses;
    cocos2d::WindowInput mWindow{cocos2d::Director::getInstance()->getEventDispatcher()};
    int mTurn = 0;
};
