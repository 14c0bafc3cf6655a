#include "action/Conditions.h"
#include "Lib/walls/ObjectCollision.h"

#include <algorithm>
#include <cmath>
#include <random>

using namespace norv;
using cocos2d::Vec2;

namespace {

// Pictures of 32 × 48 that are one hit area and one attack area, in all eight directions.
std::string attackingPicture() {
    const std::string areas =
        "'timelineInfoList': " +
        listed({area(0, key(0, "0, 0, 32, 48")), area(1, key(0, "0, 0, 32, 48")), area(2, key(0, "0, 0, 32, 48"))});
    const std::string direction = boxDirection("'autoGeneration': false, " + areas);
    return boxAnimation("'motionList': " + listed({boxMotion("'directionList': " + listed({direction}))}));
}

std::string any(const std::string& others) { return with(others, "'objectType': 0, 'objectGroup': -1"); }
std::string byId(int objectId, const std::string& others = "") {
    return with(others, "'objectType': 1, 'objectId': " + std::to_string(objectId));
}

// Object 1 stands in the middle of the view. Object 2, of the same kind, is far away; object 3 is an enemy.
class Meeting : public ObjectWorld {
public:
    explicit Meeting(Vec2 enemyPlace)
        : ObjectWorld({object("'animationId': 2"), object("'animationId': 2, 'group': 1, 'hitObjectGroupBit': 1")},
                      {placed(1, 320, 240), placed(1, 5000, 5000),
                       placed(2, static_cast<int>(enemyPlace.x), static_cast<int>(enemyPlace.y))},
                      "", "'animationList': " + listed({boxAnimation(), attackingPicture()})) {}
    Object* hero() const { return at(1); }
    Object* enemy() const { return at(3); }
};

} // namespace

TEST(ConditionsOnOthers, knowDirectionsAndDistances) {
    // The enemy is 100 to the right and 100 above: its direction is 9, between the areas lie 68 and 52.
    const Meeting world({420, 140});
    const auto direction = [](const char* fields) { return std::string("'objectGroup': 1, ") + fields; };
    constexpr int nearest = 141, areas = 85; // whole numbers below the distances
    const auto distance = [](int type, int number) {
        return "'objectGroup': 1, 'distanceType': " + std::to_string(type) + ", 'distance': " + std::to_string(number);
    };
    const struct {
        const char* name;
        std::string fields;
        bool holdsForNear, holdsForArea;
    } cases[] = {
        {"an enemy anywhere", direction("'directionBit': 990"), true, true},
        {"nowhere", direction("'directionBit': 990, 'otherDirections': true"), false, false},
        {"to the upper right", direction("'directionBit': 512"), true, true},
        {"to the right or below", direction("'directionBit': 72"), false, false},
        {"not to the right", direction("'directionBit': 64, 'otherDirections': true"), true, true},
        {"where the object looks", direction("'objectDirection': true"), false, false},
        {"not where it looks", direction("'objectDirection': true, 'otherDirections': true"), true, true},
        {"no nearer than this", distance(1, areas), true, true},
        {"no nearer than this, centres", distance(1, nearest), true, false},
        {"farther away", distance(1, nearest + 1), false, false},
        {"no farther than this", distance(2, nearest + 1), true, true},
        {"no farther than this, areas", distance(2, areas + 1), false, true},
        {"nearer", distance(2, areas), false, false},
        {"by an unknown measure", distance(7, 0), false, false},
        {"another kind", "'objectType': 1, 'objectId': 2", true, true},
        {"a kind that isn't there", "'objectType': 1, 'objectId': 9", false, false},
        {"no object", "'objectType': 1, 'objectId': -1", false, false},
        {"itself", "'objectType': 1, 'objectId': -2", false, true},
    };
    world.hero()->setDispDirection(6);
    for (const auto& [name, fields, holdsForNear, holdsForArea] : cases) {
        const std::string all = any(with(fields, "'directionBit': 990"));
        EXPECT_EQ(holds(world.hero(), condition(7, "objectNear", all)), holdsForNear) << name;
        EXPECT_EQ(holds(world.hero(), condition(6, "attackAreaNear", all)), holdsForArea) << name;
    }
    world.enemy()->setDisabled(true);
    EXPECT_FALSE(holds(world.hero(), condition(6, "attackAreaNear", any("'objectGroup': 1"))))
        << "its attack areas are gone";
}

// Among many objects the search uses an index of their places.
TEST(ConditionsOnOthers, findAnObjectThatHasMovedInACrowd) {
    const Meeting world({420, 140});
    std::mt19937 random(3);
    const auto place = [&] { return Vec2(static_cast<float>(random() % 3000), static_cast<float>(random() % 2000)); };
    std::vector<Object*> crowd = {world.enemy()};
    while (crowd.size() < 40) crowd.push_back(world.create(2, place()));
    int found = 0;
    for (int i = 0; i < 200; ++i) {
        Object*& mover = crowd[random() % crowd.size()];
        if (i % 3 == 0) {
            mover->setPosition(place());
        } else if (i % 3 == 1) {
            mover->getPlayer()->setPosition(place()); // as scripts do
            mover->objectUpdateBefore(0);
        } else {
            mover->removeSelf(false, true, 0);
            mover = world.create(2, place());
        }
        float nearest = 1e9f, farthest = 0;
        for (const Object* other : crowd) {
            const float distance = world.hero()->getCenterPosition().distance(other->getCenterPosition());
            nearest = std::min(nearest, distance);
            farthest = std::max(farthest, distance);
        }
        const auto isAny = [&](int type, float distance) {
            return holds(world.hero(), condition(7, "objectNear",
                                                 "'objectGroup': 1, 'distanceType': " + std::to_string(type) +
                                                     ", 'distance': " + std::to_string(static_cast<int>(distance))));
        };
        ASSERT_TRUE(isAny(2, nearest + 1) && !isAny(2, nearest - 1) && isAny(1, farthest - 1) &&
                    !isAny(1, farthest + 1))
            << i;
        found += nearest < 300;
    }
    EXPECT_GT(found, 20);
}

TEST(ConditionsOnOthers, countDistancesOnTheScreenWhenLayersScroll) {
    const ObjectWorld world({object()}, {placed(1, 320, 240), placed(1, 320, 240, "'layerIndex': 1")});
    world.layer(2)->setPosition(0, 100); // up
    for (const int distance : {100, 101}) {
        const std::string fields = "'directionBit': 256, 'distanceType': 1, 'distance': " + std::to_string(distance);
        EXPECT_EQ(holds(world.at(1), condition(7, "objectNear", byId(-3, fields))), distance == 100);
    }
}

TEST(ConditionsOnOthers, measureFromAreaToArea) {
    const struct {
        const char* name;
        Vec2 place; // object 1 covers 32 × 48 above (320, 240)
        float degrees;
        int distance; // cut to a whole number
    } cases[] = {
        {"side by side", {420, 250}, 0, 68},
        {"one above the other", {330, 100}, 0, 92},
        {"corner to corner", {382, 332}, 0, 53},                 // 30 and 44
        {"a turned one's corner to a side", {420, 240}, 45, 72}, // 100 - 16 - 16 / √2: it turns about its feet
        {"overlapping", {340, 260}, 0, 0},
    };
    for (const auto& [name, place, degrees, distance] : cases) {
        const Meeting world(place);
        world.enemy()->setRotation(degrees);
        const auto isApart = [&](int least) {
            return holds(world.hero(), condition(6, "attackAreaNear",
                                                 any("'objectGroup': 1, 'distanceType': 1,"
                                                     "'distance': " +
                                                     std::to_string(least))));
        };
        EXPECT_TRUE(isApart(distance)) << name;
        EXPECT_FALSE(isApart(distance + 1)) << name;
    }
}

TEST(ConditionsOnOthers, knowWhereObjectsLook) {
    constexpr int no = 0, towards = 1, mutual = 2;
    const struct {
        Vec2 enemyPlace;
        int facing, enemyFacing;
        int looks;
    } cases[] = {
        {{400, 240}, 6, 4, mutual}, {{400, 240}, 6, 6, towards}, {{400, 240}, 4, 4, no},
        {{320, 100}, 8, 2, mutual}, {{240, 320}, 1, 9, mutual},  {{240, 320}, 9, 1, no},
    };
    for (const auto& [place, facing, enemyFacing, looks] : cases) {
        const Meeting world(place);
        world.hero()->setDispDirection(facing);
        world.enemy()->setDispDirection(enemyFacing);
        const std::string label = std::to_string(facing) + " and " + std::to_string(enemyFacing);
        EXPECT_EQ(holds(world.hero(), condition(9, "objectFacing", byId(2))), looks != no) << label;
        EXPECT_EQ(holds(world.hero(), condition(8, "objectFacingEachOther", byId(2))), looks == mutual) << label;
        const auto enemyLooks = [&](const std::string& fields) {
            return holds(world.hero(), condition(11, "objectFacingDirection", byId(2, fields)));
        };
        EXPECT_TRUE(enemyLooks("'directionBit': " + std::to_string(1 << enemyFacing))) << label;
        EXPECT_EQ(enemyLooks("'objectDirection': true"), facing == enemyFacing) << label;
    }
    const Meeting world({400, 240});
    world.enemy()->setDispDirection(0);
    EXPECT_TRUE(holds(world.hero(), condition(11, "objectFacingDirection", byId(2, "'directionBit': 64"))))
        << "straight ahead, as its picture shows all directions";
}

TEST(ConditionsOnOthers, knowObjectsOutOfView) {
    const Meeting world({400, 240});
    const auto isUnseen = [&](int objectId, const char* others = "'distanceFlag': false") {
        return holds(world.hero(),
                     condition(13, "cameraOutOfRange", with(others, "'objectId': " + std::to_string(objectId))));
    };
    EXPECT_FALSE(isUnseen(-2));
    EXPECT_FALSE(isUnseen(2));
    EXPECT_TRUE(isUnseen(1)) << "the other one of its kind";
    EXPECT_FALSE(isUnseen(-3));
    world.enemy()->setPosition(640 + 100, 240);
    EXPECT_TRUE(isUnseen(-3));
    EXPECT_TRUE(isUnseen(2, "'distanceFlag': true, 'distance': 80"));
    EXPECT_FALSE(isUnseen(2, "'distanceFlag': true, 'distance': 90"));
    for (const int missing : {-1, 0, 9}) EXPECT_FALSE(isUnseen(missing)) << missing;
}

TEST(ConditionsOnOthers, knowHitsBetweenObjects) {
    const Meeting world({400, 240});
    Object *hero = world.hero(), *enemy = world.enemy();
    const struct {
        const char* name;
        std::string fields;
        bool holds;
    } attacks[] = {
        {"from the right", "'wallBit': 4", true},
        {"from the left", "'wallBit': 2", false},
        {"by an item", "'wallBit': 15, 'objectGroup': 2", false},
        {"with the attribute", "'wallBit': 15, 'attributeType': 1, 'attributePresetId': 5", true},
        {"with another one", "'wallBit': 15, 'attributeType': 1, 'attributePresetId': 6", false},
        {"without it", "'wallBit': 15, 'attributeType': 2, 'attributeValue': 5, 'attributeEqual': false", false},
        {"by value", "'wallBit': 15, 'attributeType': 2, 'attributeValue': 5, 'attributeEqual': true", true},
    };
    enemy->getPlayObjectData()->setAttackAttribute(5);
    hero->getCollisionHitAttackList().push_back({enemy, 4});
    for (const auto& [name, fields, expected] : attacks) {
        EXPECT_EQ(holds(hero, condition(5, "attackAreaTouched", any(fields))), expected) << name;
    }
    enemy->getPlayObjectData()->setHitObjectGroupBit(2);
    EXPECT_FALSE(holds(hero, condition(5, "attackAreaTouched", any("'wallBit': 4")))) << "it doesn't hurt players";

    hero->getCollisionAttackHitList().push_back({enemy, 4});
    EXPECT_TRUE(holds(hero, condition(25, "objectHit", byId(2, "'wallBit': 4"))));
    EXPECT_FALSE(holds(hero, condition(25, "objectHit", byId(1, "'wallBit': 4"))));
    EXPECT_FALSE(holds(hero, condition(25, "objectHit", byId(2, "'wallBit': 3"))));
    hero->setDisabled(true);
    EXPECT_FALSE(holds(hero, condition(25, "objectHit", byId(2, "'wallBit': 4")))) << "no attack area by now";
}

TEST(ConditionsOnOthers, knowDefeatedObjects) {
    const Meeting world({400, 240});
    const auto isZero = [&](int objectId) {
        return holds(world.hero(), condition(12, "hpZero", "'objectId': " + std::to_string(objectId)));
    };
    EXPECT_FALSE(isZero(-2) || isZero(-3) || isZero(2) || isZero(-1));
    EXPECT_TRUE(isZero(9)) << "there is none";
    world.enemy()->getPlayObjectData()->setHp(0);
    EXPECT_TRUE(isZero(2));
    EXPECT_FALSE(isZero(-3)) << "one is left";
    world.at(2)->removeSelf(false, false, 0);
    EXPECT_TRUE(isZero(-3));
}

TEST(ConditionsOnOthers, knowLocksBetweenObjects) {
    const Meeting world({400, 240});
    const auto isLocked = [&](int locking, const std::string& locked) {
        return holds(world.hero(),
                     condition(14, "locked", "'lockingObjectId': " + std::to_string(locking) + ", " + locked));
    };
    const std::string anybody = "'lockedObjectType': 0, 'lockedObjectGroup': -1";
    const std::string itself = "'lockedObjectType': 1, 'lockedObjectId': -2";
    const std::string another = "'lockedObjectType': 1, 'lockedObjectId': -3";
    EXPECT_FALSE(isLocked(-2, anybody));
    world.at(2)->getPlayObjectData()->addLocking(1);
    EXPECT_TRUE(isLocked(-2, anybody) && isLocked(-2, another) && isLocked(1, another));
    EXPECT_FALSE(isLocked(-2, itself) || isLocked(-3, anybody) || isLocked(2, anybody) || isLocked(-1, anybody));
    world.at(2)->getPlayObjectData()->removeLocking(1);
    world.hero()->getPlayObjectData()->addLocking(3);
    EXPECT_TRUE(isLocked(2, itself) && isLocked(-3, itself));
    EXPECT_FALSE(isLocked(-2, anybody) || isLocked(2, another));
}

TEST(ConditionsOnOthers, knowActionsByName) {
    const std::string walk = action("'name': 'walk'"), rest = action("'name': 'rest'");
    ObjectWorld world(
        {object("'actionList': " + listed({walk, rest})), object("'actionList': " + listed({rest, walk}))},
        {placed(1, 0, 0), placed(2, 0, 0)});
    Object *hero = world.at(1), *enemy = world.at(2); // walks, rests
    hero->addChildObject(enemy, {}, -1);
    enemy->getPlayObjectData()->addLocking(1);
    const auto runs = [](const Object* asked, int objectId, int actionObjectId, int actionId, bool others = false) {
        return holds(asked, condition(20, "objectActionChanged",
                                      "'objectId': " + std::to_string(objectId) + ", 'actionObjectId': " +
                                          std::to_string(actionObjectId) + ", 'actionId': " + std::to_string(actionId) +
                                          ", 'otherActions': " + (others ? "true" : "false")));
    };
    EXPECT_TRUE(runs(hero, -2, -1, 1) && runs(hero, 2, -1, 1));
    EXPECT_FALSE(runs(hero, -2, -1, 2) || runs(hero, 2, -1, 2));
    for (const int related : {-4, -5}) {
        EXPECT_TRUE(runs(hero, related, 1, 2)) << "another definition's action of that name: " << related;
        EXPECT_FALSE(runs(hero, related, 1, 1)) << related;
    }
    EXPECT_TRUE(runs(enemy, -7, 2, 2));
    EXPECT_FALSE(runs(hero, -7, 2, 2)) << "it has no parent";
    EXPECT_TRUE(runs(hero, 2, -1, 77, true)) << "every action is another than one that doesn't exist";
    EXPECT_FALSE(runs(hero, 2, -1, 77));
}
