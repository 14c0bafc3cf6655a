#pragma once

#include "data/Json.h"
#include "data/PlayData.h"
#include "debug/DebugSwitches.h"
#include "Lib/scene/Scene.h"
#include "manager/AudioManager.h"
#include "manager/GameManager.h"
#include "PlayedGame.h"
#include "save/SaveDocument.h"
#include "scene/GameScene.h"

#include <gtest/gtest.h>

// Names each member that differs, with both values. Windows are opened again by the actions that begin anew, and where
// the pointer is only the player knows.
inline void expectSameMembers(const rapidjson::Value& actual, const rapidjson::Value& expected,
                              const std::string& place) {
    namespace json = norv::data::json;
    const bool isRecord = actual.IsObject() && expected.IsObject();
    const bool isList = actual.IsArray() && expected.IsArray() && actual.Size() == expected.Size();
    if (isRecord) {
        const int id = json::getInt(expected, "id");
        const bool isPointer = id == norv::data::ProjectVariableMouseX || id == norv::data::ProjectVariableMouseY;
        if (isPointer && place.starts_with(".playData.variableList")) return;
        const auto nameOf = [&place](const rapidjson::Value& name) {
            return place + "." + std::string(json::text(name));
        };
        for (const auto& [name, value] : json::members(expected)) {
            const rapidjson::Value* found = json::find(actual, json::text(name));
            const bool isEmpty = value.IsArray() && value.Empty();
            EXPECT_TRUE(found || isEmpty || json::text(name) == "messageText")
                << nameOf(name) << " is missing: " << json::write(value);
            if (found) expectSameMembers(*found, value, nameOf(name));
        }
        for (const auto& [name, value] : json::members(actual)) {
            EXPECT_TRUE(json::find(expected, json::text(name))) << nameOf(name) << " is new: " << json::write(value);
        }
    } else if (isList) {
        for (rapidjson::SizeType i = 0; i < actual.Size(); ++i) {
            expectSameMembers(actual[i], expected[i], place + "[" + std::to_string(i) + "]");
        }
    } else if (actual.IsNumber() && expected.IsNumber()) {
        EXPECT_NEAR(actual.GetDouble(), expected.GetDouble(), 0.001) << place;
    } else {
        EXPECT_EQ(json::write(actual), json::write(expected)) << place;
    }
}

// Loads a slot, and looks at what a save would hold as soon as the saved scene stands, before its first frame.
inline void expectSavedAgain(PlayedGame& game, int slot) {
    GameManager* manager = GameManager::getInstance();
    manager->getPlayData()->getCommonVariableData(norv::data::ProjectVariableFileSlot)->setValue(slot);
    rapidjson::Document saved;
    std::string text;
    ASSERT_TRUE(manager->getSaveDataFile(saved, text));
    manager->setLoadEffectType(0);
    manager->setLoadEffectDuration300(60);
    manager->getPlayData()->getCommonSwitchData(norv::data::ProjectSwitchLoadFile)->setValue(true);
    norv::debugSwitches.disableSkipDuringSceneGeneration = true;
    const auto* canvas = static_cast<const GameScene*>(manager->getCurrentLayer());
    const cocos2d::RefPtr<norv::Scene> before = canvas->getScene();
    for (int i = 0; i < 60 && canvas->getScene() == before; ++i) game.turns(1);
    ASSERT_NE(canvas->getScene(), before);
    norv::debugSwitches.disableSkipDuringSceneGeneration = false;
    AudioManager::getInstance()->stopAllBgm(0); // it ends when the saved scene is seen
    expectSameMembers(norv::createSaveDocument(), saved, "");
    for (int i = 0; i < 60 && canvas->getSceneChangeState() != GameScene::notChanging; ++i) game.turns(1);
}
