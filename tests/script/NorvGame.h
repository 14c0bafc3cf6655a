#pragma once

#include "manager/DebugExecuteLogWindow.h"
#include "object/World.h"
#include "PlayedGame.h"
#include "script/ScriptingCore.h"

#include <gtest/gtest.h>

#include <fstream>

// A running game with at least one record of every kind that scripts can read.
class NorvGame {
public:
    NorvGame() : mGame(folder.write("game/data/project.json", projectDocument(getMembers()))) {
        EXPECT_TRUE(mGame.start());
    }
    void turns(int count) { mGame.turns(count); }

    // False when an error ended the script.
    static bool run(const std::string& script) { return cocos2d::ScriptingCore::getInstance()->evalString(script); }

    // The value of an expression as JSON; "ends" when an error ended the script.
    static std::string evaluate(const std::string& expression) {
        cocos2d::ScriptingCore* scripts = cocos2d::ScriptingCore::getInstance();
        cocos2d::ScriptValue value;
        EXPECT_TRUE(scripts->evalString("function result() { const value = " + expression +
                                        "\n; return value === undefined ? 'undefined' : JSON.stringify(value); }"))
            << expression;
        if (!scripts->callFunction("", "result", {}, &value)) return "ends";
        const auto* text = std::get_if<std::string>(&value);
        return text ? *text : "no text";
    }

    const TestFolder folder;

private:
    static std::string getMembers() {
        const std::string bullets = ", 'fireBulletSettingList': " + listed({"'name': 'Shot', 'bulletObjectId': 2"});
        const std::string hero =
            "'name': 'Hero', 'operatable': false, 'fireBulletSettingFlag': true" + bullets +
            ", 'connectSettingFlag': true, 'connectSettingList': " +
            listed({"'objectId': 2, 'objectSwitch': true, 'objectSwitchId': 101, 'systemSwitchId': -1"}) +
            ", 'viewportLightSettingFlag': true, 'viewportLightSettingList': " + listed({"'name': 'Lamp'"}) +
            ", 'switchList': [{'id': 50, 'name': 'Folder', 'folder': true, 'children': [{'id': 101, 'name': 'Brave'}]}]"
            ", 'variableList': [{'id': 101, 'name': 'Coins', 'initialValue': 7}], 'actionList': " +
            listed({action("'name': 'Stand'"), action("'name': 'Run'")});
        const std::string layers = "'layer1': {'name': 'Front', 'tile': {'3,2': {'tilesetId': 1, 'x': 5, 'y': 6}, "
                                   "'3,10': {'tilesetId': 1, 'x': 7, 'y': 8}}}, 'layer2': {'name': 'Back'}";
        const std::string slope = "'name': 'Hill', 'partType': 2, 'layerIndex': 1, 'othersType': 4, 'slope': "
                                  "{'startX': 10.9, 'startY': 20, 'endX': -30.9, 'endY': 40}";
        const std::string camera =
            "'name': 'Eye', 'partType': 2, 'layerIndex': 1, 'othersType': 0, 'camera': {'x': 0, 'y': 0}";
        const std::string scene =
            "'name': 'Field', 'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, " + layers +
            ", 'scenePartList': " +
            listed({placed(1, 100, 200, "'name': 'Ann'"), placed(2, 300, 200, "'name': 'Bob'"), camera, slope});
        const std::string walk =
            "'name': 'Walk', 'type': 0, 'resourceSetIdNameList': [1, 'Red', 4, 'Blue'], " +
            boxAnimation("'motionList': " + listed({boxMotion("'name': 'Step', 'directionList': " +
                                                              listed({boxDirection("'name': 'Left'")}))}));
        return "'gameInformation': {'language': ['ja_JP', 'en_US'], 'mainLanguage': 'en_US'},"
               "'objectGroup': ['player', 'enemy'],"
               "'objectList': [{'id': 1, " +
               object(hero) + "}, {'id': 60, 'name': 'Others', 'folder': true, 'children': [{'id': 2, " +
               object("'name': 'Foe'" + bullets) + "}]}], 'animationList': [{'id': 1, " + walk +
               "}, {'id': 7, 'name': 'More', 'folder': true, 'children': [{'id': 8, 'name': 'Spark', 'type': 2}]}],"
               "'sceneList': [{'id': 1, " +
               scene + "}, {'id': " + std::to_string(norv::data::ProjectData::MENU_SCENE_ID) +
               ", 'name': 'Menus', 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': 'Shop'},"
               "'scenePartList': " +
               listed({placed(2, 10, 10, "'name': 'Cat'")}) +
               "}],"
               "'switchList': [{'id': 101, 'name': 'Door'}], 'variableList': [{'id': 101, 'name': 'Gold',"
               "'initialValue': 12.5}, {'id': 102, 'name': 'Who', 'initialValue': 1}],"
               "'textList': [{'id': 1, 'name': 'Hello', 'fontId': 1, 'letterSpacing': 2, 'lineSpacing': 3,"
               "'text': {'en_US': 'Hello, \\\\T[2]', 'ja_JP': 'こんにちは'}},"
               "{'id': 2, 'name': 'World', 'text': {'en_US': 'world'}}],"
               "'seList': [{'id': 9, 'name': 'Sea', 'folder': true, 'children': [{'id': 3, 'name': 'Wave',"
               "'filename': 'wave.ogg'}]}, {'id': 4, 'name': 'Wind', 'filename': 'wind.ogg'}],"
               "'voiceList': [{'id': 1, 'name': 'Ah', 'filename': 'ah.ogg'}], 'bgmList': [{'id': 1, 'name': 'Song', "
               "'filename': 'song.ogg'}],"
               "'movieList': [{'id': 1, 'name': 'Intro', 'filename': 'intro.mp4'}],"
               "'imageList': [{'id': 1, 'name': 'Tiles', 'filename': 'tiles.png'}],"
               "'fontList': [{'id': 1, 'name': 'Plain', 'fontName': 'plain.ttf', 'ttfName': 'Plain', 'fontSize': 20,"
               "'letterLayout': 'ab', 'localeSettings': {'ja_JP': {'fontSize': 30}}},"
               "{'id': 2, 'name': 'Folder', 'folder': true, 'children': []}],"
               "'tilesetList': [{'id': 1, 'name': 'Ground', 'imageId': 1, 'horzTileCount': 2, 'vertTileCount': 1,"
               "'wallSetting': [15, 1]}],"
               "'databaseList': [{'id': 1, 'name': 'Prices', 'type': 2, 'columnList': ['Name', 'Cost'],"
               "'rowList': ['Sword', 'Shield', 'Hat'], 'databaseValueList': [{'column': 1, 'row': 2, 'val': '80'}]},"
               "{'id': 2, 'name': 'Empty'}],"
               "'transitionPortalList': [" +
               getPortal() + ", {'id': 2, 'name': 'Ways', 'folder': true, 'children': []}]," +
               "'playerCharacter': [[1, 2], [], [], []]";
    }

    // The portal of the document that holds every member.
    static std::string getPortal() {
        std::ifstream file(FIXTURES "whole_project.json");
        std::stringstream text;
        text << file.rdbuf();
        rapidjson::Document document;
        document.Parse(text.str().c_str());
        return norv::data::json::write(document["transitionPortalList"][0]);
    }

    PlayedGame mGame;
};
