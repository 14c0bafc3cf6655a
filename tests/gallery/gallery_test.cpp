#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/PlayObjectData.h"
#include "data/PlaySwitchData.h"
#include "data/PlayVariableData.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/Bullet.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/effects/Shader.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/SceneGameSpeed.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneShake.h"
#include "Lib/tiles/Tile.h"
#include "Lib/tiles/TileMap.h"
#include "Lib/values/ValueTimers.h"
#include "sample/Playthrough.h"
#include "sample/SavedAgain.h"

#include <gmock/gmock.h>

#include <map>

using namespace norv;
using cocos2d::Vec2;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

enum Room { moves = 1, commands, bullets, tiles, view };

// How far something has got from where it stood, in scene coordinates.
struct Way {
    Vec2 start, end, least, most;
    void add(Vec2 place) {
        end = place - start;
        least = {std::min(least.x, end.x), std::min(least.y, end.y)};
        most = {std::max(most.x, end.x), std::max(most.y, end.y)};
    }
};

// Plays a room of the game that tools/make_gallery.py writes.
class Gallery : public testing::Test {
protected:
    void enter(Room room) {
        ASSERT_TRUE(mGame.start());
        mKeys.press({"scene 1", "10"});
        for (int next = moves + 1; next <= room; ++next) {
            mKeys.press({"enter 3", ("scene " + std::to_string(next)).c_str(), "10"});
        }
    }

    // Holds a key for so many frames.
    void hold(int key, int frames, const std::function<void()>& eachFrame) {
        mKeys.hold({key});
        for (int i = 0; i < frames; ++i) {
            cocos2d::Director::getInstance()->mainLoop();
            eachFrame();
        }
        mKeys.hold({});
    }
    std::map<std::string, Way> watchShow(int frames) {
        std::map<std::string, Way> ways;
        const auto note = [&ways](Object* object) {
            const Vec2 place = object->getPosition();
            ways.try_emplace(object->getObjectData()->getName(), Way{place, {}, {}, {}}).first->second.add(place);
        };
        scene()->forEachObject(Scene::sceneLayers, note);
        hold(GLFW_KEY_SPACE, frames, [&] { scene()->forEachObject(Scene::sceneLayers, note); });
        return ways;
    }

    static Scene* scene() { return GameManager::getInstance()->getCurrentScene(); }
    static Object* find(const std::string& name) {
        Object* found = nullptr;
        scene()->forEachObject(Scene::sceneLayers, [&](Object* object) {
            if (object->getObjectData()->getName() == name) found = object;
        });
        return found;
    }

    const TestFolder mFolder;
    PlayedGame mGame{GALLERY "/data/project.json"};
    Playthrough mKeys;
};

struct Reach {
    const char* name;
    float left, right, up, down;
};

void expectReaches(std::map<std::string, Way>& ways, std::initializer_list<Reach> expected) {
    constexpr float twoSteps = 4;
    for (const auto& [name, left, right, up, down] : expected) {
        SCOPED_TRACE(name);
        EXPECT_NEAR(-ways[name].least.x, left, twoSteps);
        EXPECT_NEAR(ways[name].most.x, right, twoSteps);
        EXPECT_NEAR(-ways[name].least.y, up, twoSteps);
        EXPECT_NEAR(ways[name].most.y, down, twoSteps);
    }
}

} // namespace

TEST_F(Gallery, objectsMoveByTemplates) {
    enter(moves);
    std::map<std::string, Way> ways = watchShow(240);
    expectReaches(ways, {
                            {"to and fro", 0, 60, 0, 0}, // half a second at 2 a frame
                            {"up and down", 0, 0, 0, 60},
                            {"stopping", 0, 60, 0, 0},
                            {"bouncing", 276, 276, 116, 148}, // from wall to wall
                            {"coming", 0, 160, 0, 0},         // to the goal
                            {"fleeing", 0, 156, 0, 0},        // from there to the wall
                            {"goal", 0, 0, 0, 0},
                        });
    EXPECT_NEAR(ways["stopping"].end.x, 60, 3);
    EXPECT_GT(ways["wandering"].most.distance(ways["wandering"].least), 20);
}

TEST_F(Gallery, commandsMoveObjects) {
    enter(commands);
    std::map<std::string, Way> ways = watchShow(90);
    expectReaches(ways, {
                            {"sent", 0, 96, 0, 0},
                            {"headed", 0, 0, 0, 64},
                            {"ahead", 0, 48, 0, 0},
                            {"driven", 0, 180, 0, 0},
                            {"out of reach", 0, 0, 0, 0},
                        });
    EXPECT_GT(ways["pushed"].end.x, 3);
    EXPECT_EQ(ways["pushed"].end.y, 0);
    EXPECT_EQ(find("to the back")->getLayerId(), 2);
}

TEST_F(Gallery, bulletsFlyInEveryWay) {
    enter(bullets);
    const Vec2 target = find("target")->getPosition();
    struct Flight {
        std::string shooter;
        Vec2 start;
        float heading = 0; // in the tenth frame; degrees, 0 up
        float farthest = 0, nearestAfterwards = 0, toTarget = 1000;
        int frames = 0;
    };
    std::map<const Object*, Flight> flights;
    hold(GLFW_KEY_SPACE, 120, [&] {
        scene()->forEachObject(Scene::sceneLayers, [&](Object* object) {
            if (!object->isBullet()) return;
            const Object* shooter = static_cast<Bullet*>(object)->getParentObject();
            Flight& flight = flights[object];
            if (flight.frames++ == 0) {
                flight.shooter = shooter->getObjectData()->getName();
                flight.start = shooter->getPosition();
            }
            const Vec2 way = object->getPosition() - flight.start;
            if (flight.frames == 10) flight.heading = std::atan2(way.x, -way.y) * 57.29578f;
            flight.toTarget = std::min(flight.toTarget, object->getPosition().distance(target));
            flight.nearestAfterwards = std::min(flight.nearestAfterwards, way.length());
            if (way.length() > flight.farthest) flight.farthest = flight.nearestAfterwards = way.length();
        });
    });

    std::map<std::string, std::vector<float>> headings;
    for (const auto& [bullet, flight] : flights) headings[flight.shooter].push_back(flight.heading);
    const auto near = [](float degrees) { return FloatNear(degrees, 0.1f); };
    for (auto& [name, list] : headings) std::sort(list.begin(), list.end());
    EXPECT_THAT(headings["straight"], ElementsAre(near(90)));
    EXPECT_THAT(headings["as it looks"], ElementsAre(near(90)));
    EXPECT_THAT(headings["fan"], ElementsAre(near(60), near(90), near(120)));
    EXPECT_THAT(headings["wiper"], ElementsAre(near(45), near(90), near(90), near(135)));
    EXPECT_THAT(headings["scattered"],
                testing::AllOf(testing::SizeIs(4), testing::Each(testing::AllOf(testing::Ge(60), testing::Le(120)))));
    for (const auto& [bullet, flight] : flights) {
        if (flight.shooter == "boomerang") {
            EXPECT_NEAR(flight.farthest, 120, 8) << "half a second at 4 a frame";
            EXPECT_LT(flight.nearestAfterwards, 8);
        }
        const bool isAimed =
            flight.shooter == "aimed" || flight.shooter == "at the locked" || flight.shooter == "homing";
        if (isAimed) {
            EXPECT_LT(flight.toTarget, 24) << flight.shooter;
        }
    }
    EXPECT_LE(find("target")->getPlayObjectData()->getHp(), 97) << "three at least have hit";
}

TEST_F(Gallery, tilesReactToSomebodyOnHisWay) {
    enter(tiles);
    const auto tile = [](int column, int row) {
        return static_cast<TileMap*>(scene()->getSceneLayer(1)->getTileMapList()->getObjectAtIndex(0))
            ->getTile2(column, row);
    };
    const auto counted = [](int id) {
        return GameManager::getInstance()->getPlayData()->getCommonVariableData(id)->getValue();
    };
    EXPECT_TRUE(tile(10, 9));
    EXPECT_NE(tile(14, 5)->getX(), 0);
    EXPECT_FALSE(find("grown"));
    bool hasFlashed = false, hasSparked = false;
    hold(GLFW_KEY_RIGHT, 240, [&] {
        hasFlashed = hasFlashed || EffectManager::getInstance()->getEffectList()->count() > 0;
        hasSparked = hasSparked || !ParticleManager::getInstance()->getParticleGroupList().empty();
    });
    EXPECT_EQ(counted(101), 1) << "touched";
    EXPECT_EQ(counted(102), 1) << "left";
    EXPECT_GT(counted(103), 10) << "in every frame over it";
    EXPECT_GT(counted(104), 0) << "struck";
    EXPECT_EQ(counted(105), 1) << "a coin";
    EXPECT_TRUE(hasFlashed);
    EXPECT_TRUE(hasSparked);
    EXPECT_FALSE(tile(10, 9)) << "the coin is taken";
    EXPECT_EQ(tile(14, 5)->getX(), 0) << "the switch is on";
    EXPECT_EQ(tile(16, 5)->getX(), 0) << "after its time";
    EXPECT_TRUE(find("grown"));
}

TEST_F(Gallery, commandsChangeTheView) {
    enter(view);
    const Object* director = find("director");
    const Object* falling = find("falling");
    const Object* patrol = find("patrol");
    const SceneLayer* back = scene()->getSceneLayer(2);
    const Camera* camera = scene()->getCamera();
    const auto has = [](const Shader* shader) { return shader && shader->getStrength() > 0; };
    const auto isSepia = [&] { return has(scene()->getEffectTarget(1)->getShader(Shader::ColorSepia)); };
    const auto isRed = [&] { return has(director->getPlayer()->getShader(Shader::ColorRgba)); };
    Vec2 before;
    const auto hasMoved = [&] { return patrol->getPosition() != before; };
    const float floor = falling->getPosition().y;

    const struct {
        const char* name;
        std::function<bool()> holds;
    } steps[] = {
        {"the object is coloured", isRed},
        {"and plain again", [&] { return !isRed(); }},
        {"the scene is sepia", isSepia},
        {"and clear again", [&] { return !isSepia(); }},
        {"things fall upward", [&] { return falling->getPosition().y < floor - 100; }},
        {"the picture is turned", [&] { return camera->getCameraRotationZ()->getValue() == -20; }},
        {"more is seen", [&] { return camera->getZoom() == Vec2(1.5f, 1.5f); }},
        {"objects are slow",
         [&] { return scene()->getGameSpeed()->getTimeScale(SceneGameSpeed::objects, director) == 0.5f; }},
        {"the scene shakes", [&] { return scene()->getShake()->getState() == SceneShake::shaking; }},
        {"a layer is hidden", [&] { return !back->isVisible(); }},
        {"and seen again", [&] { return back->isVisible(); }},
        {"it stands still", [&] { return !hasMoved(); }},
        {"and moves again", hasMoved},
        {"a menu comes", [&] { return scene()->getMenuLayer(1) && scene()->getMenuLayer(1)->getPosition() == Vec2(); }},
        {"and goes", [&] { return !scene()->getMenuLayer(1); }},
    };
    for (const auto& [name, holds] : steps) {
        hold(GLFW_KEY_SPACE, 5, [&] { before = patrol->getPosition(); });
        mKeys.press({"40"});
        EXPECT_TRUE(holds()) << name;
    }
    mKeys.press({"space 5", "scene 1"}); // the last command ends the scene
}

TEST_F(Gallery, isSavedAgainAsItWas) {
    constexpr int momentsPerRoom = 4;
    ASSERT_TRUE(mGame.start());
    mKeys.press({"scene 1", "10"});
    int slot = 0;
    for (int room = moves; room <= view; ++room) {
        if (room != moves) mKeys.press({"enter 3", ("scene " + std::to_string(room)).c_str(), "10"});
        for (int moment = 0; moment < momentsPerRoom; ++moment) {
            hold(GLFW_KEY_SPACE, 25, [] {});
            GameManager::getInstance()
                ->getPlayData()
                ->getCommonVariableData(data::ProjectVariableFileSlot)
                ->setValue(++slot);
            ASSERT_TRUE(GameManager::getInstance()->saveData());
        }
    }
    for (; slot > 0; --slot) {
        SCOPED_TRACE("slot " + std::to_string(slot));
        expectSavedAgain(mGame, slot);
    }
}
