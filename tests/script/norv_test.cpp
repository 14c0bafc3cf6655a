#include "Lib/scene/Camera.h"
#include "script/NorvGame.h"

#include <gmock/gmock.h>

#include <set>
#include <sstream>

using norv::DebugExecuteLogWindow;

namespace {

const std::string hero = "Norv.objectInstances.get(1)";
const std::string definition = "Norv.objects.get(1)";
const std::string walk = "Norv.animations.get(1)";
const std::string step = walk + ".motions.get(1)";
const std::string left = step + ".directions.get(1)";
const std::string prices = "Norv.databases.get(1)";
const std::string field = "Norv.scenes.get(1)";
const std::string current = "Norv.sceneInstances.getCurrent()";

// Each expression runs by itself, but the game goes on between them.
struct Line {
    std::string expression, expected;
};

void check(std::initializer_list<Line> lines) {
    for (const auto& [expression, expected] : lines) EXPECT_EQ(NorvGame::evaluate(expression), expected) << expression;
}

TEST(Norv, answersWhatTheProjectHolds) {
    NorvGame game;
    game.turns(5);
    const std::string folder = (game.folder.path / "game/").string();
    check({
        // common to all lists
        {"Norv.ses.getIdList()", "[3,4]"},
        {"Norv.ses.getIdByName('Wave')", "3"},
        {"Norv.ses.getIdByName('Sea breeze')", "-1"},
        {"Norv.ses.get(3.9)", R"({"id":3,"name":"Wave","filename":")" + folder + R"(wave.ogg","seId":3})"},
        {"Norv.ses.get(5)", "null"},
        {"Norv.ses.get('3')", "ends"},
        {"Norv.ses.get()", "ends"},
        {"Norv.ses.getIdByName(3)", "ends"},
        {"(0, Norv.ses.get)(3)", "ends"},
        {"Norv.ses.get(3) !== Norv.ses.get(3)", "true"},
        {"[Norv.ses.get(3), Norv.ses.get(4), Norv.ses.se.seId][2]", "4"},
        {"(() => { const s = Norv.ses.get(3); s.name = 'X'; delete s.name; return [s.name, Norv.ses.get(3).name]; })()",
         R"(["X","Wave"])"},
        // other lists
        {"Norv.voices.get(1).voiceId + Norv.movies.get(1).movieId + Norv.images.get(1).imageId", "3"},
        {"Norv.bgms.getIdList()", "[1]"},
        {"Norv.fonts.get(1)",
         R"({"id":1,"name":"Plain","imageFontFlag":false,"imageId":0,"fontName":"plain.ttf","ttfName":"Plain",)"
         R"("fontSize":20,"antialiasDisabled":false,"aliasThreshold":126,"fixedWidth":false,"hankakuWidth":0,)"
         R"("zenkakuWidth":0,"letterLayout":"ab","fontId":1})"},
        {"Norv.fonts.get(2)", "null"},
        {"Norv.texts.get(1)", R"({"id":1,"name":"Hello","fontId":1,"letterSpacing":2,"lineSpacing":3,"localeText":)"
                              R"({"ja_JP":"こんにちは","en_US":"Hello, \\T[2]"},"textId":1})"},
        {"Norv.texts.get(1).getText('en_US')", R"("Hello, world")"},
        {"Norv.texts.get(1).getText('de_DE')", R"("")"},
        {"(() => { const t = Norv.texts.get(1); t.textId = 2; return t.getText('en_US'); })()", R"("world")"},
        {"(() => { const t = Norv.texts.get(1); t.textId = 5; return t.getText('en_US'); })()", "null"},
        {"(() => { const t = Norv.texts.get(1); t.textId = 'x'; return t.getText('en_US'); })()", "ends"},
        {"Norv.tilesets.get(1)", R"({"id":1,"name":"Ground","imageId":1,"tilesetId":1})"},
        {"[[0, 0], [1, 0], [2, 0], [0, 9], [-1, 0], [0, 2147483647]].map(p => Norv.tilesets.get(1).getWallBits(...p))",
         "[15,1,null,0,null,0]"},
        {prices, R"({"id":1,"name":"Prices","type":2,"databaseId":1})"},
        {"[" + prices + ".getColumnList(), " + prices + ".getRowList()]",
         R"([["Name","Cost"],["Sword","Shield","Hat"]])"},
        {prices + ".getColumnByName('Cost')", R"(["","","80"])"},
        {prices + ".getColumnByIndex(2)", "null"},
        {prices + ".getRowByIndex(2)", R"(["","80"])"},
        {prices + ".getRowByName('Bow')", "null"},
        {prices + ".getFieldByIndex(1, 2)", R"("80")"},
        {prices + ".getFieldByIndex(1, 3)", "null"},
        {"Norv.databases.get(2).getColumnList()", "null"},
        {"(() => { const d = " + prices + "; d.databaseId = 9; return d.getRowList(); })()", "ends"},
        // animations
        {"Norv.animations.getIdList()", "[1,7]"},
        {"Norv.animations.get(8)", R"({"id":8,"name":"Spark","type":2,"animationId":8})"},
        {"[" + walk + ".getResourceSetIdList(), " + walk + ".getResourceSetNameList()]", R"([[1,4],["Red","Blue"]])"},
        {walk, R"({"id":1,"name":"Walk","type":0,"animationId":1,"motions":{"animationId":1}})"},
        {step, R"({"animationId":1,"id":1,"name":"Step","motionId":1,"directions":{"animationId":1,"motionId":1}})"},
        {left, R"({"animationId":1,"motionId":1,"id":1,"name":"Left","directionId":1,)"
               R"("tracks":{"animationId":1,"motionId":1,"directionId":1}})"},
        {left + ".tracks.get(2)",
         R"({"animationId":1,"motionId":1,"directionId":1,"id":2,"name":"","timelineType":1,"trackId":2})"},
        {"[" + left + ".tracks.getIdList(), " + step + ".directions.getIdByName('Left'), " + walk +
             ".motions.getIdByName('Left')]",
         "[[1,2],1,-1]"},
        {"(() => { const t = " + left + ".tracks; t.directionId = ''; return t.getIdList(); })()", "[]"},
        {"(() => { const t = " + left + ".tracks; t.directionId = ''; return t.get(1); })()", "ends"},
        // definitions of objects
        {"Norv.objects.getIdList()", "[1,60]"},
        {"Norv.objects.getIdByName('Foe')", "2"},
        {definition,
         R"({"operatable":false,"id":1,"name":"Hero","animationId":1,"objectId":1,"bullets":{"objectId":1},)"
         R"("actions":{"objectId":1},"viewports":{"objectId":1},"switches":{"objectId":1},)"
         R"("variables":{"objectId":1}})"},
        {"['bullets', 'actions', 'viewports', 'switches', 'variables'].map(l => " + definition + "[l].getIdList())",
         "[[1],[1,2],[1],[101],[101]]"},
        {definition + ".actions.get(2)", R"({"id":2,"name":"Run","actionId":2})"},
        {"[" + definition + ".actions.getIdByName('Run'), " + definition + ".switches.getIdByName('Brave')]",
         "[2,101]"},
        {"[Norv.objects.get(2).bullets.getIdList(), Norv.objects.get(2).bullets.get(1)]", "[[],null]"},
        {"(() => { const o = " + definition + "; o.operatable = 0.5; return " + definition + ".operatable; })()",
         "true"},
        {"(() => { " + definition + ".operatable = 'yes'; })()", "ends"},
        {"(() => { const o = " + definition + "; delete o.operatable; return 'operatable' in o; })()", "false"},
        // scenes and portals
        {field + ".getLayerIdList()", "[1,2]"},
        {field, R"({"id":1,"name":"Field","horzScreenCount":1,"vertScreenCount":1,"sceneId":1})"},
        {"[" + field + ".getLayerIdByName('Back'), " + field + ".getLayerIdByName('No')]", "[2,-1]"},
        {"[2, 9, -1].map(id => " + field + ".getLayerIndexById(id))", "[1,-1,null]"},
        {field + ".getLayerById(2)", R"({"id":2,"name":"Back","sceneId":1,"layerId":2})"},
        {"[[3, 2], [3, 10], [3, 3], [20, 0], [-1, 0]].map(p => " + field + ".getLayerById(1).getTileInfo(...p))",
         R"([{"tilesetId":1,"x":5,"y":6},{"tilesetId":1,"x":7,"y":8},null,null,null])"},
        {field + ".getLayerById(2).getSlopeIdList()", "[4]"},
        {field + ".getLayerById(2).getSlopeById(4)", R"({"startX":10,"startY":20,"endX":-30,"endY":40,"name":"Hill"})"},
        {field + ".getLayerById(2).getSlopeById(3)", "ends"},
        {"[Norv.portals.getIdList(), Norv.portals.get(2)]", "[[1],null]"},
        {"Norv.portals.get(1)",
         R"({"id":1,"name":"name 74","a":{"sceneId":79,"x":81,"y":82,"width":80,"height":76,"movable":1,"portalId":1},)"
         R"("b":{"sceneId":86,"x":88,"y":89,"width":87,"height":83,"movable":0,"portalId":1},"portalId":1})"},
        // settings
        {"Norv.settings", R"({"playerCharacters":{},"tileWidth":32,"tileHeight":32,"screenWidth":640,)"
                          R"("screenHeight":480,"projectPath":")" +
                              folder + "\"}"},
        {"[Norv.settings.playerCharacters.getCount(), Norv.settings.playerCharacters.get(0).getCount(),"
         "Norv.settings.playerCharacters.get(0).get(1)]",
         "[4,2,2]"},
        {"Norv.settings.playerCharacters.get(4)", "ends"},
        {"Norv.settings.playerCharacters.get(3).get(0)", "ends"},
    });
}

TEST(Norv, reachesTheRunningGame) {
    NorvGame game;
    game.turns(5);
    norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
    scene->getCamera()->setPosition({300, 100}, 0);
    const std::string coins = hero + ".variables.get(101)", hp = hero + ".variables.get(2)";
    check({
        // project switches and variables
        {"(() => { const s = Norv.switches.get(101); return [s, s.setValue(5), s.getValue(), s.setValue(false),"
         "s.getValue()]; })()",
         R"([{"switchId":101},true,true,true,false])"},
        {"Norv.switches.get(101).setValue(1.5)", "ends"},
        {"[Norv.switches.getIdByName('Door'), Norv.variables.getIdByName('Gold'), Norv.variables.get(7000)]",
         "[101,101,null]"},
        {"(() => { const v = Norv.variables.get(101); return [v.getValue(), v.setValue(3), v.getValue()]; })()",
         "[12.5,true,3]"},
        {"Norv.variables.get(101).setValue(true)", "ends"},
        {"[Norv.switches.QuitTheGameId, Norv.variables.MouseYId, Norv.controllers.MaxControllerId]", "[12,23,16]"},
        // controllers
        {"[Norv.controllers.isConnected(0), Norv.controllers.isConnected(99), Norv.controllers.isJoyCon(1),"
         "Norv.controllers.getOperationKeyPressed(99, 1), Norv.controllers.getOperationKeyValue(0, 1),"
         "Norv.controllers.getKeyValue(0, 1), Norv.controllers.setAssinmentJoyCon(1, true)]",
         "[true,false,false,false,0,0,null]"},
        {"Norv.controllers.getOperationKeyPressed(1.5, 1)", "ends"},
        // instances
        {"[Norv.objectInstances.getIdByName(1, 'Ann'), Norv.objectInstances.getIdByName(1, 'Bob'),"
         "Norv.objectInstances.get(77)]",
         "[1,-1,null]"},
        {"[" + hero + ".id, " + hero + ".objectId, " + hero + ".layerId, " + hero + ".layerIndex]", "[1,1,1,0]"},
        {"(() => { " + hero + ".layerId = 2; })()", "ends"},
        {hero + ".getAttackerInstanceIdList()", "[]"},
        {"[" + coins + ", " + coins + ".getValue(), " + coins + ".setValue(8.5), " + coins + ".getValue()]",
         R"([{"instanceId":1,"objectId":1,"variableId":101},7,true,8.5])"},
        {"[" + hp + ".setValue(5000), " + hp + ".getValue()]", "[true,100]"},
        {"[" + hero + ".switches.getIdByName('Brave'), " + hero + ".switches.getIdByName('Shy'), " + hero +
             ".switches.get(7000)]",
         "[101,-1,null]"},
        {hero + ".switches.get(101).setValue(2.5)", "ends"},
        {hero + ".variables.HPId + " + hero + ".variables.InitialJumpSpeedId + " + hero + ".switches.DisabledId", "43"},
        // commands and conditions
        {hero + ".execCommandObjectLock({lockObjectOnScreen: true, objectType: 1, objectId: 2})", "0"},
        {hero + ".isLocked({lockingObjectId: -2, lockedObjectType: 1, lockedObjectId: 2})", "true"},
        {hero + ".execCommandObjectPushPull({targettingType: 1, targetObjectId: 2})", "1"},
        {hero + ".execCommandActionExec({objectId: -2, actionId: 2})", "3"},
        {hero + ".execCommandSwitchVariableChange({swtch: false, variableObjectId: 0, variableId: 101,"
                "variableAssignValueType: 0, assignValue: 44})",
         "0"},
        {"Norv.variables.get(101).getValue()", "44"},
        {hero + ".execCommandSwitchVariableReset([{swtch: false, objectId: 0, itemId: 101}])", "0"},
        {"Norv.variables.get(101).getValue()", "12.5"},
        {"[" + hero + ".isHpZero({}), " + hero + ".isJumpTop(), " + hero + ".isAnimationFinished()]",
         "[false,false,false]"},
        {hero + ".isHpZero()", "ends"},
        {hero + ".execCommandDisappear(3)", "ends"},
        // the running scene
        {current, R"({"sceneId":1})"},
        {"[" + current + ".getLayerByIndex(0).getName(), " + current + ".getLayerByIndex(2), " + current +
             ".getMenuLayerById(4)]",
         R"(["Front",null,null])"},
        {current + ".getLayerByIndex(0.5)", "ends"},
        {current + ".getCurrentCameraTargetPos()", R"({"x":300,"y":380})"},
        {current + ".getCurrentCameraDisplayScale()", R"({"x":1,"y":1})"},
        {"Norv.system.getGameDeltaTime() == Norv.system.getScaledGameDeltaTime()", "true"},
        // creating and destroying objects; functions that take integers accept variables with whole numbers
        {"(() => { const id = Norv.actionCommands.objectCreate(2, 10.7, -3.2, 1);"
         "Norv.variables.get(102).setValue(id); const made = Norv.objectInstances.get(id);"
         "const answers = [made.objectId, made.layerId, made.variables.get(9).getValue()];"
         "Norv.actionCommands.objectDestroy(Norv.variables.get(102).getValue());"
         "return answers.concat(made.layerId, made.variables.get(9), made.execCommandDisappear({}),"
         "made.isHpZero({}), made.getAttackerInstanceIdList()); })()",
         "[2,2,10,null,null,null,null,null]"},
        {"[Norv.actionCommands.objectCreate(70, 0, 0, 0), Norv.actionCommands.objectCreate(2, 0, 0, 2147483647)]",
         "[-1,-1]"},
        {"Norv.actionCommands.objectCreate(2, 0, 0)", "ends"},
        {"Norv.actionCommands.objectDestroy(5.5)", "ends"},
        // an object that is destroyed before its command begins
        {hero + ".execCommandObjectMove({get posX() { Norv.actionCommands.objectDestroy(1); return 1; }})", "null"},
    });
}

TEST(Norv, letsADyingObjectRunItsLastCommands) {
    NorvGame game;
    game.turns(5);
    const cocos2d::RefPtr<norv::Object> ann = GameManager::getInstance()->getTargetObjectByInstanceId(1);
    for (const bool isDying : {true, false}) {
        ann->setDisappearFlag(isDying);
        EXPECT_TRUE(NorvGame::run("Norv.actionCommands.objectDestroy(1)"));
        EXPECT_EQ(ann->getParent() != nullptr, isDying);
    }
}

TEST(Norv, bringsTheObjectsThatASwitchConnects) {
    NorvGame game;
    game.turns(5);
    const auto* ann = GameManager::getInstance()->getTargetObjectByInstanceId(1);
    for (const bool isOn : {true, false}) {
        EXPECT_TRUE(NorvGame::run(hero + ".switches.get(101).setValue(" + (isOn ? "true)" : "false)")));
        EXPECT_EQ(ann->getConnectObjectList()->count(), isOn);
    }
}

TEST(Norv, reportsAnErrorInOneLine) {
    const struct {
        const char *script, *line;
    } cases[] = {
        {"Norv.texts.get('x', 5);", "rain.js:2:get(x, 5) is not possible"},
        {"Norv.texts.get(9).getText('en_US');", "rain.js:2:TypeError"},
        {"Norv.objectInstances.get(1).execCommandGameSpeedChange({gameSpeed: 2 * undefined});",
         "rain.js:2:gameSpeed is left out"}, // would stop the game for good
        // recursion through game and script
        {"function dive() { Norv.objectInstances.get(1).execCommandObjectMove({get posX() { dive(); }}); } dive();",
         "rain.js:2:InternalError: too much recursion"},
    };
    NorvGame game;
    game.turns(5);
    for (const auto& [script, line] : cases) {
        DebugExecuteLogWindow::clear();
        cocos2d::ScriptingCore::getInstance()->evalString("\n" + std::string(script), "plugins/rain.js");
        ASSERT_EQ(DebugExecuteLogWindow::getLineCount(), 1) << script;
        EXPECT_THAT(DebugExecuteLogWindow::getLine(0), testing::HasSubstr(line));
    }
}

} // namespace
