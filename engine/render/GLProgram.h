#pragma once

#include "base/Mat4.h"
#include "base/Ref.h"

namespace cocos2d {

// A shader program, GLSL 1.20. Attributes: "a_position", "a_color", "a_texCoord". Every draw sets these uniforms when
// the program has them: "CC_MVPMatrix", "CC_Texture0", and those of the default program.
//
// Vertices are already in the target's space, so the matrix is only the target's projection. Sprite batches multiply it
// by their own transform.
class GLProgram : public Ref {
public:
    // Null (false) when a source does not compile or link; the compiler's text is in the log.
    static GLProgram* createWithByteArrays(const char* vertexSource, const char* fragmentSource);

    // For fragment programs of the game's own: passes "v_fragmentColor" and "v_texCoord" on unchanged.
    static const char* const plainVertexSource;

    // createWithByteArrays() in single steps.
    GLProgram() = default;
    ~GLProgram() override;
    bool initWithByteArrays(const char* vertexSource, const char* fragmentSource);
    void bindAttribLocation(const char* name, unsigned int index);
    bool link();
    void updateUniforms(); // looks up the uniforms that are set at every draw

    int getUniformLocation(const char* name) const; // -1 when the program has none of that name
    void use();
    void setUniformsForBuiltins(); // with the projection of the target that is being drawn
    void setUniformsForBuiltins(const Mat4& matrix, float opacity = 1, bool multiplyAlpha = false);

    // Whether the program's colours are multiplied by their alpha already. They may then be brighter than their alpha
    // allows: light that covers nothing.
    bool isMultiplied() const { return mIsMultiplied; }
    void setMultiplied(bool multiplied) { mIsMultiplied = multiplied; }

    // Texture × vertex colour, for sprites, labels, particles and shapes without a program of their own.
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
