#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/object/ObjectInvincible.h"
#include "Lib/object/ObjectVisible.h"
#include "object/World.h"
#include "Sounds.h"

using namespace norv;

namespace {

struct Hero {
    explicit Hero(const std::string& members, const std::string& projectMembers = sounds("bgmList", {3, 7}))
        : world({object(members)}, {placed(1, 0, 0)}, "", projectMembers), hero(world.at(1)),
          visible(hero->getObjectVisible()), invincible(visible->getObjectDamageInvincible()),
          data(hero->getPlayObjectData()->getSwitchData(data::ObjectSwitchInvincible)) {}

    // Runs some frames and notes for each whether the object is seen.
    std::string look(int frames) {
        std::string seen;
        for (int i = 0; i < frames; ++i) {
            world.frames(1);
            seen += hero->isVisible() ? 'o' : '.';
        }
        return seen;
    }

    ObjectWorld world;
    Object* const hero;
    ObjectVisible* const visible;
    ObjectDamageInvincible* const invincible;
    data::PlaySwitchData* const data;
};

// Ticks of 1/300 s: a frame has five.
const char* const afterDamage = "'invincibleOnDamaged': true, 'invincibleDuration300': 32, 'winkWhenInvincible': true,"
                                "'winkInterval300': 20";

std::string settings(std::initializer_list<std::string> list) {
    return "'invincibleSettingFlag': true, 'invincibleSettingList': " + listed(list);
}

} // namespace

TEST(Invincibility, beginsWithTheFrameAfterTheHitAndEnds) {
    Hero hero(afterDamage);
    EXPECT_TRUE(hero.invincible->start(false));
    EXPECT_TRUE(hero.data->getValue());
    EXPECT_TRUE(hero.invincible->start(false)) << "two attacks in one frame both hurt";
    EXPECT_EQ(hero.look(1), "o");
    EXPECT_TRUE(hero.hero->isInvincible());
    EXPECT_FALSE(hero.invincible->start(false));
    EXPECT_EQ(hero.look(8), "o..oo.oo");
    EXPECT_FALSE(hero.hero->isInvincible() || hero.data->getValue());
    EXPECT_TRUE(hero.invincible->start(false));
    hero.hero->setWaitDuration300(-1);
    hero.look(1);
    EXPECT_FALSE(hero.hero->canBeHurt()) << "also while the hero waits";
}

TEST(Invincibility, lastsAFrameLongerThanItsWholeFrames) {
    for (const std::string& members : {std::string("'invincibleOnDamaged': true, 'invincibleDuration300': 30"),
                                       settings({"'systemSwitchId': -1, 'duration300': 30"})}) {
        Hero hero(members);
        hero.invincible->start(false);
        hero.world.frames(7);
        EXPECT_TRUE(hero.hero->isInvincible()) << members;
        hero.world.frames(1);
        EXPECT_FALSE(hero.hero->isInvincible()) << members;
    }
}

TEST(Invincibility, followsItsSwitch) {
    Hero hero(afterDamage);
    hero.data->setValue(true);
    GameManager::getInstance()->updateObjectVariableAndSwitch();
    hero.world.frames(1);
    EXPECT_TRUE(hero.hero->isInvincible());

    hero.data->setValue(false);
    EXPECT_TRUE(hero.invincible->isRestartRequested());
    hero.world.frames(1);
    EXPECT_FALSE(hero.hero->isInvincible());

    hero.invincible->start(false);
    hero.world.frames(5);
    hero.data->setValue(false);
    hero.data->setValue(true);
    hero.world.frames(6);
    EXPECT_TRUE(hero.hero->isInvincible()) << "off and on again begins anew";
}

TEST(Invincibility, isNotForObjectsWithoutIt) {
    Hero hero("'invincibleOnDamaged': false, " + settings({"'objectSwitch': true, 'objectSwitchId': 1001"}));
    hero.data->setValue(true);
    EXPECT_TRUE(hero.invincible->start(true));
    hero.world.frames(1);
    EXPECT_FALSE(hero.hero->isInvincible() || hero.data->getValue());
}

TEST(InvincibleSettings, takeTheFirstWhoseSwitchIsOnUntilItGoesOff) {
    Hero hero("'switchList': [{'id': 1001}, {'id': 1002}], " +
              settings({"'objectSwitch': true, 'objectSwitchId': 1001, 'infinite': true",
                        "'objectSwitch': true, 'objectSwitchId': 1002, 'infinite': true, 'wallAreaAttack': true,"
                        "'playBgm': true, 'bgmId': 7"}));
    AudioManager::getInstance()->playBgm(3, true);
    data::PlaySwitchData* condition = hero.hero->getPlayObjectData()->getSwitchData(1002);
    ASSERT_TRUE(condition);
    condition->setValue(true);
    hero.invincible->start(false);
    hero.world.frames(100);
    EXPECT_TRUE(hero.hero->isInvincible() && hero.visible->isWallAreaAttackWhenInvincible());
    EXPECT_EQ(heardMusic(), std::vector<int>{7});
    condition->setValue(false);
    hero.world.frames(1);
    EXPECT_FALSE(hero.hero->isInvincible() || hero.data->getValue());
    EXPECT_EQ(heardMusic(), std::vector<int>{3});
}

TEST(InvincibleSettings, blinkAllTheTimeAndTowardsTheEnd) {
    const struct {
        const char* name;
        const char* members;
        const char* seen;
    } cases[] = {
        {"without blinking", "'duration300': 42", "oooooooooooo"},
        {"evenly", "'duration300': 42, 'wink': true, 'winkInterval300': 20", "oo..oo..oooo"},
        {"at the end",
         "'duration300': 42, 'finishWink': true, 'finishWinkInterval300': 10, 'finishWinkDuration300': 20",
         "ooooo.o.oooo"},
        {"with an interval of nothing", "'duration300': 42, 'wink': true, 'finishWink': true", "oooooooooooo"},
    };
    for (const auto& [name, members, seen] : cases) {
        Hero hero(settings({std::string("'systemSwitchId': -1, ") + members}));
        hero.invincible->start(false);
        EXPECT_EQ(hero.look(12), seen) << name;
        EXPECT_FALSE(hero.hero->isInvincible());
    }
}

TEST(InvincibleSettings, endWithTheObjectButLeaveTheSwitchThatAnotherObjectTakesOver) {
    Hero hero(settings({"'systemSwitchId': -1, 'infinite': true, 'playBgm': true, 'bgmId': 7"}));
    const cocos2d::RefPtr<data::PlayObjectData> record = hero.hero->getPlayObjectData();
    AudioManager::getInstance()->playBgm(3, true);
    GameManager::getInstance()->getLoadedBgm() = {{3, true, 0, 0, 0}};
    hero.invincible->start(false);
    hero.world.frames(1);
    EXPECT_EQ(heardMusic(), std::vector<int>{3}) << "that of a loaded game has to begin first";
    GameManager::getInstance()->getLoadedBgm().clear();
    hero.world.frames(1);
    EXPECT_EQ(heardMusic(), std::vector<int>{7});
    hero.hero->removeSelf(false, false, 0);
    EXPECT_EQ(heardMusic(), std::vector<int>{3});
    cocos2d::AutoreleasePool::getInstance().clear();

    Object* next = hero.world.create(1, {});
    next->setPlayObjectData(record);
    GameManager::getInstance()->updateObjectVariableAndSwitch();
    hero.world.frames(1);
    EXPECT_TRUE(next->isInvincible());
    record->getSwitchData(data::ObjectSwitchInvincible)->setValue(false);
    hero.world.frames(1);
    EXPECT_FALSE(next->isInvincible()) << "it hears the switches of the record that it took over";
}

TEST(Blinking, hidesForOneIntervalAndShowsForTheNext) {
    Hero hero("");
    hero.visible->startBlink(0.099f, 0); // just below six frames
    EXPECT_EQ(hero.look(18), ".....oooooo......o");
    hero.visible->endBlink(0);
    EXPECT_EQ(hero.look(3), "ooo");
}

TEST(Blinking, easesInAndOut) {
    Hero hero("");
    const auto changes = [&](int frames) {
        const std::string seen = hero.look(frames);
        int count = 0;
        for (size_t i = 1; i < seen.size(); ++i) count += seen[i] != seen[i - 1];
        return count;
    };
    hero.visible->startBlink(0.1f, 2);
    EXPECT_EQ(hero.look(59), std::string(59, '.')) << "the first half takes a second";
    hero.look(121);
    EXPECT_NEAR(changes(60), 10, 1);

    const cocos2d::RefPtr<ObjectVisible> other = ObjectVisible::create(true, hero.hero);
    other->takeOverBlink(hero.visible);
    EXPECT_TRUE(other->isBlinking());

    hero.visible->startBlink(0, 1);
    hero.look(60);
    EXPECT_EQ(changes(120), 0) << "shown for good";
    hero.visible->startBlink(0.1f, 0);
    hero.visible->endBlink(1);
    EXPECT_TRUE(hero.visible->isBlinking());
    hero.look(61);
    EXPECT_FALSE(hero.visible->isBlinking());
    EXPECT_TRUE(hero.hero->isVisible());
}

TEST(VisibleTimer, restoresTheValueBeforeItsFirstRun) {
    Hero hero("");
    hero.visible->start(false, 0.05f);
    EXPECT_EQ(hero.look(4), "..oo");
    hero.hero->setVisible(false);
    EXPECT_EQ(hero.look(3), "...");
    hero.hero->setVisible(true);
    EXPECT_EQ(hero.look(3), "ooo");
    hero.visible->startBlink(1, 0);
    EXPECT_EQ(hero.look(1), ".");
    hero.visible->start(false, 0.05f);
    hero.look(4);
    hero.visible->endBlink(0);
    EXPECT_EQ(hero.look(1), "o") << "the dark half of a blink isn't that value";
}
