#include "script/NorvGame.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <sstream>

namespace {

// Every object that scripts can get, with its kind and its members. A collection stands before its first record, which
// becomes a member of the collection.
const struct {
    const char *expression, *members;
} objects[] = {
    {"Norv", "Object: version log reset actionCommands controllers switches variables settings scenes tilesets "
             "objects images fonts texts movies bgms ses voices animations portals objectInstances sceneInstances "
             "databases system"},
    {"Norv.actionCommands", "actionCommands: objectCreate objectDestroy"},
    {"Norv.controllers", "controllers: getOperationKeyPressed getOperationKeyValue getKeyValue isConnected isJoyCon "
                         "isSeparatableJoyCon isJoinableJoyCon setAssinmentJoyCon MaxControllerId"},
    {"Norv.switches", "switches: get getIdByName InitId SaveFileId LoadFileId CopyFileId DeleteFileId InitialCameraId "
                      "LoadingSceneId QuitTheGameId FileExistsId"},
    {"Norv.switches.get(101)", "switch: getValue setValue switchId"},
    {"Norv.variables",
     "variables: get getIdByName PlayerCountId _1PObjectId _2PObjectId _3PObjectId _4PObjectId "
     "_1PInstanceId _2PInstanceId _3PInstanceId _4PInstanceId _1PControllerId _2PControllerId "
     "_3PControllerId _4PControllerId PortalMoveStartTimeId FileSlotId CopyDestinationFileSlotId MouseXId "
     "MouseYId BgmVolume SeVolume VoiceVolume"},
    {"Norv.variables.get(101)", "variable: getValue setValue variableId"},
    {"Norv.settings", "settings: playerCharacters tileWidth tileHeight screenWidth screenHeight projectPath"},
    {"Norv.settings.playerCharacters", "playerCharacters: getCount get"},
    {"Norv.settings.playerCharacters.get(0)", "playerCharacter: getCount get index"},
    {"Norv.system", "system: getGameDeltaTime getScaledGameDeltaTime"},
    {"Norv.texts", "texts: get getIdList getIdByName"},
    {"Norv.texts.get(1)", "text: getText id name fontId letterSpacing lineSpacing localeText textId"},
    {"Norv.texts.text.localeText", "localeText: en_US ja_JP"},
    {"Norv.tilesets", "tilesets: get getIdList getIdByName"},
    {"Norv.tilesets.get(1)", "tileset: getWallBits id name imageId tilesetId"},
    {"Norv.ses", "ses: get getIdList getIdByName"},
    {"Norv.ses.get(3)", "se: id name filename seId"},
    {"Norv.voices", "voices: get getIdList getIdByName"},
    {"Norv.voices.get(1)", "voice: id name filename voiceId"},
    {"Norv.bgms", "bgms: get getIdList getIdByName"},
    {"Norv.bgms.get(1)", "bgm: id name filename bgmId"},
    {"Norv.images", "images: get getIdList getIdByName"},
    {"Norv.images.get(1)", "image: id name filename imageId"},
    {"Norv.movies", "movies: get getIdList getIdByName"},
    {"Norv.movies.get(1)", "movie: id name filename movieId"},
    {"Norv.fonts", "fonts: get getIdList getIdByName"},
    {"Norv.fonts.get(1)",
     "font: id name imageFontFlag imageId fontName ttfName fontSize antialiasDisabled aliasThreshold "
     "fixedWidth hankakuWidth zenkakuWidth letterLayout fontId"},
    {"Norv.databases", "databases: get getIdList getIdByName"},
    {"Norv.databases.get(1)",
     "database: getColumnList getRowList getColumnByIndex getColumnByName getRowByIndex getRowByName "
     "getFieldByIndex id name type databaseId"},
    {"Norv.animations", "animations: get getIdList getIdByName"},
    {"Norv.animations.get(1)",
     "animation: getResourceSetIdList getResourceSetNameList id name type animationId motions"},
    {"Norv.animations.get(1).motions", "motions: get getIdList getIdByName animationId"},
    {"Norv.animations.get(1).motions.get(1)", "motion: animationId id name motionId directions"},
    {"Norv.animations.get(1).motions.get(1).directions", "directions: get getIdList getIdByName motionId animationId"},
    {"Norv.animations.get(1).motions.get(1).directions.get(1)",
     "direction: animationId motionId id name directionId tracks"},
    {"Norv.animations.get(1).motions.get(1).directions.get(1).tracks",
     "tracks: get getIdList getIdByName directionId animationId motionId"},
    {"Norv.animations.get(1).motions.get(1).directions.get(1).tracks.get(1)",
     "track: animationId motionId directionId id name timelineType trackId"},
    {"Norv.objects", "objects: get getIdList getIdByName"},
    {"Norv.objects.get(1)",
     "object: id name operatable animationId objectId bullets actions viewports switches variables"},
    {"Norv.objects.get(1).bullets", "bullets: get getIdList getIdByName objectId"},
    {"Norv.objects.get(1).bullets.get(1)", "bullet: id name bulletId"},
    {"Norv.objects.get(1).actions", "actions: get getIdList getIdByName objectId"},
    {"Norv.objects.get(1).actions.get(1)", "action: id name actionId"},
    {"Norv.objects.get(1).viewports", "viewports: get getIdList getIdByName objectId"},
    {"Norv.objects.get(1).viewports.get(1)", "viewport: id name viewportId"},
    {"Norv.objects.get(1).switches", "switches: get getIdList getIdByName objectId"},
    {"Norv.objects.get(1).switches.get(101)", "switch: id name switchId"},
    {"Norv.objects.get(1).variables", "variables: get getIdList getIdByName objectId"},
    {"Norv.objects.get(1).variables.get(101)", "variable: id name variableId"},
    {"Norv.scenes", "scenes: get getIdList getIdByName"},
    {"Norv.scenes.get(1)",
     "scene: getLayerIdList getLayerIdByName getLayerIndexById getLayerById id name horzScreenCount "
     "vertScreenCount sceneId"},
    {"Norv.scenes.get(1).getLayerById(1)", "layer: getTileInfo getSlopeIdList getSlopeById id name sceneId layerId"},
    {"Norv.scenes.get(1).getLayerById(1).getTileInfo(3, 2)", "tileInfo: tilesetId x y"},
    {"Norv.scenes.get(1).getLayerById(2).getSlopeById(4)", "slopeInfo: startX startY endX endY name"},
    {"Norv.portals", "portals: get getIdList getIdByName"},
    {"Norv.portals.get(1)", "portal: id name a b portalId"},
    {"Norv.portals.portal.a", "portal: sceneId x y width height movable portalId"},
    {"Norv.sceneInstances", "sceneInstances: getCurrent"},
    {"Norv.sceneInstances.getCurrent()", "sceneInstance: getLayerByIndex getMenuLayerById getCurrentCameraTargetPos "
                                         "getCurrentCameraDisplayScale sceneId"},
    {"Norv.sceneInstances.getCurrent().getCurrentCameraTargetPos()", "posInfo: x y"},
    {"Norv.sceneInstances.getCurrent().getCurrentCameraDisplayScale()", "scaleInfo: x y"},
    {"Norv.objectInstances", "objectInstances: get getIdByName"},
    {"Norv.objectInstances.get(-1)",
     "objectInstance: getAttackerInstanceIdList id objectId layerId layerIndex switches variables "
     "execCommandTemplateMove execCommandObjectLock execCommandObjectCreate execCommandObjectChange "
     "execCommandObjectMove execCommandObjectPushPull execCommandLayerMove execCommandAttackSetting "
     "execCommandBulletFire execCommandDisappear execCommandDisappearObjectRecover execCommandDisable "
     "execCommandDisableObjectEnable execCommandObjectFilterEffect execCommandObjectFilterEffectRemove "
     "execCommandSceneEffect execCommandSceneEffectRemove execCommandSceneGravityChange "
     "execCommandSceneRotateFlip execCommandCameraAreaChange execCommandSoundPlay execCommandSoundStop "
     "execCommandSoundPositionRemember execCommandMessageShow execCommandScrollMessageShow "
     "execCommandEffectShow execCommandEffectRemove execCommandParticleShow execCommandParticleRemove "
     "execCommandMovieShow execCommandImageShow execCommandSwitchVariableChange "
     "execCommandSwitchVariableReset execCommandGameSpeedChange execCommandTimer execCommandSceneTerminate "
     "execCommandDirectionMove execCommandForthBackMoveTurn execCommandActionExec execCommandSceneShake "
     "execCommandLayerHide execCommandLayerShow execCommandLayerDisable execCommandLayerEnable "
     "execCommandMenuShow execCommandMenuHide execCommandDisplayDirectionMove execCommandFileLoad "
     "execCommandObjectUnlock execCommandResourceSetChange execCommandDatabaseReflect isWallTouched "
     "isWallAhead isObjectWallTouched isAttackAreaTouched isAttackAreaNear isObjectNear "
     "isObjectFacingEachOther isObjectFacing isObjectFound isObjectFacingDirection isHpZero "
     "isCameraOutOfRange isLocked isProbability isSwitchVariableChanged isAnimationFinished isJumpTop "
     "isObjectActionChanged isSlopeTouched isBuriedInWall isObjectHit"},
    {"Norv.objectInstances.get(-1).switches",
     "switches: get getIdByName instanceId objectId InvincibleId FreeMoveId LockTargetId PortalTouchedId "
     "CriticalDamagedId DisabledId SlipOnSlopeId AffectOtherObjectsId AffectedByOtherObjectsId "
     "FollowConnectedPhysicsId DisplayAfterimageId"},
    {"Norv.objectInstances.get(-1).switches.get(101)", "switch: getValue setValue instanceId objectId switchId"},
    {"Norv.objectInstances.get(-1).variables",
     "variables: get getIdByName instanceId objectId ObjectIDId HPId MaxHPId MinimumAttackId "
     "MaximumAttackId DamageRatioId DamageVariationValueId AttackAttributeId AreaAttributeId XId YId "
     "DisplayDirectionId ParentObjectInstanceIDId VelocityXId VelocityYId PlayerIDId DamageValueId "
     "CriticalRatioId CriticalIncidenceId InvincibleDurationId FixedAnimationFrameId InstanceIDId "
     "InstanceCountId SingleInstanceIDId ControllerIDId HorizontalMoveId VerticalMoveId HorizontalAccelId "
     "VerticalAccelId HorizontalMaxMoveId VerticalMaxMoveId HorizontalDecelId VerticalDecelId "
     "DurationToTakeOverAccelerationMoveSpeedId ScalingXId ScalingYId DispPriorityId InitialJumpSpeedId"},
    {"Norv.objectInstances.get(-1).variables.get(101)", "variable: getValue setValue instanceId objectId variableId"},
};

std::set<std::string> words(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

TEST(NorvMembers, areTheOnesThatGamesKnow) {
    NorvGame game;
    game.turns(5);
    NorvGame::run("function describe(object) {"
                  "  const names = [String(object).slice(8, -1) + ':'];"
                  "  for (; object !== Object.prototype; object = Object.getPrototypeOf(object))"
                  "    names.push(...Object.getOwnPropertyNames(object));"
                  "  return names.join(' '); }");
    for (const auto& [expression, members] : objects) {
        const std::string described = NorvGame::evaluate("describe(" + std::string(expression) + ")");
        EXPECT_EQ(words(described.substr(1, described.size() - 2)), words(members)) << expression;
    }
    const auto& [norv, members] = objects[0];
    EXPECT_EQ(NorvGame::evaluate("describe(" + std::string(norv) + ")"), '"' + std::string(members) + '"');
}

TEST(NorvMembers, cannotBeTakenAway) {
    NorvGame game;
    game.turns(5);
    NorvGame::run("delete Norv.texts; Norv.texts = null; Object.getPrototypeOf(Norv.texts).get = null;"
                  "delete Norv.settings.playerCharacters;");
    EXPECT_EQ(NorvGame::evaluate("Norv.texts.get(1).id + Norv.settings.playerCharacters.getCount() * 0"), "1");
}

// A script that makes every mistake it can: it calls all functions with arguments of every kind, at any time, and keeps
// every object that it once got.
TEST(NorvMembers, takeAnyArgumentAtAnyTime) {
    NorvGame game;
    const auto callAll = [&game](const char* time) {
        SCOPED_TRACE(time);
        cocos2d::ScriptingCore::getInstance()->setErrorReporter([](const char*, const char*, unsigned) {});
        const int count = std::stoi(NorvGame::evaluate("calls.length * odd.length"));
        EXPECT_GT(count, 0);
        for (int number = 0; number < count; ++number) {
            NorvGame::run("callNext(" + std::to_string(number) + ")");
            if (number % 100 == 0) game.turns(1);
        }
        EXPECT_EQ(NorvGame::evaluate("1 + 1"), "2");
    };
    NorvGame::run(R"(
        const every = value => new Proxy({}, {get: () => value}); // every member has this value
        const numbers = [NaN, 1e300, -1e300, 2147483647, -2147483648, -1, 0, 1, 0.5];
        const fields = numbers.concat(-2, 2, 100, true, false, undefined);
        const any = seed => new Proxy({}, {get: () =>
            fields[(seed = seed * 48271 % 2147483647) % fields.length]}); // every member has a random value
        const odd = [[], [null, null], ['1', 'x'], [true, true], [[], []], [Norv.ses, Norv.ses], [Symbol(), 1], [{}]]
            .concat(numbers.map(n => [n, n, n, n]), numbers.concat('x', true, null).map(n => [every(n)]),
                    Array.from({length: 10}, (none, place) => [any(place + 1)]));
        const calls = [];
        function addCalls(object) {
            for (let holder = object; holder !== Object.prototype; holder = Object.getPrototypeOf(holder)) {
                for (const name of Object.getOwnPropertyNames(holder)) {
                    const own = Object.getOwnPropertyDescriptor(holder, name);
                    if (typeof own.value == 'function') calls.push([object, own.value]);
                    if (own.get) calls.push([object, own.get]);
                    if (own.set) calls.push([object, own.set]);
                }
            }
        }
        function findObject() { // the last call may have destroyed the former object
            Norv.objectInstances.get(-1) || Norv.actionCommands.objectCreate(1, 100, 100, 0);
            return Norv.objectInstances.get(-1);
        }
        function callNext(number) {
            let [object, called] = calls[Math.floor(number / odd.length)];
            if (Norv && String(object) == '[object objectInstance]') object = findObject() || object;
            const values = odd[number % odd.length];
            if (number % 7 == 0) called.apply(values[0], values);
            called.apply(object, values);
        })");
    NorvGame::run("Object.values(Norv).forEach(member => typeof member == 'object' && addCalls(member));");
    callAll("before the first scene");
    game.turns(5);
    for (const auto& [expression, members] : objects) NorvGame::run("addCalls(" + std::string(expression) + ")");
    callAll("while the game runs");
    GameManager::getInstance()->stopProjectData();
    callAll("after its end");
}

} // namespace
