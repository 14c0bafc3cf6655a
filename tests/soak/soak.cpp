#include "base/Scheduler.h"
#include "data/PlayData.h"
#include "data/PlaySwitchData.h"
#include "data/PlayVariableData.h"
#include "data/SceneData.h"
#include "data/SystemIds.h"
#include "KeyReplay.h"
#include "Lib/scene/Scene.h"
#include "manager/ThreadManager.h"
#include "PlayedGame.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
extern "C" size_t __sanitizer_get_current_allocated_bytes();
extern "C" int dlclose(void*) { return 0; } // keeps libraries loaded, because the leak report can't name unloaded ones
#else
#include <malloc.h>
#endif

using namespace norv::data;

namespace {

constexpr int framesPerSecond = 60;
constexpr int secondsPerStretch = 5; // with random keys, after each save, load or change of scenes

// Counts only memory in use, because the program may keep freed memory.
size_t usedMemory() {
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
    return __sanitizer_get_current_allocated_bytes();
#else
    const struct mallinfo2 heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
#endif
}

const PlayData* state() { return GameManager::getInstance()->getPlayData(); }
void turnOn(int commonSwitch) { state()->getCommonSwitchData(commonSwitch)->setValue(true); }

constexpr int firstOwnSwitch = 101, leave = 102; // `leave` ends a level
constexpr int seeingAll = 12;                    // stretches

// Escape on the title sets a switch that ends the game. This function clears the switch before the game reads it in its
// frame.
constexpr int beforeTheGame = -1000; // a priority
void playOn(float) {
    if (state()) state()->getCommonSwitchData(ProjectSwitchQuitGame)->setValue(false);
}

// Saves, loads, or causes a scene change in one of the game's own ways.
void actAtRandom(std::minstd_rand& random) {
    constexpr int ownSwitches = 4, slots = 3;
    state()->getCommonVariableData(ProjectVariableFileSlot)->setValue(static_cast<int>(1 + random() % slots));
    switch (random() % 4) {
    case 0:
        return turnOn(ProjectSwitchSaveFile);
    case 1:
        return turnOn(ProjectSwitchLoadFile);
    default:
        return turnOn(firstOwnSwitch + static_cast<int>(random() % ownSwitches));
    }
}

// Memory is only measured in one scene, because scenes differ in size: in the first level, to which most changes lead.
constexpr int countedScene = 2;

// False when the last scenes take notably more memory than those after the first ten. The scene before leaves different
// amounts, so the smallest of several scenes counts.
bool staysSmall(const std::vector<size_t>& memoryAfterChanges) {
    constexpr int settled = 10, several = 5;
    constexpr double megabyte = 1 << 20, mostGrowth = 1.05;
    if (memoryAfterChanges.size() < settled + 2 * several) {
        std::puts("There were too few changes of scenes to tell whether memory grows.");
        return false;
    }
    const auto smallest = [](auto first) { return static_cast<double>(*std::min_element(first, first + several)); };
    const double before = smallest(memoryAfterChanges.begin() + settled);
    const double after = smallest(memoryAfterChanges.end() - several);
    std::printf("%zu times in the first level; memory after the first ones %.1f MB, after the last ones %.1f MB\n",
                memoryAfterChanges.size(), before / megabyte, after / megabyte);
    return after <= before * mostGrowth;
}

} // namespace

// soak [minutes of the game's time, 60 when left out] [seed]
int main(int argc, char** argv) {
    const double minutes = argc > 1 ? std::atof(argv[1]) : 60;
    const unsigned seed = argc > 2 ? static_cast<unsigned>(std::atoi(argv[2])) : 1;
    std::minstd_rand random(seed);
    const TestFolder folder;
    std::vector<size_t> memoryAfterChanges;
    {
        PlayedGame game(SAMPLE_GAME);
        if (!game.start()) return 2;
        usedThreadCount = 4; // threads don't change the game, but could disturb each other
        const auto* director = cocos2d::Director::getInstance();
        director->getScheduler()->schedulePerFrame(playOn, &random, beforeTheGame, false);
        for (int i = 0; i < static_cast<int>(minutes * 60 / secondsPerStretch); ++i) {
            constexpr int frames = secondsPerStretch * framesPerSecond;
            KeyReplay(randomPresses(random, frames)).turns(frames);
            if (director->isEnding()) {
                std::puts("The game has ended by itself.");
                return 1;
            }
            const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
            const bool isNew = scene->getElapsedTime() < secondsPerStretch;
            if (isNew && scene->getSceneData()->getId() == countedScene) memoryAfterChanges.push_back(usedMemory());
            // First visits all scenes once, so that the game has loaded everything that it keeps.
            i < seeingAll ? turnOn(leave) : actAtRandom(random);
        }
    }
    return staysSmall(memoryAfterChanges) ? 0 : 1;
}
