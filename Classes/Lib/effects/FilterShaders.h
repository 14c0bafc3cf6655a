#pragma once

#include "data/FilterEffect.h"
#include "Lib/effects/Shader.h"

namespace norv {

// The filters that are a shader with a strength in percent. The other filters that authors can choose are images,
// blinking and a fill with a colour.
struct FilterShader {
    data::FilterEffect::EnumEffectType type;
    Shader::ShaderKind kind;
    int (data::FilterEffect::*getPercent)() const;

    float getStrength(const data::FilterEffect* effect) const {
        return static_cast<float>((effect->*getPercent)()) / 100;
    }
};

inline constexpr FilterShader filterShaders[] = {
    {data::FilterEffect::Noise, Shader::Noisy, &data::FilterEffect::getNoise},
    {data::FilterEffect::Mosaic, Shader::Mosaic, &data::FilterEffect::getMosaic},
    {data::FilterEffect::Monochrome, Shader::ColorGray, &data::FilterEffect::getMonochrome},
    {data::FilterEffect::Sepia, Shader::ColorSepia, &data::FilterEffect::getSepia},
    {data::FilterEffect::NegaPosiReverse, Shader::ColorNega, &data::FilterEffect::getNegaPosiReverse},
    {data::FilterEffect::Defocus, Shader::Blur, &data::FilterEffect::getDefocus},
    {data::FilterEffect::ChromaticAberration, Shader::ColorChromaticAberration,
     &data::FilterEffect::getChromaticAberration},
    {data::FilterEffect::Darkness, Shader::ColorDark, &data::FilterEffect::getDarkness},
    {data::FilterEffect::Transparency, Shader::Transparency, &data::FilterEffect::getTransparency},
};

inline const FilterShader* findFilterShader(const data::FilterEffect* effect) {
    for (const FilterShader& row : filterShaders) {
        if (row.type == effect->getEffectType()) return &row;
    }
    return nullptr;
}

inline int getShaderKind(const data::FilterEffect* effect) { // -1 for an image or blinking
    if (effect->getEffectType() == data::FilterEffect::Fill) return Shader::ColorRgba;
    const FilterShader* row = findFilterShader(effect);
    return row ? row->kind : -1;
}

} // namespace norv
