#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// The parameters of one filter on an object, a layer or the screen. Strengths are in percent, durations in 1/300 s.
class FilterEffect : public cocos2d::Ref {
public:
    enum EnumEffectType : int {
        Noise,
        Mosaic,
        Monochrome,
        Sepia,
        NegaPosiReverse,
        Defocus,
        ChromaticAberration,
        Darkness,
        Image,
        Fill,
        Transparency,
        Blink
    };

    static FilterEffect* create(const json::Value& json) { return createRecord<FilterEffect>(json); }
    static FilterEffect* create(void* context, void* object) { return createRecord<FilterEffect>(context, object); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();
    virtual bool init(void* context, void* object); // without an object all fields get the defaults for scripts

    NORV_FIELD(EnumEffectType, EffectType, Noise)
    NORV_FIELD(int, Noise, 0)
    NORV_FIELD(int, Mosaic, 0)
    NORV_FIELD(int, Monochrome, 0)
    NORV_FIELD(int, Sepia, 0)
    NORV_FIELD(int, NegaPosiReverse, 0)
    NORV_FIELD(int, Defocus, 0)
    NORV_FIELD(int, ChromaticAberration, 0)
    NORV_FIELD(int, Darkness, 0)
    NORV_FIELD(int, Transparency, 100)
    NORV_FIELD(int, BlinkInterval300, 0)
    NORV_FIELD(int, ImageId, 0)
    NORV_FIELD(int, ImageTransparency, 0)
    NORV_FIELD(int, ImagePlacement, 0)
    NORV_FIELD(int, FillA, 0)
    NORV_FIELD(int, FillR, 0)
    NORV_FIELD(int, FillG, 0)
    NORV_FIELD(int, FillB, 0)
    NORV_FIELD(int, Duration300, 0)
};

// A filter that a scene sets on one of its layers.
class SceneFilterEffectData : public cocos2d::Ref {
public:
    static SceneFilterEffectData* create(const json::Value& json) { return createRecord<SceneFilterEffectData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    FilterEffect* getFilterEffect() const { return mFilterEffect; }
    void setFilterEffect(FilterEffect* effect) { mFilterEffect = effect; }

    NORV_FIELD(int, Id, 0)
    NORV_FIELD(int, LayerIndex, 0) // from 0
    NORV_FIELD(bool, Disabled, false)

private:
    cocos2d::RefPtr<FilterEffect> mFilterEffect;
};

} // namespace norv::data
