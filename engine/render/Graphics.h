#pragma once

#include "base/Mat4.h"
#include "render/Texture2D.h"

#include <cstdint>

// Every OpenGL call of the engine. Without a context these functions do nothing, and the creating ones give running
// numbers, so textures, programs and nodes work the same in a player without a window.
namespace cocos2d::GL {

// --- context ---
// Called by the window, whose context must be current; false when the driver lacks something that the engine needs.
bool initialize();
void shutdown(); // called by the window, before the context goes
bool hasContext();
const char* getText(const char* name); // "vendor", "renderer", "version"; "" without context
int getMaxTextureSize();

// --- textures ---
// Pixels are given row by row without padding.
unsigned int createTexture(Texture2D::PixelFormat format, int width, int height, const void* pixels);
// Replaces the texture by an empty one of another size.
void reserveTexture(unsigned int texture, Texture2D::PixelFormat format, int width, int height);
void updateTexture(unsigned int texture, Texture2D::PixelFormat format, int x, int y, int width, int height,
                   const void* pixels);
void setTextureParameters(unsigned int texture, unsigned int min, unsigned int mag, unsigned int wrapS,
                          unsigned int wrapT);
void deleteTexture(unsigned int texture);

// --- remembered state: setting the same value again costs nothing ---
// After a custom command the renderer forgets the remembered state, so the command may call OpenGL directly.
constexpr unsigned int ATTRIBUTE_POSITION = 0, ATTRIBUTE_COLOR = 1, ATTRIBUTE_TEX_COORD = 2;
constexpr unsigned int VERTEX_ATTRIBUTES_ALL = 7; // a bit for each of them
void bindTexture2D(unsigned int texture);         // to unit 0
void bindTexture2D(unsigned int unit, unsigned int texture);
// With the source factor SRC_ALPHA, alpha itself is blended by (ONE, ONE_MINUS_SRC_ALPHA), so that pictures drawn into
// a transparent target keep their look. With `multiplied`, the source's colours are multiplied by their alpha already.
void blendFunc(unsigned int source, unsigned int destination, bool multiplied = false);
void useProgram(unsigned int program);
void enableVertexAttribs(unsigned int bits);
void forgetState();

// --- programs ---
unsigned int createProgram(const char* vertexSource, const char* fragmentSource); // 0 and a log line on failure
void bindAttribute(unsigned int program, unsigned int index, const char* name);
bool linkProgram(unsigned int program);
int getUniformLocation(unsigned int program, const char* name); // -1 for an unknown name, and without context
void deleteProgram(unsigned int program);
// Sets a uniform of the program in use. Nothing happens for location -1.
void setUniform(int location, int value);
void setUniform(int location, const float* values, int count); // count is 1 to 4
void setUniform(int location, const Mat4& matrix);

// --- buffers and drawing ---
unsigned int createBuffer();
void deleteBuffer(unsigned int buffer);
// The old memory is thrown away, so nothing waits for the graphics card.
void fillBuffer(unsigned int buffer, const void* data, size_t size);
void updateBuffer(unsigned int buffer, size_t offset, const void* data, size_t size);
// Puts both parts into one buffer with one upload. The indices begin where the vertices end.
void fillBuffer(unsigned int buffer, const void* vertices, size_t vertexSize, const void* indices, size_t indexSize);
// Vertices are records of Vertex; buffers 0, 0: the program's own memory.
void bindVertices(unsigned int vertexBuffer, unsigned int indexBuffer);
void drawTriangles(size_t firstIndexOffset, int indexCount); // offset in bytes; indices of 32 bits

// --- targets ---
unsigned int createFramebuffer(unsigned int texture, unsigned int depthStencil);
void deleteFramebuffer(unsigned int framebuffer);
unsigned int createDepthStencil(int width, int height);
void deleteDepthStencil(unsigned int depthStencil);
void setTarget(unsigned int framebuffer, int x, int y, int width, int height); // 0: the window
void clear(float r, float g, float b, float a); // clears the target's colour; masks begin with clearStencil()
void setScissor(int x, int y, int width, int height);
void endScissor();
// RGBA, bottom row first. Nothing is written without context.
void readPixels(unsigned int framebuffer, int x, int y, int width, int height, uint8_t* pixels);

// State that a custom command may leave switched on for the commands after it.
struct Masks {
    bool color[4] = {true, true, true, true};
    bool stencilTest = false;
};
Masks getMasks();
void setMasks(const Masks& masks);

// --- only for custom commands, which set everything back before they end ---
struct Blending { // factors of OpenGL
    unsigned int source, destination, alphaSource, alphaDestination;
    bool subtracts = false; // subtracts the source from what is there
};
void setBlending(const Blending& blending); // the renderer sets its own factors again, but keeps adding or subtracting
// How drawing uses the stencil buffer. SetOne and CountUp write to it instead of showing colours: 1, or one more, where
// something is drawn. OnlyEven draws where the count is even.
enum class Stencil { Off, SetOne, CountUp, OnlyEven };
// Colours are masked as `masks` says, except while the stencil buffer is written to.
void setStencil(Stencil use, const Masks& masks);
void clearStencil();

} // namespace cocos2d::GL
