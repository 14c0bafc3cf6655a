#include "Lib/scene/SceneGravity.h"
#include "walls/Room.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

const std::vector<std::string> valley = {"............#", "............#", "#############"};

// Under somebody on the floor with a hill of 64.
float groundUnder(float x) { return 32 + std::clamp(64 + 16 - std::abs(x - 256), 0.0f, 64.0f); }

} // namespace

// With the movement's own gravity, at 60 and at 30 frames a second.
TEST(Walking, leadsOverAHillToTheWall) {
    for (const bool mirrored : {false, true}) {
        for (const int scale : {1, 2}) {
            const std::string hill =
                slope(1, {192, 32}, {256, 96}, mirrored) + ", " + slope(2, {256, 96}, {320, 32}, mirrored);
            Room room(valley, {solid("'horizontalMove': 3")}, mirrored, hill);
            room.scene->getGravity()->setGravity({0, -0.35f});
            GameManager::getInstance()->setFrameProgressScale(static_cast<float>(scale));
            Object* object = room.put(1, {100, 100});
            object->getObjectMovement()->setDirection({mirrored ? -1.0f : 1.0f, 0});
            bool hasLanded = false;
            for (int tick = 0; tick < 120; tick += scale) {
                room.frames(1, static_cast<float>(scale) / 60);
                const std::string label = labelOf(std::to_string(tick).c_str(), mirrored, scale);
                const Vec2 feet = room.feetOf(object);
                const float ground = groundUnder(feet.x);
                EXPECT_GE(feet.y, ground - 0.01) << label;
                if (hasLanded) {
                    EXPECT_TRUE(object->getFloor()) << label;
                    EXPECT_LE(feet.y, ground + 1.25) << label;
                }
                hasLanded |= object->getFloor();
            }
            EXPECT_NEAR(room.feetOf(object).x, 368, 0.01);
            EXPECT_NEAR(room.feetOf(object).y, 32, 0.01);
            EXPECT_EQ(room.see(object->getTileWallBit()), 12);
            GameManager::getInstance()->setFrameProgressScale(1);
        }
    }
}

TEST(Walking, fallsFromASlopeThatEndsAboveTheFloor) {
    for (const bool mirrored : {false, true}) {
        for (const int above : {0, 3}) {
            const float end = 32 + static_cast<float>(above);
            Room room(valley, {solid("'horizontalMove': 3")}, mirrored, slope(1, {128, 96}, {192, end}, mirrored));
            room.scene->getGravity()->setGravity({0, -0.35f});
            Object* object = room.put(1, {150, 96});
            room.frames(20); // lands
            object->getObjectMovement()->setDirection({mirrored ? -1.0f : 1.0f, 0});
            int framesInTheAir = 0;
            for (int frame = 0; frame < 50; ++frame) {
                room.frames(1);
                framesInTheAir += !object->getFloor();
            }
            EXPECT_EQ(framesInTheAir > 0, above > 0) << labelOf(std::to_string(above).c_str(), mirrored, 1);
            EXPECT_EQ(room.feetOf(object).y, 32);
        }
    }
}

// Somebody of 48.
TEST(Ceilings, letThroughWhoHardlyTouchesThem) {
    for (const bool mirrored : {false, true}) {
        for (const float room : {48.0f, 47.0f}) {
            const Room hall(valley, {solid()}, mirrored, slope(1, {150, 32 + room}, {250, 32 + room}, mirrored));
            Object* object = hall.put(1, {100, 32});
            for (int frame = 0; frame < 50; ++frame) hall.go(object, {4, 0});
            EXPECT_NEAR(hall.feetOf(object).x, room < 48 ? 132 : 300, 0.01) << room << mirrored;
            EXPECT_NEAR(hall.feetOf(object).y, 32, 0.01) << room << mirrored;
        }
    }
}

TEST(Ceilings, leadUpAlongThemWithoutALeap) {
    const std::vector<std::string> shaft(9, "........#");
    for (const bool mirrored : {false, true}) {
        for (const bool hasWall : {false, true}) {
            const std::string ceiling = slope(1, {50, 100}, {350, 250}, mirrored);
            const Room room(hasWall ? shaft : std::vector<std::string>{}, {solid()}, mirrored, ceiling);
            Object* object = room.put(1, {238, 130});
            for (int frame = 0; frame < 10; ++frame) {
                const Vec2 before = room.feetOf(object);
                room.go(object, {0, 5});
                const Vec2 feet = room.feetOf(object);
                const std::string label = labelOf(std::to_string(frame).c_str(), mirrored, 1);
                EXPECT_LE(feet.distance(before), 5.01f) << label;
                EXPECT_GE(feet.y, before.y - 0.01f) << label;
                EXPECT_LE(feet.y + 48, 100 + (feet.x - 16 - 50) / 2) << label;
            }
            EXPECT_EQ(room.feetOf(object).x > 270, !hasWall) << mirrored;
        }
    }
}
