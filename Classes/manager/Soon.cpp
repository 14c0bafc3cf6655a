#include "manager/GameManager.h"

// What start-up can't do without, until the real functions are there. Those win over these without any change here.
#define UNTIL_WRITTEN __attribute__((weak))

UNTIL_WRITTEN void GameManager::calcMoveBgmEffect(float, int, bool, const std::vector<BgmInfo>&, bool) {}
UNTIL_WRITTEN void GameManager::initPlugins() {}
UNTIL_WRITTEN void GameManager::finalPlugins() {}
UNTIL_WRITTEN std::string GameManager::getSaveFilePath(int) const { return ""; }
UNTIL_WRITTEN void GameManager::loadConfig() {}
UNTIL_WRITTEN void GameManager::updateLoadResources() {}
UNTIL_WRITTEN const char* GameManager::tr(const char* text, const char*) { return text; }
