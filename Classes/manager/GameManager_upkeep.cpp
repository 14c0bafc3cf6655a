#include "data/PlayData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"
#include "manager/input/InputManager.h"
#include "save/SaveSlots.h"

// Some switches and variables have effects beyond their value. Code that changes them calls these functions right
// afterwards.

using namespace norv::data;

void GameManager::checkRequestVariableAndSwitch() {
    if (mCurrentScene->getRequestSwitchInit()) {
        mPlayData->reset(true);
        mCurrentScene->forEachObject(norv::Scene::allLayers,
                                     [](norv::Object* object) { object->getPlayObjectData()->reset(true); });
        // A hero that gets out of a car is known by its character.
        for (int player = 1; player <= 4; ++player) {
            if (mCurrentScene->getPlacedPlayers() >> (player - 1) & 1) norv::Scene::chooseCharacter(player);
        }
        mCurrentScene->setRequestSwitchInit(false);
    }
    // Scripts, portals, links and resets also change the slot, and a reset also the switch itself.
    const bool exists = mPlayData->getCommonSwitchData(ProjectSwitchFileExists)->getValue();
    if (exists != mFileExists || getSlot(ProjectVariableFileSlot) != mFileSlot) updateFileExistSwitch();
}

void GameManager::updateFileExistSwitch() {
    mFileSlot = getSlot(ProjectVariableFileSlot);
    mFileExists = mSaveSlots->exists(mFileSlot);
    mPlayData->getCommonSwitchData(ProjectSwitchFileExists)->forceValue(mFileExists);
}

void GameManager::updateObjectVariableAndSwitch() {
    if (!mCurrentScene) return;
    mCurrentScene->forEachObject(norv::Scene::allLayers,
                                 [this](norv::Object* object) { updateObjectVariableAndSwitch(object); });
}

void GameManager::updateObjectVariableAndSwitch(norv::Object* object) {
    object->checkCreateConnectObject(false, true);
    object->obeySwitches();
}

void GameManager::updateSystemVariableAndSwitch() {
    for (int id = ProjectVariableController1; id <= ProjectVariableController4; ++id) {
        PlayVariableData* variable = mPlayData->getCommonVariableData(id);
        if (!variable->isExternalValue()) continue;
        if (variable->checkChangeValue()) InputManager::getInstance()->setupController(id);
        if (variable->getType() == PlayVariableData::ExternallyDriven) variable->resetExternalValue();
    }
}

void GameManager::commonVariableChanged(int id) {
    if (id == ProjectVariableFileSlot) updateFileExistSwitch();
    if (id >= ProjectVariableController1 && id <= ProjectVariableController4) updateSystemVariableAndSwitch();
}

void GameManager::updateByChangingVariableAndSwitch() {
    updateObjectVariableAndSwitch();
    updateFileExistSwitch();
}
