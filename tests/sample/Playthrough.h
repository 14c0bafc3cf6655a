#pragma once

#include "data/SceneData.h"
#include "input/WindowInput.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"
#include "PlayedGame.h"

#include <fstream>
#include <functional>
#include <GLFW/glfw3.h>
#include <gtest/gtest.h>
#include <sstream>
#include <string>
#include <vector>

// Plays the sample game by keys that were written down, one line for each stretch of time: the keys that are held, and
// how long. That is a number of frames, or "to" and how far Pip gets, so that a recording outlives small changes of a
// level:
//
//     right to 480          runs until he has come there
//     right space 14        jumps on while he runs
//     40                    waits
//     scene 3               waits until that scene runs
//
// The keys take the way of those that a window reports.
class Playthrough {
public:
    explicit Playthrough(const std::string& recordingFile = "") : mFile(recordingFile) {}

    // Calls back after every frame. False when a line of the recording takes too long.
    bool play(const std::function<void()>& frame) {
        std::ifstream file(mFile);
        EXPECT_TRUE(file) << mFile;
        std::string line;
        for (int number = 1; std::getline(file, line); ++number) {
            if (playLine(line.substr(0, line.find('#')), frame)) continue;
            ADD_FAILURE() << mFile << ":" << number << ": " << line << "\nPip stands at " << place();
            return false;
        }
        hold({});
        return true;
    }

    // Single lines, without a file.
    void press(std::initializer_list<const char*> lines) {
        for (const char* line : lines) EXPECT_TRUE(playLine(line, [] {})) << line;
        hold({});
    }
    void hold(const std::vector<int>& keys) {
        const auto isIn = [](const std::vector<int>& list, int key) {
            return std::find(list.begin(), list.end(), key) != list.end();
        };
        for (const int key : mHeld) {
            if (!isIn(keys, key)) mWindow.key(key, key, GLFW_RELEASE, 0);
        }
        for (const int key : keys) {
            if (!isIn(mHeld, key)) mWindow.key(key, key, GLFW_PRESS, 0);
        }
        mHeld = keys;
    }
    const std::vector<int>& getHeldKeys() const { return mHeld; }

    static norv::Object* pip() {
        norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
        return scene ? scene->getObjectInstance(1, -1, norv::Scene::sceneLayers) : nullptr;
    }
    static int sceneId() {
        const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
        return scene ? scene->getSceneData()->getId() : -1;
    }

private:
    static bool runs() { return GameManager::getInstance()->getCurrentScene()->getElapsedTime() > 0; }

    static constexpr int patience = 1500; // frames

    static std::string place() {
        const norv::Object* object = pip();
        if (!object) return "no place";
        return std::to_string(object->getPosition().x) + ", " + std::to_string(object->getPosition().y) + " in scene " +
               std::to_string(sceneId());
    }

    bool playLine(const std::string& line, const std::function<void()>& frame) {
        std::istringstream words(line);
        std::vector<int> keys;
        std::string word;
        while (words >> word) {
            int amount = 0;
            if (word == "to") {
                words >> amount;
                const bool ahead = pip() && pip()->getPosition().x < static_cast<float>(amount);
                return run(keys, frame, patience,
                           [=] { return pip() && (pip()->getPosition().x < static_cast<float>(amount)) != ahead; });
            }
            if (word == "scene") {
                words >> amount;
                return run({}, frame, patience, [=] { return sceneId() == amount && runs(); });
            }
            if (std::isdigit(static_cast<unsigned char>(word[0]))) {
                const int end = std::stoi(word);
                int count = 0;
                return run(keys, frame, end, [&] { return ++count == end; });
            }
            keys.push_back(keyOf(word));
        }
        return keys.empty();
    }

    static int keyOf(const std::string& name) {
        if (name == "left") return GLFW_KEY_LEFT;
        if (name == "right") return GLFW_KEY_RIGHT;
        if (name == "space") return GLFW_KEY_SPACE;
        if (name == "enter") return GLFW_KEY_ENTER;
        if (name == "escape") return GLFW_KEY_ESCAPE;
        EXPECT_EQ(name.size(), 1u) << "an unknown key: " << name;
        return std::toupper(static_cast<unsigned char>(name[0]));
    }

    template<class Condition>
    bool run(const std::vector<int>& keys, const std::function<void()>& frame, int most, Condition isDone) {
        hold(keys);
        for (int i = 0; i < most; ++i) {
            cocos2d::Director::getInstance()->mainLoop();
            frame();
            if (isDone()) return true;
        }
        return false;
    }

    std::string mFile;
    std::vector<int> mHeld;
    cocos2d::WindowInput mWindow{cocos2d::Director::getInstance()->getEventDispatcher()};
};
