#include "base/Director.h"
#include "data/AnimationData.h"
#include "data/ImageData.h"
#include "data/Json.h"
#include "data/SmallestProject.h"
#include "Lib/animation/Player.h"
#include "Lib/effects/Shader.h"
#include "manager/GameManager.h"
#include "platform/GLView.h"
#include "render/Graphics.h"
#include "render/Image.h"
#include "render/Renderer.h"
#include "render/TextureCache.h"

#include <benchmark/benchmark.h>
#include <cstdlib>

using namespace cocos2d;

namespace {

rapidjson::Document parse(std::string text) {
    rapidjson::Document document;
    norv::data::json::parse(document, text);
    return document;
}

void openProject() {
    Director* director = Director::getInstance();
    if (!director->getOpenGLView()) {
        std::getenv("DISPLAY") ? unsetenv("PLAYER_HEADLESS") : setenv("PLAYER_HEADLESS", "1", 1);
        auto* view = IMGUIGLViewImpl::createWithRect("bench", {0, 0, 816, 624}, 1, false);
        view->setDesignResolutionSize(816, 624);
        director->setOpenGLView(view);
    }
    const auto sheet = RefPtr<Image>::adopt(new Image);
    const std::vector<uint8_t> pixels(256 * 384 * 4, 200);
    sheet->initWithRawData(pixels.data(), 256, 384);
    director->getTextureCache()->addImage(sheet, "sheet.png");

    auto* project = createProject("'imageList': [{'id': 1, 'filename': 'sheet.png'}]");
    project->getImageData(1)->setTexWidth(256);
    project->getImageData(1)->setTexHeight(384);
    GameManager::getInstance()->setProjectData(project);
}

// A figure as games have them: a walk of six frames, each with its own cell, and a wall, a hit and an attack area.
norv::data::AnimationData* createWalk() {
    std::string frames;
    for (int i = 0; i < 6; ++i) {
        const std::string number = std::to_string(i);
        frames +=
            (i ? ", " : "") + ("{\"id\": " + number + ", \"imageTileX\": " + number) +
            R"(, "frameCount300": 30, "scalingX": 100, "scalingY": 100, "alpha": 255, "r": 255, "g": 255, "b": 255})";
    }
    const auto area = [](const char* type) {
        return std::string(R"({"id": )") + type + R"(, "timelineType": )" + type +
               R"(, "areaList": [{"frame": 0, "x": 4, "y": 8, "width": 24, "height": 40, "valid": true}]})";
    };
    return norv::data::AnimationData::create(parse(
        R"({"originType": 2, "resourceInfoList": [{"id": 1, "image": true, "imageId": 1, "hdivCount": 8, "vdivCount": 8}],
                  "motionList": [{"id": 1, "infiniteLoop": true, "directionList": [{"id": 1, "resourceInfoId": 1,
                      "frameList": [)" +
        frames + R"(], "timelineInfoList": [)" + area("0") + "," + area("1") + "," + area("2") + "]}]}]}"));
}

struct Crowd {
    RefPtr<Node> layer = Node::create();
    std::vector<norv::Player*> players;
    float time = 0;

    explicit Crowd(int64_t count) {
        openProject();
        const RefPtr<norv::data::AnimationData> walk = createWalk();
        for (int64_t i = 0; i < count; ++i) {
            norv::Player* player = norv::Player::create(walk);
            player->play(1, 1, false, false);
            layer->addChild(player);
            player->update(static_cast<float>(i) / 60);
            players.push_back(player);
        }
    }
    ~Crowd() { GameManager::purge(); } // the next measurement may start a whole game

    // The steps that a frame of the game takes for one object: it is moved by its own legs, animated and pushed out of
    // a wall, and its areas are read before and after.
    float frame() {
        time = time < 100 ? time + 0.5f : 0;
        float sum = 0;
        for (size_t i = 0; i < players.size(); ++i) {
            norv::Player* player = players[i];
            const float x = static_cast<float>(i % 50) * 16 + time, y = static_cast<float>(i / 50) * 16;
            player->setScale(1, 1);
            player->setPosition(x, y);
            player->update(1 / 60.0f);
            sum += player->areaQuads(0)[0][0].x;
            player->setPosition(x, y + 1);
            sum += player->areaQuads(0)[0][0].y;
            player->setPosition(x, y + 2);
            for (const int type : {0, 1, 2}) sum += player->areaRect(type).getMinX();
        }
        return sum;
    }
};

void PlayersFrame(benchmark::State& state) {
    Crowd crowd(state.range(0));
    for (auto _ : state) benchmark::DoNotOptimize(crowd.frame());
}

void PlayersDrawn(benchmark::State& state) {
    Crowd crowd(state.range(0));
    Renderer* renderer = Director::getInstance()->getRenderer();
    for (auto _ : state) {
        state.PauseTiming();
        crowd.frame();
        renderer->clearWindow();
        state.ResumeTiming();
        crowd.layer->visit(renderer, Mat4::IDENTITY, 0);
        state.PauseTiming();
        renderer->render();
        state.ResumeTiming();
    }
    state.counters["drawCalls"] = renderer->getStats().drawCalls;
}

// A whole frame without the driver. The second argument is the number of flashing characters.
void PlayersFlashing(benchmark::State& state) {
    Crowd crowd(state.range(0));
    for (int64_t i = 0; i < state.range(1); ++i) {
        const int64_t place = i * state.range(0) / state.range(1);
        crowd.players[place]->setShader(norv::Shader::ColorRgba, 1, 0)->setShaderRgbaColor(Color4B::WHITE);
    }
    Renderer* renderer = Director::getInstance()->getRenderer();
    for (auto _ : state) {
        crowd.frame();
        renderer->clearWindow();
        crowd.layer->visit(renderer, Mat4::IDENTITY, 0);
        renderer->render();
    }
    state.counters["drawCalls"] = renderer->getStats().drawCalls;
}

// Creates and destroys players, as effects and bullets do all the time.
void PlayersCreated(benchmark::State& state) {
    openProject();
    const RefPtr<norv::data::AnimationData> walk = createWalk();
    for (auto _ : state) {
        const AutoreleaseScope scope;
        benchmark::DoNotOptimize(norv::Player::create(walk)->play(1, 1, false, false));
    }
}

BENCHMARK(PlayersFrame)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlayersDrawn)->Arg(500)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlayersFlashing)
    ->ArgNames({"players", "flashing"})
    ->Args({500, 0})
    ->Args({500, 100})
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(PlayersCreated)->Unit(benchmark::kMicrosecond);

} // namespace
