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

void showFilter(Object* object, const FilterEffect* filter, int imageOpacity) {
    Player* player = object->getPlayer();
    if (!player || !filter) return;
    const float seconds = toSeconds(filter->getDuration300());
    if (const FilterShader* row = findFilterShader(filter)) {
        player->setShader(row->kind, row->getStrength(filter), seconds);
    } else if (filter->getEffectType() == FilterEffect::Image) {
        player->setExecActionSprite(filter->getImageId(), imageOpacity, seconds);
    } else if (filter->getEffectType() == FilterEffect::Fill) {
        const auto byte = [](int value) { return static_cast<uint8_t>(value); };
        const Color4B color(byte(filter->getFillR()), byte(filter->getFillG()), byte(filter->getFillB()),
                            byte(filter->getFillA()));
        player->setShader(Shader::ColorRgba, 1, seconds)->setShaderRgbaColor(color);
    } else if (filter->getEffectType() == FilterEffect::Blink) {
        object->getObjectVisible()->startBlink(toSeconds(filter->getBlinkInterval300()), seconds);
    }
}

void removeFilter(Object* object, const FilterEffect* filter) {
    Player* player = object->getPlayer();
    if (!player || !filter) return;
    if (const FilterShader* row = findFilterShader(filter)) {
        player->removeShader(row->kind, 0);
    } else if (filter->getEffectType() == FilterEffect::Image) {
        player->removeExecActionSprite(0);
    } else if (filter->getEffectType() == FilterEffect::Fill) {
        player->removeShader(Shader::ColorRgba, 0);
    } else if (filter->getEffectType() == FilterEffect::Blink) {
        object->getObjectVisible()->endBlink(0);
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

int getOpacityAsHurt(const FilterEffect* filter) {
    return filter ? truncateToInt(filter->getImageTransparency() * 255.0 / 100) : 0;
}

} // namespace norv
