#pragma once

#include "action/Commands.h"
#include "Lib/object/Object.h"
#include "SavingGame.h"

#include <map>

// Short forms for tests that load games.

inline norv::Object* at(int instanceId) { return GameManager::getInstance()->getTargetObjectByInstanceId(instanceId); }

// Loads until the saved game runs: its first frame has just been played.
inline void load(SavingGame& game, int slot = 1) {
    game.setVariable(norv::data::ProjectVariableFileSlot, slot);
    game.request({norv::data::ProjectSwitchLoadFile});
    const auto* canvas = static_cast<const GameScene*>(game.manager()->getCurrentLayer());
    for (int i = 0; i < 500 && (canvas->getSceneChangeState() != GameScene::notChanging || i == 0); ++i) game.turns(1);
}

inline std::string turnOn(int commonSwitch) {
    return change("'swtch': true, 'switchObjectId': 0, 'switchQualifierId': -1, 'switchValue': 0, 'switchId': " +
                  std::to_string(commonSwitch));
}

inline const std::string endlessEffect =
    "'type': 1, 'originType': 1, 'infiniteLoop': true, 'motionList': " +
    listed({"'infiniteLoop': true, 'directionList': " + listed({direction("'frameList': " + listed({frame(30)}))})});

// The whole state of a game: the places of its objects, and all switches and variables.
using GameState = std::map<std::string, double>;
inline GameState getState() {
    GameState state;
    const auto add = [&state](const std::string& name, const cocos2d::__Dictionary* switches,
                              const cocos2d::__Dictionary* variables) {
        for (const auto* data : cocos2d::walk<norv::data::PlaySwitchData>(switches)) {
            state[name + " switch " + std::to_string(data->getId())] = data->getValue();
        }
        for (const auto* data : cocos2d::walk<norv::data::PlayVariableData>(variables)) {
            state[name + " variable " + std::to_string(data->getId())] = data->getValue();
        }
    };
    const norv::data::PlayData* play = GameManager::getInstance()->getPlayData();
    add("common", play->getCommonSwitchList(), play->getCommonVariableList());
    for (const auto* record : cocos2d::walk<norv::data::PlayObjectData>(play->getObjectList())) {
        add("definition " + std::to_string(record->getId()), record->getSwitchList(), record->getVariableList());
    }
    GameManager::getInstance()->getCurrentScene()->forEachObject(
        norv::Scene::allLayers, [&](const norv::Object* object) {
            const std::string name = "object " + std::to_string(object->getInstanceId());
            state[name + " x"] = object->getPosition().x;
            state[name + " y"] = object->getPosition().y;
            add(name, object->getPlayObjectData()->getSwitchList(), object->getPlayObjectData()->getVariableList());
        });
    return state;
}

inline void expectSame(const GameState& now, const GameState& then, int frame) {
    for (const auto& [name, value] : then) {
        const auto found = now.find(name);
        ASSERT_NE(found, now.end()) << name << " is missing in frame " << frame;
        ASSERT_NEAR(found->second, value, 0.01) << name << " in frame " << frame;
    }
    ASSERT_EQ(now.size(), then.size()) << "an object is new in frame " << frame;
}
