#include "Disk.h"
#include "SavingGame.h"

#include <gmock/gmock.h>

#include <chrono>
#include <csignal>
#include <random>
#include <sys/wait.h>
#include <thread>

using namespace std::chrono_literals;

namespace {

// --- the part that runs in a process of its own ---

void savePoints(SavingGame& game, int points) {
    game.setVariable(60, points);
    game.setVariable(61, points);
    game.request({norv::data::ProjectSwitchSaveFile});
}

int numberFromParent(const char* name) { return std::atoi(std::getenv(name)); }

// --- the start of that process ---

pid_t startProcess(const std::string& test, const std::string& folder, int points, int killAtStep) {
    const pid_t process = fork();
    if (process != 0) return process;
    setenv("SAVE_FOLDER", folder.c_str(), 1);
    setenv("SAVE_POINTS", std::to_string(points).c_str(), 1);
    setenv("SAVE_KILL", std::to_string(killAtStep).c_str(), 1);
    const std::string filter = "--gtest_filter=SavingProcess.DISABLED_" + test;
    execl("/proc/self/exe", "test_saves", filter.c_str(), "--gtest_also_run_disabled_tests", "--gtest_brief=1",
          nullptr);
    _exit(1);
}

int waitFor(pid_t process) {
    int status = 0;
    waitpid(process, &status, 0);
    return status;
}

bool wasKilled(int status) { return WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL; }

// What a slot says about both variables; -1 for a file that is no whole document.
std::pair<int, int> readPoints(const std::filesystem::path& slot) {
    std::string text = readFile(slot);
    rapidjson::Document document;
    if (!norv::data::json::parse(document, text)) return {-1, -1};
    std::pair<int, int> points(-1, -1);
    const auto& play = norv::data::json::member(document, "playData");
    for (const auto& variable : norv::data::json::elements(play, "variableList")) {
        const int id = norv::data::json::getInt(variable, "id");
        if (id == 60) points.first = norv::data::json::getInt(variable, "value");
        if (id == 61) points.second = norv::data::json::getInt(variable, "value");
    }
    return points;
}

} // namespace

TEST(SavingProcess, DISABLED_savesOnce) {
    const TestFolder folder(std::getenv("SAVE_FOLDER"));
    SavingGame game(folder);
    Disk::steps = 0;
    Disk::killAtStep = numberFromParent("SAVE_KILL");
    savePoints(game, numberFromParent("SAVE_POINTS"));
    Disk::killAtStep = -1;
    folder.write("steps", std::to_string(Disk::steps));
}

TEST(SavingProcess, DISABLED_savesForEver) {
    const TestFolder folder(std::getenv("SAVE_FOLDER"));
    SavingGame game(folder);
    for (int points = numberFromParent("SAVE_POINTS");; ++points) savePoints(game, points);
}

TEST(Crash, leavesTheOldOrTheNewSaveAtEveryStep) {
    const TestFolder folder;
    const std::filesystem::path slot = folder.path / "game/save/play_1.json";
    const auto run = [&](int points, int killAtStep) {
        return waitFor(startProcess("savesOnce", folder.path, points, killAtStep));
    };
    ASSERT_EQ(run(2, -1), 0);
    const std::string newSave = readFile(slot);
    const int steps = std::stoi(readFile(folder.path / "steps"));
    ASSERT_EQ(run(1, -1), 0);
    const std::string oldSave = readFile(slot);
    ASSERT_EQ(readPoints(slot), std::pair(1, 1));
    ASSERT_GE(steps, 4) << "a write, a sync, a rename and the sync of the folder";

    int newSaves = 0;
    for (int step = 0; step < steps; ++step) {
        ASSERT_TRUE(wasKilled(run(2, step))) << step;
        const std::string save = readFile(slot);
        EXPECT_TRUE(save == oldSave || save == newSave) << "killed at step " << step;
        newSaves += save == newSave;
    }
    EXPECT_EQ(newSaves, 1) << "only the last step comes after the change";
}

TEST(Crash, leavesAWholeSaveAtAnyMoment) {
    const TestFolder folder;
    const std::filesystem::path slot = folder.path / "game/save/play_1.json";
    std::mt19937 random(1);
    int points = 1;
    for (int round = 0; round < 8; ++round) {
        const pid_t process = startProcess("savesForEver", folder.path, points, -1);
        for (int i = 0; i < 6000 && readPoints(slot).first < points; ++i) std::this_thread::sleep_for(10ms);
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 30000));
        kill(process, SIGKILL);
        ASSERT_TRUE(wasKilled(waitFor(process)));
        const auto [first, second] = readPoints(slot);
        ASSERT_GE(first, points) << "lost in round " << round;
        EXPECT_EQ(first, second);
        points = first + 1;
    }
}
