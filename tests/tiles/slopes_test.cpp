#include "data/OthersData.h"
#include "data/SceneData.h"
#include "Lib/tiles/LimitTile.h"
#include "Lib/tiles/Slope.h"
#include "Lib/walls/WallHitInfo.h"
#include "physics/PhysicsBody.h"
#include "scene/World.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <random>

using namespace cocos2d;
using namespace norv;

namespace {

constexpr float sceneHeight = 480;

struct Project : World {
    Project() : World("'sceneList': [{'id': 1, 'horzScreenCount': 1, 'vertScreenCount': 1}]") {}
    data::SceneData* getScene() const { return GameManager::getInstance()->getProjectData()->getSceneData(1); }
};

// Slopes of one scene, in engine coordinates, or the same ground in a mirror that changes left and right.
struct Ground {
    explicit Ground(const Project& project, bool mirrored = false) : scene(project.getScene()), mirrored(mirrored) {}
    Slope* add(Vec2 start, Vec2 end, bool passableFromUpper = false, bool passableFromLower = false) {
        const auto toScene = [this](Vec2 point) { return Vec2(see(point).x, sceneHeight - point.y); };
        Slope* slope = Slope::create(toScene(start), toScene(end), passableFromUpper, passableFromLower, scene);
        slopes->addObject(slope);
        return slope;
    }
    void join() {
        for (Slope* slope : walk<Slope>(slopes)) slope->checkConnect(slopes);
    }
    Vec2 see(Vec2 point) const { return mirrored ? Vec2(-point.x, point.y) : point; }
    Rect see(Rect rect) const { return mirrored ? Rect{{-rect.getMaxX(), rect.getMinY()}, rect.size} : rect; }

    data::SceneData* const scene;
    const bool mirrored;
    RefPtr<__Array> slopes = __Array::create();
};

struct Block : Tile {
    Block(Rect area, int walls) {
        setPosition(area.origin);
        setContentSize(area.size);
        mWallBit = walls;
    }
};

constexpr float diagonal = 0.70710678f;

} // namespace

TEST(Slopes, runFromLeftToRightWhicheverWayTheyWereDrawn) {
    const Project project;
    const struct {
        Vec2 start, end; // scene coordinates
        Vec2 left;
        Slope::Type type;
        float degree;
    } cases[] = {
        {{0, 100}, {100, 0}, {0, 100}, Slope::kTypeUp, 45},  {{100, 0}, {0, 100}, {0, 100}, Slope::kTypeUp, 45},
        {{0, 0}, {100, 100}, {0, 0}, Slope::kTypeDown, -45}, {{100, 100}, {0, 0}, {0, 0}, Slope::kTypeDown, -45},
        {{0, 50}, {100, 50}, {0, 50}, Slope::kTypeUp, 0},    {{100, 50}, {0, 50}, {0, 50}, Slope::kTypeUp, 0},
        {{50, 100}, {50, 0}, {50, 100}, Slope::kTypeUp, 90}, {{50, 0}, {50, 100}, {50, 0}, Slope::kTypeDown, -90},
    };
    for (const auto& [start, end, left, type, degree] : cases) {
        const Slope* slope = Slope::create(start, end, false, false, project.getScene());
        const std::string name = testing::PrintToString(start.x) + "," + testing::PrintToString(start.y);
        EXPECT_EQ(slope->getStartPoint(), left) << name;
        EXPECT_EQ(slope->getWorldStartPoint(), Vec2(left.x, sceneHeight - left.y)) << name;
        EXPECT_EQ(slope->getType(), type) << name;
        EXPECT_FLOAT_EQ(slope->getDegree(), degree) << name;
    }
    EXPECT_FALSE(Slope::create({5, 5}, {5, 5}, false, false, project.getScene()));
}

TEST(Slopes, meetPhysicsBodiesOfTheirLayerOnly) {
    const Project project;
    const RefPtr<data::OthersSlopeData> record = data::OthersSlopeData::create(Parsed("{'startX': 1, 'endX': 90}"));
    for (const auto& [scene, layer, mask] :
         {std::tuple(1, 1, 1u), {1, 3, 1u << 2}, {data::SceneData::MENU_SCENE_ID, 1, 1u << 16}}) {
        project.getScene()->setId(scene);
        Slope* slope = Slope::create(record, layer, project.getScene());
        slope->createPhysicsBody(project.getScene(), nullptr);
        EXPECT_EQ(static_cast<unsigned int>(slope->getPhysicsBody()->getCategoryBitmask()), mask) << layer << " of " << scene;
    }
}

TEST(Slopes, leadWaysOnToTheNext) {
    const Project project;
    for (const bool mirrored : {false, true}) {
        Ground ground(project, mirrored);
        Slope* first = ground.add({0, 0}, {100, 100});
        Slope* second = ground.add({100, 100}, {200, 200});
        ground.add({200, 200}, {300, 100}); // from a peak
        Slope* fan = ground.add({0, 0}, {100, 50});
        ground.join();
        const struct {
            const char* name;
            Slope* slope;
            Vec2 from;
            float distance;
            Vec2 to;
        } cases[] = {
            {"up", first, {50, 50}, 10, {50 + 10 * diagonal, 50 + 10 * diagonal}},
            {"down", first, {50, 50}, -10, {50 - 10 * diagonal, 50 - 10 * diagonal}},
            {"over a joint", first, {100, 100}, 10, {110, 100}},
            {"up over a joint", first, {99, 99}, 10, {99 + 10 * diagonal, 99 + 10 * diagonal}},
            {"down over a joint", second, {101, 101}, -10, {101 - 10 * diagonal, 101 - 10 * diagonal}},
            {"off a peak", second, {200 - diagonal, 200 - diagonal}, 10, {209, 200}},
            {"off the lower end", first, {diagonal, diagonal}, -10, {-9, 0}},
        };
        for (const auto& [name, slope, from, distance, to] : cases) {
            const Vec2 end = ground.see(slope->calcMovePosition(mirrored ? -distance : distance, ground.see(from)));
            EXPECT_NEAR(end.x, to.x, 0.001) << name << mirrored;
            EXPECT_NEAR(end.y, to.y, 0.001) << name << mirrored;
        }
        // Both parts of a way count half.
        const Vec2 mean = ground.see(first->calcMovePosition(mirrored ? -8.0f : 8.0f, 4, ground.see(Vec2(50, 50))));
        EXPECT_NEAR(mean.x, 50 + 6 * diagonal, 0.001);
        // Two slopes that rise from one point don't send a way to and fro between them.
        EXPECT_FALSE(mirrored ? fan->getCanMoveEndSlope() : fan->getCanMoveStartSlope());
        EXPECT_LT(fan->calcMovePosition(0, -5, ground.see(Vec2(0, 0))).y, 0.001);
    }
}

TEST(Slopes, putObjectsWhereTheyBelong) {
    const Project project;
    enum Side { no, floor, ceiling, wall };
    const Vec2 low(100, 100), high(200, 200), foot(100, 200);
    const Slope::Mover walker = [] {
        Slope::Mover mover;
        mover.hasGravity = true;
        return mover;
    }();
    const struct {
        const char* name;
        Vec2 start, end;
        Vec2 from; // of a rectangle of 20 × 30
        Vec2 move;
        Side side;
        Vec2 to;
    } cases[] = {
        {"walks up", low, high, {130, 150.1f}, {4, 0}, floor, {130 + 4 * diagonal, 150.1f + 4 * diagonal}},
        {"walks down", low, high, {130, 150.1f}, {-4, 0}, floor, {130 - 4 * diagonal, 150.1f - 4 * diagonal}},
        {"stands", low, high, {130, 150.1f}, {0, 0}, floor, {130, 150.1f}},
        {"lands", low, high, {130, 155}, {0, -8}, floor, {130, 150.1f}},
        {"flies by", low, high, {130, 155}, {4, 4}, no, {}},
        {"jumps off", low, high, {130, 150.1f}, {0, 10}, no, {}},
        {"lands on the tip", low, high, {195, 203}, {0, -5}, floor, {195, 200.1f}},
        {"rests on the tip", low, high, {195, 200}, {0, 0}, floor, {195, 200}},
        {"steps off below", low, high, {82, 102.1f}, {-4, 0}, floor, {82 - 4 + 2 * (1 / diagonal - 1), 100.1f}},
        {"hits its head", low, high, {150, 110}, {0, 12}, ceiling, {150 + 2 * diagonal, 119.9f + 2 * diagonal}},
        {"hits its head under the tip", low, high, {90, 60}, {0, 12}, ceiling, {90, 69.9f}},
        {"hits its head on a level one", low, {200, 100}, {150, 65}, {4, 12}, ceiling, {154, 69.9f}},
        {"gets under it", low, high, {152, 120}, {-4, 0}, ceiling, {150, 120}},
        {"runs into the lower end", low, high, {75, 80}, {10, 0}, wall, {79.9f, 80}},
        {"runs into the upper end", low, high, {205, 180}, {-10, 0}, wall, {200.1f, 180}},
        {"runs into an upright one", low, foot, {75, 130}, {10, 0}, wall, {80, 130}},
        {"turns away from it", low, foot, {80, 130}, {-10, 0}, no, {}},
        {"stands on a level one", low, {200, 100}, {190, 104}, {4, -5}, floor, {194, 100.1f}},
    };
    for (const auto& [name, start, end, from, way, side, to] : cases) {
        for (const bool mirrored : {false, true}) {
            Ground ground(project, mirrored);
            const Slope* slope = ground.add(start, end);
            bool hitFromBelow, landed, passing = false;
            Vec2 move = ground.see(way);
            const bool hit =
                slope->checkHit(ground.see(Rect{from + way, {20, 30}}), ground.see(Rect{from, {20, 30}}), move, false,
                                false, &hitFromBelow, &landed, &passing, false, 0, walker, {});
            const std::string label = std::string(name) + (mirrored ? " in the mirror" : "");
            EXPECT_EQ(hit ? landed ? floor : hitFromBelow ? ceiling : wall : no, side) << label;
            if (!hit) continue;
            const Vec2 place = from + way + ground.see(move);
            EXPECT_NEAR(place.x, to.x, 0.001) << label;
            EXPECT_NEAR(place.y, to.y, 0.001) << label;
        }
    }
}

// Otherwise an object that is still beside a slope would count as on it.
TEST(Slopes, leaveTheFloorBesideThemToItsTiles) {
    const Project project;
    Slope::Mover walker;
    walker.hasGravity = true;
    const struct {
        const char* name;
        Vec2 from, move; // of a rectangle of 20 × 30
        bool hits;
    } cases[] = {
        {"comes to the upper end", {190, 200}, {-4, 0}, false},
        {"gets over it", {182, 200}, {-4, 0}, true},
        {"is too little over the tile to stay there", {184.4f, 200}, {-4, 0}, true},
        {"goes on from it", {190, 200}, {4, 0}, true},
        {"steps off the lower end", {82, 102.1f}, {-4, 0}, false},
        {"is still on the slope", {90, 110.1f}, {-4, 0}, true},
    };
    for (const auto& [name, from, way, hits] : cases) {
        for (const bool mirrored : {false, true}) {
            Ground ground(project, mirrored);
            const Slope* slope = ground.add({100, 100}, {200, 200});
            const auto upper = RefPtr<Tile>::adopt(new Block(ground.see(Rect(200, 168, 32, 32)), 15));
            const auto lower = RefPtr<Tile>::adopt(new Block(ground.see(Rect(68, 68, 32, 32)), 15));
            bool below, landed, passing = false;
            Vec2 move = ground.see(way);
            EXPECT_EQ(slope->checkHit(ground.see(Rect{from + way, {20, 30}}), ground.see(Rect{from, {20, 30}}), move,
                                      false, false, &below, &landed, &passing, false, 0, walker, {upper, lower}),
                      hits)
                << name << mirrored;
        }
    }
}

TEST(Slopes, letThroughObjectsThatComeFromAPassableSide) {
    const Project project;
    const struct {
        const char* name;
        Vec2 from, move; // of a rectangle of 20 × 30
        bool isPassing;  // since an earlier frame
        bool hit, passing;
    } cases[] = {
        {"rises from below", {130, 110}, {0, 12}, false, false, true},
        {"still cuts it above", {130, 140}, {0, 12}, true, false, true},
        {"is through", {130, 155}, {0, 4}, true, false, false},
        {"lands", {130, 155}, {0, -8}, false, true, false},
        {"walks by far above", {130, 190}, {4, 0}, false, false, false},
    };
    for (const auto& [name, from, way, isPassing, hits, passes] : cases) {
        for (const bool mirrored : {false, true}) {
            Ground ground(project, mirrored);
            const Slope* slope = ground.add({100, 100}, {200, 200}, false, true);
            bool below, landed, passing = false, touched = false;
            Vec2 move = ground.see(way);
            const Rect before = ground.see(Rect{from, {20, 30}}), after = ground.see(Rect{from + way, {20, 30}});
            EXPECT_EQ(slope->simpleCheckHit(after, before, move, isPassing, &touched), hits) << name << mirrored;
            EXPECT_EQ(touched, passes) << name << mirrored;
            EXPECT_EQ(slope->checkHit(after, before, move, isPassing, false, &below, &landed, &passing, false, 0,
                                      Slope::Mover(), {}),
                      hits)
                << name << mirrored;
            EXPECT_EQ(passing, passes) << name << mirrored;
        }
    }
}

TEST(Slopes, drawDownObjectsThatSlip) {
    const Project project;
    const struct {
        float way, ticks, slid; // along a slope of 45 degrees
    } cases[] = {{0, 0, 0}, {0, 1, -0.75f}, {4, 75, 2.5f}, {4, 150, 1}, {4, 900, 1}, {-4, 150, -7}};
    for (const auto& [way, ticks, slid] : cases) {
        for (const bool mirrored : {false, true}) {
            Ground ground(project, mirrored);
            const Slope* slope = ground.add({100, 100}, {200, 200});
            bool below, landed, passing = false;
            Vec2 move = ground.see(Vec2(way, 0));
            ASSERT_TRUE(slope->checkHit(ground.see(Rect{130 + way, 150.1f, 20, 30}),
                                        ground.see(Rect{130, 150.1f, 20, 30}), move, false, false, &below, &landed,
                                        &passing, true, ticks, Slope::Mover(), {}));
            EXPECT_NEAR(way + ground.see(move).x, slid * diagonal, 0.001) << way << " after " << ticks << mirrored;
            EXPECT_NEAR(move.y, slid * diagonal, 0.001) << way << " after " << ticks << mirrored;
        }
    }
}

TEST(Slopes, stopWalkersThatGoUpWhereThereIsNoRoom) {
    const Project project;
    const struct {
        const char* name;
        Rect tile;
        int walls;      // 0: a limit tile on the right
        float right;    // of an object of 20 × 30 that walks up the slope
        float expected; // the way back
    } cases[] = {
        {"fits", {150, 190, 20, 20}, 15, 155, 0},
        {"too low further up", {150, 190, 64, 20}, 15, 163, -3.2f},
        {"against the face", {150, 170, 64, 20}, 15, 153, -3.1f},
        {"a face without wall", {150, 170, 64, 20}, 13, 153, 0},
        {"the limit of the scene", {150, 90, 64, 200}, 0, 153, -3},
    };
    for (const auto& [name, area, walls, right, expected] : cases) {
        for (const bool mirrored : {false, true}) {
            Ground ground(project, mirrored);
            const Slope* slope = ground.add({100, 100}, {200, 200});
            RefPtr<Tile> tile = LimitTile::create(1, area.size);
            tile->setPosition(ground.see(area).origin);
            static_cast<LimitTile*>(tile.get())->setSide(mirrored ? LimitTile::left : LimitTile::right);
            const int seen = mirrored && walls == 13 ? 11 : walls; // left and right change places
            if (walls != 0) tile = RefPtr<Tile>::adopt(new Block(ground.see(area), seen));
            const Rect walker(right - 20, right + 0.1f, 20, 30);
            float push = 0;
            const bool stopped = slope->checkPushBackX(true, ground.see(walker), ground.see(walker), {tile},
                                                       mirrored ? -4 : 4, &push, 0.1f);
            EXPECT_EQ(stopped, expected != 0) << name << mirrored;
            EXPECT_NEAR(mirrored ? -push : push, expected, 0.001) << name << mirrored;
        }
    }
}

TEST(Slopes, meetTheAreaThatComesFirst) {
    const Project project;
    // The lower right corners of the first three areas are 5, 10 and 2 below the slope.
    const Rect front(130, 145, 20, 10), deeper(110, 120, 20, 10), higher(110, 128, 20, 10), far(300, 300, 10, 10);
    const struct {
        std::vector<Rect> areas;
        int expected;
    } cases[] = {{{far}, 0}, {{far, far}, -1}, {{far, front}, 1}, {{deeper, front}, 0}, {{higher, front}, 1}};
    for (const auto& [areas, expected] : cases) {
        for (const bool mirrored : {false, true}) {
            Ground ground(project, mirrored);
            const Slope* slope = ground.add({100, 100}, {200, 200});
            WallHitInfoGroup group;
            for (const Rect& area : areas) {
                const Rect seen = ground.see(area);
                group.addWallHitInfo(Vertex4({seen.getMinX(), seen.getMaxY()}, {seen.getMaxX(), seen.getMaxY()},
                                             {seen.getMaxX(), seen.getMinY()}, {seen.getMinX(), seen.getMinY()}));
            }
            EXPECT_EQ(slope->getCheckHitWallHitInfoId(group, {}), expected) << areas.size() << mirrored;
        }
    }
}

// --- many slopes and one walker ---

namespace {

// A walker of 32 × 40 that only meets slopes, moved frame by frame as the wall step does.
struct Walker {
    Rect area;
    float fall = 0;
    int framesOnFloor = 0;

    void step(const Ground& ground, float way) {
        fall = framesOnFloor > 1 ? 0 : fall - 0.35f; // two frames on a floor end all falling
        Slope::Mover state;
        state.hasGravity = true;
        const Rect before = area;
        const Vec2 move = ground.see(Vec2(way, fall));
        area.origin += move;

        std::vector<Slope*> slopes;
        for (Slope* slope : walk<Slope>(ground.slopes)) slopes.push_back(slope);
        std::stable_sort(slopes.begin(), slopes.end(), [&](const Slope* a, const Slope* b) {
            return getPlace(a, before, move.x) < getPlace(b, before, move.x);
        });
        bool hit = false, landed = false;
        for (const Slope* slope : slopes) {
            bool below, passing;
            Vec2 correction = move;
            hit =
                slope->checkHit(area, before, correction, false, false, &below, &landed, &passing, false, 0, state, {});
            if (hit) area.origin += correction;
            if (hit) break;
        }
        for (const Slope* slope : slopes) {
            float push;
            if (slope->checkPushBackX(false, area, before, {}, move.x, &push, 0.1f)) area.origin.x += push;
            if (slope->checkPushBackY(area, before, {}, move.y, &push, 0.1f)) area.origin.y += push;
        }
        framesOnFloor = landed ? framesOnFloor + 1 : 0;
        if (landed) fall = 0;
    }

    // The slope that holds the object comes first, then slopes that begin under it in the direction of its move.
    static float getPlace(const Slope* slope, const Rect& area, float way) {
        const float start = slope->getWorldStartPoint().x, end = slope->getWorldEndPoint().x;
        if (way == 0) return 0;
        if (area.getMinX() >= start && area.getMaxX() <= end) return -1;
        const float first = way > 0 ? start : end;
        const bool isUnder = first >= area.getMinX() && first <= area.getMaxX();
        return isUnder ? std::abs(first - (way > 0 ? area.getMaxX() : area.getMinX())) : 1000;
    }
};

float getGroundUnder(const std::vector<Vec2>& points, float left, float right) {
    float highest = -1000;
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec2 a = points[i - 1], b = points[i];
        const float from = std::max(left, a.x), to = std::min(right, b.x);
        if (from > to) continue;
        for (const float x : {from, to}) highest = std::max(highest, a.y + (b.y - a.y) * (x - a.x) / (b.x - a.x));
    }
    return highest;
}

} // namespace

TEST(Slopes, carryWalkersOverAnyGroundTheSameWayInTheMirror) {
    const Project project;
    std::mt19937 random(1);
    const auto pick = [&](int from, int to) {
        return static_cast<float>(from + static_cast<int>(random() % static_cast<unsigned int>(to - from + 1)));
    };
    for (int round = 0; round < 60; ++round) {
        std::vector<Vec2> points{{-300, 200}};
        while (points.back().x < 300) {
            const float height = pick(0, 3) == 0 ? 0 : pick(-60, 60); // some of the ground is level
            points.push_back({points.back().x + pick(20, 90), std::clamp(points.back().y + height, 60.0f, 350.0f)});
        }
        Ground ground(project), mirror(project, true);
        for (size_t i = 1; i < points.size(); ++i) {
            ground.add(points[i - 1], points[i]);
            mirror.add(points[i - 1], points[i]);
        }
        ground.join();
        mirror.join();
        Walker walker{{-200, 400, 32, 40}}, image{mirror.see(walker.area)};
        float way = 4;
        int framesInTheAir = 0;
        for (int frame = 0; frame < 400; ++frame) {
            if (frame % 50 == 0) way = pick(-6, 6);
            if (std::abs(walker.area.getMidX()) > 250) way = std::copysign(way, -walker.area.getMidX());
            walker.step(ground, way);
            image.step(mirror, way);
            const std::string label = "round " + std::to_string(round) + ", frame " + std::to_string(frame);
            ASSERT_NEAR(mirror.see(image.area).getMinX(), walker.area.getMinX(), 0.02) << label;
            ASSERT_NEAR(image.area.getMinY(), walker.area.getMinY(), 0.02) << label;
            const float under = getGroundUnder(points, walker.area.getMinX(), walker.area.getMaxX());
            ASSERT_GT(walker.area.getMinY(), under - 6) << label; // less than the way of a frame
            if (frame > 60 && walker.framesOnFloor == 0) ++framesInTheAir;
        }
        EXPECT_LT(framesInTheAir, 40) << round;
    }
}
