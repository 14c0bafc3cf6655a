#include "base/Mat4.h"
#include "base/Rect.h"

#include <gtest/gtest.h>

using namespace cocos2d;

TEST(Vec2, segmentsMeetWhenTheyCrossOrTouchAtAnEnd) {
    const struct {
        const char* title;
        Vec2 a, b, c, d;
        bool meet;
    } cases[] = {
        {"crossing", {0, 0}, {4, 4}, {0, 4}, {4, 0}, true},
        {"touching at an end", {0, 0}, {4, 0}, {4, 0}, {4, 4}, true},
        {"apart", {0, 0}, {1, 1}, {0, 4}, {4, 0}, false},
        {"collinear overlap", {0, 0}, {4, 0}, {2, 0}, {6, 0}, false},
        {"parallel", {0, 0}, {4, 0}, {0, 1}, {4, 1}, false},
        {"no length", {1, 1}, {1, 1}, {0, 0}, {2, 2}, false},
    };
    for (const auto& [title, a, b, c, d, meet] : cases) {
        EXPECT_EQ(Vec2::isSegmentIntersect(a, b, c, d), meet) << title;
        EXPECT_EQ(Vec2::isSegmentIntersect(c, d, b, a), meet) << title << ", the other way";
    }
}

TEST(Vec2, anglesAreSignedAndZeroForTheZeroVector) {
    EXPECT_FLOAT_EQ(Vec2(0, 1).getAngle(Vec2(1, 0)), -M_PI / 2);
    EXPECT_EQ(Vec2(0, 1).getAngle(Vec2::ZERO), 0);
}

TEST(Rect, bordersBelongToIt) {
    const Rect rect(0, 0, 10, 10);
    EXPECT_TRUE(rect.intersectsRect({10, 10, 5, 5}));
    EXPECT_TRUE(rect.containsPoint({10, 10}));
    EXPECT_FALSE(rect.containsPoint({10.01f, 10}));
}

TEST(Mat4, theInverseTakesAPointBack) {
    Mat4 matrix;
    matrix.translate(30, -7);
    matrix.rotateZ(0.7f);
    matrix.scale(2, -3);
    const Vec2 back = matrix.getInversed().transformPoint(matrix.transformPoint({5, 6}));
    EXPECT_NEAR(back.x, 5, 1e-4);
    EXPECT_NEAR(back.y, 6, 1e-4);
    const Vec2 turned = Quaternion::forRotationZ(0.7f).toMat4().transformPoint({1, 0});
    EXPECT_NEAR(turned.y, std::sin(0.7f), 1e-6);
}
