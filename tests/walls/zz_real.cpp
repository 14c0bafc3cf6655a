#include "Lib/SceneGravity.h"
#include "walls/Room.h"
#include <gtest/gtest.h>
using namespace cocos2d;
using namespace norv;
TEST(Real, run) {
    const std::vector<std::string> ground = {"............#", "............#", "#############"};
    const std::string slope = "{'id': 1, 'partType': 2, 'layerIndex': 0, 'othersType': 4, 'slope': {'startX': 192, "
                              "'startY': 448, 'endX': 256, 'endY': 384}},"
                              "{'id': 2, 'partType': 2, 'layerIndex': 0, 'othersType': 4, 'slope': {'startX': 256, "
                              "'startY': 384, 'endX': 320, 'endY': 448}}";
    for (int mode : {1, 2}) {
        Room r(ground, {solid("'horizontalMove': 3")}, false, slope);
        r.scene->getGravity()->setGravity({0, -0.35f});
        GameManager::getInstance()->setFrameProgressScale(mode);
        Object* o = r.put(1, {100, 100});
        o->getObjectMovement()->setDirection({1, 0});
        for (int i = 0; i < 130 / mode; ++i) {
            r.frames(1, mode / 60.0f);
            if (i % 3 == 0 || i * mode > 40)
                printf("%d: %.3f %.3f t%d s%d floor%d fall%d\n", (i + 1) * mode, r.feetOf(o).x, r.feetOf(o).y,
                       o->getTileWallBit(), o->getSlopeBit(), o->getFloor(), o->getFalling());
        }
    }
}
