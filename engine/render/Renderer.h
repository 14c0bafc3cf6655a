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

// x and y already hold the whole transform, camera included; only the target's projection goes to the program.
struct Vertex {
    float x, y, u, v;
    Color4B color;
};

struct Material {
    GLProgramState* programState = nullptr; // null: the default program
    Texture2D* texture = nullptr;           // null: plain colour
    BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
};

// Triangles that a node of the game's own queues.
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

// A function that runs at its turn in the queue and may call OpenGL. It takes itself out when destroyed before.
class CustomCommand {
public:
    CustomCommand() = default;
    CustomCommand(const CustomCommand&) = delete;
    CustomCommand& operator=(const CustomCommand&) = delete;
    ~CustomCommand();
    void init(float globalZ, const Mat4& transform = Mat4::IDENTITY, uint32_t flags = 0);
    const Mat4& getTransform() const { return mTransform; } // inside func: the one it was queued with
    std::function<void()> func;

private:
    friend class Renderer;
    float mGlobalZ = 0;
    Mat4 mTransform;
    Renderer* mQueue = nullptr; // while it stands in one
};

// Collects what the nodes want drawn and executes it in few draw calls: neighbours with the same material become one,
// and so do quads that have only others between them that they don't touch.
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

    void addCommand(TrianglesCommand* command); // vertices are transformed and copied now
    void addCommand(CustomCommand* command);

    // The direct way of the engine's own nodes: room for vertices (in the target's space) that the caller fills in
    // before it queues anything else.
    struct Room {
        Vertex* vertices;
        uint32_t* indices;
        uint32_t firstVertex; // to be added to every index
    };
    Room addTriangles(float globalZ, const Material& material, int vertexCount, int indexCount);
    // The same; none of them leaves the bounds, so that they can be drawn together with others like them.
    Room addTriangles(float globalZ, const Material& material, int vertexCount, int indexCount, const Rect& bounds);
    // Corners 0-1-2 and 2-1-3. Nothing is queued, and a node counted as culled, when they lie outside the target.
    void addQuad(float globalZ, const Material& material, const Vertex (&corners)[4]);

    // False, and counted as culled, when the transformed rectangle lies outside the target that is being filled.
    bool isVisible(const Mat4& transform, const Rect& rect);
    bool meetsTarget(const Mat4& transform, const Rect& rect); // the same, without counting

    // Sprites whose corners are on the graphics card already, in the space of the transform; four to a quad, corners as
    // in addQuad(). The owner of the buffer is held until it was drawn.
    struct QuadRange {
        int first;
        int count;
    };
    void addBatch(float globalZ, const Material& material, Ref* owner, unsigned int buffer,
                  std::span<const QuadRange> ranges, const Mat4& transform, float opacity);

    // What is queued between begin and end goes into the target, or shows only inside the region (in the target's
    // units). Both may nest.
    void beginTarget(RenderTexture* target, const Color4F* clearColor);
    void endTarget();
    void beginClip(const Rect& region);
    void endClip();

    // The pixel at which something is seen that stands at the place, while a unit is a pixel.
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
