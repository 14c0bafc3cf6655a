#include "data/PlayObjectData.h"
#include "data/PlaySwitchData.h"
#include "data/SceneData.h"
#include "Lib/animation/Player.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/ObjectSceneLoop.h"
#include "object/World.h"
#include "render/Renderer.h"

using namespace norv;

namespace {

// An object that leaves up to three copies, one every 0.1 s, each seen for a second.
std::string trail(const std::string& members = "") {
    return object(with(members, "'group': 1, 'gravity': 0, 'afterimage': true, 'afterimageCount': 3,"
                                "'afterimageInterval': 0.1, 'afterimageDuration300': 300"));
}
std::vector<Player*> copiesOf(const Object* object) {
    std::vector<Player*> copies;
    for (const auto& child : object->getChildren()) {
        auto* player = dynamic_cast<Player*>(child.get());
        if (player && player != object->getPlayer()) copies.push_back(player);
    }
    return copies;
}

} // namespace

TEST(AfterImages, stayWhereTheObjectWasAndTheOldestMakesRoom) {
    ObjectWorld world({trail()}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    std::vector<float> places;
    for (int i = 1; i <= 24; ++i) { // captured in the frames 6, 12, 18 and 24
        hero->setPosition(100.0f + static_cast<float>(i), 200);
        world.frames(1);
    }
    for (const Player* copy : copiesOf(hero)) places.push_back(copy->getPosition().x);
    EXPECT_EQ(places, (std::vector<float>{124, 112, 118}));
}

TEST(AfterImages, takeMemoryOnlyWhenTheyAreSeen) {
    ObjectWorld world({trail("'afterimageCount': 1000000000")}, {placed(1, 100, 200)});
    world.frames(24);
    EXPECT_EQ(copiesOf(world.at(1)).size(), 4);
}

TEST(AfterImages, canBeEffectsOrParticlesAndEndWithTheirSwitch) {
    const std::string effect = "'type': 1, 'infiniteLoop': true, 'frameList': " + listed({frame(60)});
    const std::string sparks =
        "'type': 2, 'particleList': " + listed({"'emitVolume': 10, 'loop': true, 'duration300': 30, 'lifetime300': 5"});
    for (const bool isEffect : {true, false}) {
        ObjectWorld world({trail("'useAnimationAfterimage': true, 'fadeoutAfterimage': true, 'fillAfterimage': true,"
                                 "'afterimageAnimationId': " +
                                 std::string(isEffect ? "2" : "3"))},
                          {placed(1, 100, 200)}, "", "'animationList': " + listed({boxAnimation(), effect, sparks}));
        const auto count = [isEffect] {
            return isEffect ? static_cast<size_t>(EffectManager::getInstance()->getEffectList()->count())
                            : ParticleManager::getInstance()->getParticleGroupList().size();
        };
        world.frames(20);
        EXPECT_EQ(count(), 3u) << isEffect;
        world.at(1)->getPlayObjectData()->getSwitchData(data::ObjectSwitchDisplayAfterimage)->setValue(false);
        world.frames(10);
        EXPECT_EQ(count(), 0u) << isEffect;
    }
}

TEST(SceneLoop, showsTheOtherHalfAtTheOppositeEdge) {
    ObjectWorld world({object("'group': 1, 'gravity': 0")}, {placed(1, 300, 200)});
    world.scene->getSceneData()->setHorizontalLoop(true);
    Object* hero = world.at(1);
    const struct {
        float x, copy; // 0: none
    } cases[] = {{300, 0}, {10, 640}, {300, 0}, {630, -640}};
    for (const auto& [x, copy] : cases) {
        hero->setPosition(x, 200);
        world.frames(1);
        const ObjectSceneLoop* other = hero->getObjectSceneLoop();
        EXPECT_EQ(other && other->isVisible() ? other->getPosition().x : 0, copy) << x;
    }
}
