#include "action/Commands.h"
#include "Lib/animation/Player.h"
#include "Lib/display/EffectAnimation.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/Object.h"

using namespace norv;
using cocos2d::Vec2;

namespace {

// Animation 2 is an effect of 60 ticks, 3 an endless one.
std::string effect(const std::string& members = "'infiniteLoop': false") {
    const std::string picture = "'frameList': " + listed({frame(60)});
    return "'type': 1, 'originType': 1, " + members +
           ", 'motionList': " + listed({members + ", 'directionList': " + listed({direction(picture)})});
}

class Effects : public testing::Test {
protected:
    EffectAnimation* show(const std::string& fields) {
        run(world.at(1), command(28, "effectShow", fields));
        return last();
    }
    EffectAnimation* last() const {
        cocos2d::__Array* list = EffectManager::getInstance()->getEffectList();
        return list->count() ? static_cast<EffectAnimation*>(list->getObjectAtIndex(list->count() - 1)) : nullptr;
    }
    SettledWorld world{{object("'group': 1")},
                       {placed(1, 100, 200), placed(1, 300, 200)},
                       "",
                       "'animationList': " + listed({boxAnimation(), effect(), effect("'infiniteLoop': true")})};
};

} // namespace

TEST_F(Effects, followTheirObjectUntilTheyAreOver) {
    EXPECT_FALSE(show("'effectId': 1, 'durationUnlimited': true")) << "no effect";
    EffectAnimation* effect =
        show("'effectId': 2, 'positionType': 0, 'adjustX': 5, 'adjustY': -7, 'durationUnlimited': true");
    ASSERT_TRUE(effect);
    world.at(1)->setPosition(Vec2(150, 200));
    world.frames(1);
    EXPECT_EQ(effect->getPlayer()->getPosition(), Vec2(155, 480 - (200 - 24 - 7)));
    world.frames(14);
    EXPECT_FALSE(last()) << "after its 12 frames";

    show("'effectId': 3, 'positionType': 0, 'duration300': 90");
    world.frames(18);
    EXPECT_TRUE(!last() || last()->getDeletable());
    EXPECT_TRUE(EffectManager::getInstance()->getEffectBackupList(world.at(1)).empty()) << "a save would keep it";
    world.frames(1);
    EXPECT_FALSE(last());
}

TEST_F(Effects, endWithTheirObjectOrByCommand) {
    show("'effectId': 3, 'positionType': 0, 'durationUnlimited': true");
    EXPECT_EQ(EffectManager::getInstance()->getEffectBackupList(world.at(1)).size(), 1u)
        << "a portal would take it along";
    run(world.at(1), command(44, "effectRemove", "'effectId': -2, 'targettingType': 1, 'targetObjectId': -3"));
    EXPECT_TRUE(last()) << "that was the other one's";
    run(world.at(1), command(44, "effectRemove", "'effectId': 3, 'targettingType': 0, 'targetObjectGroup': 1"));
    EXPECT_FALSE(last());

    show("'effectId': 3, 'positionType': 0, 'durationUnlimited': true");
    EffectManager::getInstance()->removeEffectAll(world.at(1), false);
    world.at(1)->removeSelf(false, false, 0);
    world.frames(30);
    ASSERT_TRUE(last()) << "let go of, it plays on";
    EXPECT_EQ(last()->getParent(), world.layer()->getObjectFrontNode());
}

// The object's definition names these effects, which are shown while their switch is on. They may end while the object
// changes its layer, but come back.
TEST(OwnEffects, stayWithTheirObjectOnAnotherLayerAndAfterItWasDisabled) {
    const std::string always = "'dispDurationUnlimited': true, 'systemSwitchId': -1, ";
    SettledWorld world(
        {object(
            "'effectSettingFlag': true, 'effectSettingList': " +
            listed({always + "'animationType': 0, 'effectId': 2", always + "'animationType': 1, 'particleId': 3"}))},
        {placed(1, 100, 200)}, "",
        "'animationList': " + listed({boxAnimation(), effect("'infiniteLoop': true"),
                                      "'type': 2, 'particleList': " + listed({"'emitVolume': 10, 'loop': true"})}));
    Object* object = world.at(1);
    const auto expectBoth = [object](const char* when) {
        const cocos2d::__Array* effects = EffectManager::getInstance()->getEffectList();
        ASSERT_EQ(effects->count(), 1) << when;
        EXPECT_EQ(static_cast<EffectAnimation*>(effects->getObjectAtIndex(0))->getTargetObject(), object) << when;
        const auto& particles = ParticleManager::getInstance()->getParticleGroupList();
        ASSERT_EQ(particles.size(), 1u) << when;
        EXPECT_EQ(particles[0]->getFollowed(), object) << when;
    };
    expectBoth("at first");
    run(object, command(7, "layerMove", "'layerIndex': 1"));
    world.frames(2);
    expectBoth("on the other layer");
    run(object, command(12));
    world.frames(2);
    EXPECT_TRUE(ParticleManager::getInstance()->getParticleGroupList().empty()) << "while it is disabled";
    world.layer(2)->enableObjectByAction(1);
    world.frames(2);
    expectBoth("enabled again");
}
