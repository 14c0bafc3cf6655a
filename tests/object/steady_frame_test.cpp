#include "Allocations.h"
#include "Lib/object/ObjectMovement.h"
#include "object/World.h"

TEST(ObjectFrame, takesNoMemoryOnceObjectsRun) {
    ObjectWorld world({object("'horizontalMove': 1, 'takeoverDispDirection': true")}, {}, "'horzScreenCount': 4");
    for (int i = 0; i < 50; ++i) {
        norv::Object* object = world.create(1, {100.0f + 40 * i, 300});
        object->getObjectMovement()->setDirection({i % 2 ? 1.0f : -1.0f, 0});
    }
    world.frames(30);
    const size_t before = allocations;
    world.frames(30);
    EXPECT_EQ(allocations - before, 0u);
}
