#include "action/Conditions.h"
#include "data/PlayData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/ObjectMovement.h"
#include "manager/input/InputManager.h"
#include "object/World.h"

using namespace norv;
using cocos2d::Vec2;

namespace {

enum Arrow { left = 26, right = 27, up = 28, down = 29 }; // as the engine numbers them

const std::string turning = boxDirection("'directionBit': 0, 'autoGeneration': true");
const std::string animations =
    ", 'animationList': " +
    listed({boxAnimation(),
            boxAnimation("'motionList': " + listed({boxMotion("'directionList': " + listed({turning}))}))});
constexpr const char* texts =
    ", 'gameInformation': {'language': ['en_US']}, 'fontList': [{'id': 1, 'fontName': 'arial',"
    "'fontSize': 20}], 'textList': [{'id': 1, 'fontId': 1, 'text': {'en_US': 'Hello'}}]";

// A link that the key "up" leads on, when it goes down (trigger 1) or up (2).
std::string linkByUp(int from, int to, int trigger, int acceptFrames = 1) {
    return actionLink(from, to,
                      "'priority': 1, 'changeConditionType': 0, 'useInput': true, 'inputConditionList': [{'id': 1,"
                      "'operationKeyId': 1, 'condAnd': true, 'directionBit': 0, 'directionInputType': 0,"
                      "'useKey': true, 'triggerType': " +
                          std::to_string(trigger) + ", 'acceptFrameCount': " + std::to_string(acceptFrames) + "}]");
}

// An object that the arrow keys move.
class DrivenObject : public ObjectWorld {
public:
    explicit DrivenObject(const std::string& members, const std::string& actionMembers = "")
        : ObjectWorld({object(with(members, "'operatable': true, 'horizontalMove': 2, 'verticalMove': 2,"
                                            "'upMoveKeyId': 1, 'downMoveKeyId': 2, 'leftMoveKeyId': 3,"
                                            "'rightMoveKeyId': 4, 'forwardMoveKeyId': 1, 'backwardMoveKeyId': 2,"
                                            "'leftTurnKeyId': 3, 'rightTurnKeyId': 4, 'actionList': " +
                                                listed({action(actionMembers)})))},
                      {placed(1, 300, 300)}, "",
                      "'inputMapping': {'operationKeyList': [], 'inputMappingList': " +
                          listed({key(1, up), key(2, down), key(3, left), key(4, right)}) + "}" + animations + texts) {
        mInput->init(GameManager::getInstance()->getProjectData()->getInputMapping());
        hero = at(1);
    }

    // Exactly these keys are down while one frame runs.
    void hold(std::initializer_list<Arrow> keys) {
        for (const Arrow key : {left, right, up, down}) {
            const bool isHeld = std::find(keys.begin(), keys.end(), key) != keys.end();
            if (isHeld) {
                mInput->getInputDataRaw()->registerKeyPressed(key, 1);
            } else {
                mInput->getInputDataRaw()->registerKeyReleased(key, 1);
            }
        }
        mInput->update(1 / 60.0f);
        frames(1);
    }

    Object* hero = nullptr;

private:
    static std::string key(int keyId, Arrow arrow) {
        return "'keyId': " + std::to_string(keyId) + ", 'pcInput': " + std::to_string(32 + arrow) +
               ", 'custom1Input': -1, 'custom2Input': -1, 'diInput': -1";
    }
    InputManager* const mInput = InputManager::getInstance();
};

} // namespace

TEST(ObjectInput, movesWhereTheKeysPoint) {
    DrivenObject game("");
    const struct {
        std::initializer_list<Arrow> keys;
        int direction;
    } cases[] = {
        {{right}, 6}, {{up, right}, 9}, {{up, down, left}, 7}, {{left, right}, 4}, {{}, -1},
    };
    for (const auto& [keys, direction] : cases) {
        game.hold(keys);
        EXPECT_EQ(game.hero->getInputDirectionId(), direction);
    }
    EXPECT_EQ(game.hero->getMoveDirection(), 4) << "the last one stays";
    const float before = game.hero->getPosition().x;
    game.hold({right});
    EXPECT_FLOAT_EQ(game.hero->getPosition().x, before + 2);
}

// Links rest in the frame after a wait has begun, after a turn by a template and after an order. In the frame in which
// time leads on, the links behind that one aren't asked.
TEST(ObjectInput, isHeardInEachFrame) {
    const std::string later = "'priority': 2, 'changeConditionType': 0, 'linkConditionList': " +
                              listed({condition(16, "waitTime", "'time': 0.1")});
    const std::string byKey = listed({linkByUp(1, 3, 1), linkByUp(2, 3, 1)});
    const std::string byTimeOrKey =
        listed({actionLink(1, 2, later), actionLink(2, 1, later), linkByUp(1, 3, 1), linkByUp(2, 3, 1)});
    const std::string pause = action(commands({wait(30)}));
    const std::string patrol = command(0, "templateMove", "'moveType': 0, 'horizontalMoveDuration300': 30");
    const auto orders = [](int next) { return action(commands({wait(30), actionExec(-2, -1, next)})); };
    const struct {
        const char* name;
        std::string actions, links;
    } lives[] = {
        {"waits", listed({pause, pause, action()}), byTimeOrKey},
        {"goes on by time", listed({action(), action(), action()}), byTimeOrKey},
        {"patrols", listed({action(commands({patrol})), action(), action()}), byKey},
        {"orders itself", listed({orders(2), orders(1), action()}), byKey},
    };
    for (const auto& [name, actions, links] : lives) {
        for (int framesBefore = 1; framesBefore < 34; ++framesBefore) {
            DrivenObject world("'actionList': " + actions + ", 'actionLinkList': " + links);
            for (int i = 0; i < framesBefore; ++i) world.hold({});
            EXPECT_NE(world.hero->getCurrentObjectAction()->getId(), 3) << name;
            world.hold({up});
            for (int i = 0; i < 2; ++i) world.hold({});
            EXPECT_EQ(world.hero->getCurrentObjectAction()->getId(), 3) << name << ", frame " << framesBefore;
        }
    }
}

// The key that opens a menu, by an order, also closes it.
TEST(ObjectInput, isNotHeardByTheActionThatItHasOrdered) {
    const std::string members =
        "'actionList': " + listed({action(), action(commands({actionExec(1, -2, 3)})), action(), action(), action()}) +
        ", 'actionLinkList': " + listed({linkByUp(1, 2, 1), linkByUp(3, 4, 1)});
    for (const bool isMenuFirst : {true, false}) {
        DrivenObject game(members);
        Object* other = game.create(1, {500, 300});
        (isMenuFirst ? game.hero : other)->playAction(5, 6, -1);
        game.hold({});
        game.hold({});
        for (const int action : {3, 4}) { // by the first press and by the second one
            game.hold({up});
            for (int i = 0; i < 2; ++i) game.hold({});
            EXPECT_EQ(game.hero->getCurrentObjectAction()->getId(), action) << isMenuFirst;
            EXPECT_EQ(other->getCurrentObjectAction()->getId(), action) << isMenuFirst;
        }
    }
}

// The hero runs as long as a key is held.
TEST(ObjectInput, endsWithAKeyThatIsLetGoWhileTimeStandsStill) {
    const std::string members = "'actionList': " + listed({action(), action()}) +
                                ", 'actionLinkList': " + listed({linkByUp(1, 2, 1), linkByUp(2, 1, 2)});
    const std::string stops[] = {
        command(26, "messageShow", "'textFlag': true, 'textId': 1, 'duration300': 50, 'objectStop': true"),
        wait(50, "'stopGame': true"),
        command(33, "gameSpeedChange", "'targetObject': true, 'gameSpeed': 0, 'duration300': 50"),
    };
    for (const std::string& stop : stops) {
        SCOPED_TRACE(stop);
        DrivenObject game(members);
        game.hold({});
        game.hold({up});
        run(game.hero, stop);
        game.hold({up});
        for (int i = 0; i < 5; ++i) game.hold({});
        EXPECT_EQ(game.hero->getCurrentObjectAction()->getId(), 2);
        for (int i = 0; i < 10; ++i) game.hold({});
        EXPECT_EQ(game.hero->getCurrentObjectAction()->getId(), 1);
    }
}

// The key that jumps also closes texts and chooses in a pause menu.
TEST(ObjectInput, isNotThePressThatEndsAStop) {
    const std::string members =
        "'actionList': " + listed({action(), action()}) + ", 'actionLinkList': " + listed({linkByUp(1, 2, 1, 9)});
    const std::string text = "'textFlag': true, 'textId': 1, 'durationUnlimited': true, 'closeByKey': true, 'keyId': 1";
    DrivenObject game(members);
    game.hold({});
    run(game.hero, command(26, "messageShow", text + ", 'gameStop': true"));
    game.hold({});
    game.hold({up});
    for (int i = 0; i < 5; ++i) game.hold({});
    EXPECT_EQ(game.hero->getCurrentObjectAction()->getId(), 1);

    const auto setSpeed = [](const Object* object, int percent, const char* targets) {
        run(object, command(33, "gameSpeedChange",
                            with(targets, "'targetObject': true, 'durationUnlimited': true, 'gameSpeed': " +
                                              std::to_string(percent))));
    };
    const Object* menu = game.create(1, {500, 300});
    setSpeed(menu, 0, "'targettingType': 0, 'targetObjectGroup': 0");
    setSpeed(menu, 100, "'targettingType': 1, 'targetObjectId': -2");
    game.hold({});
    game.hold({up});
    EXPECT_EQ(menu->getCurrentObjectAction()->getId(), 2);
    setSpeed(menu, 100, "'targettingType': 0, 'targetObjectGroup': 0");
    for (int i = 0; i < 5; ++i) game.hold({});
    EXPECT_EQ(game.hero->getCurrentObjectAction()->getId(), 1);
    game.hold({up});
    EXPECT_EQ(game.hero->getCurrentObjectAction()->getId(), 2) << "the next press is its own";
}

TEST(ObjectInput, doesNotTurnAnActionThatKeepsItsDirection) {
    DrivenObject keeps("", "'keepDirection': true");
    const int facing = keeps.hero->getMoveDirection();
    keeps.hold({right});
    EXPECT_EQ(keeps.hero->getMoveDirection(), facing);
    EXPECT_EQ(keeps.hero->getObjectMovement()->getDirection(), Vec2(1, 0)) << "but it moves";
}

TEST(ObjectInput, isNotReadByAnActionWithoutMoveInput) {
    DrivenObject game("", "'ignoreMoveInput': true");
    game.hold({right});
    EXPECT_EQ(game.hero->getInputDirectionId(), -1);
}

// A hero took off to the right and is thrown back by a command.
TEST(ObjectInput, leavesAWayThatACommandLeadsInTheAirToActionsWithoutMoveInput) {
    const std::string back = "'moveType': 0, 'angle': 270, 'moveDistance': 60, 'moveDuration300': 150,"
                             "'targettingType': 1, 'targetObjectId': -2";
    for (const std::string& command :
         {command(38, "directionMove", "'direction': 270, 'directionId': -3"), command(4, "objectMove", back)}) {
        for (const bool isIgnored : {false, true}) {
            SCOPED_TRACE(command + (isIgnored ? ", keys ignored" : ""));
            DrivenObject game("'movableWhenJumping': true", isIgnored ? "'ignoreMoveInput': true" : "");
            game.hero->setJumping(true);
            game.hero->getObjectMovement()->setFixedJumpDirectionId(6);
            run(game.hero, command);
            const float before = game.hero->getPosition().x;
            game.hold({right});
            EXPECT_FLOAT_EQ(game.hero->getPosition().x, before + (isIgnored ? -2 : 2));
        }
    }
}

TEST(ObjectInput, turnsWithKeysOfItsOwnWhereverItMoves) {
    const std::string setting =
        "'upMoveKeyId': -1, 'downMoveKeyId': -1, 'moveDispDirectionSettingFlag': true, 'moveDispDirectionSetting': "
        "{'upOperationKeyId': 1, 'downOperationKeyId': 2, 'leftOperationKeyId': -1, 'rightOperationKeyId': -1, "
        "'actionInfoList': [{'id': 1, 'actionId': 1, 'disabled': false}]}";
    for (const int animation : {1, 2}) { // drawn for each direction, and one picture that turns
        DrivenObject game(setting + ", 'animationId': " + std::to_string(animation));
        const auto getSeen = [&game] { return game.variable(game.hero, data::ObjectVariableDisplayDirection); };
        game.hold({right});
        if (animation == 2) {
            EXPECT_EQ(getSeen(), 90) << "until one of them is pressed, it looks where it goes";
        }
        game.hold({right, up});
        EXPECT_EQ(game.hero->getObjectMovement()->getDirection(), Vec2(1, 0)) << animation;
        EXPECT_EQ(getSeen(), 0) << animation;
        game.hold({});
        EXPECT_EQ(getSeen(), 0) << animation << ", standing still";
        game.hold({right});
        const int ahead = animation == 2 ? 90 : 0; // only a picture that turns freely follows the way again
        EXPECT_EQ(getSeen(), ahead) << animation;
        run(game.hero, command(7, "layerMove", "'layerIndex': 1"));
        game.hero = game.scene->getObjectInstance(1, -1, Scene::allLayers);
        game.hold({right});
        EXPECT_EQ(getSeen(), ahead) << animation << ", made anew on another layer";
    }
}

TEST(ObjectInput, keepsTheDirectionOfAFall) {
    DrivenObject game("'movableWhenFalling': true");
    game.hold({right});
    game.hero->setFalling(true);
    game.hold({left});
    EXPECT_EQ(game.hero->getInputDirectionId(), 6);

    game.hero->setFalling(true);
    run(game.hero, command(3, "objectChange", "'objectId': 1, 'actionId': 1, 'probability': 100"));
    game.hero = game.at(1);
    game.hold({left});
    EXPECT_EQ(game.hero->getInputDirectionId(), 6) << "also as another object";
}

TEST(ObjectInput, turnsVehiclesUnlessACommandSteersThem) {
    DrivenObject game("'moveType': 2");
    ObjectMovement* movement = game.hero->getObjectMovement();
    movement->setInputDirectionForce({0, 1});
    game.hold({});
    EXPECT_EQ(movement->getInputDirection(), Vec2(0, 1)) << "it lasts until a key is pressed";
    game.hold({down, left});
    EXPECT_EQ(movement->getInputDirection(), Vec2(-1, -1));
    game.hold({});
    EXPECT_EQ(movement->getInputDirection(), Vec2());
}
