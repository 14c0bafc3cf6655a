#include "render/GLProgram.h"

#include "base/Director.h"
#include "render/Graphics.h"
#include "render/Renderer.h"

namespace cocos2d {

namespace {

// CC_Opacity is the opacity of a whole sprite batch. CC_MultiplyAlpha is 1 for the picture of a render target, whose
// texels are multiplied by their alpha already.
constexpr char defaultVertexSource[] = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 CC_MVPMatrix;
uniform float CC_Opacity;
uniform float CC_MultiplyAlpha;
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
void main() {
    float alpha = a_color.a * CC_Opacity;
    gl_Position = CC_MVPMatrix * a_position;
    v_fragmentColor = vec4(a_color.rgb * mix(1.0, alpha, CC_MultiplyAlpha), alpha);
    v_texCoord = a_texCoord;
})";

constexpr char defaultFragmentSource[] = R"(
uniform sampler2D CC_Texture0;
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
void main() {
    gl_FragColor = v_fragmentColor * texture2D(CC_Texture0, v_texCoord);
})";

} // namespace

const char* const GLProgram::plainVertexSource = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 CC_MVPMatrix;
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
void main() {
    gl_Position = CC_MVPMatrix * a_position;
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
})";

GLProgram* GLProgram::createDefault() { return createWithByteArrays(defaultVertexSource, defaultFragmentSource); }

GLProgram* GLProgram::createWithByteArrays(const char* vertexSource, const char* fragmentSource) {
    auto* program = new GLProgram;
    bool ok = program->initWithByteArrays(vertexSource, fragmentSource);
    if (ok) {
        program->bindAttribLocation("a_position", GL::ATTRIBUTE_POSITION);
        program->bindAttribLocation("a_color", GL::ATTRIBUTE_COLOR);
        program->bindAttribLocation("a_texCoord", GL::ATTRIBUTE_TEX_COORD);
        ok = program->link();
    }
    if (ok) program->updateUniforms();
    return autoreleaseIf(ok, program);
}

GLProgram::~GLProgram() {
    if (mProgram) GL::deleteProgram(mProgram);
}

bool GLProgram::initWithByteArrays(const char* vertexSource, const char* fragmentSource) {
    mProgram = GL::createProgram(vertexSource, fragmentSource);
    return mProgram != 0;
}

void GLProgram::bindAttribLocation(const char* name, unsigned int index) { GL::bindAttribute(mProgram, index, name); }

bool GLProgram::link() { return GL::linkProgram(mProgram); }

void GLProgram::updateUniforms() {
    mMatrix = getUniformLocation("CC_MVPMatrix");
    mTexture = getUniformLocation("CC_Texture0");
    mOpacity = getUniformLocation("CC_Opacity");
    mMultiplyAlpha = getUniformLocation("CC_MultiplyAlpha");
}

int GLProgram::getUniformLocation(const char* name) const { return GL::getUniformLocation(mProgram, name); }

void GLProgram::use() { GL::useProgram(mProgram); }

void GLProgram::setUniformsForBuiltins() {
    setUniformsForBuiltins(Director::getInstance()->getRenderer()->getProjection());
}

void GLProgram::setUniformsForBuiltins(const Mat4& matrix, float opacity, bool multiplyAlpha) {
    const float multiply = multiplyAlpha ? 1 : 0;
    GL::setUniform(mMatrix, matrix);
    GL::setUniform(mTexture, 0);
    GL::setUniform(mOpacity, &opacity, 1);
    GL::setUniform(mMultiplyAlpha, &multiply, 1);
}

} // namespace cocos2d
