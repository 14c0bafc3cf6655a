#include "data/AnimeParticleData.h"
#include "Lib/animation/Player.h"
#include "Lib/display/Particle.h"
#include "Lib/geometry/RectBounce.h"
#include "Lib/object/Object.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/Slope.h"
#include "Lib/tiles/Tile.h"

#include <algorithm>
#include <cmath>
#include <vector>

using namespace cocos2d;

namespace norv {

namespace {

struct Obstacle {
    BounceSides sides;
    Rect bounds;
    int sideBits;
    const Slope* slope; // null: a tile
};

constexpr int allSides = 15;

Obstacle obstacleOf(const Vertex4& quad, int sideBits) {
    // The quad may begin with any corner: sides run clockwise from the upper left one.
    const Rect bounds = getRectFromPoints(&quad[0], 4);
    const RotatedRectPoints points{quad[1], quad[0], quad[2], quad[3], {bounds.getMidX(), bounds.getMidY()}};
    return {getBounceSides(points), bounds, sideBits, nullptr};
}

// The side runs from left to right, so that its outside is above.
Obstacle obstacleOf(const Slope* slope) {
    Obstacle obstacle{{}, slope->getWorldSpaceRect(), 1, slope};
    obstacle.sides[0] = {slope->getWorldStartPoint(), slope->getWorldEndPoint(), 1};
    return obstacle;
}

Rect grown(const Rect& rect, float margin) {
    return {rect.origin.x - margin, rect.origin.y - margin, rect.size.width + 2 * margin,
            rect.size.height + 2 * margin};
}

// A slope may let particles through that come from above or below.
bool lets(const Slope* slope, Vec2 way) {
    const Vec2 along = slope->getWorldEndPoint() - slope->getWorldStartPoint();
    const float rising = way.dot({-along.y, along.x});
    return (rising > 0 && slope->isPassable(false)) || (rising < 0 && slope->isPassable(true));
}

} // namespace

struct Particle::Obstacles {
    std::vector<Obstacle> list;
    std::vector<const Obstacle*> near; // obstacles near one particle's way
    std::vector<Tile*> tiles;
    std::vector<Slope*> slopes;
    std::vector<Vertex4> quads;
};

// Finds all obstacles that the particles can meet in this step, once for the whole cloud.
void Particle::collectObstacles(const SceneLayer* layer, Obstacles& obstacles) const {
    Vec2 lower(INFINITY, INFINITY), upper(-INFINITY, -INFINITY);
    for (int i = 0; i < getParticleCount(); ++i) {
        const ParticleState& particle = getParticle(i);
        for (const Vec2& place :
             {particle.startPosition + particle.position, particle.startPosition + particle.previousPosition}) {
            lower = {std::min(lower.x, place.x - particle.size), std::min(lower.y, place.y - particle.size)};
            upper = {std::max(upper.x, place.x + particle.size), std::max(upper.y, place.y + particle.size)};
        }
    }
    const Size& scene = layer->getContentSize();
    lower = {std::max(lower.x, 0.0f), std::max(lower.y, 0.0f)};
    upper = {std::min(upper.x, scene.width), std::min(upper.y, scene.height)};
    obstacles.list.clear();
    if (!(lower.x < upper.x && lower.y < upper.y)) return;

    const Rect cloud(lower, {upper.x - lower.x, upper.y - lower.y});
    obstacles.tiles.clear();
    obstacles.slopes.clear();
    layer->getCollisionTileList(lower, upper, {}, obstacles.tiles);
    layer->getCollisionSlopeList(lower, upper, {}, obstacles.slopes);
    for (const Object* object : walk<Object>(layer->getObjectList())) {
        Rect walls;
        if (object->getDisabled() || !object->getPlayer() || !object->getPlayer()->getAreaRect(0, &walls)) continue;
        if (!walls.intersectsRect(cloud)) continue;
        obstacles.quads.clear();
        object->getPlayer()->addAreaQuads(0, obstacles.quads);
        for (const Vertex4& quad : obstacles.quads) obstacles.list.push_back(obstacleOf(quad, allSides));
    }
    for (const Slope* slope : obstacles.slopes) obstacles.list.push_back(obstacleOf(slope));
    for (const Tile* tile : obstacles.tiles) {
        if (tile->getType() != Tile::ordinary || tile->getWallBit() == 0) continue;
        Vertex4 quad;
        tile->convertToLayerSpaceVertex4(quad);
        obstacles.list.push_back(obstacleOf(quad, tile->getWallBit()));
    }
}

// Each particle goes its way unit by unit, as far as the first obstacle. On a long way it first looks in greater steps
// where that is possible. Otherwise a few hundred large and quick particles would hold the game.
void Particle::touchWalls(const SceneLayer* layer, float dt) {
    if (!mAnimeParticleData->getCheck() || dt <= 0 || getParticleCount() == 0) return;
    static Obstacles obstacles; // static, so that its lists keep their memory
    collectObstacles(layer, obstacles);
    if (obstacles.list.empty()) return;
    constexpr float farthest = 4096; // a quicker particle has left the scene
    for (int i = 0; i < getParticleCount(); ++i) {
        ParticleState& particle = getParticle(i);
        const Vec2 from = particle.startPosition + particle.previousPosition;
        const Vec2 to = particle.startPosition + particle.position;
        const Vec2 way = to - from;
        const float length = way.length();
        if (!(length > 0 && length < farthest)) continue;
        const Vec2 velocity = particle.gravityMode ? particle.direction : way / dt;
        const Vec2 ends[] = {from, to};
        const Rect swept = grown(getRectFromPoints(ends, 2), particle.size);
        Vec2 place, thrown;
        const auto meets = [&](const Obstacle& obstacle, Vec2 end) {
            return collideCircleWithSegments(obstacle.sides, {from, end}, particle.size, obstacle.sideBits, mRepulsion,
                                             velocity, &place, &thrown, false) &&
                   !(obstacle.slope && lets(obstacle.slope, way));
        };
        obstacles.near.clear();
        bool isStopped = false;
        for (const Obstacle& obstacle : obstacles.list) {
            if (!obstacle.bounds.intersectsRect(swept)) continue;
            obstacles.near.push_back(&obstacle);
            isStopped = isStopped || meets(obstacle, to);
        }
        if (!isStopped) continue;
        const auto touchesAt = [&](float distance) {
            const Vec2 end = from + way * (std::min(distance, length) / length);
            return std::ranges::any_of(obstacles.near, [&](const Obstacle* obstacle) { return meets(*obstacle, end); });
        };
        constexpr float longWay = 32;
        const float step = length > longWay ? std::floor(std::sqrt(length)) : 1;
        float distance = 0;
        while (distance < length && !touchesAt(distance)) distance += step;
        distance = std::max(0.0f, distance - step + 1);
        while (distance < length && !touchesAt(distance)) ++distance;
        if (distance >= length && !touchesAt(length)) continue;
        hit(particle, place, thrown);
    }
}

void Particle::hit(ParticleState& particle, Vec2 place, Vec2 velocity) const {
    const bool bounces = mAnimeParticleData->getTouchBound();
    particle.position = place - particle.startPosition;
    --particle.remainingHits;
    if (particle.gravityMode) {
        particle.direction = bounces ? velocity : Vec2();
    } else {
        particle.angle = std::atan2(particle.position.y, particle.position.x) + static_cast<float>(M_PI);
        particle.radius = particle.position.length();
        particle.rotationSpeed *= bounces ? -mRepulsion : 0;
    }
    if (mAnimeParticleData->getTouchDisappear() && particle.remainingHits <= 0) particle.timeToLive = 0;
}

} // namespace norv
