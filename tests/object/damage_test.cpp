#include "action/Commands.h"
#include "Lib/animation/Player.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/ObjectDamaged.h"
#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/object/ObjectRecord.h"
#include "Lib/object/ObjectVisible.h"
#include "object/World.h"
#include "script/ScriptingCore.h"
#include "Sounds.h"

#include <limits>

using namespace norv;

namespace {

std::string fighter(const std::string& members = "") {
    return object(with(members, "'hp': 100, 'maxHp': 100, 'minAttack': 10, 'maxAttack': 10, 'initialDamageRate': 100"));
}

// A damaged setting that always applies.
std::string answer(const std::string& members) {
    return with(members, "'systemSwitchId': -1, 'damagedRateFlag': true");
}
std::string answering(std::initializer_list<std::string> settings) {
    return "'damagedSettingFlag': true, 'damagedSettingList': " + listed(settings);
}

// Object 1 is hurt by object 2.
struct Fight {
    explicit Fight(const std::string& victimMembers, const std::string& attackerMembers = "")
        : world({fighter(victimMembers), fighter(attackerMembers)}, {placed(1, 0, 0), placed(2, 0, 0)}, "",
                sounds("seList", {1})),
          victim(world.at(1)), attacker(world.at(2)) {}

    double hit() {
        const double before = hp();
        victim->damaged(attacker, nullptr);
        return before - hp();
    }
    double hp() const { return ObjectWorld::variable(victim, data::ObjectVariableHp); }

    ObjectWorld world;
    Object* const victim;
    Object* const attacker;
};

} // namespace

TEST(Damage, isTheAttackTimesAllRatesThatApply) {
    const struct {
        const char* name;
        std::string victim, attacker;
        double damage;
    } cases[] = {
        {"the plain attack", "", "", 10},
        {"half of it", "'initialDamageRate': 50", "", 5},
        {"a certain critical hit", "", "'critical': true, 'criticalIncidence': 100, 'criticalRatio': 300", 30},
        {"no critical hits", "", "'critical': false, 'criticalIncidence': 100, 'criticalRatio': 300", 10},
        {"every setting deals its own", answering({answer("'damagedRate': 50"), answer("'damagedRate': 150")}), "", 20},
        {"a setting's own chance of a critical hit", answering({answer("'damagedRate': 100, 'critical': true")}),
         "'critical': true, 'criticalIncidence': 100, 'criticalRatio': 300", 10},
        {"a setting without rate", answering({"'systemSwitchId': -1"}), "", 0},
        {"its switch is missing, so none applies", answering({answer("'damagedRate': 50, 'systemSwitchId': 99")}), "",
         10},
    };
    for (const auto& [name, victim, attacker, damage] : cases) {
        Fight fight(victim, attacker);
        EXPECT_DOUBLE_EQ(fight.hit(), damage) << name;
    }
}

TEST(Damage, comesOnlyFromAttacksOfTheRightAttribute) {
    const struct {
        const char* setting;
        int attribute;
        bool applies;
    } cases[] = {
        {"'attributeType': 0", 3, true},
        {"'attributeType': 1, 'attributePresetId': 3", 3, true},
        {"'attributeType': 1, 'attributePresetId': 3", 4, false},
        {"'attributeType': 2, 'attributeValue': 3, 'attributeEqual': true", 3, true},
        {"'attributeType': 2, 'attributeValue': 3, 'attributeEqual': false", 3, false},
        {"'attributeType': 2, 'attributeValue': 3, 'attributeEqual': false", 4, true},
        {"'attributeType': 7", 3, false},
    };
    for (const auto& [setting, attribute, applies] : cases) {
        Fight fight(answering({answer(std::string("'damagedRate': 200, ") + setting)}));
        fight.attacker->getPlayObjectData()->setAttackAttribute(attribute);
        EXPECT_DOUBLE_EQ(fight.hit(), applies ? 20 : 10) << setting << ": " << attribute;
    }
}

TEST(Damage, staysWithinItsSpread) {
    Fight fight("'damageVariationValue': 150", "'minAttack': 0, 'maxAttack': 3");
    double most = 0;
    for (int i = 0; i < 3000; ++i) {
        fight.victim->getPlayObjectData()->setHp(100);
        const double damage = fight.hit();
        ASSERT_TRUE(damage >= 0 && damage < 3 * 2.5) << damage;
        most = std::max(most, damage);
    }
    EXPECT_GT(most, 7) << "the ratio goes from 0 to 250 percent";
}

TEST(Damage, survivesAbsurdAttacks) {
    Fight fight("", "'minAttack': 0, 'maxAttack': 2000000000");
    for (int i = 0; i < 100; ++i) {
        fight.victim->getPlayObjectData()->setHp(100);
        ASSERT_GE(fight.hit(), 0) << "it heals";
    }
    fight.victim->getPlayObjectData()->setHp(100);
    fight.victim->getPlayObjectData()->setSystemVariableData(data::ObjectVariableDamageRatio,
                                                             std::numeric_limits<double>::quiet_NaN());
    EXPECT_EQ(fight.hit(), 0);
}

TEST(Damage, isComputedByScriptsAndNoneWhenTheyFail) {
    const std::string settings = answering({"'systemSwitchId': -1, 'damagedScript': 'x', 'playSe': true, 'seId': 1"});
    const struct {
        const char* function;
        double damage;
    } cases[] = {{"{ return objectId * 100 + damagedId * 50; }", 15},
                 {"{ return 2.5; }", 0.25},
                 {"{ return 'much'; }", 0},
                 {"{ throw 1; }", 0}};
    for (const auto& [function, damage] : cases) {
        Fight fight(settings);
        cocos2d::ScriptingCore* core = cocos2d::ScriptingCore::getInstance();
        core->start();
        core->evalString("var Norv = {scriptFunctions: {execObjectDamaged: function(objectId, damagedId) " +
                         std::string(function) + "}}");
        takeStartedSounds();
        EXPECT_DOUBLE_EQ(fight.hit(), damage) << function;
        EXPECT_EQ(takeStartedSounds(), 1);
    }
}

TEST(Damage, goesUpToParentsThatTakeIt) {
    const struct {
        const char* name;
        bool takesOverRate;
        double damage;
    } cases[] = {{"by the parent's ratio and setting", false, 10 * 0.5 * 0.1},
                 {"by the child's ratio alone", true, 20}};
    for (const auto& [name, takesOverRate, damage] : cases) {
        const std::string child =
            std::string("'childDamageType': 1, 'takeOverDamageRateToParent': ") + (takesOverRate ? "true" : "false");
        ObjectWorld world({fighter(child + ", 'initialDamageRate': 200"), fighter(child + ", 'initialDamageRate': 700"),
                           fighter("'initialDamageRate': 50, " + answering({answer("'damagedRate': 10")})), fighter()},
                          {placed(1, 0, 0), placed(2, 0, 0), placed(3, 0, 0), placed(4, 0, 0)});
        world.at(2)->addChildObject(world.at(1), {}, -1);
        world.at(3)->addChildObject(world.at(2), {}, -1);
        world.at(1)->damaged(world.at(4), nullptr);
        EXPECT_DOUBLE_EQ(100 - world.variable(world.at(3), data::ObjectVariableHp), damage) << name;
        EXPECT_EQ(world.variable(world.at(1), data::ObjectVariableHp), 100);
    }
}

TEST(CriticalDamage, isMarkedForThreeFrames) {
    Fight fight("", "'critical': true, 'criticalIncidence': 100, 'criticalRatio': 300");
    const auto isMarked = [&] {
        return fight.victim->getPlayObjectData()->getSwitchData(data::ObjectSwitchCriticalDamaged)->getValue();
    };
    fight.hit();
    EXPECT_TRUE(isMarked());
    fight.world.frames(10);
    EXPECT_FALSE(isMarked());
}

TEST(DamagedSettings, blinkAndFilterForTheirTime) {
    Fight fight(answering({answer("'damagedRate': 10, 'duration300': 30, 'wink': true, 'winkInterval300': 10,"
                                  "'filterEffectFlag': true, 'filterEffect': {'effectType': 3, 'sepia': 40}")}));
    fight.hit();
    const auto sepia = [&] { return fight.victim->getPlayer()->getShader(Shader::ColorSepia); };
    ASSERT_TRUE(sepia());
    EXPECT_FLOAT_EQ(sepia()->getValue()->getNextValue(), 0.4f);
    std::string seen;
    for (int i = 0; i < 9; ++i) {
        fight.world.frames(1);
        seen += fight.victim->isVisible() ? 'o' : '.';
    }
    EXPECT_EQ(seen, "o.o.o.ooo");
    EXPECT_FALSE(sepia());
}

// The command's filter has the strength 1, that of the invincible time 2 and that of the hit 3.
TEST(Filters, ofOneKindAreSeenOneAfterTheOther) {
    const struct {
        const char *name, *filter;
        int unit; // of the strength
        float (*getStrength)(const Object*);
    } cases[] = {
        {"shaders", "'effectType': 10, 'transparency': ", 10,
         [](const Object* object) {
             const Shader* shader = object->getPlayer()->getShader(Shader::Transparency);
             return shader ? shader->getStrength() * 10 : 0;
         }},
        {"blinking", "'effectType': 11, 'blinkInterval300': ", 30,
         [](const Object* object) { return object->getObjectVisible()->getBlink(ofHit).interval * 10; }},
    };
    for (const auto& [name, filter, unit, getStrength] : cases) {
        SCOPED_TRACE(name);
        const auto lasting = [&](int strength, int ticks) {
            return "'systemSwitchId': -1, 'duration300': " + std::to_string(ticks) +
                   ", 'filterEffectFlag': true, 'filterEffect': {" + filter + std::to_string(strength * unit) + "}";
        };
        Fight fight(answering({lasting(3, 30)}) +
                    ", 'invincibleSettingFlag': true, 'invincibleSettingList': " + listed({lasting(2, 60)}));
        std::string seen;
        const auto look = [&](const Object* object, int frames) {
            for (int i = 0; i < frames; ++i) {
                fight.world.frames(1);
                const char strength = static_cast<char>('0' + std::lround(getStrength(object)));
                if (seen.empty() || seen.back() != strength) seen += strength;
            }
        };
        run(fight.victim, command(17, "objectFilterEffect", filter + std::to_string(unit)));
        look(fight.victim, 1);
        fight.victim->getObjectVisible()->getObjectDamageInvincible()->start(true);
        fight.hit();
        look(fight.victim, 3);
        fight.victim->playAction(-1, -1, -1); // shows the command's filter anew
        look(fight.victim, 7);
        EXPECT_EQ(seen, "132");

        Object* next = fight.world.create(1, {});
        ObjectRenewal renewal(Renewal::door);
        const ObjectRecord record = takeRecord(fight.victim, Renewal::door);
        renewal.add(next, record);
        renewal.give();
        look(next, 10);
        EXPECT_EQ(seen, "1321") << "also after a door";
    }
}

TEST(HitStop, reachesEachRelativeOnce) {
    const std::string settings = answering({answer("'dioGameSpeed': 25, 'dioEffectDuration': 0.1, 'dioReceiving': true,"
                                                   "'dioRecvParent': true, 'dioRecvChild': false, 'dioDealing': true,"
                                                   "'dioDealParent': false, 'dioDealChild': true")});
    ObjectWorld world({fighter(settings), fighter()}, {placed(1, 0, 0), placed(2, 0, 0), placed(2, 0, 0),
                                                       placed(2, 0, 0), placed(2, 0, 0), placed(2, 0, 0)});
    Object *victim = world.at(1), *parent = world.at(2), *child = world.at(3);
    Object *attacker = world.at(4), *attackersParent = world.at(5), *attackersChild = world.at(6);
    parent->addChildObject(victim, {}, -1);
    victim->addChildObject(child, {}, -1);
    attackersParent->addChildObject(attacker, {}, -1);
    attacker->addChildObject(attackersChild, {}, -1);
    parent->setDioExecuting(true);
    parent->setDioGameSpeed(0.5f);
    victim->damaged(attacker, nullptr);
    EXPECT_EQ(victim->getDioGameSpeed(), 0.25f);
    EXPECT_EQ(parent->getDioGameSpeed(), 0.5f) << "it keeps the one that it is in";
    EXPECT_FALSE(child->getDioExecuting());
    EXPECT_TRUE(attacker->getDioExecuting() && attackersChild->getDioExecuting());
    EXPECT_FALSE(attackersParent->getDioExecuting());
}
