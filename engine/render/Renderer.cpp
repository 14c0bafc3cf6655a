#include "render/Renderer.h"

#include "base/Director.h"
#include "platform/GLView.h"
#include "render/GLProgram.h"
#include "render/GLProgramState.h"
#include "render/Graphics.h"
#include "render/RenderQueue.h"
#include "render/RenderTexture.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace cocos2d {

namespace {

using Entry = RenderQueue::Entry;
using Kind = RenderQueue::Kind;

constexpr unsigned int nearest = 0x2600, clampToEdge = 0x812f; // texture parameters of OpenGL
// Everything is drawn a hair farther left and lower. The centre of a pixel then never lies on the border of two texels,
// where pictures would show a line of the neighbouring texels, in the window another than in a target. The size is
// chosen so that objects, whose places are often sums of whole hundredths, don't reach such a border again.
constexpr float nudge = 1 / 200.0f;

struct Batch {
    unsigned int buffer;
    uint32_t firstRange;
    uint32_t rangeCount;
    float opacity;
    Mat4 transform;
};

struct Custom {
    CustomCommand* command; // null when the command was destroyed before its turn
    Mat4 transform;
};

struct Clip {
    bool on = false;
    Rect region; // in the target's units
};

// The area in which queued entries will be seen.
struct Area {
    Rect visible;
    Clip clip;
};

// The window or a render target that is being drawn into.
struct Target {
    unsigned int framebuffer = 0;
    Rect viewport; // in pixels
    Size size;     // in units
    Mat4 projection;
    Clip clip;
    GL::Masks masksBefore;

    Target() = default;
    Target(unsigned int framebuffer, const Rect& viewport, const Size& size)
        : framebuffer(framebuffer), viewport(viewport), size(size) {
        // All depths become 0, so that nothing is clipped by its depth.
        if (size.width > 0 && size.height > 0) {
            projection = Mat4::translation(-1 - nudge / size.width, -1 - nudge / size.height) *
                         Mat4::scaling(2 / size.width, 2 / size.height, 0);
        }
    }

    void bind() const {
        GL::setTarget(framebuffer, static_cast<int>(viewport.origin.x), static_cast<int>(viewport.origin.y),
                      static_cast<int>(viewport.size.width), static_cast<int>(viewport.size.height));
        applyClip();
    }
    void applyClip() const {
        if (!clip.on) return GL::endScissor();
        const float scaleX = viewport.size.width / size.width;
        const float scaleY = viewport.size.height / size.height;
        const int left = static_cast<int>(std::floor(viewport.origin.x + clip.region.getMinX() * scaleX));
        const int bottom = static_cast<int>(std::floor(viewport.origin.y + clip.region.getMinY() * scaleY));
        const int right = static_cast<int>(std::ceil(viewport.origin.x + clip.region.getMaxX() * scaleX));
        const int top = static_cast<int>(std::ceil(viewport.origin.y + clip.region.getMaxY() * scaleY));
        const bool empty = clip.region.size.width <= 0 || clip.region.size.height <= 0;
        GL::setScissor(left, bottom, empty ? 0 : right - left, empty ? 0 : top - bottom);
    }
};

Target windowTarget() {
    const GLView* view = Director::getInstance()->getOpenGLView();
    return view ? Target(0, view->getViewport(), view->getDesignResolutionSize()) : Target();
}

// The part of the region that lies in the area. The result never lies outside the area, even for an empty or infinite
// region.
Rect cut(const Rect& area, const Rect& region) {
    const float minX = std::clamp(std::max(area.getMinX(), region.getMinX()), area.getMinX(), area.getMaxX());
    const float minY = std::clamp(std::max(area.getMinY(), region.getMinY()), area.getMinY(), area.getMaxY());
    const float maxX = std::min(area.getMaxX(), region.getMaxX());
    const float maxY = std::min(area.getMaxY(), region.getMaxY());
    return {minX, minY, std::max(0.0f, maxX - minX), std::max(0.0f, maxY - minY)};
}

Rect boundsOf(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    const auto lowest = [](float a, float b, float c, float d) { return std::min(std::min(a, b), std::min(c, d)); };
    const auto highest = [](float a, float b, float c, float d) { return std::max(std::max(a, b), std::max(c, d)); };
    const float x = lowest(a.x, b.x, c.x, d.x);
    const float y = lowest(a.y, b.y, c.y, d.y);
    return {x, y, highest(a.x, b.x, c.x, d.x) - x, highest(a.y, b.y, c.y, d.y) - y};
}

} // namespace

struct Renderer::Implementation : RenderQueue {
    std::vector<Batch> batches;
    std::vector<QuadRange> ranges;
    std::vector<Custom> customs;
    std::vector<Clip> clips;
    std::vector<RefPtr<Ref>> held; // the objects that entries point to
    std::vector<RefPtr<Ref>> released;
    std::vector<Area> areas; // the last one is being filled; the first is the window's, once it was needed
    int queued = 0;
    int culled = 0;

    bool rendering = false;
    std::vector<Target> targets; // the last one is being drawn into
    RefPtr<GLProgram> defaultProgram;
    unsigned int buffer = 0;
    unsigned int white = 0; // a texture of one texel
    unsigned int quadIndices = 0;
    int quadIndexCapacity = 0;

    const Rect& visibleArea() {
        if (areas.empty()) areas.push_back({{Vec2::ZERO, windowTarget().size}, {}});
        return areas.back().visible;
    }

    void prepareDevice() {
        if (buffer) return;
        buffer = GL::createBuffer();
        const uint32_t texel = 0xffffffff;
        white = GL::createTexture(Texture2D::PixelFormat::RGBA8888, 1, 1, &texel);
        // One texel, so there is nothing to mix.
        GL::setTextureParameters(white, nearest, nearest, clampToEdge, clampToEdge);
        quadIndices = GL::createBuffer();
    }

    void reserveQuadIndices(int quads) {
        if (quads <= quadIndexCapacity) return;
        quadIndexCapacity = std::max(quads, quadIndexCapacity * 2);
        std::vector<uint32_t> pattern;
        pattern.reserve(static_cast<size_t>(quadIndexCapacity) * 6);
        for (uint32_t corner = 0; corner < static_cast<uint32_t>(quadIndexCapacity) * 4; corner += 4) {
            for (uint32_t index : {0, 1, 2, 2, 1, 3}) pattern.push_back(corner + index);
        }
        GL::fillBuffer(quadIndices, pattern.data(), pattern.size() * sizeof(uint32_t));
    }

    void applyMaterial(const Entry& entry, const Mat4& matrix, float opacity) {
        GL::bindTexture2D(entry.texture ? entry.texture : white);
        GLProgram* program = entry.programState ? entry.programState->getGLProgram() : defaultProgram.get();
        GL::blendFunc(entry.blend.src, entry.blend.dst, entry.multiplied || program->isMultiplied());
        program->use();
        program->setUniformsForBuiltins(matrix, opacity, entry.multiplied);
        if (entry.programState) entry.programState->apply();
        GL::enableVertexAttribs(GL::VERTEX_ATTRIBUTES_ALL);
    }

    void beginTarget(const TargetStart& start) {
        const Rect whole(Vec2::ZERO, start.size);
        Target target = start.isWindow ? windowTarget() : Target(start.target->getFramebuffer(), whole, start.size);
        if (start.isWindow) {
            target.clip = {true, whole}; // the bars beside the picture stay black
        }
        target.masksBefore = GL::getMasks();
        target.bind();
        GL::setMasks({});
        const Color4F& color = start.color;
        if (start.clears) GL::clear(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
        targets.push_back(target);
    }

    void endTarget() {
        const GL::Masks masks = targets.back().masksBefore;
        targets.pop_back();
        targets.back().bind();
        GL::setMasks(masks);
    }
};

// --- commands ---

void TrianglesCommand::init(float globalZ, Texture2D* texture, GLProgramState* programState, BlendFunc blend,
                            const Triangles& triangles, const Mat4& transform, uint32_t flags) {
    mGlobalZ = globalZ;
    mMaterial = {programState, texture, blend};
    mTriangles = triangles;
    mTransform = transform;
}

void CustomCommand::init(float globalZ, const Mat4& transform, uint32_t flags) {
    mGlobalZ = globalZ;
    mTransform = transform;
}

CustomCommand::~CustomCommand() {
    if (!mQueue) return;
    for (Custom& custom : mQueue->mImplementation->customs) {
        if (custom.command == this) custom.command = nullptr;
    }
}

// --- queueing ---

Renderer::Renderer() : mImplementation(std::make_unique<Implementation>()) {}

Renderer::~Renderer() {
    Implementation& r = *mImplementation;
    for (const Custom& custom : r.customs) {
        if (custom.command) custom.command->mQueue = nullptr;
    }
    if (!r.buffer) return;
    GL::deleteBuffer(r.buffer);
    GL::deleteBuffer(r.quadIndices);
    GL::deleteTexture(r.white);
}

void Renderer::addCommand(TrianglesCommand* command) {
    const TrianglesCommand::Triangles& triangles = command->mTriangles;
    const Room room = addTriangles(command->mGlobalZ, command->mMaterial, triangles.vertexCount, triangles.indexCount);
    for (int i = 0; i < triangles.vertexCount; ++i) {
        const Vertex& vertex = triangles.vertices[i];
        const Vec2 place = command->mTransform.transformPoint({vertex.x, vertex.y});
        room.vertices[i] = {place.x, place.y, vertex.u, vertex.v, vertex.color};
    }
    for (int i = 0; i < triangles.indexCount; ++i) room.indices[i] = room.firstVertex + triangles.indices[i];
}

void Renderer::addCommand(CustomCommand* command) {
    Implementation& r = *mImplementation;
    r.add(Kind::Custom, command->mGlobalZ, r.customs.size());
    r.customs.push_back({command, command->mTransform});
    command->mQueue = this;
    ++r.queued;
}

Renderer::Room Renderer::addTriangles(float globalZ, const Material& material, int vertexCount, int indexCount) {
    return addTriangles(globalZ, material, vertexCount, indexCount, RenderQueue::everywhere);
}

Renderer::Room Renderer::addTriangles(float globalZ, const Material& material, int vertexCount, int indexCount,
                                      const Rect& bounds) {
    Implementation& r = *mImplementation;
    Entry entry(Kind::Triangles, globalZ, r.indices.used, material);
    entry.bounds = bounds;
    if (r.entries.empty() || !r.entries.back().mayJoin(entry)) {
        r.add(entry);
        if (material.programState) r.held.emplace_back(material.programState);
    } else {
        r.entries.back().bounds.merge(bounds);
    }
    r.entries.back().count += static_cast<uint32_t>(indexCount);
    ++r.queued;
    const auto firstVertex = static_cast<uint32_t>(r.vertices.used);
    return {r.vertices.take(static_cast<size_t>(vertexCount)), r.indices.take(static_cast<size_t>(indexCount)),
            firstVertex};
}

void Renderer::addQuad(float globalZ, const Material& material, const Vertex (&corners)[4]) {
    const auto at = [&](int corner) { return Vec2(corners[corner].x, corners[corner].y); };
    const Rect bounds = boundsOf(at(0), at(1), at(2), at(3));
    if (!mImplementation->visibleArea().intersectsRect(bounds)) {
        ++mImplementation->culled;
        return;
    }
    const Room room = addTriangles(globalZ, material, 4, 6, bounds);
    std::copy(std::begin(corners), std::end(corners), room.vertices);
    const uint32_t first = room.firstVertex;
    const uint32_t indices[] = {first, first + 1, first + 2, first + 2, first + 1, first + 3};
    std::copy(std::begin(indices), std::end(indices), room.indices);
}

bool Renderer::isVisible(const Mat4& transform, const Rect& rect) {
    const bool visible = meetsTarget(transform, rect);
    if (!visible) ++mImplementation->culled;
    return visible;
}

bool Renderer::meetsTarget(const Mat4& transform, const Rect& rect) {
    return mImplementation->visibleArea().intersectsRect(
        boundsOf(transform.transformPoint({rect.getMinX(), rect.getMinY()}),
                 transform.transformPoint({rect.getMaxX(), rect.getMinY()}),
                 transform.transformPoint({rect.getMinX(), rect.getMaxY()}),
                 transform.transformPoint({rect.getMaxX(), rect.getMaxY()})));
}

void Renderer::addBatch(float globalZ, const Material& material, Ref* owner, unsigned int buffer,
                        std::span<const QuadRange> ranges, const Mat4& transform, float opacity) {
    Implementation& r = *mImplementation;
    r.add({Kind::Batch, globalZ, r.batches.size(), material});
    r.batches.push_back(
        {buffer, static_cast<uint32_t>(r.ranges.size()), static_cast<uint32_t>(ranges.size()), opacity, transform});
    r.ranges.insert(r.ranges.end(), ranges.begin(), ranges.end());
    r.held.emplace_back(owner);
    ++r.queued;
}

void Renderer::beginTarget(RenderTexture* target, const Color4F* clearColor) {
    Implementation& r = *mImplementation;
    r.visibleArea(); // creates the window's area, which must be the first
    const Size& size = target->getTexture()->getContentSize();
    r.add(Kind::BeginTarget, 0, r.targetStarts.size());
    r.targetStarts.push_back({target, target->getTexture()->getName(), size, clearColor != nullptr, target->mKept,
                              clearColor ? *clearColor : Color4F()});
    r.areas.push_back({{Vec2::ZERO, size}, {}});
    r.held.emplace_back(target);
}

void Renderer::endTarget() {
    assert(mImplementation->areas.size() > 1);
    mImplementation->add(Kind::EndTarget, 0, 0);
    mImplementation->areas.pop_back();
}

void Renderer::beginClip(const Rect& region) {
    Implementation& r = *mImplementation;
    const Rect visible = cut(r.visibleArea(), region);
    r.areas.push_back({visible, {true, visible}});
    r.add(Kind::Clip, 0, r.clips.size());
    r.clips.push_back(r.areas.back().clip);
}

void Renderer::endClip() {
    Implementation& r = *mImplementation;
    assert(r.areas.size() > 1);
    r.areas.pop_back();
    r.add(Kind::Clip, 0, r.clips.size());
    r.clips.push_back(r.areas.back().clip);
}

// --- drawing ---

Vec2 Renderer::toPixel(Vec2 place) {
    // The projection moves the picture by half of the nudge, as a screen is two units wide there, and graphics hardware
    // rounds corners to 1/256 of a pixel.
    constexpr float half = 0.5f + nudge / 2 + 1 / 512.0f;
    return {std::ceil(place.x - half), std::ceil(place.y - half)};
}

const Mat4& Renderer::getProjection() const {
    assert(mImplementation->rendering);
    return mImplementation->targets.empty() ? Mat4::IDENTITY : mImplementation->targets.back().projection;
}

GLProgram* Renderer::getDefaultProgram() {
    if (!mImplementation->defaultProgram) mImplementation->defaultProgram = GLProgram::createDefault();
    return mImplementation->defaultProgram;
}

void Renderer::clearWindow() {
    windowTarget().bind();
    GL::clear(0, 0, 0, 1);
}

void Renderer::render() {
    Implementation& r = *mImplementation;
    assert(!r.rendering);
    assert(r.areas.size() <= 1); // every begin...() had its end...()
    mStats = {0, 0, r.queued, r.culled, 0};
    if (!r.entries.empty()) {
        r.rendering = true;
        getDefaultProgram();
        r.prepareDevice();
        const Target window = windowTarget();
        r.rewrite(window.size, window.viewport.size);
        GL::fillBuffer(r.buffer, r.vertices.items.data(), r.vertices.used * sizeof(Vertex), r.indices.items.data(),
                       r.indices.used * sizeof(uint32_t));
        r.targets.assign(1, window);
        r.targets.back().bind();
        for (size_t i = 0; i < r.entries.size(); ++i) execute(i);
        r.targets.front().bind();
        r.targets.clear();
        r.rendering = false;
    }
    emptyQueue();
}

void Renderer::execute(size_t place) {
    Implementation& r = *mImplementation;
    const Entry& entry = r.entries[place];
    switch (entry.kind) {
    case Kind::Triangles:
        if (entry.count == 0) break;
        r.applyMaterial(entry, r.targets.back().projection, 1);
        GL::bindVertices(r.buffer, r.buffer);
        GL::drawTriangles(r.vertices.used * sizeof(Vertex) + entry.first * sizeof(uint32_t),
                          static_cast<int>(entry.count));
        ++mStats.drawCalls;
        mStats.triangles += static_cast<int>(entry.count / 3);
        break;
    case Kind::Batch:
        drawBatch(place);
        break;
    case Kind::Custom:
        runCustom(entry.first);
        break;
    case Kind::BeginTarget:
        r.beginTarget(r.targetStarts[entry.first]);
        break;
    case Kind::EndTarget:
        r.endTarget();
        break;
    case Kind::Clip:
        r.targets.back().clip = r.clips[entry.first];
        r.targets.back().applyClip();
        break;
    }
}

void Renderer::drawBatch(size_t place) {
    Implementation& r = *mImplementation;
    const Entry& entry = r.entries[place];
    const Batch& batch = r.batches[entry.first];
    const std::span ranges(r.ranges.data() + batch.firstRange, batch.rangeCount);
    if (ranges.empty()) return;
    r.reserveQuadIndices(ranges.back().first + ranges.back().count);
    r.applyMaterial(entry, r.targets.back().projection * batch.transform, batch.opacity);
    GL::bindVertices(batch.buffer, r.quadIndices);
    for (const QuadRange& range : ranges) {
        GL::drawTriangles(static_cast<size_t>(range.first) * 6 * sizeof(uint32_t), range.count * 6);
        ++mStats.drawCalls;
        mStats.triangles += range.count * 2;
    }
}

void Renderer::runCustom(size_t place) {
    const Custom custom = mImplementation->customs[place];
    if (!custom.command) return;
    ++mStats.customCommands;
    if (!GL::hasContext() || !custom.command->func) return;
    GL::bindVertices(0, 0); // the command may draw vertices from the program's own memory
    custom.command->mTransform = custom.transform;
    custom.command->func();
    GL::forgetState();
}

void Renderer::emptyQueue() {
    Implementation& r = *mImplementation;
    for (const Custom& custom : r.customs) {
        if (custom.command) custom.command->mQueue = nullptr;
    }
    r.empty();
    r.batches.clear();
    r.ranges.clear();
    r.customs.clear();
    r.clips.clear();
    r.areas.clear();
    r.queued = 0;
    r.culled = 0;
    std::swap(r.held, r.released); // destructors may queue something
    r.released.clear();
}

} // namespace cocos2d
