#pragma once

#include "base/Mat4.h"
#include "base/Ref.h"

namespace cocos2d {

// A shader program, GLSL 1.20. Attributes: "a_position", "a_color", "a_texCoord". Uniforms that are set for it at every
// draw, when it has them: "CC_MVPMatrix", "CC_Texture0", and those of the default program.
//
// Vertices are in the target's space already, so the matrix is the target's projection alone (sprite batches multiply
// their own transform in).
class GLProgram : public Ref {
public:
    // Null (false) when a source does not compile or link; the compiler's text is in the log.
    static GLProgram* createWithByteArrays(const char* vertexSource, const char* fragmentSource);

    // For own fragment programs: passes "v_fragmentColor" and "v_texCoord" on as they are.
    static const char* const plainVertexSource;

    // The same in single steps.
    GLProgram() = default;
    ~GLProgram() override;
    bool initWithByteArrays(const char* vertexSource, const char* fragmentSource);
    void bindAttribLocation(const char* name, unsigned int index);
    bool link();
    void updateUniforms(); // looks up the ones that are set at every draw

    int getUniformLocation(const char* name) const; // -1 when the program has none of that name
    void use();
    void setUniformsForBuiltins(); // with the projection of the target being drawn
    void setUniformsForBuiltins(const Mat4& matrix, float opacity = 1, bool multiplyAlpha = false);

    // Its colours are multiplied by their alpha already, so they may be brighter: light that covers nothing.
    bool isMultiplied() const { return mIsMultiplied; }
    void setMultiplied(bool multiplied) { mIsMultiplied = multiplied; }

    // Texture × vertex colour: sprites, labels, particles and shapes that ask for nothing else.
    static GLProgram* createDefault();

private:
    unsigned int mProgram = 0;
    int mMatrix = -1;
    int mTexture = -1;
    int mOpacity = -1;
    int mMultiplyAlpha = -1;
    bool mIsMultiplied = false;
};

} // namespace cocos2d
