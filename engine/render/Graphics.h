#pragma once

#include "base/Mat4.h"
#include "render/Texture2D.h"

#include <cstdint>

// Every OpenGL call of the engine. Without a context these functions return at once and the creating ones give running
// numbers, so textures, programs and nodes work the same in a player that shows nothing.
namespace cocos2d::GL {

// --- context ---
bool initialize(); // by the window, its context being current; false when the driver lacks something we need
void shutdown();   // by the window, before the context goes
bool hasContext();
const char* getText(const char* name); // "vendor", "renderer", "version"; "" without context
int getMaxTextureSize();

// --- textures ---
// Rows follow each other without padding.
unsigned int createTexture(Texture2D::PixelFormat format, int width, int height, const void* pixels);
void reserveTexture(unsigned int texture, Texture2D::PixelFormat format, int width, int height); // of another size
void updateTexture(unsigned int texture, Texture2D::PixelFormat format, int x, int y, int width, int height,
                   const void* pixels);
void setTextureParameters(unsigned int texture, unsigned int min, unsigned int mag, unsigned int wrapS,
                          unsigned int wrapT);
void deleteTexture(unsigned int texture);

// --- state that is remembered, so that setting it again costs nothing ---
// After a custom command the renderer forgets what it knew, so raw calls there do no harm.
constexpr unsigned int ATTRIBUTE_POSITION = 0, ATTRIBUTE_COLOR = 1, ATTRIBUTE_TEX_COORD = 2;
constexpr unsigned int VERTEX_ATTRIBUTES_ALL = 7; // a bit for each of them
void bindTexture2D(unsigned int texture);         // to unit 0
void bindTexture2D(unsigned int unit, unsigned int texture);
// A source factor SRC_ALPHA blends alpha itself by (ONE, ONE_MINUS_SRC_ALPHA), so that things drawn into a transparent
// target keep their look. Multiplied: the source's colours are multiplied by their alpha already.
void blendFunc(unsigned int source, unsigned int destination, bool multiplied = false);
void useProgram(unsigned int program);
void enableVertexAttribs(unsigned int bits);
void forgetState();

// --- programs ---
unsigned int createProgram(const char* vertexSource, const char* fragmentSource); // 0 and a log line on failure
void bindAttribute(unsigned int program, unsigned int index, const char* name);
bool linkProgram(unsigned int program);
int getUniformLocation(unsigned int program, const char* name); // -1: unknown, also without context
void deleteProgram(unsigned int program);
// Of the program in use; nothing happens for location -1.
void setUniform(int location, int value);
void setUniform(int location, const float* values, int count); // 1 to 4
void setUniform(int location, const Mat4& matrix);

// --- buffers and drawing ---
unsigned int createBuffer();
void deleteBuffer(unsigned int buffer);
void fillBuffer(unsigned int buffer, const void* data, size_t size); // the old memory is thrown away, nobody waits
void updateBuffer(unsigned int buffer, size_t offset, const void* data, size_t size);
// Both parts in one buffer and one upload; the indices begin where the vertices end.
void fillBuffer(unsigned int buffer, const void* vertices, size_t vertexSize, const void* indices, size_t indexSize);
void bindVertices(unsigned int vertexBuffer, unsigned int indexBuffer); // records of Vertex; 0, 0: memory of our own
void drawTriangles(size_t firstIndexOffset, int indexCount);            // offset in bytes; indices of 32 bits

// --- targets ---
unsigned int createFramebuffer(unsigned int texture, unsigned int depthStencil);
void deleteFramebuffer(unsigned int framebuffer);
unsigned int createDepthStencil(int width, int height);
void deleteDepthStencil(unsigned int depthStencil);
void setTarget(unsigned int framebuffer, int x, int y, int width, int height); // 0: the window
void clear(float r, float g, float b, float a); // the target's colour; masks begin with clearStencil()
void setScissor(int x, int y, int width, int height);
void endScissor();
// RGBA, bottom row first. Nothing is written without context.
void readPixels(unsigned int framebuffer, int x, int y, int width, int height, uint8_t* pixels);

// What custom commands may leave switched on for those after them.
struct Masks {
    bool color[4] = {true, true, true, true};
    bool stencilTest = false;
};
Masks getMasks();
void setMasks(const Masks& masks);

// --- what only custom commands use; they set it back before they end ---
struct Blending { // factors of OpenGL
    unsigned int source, destination, alphaSource, alphaDestination;
    bool subtracts = false; // the source from what is there
};
void setBlending(const Blending& blending); // the renderer sets its own factors again, but adds as it finds it
// Counts in the stencil buffer where something is drawn, without its colours; or draws only where the count is even.
enum class Stencil { Off, SetOne, CountUp, OnlyEven };
void setStencil(Stencil use, const Masks& masks); // with the colours that these let through
void clearStencil();

} // namespace cocos2d::GL
