#include "platform/Platform.h"

#include <algorithm>
#include <chrono>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <set>
#include <thread>

// The functions that are the same on every system.

namespace cocos2d::platform {

namespace {
std::vector<std::string> arguments;
unsigned int randomState = 1;
} // namespace

void setCommandLine(int argc, char** argv) { arguments.assign(argv, argv + argc); }
const std::vector<std::string>& commandLine() { return arguments; }

VersionTexts versionTexts() { return {PLAYER_VERSION, PLAYER_VERSION, "player"}; }

double clockSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void sleepSeconds(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }

void seedRandom(unsigned int seed) { randomState = seed; }

int random15() {
    randomState = randomState * 214013 + 2531011;
    return randomState >> 16 & 0x7FFF;
}

} // namespace cocos2d::platform

namespace cocos2d {

namespace {
FILE* const console = stderr; // platform::callSilently() changes what the name stderr means
std::mutex logMutex;
std::function<void(const std::string&)> logReceiver;
} // namespace

void setLogReceiver(std::function<void(const std::string&)> receiver) {
    const std::lock_guard lock(logMutex);
    logReceiver = std::move(receiver);
}

void log(const char* format, ...) {
    char start[512]; // long enough for most lines
    va_list values, again;
    va_start(values, format);
    va_copy(again, values);
    const int length = std::max(0, std::vsnprintf(start, sizeof start, format, values));

    const std::lock_guard lock(logMutex);
    static std::string line; // static to keep its memory
    line.assign(start, std::min<size_t>(length, sizeof start - 1));
    if (length >= static_cast<int>(sizeof start)) {
        line.resize(length);
        std::vsnprintf(line.data(), line.size() + 1, format, again);
    }
    va_end(values);
    va_end(again);
    if (logReceiver) return logReceiver(line);
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), console);
}

void logOnce(const std::string& line) {
    static std::mutex mutex;
    static std::set<std::string> known;
    const std::lock_guard lock(mutex);
    if (known.insert(line).second) log("%s", line.c_str());
}

} // namespace cocos2d
