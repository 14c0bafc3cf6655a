#include "walls/Room.h"
#include <gtest/gtest.h>
#include <random>
using namespace cocos2d;
using namespace norv;
TEST(Fuzz, mirror) {
    int bad = 0, inside = 0, buried = 0, n = 0;
    for (int seed = 0; seed < 400; ++seed) {
        std::mt19937 r(seed);
        std::vector<std::string> rows;
        for (int i = 0; i < 14; ++i) {
            std::string s;
            for (int c = 0; c < 20; ++c) s += "......##-|!....."[r() % 16];
            rows.push_back(s);
        }
        rows.push_back(std::string(20, '#'));
        const int passes = 1 + seed % 2;
        Room a(rows, {solid()}, false);
        const Vec2 start(100 + r() % 400, 440);
        std::vector<Vec2> ways;
        for (int i = 0; i < 60; ++i)
            ways.push_back(
                {(int(r() % 33) - 16) * (seed % 3 ? 0.5f : 4.0f), (int(r() % 41) - 30) * (seed % 3 ? 0.5f : 4.0f)});
        std::vector<Vec2> pa, pb;
        std::vector<int> sa, sb;
        {
            Object* o = a.put(1, start);
            for (auto w : ways) {
                a.go(o, w, passes);
                pa.push_back(a.feetOf(o));
                sa.push_back(a.see(o->getTileWallBit()) | (o->getBuriedInWallFlag() ? 256 : 0));
                // inside?
                Vec2 f = a.feetOf(o);
                int in = 0;
                for (int row = 0; row < 15; ++row)
                    for (int c = 0; c < 20; ++c)
                        if (rows[row][c] == '#') {
                            float L = c * 32, B = (14 - row) * 32;
                            if (f.x + 16 > L + 0.7 && f.x - 16 < L + 32 - 0.7 && f.y + 48 > B + 0.7 &&
                                f.y < B + 32 - 0.7)
                                in = 1;
                        }
                static bool was;
                if (pa.size() == 1) was = true;
                if (!was && o->getBuriedInWallFlag())
                    printf("newly buried %d step %zu at %g %g way %g %g\n", seed, pa.size() - 1, f.x, f.y, w.x, w.y);
                was = o->getBuriedInWallFlag();
                ++n;
                inside += in;
                buried += o->getBuriedInWallFlag();
                if (in && !o->getBuriedInWallFlag() && inside < 8)
                    printf("inside seed %d step %zu at %g %g way %g %g prev %g %g\n", seed, pa.size() - 1, f.x, f.y,
                           w.x, w.y, pa.size() > 1 ? pa[pa.size() - 2].x : start.x,
                           pa.size() > 1 ? pa[pa.size() - 2].y : start.y);
            }
        }
        Room b(rows, {solid()}, true);
        {
            Object* o = b.put(1, start);
            for (auto w : ways) {
                b.go(o, w, passes);
                pb.push_back(b.feetOf(o));
                sb.push_back(b.see(o->getTileWallBit()) | (o->getBuriedInWallFlag() ? 256 : 0));
            }
        }
        for (size_t i = 0; i < ways.size(); ++i)
            if (std::abs(pa[i].x - pb[i].x) > 0.01 || std::abs(pa[i].y - pb[i].y) > 0.01 || sa[i] != sb[i]) {
                ++bad;
                if (bad < 8)
                    printf("mirror seed %d step %zu: %g %g %d / %g %g %d  way %g %g prev %g %g\n", seed, i, pa[i].x,
                           pa[i].y, sa[i], pb[i].x, pb[i].y, sb[i], ways[i].x, ways[i].y, i ? pa[i - 1].x : start.x,
                           i ? pa[i - 1].y : start.y);
                break;
            }
    }
    printf("n %d bad %d inside %d buried %d\n", n, bad, inside, buried);
}
