#include "external/spriteanimation/PartPainter.h"

#include "base/Director.h"
#include "render/GLProgram.h"

#include <algorithm>
#include <memory>
#include <string>

using namespace cocos2d;

namespace ss {

namespace {

constexpr char fragmentStart[] = R"(
#ifdef GL_ES
precision lowp float;
#endif
uniform sampler2D CC_Texture0;
uniform float u_rate;
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
void main() {
    vec4 texel = texture2D(CC_Texture0, v_texCoord);
    vec4 color = v_fragmentColor;
)";

constexpr const char* fragmentEnds[PartPainter::programCount] = {
    "gl_FragColor = color * texel; }",
    "if (texel.a <= u_rate) discard; gl_FragColor = color * texel; }",
    "gl_FragColor = vec4(color.rgb * u_rate + texel.rgb * (1.0 - u_rate), texel.a * color.a); }",
    "gl_FragColor = vec4(color.rgb * color.a + texel.rgb * (1.0 - color.a), texel.a * u_rate); }",
    "gl_FragColor = vec4(texel.rgb + color.rgb, texel.a * color.a); }",
    "gl_FragColor = vec4(texel.rgb - color.rgb, texel.a * color.a); }",
};

constexpr unsigned int zero = 0, one = 1, sourceColor = 0x0300, withoutSourceColor = 0x0301, sourceAlpha = 0x0302,
                       withoutSourceAlpha = 0x0303, targetColor = 0x0306, withoutTargetColor = 0x0307; // of OpenGL

// Blend functions by blend type. Animations are drawn into textures that are shown later. Only the first type covers
// what lies behind such a texture.
constexpr GL::Blending blendings[] = {
    {sourceAlpha, withoutSourceAlpha, one, withoutSourceAlpha},
    {zero, sourceColor, zero, one},
    {sourceAlpha, one, zero, one},
    {sourceAlpha, one, zero, one, true},
    {targetColor, withoutSourceAlpha, zero, one},
    {withoutTargetColor, one, zero, one},
    {withoutTargetColor, withoutSourceColor, zero, one},
    {withoutTargetColor, zero, zero, one},
};

std::unique_ptr<PartPainter> collector;

} // namespace

struct PartPainter::Device {
    struct Shader {
        RefPtr<GLProgram> program;
        int rate;
    };

    Device() {
        for (int i = 0; i < programCount; ++i) {
            const std::string fragmentSource = std::string(fragmentStart) + fragmentEnds[i];
            GLProgram* program = GLProgram::createWithByteArrays(GLProgram::plainVertexSource, fragmentSource.c_str());
            shaders[i] = {program, program ? program->getUniformLocation("u_rate") : -1};
        }
    }
    ~Device() { GL::deleteBuffer(buffer); }

    Shader shaders[programCount];
    unsigned int buffer = GL::createBuffer();
};

PartPainter::PartPainter(Renderer* renderer, float globalZ) : mRenderer(renderer), mGlobalZ(globalZ) {}
PartPainter::PartPainter() : mDevice(std::make_unique<Device>()) {}
PartPainter::~PartPainter() = default;

PartPainter& PartPainter::getCollector() {
    if (!collector) collector.reset(new PartPainter);
    return *collector;
}

void PartPainter::purge() { collector = nullptr; }

// --- queueing and collecting ---

void PartPainter::drawQuad(const Style& style, const Vertex (&corners)[4]) {
    if (mRenderer) {
        const BlendFunc blend = style.blendType == 2 ? BlendFunc::ADDITIVE : BlendFunc::ALPHA_NON_PREMULTIPLIED;
        return mRenderer->addQuad(mGlobalZ, {nullptr, style.texture, blend}, corners);
    }
    const Room room = drawTriangles(style, 4, 6);
    std::copy(std::begin(corners), std::end(corners), room.vertices);
    uint32_t* index = room.indices;
    for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) *index++ = room.firstVertex + corner;
}

PartPainter::Room PartPainter::drawTriangles(const Style& style, size_t vertexCount, size_t indexCount) {
    if (mRenderer) {
        const BlendFunc blend = style.blendType == 2 ? BlendFunc::ADDITIVE : BlendFunc::ALPHA_NON_PREMULTIPLIED;
        const Renderer::Room room = mRenderer->addTriangles(
            mGlobalZ, {nullptr, style.texture, blend}, static_cast<int>(vertexCount), static_cast<int>(indexCount));
        return {room.vertices, room.indices, room.firstVertex};
    }
    const size_t firstVertex = mVertices.size(), firstIndex = mIndices.size();
    mVertices.resize(firstVertex + vertexCount);
    mIndices.resize(firstIndex + indexCount);
    if (mSteps.empty() || mSteps.back().clearsStencil || mSteps.back().style != style)
        mSteps.push_back({style, false, firstIndex, 0});
    mSteps.back().indexCount += indexCount;
    return {mVertices.data() + firstVertex, mIndices.data() + firstIndex, static_cast<uint32_t>(firstVertex)};
}

void PartPainter::clearStencil() { mSteps.push_back({{}, true, 0, 0}); }

// --- drawing ---

void PartPainter::draw() {
    const GL::Masks masks = GL::getMasks();
    GL::fillBuffer(mDevice->buffer, mVertices.data(), mVertices.size() * sizeof(Vertex), mIndices.data(),
                   mIndices.size() * sizeof(uint32_t));
    GL::bindVertices(mDevice->buffer, mDevice->buffer);
    GL::enableVertexAttribs(GL::VERTEX_ATTRIBUTES_ALL);
    for (const Step& step : mSteps) {
        if (step.clearsStencil) {
            GL::clearStencil();
            continue;
        }
        const Device::Shader& shader = mDevice->shaders[step.style.program];
        if (!shader.program) continue;
        shader.program->use();
        shader.program->setUniformsForBuiltins();
        GL::setUniform(shader.rate, &step.style.rate, 1);
        GL::bindTexture2D(step.style.texture->getName());
        GL::setBlending(blendings[step.style.blendType]);
        GL::setStencil(step.style.stencil, masks);
        GL::drawTriangles(mVertices.size() * sizeof(Vertex) + step.firstIndex * sizeof(uint32_t),
                          static_cast<int>(step.indexCount));
    }
    GL::setBlending(blendings[0]);
    GL::setMasks(masks);
    clear();
}

Rect PartPainter::measure() {
    if (mVertices.empty()) return {};
    Vec2 least(mVertices[0].x, mVertices[0].y), most = least;
    for (const Vertex& vertex : mVertices) {
        least = {std::min(least.x, vertex.x), std::min(least.y, vertex.y)};
        most = {std::max(most.x, vertex.x), std::max(most.y, vertex.y)};
    }
    clear();
    return {least, {most.x - least.x, most.y - least.y}};
}

void PartPainter::clear() {
    mVertices.clear();
    mIndices.clear();
    mSteps.clear();
}

} // namespace ss
