#include "action/Commands.h"
#include "flow/FlowGame.h"
#include "Lib/display/EffectManager.h"
#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/scene/VariableTimers.h"
#include "save/SaveTable.h"
#include "Sounds.h"

#include <array>
#include <map>
#include <set>

using namespace cocos2d;
using namespace norv::data;
using norv::Object;
using norv::ObjectRecord;

namespace {

// A row of the table, and how it is taken from an object.
struct Row {
    std::array<std::string, 5> cells; // load, door, revisit, change, layer
    void (*take)(Object*, ObjectRecord&);
};
const std::map<std::string, Row> table = {
#define MEMBER(Name, load, door, revisit, change, layer, what)                                                         \
    {#Name, {{#load, #door, #revisit, #change, #layer}, norv::take##Name}},
#define PROPERTY(Name, field, Property, load, door, revisit, change, layer, what)                                      \
    {#Name, {{#load, #door, #revisit, #change, #layer}, [](Object* object, ObjectRecord& record) {                     \
                 record.field = object->get##Property();                                                               \
             }}},
#define CREATED(Name, load, door, revisit, change, layer, what)                                                        \
    {#Name, {{#load, #door, #revisit, #change, #layer}, [](Object* object, ObjectRecord& record) {                     \
                 const bool isDefinition = std::string(#Name) == "Definition";                                         \
                 (isDefinition ? record.layerId : record.instanceId) =                                                 \
                     isDefinition ? static_cast<int>(object->getObjectData()->getId()) : object->getInstanceId();      \
             }}},
#define PASSED(...) // rows that need two definitions, ground or other objects
#include "Lib/object/ObjectRecord.def"
};

// What an object has of a row. Ids of other objects change behind a door: their definitions and HP stand for them.
std::string tell(const Row& row, Object* object) {
    ObjectRecord record;
    row.take(object, record);
    const auto describe = [](auto& others) {
        for (auto& entry : others) {
            const Object* other = GameManager::getInstance()->getTargetObjectByInstanceId(entry.instanceId);
            entry.instanceId =
                static_cast<int>(other->getObjectData()->getId() * 1000 + other->getPlayObjectData()->getHp());
        }
    };
    describe(record.connections);
    describe(record.children);
    describe(record.priorities);
    record.originPartId.reset();                                  // the same placement, seen from another scene
    if (record.invincible300 < 100) record.invincible300.reset(); // the switch has just begun it anew
    const std::string others = std::to_string(record.timers.size()) + " timers, " +
                               std::to_string(record.sounds.size()) + " sounds, turned by " +
                               std::to_string(record.rotation) + ", placed as " +
                               std::to_string(record.placement ? record.placement->getId() : 0);
    if (record.play) return std::to_string(record.play->getHp()) + " HP";
    rapidjson::Document document;
    return others + json::write(SaveWriter::toJson(record, document.GetAllocator()));
}

constexpr int hero = 1, shield = 2, guard = 3, spark = 4, otherForm = 5;

// A hero and a guard, each with a shield, in a scene with a portal to another one and back.
class Journey {
public:
    explicit Journey(const std::string& heroMembers = "", const std::string& guardMembers = "")
        : mGame("", getMembers(heroMembers, guardMembers), getSceneMembers()) {
        mGame.turns(5);
    }

    Object* find(int definition) const {
        Object* found = nullptr;
        scene()->forEachObject(norv::Scene::sceneLayers, [&](Object* object) {
            if (!found && static_cast<int>(object->getObjectData()->getId()) == definition) found = object;
        });
        EXPECT_TRUE(found) << definition;
        return found;
    }
    void turns(int count) { mGame.turns(count); }

    void load() {
        mGame.manager()->getPlayData()->getCommonVariableData(ProjectVariableFileSlot)->setValue(1);
        ASSERT_TRUE(mGame.manager()->saveData());
        mGame.commonSwitch(ProjectSwitchLoadFile)->setValue(true);
        change();
    }
    void changeForm() {
        run(find(guard), command(3, "objectChange",
                                 "'objectId': 5, 'actionId': 1, 'probability': 100, 'takeOverVariables': true,"
                                 "'takeOverSwitches': true, 'takeOverParentChild': true"));
        turns(1);
    }
    void changeLayer() {
        run(find(guard), command(7, "layerMove", "'layerIndex': 1"));
        turns(1);
    }
    void goThroughDoor() {
        find(hero)->placeAnew({150, 150});
        change();
    }
    void dieInDoor() {
        find(hero)->placeAnew({150, 150});
        EXPECT_LT(mGame.turnsUntil([this] { return mGame.isChanging(); }, 100), 100);
        find(hero)->getPlayObjectData()->setHp(0);
        change();
    }
    void goAndComeBack() {
        goThroughDoor();
        find(hero)->placeAnew({300, 300});
        turns(5);
        goThroughDoor();
        EXPECT_EQ(mGame.getSceneId(), 1);
    }

private:
    norv::Scene* scene() const { return mGame.manager()->getCurrentScene(); }
    void change() {
        EXPECT_LT(mGame.turnsUntil([this] { return mGame.isChanging(); }, 100), 100);
        EXPECT_LT(mGame.turnsUntil([this] { return !mGame.isChanging(); }, 100), 100);
        mGame.turns(1);
    }

    static std::string getMembers(const std::string& heroMembers, const std::string& guardMembers) {
        const std::string armed =
            "'gravity': 0, 'normalAccelMove': true, 'horizontalAccel': 0.1, 'horizontalMaxMove': 2,"
            "'horizontalDecel': 0.001, 'invincibleOnDamaged': true, 'takeoverStatesAtSceneEnd': true, "
            "'connectSettingFlag': true,"
            "'connectSettingList': " +
            listed(
                {"'objectId': 2, 'objectSwitch': true, 'objectSwitchId': -1, 'systemSwitchId': -1, 'positionType': 0,"
                 "'connectionId': -1, 'adjustX': 10, 'adjustY': 0, 'childObject': true"});
        const std::string endless = "'type': 1, 'originType': 1, 'infiniteLoop': true, 'motionList': " +
                                    listed({"'infiniteLoop': true, 'directionList': " +
                                            listed({direction("'frameList': " + listed({frame(60)}))})});
        const auto area = [](int sceneId) {
            return "'sceneId': " + std::to_string(sceneId) +
                   ", 'x': 100, 'y': 100, 'width': 100, 'height': 100,"
                   "'layerIndex': 0, 'keepHorzPosition': false, 'keepVertPosition': false, 'rePortalDirectionBit': 0";
        };
        const std::string way = link(1, 0, 1,
                                     "'preMoveConditionType': 1, 'preMoveConditionDuration300': 0,"
                                     "'preMoveSwitchVariableCondition': false, 'preMoveInvalidateTouchedPlayer': false,"
                                     "'preMoveKeepDisplay': false, 'preMoveChangeSwitchVariable': false,"
                                     "'preMoveKeyInput': false, 'preMoveOperationKeyId': 0,"
                                     "'preMoveTouchedSwitchVariableCondition': false,"
                                     "'postMoveShowPlayersInTouchedOrder': false, 'postMoveShowDuration300': 0");
        return ", 'objectGroup': ['player', 'other'], 'animationList': " + listed({boxAnimation(), endless}) +
               ", 'objectList': " +
               listed({object("'group': 0," + armed + heroMembers), object("'group': 1, 'gravity': 0"),
                       object("'group': 1," + armed + guardMembers),
                       object("'group': 1, 'gravity': 0, 'followType': 1"), object("'group': 1," + armed)}) +
               ", " + sounds("seList", {1}, "sound.ogg") + ", 'playerCount': 1, 'playerCharacter': [[1]]" +
               ", 'transitionPortalList': [{'id': 7, 'name': '', 'folder': false, 'reverseMoveSettingSame': false,"
               "'movableList': [true, true], 'areaSettingList': " +
               listed({area(1), area(2)}) + ", 'moveSettingList': [" + way + "," + way + "]}]";
    }
    static std::string getSceneMembers() {
        return ", 'layer2': {'name': ''}, 'disableLimitArea': true, 'scenePartList': " +
               listed({placed(99999999, 300, 80, "'startPointGroupIndex': 0, 'startPointPlayerBit': 1"),
                       placed(guard, 500, 300)});
    }

    FlowGame mGame;
};

// Changes everything that the object can have.
void disturb(Object* object) {
    PlayObjectData* play = object->getPlayObjectData();
    play->setHp(77);
    for (const Object* connected : walk<Object>(object->getConnectObjectList()))
        connected->getPlayObjectData()->setHp(55);
    object->getScene()->startVariableTimer(play->getVariableData(ObjectVariableMinAttack), true, 0, object);
    object->playSeObject(1, true, 0, 0, 0, 0, 0);
    object->setScale(1.5f, 1.25f);
    object->setRotation(30);
    object->placeAnew({400, 200});
    for (const std::string& record :
         {command(8, "attackSetting", "'attackChange': 250"),
          command(58, "resourceSetChange", "'objectId': -2, 'resourceSetId': 3"),
          command(28, "effectShow", "'effectId': 2, 'durationUnlimited': true"),
          command(17, "objectFilterEffect", "'effectType': 3, 'sepia': 50"),
          command(17, "objectFilterEffect", "'effectType': 11, 'blinkInterval300': 30"),
          command(2, "objectCreate",
                  "'objectId': 4, 'probability': 100, 'childObject': true, 'lowerPriority': true")}) {
        run(object, record);
    }
    play->getVariableData(ObjectVariableInvincibleDuration)->setValue(60);
    object->getObjectVisible()->getObjectDamageInvincible()->start(true);
    object->getObjectVisible()->getObjectDamageInvincible()->setElapsed300(200);
    object->getObjectMovement()->setMoveVelocity({2, 0});
    object->getObjectMovement()->setInputDirectionForce({0, 0});
    play->getVariableData(ObjectVariableDisplayDirection)->setValue(270);
}

} // namespace

TEST(ObjectRecord, isKeptAsItsTableSays) {
    // These rows need ground, ways or other objects: tests of their own play them.
    const std::set<std::string> others{"Rest",        "Seen",   "Course",       "Fall",        "TemplateMove",
                                       "ForceMove",   "Flight", "MiddleFrames", "Windows",     "Arrival",
                                       "PlaceInView", "Place",  "Parts",        "FollowedWay", "Push"};
    const struct {
        const char* name;
        size_t column;
        int definition, definitionThen;
        void (Journey::*pass)();
        std::set<std::string> ofCommand; // rows that the command itself sets
    } cases[] = {
        {"load", 0, hero, hero, &Journey::load, {}},
        {"door", 1, hero, hero, &Journey::goThroughDoor, {}},
        {"revisit", 2, guard, guard, &Journey::goAndComeBack, {}},
        {"change", 3, guard, otherForm, &Journey::changeForm, {"Action", "Heading", "Home", "InstanceId", "Values"}},
        {"layer", 4, guard, guard, &Journey::changeLayer, {"InstanceId"}}};
    for (const auto& [name, column, definition, definitionThen, pass, ofCommand] : cases) {
        std::map<std::string, std::string> before, after, plain;
        for (const bool isDisturbed : {true, false}) {
            Journey journey;
            if (isDisturbed) disturb(journey.find(definition));
            journey.turns(1);
            for (const auto& [member, row] : table) {
                if (isDisturbed) before[member] = tell(row, journey.find(definition));
            }
            (journey.*pass)();
            for (const auto& [member, row] : table) {
                (isDisturbed ? after : plain)[member] = tell(row, journey.find(definitionThen));
            }
        }
        for (const auto& [member, row] : table) {
            if (others.contains(member) || ofCommand.contains(member)) continue;
            const bool isKept = after[member] == before[member] || after[member] != plain[member];
            EXPECT_EQ(isKept, row.cells[column] != "anew")
                << name << ", " << member << "\nbefore " << before[member] << "\nafter  " << after[member];
        }
    }
}

TEST(ObjectRecord, keepsAPushThatIsStillToBeMade) {
    const struct {
        void (Journey::*pass)();
        int definitionThen;
    } cases[] = {{&Journey::load, guard}, {&Journey::changeForm, otherForm}, {&Journey::changeLayer, guard}};
    for (const auto& [pass, definitionThen] : cases) {
        Journey journey;
        journey.find(guard)->getObjectMovement()->startForceMovePushPull({}, {60, 0});
        (journey.*pass)();
        journey.turns(3);
        EXPECT_NEAR(journey.find(definitionThen)->getPosition().x, 560, 0.01) << definitionThen;
    }
}

// A guard that goes to sleep in its first action wakes once, whether the game is loaded or the scene left in between.
// It then sets out in the direction that this action has set.
TEST(ObjectRecord, tellsWhatASleeperHasDone) {
    const std::string wake = command(13, "disableObjectEnable", "'objectId': 3");
    for (const auto pass : {&Journey::load, &Journey::goAndComeBack}) {
        for (const bool isWokenBefore : {true, false}) {
            Journey journey(
                "", ", 'actionList': " +
                        listed({action(commands(
                            {command(12), command(38, "directionMove", "'direction': 270, 'directionId': -3")}))}));
            EXPECT_TRUE(journey.find(guard)->getDisabled());
            if (isWokenBefore) run(journey.find(hero), wake);
            journey.turns(2);
            (journey.*pass)();
            EXPECT_NE(journey.find(guard)->getDisabled(), isWokenBefore);
            run(journey.find(hero), wake);
            journey.turns(2);
            EXPECT_FALSE(journey.find(guard)->getDisabled());
            EXPECT_LT(journey.find(guard)->getPosition().x, 500);
        }
    }
}

// A hero that loses its last HP in a door doesn't begin its action once more behind it.
TEST(ObjectRecord, letsNoObjectActThatDiesOnItsWay) {
    Journey journey(", 'disappearWhenHp0': true, 'reappearCondition': 3, 'actionList': " +
                    listed({action(commands({change("'swtch': false, 'variableObjectId': 0, 'variableId': 12, "
                                                    "'variableAssignOperator': 1, 'assignValue': 1")}))}));
    const auto* actions = GameManager::getInstance()->getPlayData()->getCommonVariableData(ProjectVariableFileSlot);
    const double before = actions->getValue();
    journey.dieInDoor();
    EXPECT_EQ(actions->getValue(), before);
}

// The player comes back at its start point, in each scene, and not where it was saved or came through a door.
TEST(ObjectRecord, tellsWhereAPlayerComesBack) {
    for (const auto pass : {&Journey::load, &Journey::goThroughDoor}) {
        Journey journey(", 'reappearCondition': 1");
        journey.find(hero)->placeAnew({500, 200});
        journey.turns(2);
        (journey.*pass)();
        journey.turns(5);
        run(journey.find(hero), command(10));
        journey.turns(5);
        EXPECT_EQ(journey.find(hero)->getPosition(), Vec2(300, 80));
        EXPECT_EQ(journey.find(hero)->getPlayerId(), 1);
    }
}
