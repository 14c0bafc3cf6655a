#include "Lib/object/ObjectFilter.h"

#include "base/Numbers.h"
#include "Lib/animation/Player.h"
#include "Lib/effects/FilterShaders.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/values/Ticks.h"

using namespace cocos2d;

namespace norv {

using data::FilterEffect;

namespace {

// From 0 to 255. Damage and invincibility read an image's transparency as its opacity; games are made to look right
// that way.
int getImageOpacity(FilterSource source, const FilterEffect* filter) {
    const int transparency = filter->getImageTransparency();
    return truncateToInt((source == ofCommand ? 100 - transparency : transparency) * 255.0 / 100);
}

} // namespace

void showFilter(Object* object, FilterSource source, const FilterEffect* filter) {
    Player* player = object->getPlayer();
    if (!player || !filter) return;
    const float seconds = toSeconds(filter->getDuration300());
    if (const FilterShader* row = findFilterShader(filter)) {
        player->setShader(row->kind, row->getStrength(filter), seconds, source);
    } else if (filter->getEffectType() == FilterEffect::Image) {
        player->setExecActionSprite(filter->getImageId(), getImageOpacity(source, filter), seconds, source);
    } else if (filter->getEffectType() == FilterEffect::Fill) {
        const auto byte = [](int value) { return static_cast<uint8_t>(value); };
        const Color4B color(byte(filter->getFillR()), byte(filter->getFillG()), byte(filter->getFillB()),
                            byte(filter->getFillA()));
        player->setShader(Shader::ColorRgba, 1, seconds, source)->setShaderRgbaColor(color);
    } else if (filter->getEffectType() == FilterEffect::Blink) {
        object->getObjectVisible()->startBlink(toSeconds(filter->getBlinkInterval300()), seconds, source);
    }
}

void removeFilter(Object* object, FilterSource source, const FilterEffect* filter) {
    Player* player = object->getPlayer();
    if (!player || !filter) return;
    if (filter->getEffectType() == FilterEffect::Image) {
        player->removeExecActionSpriteOf(source);
    } else if (filter->getEffectType() == FilterEffect::Blink) {
        object->getObjectVisible()->endBlinkOf(source);
    } else {
        player->removeShaderOf(source, getShaderKind(filter));
    }
}

void removeFilters(Object* object, int bits, float seconds) {
    Player* player = object->getPlayer();
    if (!player) return;
    for (const FilterShader& row : filterShaders) {
        if (bits & 1 << row.type) player->removeShader(row.kind, seconds);
    }
    if (bits & 1 << FilterEffect::Blink) object->getObjectVisible()->endBlink(seconds);
    if (bits & 1 << FilterEffect::Image) player->removeExecActionSprite(seconds);
    if (bits & 1 << FilterEffect::Fill) player->removeShader(Shader::ColorRgba, seconds);
}

} // namespace norv
