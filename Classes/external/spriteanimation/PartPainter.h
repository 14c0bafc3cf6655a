#pragma once

#include "base/Rect.h"
#include "render/Graphics.h"
#include "render/Renderer.h"

#include <memory>
#include <vector>

namespace ss {

// Draws the triangles of parts. Parts that blend like sprites join the renderer's queue, where a whole crowd takes a
// few draw calls. An animation with masks, or with colours and blend types of its own, is collected instead. It is
// drawn at its turn, in one step for all neighbours with the same style.
class PartPainter {
public:
    enum Program : int { plain, mask, wholeMix, cornerMix, add, subtract, programCount };

    struct Style {
        cocos2d::Texture2D* texture;
        int blendType = 0; // of PartRecord
        Program program = plain;
        float rate = 0; // parameter of the program: a threshold, a share or an opacity
        cocos2d::GL::Stencil stencil = cocos2d::GL::Stencil::Off;
        bool operator==(const Style&) const = default;
    };
    static bool isPlain(int blendType) { return blendType == 0 || blendType == 2; }

    PartPainter(cocos2d::Renderer* renderer, float globalZ); // queues everything at once; only for plain styles
    ~PartPainter();
    static PartPainter& getCollector(); // the one painter that collects
    static void purge();                // destroys the collecting painter and its programs

    void drawQuad(const Style& style, const cocos2d::Vertex (&corners)[4]);
    struct Room {
        cocos2d::Vertex* vertices;
        uint32_t* indices;
        uint32_t firstVertex; // to be added to every index
    };
    Room drawTriangles(const Style& style, size_t vertexCount, size_t indexCount); // the caller fills the room at once
    void clearStencil();

    void draw();             // draws everything that was collected; for custom commands
    cocos2d::Rect measure(); // gives the area of everything that was collected, without drawing it

private:
    struct Step {
        Style style;
        bool clearsStencil;
        size_t firstIndex, indexCount;
    };
    struct Device;

    PartPainter();
    void clear();

    cocos2d::Renderer* mRenderer = nullptr; // null for the collecting painter
    float mGlobalZ = 0;
    std::unique_ptr<Device> mDevice; // only for the collecting painter
    std::vector<cocos2d::Vertex> mVertices;
    std::vector<uint32_t> mIndices;
    std::vector<Step> mSteps;
};

} // namespace ss
