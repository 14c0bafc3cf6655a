#include "platform/Application.h"
#include "platform/Platform.h"

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

using namespace cocos2d;
namespace fs = std::filesystem;

TEST(Platform, takesTheLocaleFromTheFirstVariableThatSaysOne) {
    const struct {
        const char *all, *messages, *lang, *locale;
    } cases[] = {{"", "", "ja_JP.UTF-8", "ja_JP"},  {"", "", "C", "en_US"},
                 {"zh_TW", "", "zh_CN", "zh_TW"},   {"", "", "", "en_US"},
                 {"C.UTF-8", "", "ja_JP", "en_US"}, {"", "de_DE@euro", "C", "de_DE"}};
    for (const auto& [all, messages, lang, locale] : cases) {
        setenv("LC_ALL", all, 1);
        setenv("LC_MESSAGES", messages, 1);
        setenv("LANG", lang, 1);
        EXPECT_EQ(platform::userLocale(), locale) << all << "," << messages << "," << lang;
    }
}

TEST(Platform, namesTheLanguageAsGamesDo) {
    const struct {
        const char *locale, *name;
    } cases[] = {{"zh_CN", "zh_CN"}, {"en_GB.UTF-8", "en_US"}, {"ja", "ja_JP"}, {"sv_SE", "sv_SE"}};
    for (const auto& [locale, name] : cases) {
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(Application::getCurrentLanguageShortName(), name) << locale;
    }
}

TEST(Platform, drawsTheSameRandomNumbersOnEverySystem) {
    platform::seedRandom(1);
    // The first numbers of the generator that games were made with.
    for (const int number : {41, 18467, 6334, 26500, 19169}) EXPECT_EQ(platform::random15(), number);
}

TEST(Platform, logsWholeLinesOfAnyLength) {
    std::vector<std::string> lines;
    setLogReceiver([&](const std::string& line) { lines.push_back(line); });
    log("%s, %d", std::string(5000, 'x').c_str(), 7);
    setLogReceiver(nullptr);
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0], std::string(5000, 'x') + ", 7");
}

TEST(Platform, logOnceWritesARepeatedLineOnce) {
    std::vector<std::string> lines;
    setLogReceiver([&](const std::string& line) { lines.push_back(line); });
    for (const char* line : {"100%.png is missing", "b.png is missing", "100%.png is missing"}) logOnce(line);
    setLogReceiver(nullptr);
    EXPECT_EQ(lines, (std::vector<std::string>{"100%.png is missing", "b.png is missing"}));
}

TEST(CrashHandler, leavesADumpAndItsStatus) {
    const std::string path = fs::temp_directory_path() / ("crash" + std::to_string(getpid()) + ".dmp");
    const struct {
        const char* name;
        int signal;
    } cases[] = {{"SIGSEGV", SIGSEGV}, {"SIGABRT", SIGABRT}, {"SIGFPE", SIGFPE}};
    for (const auto& [name, signal] : cases) {
        const auto crash = [path, signal = signal] {
            platform::installCrashHandler(path);
            std::raise(signal);
        };
        EXPECT_EXIT(crash(), testing::ExitedWithCode(25), path) << name; // the status -999, as the system shows it
        std::ostringstream dump;
        dump << std::ifstream(path).rdbuf();
        EXPECT_EQ(dump.str().substr(0, dump.str().find('\n')), name);
        EXPECT_NE(dump.str().find("\ncalls\n"), std::string::npos) << name;
        fs::remove(path);
    }
}

TEST(Platform, listsFoldersInTheOrderThatPluginsAreLoadedIn) {
    const fs::path folder = fs::temp_directory_path() / ("list" + std::to_string(getpid()));
    fs::create_directories(folder / "c.dll");
    for (const char* name : {"d.dll", "b.DLL", "A.dll"}) std::ofstream(folder / name) << "no library";
    std::string names;
    for (const auto& entry : platform::listFolder(folder)) names += entry.name + (entry.isFolder ? "/ " : " ");
    EXPECT_EQ(names, "A.dll b.DLL c.dll/ d.dll ");
    EXPECT_EQ(platform::openLibrary(folder / "d.dll"), nullptr);
    fs::remove_all(folder);
    EXPECT_TRUE(platform::listFolder(folder).empty());
}
