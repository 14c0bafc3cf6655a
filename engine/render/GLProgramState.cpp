#include "render/GLProgramState.h"

#include "render/GLProgram.h"
#include "render/Graphics.h"

#include <algorithm>

namespace cocos2d {

GLProgramState* GLProgramState::create(GLProgram* program) {
    if (!program) return nullptr;
    auto* state = new GLProgramState;
    state->mProgram = program;
    return autoreleaseIf(true, state);
}

GLProgramState::~GLProgramState() = default;

GLProgramState::Value& GLProgramState::find(const char* name) {
    for (Value& value : mValues) {
        if (value.name == name) return value;
    }
    Value& value = mValues.emplace_back();
    value.name = name;
    value.location = mProgram->getUniformLocation(name);
    return value;
}

void GLProgramState::set(const char* name, std::initializer_list<float> floats) {
    Value& value = find(name);
    value.count = static_cast<int>(floats.size());
    std::copy(floats.begin(), floats.end(), value.floats);
}

void GLProgramState::setUniformInt(const char* name, int integer) {
    Value& value = find(name);
    value.count = 0;
    value.integer = integer;
}

void GLProgramState::setUniformTexture(const char* name, Texture2D* texture) {
    Value& value = find(name);
    if (value.unit == 0) value.unit = ++mTextureCount;
    value.texture = texture;
}

void GLProgramState::apply() const {
    for (const Value& value : mValues) {
        if (value.unit > 0) {
            GL::bindTexture2D(static_cast<unsigned int>(value.unit), value.texture ? value.texture->getName() : 0);
            GL::setUniform(value.location, value.unit);
        } else if (value.count > 0) {
            GL::setUniform(value.location, value.floats, value.count);
        } else {
            GL::setUniform(value.location, value.integer);
        }
    }
}

} // namespace cocos2d
