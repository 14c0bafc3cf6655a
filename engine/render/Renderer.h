#pragma once

#include "base/Color.h"
#include "base/Mat4.h"
#include "base/Rect.h"
#include "base/Ref.h"

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

namespace cocos2d {

class GLProgramState;
class Texture2D;

struct BlendFunc {
    unsigned int src;
    unsigned int dst;
    static const BlendFunc ALPHA_NON_PREMULTIPLIED; // (SRC_ALPHA, ONE_MINUS_SRC_ALPHA), the default everywhere
    static const BlendFunc ADDITIVE;                // (SRC_ALPHA, ONE)
    bool operator==(const BlendFunc&) const = default;
};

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
    const Mat4& getTransform() const { return mTransform; }
    std::function<void()> func;

private:
    friend class Renderer;
    float mGlobalZ = 0;
    Mat4 mTransform;
    int mQueued = 0;
};

// Collects what the nodes want drawn and executes it in few draw calls: neighbours with the same material become one.
//
// Entries run in the order in which they were queued; between two targets or clips they are sorted by global z, stably.
// The queue also works outside the director's own drawing: visits, then render(), at any moment of a tick.
// Colours inside render targets are premultiplied; pictures and vertex colours are not.
class Renderer {
public:
    struct Stats { // of the last render()
        int drawCalls = 0;
        int triangles = 0;
        int entries = 0;
        int culledNodes = 0;
        int customCommands = 0;
    };

    Renderer();
    ~Renderer();

    void render(); // executes and empties the queue; leaves framebuffer, viewport and scissor as they were
    const Stats& getStats() const { return mStats; }

    void addCommand(TrianglesCommand* command); // vertices are transformed and copied now
    void addCommand(CustomCommand* command);

    // The direct way of the engine's own nodes: room for vertices (in the target's space) that the caller fills in.
    // Indices count from the first of these vertices.
    struct Room {
        Vertex* vertices;
        uint32_t* indices;
        uint32_t firstVertex; // to be added to every index
    };
    Room addTriangles(float globalZ, const Material& material, int vertexCount, int indexCount);
    void addQuad(float globalZ, const Material& material, const Vertex (&corners)[4]); // 0-1-2, 2-1-3

    // False, and counted as culled, when the transformed rectangle lies outside the target that is being filled.
    bool isVisible(const Mat4& transform, const Rect& rect);

    const Mat4& getProjection() const; // of the target being drawn; valid inside a custom command

private:
    struct Implementation;
    Implementation* mImplementation;
    Stats mStats;
};

} // namespace cocos2d
