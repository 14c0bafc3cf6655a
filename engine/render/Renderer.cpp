#include "render/Renderer.h"

#include "base/Director.h"
#include "platform/GLView.h"
#include "render/GLProgram.h"
#include "render/GLProgramState.h"
#include "render/Graphics.h"
#include "render/RenderTexture.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace cocos2d {

namespace {

constexpr unsigned int nearest = 0x2600, clampToEdge = 0x812f; // texture parameters of OpenGL
// Everything is drawn a hair farther left and lower. The centre of a pixel then never lies on the border of two texels,
// where pictures would show a line of the neighbouring texels, in the window another than in a target. The size is
// chosen so that objects, whose places are often sums of whole hundredths, don't reach such a border again.
constexpr float nudge = 1 / 200.0f;
constexpr Rect everywhere(-1e30f, -1e30f, 2e30f, 2e30f);

enum class Kind : uint8_t { Triangles, Batch, Custom, BeginTarget, EndTarget, Clip };

// One step of the drawing. `first` and `count` count indices for triangles; for other kinds, they are places in the
// list of the kind.
struct Entry {
    Kind kind;
    float globalZ;
    uint32_t first;
    uint32_t count = 0;
    uint32_t number = 0;      // order in which entries were queued
    unsigned int texture = 0; // 0 for plain colour
    BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    GLProgramState* programState = nullptr;
    bool multiplied = false; // whether the texture's colours are, and the default program draws them
    Rect bounds = everywhere;

    Entry(Kind kind, float globalZ, uint32_t first) : kind(kind), globalZ(globalZ), first(first) {}
    Entry(Kind kind, float globalZ, size_t first, const Material& material)
        : Entry(kind, globalZ, static_cast<uint32_t>(first)) {
        texture = material.texture ? material.texture->getName() : 0;
        blend = material.blend;
        programState = material.programState;
        multiplied = material.texture && material.texture->isTarget() && !programState;
    }

    bool mayJoin(const Entry& other) const {
        return kind == other.kind && globalZ == other.globalZ && texture == other.texture && blend == other.blend &&
               programState == other.programState;
    }
    bool isBorder() const { return kind > Kind::Custom; } // entries are never sorted across a border
};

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

struct TargetStart {
    RenderTexture* target;
    unsigned int texture;
    Size size;
    bool clears;
    bool isKept;
    Color4F color;
    bool isWindow = false; // the picture is drawn directly into the window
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

// Whether a quad covers the whole target with its sides parallel to the target's. The corners stand as addQuad() queues
// them.
bool covers(const Vertex* const (&corners)[4], const Size& size) {
    const Vertex &a = *corners[0], &b = *corners[1], &c = *corners[2], &d = *corners[3];
    return a.x == b.x && c.x == d.x && a.y == c.y && b.y == d.y && std::min(a.x, c.x) <= 0 && std::min(a.y, b.y) <= 0 &&
           std::max(a.x, c.x) >= size.width && std::max(a.y, b.y) >= size.height;
}

// A list that grows but never shrinks or clears: each frame writes over the last one's items.
template<class T>
struct Store {
    std::vector<T> items;
    size_t used = 0;

    T* take(size_t count) {
        if (used + count > items.size()) items.resize(std::max(items.size() * 2, used + count));
        used += count;
        return items.data() + used - count;
    }
};

} // namespace

struct Renderer::Implementation {
    Store<Vertex> vertices;
    Store<uint32_t> indices;
    Store<uint32_t> joinedIndices;
    std::vector<size_t> heads; // for each entry, the first of the entries that are drawn together with it
    std::vector<Entry> entries;
    std::vector<Batch> batches;
    std::vector<QuadRange> ranges;
    std::vector<Custom> customs;
    std::vector<TargetStart> targetStarts;
    std::vector<Clip> clips;
    std::vector<RefPtr<Ref>> held; // the objects that entries point to
    std::vector<RefPtr<Ref>> released;
    std::vector<Area> areas; // the last one is being filled; the first is the window's, once it was needed
    bool needsSorting = false;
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

    Entry& add(Entry entry) {
        entry.number = static_cast<uint32_t>(entries.size());
        if (entry.globalZ != 0) needsSorting = true;
        return entries.emplace_back(entry);
    }
    void add(Kind kind, float globalZ, size_t place) { add({kind, globalZ, static_cast<uint32_t>(place)}); }

    void sortBetweenBorders() {
        const auto isBorder = [](const Entry& entry) { return entry.isBorder(); };
        for (auto first = entries.begin(); first != entries.end();) {
            const auto last = std::find_if(first, entries.end(), isBorder);
            std::sort(first, last, [](const Entry& a, const Entry& b) {
                return a.globalZ != b.globalZ ? a.globalZ < b.globalZ : a.number < b.number;
            });
            first = last == entries.end() ? last : last + 1;
        }
    }

    // Sprites with different textures often alternate without touching each other. An entry then joins the last one
    // with the same material, if that was queued shortly before and nothing between them is covered. The picture stays
    // the same, and many sprites take few draw calls.
    void joinTriangles() {
        constexpr size_t reach = 32; // entries; looking further costs more than it saves
        heads.clear();
        bool anyJoins = false;
        for (size_t place = 0; place < entries.size(); ++place) {
            heads.push_back(findHead(place, place > reach ? place - reach : 0));
            anyJoins = anyJoins || heads[place] != place;
        }
        if (!anyJoins) return;
        joinedIndices.used = 0;
        auto kept = entries.begin();
        for (size_t place = 0; place < entries.size(); ++place) {
            if (heads[place] != place) continue;
            Entry entry = entries[place];
            if (entry.kind == Kind::Triangles) {
                entry.first = static_cast<uint32_t>(joinedIndices.used);
                const size_t end = std::min(entries.size(), place + reach + 1);
                for (size_t member = place; member < end; ++member) {
                    if (heads[member] != place) continue;
                    const uint32_t* own = indices.items.data() + entries[member].first;
                    std::copy_n(own, entries[member].count, joinedIndices.take(entries[member].count));
                }
                entry.count = static_cast<uint32_t>(joinedIndices.used) - entry.first;
            }
            *kept++ = entry; // later entries are still to be read
        }
        entries.erase(kept, entries.end());
        std::swap(indices, joinedIndices);
    }

    // Finds the entry with which the entry at this place can be drawn, not before `earliest`. Gives the place itself
    // when there is none.
    size_t findHead(size_t place, size_t earliest) const {
        const Entry& entry = entries[place];
        if (entry.kind != Kind::Triangles) return place;
        for (size_t other = place; other-- > earliest;) {
            const Entry& before = entries[other];
            if (before.kind != Kind::Triangles || before.globalZ != entry.globalZ) break;
            if (heads[other] == other && before.mayJoin(entry)) return other;
            if (before.bounds.intersectsRect(entry.bounds)) earliest = std::max(earliest, heads[other]);
        }
        return place;
    }

    // False when the entry doesn't begin with a quad.
    bool findCorners(const Entry& entry, const Vertex* (&corners)[4]) const {
        if (entry.kind != Kind::Triangles || entry.count < 6) return false;
        const uint32_t* index = indices.items.data() + entry.first;
        if (index[3] != index[2] || index[4] != index[1]) return false;
        const uint32_t places[] = {index[0], index[1], index[2], index[5]};
        for (int i = 0; i < 4; ++i) corners[i] = &vertices.items[places[i]];
        return true;
    }

    // Whether the quad shows the target's picture on the target's own place, pixel by pixel.
    bool isCopy(const Entry& entry, const TargetStart& start) const {
        const Vertex* corners[4];
        if (!entry.multiplied || entry.count != 6 || entry.blend != BlendFunc::ALPHA_NON_PREMULTIPLIED ||
            !findCorners(entry, corners)) {
            return false;
        }
        return std::all_of(std::begin(corners), std::end(corners), [&](const Vertex* corner) {
            return corner->color == Color4B::WHITE && std::abs(corner->x - corner->u * start.size.width) < 0.01f &&
                   std::abs(corner->y - corner->v * start.size.height) < 0.01f;
        });
    }

    // Avoids a copy: a target that isn't kept, and whose picture fills the black window before anything else, is drawn
    // directly into the window. When the window enlarges the picture, the copy remains, but without blending.
    void skipTarget() {
        const auto found = std::find_if(targetStarts.begin(), targetStarts.end(),
                                        [](const TargetStart& start) { return !start.isKept && start.clears; });
        if (found == targetStarts.end()) return;
        const auto isShownBy = [&](const Entry& entry) { return entry.texture == found->texture; };
        const auto isSame = [&](const TargetStart& start) { return start.texture == found->texture; };
        if (std::count_if(entries.begin(), entries.end(), isShownBy) != 1 ||
            std::count_if(targetStarts.begin(), targetStarts.end(), isSame) != 1) {
            return;
        }
        int depth = 0;
        bool isDrawn = false;
        const auto first = std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) {
            if (entry.kind == Kind::EndTarget) return --depth < 0;
            if (entry.kind != Kind::BeginTarget) return depth == 0;
            if (depth++ == 0 && &targetStarts[entry.first] == &*found) isDrawn = true;
            return false;
        });
        const Target window = windowTarget();
        if (first == entries.end() || !isDrawn || !isShownBy(*first) || !isCopy(*first, *found) ||
            window.size != found->size) {
            return;
        }
        found->isWindow = window.viewport.size == found->size;
        if (found->isWindow) {
            entries.erase(first);
        } else {
            first->blend = {1, 0}; // ONE, ZERO
        }
    }

    // An opaque rectangle over the whole target at the beginning is replaced by clearing the target with its colour.
    Color4F takeBackground(Entry& entry, const TargetStart& start) const {
        const Vertex* corners[4];
        if (entry.texture || entry.programState || entry.blend != BlendFunc::ALPHA_NON_PREMULTIPLIED ||
            !findCorners(entry, corners) || !covers(corners, start.size)) {
            return start.color;
        }
        const Color4B color = corners[0]->color;
        for (const Vertex* corner : corners) {
            if (corner->color != color || color.a != 255) return start.color;
        }
        entry.first += 6;
        entry.count -= 6;
        return Color4F(color);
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

    void beginTarget(const TargetStart& start, Entry& next) {
        const Rect whole(Vec2::ZERO, start.size);
        Target target = start.isWindow ? windowTarget() : Target(start.target->getFramebuffer(), whole, start.size);
        if (start.isWindow) {
            target.clip = {true, whole}; // the bars beside the picture stay black
        }
        target.masksBefore = GL::getMasks();
        target.bind();
        GL::setMasks({});
        if (start.clears) {
            const Color4F color = takeBackground(next, start);
            GL::clear(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
        }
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
    return addTriangles(globalZ, material, vertexCount, indexCount, everywhere);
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
        if (r.needsSorting) r.sortBetweenBorders();
        r.skipTarget();
        r.joinTriangles();
        GL::fillBuffer(r.buffer, r.vertices.items.data(), r.vertices.used * sizeof(Vertex), r.indices.items.data(),
                       r.indices.used * sizeof(uint32_t));
        r.targets.assign(1, windowTarget());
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
        r.beginTarget(r.targetStarts[entry.first], r.entries[place + 1]);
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
    r.vertices.used = 0;
    r.indices.used = 0;
    r.entries.clear();
    r.batches.clear();
    r.ranges.clear();
    r.customs.clear();
    r.targetStarts.clear();
    r.clips.clear();
    r.areas.clear();
    r.needsSorting = false;
    r.queued = 0;
    r.culled = 0;
    std::swap(r.held, r.released); // destructors may queue something
    r.released.clear();
}

} // namespace cocos2d
