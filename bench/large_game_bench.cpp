// A game as large as real ones: 300 scenes with 500 pictures, of which every fifth has 2048 x 2048 texels. Its files
// are made once and lie beside the program. To be run with xvfb-run, because a player without a window doesn't wait for
// pictures.
#include "data/PlayData.h"
#include "flow/FlowGame.h"
#include "manager/FileUtilsRuntime.h"
#include "object/World.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <malloc.h>
#include <random>
#include <stb/stb_image_write.h>

namespace {

namespace fs = std::filesystem;

constexpr int sceneCount = 300, imageCount = 500, imagesOfScene = 6, objectsOfScene = 40;
constexpr int fade300 = 30; // a tenth of a second

std::string pictureFile(int side) {
    std::minstd_rand random;
    std::vector<uint32_t> texels(size_t(side) * side);
    for (size_t i = 0; i < texels.size(); ++i) texels[i] = 0xff000000 | (i / side << 8 & 0xffff00) | (random() & 31);
    std::string file;
    const auto append = [](void* target, void* data, int size) {
        static_cast<std::string*>(target)->append(static_cast<char*>(data), size);
    };
    stbi_write_png_to_func(append, &file, side, side, 4, texels.data(), side * 4);
    return file;
}

// One file for each size; all images of the size are links to it.
void makePictures(const fs::path& folder, bool isEnciphered) {
    if (fs::exists(folder)) return;
    fs::create_directories(folder);
    for (const int side : {2048, 128}) {
        std::string file = pictureFile(side);
        if (isEnciphered) file = cocos2d::FileUtilsRuntime::encipher(file);
        const fs::path original = folder / ("side " + std::to_string(side) + ".png");
        std::ofstream(original, std::ios::binary) << file;
        for (int i = 1; i <= imageCount; ++i) {
            if ((i % 5 == 0) == (side == 2048)) fs::create_hard_link(original, folder / (std::to_string(i) + ".png"));
        }
    }
}

// After half a second, a link leads from each scene to the next one, which shows other large pictures.
std::string document(bool hasPictures) {
    std::string images, tilesets, scenes, links = link(1, 0, 1),
                                          screens = "{'id': 0, 'scene': true, 'sceneMenuId': -1}";
    for (int i = 1; i <= imageCount; ++i) {
        const std::string id = std::to_string(i), comma = i > 1 ? ", " : "";
        images += comma + "{'id': " + id + ", 'name': '', 'filename': 'img/" + id + ".png'}";
        tilesets +=
            comma + "{'id': " + id + ", 'name': '', 'imageId': " + id + ", 'horzTileCount': 1, 'vertTileCount': 1}";
    }
    std::vector<std::string> placements;
    for (int i = 0; i < objectsOfScene; ++i) placements.push_back(placed(1, 20 + i * 15, 100));
    const std::string fades = "'timeElapsed': true, 'timeElapsed300': 150, 'preMoveEffect': 1, 'preMoveDuration300': " +
                              std::to_string(fade300) +
                              ", 'postMoveEffect': 1, 'postMoveDuration300': " + std::to_string(fade300);
    for (int i = 1; i <= sceneCount; ++i) {
        const std::string id = std::to_string(i);
        std::string tiles;
        for (int k = 0; k < imagesOfScene && hasPictures; ++k) {
            const int image = ((i * imagesOfScene + k) % (imageCount / 5) + 1) * 5;
            tiles += (k ? ", '" : "'") + std::to_string(k) + ",0': {'tilesetId': " + std::to_string(image) +
                     ", 'x': 0, 'y': 0}";
        }
        scenes += (i > 1 ? ", {'id': " : "{'id': ") + id +
                  ", 'name': '', 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': '', 'tile': {" + tiles +
                  "}}, 'scenePartList': " + listed(placements) + "}";
        screens += ", {'id': " + id + ", 'scene': true, 'sceneMenuId': " + id + "}";
        links += ", " + link(i + 1, i, i % sceneCount + 1, fades);
    }
    return projectDocument("'imageList': [" + images + "], 'tilesetList': [" + tilesets +
                           "], 'objectList': " + listed({object("'takeoverStatesAtSceneEnd': true")}) +
                           ", 'animationList': " + listed({boxAnimation()}) + ", 'sceneList': [" + scenes +
                           "], 'transitionFlow': {'flowScreenList': [" + screens + "], 'flowLinkList': [" + links +
                           "]}");
}

class LargeGame {
public:
    LargeGame(const std::string& name, bool hasPictures)
        : mGame(mFolder.write("game/data/project.json", document(hasPictures))) {
        const fs::path pictures = fs::path(cocos2d::platform::applicationFolder()) / "large_game" / name;
        if (hasPictures) makePictures(pictures, name == "enciphered");
        if (hasPictures) fs::create_directory_symlink(pictures, mFolder.path / "game/img");
        if (std::getenv("DISPLAY") && hasPictures) unsetenv("PLAYER_HEADLESS");
    }
    bool start() { return mGame.start(); }

    // Plays until the scene is there and gives the longest turn in milliseconds.
    double playInto(int sceneId) {
        const auto isThere = [sceneId] {
            const auto* canvas = dynamic_cast<GameScene*>(GameManager::getInstance()->getCurrentLayer());
            const norv::Scene* scene = canvas ? canvas->getScene() : nullptr;
            return scene && scene->getSceneData()->getId() == sceneId &&
                   canvas->getSceneChangeState() == GameScene::notChanging;
        };
        double longest = 0;
        while (!isThere()) longest = std::max(longest, turn());
        return longest;
    }
    double turn() {
        const double before = now();
        mGame.turns(1);
        return now() - before;
    }
    static double now() {
        using namespace std::chrono;
        return duration<double, std::milli>(steady_clock::now().time_since_epoch()).count();
    }

private:
    const TestFolder mFolder;
    PlayedGame mGame;
};

void startAndChanges(benchmark::State& state, const std::string& name) {
    cocos2d::FileUtilsRuntime::setResourceKey(name == "enciphered" ? "sixteen letters!" : "");
    LargeGame game(name, true);
    for (auto _ : state) {
        const double begin = LargeGame::now();
        game.start();
        game.turn();
        state.counters["ms to logo"] = LargeGame::now() - begin;
        game.playInto(1);
        state.counters["ms to scene"] = LargeGame::now() - begin;
        std::vector<double> longest;
        for (int scene = 2; scene <= 12; ++scene) longest.push_back(game.playInto(scene));
        std::sort(longest.begin(), longest.end());
        // The longest turn of a change, as the median of all changes.
        state.counters["ms change"] = longest[longest.size() / 2];
        state.counters["ms worst"] = longest.back();
    }
    cocos2d::FileUtilsRuntime::setResourceKey("");
}

double heapMegabytes() {
    const auto info = mallinfo2();
    return static_cast<double>(info.uordblks + info.hblkhd) / 1e6;
}

// Loads a game in which every scene was visited and is remembered.
void load(benchmark::State& state) {
    LargeGame game("plain", false);
    game.start();
    for (auto _ : state) {
        for (int scene = 1; scene <= sceneCount; ++scene) game.playInto(scene);
        GameManager* manager = GameManager::getInstance();
        state.counters["MB before"] = heapMegabytes();
        const double begin = LargeGame::now();
        manager->saveData();
        state.counters["ms save"] = LargeGame::now() - begin;
        manager->getPlayData()->getCommonSwitchData(norv::data::ProjectSwitchLoadFile)->setValue(true);
        double longest = 0;
        for (int i = 0; i < 120; ++i) longest = std::max(longest, game.turn());
        state.counters["ms load"] = longest;
        state.counters["MB after"] = heapMegabytes();
    }
}

BENCHMARK_CAPTURE(startAndChanges, plain, "plain")->Name("largeGame/plain")->Iterations(1);
BENCHMARK_CAPTURE(startAndChanges, enciphered, "enciphered")->Name("largeGame/enciphered")->Iterations(1);
BENCHMARK(load)->Name("largeGame/load")->Iterations(1);

} // namespace
