#include "render/ParticleSystemQuad.h"

#include "base/Angles.h"
#include "render/GLProgramState.h"
#include "render/Texture2D.h"

#include <algorithm>
#include <cmath>

namespace cocos2d {

ParticleSystemQuad* ParticleSystemQuad::createWithTotalParticles(int total) {
    auto* system = new ParticleSystemQuad;
    return autoreleaseIf(system->initWithTotalParticles(total), system);
}

void ParticleSystemQuad::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    mParentTransform = parentTransform;
    Node::visit(renderer, parentTransform, parentFlags);
}

// Goes from the start to the middle colour over the first part of the life, then to the end colour. The result is
// multiplied by the system's own colour and opacity, but not by those of its parents.
Color4B ParticleSystemQuad::getColorOf(const ParticleState& particle) const {
    const float middle = mEmitter.middlePercent / 100;
    const float share = particle.life > 0 ? 1 - particle.timeToLive / particle.life : 1;
    const bool first = share < middle;
    const Color4F& from = first ? particle.startColor : particle.middleColor;
    const Color4F& to = first ? particle.middleColor : particle.endColor;
    const float t = first ? share / middle : middle < 1 ? (share - middle) / (1 - middle) : 0;
    const auto mix = [t](float a, float b, uint8_t share) { return (a + (b - a) * t) * share / 255; };
    const Color3B& own = getColor();
    return Color4B(Color4F(mix(from.r, to.r, own.r), mix(from.g, to.g, own.g), mix(from.b, to.b, own.b),
                           mix(from.a, to.a, getOpacity())));
}

Rect ParticleSystemQuad::getBounds() const {
    Vec2 low = mParticles.front().startPosition + mParticles.front().position;
    Vec2 high = low;
    float size = 0;
    for (const ParticleState& particle : mParticles) {
        const Vec2 center = particle.startPosition + particle.position;
        low = {std::min(low.x, center.x), std::min(low.y, center.y)};
        high = {std::max(high.x, center.x), std::max(high.y, center.y)};
        size = std::max(size, particle.size);
    }
    return {low.x - size, low.y - size, high.x - low.x + 2 * size, high.y - low.y + 2 * size};
}

void ParticleSystemQuad::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (mParticles.empty() || !mTexture || !renderer->isVisible(mParentTransform, getBounds())) return;
    const int count = getParticleCount();
    const Renderer::Room room =
        renderer->addTriangles(getGlobalZOrder(), {mProgramState, mTexture, mBlend}, count * 4, count * 6);
    const float* m = mParentTransform.m;
    Vertex* vertex = room.vertices;
    uint32_t* index = room.indices;
    uint32_t corner = room.firstVertex;
    for (const ParticleState& particle : mParticles) {
        const Vec2 center = mParentTransform.transformPoint(particle.startPosition + particle.position);
        const float angle = -particle.rotation * radiansPerDegree; // rotations are clockwise
        const float half = particle.size / 2;
        const Vec2 along = Vec2::forAngle(angle) * half;
        const Vec2 right(m[0] * along.x + m[4] * along.y, m[1] * along.x + m[5] * along.y);
        const Vec2 up(m[4] * along.x - m[0] * along.y, m[5] * along.x - m[1] * along.y);
        const Color4B color = getColorOf(particle);
        *vertex++ = {center.x - right.x + up.x, center.y - right.y + up.y, 0, 0, color};
        *vertex++ = {center.x - right.x - up.x, center.y - right.y - up.y, 0, 1, color};
        *vertex++ = {center.x + right.x + up.x, center.y + right.y + up.y, 1, 0, color};
        *vertex++ = {center.x + right.x - up.x, center.y + right.y - up.y, 1, 1, color};
        for (uint32_t offset : {0, 1, 2, 2, 1, 3}) *index++ = corner + offset;
        corner += 4;
    }
}

} // namespace cocos2d
