#include "render/Graphics.h"

#include "platform/Platform.h"
#include "render/Renderer.h"

#include <GL/glew.h>

#include <cstddef>
#include <cstring>
#include <string>
#include <vector>

namespace cocos2d::GL {

namespace {

constexpr unsigned int unknown = ~0u;
constexpr unsigned int textureUnits = 8;

bool gContext = false;
unsigned int gRunningNumber = 1u << 30; // far from the names that a driver gives out

struct State {
    unsigned int textures[textureUnits];
    unsigned int unit;
    unsigned int blendSource, blendDestination;
    bool multiplied;
    unsigned int program;
    unsigned int attributes;
    unsigned int vertexBuffer, indexBuffer;
} gState;

unsigned int gFramebuffer = 0;

void selectUnit(unsigned int unit) {
    if (gState.unit == unit) return;
    gState.unit = unit;
    glActiveTexture(GL_TEXTURE0 + unit);
}

// The texels as the driver gets them. A picture with one byte per texel is white with that alpha. Both are written out
// here, because a driver that has to add the white itself takes a tenth of a second for a page of letters.
struct Texels {
    Texels(Texture2D::PixelFormat pixelFormat, int width, int height, const void* pixels) : data(pixels) {
        if (pixelFormat != Texture2D::PixelFormat::A8) return;
        format = GL_LUMINANCE_ALPHA;
        if (!pixels) return;
        pairs.assign(size_t(width) * height * 2, 255);
        for (size_t i = 1; i < pairs.size(); i += 2) pairs[i] = static_cast<const uint8_t*>(pixels)[i / 2];
        data = pairs.data();
    }

    GLenum format = GL_RGBA;
    const void* data;
    std::vector<uint8_t> pairs;
};

unsigned int compileShader(unsigned int program, GLenum type, const char* source) {
    const unsigned int shader = glCreateShader(type);
    const char* sources[] = {"#version 120\n", source};
    glShaderSource(shader, 2, sources, nullptr);
    glCompileShader(shader);
    int compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) {
        glAttachShader(program, shader);
    } else {
        char text[1024] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        log("A %s shader does not compile: %s", type == GL_VERTEX_SHADER ? "vertex" : "fragment", text);
    }
    glDeleteShader(shader); // OpenGL keeps the shader as long as the program needs it
    return compiled;
}

} // namespace

// --- context ---

bool initialize() {
    glewExperimental = GL_TRUE;
    if (glewInit() != GLEW_OK || !GLEW_VERSION_2_1 || !(GLEW_VERSION_3_0 || GLEW_ARB_framebuffer_object)) return false;
    gContext = true;
    gFramebuffer = 0;
    forgetState();
    glEnable(GL_BLEND);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    return true;
}

void shutdown() { gContext = false; }

bool hasContext() { return gContext; }

const char* getText(const char* name) {
    const struct {
        const char* name;
        GLenum value;
    } texts[] = {{"vendor", GL_VENDOR}, {"renderer", GL_RENDERER}, {"version", GL_VERSION}};
    if (!gContext) return "";
    for (const auto& text : texts) {
        if (std::strcmp(text.name, name) == 0) return reinterpret_cast<const char*>(glGetString(text.value));
    }
    return "";
}

int getMaxTextureSize() {
    static int size = 0;
    if (!gContext) return 16384;
    if (size == 0) glGetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
    return size;
}

// --- textures ---

static void allocateTexture(unsigned int texture, Texture2D::PixelFormat format, int width, int height,
                            const void* pixels) {
    bindTexture2D(texture);
    const Texels texels(format, width, height, pixels);
    const int storage = format == Texture2D::PixelFormat::A8 ? GL_LUMINANCE8_ALPHA8 : GL_RGBA8;
    glTexImage2D(GL_TEXTURE_2D, 0, storage, width, height, 0, texels.format, GL_UNSIGNED_BYTE, texels.data);
}

unsigned int createTexture(Texture2D::PixelFormat format, int width, int height, const void* pixels) {
    if (!gContext) return gRunningNumber++;
    unsigned int texture = 0;
    glGenTextures(1, &texture);
    allocateTexture(texture, format, width, height, pixels);
    setTextureParameters(texture, GL_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE);
    return texture;
}

void reserveTexture(unsigned int texture, Texture2D::PixelFormat format, int width, int height) {
    if (gContext) allocateTexture(texture, format, width, height, nullptr);
}

void updateTexture(unsigned int texture, Texture2D::PixelFormat format, int x, int y, int width, int height,
                   const void* pixels) {
    if (!gContext) return;
    bindTexture2D(texture);
    const Texels texels(format, width, height, pixels);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, texels.format, GL_UNSIGNED_BYTE, texels.data);
}

void setTextureParameters(unsigned int texture, unsigned int min, unsigned int mag, unsigned int wrapS,
                          unsigned int wrapT) {
    if (!gContext) return;
    bindTexture2D(texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, static_cast<int>(min));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, static_cast<int>(mag));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, static_cast<int>(wrapS));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, static_cast<int>(wrapT));
}

void deleteTexture(unsigned int texture) {
    if (!gContext) return;
    glDeleteTextures(1, &texture);
    for (unsigned int& bound : gState.textures) {
        if (bound == texture) bound = unknown; // OpenGL may give the same name to another texture
    }
}

// --- remembered state ---

void bindTexture2D(unsigned int texture) { bindTexture2D(0, texture); }

void bindTexture2D(unsigned int unit, unsigned int texture) {
    if (!gContext || unit >= textureUnits) return;
    selectUnit(unit);
    if (gState.textures[unit] == texture) return;
    gState.textures[unit] = texture;
    glBindTexture(GL_TEXTURE_2D, texture);
}

void blendFunc(unsigned int source, unsigned int destination, bool multiplied) {
    if (!gContext) return;
    if (gState.blendSource == source && gState.blendDestination == destination && gState.multiplied == multiplied) {
        return;
    }
    gState.blendSource = source;
    gState.blendDestination = destination;
    gState.multiplied = multiplied;
    if (source == GL_SRC_ALPHA) {
        const bool covers = destination != GL_ONE; // added light hides nothing of what lies behind the target
        glBlendFuncSeparate(multiplied ? GL_ONE : source, destination, covers ? GL_ONE : GL_ZERO,
                            covers ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE);
    } else {
        glBlendFunc(source, destination);
    }
}

void useProgram(unsigned int program) {
    if (!gContext || gState.program == program) return;
    gState.program = program;
    glUseProgram(program);
}

void enableVertexAttribs(unsigned int bits) {
    if (!gContext || gState.attributes == bits) return;
    gState.attributes = bits;
    for (unsigned int index : {ATTRIBUTE_POSITION, ATTRIBUTE_COLOR, ATTRIBUTE_TEX_COORD}) {
        if (bits & (1u << index)) {
            glEnableVertexAttribArray(index);
        } else {
            glDisableVertexAttribArray(index);
        }
    }
}

void forgetState() {
    std::memset(&gState, 0xff, sizeof gState); // `unknown` everywhere
    gState.multiplied = false;
}

// --- programs ---

unsigned int createProgram(const char* vertexSource, const char* fragmentSource) {
    if (!gContext) return gRunningNumber++;
    const unsigned int program = glCreateProgram();
    if (compileShader(program, GL_VERTEX_SHADER, vertexSource) &&
        compileShader(program, GL_FRAGMENT_SHADER, fragmentSource)) {
        return program;
    }
    glDeleteProgram(program);
    return 0;
}

void bindAttribute(unsigned int program, unsigned int index, const char* name) {
    if (gContext) glBindAttribLocation(program, index, name);
}

bool linkProgram(unsigned int program) {
    if (!gContext) return true;
    glLinkProgram(program);
    int linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return true;
    char text[1024] = "";
    glGetProgramInfoLog(program, sizeof text, nullptr, text);
    log("A shader program does not link: %s", text);
    return false;
}

int getUniformLocation(unsigned int program, const char* name) {
    return gContext ? glGetUniformLocation(program, name) : -1;
}

void deleteProgram(unsigned int program) {
    if (!gContext) return;
    glDeleteProgram(program);
    if (gState.program == program) gState.program = unknown;
}

void setUniform(int location, int value) {
    if (gContext && location >= 0) glUniform1i(location, value);
}

void setUniform(int location, const float* values, int count) {
    if (!gContext || location < 0) return;
    switch (count) {
    case 1:
        glUniform1fv(location, 1, values);
        break;
    case 2:
        glUniform2fv(location, 1, values);
        break;
    case 3:
        glUniform3fv(location, 1, values);
        break;
    case 4:
        glUniform4fv(location, 1, values);
        break;
    }
}

void setUniform(int location, const Mat4& matrix) {
    if (gContext && location >= 0) glUniformMatrix4fv(location, 1, GL_FALSE, matrix.m);
}

// --- buffers and drawing ---

unsigned int createBuffer() {
    if (!gContext) return gRunningNumber++;
    unsigned int buffer = 0;
    glGenBuffers(1, &buffer);
    return buffer;
}

void deleteBuffer(unsigned int buffer) {
    if (!gContext) return;
    glDeleteBuffers(1, &buffer);
    if (gState.vertexBuffer == buffer) gState.vertexBuffer = unknown;
    if (gState.indexBuffer == buffer) gState.indexBuffer = unknown;
}

void fillBuffer(unsigned int buffer, const void* data, size_t size) { fillBuffer(buffer, data, size, nullptr, 0); }

void fillBuffer(unsigned int buffer, const void* vertices, size_t vertexSize, const void* indices, size_t indexSize) {
    if (!gContext) return;
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    gState.vertexBuffer = unknown; // bound, but no vertex attribute reads from the buffer yet
    if (indexSize == 0) {
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertexSize), vertices, GL_DYNAMIC_DRAW);
        return;
    }
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertexSize + indexSize), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(vertexSize), vertices);
    glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(vertexSize), static_cast<GLsizeiptr>(indexSize), indices);
}

void updateBuffer(unsigned int buffer, size_t offset, const void* data, size_t size) {
    if (!gContext) return;
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    gState.vertexBuffer = unknown;
    glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(size), data);
}

void bindVertices(unsigned int vertexBuffer, unsigned int indexBuffer) {
    if (!gContext) return;
    if (gState.indexBuffer != indexBuffer) {
        gState.indexBuffer = indexBuffer;
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    }
    if (gState.vertexBuffer == vertexBuffer) return;
    gState.vertexBuffer = vertexBuffer;
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    if (vertexBuffer == 0) return;
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(ATTRIBUTE_POSITION, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(ATTRIBUTE_COLOR, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    glVertexAttribPointer(ATTRIBUTE_TEX_COORD, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
}

void drawTriangles(size_t firstIndexOffset, int indexCount) {
    if (!gContext) return;
    glDrawElements(GL_TRIANGLES, indexCount, GL_UNSIGNED_INT, reinterpret_cast<const void*>(firstIndexOffset));
}

// --- targets ---

unsigned int createFramebuffer(unsigned int texture, unsigned int depthStencil) {
    if (!gContext) return gRunningNumber++;
    unsigned int framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthStencil);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) { // nothing is drawn into the target then
        log("The graphics driver refuses a render target.");
    }
    glBindFramebuffer(GL_FRAMEBUFFER, gFramebuffer);
    return framebuffer;
}

void deleteFramebuffer(unsigned int framebuffer) {
    if (gContext) glDeleteFramebuffers(1, &framebuffer);
}

unsigned int createDepthStencil(int width, int height) {
    if (!gContext) return gRunningNumber++;
    unsigned int depthStencil = 0;
    glGenRenderbuffers(1, &depthStencil);
    glBindRenderbuffer(GL_RENDERBUFFER, depthStencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    return depthStencil;
}

void deleteDepthStencil(unsigned int depthStencil) {
    if (gContext) glDeleteRenderbuffers(1, &depthStencil);
}

void setTarget(unsigned int framebuffer, int x, int y, int width, int height) {
    if (!gContext) return;
    gFramebuffer = framebuffer;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(x, y, width, height);
}

void clear(float r, float g, float b, float a) {
    if (!gContext) return;
    glClearColor(r, g, b, a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void setScissor(int x, int y, int width, int height) {
    if (!gContext) return;
    glEnable(GL_SCISSOR_TEST);
    glScissor(x, y, width, height);
}

void endScissor() {
    if (gContext) glDisable(GL_SCISSOR_TEST);
}

void readPixels(unsigned int framebuffer, int x, int y, int width, int height, uint8_t* pixels) {
    if (!gContext) return;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    glBindFramebuffer(GL_FRAMEBUFFER, gFramebuffer);
}

Masks getMasks() {
    Masks masks;
    if (!gContext) return masks;
    GLboolean color[4];
    glGetBooleanv(GL_COLOR_WRITEMASK, color);
    for (int i = 0; i < 4; ++i) masks.color[i] = color[i];
    masks.stencilTest = glIsEnabled(GL_STENCIL_TEST);
    return masks;
}

void setMasks(const Masks& masks) {
    if (!gContext) return;
    glColorMask(masks.color[0], masks.color[1], masks.color[2], masks.color[3]);
    if (masks.stencilTest) {
        glEnable(GL_STENCIL_TEST);
    } else {
        glDisable(GL_STENCIL_TEST);
    }
}

// --- for custom commands ---

void setBlending(const Blending& blending) {
    if (!gContext) return;
    glBlendEquation(blending.subtracts ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD);
    glBlendFuncSeparate(blending.source, blending.destination, blending.alphaSource, blending.alphaDestination);
}

void setStencil(Stencil use, const Masks& masks) {
    if (!gContext) return;
    const bool writes = use == Stencil::SetOne || use == Stencil::CountUp;
    setMasks(writes ? Masks{{false, false, false, false}, true} : Masks{masks});
    if (writes) {
        glStencilFunc(GL_ALWAYS, 1, ~0u);
        glStencilOp(GL_KEEP, GL_KEEP, use == Stencil::CountUp ? GL_INCR : GL_REPLACE);
    } else if (use == Stencil::OnlyEven) {
        glEnable(GL_STENCIL_TEST);
        glStencilFunc(GL_NOTEQUAL, 1, 1);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    } else {
        glDisable(GL_STENCIL_TEST);
    }
}

void clearStencil() {
    if (gContext) glClear(GL_STENCIL_BUFFER_BIT);
}

} // namespace cocos2d::GL
