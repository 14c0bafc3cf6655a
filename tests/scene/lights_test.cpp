#include "Lib/scene/ViewportLight.h"
#include "object/World.h"

using namespace norv;

// One field of view of 90 degrees and 50 units. Its object stands at (100, 100).
TEST(FieldOfView, coversObjectsThatItsOwnerFaces) {
    const std::string eyes =
        "'viewportLightSettingFlag': true, 'viewportLightSettingList': [{'id': 3, 'viewport': true,"
        "'radius': 50, 'angleRange': 90, 'scaleX': 100, 'scaleY': 100, 'objectSwitch': true,"
        "'objectSwitchId': 3}]";
    ObjectWorld world({object(eyes), object()},
                      {placed(1, 100, 100), placed(2, 150, 100), placed(2, 50, 100), placed(2, 100, 170)});
    Object* owner = world.at(1);
    const auto seen = [&] {
        std::string ids;
        const PolygonShape* view = ViewportLight::createView(owner, 3);
        for (const int id : {2, 3, 4}) {
            if (view && ViewportLight::reaches(view, world.at(id))) ids += std::to_string(id);
        }
        return ids;
    };
    const auto face = [&](int direction) {
        owner->getPlayObjectData()->getVariableData(data::ObjectVariableDisplayDirection)->forceValue(direction);
    };
    data::PlaySwitchData* power = owner->getPlayObjectData()->getSwitchData(3);
    power->forceValue(true);
    face(90);
    EXPECT_EQ(seen(), "2");
    face(270);
    EXPECT_EQ(seen(), "3");
    EXPECT_FALSE(ViewportLight::createView(owner, 7)) << "no such light";
    power->forceValue(false);
    EXPECT_EQ(seen(), "");

    power->forceValue(true);
    owner->getObjectData()->setViewportLightSettingFlag(false);
    EXPECT_EQ(seen(), "") << "the definition's lights are switched off";
}
