#include "action/Commands.h"
#include "AllocationCount.h"
#include "Lib/display/GuiManager.h"
#include "platform/GLView.h"
#include "render/Renderer.h"
#include "render/RenderTexture.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

using namespace norv;

namespace {

constexpr int count = 200;

std::string document() {
    const std::string shown =
        object("'group': 1, 'additionalDisplayList': " +
               listed({"'variableObjectId': -2, 'variableId': 2, 'paramTextFontId': 1, 'paramTextColorA': 255,"
                       "'adjustY': -60, 'scaleX': 100, 'scaleY': 100"}));
    std::string placements;
    for (int i = 0; i < count; ++i) {
        placements +=
            (i ? ", {" : "{") + placed(1, 20 + i % 20 * 40, 70 + i / 20 * 60, "'id': " + std::to_string(i + 1)) + "}";
    }
    return "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 12}], 'objectGroup': ['player', 'other'],"
           "'animationList': " +
           listed({boxAnimation()}) + ", 'objectList': " + listed({shown}) +
           ", 'sceneList': [{'id': 1, 'horzScreenCount': 2, 'vertScreenCount': 2, 'disableLimitArea': true,"
           "'layer1': {'name': 'Front'}, 'scenePartList': [" +
           placements + "]}]";
}

// Numbers over 200 moving objects; half of the numbers change in every frame. Measures the numbers without the objects,
// from the update to the queue of the renderer.
void numbers(benchmark::State& state) {
    World world(document());
    world.enter(1);
    world.frames(2);
    std::vector<Object*> objects;
    world.scene->forEachObject(Scene::sceneLayers, [&](Object* object) { objects.push_back(object); });
    GuiManager* gui = GuiManager::getInstance();
    cocos2d::Renderer* renderer = cocos2d::Director::getInstance()->getRenderer();
    const cocos2d::RefPtr<cocos2d::RenderTexture> target = cocos2d::RenderTexture::create(1000, 1000);
    const auto draw = [&] {
        target->begin();
        for (Object* object : objects) object->cocos2d::Node::visit(renderer, cocos2d::Mat4::IDENTITY, 0);
        target->end();
    };
    double hp = 1000, least = 1;
    const size_t before = allocations;
    for (auto _ : state) {
        hp = hp > 9990 ? 1000 : hp + 1;
        for (size_t i = 0; i < objects.size(); ++i) {
            objects[i]->addPosition({static_cast<int>(hp) / 20 % 2 ? 1.0f : -1.0f, 0}); // moves to and fro
            if (i % 2) objects[i]->getPlayObjectData()->setSystemVariableData(data::ObjectVariableHp, hp);
        }
        const std::clock_t start = std::clock();
        gui->update(1 / 60.0f);
        draw();
        const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
        renderer->render();
        least = std::min(least, seconds);
        state.SetIterationTime(seconds);
    }
    state.counters["least ms"] = least * 1000;
    state.counters["draw calls"] = renderer->getStats().drawCalls;
    state.counters["triangles"] = renderer->getStats().triangles;
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(state.iterations());
}

} // namespace

BENCHMARK(numbers)->UseManualTime()->Unit(benchmark::kMillisecond);
