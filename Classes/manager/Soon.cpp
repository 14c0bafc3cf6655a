#include "manager/Soon.h"

#include "Lib/Scene.h"
#include "Lib/SceneLayer.h"
#include "manager/GameManager.h"

// What start-up can't do without, until the real functions are there. Those win over these without any change here.
#define UNTIL_WRITTEN __attribute__((weak))

UNTIL_WRITTEN void GameManager::initPlugins() {}
UNTIL_WRITTEN void GameManager::finalPlugins() {}
UNTIL_WRITTEN std::string GameManager::getSaveFilePath(int) const { return ""; }
UNTIL_WRITTEN void GameManager::loadConfig() {}

UNTIL_WRITTEN void GameManager::checkRequestSave() {}
UNTIL_WRITTEN void GameManager::checkRequestDelete() {}
UNTIL_WRITTEN void GameManager::checkRequestCopy() {}
UNTIL_WRITTEN bool GameManager::checkRequestLoad() { return false; }
