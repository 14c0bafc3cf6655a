// The time that a movie costs the game that shows it. MOVIE names the file; a window is needed (xvfb-run):
//     ffmpeg -f lavfi -i testsrc2=s=1280x720:r=30:d=20 -pix_fmt yuv420p movie.mp4
#include "action/Commands.h"
#include "Lib/display/MovieManager.h"
#include "PlayedGame.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <ctime>

using namespace norv;

namespace {

std::string document(bool showsMovie) {
    const std::string shows = command(29, "movieShow",
                                      "'movieId': 1, 'defaultSize': true, 'positionType': 2,"
                                      "'horzAlign': 0, 'vertAlign': 0, 'loop': true");
    return projectDocument(
        "'screenWidth': 1280, 'screenHeight': 720, 'movieList': [{'id': 1, 'name': '', 'filename': 'movie',"
        "'width': 1280, 'height': 720, 'volume': 100}], 'animationList': " +
        listed({boxAnimation()}) + ", 'objectList': " +
        listed({object("'actionList': " + listed({action(showsMovie ? commands({shows}) : "")}))}) +
        ", 'sceneList': [{'id': 1, 'name': '', 'horzScreenCount': 1, 'vertScreenCount': 1,"
        "'layer1': {'name': ''}, 'scenePartList': [{" +
        placed(1, 600, 400, "'id': 1") + "}]}]");
}

// Ten seconds at the game's own pace, with and without the movie. A frame that is late by more than half of its length
// counts as dropped.
void movie(benchmark::State& state) {
    const char* file = std::getenv("MOVIE");
    if (!file || !std::getenv("DISPLAY")) return state.SkipWithError("needs MOVIE and a window");
    const TestFolder folder;
    PlayedGame game(folder.write("game/data/project.json", document(state.range(0))));
    std::filesystem::create_symlink(std::filesystem::absolute(file), folder.path / "game/movie");
    unsetenv("PLAYER_HEADLESS");
    game.start();
    game.turns(120);
    const int movies = MovieManager::getInstance()->getMovieList()->count();
    if (movies != state.range(0)) return state.SkipWithError("the movie isn't shown");
    using Clock = std::chrono::steady_clock;
    constexpr int frames = 600;
    int dropped = 0;
    double slowest = 0;
    timespec before, after;
    for (auto _ : state) {
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &before);
        for (int i = 0; i < frames; ++i) {
            const Clock::time_point start = Clock::now();
            game.turns(1);
            const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
            slowest = std::max(slowest, seconds);
            dropped += seconds > 1.5 / 60;
        }
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &after);
        const double busy = static_cast<double>(after.tv_sec - before.tv_sec) +
                            static_cast<double>(after.tv_nsec - before.tv_nsec) / 1e9;
        state.SetIterationTime(busy / frames); // time of the game's own thread
    }
    state.counters["dropped"] = dropped;
    state.counters["slowest ms"] = slowest * 1000;
}

} // namespace

BENCHMARK(movie)->ArgName("shown")->Arg(0)->Arg(1)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
