#include "action/Conditions.h"
#include "data/PlaySwitchData.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/walls/ObjectCollision.h"
#include "object/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;
using testing::ElementsAre;
using testing::FieldsAre;

namespace {

// A sword of 20 × 10 on the right of a body of 32 × 48, 20 above the feet.
const std::string fencer = boxAnimation(
    "'motionList': " +
    listed({boxMotion("'directionList': " +
                      listed({boxDirection("'timelineInfoList': " +
                                           listed({area(0, key(0, "0, 0, 32, 48")), area(1, key(0, "0, 0, 32, 48")),
                                                   area(2, key(0, "32, 18, 20, 10"))}))}))}));

struct Fight : ObjectWorld {
    Fight()
        : ObjectWorld({object("'animationId': 2, 'hitObjectGroupBit': 2, 'minAttack': 10, 'maxAttack': 10,"
                              "'initialDamageRate': 100"),
                       object("'group': 1, 'initialDamageRate': 100, 'invincibleOnDamaged': true,"
                              "'invincibleDuration300': 60"),
                       object("'group': 2")},
                      {}, "", "'animationList': " + listed({boxAnimation(), fencer})),
          attacker(create(1, {100, 300})) {}
    Object* const attacker;
};

} // namespace

TEST(Hits, tellBothAndHurtTheVictimOnce) {
    Fight fight;
    Object* victim = fight.create(2, {150, 300});
    fight.frames(1);
    EXPECT_THAT(fight.attacker->getCollisionAttackHitList(), ElementsAre(FieldsAre(victim, 4)));
    EXPECT_THAT(victim->getCollisionHitAttackList(), ElementsAre(FieldsAre(fight.attacker, 2)));
    EXPECT_THAT(victim->getAttackerObjectInstanceIdList(), ElementsAre(fight.attacker->getInstanceId()));
    EXPECT_TRUE(fight.attacker->getHitThisFrame());
    const double hp = Fight::variable(victim, 2);
    EXPECT_LT(hp, 100);

    fight.frames(1); // the victim can't be hurt for a while, but is still touched
    EXPECT_EQ(Fight::variable(victim, 2), hp);
    EXPECT_TRUE(fight.attacker->getCollisionAttackHitList().empty());
    EXPECT_THAT(fight.attacker->getAttackObjectList(), ElementsAre(victim));
    EXPECT_FALSE(fight.attacker->getHitThisFrame());
}

// Both objects stand still for a tenth of a second: by a hit stop, or because they wait for a picture. The victim gets
// to another layer meanwhile.
TEST(Hits, leadOnAfterTheyHaveStoppedTheTime) {
    const auto leadsOn = [](const std::string& touched) {
        return "'actionList': " + listed({action(), action()}) +
               ", 'actionLinkList': " + listed({actionLink(1, 2, "'linkConditionList': " + listed({touched}))});
    };
    const std::string anybody = "'wallBit': 15, 'objectType': 0, 'objectGroup': -1";
    const std::string stop = "'damagedSettingFlag': true, 'damagedSettingList': " +
                             listed({"'systemSwitchId': -1, 'damagedRateFlag': true, 'damagedRate': 100,"
                                     "'dioGameSpeed': 0, 'dioEffectDuration': 0.1, 'dioReceiving': true,"
                                     "'dioDealing': true"});
    const struct {
        const char *name, *invincible;
        bool waits;
    } cases[] = {{"a hit stop", "false", false},
                 {"a hit stop, then invincible", "true", false},
                 {"a wait", "false", true},
                 {"a wait, then invincible", "true", true}};
    for (const auto& [name, invincible, waits] : cases) {
        SCOPED_TRACE(name);
        ObjectWorld world({object("'animationId': 2, 'hitObjectGroupBit': 2, 'minAttack': 10, 'maxAttack': 10, " +
                                  leadsOn(condition(25, "objectHit", anybody))),
                           object("'group': 1, 'initialDamageRate': 100, 'invincibleDuration300': 60,"
                                  "'invincibleOnDamaged': " +
                                  std::string(invincible) + ", " + (waits ? "" : stop + ", ") +
                                  leadsOn(condition(5, "attackAreaTouched", anybody)))},
                          {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
        Object *attacker = world.create(1, {100, 300}), *victim = world.create(2, {150, 300});
        world.frames(1);
        for (Object* object : {attacker, victim}) object->setWaitDuration300(waits ? 30 : 0);
        world.frames(5);
        EXPECT_EQ(attacker->getCurrentObjectAction()->getId(), 1);
        EXPECT_EQ(victim->getCurrentObjectAction()->getId(), 1);
        EXPECT_THAT(victim->getCollisionHitAttackList(), ElementsAre(FieldsAre(attacker, 2)));
        EXPECT_THAT(victim->getAttackerObjectInstanceIdList(), ElementsAre(attacker->getInstanceId()));
        EXPECT_EQ(Fight::variable(victim, 2), 90) << "it is one blow";
        world.layer(2)->takeObjectOver(victim);
        world.frames(6);
        EXPECT_EQ(attacker->getCurrentObjectAction()->getId(), 2);
        EXPECT_EQ(victim->getCurrentObjectAction()->getId(), 2);
    }
}

// A shot that is made at its target ends with its first hit. Its links rest in its first frame and behind the beginning
// of a wait.
TEST(Hits, areOneBlowUntilTheyHaveLedOn) {
    const std::string hit = condition(25, "objectHit", "'wallBit': 15, 'objectType': 0, 'objectGroup': -1");
    for (const std::string& first : {std::string(), wait(300)}) {
        const std::string life = first.empty() ? action() : action(commands({first}));
        ObjectWorld world(
            {object("'animationId': 2, 'hitObjectGroupBit': 2, 'minAttack': 10, 'maxAttack': 10, 'actionList': " +
                    listed({life, action(commands({command(10)}))}) + ", 'actionLinkList': " +
                    listed({actionLink(1, 2, "'changeConditionType': 0, 'linkConditionList': " + listed({hit}))})),
             object("'group': 1, 'initialDamageRate': 100")},
            {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
        const Object* victim = world.create(2, {150, 300});
        world.create(1, {100, 300});
        world.frames(6);
        EXPECT_EQ(world.layer()->getObjectList()->count(), 1) << first;
        EXPECT_EQ(Fight::variable(victim, 2), 90) << first;
    }
}

// The sparks of a saw lead back to it at once.
TEST(Hits, goOnWhileEachLeadsToAnActionThatDoesNotWaitForThem) {
    const std::string hit = condition(25, "objectHit", "'wallBit': 15, 'objectType': 0, 'objectGroup': -1");
    ObjectWorld world(
        {object("'animationId': 2, 'hitObjectGroupBit': 2, 'minAttack': 1, 'maxAttack': 1, 'actionList': " +
                listed({action(), action()}) + ", 'actionLinkList': " +
                listed({actionLink(1, 2, "'changeConditionType': 0, 'linkConditionList': " + listed({hit})),
                        actionLink(2, 1, "'changeConditionType': 3")})),
         object("'group': 1, 'initialDamageRate': 100")},
        {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
    const Object* victim = world.create(2, {150, 300});
    world.create(1, {100, 300});
    world.frames(5);
    const double before = Fight::variable(victim, 2);
    world.frames(10);
    EXPECT_EQ(Fight::variable(victim, 2), before - 10);
}

// A shot and its victim turn into explosions, one before the other.
TEST(Hits, leadOnAfterTheOtherHasTurnedIntoAnother) {
    const auto explodesAt = [](const std::string& touched) {
        return ", 'actionList': " +
               listed({action(), action(commands({command(3, "objectChange", "'objectId': 3, 'probability': 100")}))}) +
               ", 'actionLinkList': " +
               listed({actionLink(1, 2, "'changeConditionType': 0, 'linkConditionList': " + listed({touched}))});
    };
    const auto by = [](int definition) {
        return "'wallBit': 15, 'objectType': 1, 'objectId': " + std::to_string(definition);
    };
    for (const bool isShotFirst : {true, false}) {
        ObjectWorld world(
            {object("'animationId': 2, 'hitObjectGroupBit': 2" + explodesAt(condition(25, "objectHit", by(2)))),
             object("'group': 1" + explodesAt(condition(5, "attackAreaTouched", by(1)))), object("'group': 2")},
            {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
        const auto count = [&world](int definition) {
            return world.scene->getObjectAll(definition, norv::Scene::allLayers, -1)->count();
        };
        if (isShotFirst) world.create(1, {100, 300});
        world.create(2, {150, 300});
        if (!isShotFirst) world.create(1, {100, 300});
        world.frames(3);
        EXPECT_EQ(count(1), 0) << isShotFirst;
        EXPECT_EQ(count(2), 0) << isShotFirst;
        EXPECT_EQ(count(3), 2) << isShotFirst;
    }
}

// The attacker is gone at once, like a shot. Another object plays the action in which the victim looks at its hits.
TEST(Hits, leadOnFromAnActionThatIsPlayedInTheirFrame) {
    const std::string touched = condition(5, "attackAreaTouched", "'wallBit': 15, 'objectType': 0, 'objectGroup': -1");
    ObjectWorld world(
        {object("'animationId': 2, 'hitObjectGroupBit': 2"),
         object("'group': 1, 'actionList': " + listed({action(), action(), action()}) + ", 'actionLinkList': " +
                listed({actionLink(2, 3, "'changeConditionType': 0, 'linkConditionList': " + listed({touched}))}))},
        {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
    Object *attacker = world.create(1, {100, 300}), *victim = world.create(2, {150, 300});
    world.frames(1);
    attacker->setDisabled(true);
    victim->playAction(2, 6, -1);
    world.frames(2);
    EXPECT_EQ(victim->getCurrentObjectAction()->getId(), 3);
}

TEST(Hits, reachAHairFartherThanTheAttackArea) {
    const struct {
        const char* name;
        int definition;
        float x; // the sword ends at 136
        bool touches;
    } cases[] = {{"edge to edge", 2, 152, true},
                 {"within the margin", 2, 152.5f, true},
                 {"beyond it", 2, 152.7f, false},
                 {"of another group", 3, 150, false}};
    for (const auto& [name, definition, x, touches] : cases) {
        Fight fight;
        fight.create(definition, {x, 300});
        fight.frames(1);
        EXPECT_EQ(!fight.attacker->getAttackObjectList().empty(), touches) << name;
    }
}

TEST(Hits, areKnownToTheAttackerWhenTheVictimVanishes) {
    const std::string hit = condition(25, "objectHit", "'wallBit': 15, 'objectType': 0, 'objectGroup': -1");
    const std::string hpZero = condition(12, "hpZero", "'objectId': -2");
    const std::string mortal =
        object("'group': 1, 'disappearWhenHp0': true, 'hp': 1, 'maxHp': 1, 'initialDamageRate': 100, 'actionList': " +
               listed({action(), action()}) + ", 'actionLinkList': " +
               listed({actionLink(1, 2, "'changeConditionType': 0, 'linkConditionList': " + listed({hpZero}))}));
    ObjectWorld world(
        {object("'animationId': 2, 'hitObjectGroupBit': 2, 'minAttack': 10, 'maxAttack': 10, 'actionList': " +
                listed({action(), action()}) +
                ", 'actionLinkList': " + listed({actionLink(1, 2, "'linkConditionList': " + listed({hit}))})),
         mortal},
        {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
    const Object* attacker = world.create(1, {100, 300});
    const cocos2d::RefPtr<Object> victim = world.create(2, {150, 300});
    world.frames(1);
    const Object* late = world.create(1, {100, 300});
    world.frames(1);
    EXPECT_TRUE(late->getCollisionAttackHitList().empty()) << "it would be used up by an enemy that is dead";
    world.frames(1);
    EXPECT_EQ(world.layer()->getObjectList()->count(), 2);
    EXPECT_EQ(attacker->getCurrentObjectAction()->getId(), 2);
    EXPECT_EQ(victim->getCurrentObjectAction()->getId(), 1) << "its own links never see that its HP are gone";
}

// An attack of 20 × 10 passes a body of 32 × 48 in one frame.
TEST(Hits, meetObjectsOnAFastWay) {
    const struct {
        const char* name;
        float speed; // units in a sixtieth of a second
        int gameSpeed;
        bool isThirtyFrames;
        bool pushedByObjects;
    } cases[] = {{"30 frames a second", 40, 100, true, true},
                 {"the same for objects that nothing pushes", 40, 100, true, false},
                 {"fourfold speed", 30, 400, false, true},
                 {"both", 30, 400, true, true}};
    for (const auto& [name, speed, gameSpeed, isThirtyFrames, isPushed] : cases) {
        for (const float start : {100.0f, 110.0f, 120.0f, 130.0f}) {
            SCOPED_TRACE(testing::Message() << name << " from " << start);
            ObjectWorld world(
                {object(
                     "'animationId': 2, 'hitObjectGroupBit': 2, 'minAttack': 10, 'maxAttack': 10, 'horizontalMove': " +
                     std::to_string(speed) + ", 'pushedbackByObject': " + (isPushed ? "true" : "false")),
                 object("'group': 1, 'initialDamageRate': 100")},
                {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
            GameManager::getInstance()->setFrameProgressScale(isThirtyFrames ? 2 : 1);
            Object* attacker = world.create(1, {start, 300});
            const Object* victim = world.create(2, {400, 300});
            run(attacker, command(33, "gameSpeedChange",
                                  "'targetObject': true, 'targettingType': 0, 'targetObjectGroup': 0,"
                                  "'durationUnlimited': true, 'gameSpeed': " +
                                      std::to_string(gameSpeed)));
            attacker->getObjectMovement()->setDirection({1, 0});
            world.frames(12, isThirtyFrames ? 1 / 30.0f : 1 / 60.0f);
            EXPECT_GT(attacker->getPosition().x, 460);
            EXPECT_LT(Fight::variable(victim, 2), 100);
            GameManager::getInstance()->setFrameProgressScale(1);
        }
    }
}

// In a frame with two wall passes the attack counts half-way, too.
TEST(Hits, meetObjectsThatArePassedInOneFrame) {
    Fight fight;
    Object* victim = fight.create(2, {150, 300});
    fight.frames(1);
    fight.attacker->setPosition(220, 300);
    for (const bool hasPassed : {false, true}) {
        fight.attacker->clearCollision();
        fight.attacker->setPassedFrameCount(hasPassed ? fight.attacker->getFrameCount() : -1);
        fight.attacker->setPassedFramePosition({100, 300});
        fight.attacker->getObjectCollision()->getHitObjectList().push_back(victim);
        fight.attacker->updateCollision();
        EXPECT_EQ(!fight.attacker->getAttackObjectList().empty(), hasPassed);
    }
}

TEST(Hits, forgetObjectsThatTheyRemoved) {
    for (const bool victimGoes : {true, false}) {
        ObjectWorld world({object("'animationId': 2, 'hitObjectGroupBit': 2, 'critical': true,"
                                  "'criticalIncidence': 100"),
                           object("'group': 1")},
                          {}, "", "'animationList': " + listed({boxAnimation(), fencer}));
        Object *attacker = world.create(1, {100, 300}), *victim = world.create(2, {150, 300});
        Object* goes = victimGoes ? victim : attacker;
        Object* stays = victimGoes ? attacker : victim;
        data::PlaySwitchData* hurt = victim->getPlayObjectData()->getSwitchData(data::ObjectSwitchCriticalDamaged);
        hurt->registerChangeCallback([goes](int, bool, void*) { goes->removeSelf(false, false, 0); }, nullptr);
        world.frames(1);
        ASSERT_EQ(world.layer()->getObjectList()->count(), 1);
        EXPECT_TRUE(stays->getAttackObjectList().empty());
        world.frames(1); // in which links still see the hit
        EXPECT_TRUE(stays->getCollisionAttackHitList().empty());
        EXPECT_TRUE(stays->getCollisionHitAttackList().empty());
    }
}
