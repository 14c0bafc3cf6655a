#include "animation/Animations.h"

#include <ostream>

using namespace cocos2d;
using namespace norv;

namespace cocos2d {
std::ostream& operator<<(std::ostream& stream, const Vec2& point) {
    return stream << "(" << point.x << ", " << point.y << ")";
}
std::ostream& operator<<(std::ostream& stream, const Rect& rect) {
    return stream << rect.origin << " + " << Vec2(rect.size.width, rect.size.height);
}
} // namespace cocos2d

namespace {

std::string areas(std::initializer_list<std::string> timelines) { return "'timelineInfoList': " + listed(timelines); }

const std::string body = areas({area(0, key(0, "4, 8, 24, 40"))});

void expectNear(Vec2 point, Vec2 expected) {
    EXPECT_NEAR(point.x, expected.x, 0.001f) << point;
    EXPECT_NEAR(point.y, expected.y, 0.001f) << point;
}

} // namespace

class Areas : public AnimationTest {};

TEST_F(Areas, standWhereThePictureStands) {
    const RefPtr<Player> player = playing(body);
    player->setPosition(100, 50);
    EXPECT_EQ(player->areaQuads(0)[0], Vertex4({88, 90}, {112, 90}, {112, 50}, {88, 50}));
    EXPECT_EQ(player->areaRect(0), Rect(88, 50, 24, 40));
    EXPECT_EQ(player->getNodePlayer()->getContentSize(), Size(32, 48));
    EXPECT_EQ(player->getCenterNodePosition(), Vec2(100, 74));
    EXPECT_EQ(player->convertToLayerSpacePosition({0, 0}, false), Vec2(84, 50));

    player->setScale(2, 2);
    EXPECT_EQ(player->getCenterNodePosition(), Vec2(100, 98));
    player->setPosition(10.4f, 20.6f, true); // only the picture is moved to whole pixels
    EXPECT_EQ(player->getPosition(), Vec2(10.4f, 20.6f));
    EXPECT_EQ(player->getDispPosition(), Vec2(10, 21));
    EXPECT_EQ(player->getWallVertRectCache().origin.x, 10.4f - 24);
}

TEST_F(Areas, nameTheirOwnSidesWhenTheyAreMirrored) {
    const RefPtr<Player> player = playing(areas({area(1, key(0, "0, 8, 16, 40"))}));
    player->setPosition(100, 50);
    player->setScale(-1, 1);
    EXPECT_EQ(player->areaQuads(1)[0], Vertex4({100, 90}, {116, 90}, {116, 50}, {100, 50}));
    player->setScale(1, -1);
    EXPECT_EQ(player->areaQuads(1)[0], Vertex4({84, 50}, {100, 50}, {100, 10}, {84, 10}));
}

TEST_F(Areas, changeWithTheirKeys) {
    const auto rectAt = [](const std::string& keys, int tick) {
        const RefPtr<Player> player = playing(areas({area(0, keys)}) + ", 'frameList': " + listed({frame(600)}));
        player->update(static_cast<float>(tick) / 300);
        player->update(1 / 60.0f);
        const Rect rect = player->getCurrentDirection()->getTimeline(1)->getRect();
        return player->getTimelineValid(1) ? rect.origin.x : -1;
    };
    const std::string linear =
        key(0, "0, 0, 9, 9", "'interpType': 1") + ", " + key(10, "20, 0, 9, 9", "'interpType': 1");
    EXPECT_FLOAT_EQ(rectAt(linear, 25), 10);
    EXPECT_FLOAT_EQ(rectAt(linear, 29), 10); // keys are placed at sixtieths of a second
    EXPECT_FLOAT_EQ(rectAt(linear, 300), 20);
    const std::string late = key(5, "3, 0, 9, 9") + ", " + key(8, "7, 0, 9, 9") + ", " + key(8, "8, 0, 9, 9") + ", " +
                             key(9, "1, 0, 9, 9", "'valid': false");
    const struct {
        int tick;
        float x; // -1: no area
    } cases[] = {{20, -1}, {25, 3}, {39, 3}, {40, 8}, {45, -1}};
    for (const auto& [tick, x] : cases) EXPECT_EQ(rectAt(late, tick), x) << tick;
}

TEST_F(Areas, followTheAnimationInEveryFrame) {
    const RefPtr<Player> player =
        playing(areas({area(0, key(0, "0, 0, 9, 9") + ", " + key(2, "5, 0, 9, 9") + ", " + key(3, "7, 0, 9, 9"))}) +
                    ", 'frameList': " + listed({frame(20)}),
                "'infiniteLoop': true");
    std::vector<float> x;
    for (int i = 0; i < 9; ++i) {
        player->update(step);
        x.push_back(player->areaRect(0).getMinX() + 16);
    }
    EXPECT_EQ(x, std::vector<float>({0, 0, 5, 7, 0, 0, 5, 7, 0}));
}

TEST_F(Areas, ofHitsCanAttackToo) {
    const RefPtr<Player> player = playing(areas({area(2, key(0, "0, 0, 4, 4")), area(1, key(0, "10, 0, 4, 4")),
                                                 area(1, key(0, "20, 0, 4, 4")), area(3, key(0, "5, 6, 7, 8"))}));
    EXPECT_EQ(player->getAttackVertListCache().size(), 1u);
    player->setWallAreaAttack(true);
    EXPECT_EQ(player->getAttackVertListCache().size(), 3u);
    EXPECT_EQ(player->getAttackVertRectCache(), Rect(-16, 44, 24, 4));
    EXPECT_EQ(player->areaRect(1), Rect(-6, 44, 14, 4));
    player->clearTimelineVertListCache(2);
    EXPECT_EQ(player->areaRect(2), player->areaRect(1));
    player->markAreasStale();
    EXPECT_EQ(player->areaQuads(2).size(), 1u);

    Vertex4 point;
    ASSERT_TRUE(player->convertToLayerSpaceTimelineVertex4(4, point)); // a connection point has no size
    EXPECT_EQ(point, Vertex4({-11, 42}, {-11, 42}, {-11, 42}, {-11, 42}));
    EXPECT_FALSE(player->convertToLayerSpaceTimelineVertex4(5, point));
}

TEST_F(Areas, stayClearedUntilThePlayerMoves) {
    const RefPtr<Player> player = playing(body);
    player->clearTimelineVertListCache(0);
    EXPECT_TRUE(player->getWallVertListCache().empty());
    player->setPosition(5, 5);
    EXPECT_EQ(player->getWallVertListCache().size(), 1u);
    player->clearTimelineVertListCache(0);
    player->update(0);
    EXPECT_EQ(player->getWallVertListCache().size(), 1u);
}

TEST_F(Areas, tellWhatTheAnimationAloneMoved) {
    const RefPtr<Player> player = playing("'frameList': " + listed({frame(5), frame(5, "'offsetX': 7, 'offsetY': 2")}));
    player->update(step);
    player->update(step);
    player->setPosition(300, 300);
    EXPECT_EQ(player->getCenterNodePosition() - player->getCenterNodePosition2(), Vec2(7, -2));
}

// --- turned pictures ---

TEST_F(Areas, turnAPictureDrawnForAllDirectionsToItsHeading) {
    const std::string square = "'imageWidth': 32, 'imageHeight': 32, 'autoGeneration': true, ";
    const std::string members = square + areas({area(0, key(0, "0, 0, 32, 8"))});
    const auto rightEdge = [](Player* player) { return player->convertToLayerSpacePosition({32, 16}, false); };

    const RefPtr<Player> player = playing(members, "", "'originType': 1");
    player->setCenterRotation(90); // drawn facing right
    expectNear(rightEdge(player), {16, 0});
    player->setCenterRotation(0);
    expectNear(rightEdge(player), {0, 16});
    player->setCenterRotation(270);
    expectNear(rightEdge(player), {-16, 0});
    EXPECT_NEAR(player->areaRect(0).getMinY(), -16, 0.001f); // upside down

    const RefPtr<Player> upright = playing("'yFlip': true, " + members, "", "'originType': 1");
    upright->setCenterRotation(270);
    expectNear(rightEdge(upright), {-16, 0});
    EXPECT_NEAR(upright->areaRect(0).getMinY(), 8, 0.001f);

    useProject("'gameType': 1");
    const RefPtr<Player> fromAbove = playing(members, "", "'originType': 1");
    fromAbove->setCenterRotation(180); // drawn facing down
    expectNear(rightEdge(fromAbove), {16, 0});
}

// Areas come from plain numbers, the picture from engine nodes.
TEST_F(Areas, andPictureGoThroughTheSameTransform) {
    const std::string distorted =
        frame(10, "'scalingX': 150, 'scalingY': -50, 'rotation': 30, 'offsetX': 3, 'offsetY': 8,"
                  "'centerX': 5, 'centerY': -7");
    const RefPtr<Player> player =
        playing("'autoGeneration': true, 'yFlip': true, 'frameList': " + listed({distorted}), "",
                "'originType': 3, "
                "'originX': 11, 'originY': 40");
    player->setPosition(100, 50);
    player->setScale(2, 0.5f);
    player->setRotation(20);
    player->setCenterRotation(250);
    const Vec2 corner(4, 40), expected = player->convertToLayerSpacePosition(corner, false);
    expectNear(player->getTransformNode()->convertToWorldSpace(corner), expected);
    expectNear(player->getNodePlayer()->convertToWorldSpace(corner), expected);
    expectNear(player->convertToWorldSpace(player->convertToPlayerSpace(corner)), expected);
    expectNear(player->getCenterNode()->convertToWorldSpace({}), player->getCenterNodePosition());
    EXPECT_EQ(player->getAutoGenerationNode()->getRotation(), player->getPictureRotation());
    EXPECT_EQ(player->getVisibleCtrlNode()->getScaleX(), 1.5f);

    // The scale of the drawn node itself moves neither the origin point nor any area.
    const Vec2 origin(11, 8);
    player->getNodePlayer()->setScale(3);
    expectNear(player->getNodePlayer()->convertToWorldSpace(origin),
               player->convertToLayerSpacePosition(origin, false));
    expectNear(player->convertToLayerSpacePosition(corner, false), expected);
}

TEST_F(Areas, ofACopyAreThoseOfTheOriginal) {
    const RefPtr<Player> player = playing(body), copy = playing(body);
    player->setPosition(10.4f, 20, true);
    player->setScale(2, 3);
    player->setRotation(20);
    player->setCenterRotation(45);
    copy->copyTransform(player);
    EXPECT_EQ(copy->areaQuads(0), player->areaQuads(0));
    EXPECT_EQ(copy->getDispPosition(), Vec2(10, 20));
}
