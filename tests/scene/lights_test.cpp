#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/ViewportLight.h"
#include "object/World.h"

using namespace norv;

namespace {

// One field of view of 90 degrees and 50 units. Its object stands at (100, 100).
struct Watch : ObjectWorld {
    explicit Watch(const std::string& members = "")
        : ObjectWorld({object(with(members, "'viewportLightSettingFlag': true, 'viewportLightSettingList': [{'id': 3,"
                                            "'viewport': true, 'radius': 50, 'angleRange': 90, 'scaleX': 100,"
                                            "'scaleY': 100, 'objectSwitch': true, 'objectSwitchId': 3}]")),
                       object()},
                      {placed(1, 100, 100), placed(2, 150, 100), placed(2, 50, 100), placed(2, 100, 170)}) {
        power->forceValue(true);
    }
    std::string seen() const {
        std::string ids;
        const PolygonShape* view = ViewportLight::createView(owner, 3);
        for (const int id : {2, 3, 4}) {
            if (view && ViewportLight::reaches(view, at(id))) ids += std::to_string(id);
        }
        return ids;
    }

    Object* const owner = at(1);
    data::PlaySwitchData* const power = owner->getPlayObjectData()->getSwitchData(3);
};

} // namespace

TEST(FieldOfView, coversObjectsThatItsOwnerFaces) {
    const Watch world;
    Object* owner = world.owner;
    const auto face = [&](int direction) {
        owner->getPlayObjectData()->getVariableData(data::ObjectVariableDisplayDirection)->forceValue(direction);
    };
    face(90);
    EXPECT_EQ(world.seen(), "2");
    face(270);
    EXPECT_EQ(world.seen(), "3");
    EXPECT_FALSE(ViewportLight::createView(owner, 7)) << "no such light";
    world.power->forceValue(false);
    EXPECT_EQ(world.seen(), "");

    world.power->forceValue(true);
    owner->getObjectData()->setViewportLightSettingFlag(false);
    EXPECT_EQ(world.seen(), "") << "the definition's lights are switched off";
}

TEST(FieldOfView, goesWithTheDirectionInWhichVehiclesAreDrawn) {
    for (const char* kind : {"'moveType': 1", "'moveType': 2"}) {
        Watch world(kind);
        for (const auto& [way, ids] : {std::pair(1.0f, "2"), {-1.0f, "3"}}) {
            world.owner->getObjectMovement()->setDirection({way, 0});
            world.frames(1);
            EXPECT_EQ(world.seen(), ids) << kind;
        }
    }
}
