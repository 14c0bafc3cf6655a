// The slowest frame of the sample game, from its title to its end. In a window (xvfb-run) it is drawn, too.
#include "sample/Playthrough.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>

namespace {

double secondsOfThread() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

void slowestFrame(benchmark::State& state) {
    // The player looks for particles beside the program. The link exists only for this measurement, so that the others
    // start quickly.
    const std::filesystem::path resources = cocos2d::platform::applicationFolder() + "Resources";
    std::filesystem::create_directory_symlink(SOURCE_FOLDER "sample/Resources", resources);
    const TestFolder folder;
    PlayedGame game(SOURCE_FOLDER "sample/Resources/data/project.json");
    if (std::getenv("DISPLAY")) unsetenv("PLAYER_HEADLESS");
    game.start();
    for (auto _ : state) {
        int frames = 0, slowest = 0;
        double most = 0, sum = 0, last = secondsOfThread();
        Playthrough(SOURCE_FOLDER "tests/sample/won.txt").play([&] {
            const double now = secondsOfThread(), seconds = now - last;
            last = now;
            sum += seconds;
            ++frames;
            if (seconds <= most) return;
            most = seconds;
            slowest = frames;
        });
        state.SetIterationTime(sum / frames);
        state.counters["slowest ms"] = most * 1000;
        state.counters["is frame"] = slowest;
        state.counters["of"] = frames;
    }
    std::filesystem::remove(resources);
}
BENCHMARK(slowestFrame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace
