#pragma once

#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneWater.h"
#include "object/World.h"

// An object of which only the movement runs. No wall stops it; the test sets what it touches. Gravity is 0.5 units a
// frame² downward, for tests that switch it on.
class Mover {
public:
    explicit Mover(const std::string& objectMembers, bool isThirtyFrames = false)
        : world({object(objectMembers)}, {placed(1, 300, 200)}, "'gravityAccel': 0.5, 'gravityDirection': 180"),
          hero(world.at(1)), movement(hero->getObjectMovement()) {
        if (!isThirtyFrames) return;
        GameManager::getInstance()->setFrameProgressScale(2);
        mFrame = 1 / 30.0f;
    }

    // Runs some frames and returns the object's way; y upward.
    cocos2d::Vec2 frames(int count, float timeScale = 1) {
        hero->setTimeScale(timeScale);
        cocos2d::Vec2 way;
        for (int i = 0; i < count; ++i) {
            movement->update(mFrame * timeScale);
            way += movement->getMoveXy();
        }
        return way;
    }
    void setVariable(int id, double value) { hero->getPlayObjectData()->getVariableData(id)->setValue(value); }

    ObjectWorld world;
    norv::Object* const hero;
    norv::ObjectMovement* const movement;

private:
    float mFrame = 1 / 60.0f;
};

inline testing::AssertionResult isNear(cocos2d::Vec2 way, float x, float y) {
    if (std::abs(way.x - x) < 0.001f && std::abs(way.y - y) < 0.001f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "(" << way.x << ", " << way.y << ") instead of (" << x << ", " << y << ")";
}
#define EXPECT_WAY(way, x, y) EXPECT_TRUE(isNear(way, x, y))
