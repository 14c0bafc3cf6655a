#include "data/Json.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneTopMost.h"
#include "object/World.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

void pass(ShaderValue* value, int frames) {
    for (int i = 0; i < frames; ++i) value->update(1 / 60.0f);
}

// The kinds of a target's effects with their strengths, in order.
using Effects = std::vector<std::pair<int, float>>;
Effects effectsOf(const RenderTextureCtrl* chain) {
    Effects effects;
    if (!chain) return effects;
    for (const __Array* list : {chain->getShaderList(), chain->getScreenEffectList()}) {
        for (const Shader* shader : walk<Shader>(list)) {
            effects.emplace_back(shader->getKind(), shader->getValue()->getValue());
        }
    }
    return effects;
}

std::string filter(int layerIndex, int type, const std::string& members = "") {
    return "'layerIndex': " + std::to_string(layerIndex) + ", 'filterEffect': {'effectType': " + std::to_string(type) +
           (members.empty() ? "" : ", ") + members + "}";
}

} // namespace

TEST(EffectStrength, movesToItsTargetAndDoesNotStartOver) {
    const RefPtr<ShaderValue> value = ShaderValue::create();
    value->setValue(0.5f, 1);
    pass(value, 30);
    const float halfWay = value->getValue();
    EXPECT_GT(halfWay, 0.3f) << "fast at first";
    value->setValue(0.5f, 1);
    pass(value, 31);
    EXPECT_FLOAT_EQ(value->getValue(), 0.5f);
    value->setValue(0.2f, 0);
    EXPECT_EQ(value->getValue(), 0.2f);
    value->setValue(7, 0);
    EXPECT_EQ(value->getValue(), 1);
}

TEST(EffectStrength, goesOnAfterALoad) {
    const RefPtr<ShaderValue> value = ShaderValue::create(), loaded = ShaderValue::create();
    value->setValue(1, 1);
    value->setIgnored(true);
    pass(value, 30);
    rapidjson::Document json(rapidjson::kObjectType);
    value->getJsonData(json, json.GetAllocator());
    loaded->setJsonData(json);
    EXPECT_TRUE(loaded->getIgnored());
    for (int i = 0; i < 31; ++i) {
        pass(value, 1);
        pass(loaded, 1);
        ASSERT_EQ(loaded->getValue(), value->getValue()) << i;
    }
    EXPECT_EQ(loaded->getValue(), 1);

    rapidjson::Document broken;
    broken.Parse(R"({"value": "0.5", "nextValue": null, "seconds": 1})");
    loaded->setJsonData(broken);
    EXPECT_EQ(loaded->getValue(), 0);
    EXPECT_FALSE(loaded->isProcessing());
}

TEST(Effects, stayUntilTheyHaveFaded) {
    HeadlessGame application;
    const RefPtr<RenderTextureCtrl> chain = RenderTextureCtrl::create(64, 48, true);
    const auto pass = [&](int frames) {
        for (int i = 0; i < frames; ++i) chain->update(1 / 60.0f);
    };
    EXPECT_EQ(chain->addShader(static_cast<Shader::ShaderKind>(21), 1, 0), nullptr);
    EXPECT_FALSE(chain->hasEffect());
    chain->addShader(Shader::Mosaic, 0.5f, 0);
    chain->removeShader(Shader::Mosaic, 1);
    pass(50);
    EXPECT_TRUE(chain->getShader(Shader::Mosaic));
    chain->addShader(Shader::Mosaic, 0.5f, 1); // a shader that is called off
    pass(70);
    EXPECT_TRUE(chain->getShader(Shader::Mosaic));
    chain->removeShader(Shader::Mosaic, 1);
    pass(62);
    EXPECT_FALSE(chain->getShader(Shader::Mosaic));
    chain->addShader(Shader::Mosaic, 0.5f, 0);
    chain->removeShader(Shader::Mosaic, 0);
    EXPECT_FALSE(chain->hasEffect());
}

// Owners set a blend function on the last target's sprite.
TEST(Effects, haveATargetEachAndTheLastStaysTheLast) {
    HeadlessGame application;
    const RefPtr<RenderTextureCtrl> chain = RenderTextureCtrl::create(64, 48, true);
    const RenderTexture* last = chain->getLastRenderTexture();
    EXPECT_EQ(chain->getFirstRenderTexture(), last);
    for (const auto kind : {Shader::ColorGray, Shader::Blur, Shader::ColorSepia}) chain->addShader(kind, 1, 0);
    EXPECT_EQ(chain->getRenderTextureList()->count(), 3);
    EXPECT_EQ(chain->getLastRenderTexture(), last);
    chain->removeShaderAll();
    EXPECT_EQ(chain->getRenderTextureList()->count(), 1);
    EXPECT_EQ(chain->getLastRenderTexture(), last);
}

TEST(Effects, ofTheSceneReachTheirTargets) {
    ObjectWorld world({}, {},
                      "'sceneFilterEffectList': " +
                          listed({filter(1, 2, "'monochrome': 40"), filter(-1, 7, "'darkness': 70"),
                                  filter(-3, 9, "'fillR': 9, 'fillG': 8, 'fillB': 7, 'fillA': 6"),
                                  filter(-4, 1, "'mosaic': 10"), filter(-2, 3, "'sepia': 30"),
                                  filter(0, 3, "'sepia': 100") + ", 'disabled': true", filter(5, 3, "'sepia': 100")}),
                      "'screenEffectFlagList': [true, false, true], 'screenEffectValueList': [0.5, 0.6, 0.7]");
    for (SceneLayer* layer : walk<SceneLayer>(world.scene->getSceneLayerList())) layer->createShader(nullptr);
    world.scene->getSceneBackground()->createShader(nullptr);
    SceneTopMost* topMost = world.scene->getSceneTopMost();
    topMost->createShader(nullptr);
    topMost->createWithMenuShader(nullptr);

    EXPECT_EQ(effectsOf(world.scene->getSceneBackground()->getRenderTexture()),
              (Effects{{Shader::ColorDark, 0.7f}, {Shader::ColorSepia, 0.3f}}));
    EXPECT_EQ(effectsOf(world.layer(1)->getRenderTexture()), (Effects{{Shader::ColorDarkLayer, 0.7f}}));
    EXPECT_EQ(effectsOf(world.layer(2)->getRenderTexture()),
              (Effects{{Shader::ColorGray, 0.4f}, {Shader::ColorDarkLayer, 0.7f}}));
    EXPECT_EQ(effectsOf(topMost->getRenderTexture()), (Effects{{Shader::ColorRgba, 1.0f}}));
    EXPECT_EQ(topMost->getShader(Shader::ColorRgba)->getShaderRgbaColor(), Color4B(9, 8, 7, 6));
    EXPECT_EQ(effectsOf(topMost->getWithMenuRenderTexture()),
              (Effects{{Shader::Mosaic, 0.1f}, {Shader::CrtMonitor, 0.5f}, {Shader::Noisy, 0.7f}}))
        << "the project's own come last and are saved with no scene";

    world.scene->setShader(7, Shader::Blur, 1, 0); // there is no such layer
    world.scene->setShader(norv::Scene::wholePictureTarget, Shader::Mosaic, 1, 0);
    EXPECT_EQ(topMost->getWithMenuShader(Shader::Mosaic)->getValue()->getValue(), 1);
}
