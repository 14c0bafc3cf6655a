#include "action/Commands.h"
#include "data/SystemIds.h"
#include "flow/FlowGame.h"
#include "physics/PhysicsGame.h"

using cocos2d::Vec2;
using norv::Object;

namespace {

const std::string keepsState = "'group': 1, 'takeoverStatesAtSceneEnd': true, ";

// An object that begins something in its first action. The next action only lets it go on.
std::string mover(const std::string& beginning, const std::string& members = "") {
    return object(with(members, keepsState + "'gravity': 0, 'horizontalMove': 2, 'verticalMove': 2, 'actionList': " +
                                    listed({action(commands({beginning})), action()}) +
                                    ", 'actionLinkList': " + listed({actionLink(1, 2)})));
}

// A game that stands in scene 1. The end of either scene leads to the other one.
class Visits {
public:
    Visits(const std::vector<std::string>& objects, const std::vector<std::string>& parts)
        : game(link(2, 1, 2, "'sceneTerminated': true") + "," + link(3, 2, 1, "'sceneTerminated': true"),
               ", 'variableList': [{'id': 61, 'name': 'Defeats'}], 'objectGroup': ['player', 'other'], "
               "'animationList': " +
                   listed({boxAnimation()}) + ", 'objectList': " + listed(objects),
               ", 'disableLimitArea': true, 'gravityAccel': 0.5, 'gravityDirection': 180, 'scenePartList': " +
                   listed(parts)) {}

    void changeScene() {
        game.manager()->setNeedTerminateScene(true);
        game.turns(1);
        EXPECT_LT(game.turnsUntil([this] { return !game.isChanging(); }, 100), 100);
    }
    void saveAndLoad() {
        ASSERT_TRUE(game.manager()->saveData());
        game.commonSwitch(norv::data::ProjectSwitchLoadFile)->setValue(true);
        game.turns(1);
        EXPECT_LT(game.turnsUntil([this] { return !game.isChanging(); }, 100), 100);
    }
    static Object* at(int placeId) {
        return GameManager::getInstance()->getCurrentScene()->getObjectInstance(-1, placeId, norv::Scene::sceneLayers);
    }

    FlowGame game;
};

} // namespace

TEST(Visit, findsObjectsGoingOnAsIfTheSceneHadNotBeenLeft) {
    const std::string swing = "'physicsPartList': [{" + body(disk, -16, -16, 32, 32, "", "'id': 1") + "}, {" +
                              pin(end("upper", 99999998, 0, 0), end("lower", 1, 0, 0), "'id': 2, 'priority': 1") +
                              "}, {" +
                              pin(end("upper", -1, 80, -60), end("lower", 1, 80, -60), "'id': 3, 'priority': 2") + "}]";
    const struct {
        const char* name;
        std::string object;
    } cases[] = {
        {"patrol", mover(command(0, "templateMove",
                                 "'moveType': 0, 'horizontalMoveStartRight': true, "
                                 "'horizontalMoveDuration300': 100"))},
        {"patrol that speeds up and slows down",
         mover(command(0, "templateMove",
                       "'moveType': 1, 'verticalMoveStartDown': true, "
                       "'verticalMoveDuration300': 150"),
               "'normalAccelMove': true, 'verticalAccel': 0.1, 'verticalMaxMove': 3, 'verticalDecel': 0.1")},
        {"way to a place", mover(command(4, "objectMove",
                                         "'targettingType': 1, 'targetObjectId': -2, 'moveType': 0, "
                                         "'angle': 90, 'moveDistance': 90, 'moveDuration300': 250"))},
        {"jump up through a hill",
         object(keepsState + "'collideWithTileGroupBit': 1, 'jumpInitialSpeed': 10, 'actionList': " +
                listed({action("'jumpable': true")}))},
        {"pendulum",
         object(keepsState + "'gravity': 0, " + swing + ", " + physicsSetting("'followConnectedPhysics': true"))},
    };
    std::vector<std::string> objects, parts;
    for (const auto& [name, object] : cases) {
        objects.push_back(object);
        parts.push_back(placed(static_cast<int>(objects.size()), 100 * static_cast<int>(objects.size()), 200));
    }
    parts.push_back(slope(300, 110, 500, 110, "'passableFromLower': true, 'objectGroupBit': 3"));
    constexpr int length = 100;
    std::vector<std::vector<Vec2>> stayed;
    for (Visits visits(objects, parts); stayed.size() < length; visits.game.turns(1)) {
        stayed.emplace_back();
        for (size_t i = 0; i < objects.size(); ++i)
            stayed.back().push_back(Visits::at(static_cast<int>(i) + 1)->getPosition());
    }
    for (const bool isSaved : {false, true}) {
        Visits visits(objects, parts);
        for (size_t frame = 0; frame < length; ++frame, visits.game.turns(1)) {
            if (frame % 30 == 10) {
                visits.changeScene();
                if (isSaved) visits.saveAndLoad();
                visits.changeScene();
                frame += 2; // the scene runs once more before its end, and once in the turn that ends the change
            }
            for (size_t i = 0; i < objects.size(); ++i) {
                const Object* object = Visits::at(static_cast<int>(i) + 1);
                ASSERT_TRUE(object) << cases[i].name;
                ASSERT_LT(object->getPosition().distance(stayed[frame][i]), 0.1f)
                    << cases[i].name << " in frame " << frame;
            }
        }
    }
}

// A boss counts its defeat, later. The scene may end in the very frame in which it loses its last HP, or a frame later.
TEST(Visit, findsNoObjectThatHasDiedAsTheSceneEnded) {
    constexpr int defeats = 61;
    const std::string count = change("'swtch': false, 'variableObjectId': 0, 'variableId': 61, "
                                     "'variableAssignOperator': 1, 'assignValue': 1");
    const std::string direct = atItsEnd({wait(100), count});
    const std::string byAction = atItsEnd({actionExec(-2, -1, 2)}) + ", 'actionList': " +
                                 listed({action(), action(commands({wait(100), count, actionExec(-2, -1, 3)})),
                                         action(commands({actionExec(-2, -1, 2)}))});
    for (const std::string& members : {"'group': 1, " + direct, "'group': 1, " + byAction, keepsState + direct}) {
        for (const int later : {0, 1, 2}) {
            Visits visits({object(members + ", 'gravity': 0, 'disappearWhenHp0': true, 'reappearCondition': 3")},
                          {placed(1, 100, 100)});
            Visits::at(1)->getPlayObjectData()->setHp(0);
            visits.game.turns(later);
            visits.changeScene();
            const auto* counted = visits.game.manager()->getPlayData()->getCommonVariableData(defeats);
            EXPECT_EQ(counted->getIntValue(), 1) << members << later;
            visits.changeScene();
            EXPECT_FALSE(Visits::at(1)) << members << later;
            EXPECT_EQ(counted->getIntValue(), 1) << members << later;
        }
    }
}

// Its last HP may lead straight to "game over", and from there to the next try.
TEST(Visit, findsTheHeroThatHasDiedAsTheSceneEnded) {
    using Case = std::pair<const char*, bool>;
    // Also a friend that it must protect, but none that leaves by itself.
    for (const auto& [operatable, isBeaten] : {Case{"true", true}, Case{"false", true}, Case{"false", false}}) {
        Visits visits({object("'group': 0, 'gravity': 0, 'disappearWhenHp0': true, 'reappearCondition': 3, " +
                              atItsEnd({wait(100)}) + ", 'operatable': " + operatable)},
                      {placed(1, 100, 100)});
        if (isBeaten) {
            Visits::at(1)->getPlayObjectData()->setHp(0);
        } else {
            Visits::at(1)->setLateRemove(true);
        }
        visits.changeScene();
        visits.changeScene();
        EXPECT_EQ(Visits::at(1) != nullptr, isBeaten) << operatable;
    }
}
