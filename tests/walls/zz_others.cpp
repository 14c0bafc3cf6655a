#include "walls/Room.h"
#include <gtest/gtest.h>
using namespace cocos2d;
using namespace norv;
const std::string fixed = "'pushedbackByObject': false";
TEST(Ot, run) {
    const std::vector<std::string> ground = {"............#", "............#", "#############"};
    auto show = [](const char* n, Room& r, std::initializer_list<Object*> os) {
        printf("%s:", n);
        for (auto* o : os)
            printf("  %.2f,%.2f t%d o%d b%d", r.feetOf(o).x, r.feetOf(o).y, r.see(o->getTileWallBit()),
                   r.see(o->getObjectWallBit()), o->isBuriedInWall());
        puts("");
    };
    for (bool m : {false, true})
        for (int p : {1, 2}) {
            printf("--- mirrored %d passes %d\n", m, p);
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 32}), *b = r.put(1, {140, 32});
                for (int i = 0; i < 5; ++i) {
                    r.go(a, {4, 0}, p);
                    r.go(b, {0, 0}, p);
                }
                show("push", r, {a, b});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 32}), *b = r.put(2, {140, 32});
                for (int i = 0; i < 5; ++i) {
                    r.go(a, {4, 0}, p);
                    r.go(b, {0, 0}, p);
                }
                show("stop at fixed", r, {a, b});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {320, 32}), *b = r.put(1, {360, 32});
                for (int i = 0; i < 8; ++i) {
                    r.go(a, {4, 0}, p);
                    r.go(b, {0, 0}, p);
                }
                show("push to wall", r, {a, b});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 32}), *b = r.put(1, {134, 32}), *c = r.put(1, {170, 32});
                for (int i = 0; i < 5; ++i) {
                    r.go(a, {4, 0}, p);
                    r.go(b, {0, 0}, p);
                    r.go(c, {0, 0}, p);
                }
                show("chain", r, {a, b, c});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 32}), *b = r.put(1, {134, 32}), *c = r.put(2, {170, 32});
                for (int i = 0; i < 5; ++i) {
                    r.go(a, {4, 0}, p);
                    r.go(b, {0, 0}, p);
                    r.go(c, {0, 0}, p);
                }
                show("chain held", r, {a, b, c});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 90}), *b = r.put(1, {110, 32});
                for (int i = 0; i < 5; ++i) {
                    r.go(a, {0, -4}, p);
                    r.go(b, {0, 0}, p);
                }
                show("land on", r, {a, b});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 90}), *b = r.put(2, {110, 32});
                for (int i = 0; i < 5; ++i) {
                    r.go(b, {0, 0}, p);
                    r.go(a, {0, -4}, p);
                }
                show("land on fixed", r, {a, b});
                for (int i = 0; i < 5; ++i) {
                    r.go(b, {3, 0}, p);
                    r.go(a, {0, 0}, p);
                }
                show("lift right", r, {a, b});
                for (int i = 0; i < 5; ++i) {
                    r.go(b, {0, 3}, p);
                    r.go(a, {0, 0}, p);
                }
                show("lift up", r, {a, b});
                for (int i = 0; i < 4; ++i) {
                    r.go(b, {0, -3.5}, p);
                    r.go(a, {0, 0}, p);
                }
                show("lift down", r, {a, b});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 32}), *b = r.put(1, {140, 32});
                for (int i = 0; i < 5; ++i) {
                    a->addPosition(r.mirrored ? Vec2(-4, 0) : Vec2(4, 0));
                    b->addPosition(r.mirrored ? Vec2(4, 0) : Vec2(-4, 0));
                    r.go(a, {0, 0}, p);
                    r.go(b, {0, 0}, p);
                }
                show("head on", r, {a, b});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {100, 32}), *b = r.put(2, {140, 32});
                for (int i = 0; i < 5; ++i) {
                    r.go(b, {-4, 0}, p);
                    r.go(a, {0, 0}, p);
                }
                show("fixed pushes", r, {a, b});
            }
            {
                Room r(ground, {solid(), solid(fixed)}, m);
                auto *a = r.put(1, {20 + 16 + 10, 32}), *b = r.put(2, {90, 32});
                for (int i = 0; i < 20; ++i) {
                    r.go(b, {-4, 0}, p);
                    r.go(a, {0, 0}, p);
                }
                show("fixed pushes off", r, {a, b});
            }
        }
}
