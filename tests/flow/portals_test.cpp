#include "action/Commands.h"
#include "data/PlayObjectData.h"
#include "flow/FlowGame.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ObjectParameterUi.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/scene/Camera.h"
#include "object/World.h"
#include "physics/PhysicsGame.h"
#include "render/Camera.h"

#include <map>

using namespace cocos2d;
using namespace norv::data;
using norv::Object;

namespace {

// Two places of a portal: 100 × 100 in the upper left of scene 1, and 100 × 100 farther down in the named scene.
constexpr Vec2 entrance{150, 150}, exitPlace{450, 350}; // their middles
constexpr int portalId = 7;

std::string area(int sceneId, Vec2 middle, int layer, const std::string& members) {
    return with(members, "'sceneId': " + std::to_string(sceneId) + ", 'x': " + std::to_string(int(middle.x) - 50) +
                             ", 'y': " + std::to_string(int(middle.y) - 50) +
                             ", 'width': 100, 'height': 100, 'layerIndex': " + std::to_string(layer - 1) +
                             ", 'keepHorzPosition': false, 'keepVertPosition': false, 'rePortalDirectionBit': 0");
}

const std::string endlessEffect =
    "'type': 1, 'originType': 1, 'infiniteLoop': true, 'motionList': " +
    listed({"'infiniteLoop': true, 'directionList': " + listed({direction("'frameList': " + listed({frame(60)}))})});
const std::string endlessParticles =
    "'type': 2, 'particleList': " + listed({"'emitVolume': 10, 'loop': true, 'duration300': 300, 'lifetime300': 300"});

struct Setup {
    int toScene = 2;
    std::string move = ""; // members of the settings of both ways
    int players = 1;
    int toLayer = 1;
    std::string entrance = "";  // members of the area
    std::string links = "";     // of the flow
    std::string player = "";    // more members of the players' definition
    std::string child = "";     // the same of definition 3
    std::string placement = ""; // of one more object in scene 1
    bool leadsBack = true;
    std::string shield = ""; // more members of definition 2, which then follows as a child
    std::string values = ""; // the project's switches and variables
    std::string exit = "";   // members of the other area
    std::string scenes = ""; // more members of both scenes
};

// Players' objects (definition 1) with a shield (2). They stand still until a test puts them somewhere.
class PortalGame {
public:
    explicit PortalGame(const Setup& setup) : mGame(folder.write("game/data/project.json", document(setup))) {
        folder.write("game/data/info.json", R"({"projectFolderSave": true})");
        EXPECT_TRUE(mGame.start());
        until([this] { return sceneId() == 1 && !isChanging(); });
    }

    void turns(int count) { mGame.turns(count); }
    void close() { mGame.close(); }
    int until(const std::function<bool()>& condition) {
        int count = 0;
        while (!condition() && count++ < 300) turns(1);
        EXPECT_TRUE(condition());
        return count;
    }
    GameManager* manager() const { return GameManager::getInstance(); }
    GameScene* canvas() const { return static_cast<GameScene*>(manager()->getCurrentLayer()); }
    norv::Scene* scene() const { return manager()->getCurrentScene(); }
    int sceneId() const { return scene() ? scene()->getSceneData()->getId() : -1; }
    bool isChanging() const { return canvas()->getSceneChangeState() != GameScene::notChanging; }

    std::vector<Object*> all(int definition) const {
        std::vector<Object*> found;
        scene()->forEachObject(norv::Scene::sceneLayers, [&](Object* object) {
            if (static_cast<int>(object->getObjectData()->getId()) == definition) found.push_back(object);
        });
        return found;
    }
    Object* player(int number = 1) const {
        Object* found = nullptr;
        for (Object* object : all(1)) {
            if (object->getPlayerId() != number) continue;
            EXPECT_FALSE(found) << "player " << number << " is there twice";
            found = object;
        }
        EXPECT_TRUE(found) << "player " << number << " is lost";
        return found;
    }
    // Puts the middle of the player's picture there, since a portal places that point, too.
    void put(int number, Vec2 middle) const {
        player(number)->placeAnew(player(number)->getPosition() + middle - player(number)->getCenterPosition());
    }
    Vec2 place(int number = 1) const { return player(number)->getCenterPosition(); }
    void pass() {
        until([this] { return isChanging(); });
        until([this] { return !isChanging(); });
    }

    const TestFolder folder;

private:
    static std::string document(const Setup& setup) {
        const std::string settings =
            link(1, 0, 1,
                 with(setup.move, "'preMoveConditionType': 1, 'preMoveConditionDuration300': 0,"
                                  "'preMoveSwitchVariableCondition': false, 'preMoveInvalidateTouchedPlayer': false,"
                                  "'preMoveKeepDisplay': false, 'preMoveChangeSwitchVariable': false,"
                                  "'preMoveKeyInput': false, 'preMoveOperationKeyId': 0,"
                                  "'preMoveTouchedSwitchVariableCondition': false,"
                                  "'postMoveShowPlayersInTouchedOrder': false, 'postMoveShowDuration300': 0"));
        const std::string portal =
            "'id': " + std::to_string(portalId) +
            ", 'name': 'Door', 'folder': false, 'reverseMoveSettingSame': false, 'movableList': [true, " +
            (setup.leadsBack ? "true" : "false") + "], 'areaSettingList': [{" + area(1, entrance, 1, setup.entrance) +
            "}, {" + area(setup.toScene, exitPlace, setup.toLayer, setup.exit) + "}], 'moveSettingList': [" + settings +
            "," + settings + "]";
        const auto scene = [&setup](int id) {
            std::vector<std::string> parts = {
                placed(99999999, 300, 80, "'startPointGroupIndex': 0, 'startPointPlayerBit': 15")};
            if (id == 1 && !setup.placement.empty()) parts.push_back(setup.placement);
            return "{'id': " + std::to_string(id) +
                   ", 'name': '', 'horzScreenCount': 2, 'vertScreenCount': 1, 'disableLimitArea': true,"
                   "'layer1': {'name': ''}, 'layer2': {'name': ''}, 'scenePartList': " +
                   listed(parts) + setup.scenes + "}";
        };
        const std::string shield =
            "'objectId': 2, 'objectSwitch': true, 'objectSwitchId': -1, 'systemSwitchId': -1,"
            "'positionType': 0, 'connectionId': -1, 'adjustX': 10, 'adjustY': 0, 'childObject': " +
            std::string(setup.shield.empty() ? "false" : "true");
        return projectDocument(
            "'objectGroup': ['player', 'other'], 'animationList': " +
            listed({boxAnimation(), endlessEffect, endlessParticles}) + ", 'objectList': " +
            listed({object("'group': 0, 'gravity': 100, 'connectSettingFlag': true, 'connectSettingList': " +
                           listed({shield}) + setup.player),
                    object("'group': 1, 'gravity': 0, 'collideWithTileGroupBit': 1" + setup.shield),
                    object("'gravity': 0, 'followType': 1" + setup.child + ", 'group': 1")}) +
            ", 'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 12}], 'playerCount': " +
            std::to_string(setup.players) + ", 'playerCharacter': [[1], [1], [1], [1]]" + setup.values +
            ", 'transitionPortalList': [{" + portal + "}], 'sceneList': [" + scene(1) + "," + scene(2) + "]" +
            ", 'transitionFlow': {'flowScreenList': [{'id': 0, 'scene': true, 'sceneMenuId': -1},"
            "{'id': 1, 'scene': true, 'sceneMenuId': 1}, {'id': 2, 'scene': true, 'sceneMenuId': 2}],"
            "'flowLinkList': [" +
            link(1, 0, 1) + setup.links + "]}");
    }

    PlayedGame mGame;
};

std::string effect(int number) {
    const std::string kind = std::to_string(number);
    return "'preMoveEffect': " + kind + ", 'preMoveDuration300': 50, 'postMoveEffect': " + kind +
           ", 'postMoveDuration300': 50";
}

void expectNear(Vec2 actual, Vec2 expected) {
    EXPECT_NEAR(actual.x, expected.x, 0.01);
    EXPECT_NEAR(actual.y, expected.y, 0.01);
}

} // namespace

// In the checked build this also fails when the layer's id is counted beyond the greatest number.
TEST(Portals, mayLieOnALayerThatNoSceneHas) {
    PortalGame game({.toScene = 1, .entrance = "'layerIndex': 2147483647"});
    game.put(1, entrance);
    game.turns(2);
    EXPECT_EQ(game.player()->getCenterPosition(), entrance);
}

// A player only goes back after it has left the other end, and then at once.
TEST(Portals, leadThereAndBackWithEachEffect) {
    for (const int toScene : {1, 2}) {
        for (const int kind : {0, 1, 2, 3, 6, 7, 8, 9, 10}) {
            SCOPED_TRACE("effect " + std::to_string(kind) + " to scene " + std::to_string(toScene));
            PortalGame game({toScene, effect(kind)});
            game.player()->getPlayObjectData()->setHp(41);
            game.put(1, entrance);
            game.pass();
            EXPECT_EQ(game.sceneId(), toScene);
            game.turns(60);
            EXPECT_FALSE(game.isChanging());
            expectNear(game.place(), exitPlace);
            EXPECT_TRUE(game.player()->getPlayerVisible());
            EXPECT_EQ(game.player()->getWaitDuration300(), 0);
            EXPECT_EQ(game.player()->getPlayObjectData()->getHp(), 41);

            game.put(1, {300, 100});
            game.turns(5);
            game.put(1, exitPlace);
            game.pass();
            EXPECT_EQ(game.sceneId(), 1);
            expectNear(game.place(), entrance);
        }
    }
}

// Outside of the door, the next step back would lead through it again. In a door at the upper edge, the head would be
// beyond that edge.
TEST(Portals, areLeftByLargePlayersWithTheirFeetInTheDoor) {
    for (const int toScene : {1, 2}) {
        for (const auto& [top, feet] : {std::pair(300, 310), std::pair(0, 29)}) {
            PortalGame game({.toScene = toScene,
                             .player = ", 'collideWithTileGroupBit': 1",
                             .exit = "'height': 10, 'y': " + std::to_string(top)});
            game.put(1, entrance);
            game.pass();
            EXPECT_EQ(game.player()->getPosition().y, feet) << toScene;
        }
    }
}

// Behind a door overhead, the player has to get out of a hole in the floor.
TEST(Portals, letJumpsGoOnAndBeginAnewBehindADoorOverhead) {
    for (const bool isOverhead : {false, true}) {
        PortalGame game({.player = ", 'jumpInitialSpeed': 10, 'actionList': " + listed({action("'jumpable': true")}),
                         .scenes = ", 'gravityAccel': 0.5, 'gravityDirection': 180"});
        game.turns(10);
        const float bottom = entrance.y + 50;
        game.player()->placeAnew({entrance.x, isOverhead ? bottom + 1 : bottom - 1});
        game.pass();
        const float height = game.player()->getPosition().y;
        game.turns(3);
        EXPECT_EQ(height - game.player()->getPosition().y > 20, isOverhead);
    }
}

TEST(Portals, areTouchedNoLongerBehindAOneWayDoor) {
    for (const int toScene : {1, 2}) {
        PortalGame game({.toScene = toScene, .leadsBack = false});
        game.put(1, entrance);
        game.pass();
        game.turns(3);
        EXPECT_FALSE(game.player()->getPlayObjectData()->isOn(ObjectSwitchPortalTouched)) << toScene;
    }
}

// The player's action begins anew behind each portal, but the companion that the action has made came along.
TEST(Portals, bringNoSecondCompanion) {
    const std::string create = command(2, "objectCreate", "'objectId': 3, 'probability': 100, 'childObject': true");
    PortalGame game({.player = ", 'actionList': " + listed({action(commands({create}))})});
    for (int passage = 0; passage < 4; ++passage) {
        EXPECT_EQ(game.all(3).size(), 1u) << passage;
        game.put(1, {300, 100});
        game.turns(5);
        game.put(1, game.sceneId() == 1 ? entrance : exitPlace);
        game.pass();
    }
}

TEST(Portals, bringNoCompanionThatDiesWhileTheyOpen) {
    for (int wait = 0; wait < 3; ++wait) {
        PortalGame game({});
        norv::SceneLayer* layer = game.player()->getSceneLayer();
        Object* companion = Object::createAt(layer, 3, entrance);
        layer->addNewObject(companion);
        game.player()->addChildObject(companion, {}, -1);
        game.put(1, entrance);
        game.turns(wait);
        if (game.isChanging()) break;
        companion->setLateRemove(true);
        game.pass();
        EXPECT_TRUE(game.all(3).empty()) << wait;
    }
}

// A companion that walks behind its player would take the player back. All objects belong to the player's group.
TEST(Portals, openForNoShotAndNoCompanion) {
    const std::string gun = "'name': 'gun', 'bulletObjectId': 3, 'fireBulletCount': 1, 'dispBulletUnlimited': true,"
                            "'initialBulletLocus': 3";
    PortalGame game({.player = ", 'fireBulletSettingList': " + listed({gun}), .child = ", 'group': 0"});
    norv::SceneLayer* layer = game.player()->getSceneLayer();
    Object* companion = Object::createAt(layer, 3, entrance);
    layer->addNewObject(companion);
    game.player()->addChildObject(companion, entrance - game.player()->getPosition(), -1);
    BulletManager::getInstance()->createBullet(game.player(), 1, -1);
    game.turns(1);
    ASSERT_EQ(game.all(3).size(), 2u);
    for (Object* object : game.all(3)) object->placeAnew(entrance);
    game.turns(5);
    EXPECT_FALSE(game.isChanging());
    for (const Object* object : game.all(3)) EXPECT_TRUE(Rect(100, 100, 100, 100).containsPoint(object->getPosition()));

    companion->changeParentObject(nullptr, {}, -1);
    game.turns(3);
    EXPECT_EQ(game.sceneId(), 2) << "an object of this group that belongs to no player opens it";
}

// In the last frame of the flight the copy is where the object then appears. A scroll up keeps its column, as the
// scenes are wide enough. They are too low for a scroll to the left to keep its height.
TEST(Portals, playersFlyToTheirPlaceWhileScenesScroll) {
    for (const auto& [toScene, kind] : {std::pair(1, 7), {2, 7}, {1, 9}, {2, 9}}) {
        SCOPED_TRACE("effect " + std::to_string(kind) + " to scene " + std::to_string(toScene));
        PortalGame game({toScene, effect(kind)});
        game.put(1, entrance);
        game.turns(1);
        const auto onScreen = [&game] {
            const Object* player = game.player();
            return game.scene()->getCamera()->getCamera()->getViewMatrix().transformPoint(
                player->toEngine(player->getPosition()));
        };
        const Vec2 start = onScreen();
        const Node* flights = game.canvas()->getMoveObjectParent();
        std::vector<Vec2> way;
        Vec2 end;
        for (int i = 0; i < 30; ++i) {
            game.turns(1);
            if (flights->getChildrenCount() == 0) continue;
            way.push_back(flights->getChildren().front()->getPosition());
            end = onScreen();
            EXPECT_EQ(game.scene()->getCamera()->getNodePosition().y, 0) << "the view shows a place beyond the scene";
        }
        ASSERT_GT(way.size(), 8u);
        EXPECT_EQ(flights->getChildrenCount(), 0);
        EXPECT_GT(start.distance(end), 50);
        EXPECT_EQ(std::abs(end.x - start.x) < 1, kind == 7);
        const float step = start.distance(end) / 10;
        EXPECT_LT(way.front().distance(start), step + 1);
        EXPECT_LT(way.back().distance(end), step + 1);
    }
}

// As a row of hearts does.
TEST(Portals, leaveObjectsInTheirPlaceInTheView) {
    PortalGame game({.toScene = 1, .child = ", 'fixedInCamera': true", .placement = placed(3, 20, 30)});
    const auto getPlaceInView = [&game] {
        return game.all(3).front()->getPosition().x - game.scene()->getCamera()->getNodePosition().x;
    };
    game.put(1, entrance);
    game.pass();
    game.turns(10);
    EXPECT_GT(game.scene()->getCamera()->getNodePosition().x, 0);
    EXPECT_EQ(getPlaceInView(), 20);
}

TEST(Portals, bringAShipThatIsFixedInTheViewToItsPlace) {
    for (const int toScene : {1, 2}) {
        PortalGame game({.toScene = toScene, .player = ", 'fixedInCamera': true"});
        game.put(1, entrance);
        game.pass();
        game.turns(10);
        expectNear(game.place(), exitPlace);
    }
}

TEST(Portals, bringTheViewToThePlayerAndNotToAParkedVehicle) {
    PortalGame game({.child = ", 'operatable': true, 'group': 0", .placement = placed(3, 1200, 80)});
    game.put(1, entrance);
    game.pass();
    game.put(1, {300, 100});
    game.turns(5);
    game.put(1, exitPlace);
    game.pass();
    EXPECT_EQ(game.sceneId(), 1);
    EXPECT_EQ(game.scene()->getCamera()->getTargetObject(), game.player());
}

// The gauge flies at the same place and in the same size, however large the object is.
TEST(Portals, gaugesFlyWithTheirObject) {
    const std::string gauge = "'showText': false, 'paramDisplayType': 1, 'variableObjectId': -2, 'variableId': 1,"
                              "'paramGaugeColorA': 255, 'adjustX': 5, 'adjustY': 7, 'scaleX': 100, 'scaleY': 100";
    PortalGame game({.move = effect(9), .player = ", 'additionalDisplayList': " + listed({gauge})});
    game.player()->setScale(2, 1.5f);
    game.player()->setRotation(90);
    game.put(1, entrance);
    const Node* flights = game.canvas()->getMoveObjectParent();
    game.until([&] { return flights->getChildrenCount() > 0; });
    const Node* flight = flights->getChildren().front();
    const norv::DummyParameterGaugeUi* copy = nullptr;
    for (const Node* part : flight->getChildren().front()->getChildren()) {
        if (const auto* found = dynamic_cast<const norv::DummyParameterGaugeUi*>(part)) copy = found;
    }
    ASSERT_TRUE(copy);
    const Node* bar = copy->getChildren().front()->getChildren().front();
    const Vec2 middle = flight->convertToNodeSpace(bar->convertToWorldSpace({0, 0}));
    expectNear(middle, {10, -10.5f});
    expectNear(flight->convertToNodeSpace(bar->convertToWorldSpace({1, 1})) - middle, {1, 1});
    game.until([&] { return !game.isChanging(); });
    EXPECT_EQ(GuiManager::getInstance()->getGuiList(__Array::create(), game.player()), 1) << "in the other scene";
}

TEST(Portals, leaveNothingBehindThatHangsOnAFlyingPlayer) {
    const std::string number = "'showText': false, 'paramDisplayType': 0, 'variableObjectId': -2, 'variableId': 1,"
                               "'paramTextFontId': 1, 'adjustY': 7, 'scaleX': 100, 'scaleY': 100";
    const std::string wheel =
        ", 'physicsPartList': [{" + body(disk, 20, 10, 20, 20, "", "'id': 1") + "}], " + physicsSetting();
    PortalGame game({.move = effect(9), .player = ", 'additionalDisplayList': " + listed({number}) + wheel});
    run(game.player(), command(28, "effectShow", "'effectId': 2, 'adjustX': 5, 'durationUnlimited': true"));
    game.put(1, entrance);
    const Node* flights = game.canvas()->getMoveObjectParent();
    game.until([&] { return flights->getChildrenCount() > 0; });
    const Node* flight = flights->getChildren().front();
    EXPECT_EQ(flight->getChildrenCount(), 4) << "the wheel, the player's picture, the number and the effect";
    const Node* copy = flight->getChildren().front()->getChildren().front();
    expectNear(flight->convertToNodeSpace(copy->convertToWorldSpace({0, 0})), {30, -20});
    EXPECT_FALSE(game.player()->Node::isVisible());
    game.until([&] { return !game.isChanging(); });
    EXPECT_TRUE(game.player()->Node::isVisible());
}

TEST(Portals, letWheelsRollOnBehindThem) {
    const std::string wheel =
        ", 'physicsPartList': [{" + body(disk, 20, 10, 20, 20, "", "'id': 1") + "}], " + physicsSetting();
    PortalGame game({.toScene = 2, .move = effect(1), .player = wheel});
    const auto getWheel = [&game] {
        return static_cast<norv::PhysicsBase*>(game.player()->getPhysicsPartsList()->getObjectAtIndex(0));
    };
    getWheel()->getPhysicsBody()->setVelocity({600, 0});
    game.put(1, entrance);
    game.pass();
    EXPECT_NEAR(getWheel()->getPhysicsBody()->getVelocity().x, 600, 1);
}

TEST(Portals, takeChildrenConnectedObjectsAndLocksAlong) {
    for (const int toScene : {1, 2}) {
        for (const int toLayer : {1, 2}) {
            SCOPED_TRACE("to layer " + std::to_string(toLayer) + " of scene " + std::to_string(toScene));
            PortalGame game({toScene, effect(9), 2, toLayer});
            Object* player = game.player();
            norv::SceneLayer* layer = player->getSceneLayer();
            Object* above = player;
            for (int i = 0; i < 3; ++i) { // a tail
                Object* child = Object::createAt(layer, 3, player->getPosition());
                layer->addNewObject(child);
                child->getPlayObjectData()->setParentObjectInstanceId(above->getInstanceId());
                above->addChildObject(child, {-20, 0}, -1);
                above = child;
            }
            above->getPlayObjectData()->addLocking(game.player(2)->getInstanceId());
            game.turns(3);
            ASSERT_EQ(game.all(2).size(), 2u);
            // As after "Change Object": the child's definition makes no shield.
            static_cast<norv::ConnectObject*>(game.all(2).at(0))->hangOn(above);
            game.put(1, entrance);
            game.pass();
            game.turns(10);

            player = game.player();
            const auto tail = game.all(3);
            ASSERT_EQ(tail.size(), 3u);
            const Object* parent = player;
            for (const Object* child : tail) {
                EXPECT_EQ(child->getOwnParentObject(), parent);
                EXPECT_EQ(child->getPlayObjectData()->getParentObjectInstanceId(), parent->getInstanceId());
                EXPECT_EQ(child->getLayerId(), toLayer);
                EXPECT_TRUE(child->getPlayerVisible());
                expectNear(child->getCenterPosition(), parent->getCenterPosition() + Vec2(-20, -24));
                parent = child;
            }
            EXPECT_TRUE(parent->getPlayObjectData()->isLocked(game.player(2)->getInstanceId()));
            const auto shields = game.all(2);
            ASSERT_EQ(shields.size(), 2u) << "one for each player";
            for (const Object* shield : shields) {
                EXPECT_EQ(shield->getLayerId(), toLayer);
                EXPECT_TRUE(shield->getPlayerVisible());
            }
        }
    }
}

TEST(Portals, takeEndlessEffectsAndLastingChangesAlong) {
    for (const int toScene : {1, 2}) {
        for (const int toLayer : {1, 2}) {
            SCOPED_TRACE("to layer " + std::to_string(toLayer) + " of scene " + std::to_string(toScene));
            PortalGame game({toScene, effect(0), 1, toLayer});
            run(game.player(), command(2, "objectCreate", "'objectId': 3, 'probability': 100, 'childObject': true"));
            game.turns(2);
            for (const Object* object : {game.player(), game.all(3).at(0)}) {
                run(object, command(28, "effectShow", "'effectId': 2, 'adjustX': 5, 'durationUnlimited': true"));
                run(object, command(41, "particleShow", "'particleId': 3, 'adjustX': 7, 'durationUnlimited': true"));
            }
            run(game.player(), command(17, "objectFilterEffect", "'effectType': 4"));
            run(game.player(), command(8, "attackSetting", "'attackChange': 250"));
            run(game.player(), command(58, "resourceSetChange", "'objectId': -2, 'resourceSetId': 3"));
            const Vec2 fromPlace = game.player()->getCenterPosition() + Vec2(7, 0) - game.player()->getPosition();
            game.player()->setRotation(30);
            game.put(1, entrance);
            game.pass();
            game.turns(10);

            const Object* player = game.player();
            EXPECT_EQ(player->getVariableAttackRate(), 250);
            EXPECT_EQ(player->getResourceSetId(), 3);
            EXPECT_EQ(player->getRotation(), 30);
            EXPECT_TRUE(player->getCurrentObjectAction()->getObjectFilterEffectCommandData());
            EXPECT_EQ(EffectManager::getInstance()->getEffectList()->count(), 2);
            for (Object* object : {game.player(), game.all(3).at(0)}) {
                const auto effects = EffectManager::getInstance()->getEffectBackupList(object);
                const auto particles = ParticleManager::getInstance()->getParticleGroupBackupList(object);
                ASSERT_EQ(effects.size(), 1u) << object->getObjectData()->getId();
                ASSERT_EQ(particles.size(), 1u) << object->getObjectData()->getId();
                EXPECT_EQ(effects[0].offset, Vec2(5, 0));
                EXPECT_EQ(particles[0].offset, fromPlace);
            }
        }
    }
}

// Both timers of common variables and the player's own go on.
TEST(Portals, letTimersGoOn) {
    for (const int toScene : {1, 2}) {
        PortalGame game({toScene});
        PlayVariableData* air = game.manager()->getPlayData()->getCommonVariableData(ProjectVariableCopyFileSlot);
        const auto torch = [&game] {
            return game.player()->getPlayObjectData()->getVariableData(ObjectVariableMaxAttack);
        };
        game.scene()->startVariableTimer(air, false, 60, nullptr);
        game.scene()->startVariableTimer(torch(), true, 0, game.player());
        game.put(1, entrance);
        game.pass();
        game.turns(10);
        const double airThen = air->getValue(), torchThen = torch()->getValue();
        game.turns(60);
        EXPECT_NEAR(airThen - air->getValue(), 1, 0.001) << toScene;
        EXPECT_NEAR(torch()->getValue() - torchThen, 1, 0.001) << toScene;
    }
}

TEST(Portals, keepPlayersThatChangeWhereTheyHaveComeOut) {
    for (const int toScene : {1, 2}) {
        PortalGame game({toScene});
        game.put(1, entrance);
        game.pass();
        game.turns(10);
        run(game.player(), command(3, "objectChange", "'objectId': 1, 'probability': 100"));
        game.turns(60);
        EXPECT_EQ(game.sceneId(), toScene);
        EXPECT_GT(game.place().x, 400);
        EXPECT_GT(game.place().y, 300);
    }
}

// Only a script can do that: objects stand still meanwhile.
TEST(Portals, takePlayersAlongThatChangeOnTheWay) {
    for (const int toScene : {1, 2}) {
        PortalGame game({toScene, effect(1)});
        game.put(1, entrance);
        game.until([&game] { return game.isChanging(); });
        run(game.player(),
            command(3, "objectChange", "'objectId': 3, 'probability': 100, 'takeOverParentChild': true"));
        game.until([&game] { return !game.isChanging(); });
        game.turns(5);
        ASSERT_EQ(game.all(3).size(), 1u) << toScene;
        EXPECT_TRUE(game.all(1).empty()) << "in its old form";
        expectNear(game.all(3).at(0)->getCenterPosition(), exitPlace);
        EXPECT_EQ(game.all(3).at(0)->getConnectObjectList()->count(), 1);
        EXPECT_EQ(game.all(3).at(0)->getWaitDuration300(), 0);
    }
}

TEST(Portals, tellSleepingCompanionsTheirPlace) {
    PortalGame game({});
    norv::SceneLayer* layer = game.player()->getSceneLayer();
    Object* companion = Object::createAt(layer, 3, game.player()->getPosition());
    layer->addNewObject(companion);
    game.player()->addChildObject(companion, {}, -1);
    game.turns(2);
    run(companion, command(12, ""));
    game.put(1, entrance);
    game.pass();
    game.turns(2);
    ASSERT_EQ(game.all(3).size(), 1u);
    companion = game.all(3).at(0);
    EXPECT_TRUE(companion->getDisabled());
    EXPECT_EQ(companion->getPlayObjectData()->getSystemVariable(ObjectVariableX), companion->getPosition().x);
}

// With four players, the last one comes late.
TEST(Portals, waitForAllPlayersAndShowThemInTheirOrder) {
    PortalGame game({2,
                     "'preMoveConditionType': 0, 'preMoveInvalidateTouchedPlayer': true,"
                     "'postMoveShowPlayersInTouchedOrder': true, 'postMoveShowDuration300': 50",
                     4});
    for (const int number : {3, 1, 4}) {
        game.put(number, entrance);
        game.turns(20);
        game.player(number)->setWaitDuration300(0); // as a closing picture does that has stopped all objects
        game.turns(2);
        EXPECT_EQ(game.player(number)->getWaitDuration300(), -1);
        EXPECT_FALSE(game.isChanging());
        EXPECT_FALSE(game.player(number)->getPlayerVisible());
    }
    game.put(2, entrance);
    game.pass();
    std::vector<int> order;
    std::map<int, int> turn;
    for (int i = 0; i < 60; ++i) {
        for (const int number : {1, 2, 3, 4}) {
            if (!game.player(number)->getPlayerVisible() || turn.contains(number)) continue;
            turn[number] = i;
            order.push_back(number);
        }
        game.turns(1);
    }
    EXPECT_EQ(order, (std::vector{3, 1, 4, 2}));
    EXPECT_NEAR(turn[2] - turn[3], 30, 1);
}

// The end of an object belongs to the scene in which it dies. Behind the portal it would die once more.
TEST(Portals, takeNoObjectThatIsDying) {
    constexpr int deaths = 61;
    const std::string counter = ", 'variableList': [{'id': 61, 'initialValue': 0}]";
    const std::string mortal =
        ", 'disappearWhenHp0': true, " + atItsEnd({change("'swtch': false, 'variableObjectId': 0, 'variableId': 61, "
                                                          "'variableAssignOperator': 1, 'assignValue': 1"),
                                                   wait(100)});
    const auto die = [](const PortalGame& game) { game.player()->getPlayObjectData()->setHp(0); };
    for (const bool isHeld : {false, true}) { // before it dies
        PortalGame game({.move = isHeld ? "'preMoveConditionDuration300': 3000, 'preMoveConditionType': 2, "
                                          "'preMoveInvalidateTouchedPlayer': true"
                                        : "",
                         .player = mortal,
                         .values = counter});
        if (!isHeld) die(game);
        game.turns(5);
        game.put(1, entrance);
        game.turns(5);
        if (isHeld) die(game);
        game.turns(60);
        EXPECT_TRUE(game.all(1).empty());
        EXPECT_EQ(game.sceneId(), 1);
        EXPECT_EQ(game.manager()->getPlayData()->getCommonVariableData(deaths)->getIntValue(), 1);
    }

    for (const int turns : {0, 5}) { // another player leads on
        PortalGame game({.players = 2, .player = mortal, .values = counter});
        die(game);
        game.turns(turns);
        game.put(2, entrance);
        game.pass();
        game.turns(60);
        for (const int number : {1, 2}) EXPECT_TRUE(game.player(number));
        EXPECT_EQ(game.manager()->getPlayData()->getCommonVariableData(deaths)->getIntValue(), 1);
    }

    PortalGame game({.child = mortal, .values = counter}); // a companion
    Object* companion = Object::createAt(game.player()->getSceneLayer(), 3, entrance);
    game.player()->getSceneLayer()->addNewObject(companion);
    game.player()->addChildObject(companion, {}, -1);
    game.turns(2);
    companion->getPlayObjectData()->setHp(0);
    game.turns(5);
    game.put(1, entrance);
    game.pass();
    game.turns(60);
    EXPECT_EQ(game.manager()->getPlayData()->getCommonVariableData(deaths)->getIntValue(), 1);
}

// A portal counts a player again after the player has left its area.
TEST(Portals, letPlayersGoThatWaitForEachOtherAtDifferentPortals) {
    PortalGame game({1, "'preMoveConditionType': 0, 'preMoveInvalidateTouchedPlayer': true", 2});
    game.put(1, entrance);
    game.turns(5);
    EXPECT_FALSE(game.player(1)->getPlayerVisible());
    game.put(2, exitPlace);
    game.turns(5);
    EXPECT_FALSE(game.isChanging());
    for (const int number : {1, 2}) {
        EXPECT_TRUE(game.player(number)->getPlayerVisible()) << number;
        EXPECT_EQ(game.player(number)->getWaitDuration300(), 0) << number;
        game.put(number, {300, 100});
    }
    game.turns(5);
    for (const int number : {1, 2}) game.put(number, entrance);
    game.pass();
    for (const int number : {1, 2}) expectNear(game.place(number), exitPlace);
}

// A scroll is over after the time of the first half alone.
TEST(Portals, showPlayersWhenTheSecondHalfHasHadItsTime) {
    const struct {
        int firstHalf, secondHalf, turnsAfterScroll;
    } cases[] = {{50, 300, 60}, {50, 0, 0}, {150, 100, 0}, {100, 50, 0}, {50, 50, 10}};
    for (const auto& [firstHalf, secondHalf, turnsAfterScroll] : cases) {
        PortalGame game({2, "'preMoveEffect': 9, 'preMoveDuration300': " + std::to_string(firstHalf) +
                                ", 'postMoveDuration300': " + std::to_string(secondHalf) +
                                ", 'postMoveShowPlayersInTouchedOrder': true, 'postMoveShowDuration300': 50"});
        game.put(1, entrance);
        game.pass();
        EXPECT_NEAR(game.until([&game] { return game.player()->getPlayerVisible(); }), turnsAfterScroll, 1)
            << firstHalf << ", " << secondHalf;
    }
}

TEST(Portals, takeChildrenThatFollowNoObjectToTheOtherLayer) {
    PortalGame game({.toScene = 1, .toLayer = 2});
    norv::SceneLayer* layer = game.player()->getSceneLayer();
    Object* bomb = Object::createAt(layer, 2, {300, 200});
    layer->addNewObject(bomb);
    game.player()->addChildObject(bomb, {}, -1);
    game.put(1, entrance);
    game.pass();
    EXPECT_EQ(bomb->getLayerId(), 2);
    EXPECT_EQ(bomb->getPosition(), Vec2(300, 200));
}

// A door is at the edge of a room, so a child that trails behind its player would come out beyond the edge.
TEST(Portals, keepChildrenInTheScene) {
    for (const auto& [distance, behind] : {std::pair(100.0f, 100.0f), std::pair(500.0f, 0.0f)}) {
        PortalGame game({});
        game.put(1, entrance);
        Object* player = game.player();
        Object* child = Object::createAt(player->getSceneLayer(), 2, player->getPosition() - Vec2(distance, 0));
        player->getSceneLayer()->addNewObject(child);
        player->addChildObject(child, {}, -1);
        game.pass();
        for (const Object* object : game.all(2)) {
            if (!object->isConnectObject())
                expectNear(game.player()->getPosition() - object->getPosition(), {behind, 0});
        }
        EXPECT_EQ(game.all(2).size(), 2u) << "the child and the shield";
    }
}

TEST(Portals, keepConnectedObjectsThatTrailBehindInTheScene) {
    for (const int toScene : {1, 2}) {
        PortalGame game({.toScene = toScene, .shield = ", 'followType': 2, 'followIntervalByTime300': 3000"});
        game.put(1, entrance);
        game.all(2).at(0)->placeAnew(game.player()->getPosition() - Vec2(500, 0));
        game.pass();
        ASSERT_EQ(game.all(2).size(), 1u);
        expectNear(game.all(2).at(0)->getPosition(), game.player()->getPosition());
    }
}

TEST(Portals, bringTheOtherPlayersAlongUnlessToldNotTo) {
    for (const bool onlyTouching : {false, true}) {
        PortalGame game({2, onlyTouching ? "'postMoveOnlyTransportPlayersTouching': true" : "", 2});
        game.put(2, entrance);
        game.pass();
        game.turns(5);
        expectNear(game.place(2), exitPlace);
        // A player that was left behind begins at the start of the scene.
        if (onlyTouching) {
            EXPECT_EQ(game.player(1)->getPosition(), Vec2(300, 80));
        } else {
            expectNear(game.place(1), exitPlace);
        }
    }
}

TEST(Portals, keepTheDistanceToTheEdgesThatTheyAreToldToKeep) {
    PortalGame game({1, "", 2, 1, "'keepVertPosition': true"});
    game.player(2)->placeAnew({300, 90});  // 10 above the area
    game.player(1)->placeAnew({130, 110}); // 10 below the upper edge
    game.pass();
    EXPECT_EQ(game.player(1)->getPosition(), Vec2(exitPlace.x, 310));
    EXPECT_EQ(game.player(2)->getPosition(), Vec2(exitPlace.x, 348)) << "as high as it can be without touching walls";
}

// The link of the flow holds in the frame in which the portal opens: its scene begins as always.
TEST(Portals, giveWayToTheFlow) {
    PortalGame game(
        {1, "", 1, 1, "",
         "," + link(2, 1, 2,
                    "'switchVariableChanged': true, 'switchVariableConditionList': ["
                    "{'swtch': true, 'switchObjectId': 1, 'switchQualifierId': -2, 'switchId': 4, 'switchValue': 0,"
                    "'variableObjectId': 0, 'variableQualifierId': 0, 'variableId': 0, 'compareOperator': 0, "
                    "'compareValueType': 0,"
                    "'comparedValue': 0, 'comparedVariableId': 0, 'comparedVariableObjectId': 0, "
                    "'comparedVariableQualifierId': 0}]")});
    game.put(1, entrance);
    game.pass();
    game.turns(30);
    EXPECT_EQ(game.sceneId(), 2);
    EXPECT_FALSE(game.isChanging());
    EXPECT_EQ(game.player()->getPosition(), Vec2(300, 80));
}

// The game is also saved while a player has yet to show up.
TEST(Portals, leaveSavedGamesWhole) {
    PortalGame game({2, "'postMoveShowPlayersInTouchedOrder': true, 'postMoveShowDuration300': 100", 2});
    game.put(1, entrance);
    game.pass();
    EXPECT_TRUE(game.manager()->saveData());
    game.turns(60);
    for (const int number : {1, 2}) game.put(number, {300, 300});
    game.manager()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
    game.turns(1);
    game.until([&game] { return !game.isChanging(); });
    game.turns(90);
    EXPECT_EQ(game.sceneId(), 2);
    for (const int number : {1, 2}) {
        expectNear(game.place(number), exitPlace);
        EXPECT_TRUE(game.player(number)->getPlayerVisible());
        EXPECT_EQ(game.player(number)->getWaitDuration300(), 0);
    }
    EXPECT_EQ(game.all(2).size(), 2u);
}

// The door has changed the variables before the players are through. Saved in between, they would go through again, or
// find the door closed. Only a game that quits saves at once.
TEST(Portals, letASaveWaitUntilThePlayersAreThrough) {
    const auto turnOn = [](int id) { return changeRecord("'swtch': true, 'switchId': " + std::to_string(id)); };
    const std::string save = turnOn(ProjectSwitchSaveFile), quit = turnOn(ProjectSwitchQuitGame);
    const std::string changes =
        effect(1) + ", 'preMoveChangeSwitchVariable': true, 'preMoveSwitchVariableAssignList': [";
    for (const int toScene : {1, 2}) {
        PortalGame game({toScene, changes + save + "]"});
        game.put(1, entrance);
        game.pass();
        game.turns(2);
        game.put(1, {600, 100});
        game.manager()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
        game.pass();
        EXPECT_EQ(game.sceneId(), toScene);
        expectNear(game.place(), exitPlace);
    }
    PortalGame game({2, changes + save + "," + quit + "]"});
    game.put(1, entrance);
    game.until([] { return Director::getInstance()->isEnding(); });
    EXPECT_TRUE(game.manager()->isExistsSaveData());
}

// A script may ask for both at any moment.
TEST(Portals, letASaveBeMadeBeforeTheGameQuits) {
    PortalGame game({2, effect(1)});
    game.put(1, entrance);
    game.until([&game] { return game.isChanging(); });
    for (const int id : {ProjectSwitchSaveFile, ProjectSwitchQuitGame}) {
        game.manager()->getPlayData()->getCommonSwitchData(id)->setValue(true);
    }
    game.until([] { return Director::getInstance()->isEnding(); });
    EXPECT_EQ(game.manager()->getSceneIdFromSaveDataFile(), 2);
}

// Behind the door, the game may choose the player's own slot again, and end.
TEST(Portals, letASaveKeepItsSlotAndComeBeforeTheEnd) {
    const auto choose = [](int slot) {
        return changeRecord("'variableId': " + std::to_string(ProjectVariableFileSlot) +
                            ", 'assignValue': " + std::to_string(slot));
    };
    const auto turnOn = [](int id) { return changeRecord("'swtch': true, 'switchId': " + std::to_string(id)); };
    PortalGame game({2, effect(1) + ", 'preMoveChangeSwitchVariable': true, 'preMoveSwitchVariableAssignList': [" +
                            choose(5) + "," + turnOn(ProjectSwitchSaveFile) +
                            "], 'postMoveChangeSwitchVariable': true, 'postMoveSwitchVariableAssignList': [" +
                            choose(7) + "," + turnOn(ProjectSwitchQuitGame) + "]"});
    game.put(1, entrance);
    game.until([] { return Director::getInstance()->isEnding(); });
    PlayVariableData* slot = game.manager()->getPlayData()->getCommonVariableData(ProjectVariableFileSlot);
    EXPECT_EQ(slot->getValue(), 7);
    EXPECT_FALSE(game.manager()->isExistsSaveData());
    slot->forceValue(5);
    EXPECT_EQ(game.manager()->getSceneIdFromSaveDataFile(), 2);
}

TEST(Portals, letASaveBeMadeAlsoWhenTheWindowIsClosedMeanwhile) {
    const std::string save = changeRecord("'swtch': true, 'switchId': " + std::to_string(ProjectSwitchSaveFile));
    for (const int turns : {0, 8, 15}) { // in both halves
        for (const bool isMinimised : {false, true}) {
            PortalGame game({2, effect(1) +
                                    ", 'preMoveChangeSwitchVariable': true, "
                                    "'preMoveSwitchVariableAssignList': [" +
                                    save + "]"});
            game.put(1, entrance);
            game.until([&game] { return game.isChanging(); });
            game.turns(turns);
            EXPECT_FALSE(game.manager()->isExistsSaveData());
            if (isMinimised) Director::getInstance()->stopAnimation();
            game.close();
            EXPECT_TRUE(std::filesystem::exists(game.folder.path / "game/save/play_0.json")) << turns << isMinimised;
        }
    }
}

// Two players touch two doors in the same frame, and there is one key. The bell rings only in that frame.
TEST(Portals, openOneDoorWithOneKey) {
    constexpr int keys = 60, bell = 50;
    const auto condition = [](const std::string& members) {
        return "{" + members + ", 'swtch': false, 'switchObjectId': 0, 'switchQualifierId': -1, 'switchId': 0," +
               "'switchValue': 0, 'variableObjectId': 0, 'variableQualifierId': -1, 'variableId': 0," +
               "'compareOperator': 0, 'compareValueType': 0, 'comparedValue': 0, 'comparedVariableId': 0," +
               "'comparedVariableObjectId': 0, 'comparedVariableQualifierId': 0}";
    };
    PortalGame game({.toScene = 1,
                     .move = "'preMoveInvalidateTouchedPlayer': true, 'postMoveOnlyTransportPlayersTouching': true,"
                             "'preMoveSwitchVariableCondition': true, 'preMoveSwitchVariableConditionList': [" +
                             condition("'variableId': 60, 'compareOperator': 4") + "," +
                             condition("'swtch': true, 'switchId': 50") +
                             "], 'preMoveChangeSwitchVariable': true, 'preMoveSwitchVariableAssignList': [" +
                             changeRecord("'variableId': 60, 'variableAssignOperator': 2, 'assignValue': 1") + "]",
                     .players = 2,
                     .values = ", 'variableList': [{'id': 60, 'name': 'Keys', 'initialValue': 1}],"
                               "'switchList': [{'id': 50, 'name': 'Bell', 'initialValue': true}]"});
    game.put(1, entrance);
    game.put(2, exitPlace);
    game.turns(1);
    game.manager()->getPlayData()->getCommonSwitchData(bell)->setValue(false);
    game.pass();
    game.turns(10);
    EXPECT_FALSE(game.isChanging());
    EXPECT_EQ(game.manager()->getPlayData()->getCommonVariableData(keys)->getValue(), 0);
    for (const int number : {1, 2}) expectNear(game.place(number), exitPlace);
    EXPECT_EQ(game.player(2)->getWaitDuration300(), 0);
}

// A load of objects alone puts the players elsewhere in the same scene, also in the frame in which they touch a portal
// or in which it opens.
TEST(Portals, letPlayersStayWhereALoadHasPutThem) {
    for (const int turns : {0, 1}) {
        PortalGame game({2, effect(1)});
        EXPECT_TRUE(game.manager()->saveData());
        const Vec2 saved = game.place();
        game.put(1, entrance);
        game.turns(turns);
        game.manager()->setLoadBit(GameManager::loadObjects);
        game.manager()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
        game.turns(60);
        EXPECT_EQ(game.sceneId(), 1) << turns;
        expectNear(game.place(), saved);
        EXPECT_EQ(game.all(2).size(), 1u) << turns;
    }
}

// The companion's action begins anew behind the portal and with the load, each time as the author has set it for this
// one object.
TEST(Portals, letCompanionsKeepTheCommandsOfTheirPlacement) {
    const auto setHp = [](int hp) {
        return command(31, "switchVariableChange",
                       "'variableObjectId': -2, 'variableId': 2, 'variableAssignValueType': 0, 'assignValue': " +
                           std::to_string(hp),
                       "'id': 7, 'instanceConfigurable': true");
    };
    PortalGame game({.child = ", 'actionList': " + listed({action("'objCommandList': [{" + setHp(11) + "}]")}),
                     .placement = placed(3, 300, 100, "'actionCommandListObject': {'1': [{" + setHp(21) + "}]}")});
    const auto hp = [&game] { return game.all(3).at(0)->getPlayObjectData()->getHp(); };
    game.player()->addChildObject(game.all(3).at(0), {}, -1);
    EXPECT_EQ(hp(), 21);
    game.put(1, entrance);
    game.pass();
    game.turns(5);
    ASSERT_EQ(game.sceneId(), 2);
    EXPECT_EQ(hp(), 21);
    ASSERT_TRUE(game.manager()->saveData());
    game.manager()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
    game.turns(1);
    game.until([&game] { return !game.isChanging(); });
    game.turns(5);
    EXPECT_EQ(hp(), 21);

    game.put(1, {300, 100});
    game.turns(5);
    game.put(1, exitPlace);
    game.pass();
    game.turns(5);
    ASSERT_EQ(game.sceneId(), 1);
    EXPECT_EQ(game.all(3).size(), 1u) << "the companion isn't placed anew beside the one that comes back";
}
