#pragma once

#include "base/Color.h"
#include "base/Mat4.h"
#include "base/Rect.h"
#include "base/Ref.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace cocos2d {

class GLProgram;
class GLProgramState;
class Renderer;
class RenderTexture;
class Texture2D;

struct BlendFunc { // factors of OpenGL
    unsigned int src;
    unsigned int dst;
    static const BlendFunc ALPHA_NON_PREMULTIPLIED; // (SRC_ALPHA, ONE_MINUS_SRC_ALPHA), the default everywhere
    static const BlendFunc ADDITIVE;                // (SRC_ALPHA, ONE)
    bool operator==(const BlendFunc&) const = default;
};
inline constexpr BlendFunc BlendFunc::ALPHA_NON_PREMULTIPLIED{0x0302, 0x0303}, BlendFunc::ADDITIVE{0x0302, 1};

// x and y already include the whole transform and the camera; the program only applies the target's projection.
struct Vertex {
    float x, y, u, v;
    Color4B color;
};

struct Material {
    GLProgramState* programState = nullptr; // null for the default program
    Texture2D* texture = nullptr;           // null for plain colour
    BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
};

// Triangles that a node queues by itself.
class TrianglesCommand {
public:
    struct Triangles {
        const Vertex* vertices;
        const uint16_t* indices;
        int vertexCount;
        int indexCount;
    };
    void init(float globalZ, Texture2D* texture, GLProgramState* programState, BlendFunc blend,
              const Triangles& triangles, const Mat4& transform, uint32_t flags);

private:
    friend class Renderer;
    float mGlobalZ = 0;
    Material mMaterial;
    Triangles mTriangles{};
    Mat4 mTransform;
};

// A function that runs at its turn in the queue and may call OpenGL. A command that is destroyed before its turn leaves
// the queue.
class CustomCommand {
public:
    CustomCommand() = default;
    CustomCommand(const CustomCommand&) = delete;
    CustomCommand& operator=(const CustomCommand&) = delete;
    ~CustomCommand();
    void init(float globalZ, const Mat4& transform = Mat4::IDENTITY, uint32_t flags = 0);
    const Mat4& getTransform() const { return mTransform; } // for use inside func: the transform it was queued with
    std::function<void()> func;

private:
    friend class Renderer;
    float mGlobalZ = 0;
    Mat4 mTransform;
    Renderer* mQueue = nullptr; // null while the command isn't queued
};

// Collects what the nodes draw and executes it in few draw calls. Neighbours with the same material are drawn together,
// and so are quads of the same material when no quad between them touches them.
//
// Entries run in the order in which they were queued; between two targets or clips they are sorted by global z, stably.
// The queue also works outside the director's own drawing: visits, then render(), at any moment of a tick.
// Colours inside render targets are premultiplied; pictures and vertex colours are not.
class Renderer {
public:
    struct Stats { // of the last render()
        int drawCalls = 0;
        int triangles = 0;
        int entries = 0; // what the nodes queued
        int culledNodes = 0;
        int customCommands = 0;
    };

    Renderer();
    ~Renderer();

    void clearWindow(); // to black, with the bars beside the picture
    void render();      // executes and empties the queue; leaves framebuffer, viewport and scissor as they were
    const Stats& getStats() const { return mStats; }

    void addCommand(TrianglesCommand* command); // transforms and copies the vertices at once
    void addCommand(CustomCommand* command);

    // For the engine's own nodes: gives room for vertices in the target's space. The caller fills it before anything
    // else is queued.
    struct Room {
        Vertex* vertices;
        uint32_t* indices;
        uint32_t firstVertex; // to be added to every index
    };
    Room addTriangles(float globalZ, const Material& material, int vertexCount, int indexCount);
    // The same for vertices that all lie inside the bounds. Such triangles can be drawn together with others of the
    // same material.
    Room addTriangles(float globalZ, const Material& material, int vertexCount, int indexCount, const Rect& bounds);
    // Queues the triangles 0-1-2 and 2-1-3. A quad outside the target isn't queued but counted as a culled node.
    void addQuad(float globalZ, const Material& material, const Vertex (&corners)[4]);

    // Whether the transformed rectangle meets the target that is being filled. If not, a culled node is counted.
    bool isVisible(const Mat4& transform, const Rect& rect);
    bool meetsTarget(const Mat4& transform, const Rect& rect); // isVisible() without counting

    // Sprites whose corners are already on the graphics card, in the space of the transform: four vertices to a quad,
    // in the order of addQuad(). The owner of the buffer is retained until the quads are drawn.
    struct QuadRange {
        int first;
        int count;
    };
    void addBatch(float globalZ, const Material& material, Ref* owner, unsigned int buffer,
                  std::span<const QuadRange> ranges, const Mat4& transform, float opacity);

    // Entries between begin and end are drawn into the target, or only inside the region (in the target's units). Both
    // may nest.
    void beginTarget(RenderTexture* target, const Color4F* clearColor);
    void endTarget();
    void beginClip(const Rect& region);
    void endClip();

    // The pixel that shows a point at the given place, when a unit is as large as a pixel.
    static Vec2 toPixel(Vec2 place);

    const Mat4& getProjection() const; // of the target being drawn; valid inside a custom command
    GLProgram* getDefaultProgram();

private:
    friend class CustomCommand;
    struct Implementation;
    void execute(size_t place);
    void drawBatch(size_t place);
    void runCustom(size_t place);
    void emptyQueue();

    std::unique_ptr<Implementation> mImplementation;
    Stats mStats;
};

} // namespace cocos2d
