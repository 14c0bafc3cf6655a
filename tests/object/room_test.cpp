#include "Lib/scene/SceneGravity.h"
#include "manager/input/InputManager.h"
#include "walls/Room.h"

using namespace norv;
using cocos2d::Vec2;

namespace {

const std::string jumper =
    "'gravity': 100, 'jumpInitialSpeed': 10, 'horizontalMove': 2, 'actionList': " +
    listed({action(), action("'jumpable': true"), action("'jumpable': true, 'ignoreMoveInput': true")});

} // namespace

// The jump leads 95 units up and back to the ground, or 80 units up to a ceiling, off which the object bounces.
// An action that ignores the move keys makes no difference.
TEST(Jumping, leadsBackToTheFloorOrOffACeiling) {
    const std::vector<std::string> rows = {"####.....", ".........", ".........",
                                           ".........", ".........", "#########"};
    for (const int steps : {1, 2}) {
        SCOPED_TRACE(steps);
        Room room(rows, {solid(jumper)});
        room.scene->getGravity()->setGravity({0, -0.5f});
        GameManager::getInstance()->setFrameProgressScale(static_cast<float>(steps));
        const auto sixtieths = [&](int count) { room.frames(count / steps, static_cast<float>(steps) / 60); };

        Object* hero = room.put(1, {200, 40});
        sixtieths(20);
        EXPECT_EQ(room.feetOf(hero), Vec2(200, 32));
        EXPECT_TRUE(hero->getFloor());
        hero->getObjectMovement()->setDirection({1, 0});
        hero->playAction(2, 6, -1);
        sixtieths(20);
        EXPECT_EQ(room.feetOf(hero), Vec2(240, 127));
        sixtieths(18);
        EXPECT_EQ(room.feetOf(hero), Vec2(276, 41.5f));
        sixtieths(4);
        EXPECT_EQ(room.feetOf(hero), Vec2(284, 32));
        EXPECT_TRUE(hero->getFloor() && !hero->getFalling());

        for (const auto& [jump, x] : {std::pair(2, 32.0f), std::pair(3, 96.0f)}) {
            SCOPED_TRACE(jump);
            Object* other = room.put(1, {x, 32});
            sixtieths(2);
            other->playAction(jump, 6, -1);
            sixtieths(12);
            EXPECT_EQ(room.feetOf(other), Vec2(x, 112));
            sixtieths(2);
            EXPECT_LT(room.feetOf(other).y, 112);
            EXPECT_TRUE(other->getFalling() && !other->getJumping());
        }
    }
}

TEST(Jumping, goesOnWhileItsKeyIsHeld) {
    const struct {
        int held, steps;    // frames of 1/60 s with the key held; steps of 1/60 s in a frame
        float height, rest; // after so many frames; of the four after them
    } cases[] = {{5, 1, 20, 3.5f + 3 + 2.5f + 2},     {13, 1, 52, 3.5f + 3 + 2.5f + 2},
                 {14, 1, 55.5f, 3 + 2.5f + 2 + 1.5f}, {4, 2, 16, 3.5f + 3 + 2.5f + 2},
                 {12, 2, 48, 3.5f + 3 + 2.5f + 2},    {14, 2, 55.5f, 3 + 2.5f + 2 + 1.5f}};
    constexpr int arrowUp = 28;
    for (const auto& [held, steps, height, rest] : cases) {
        SCOPED_TRACE(std::to_string(held) + " in " + std::to_string(steps));
        ObjectWorld world({object("'gravity': 100, 'jumpInitialSpeed': 4, 'jumpInputOperationKeyId': 1,"
                                  "'affectInputDuration300': 60, 'actionList': " +
                                  listed({action(), action("'jumpable': true, 'enableCustomizedJump': true"),
                                          action("'ignoreGravity': true, 'gravity': 100")}))},
                          {placed(1, 300, 300)}, "'gravityAccel': 0.5, 'gravityDirection': 180",
                          "'inputMapping': {'operationKeyList': [], 'inputMappingList': " +
                              listed({"'keyId': 1, 'pcInput': 60, 'custom1Input': -1, 'custom2Input': -1,"
                                      "'diInput': -1"}) +
                              "}");
        InputManager* input = InputManager::getInstance();
        input->init(GameManager::getInstance()->getProjectData()->getInputMapping());
        GameManager::getInstance()->setFrameProgressScale(static_cast<float>(steps));
        const float frame = static_cast<float>(steps) / 60;
        Object* hero = world.at(1);
        const auto rise = [&, steps = steps](int count) {
            const float before = hero->getPosition().y;
            for (int i = 0; i < count; i += steps) {
                input->update(frame);
                world.frames(1, frame);
            }
            return before - hero->getPosition().y;
        };
        input->getInputDataRaw()->registerKeyPressed(arrowUp, 1);
        hero->playAction(2, 6, -1);
        EXPECT_NEAR(rise(held), height, 0.001f);
        input->getInputDataRaw()->registerKeyReleased(arrowUp, 1);
        EXPECT_NEAR(rise(4), rest, 0.001f);

        input->getInputDataRaw()->registerKeyPressed(arrowUp, 1);
        hero->playAction(2, 6, -1);
        rise(4);
        hero->playAction(3, 8, -1);
        EXPECT_EQ(rise(10), 0) << "an object that grabs a ladder meanwhile hangs on it";
    }
}
