#pragma once

#include "base/Ref.h"
#include "base/Vec2.h"

#include <string>
#include <vector>

namespace cocos2d {

class GLProgram;
class Texture2D;

// A program with values for its uniforms. The values are read when the queue is drawn, so a value that changes between
// two draws of one render() holds for both. Sprites that share a state are drawn together.
class GLProgramState : public Ref {
public:
    static GLProgramState* create(GLProgram* program); // null without a program
    ~GLProgramState() override;

    GLProgram* getGLProgram() const { return mProgram; }
    void setUniformFloat(const char* name, float value) { set(name, {value}); }
    void setUniformInt(const char* name, int value);
    void setUniformVec2(const char* name, const Vec2& value) { set(name, {value.x, value.y}); }
    void setUniformVec4(const char* name, float x, float y, float z, float w) { set(name, {x, y, z, w}); }
    void setUniformTexture(const char* name, Texture2D* texture); // each texture takes a unit of its own, from 1 on

    void apply() const; // called by the renderer while the program is in use

private:
    struct Value {
        std::string name;
        int location;
        int unit = 0;  // of a texture; 0 for a number
        int count = 0; // of floats; 0 for a whole number
        int integer = 0;
        float floats[4] = {};
        RefPtr<Texture2D> texture;
    };
    GLProgramState() = default;
    Value& find(const char* name);
    void set(const char* name, std::initializer_list<float> floats);

    RefPtr<GLProgram> mProgram;
    std::vector<Value> mValues;
    int mTextureCount = 0;
};

} // namespace cocos2d
