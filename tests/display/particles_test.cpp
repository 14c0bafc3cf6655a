#include "action/Commands.h"
#include "Lib/display/Particle.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "walls/Room.h"

using namespace norv;
using cocos2d::Vec2;

namespace {

// Ten particles at once. Each lives for a second and flies to the right with 60 units a second, without spread.
const std::string burst =
    "'emitVolume': 10, 'instantEmit': true, 'lifetime300': 300, 'duration300': 300, 'direction': 90,"
    "'speed': 60, 'startSize': 4, 'endSize': 4, 'startAlpha': 200";

std::string emitting(const std::string& emitter) { return "'type': 2, 'particleList': " + listed({emitter}); }

Particle* emitter(const ParticleGroup* group) { return group->getEmitters()[0]; }

class Particles : public testing::Test {
protected:
    explicit Particles(const std::string& emitter = burst)
        : world({object()}, {placed(1, 100, 200), placed(1, 180, 200)}, "",
                "'animationList': " + listed({boxAnimation(), emitting(emitter)})) {}

    ParticleGroup* show(const std::string& fields) {
        run(world.at(1), command(41, "particleShow", "'particleId': 2, " + fields));
        const auto& groups = ParticleManager::getInstance()->getParticleGroupList();
        return groups.empty() ? nullptr : groups.back().get();
    }
    SettledWorld world;
};

struct BouncingParticles : Particles {
    BouncingParticles() : Particles(burst + ", 'check': true, 'touchBound': true, 'repulsion': 0.5, 'gravity': 0") {}
};

struct QuickParticles : Particles {
    QuickParticles() : Particles("'speed': 6000, 'check': true, 'gravity': 0, " + burst) {}
};

} // namespace

TEST_F(Particles, flyFromWhereTheirObjectStands) {
    ParticleGroup* group = show("'positionType': 0, 'durationUnlimited': true, 'adjustX': 5");
    ASSERT_TRUE(group);
    EXPECT_EQ(emitter(group)->getParticleCount(), 10) << "all at once";
    world.frames(30);
    const cocos2d::ParticleState& particle = emitter(group)->getParticle(0);
    EXPECT_NEAR(particle.startPosition.x + particle.position.x, 105 + 30, 0.1);
    EXPECT_NEAR(particle.startPosition.y + particle.position.y, 480 - (200 - 24), 0.1);

    const cocos2d::RefPtr<Particle> left = emitter(group);
    world.at(1)->removeSelf(false, false, 0);
    world.frames(10);
    EXPECT_EQ(left->getParticleCount(), 10) << "what has been emitted outlives the object";
    EXPECT_TRUE(left->getParent());
    world.frames(30);
    EXPECT_TRUE(ParticleManager::getInstance()->getParticleGroupList().empty());
}

// The same holds for particles that are emitted at once. The point lies 16 to the right of the object's left edge and 8
// below its upper edge.
TEST(ParticlesAtAPoint, countTheirAdjustmentFromThere) {
    const std::string areas =
        "'timelineInfoList': " + listed({area(0, key(0, "0, 0, 32, 48")), area(3, key(0, "16, 8, 0, 0"))});
    const std::string moves = "'directionList': " + listed({boxDirection(areas)});
    const SettledWorld world(
        {object()}, {placed(1, 100, 200)}, "",
        "'animationList': " + listed({boxAnimation("'motionList': " + listed({boxMotion(moves)})), emitting(burst)}));
    run(world.at(1), command(41, "particleShow",
                             "'particleId': 2, 'positionType': 0, 'useConnect': true, 'connectId': 2, 'adjustX': 5,"
                             "'durationUnlimited': true"));
    const auto& groups = ParticleManager::getInstance()->getParticleGroupList();
    ASSERT_EQ(groups.size(), 1u);
    EXPECT_EQ(groups[0]->getEmitters()[0]->getParticle(0).startPosition, Vec2(105, 480 - (200 - 40)));
}

TEST_F(Particles, endWithTheirTimeOrByCommand) {
    show("'positionType': 0, 'duration300': 30");
    world.frames(5);
    EXPECT_FALSE(ParticleManager::getInstance()->getParticleGroupList().empty());
    world.frames(3);
    EXPECT_TRUE(ParticleManager::getInstance()->getParticleGroupList().empty());
    show("'positionType': 0, 'durationUnlimited': true");
    run(world.at(2), command(45, "particleRemove", "'particleId': -2, 'targettingType': 0, 'targetObjectGroup': -1"));
    world.frames(1);
    EXPECT_TRUE(ParticleManager::getInstance()->getParticleGroupList().empty());
}

// The other object's wall begins at 164. A particle that meets it keeps three quarters of its speed.
TEST_F(BouncingParticles, areThrownBackByWalls) {
    const Particle* cloud = emitter(show("'positionType': 0, 'durationUnlimited': true, 'adjustX': 30"));
    world.frames(45);
    const cocos2d::ParticleState& particle = cloud->getParticle(0);
    EXPECT_LT(particle.startPosition.x + particle.position.x, 164);
    EXPECT_NEAR(particle.direction.x, -60 * 0.75, 0.1);
}

// The particles fly a hundred units in a frame, of which most lie behind the wall.
TEST_F(QuickParticles, stopWhereTheyMeetTheWall) {
    const Particle* cloud = emitter(show("'positionType': 0, 'durationUnlimited': true, 'adjustX': 30"));
    world.frames(1);
    const cocos2d::ParticleState& particle = cloud->getParticle(0);
    EXPECT_NEAR(particle.startPosition.x + particle.position.x, 164 - 2, 1);
}

// The particles fall on a tile that is solid only from above, on a slope, and on a tile that lets them through.
TEST(FallingParticles, areThrownBackByGround) {
    const Room room({"-"}, {object()}, false,
                    slope(1, {100, 200}, {200, 200}, false) + ", " +
                        slope(2, {300, 250}, {400, 250}, false, "'passableFromUpper': true"),
                    "'tileData': {}",
                    "'animationList': " +
                        listed({boxAnimation(), emitting("'direction': 180, 'gravity': 0, 'check': true,"
                                                         "'touchBound': true, 'repulsion': 0.5, " +
                                                         burst)}));
    const struct {
        float x, ground;
        bool isThrownBack;
    } cases[] = {{16, 32, true}, {150, 200, true}, {350, 250, false}};
    for (const auto& [x, ground, isThrownBack] : cases) {
        const Particle* cloud =
            emitter(ParticleManager::getInstance()->addParticle(room.layer(), 2, {x, 460 - ground}));
        room.scene->update(0);
        for (int i = 0; i < 30; ++i) room.scene->update(1 / 60.0f);
        EXPECT_NEAR(cloud->getParticle(0).direction.y, isThrownBack ? 45 : -60, 0.1) << x;
    }
}

TEST_F(BouncingParticles, goWithTheMenuThatTheyStandOn) {
    Scene* scene = world.at(1)->getScene();
    {
        const cocos2d::AutoreleaseScope turn;
        ParticleManager::getInstance()->addParticle(scene->showMenuLayer(2), 2, Vec2(100, 100));
    }
    world.frames(1);
    EXPECT_EQ(ParticleManager::getInstance()->getParticleGroupList().size(), 1u);
    scene->showMenuLayer(2); // replaces the first menu
    world.frames(1);
    EXPECT_TRUE(ParticleManager::getInstance()->getParticleGroupList().empty());
}
