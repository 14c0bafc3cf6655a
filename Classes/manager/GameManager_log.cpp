#include "files/FileUtils.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <ctime>
#include <fstream>

using namespace cocos2d;

int GameManager::mLogNumber = 0;

namespace {

std::string timestamp() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local); // reads no time zone anew, as localtime does
    char text[64] = "";
    std::snprintf(text, sizeof text, "[%d/%02d/%02d %02d:%02d:%02d] ", local.tm_year + 1900, local.tm_mon + 1,
                  local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec);
    return text;
}

std::string formatted(const char* format, va_list values) {
    va_list again;
    va_copy(again, values);
    std::string text(std::max(0, std::vsnprintf(nullptr, 0, format, values)), '\0');
    std::vsnprintf(text.data(), text.size() + 1, format, again);
    va_end(again);
    return text;
}

// Stays open, as a fight notes hits in every frame; each line is on its way to the disk at once, so that no crash loses
// it. The first line of a run takes the place of the last run's log.
class LogFile {
public:
    explicit LogFile(const char* heading) : mHeading(heading) {}

    void write(const std::string& name, const std::string& line) {
        if (!mFile.is_open() || name != mName) open(name);
        mFile << line << std::flush;
    }

private:
    void open(const std::string& name) {
        FileUtils* files = FileUtils::getInstance();
        mFile.close();
        mFile.clear();
        mFile.open(files->fullPathForFilename(files->getApplicationPath() + name),
                   std::ios::binary | (mIsFirst ? std::ios::trunc : std::ios::app));
        if (mIsFirst) mFile << mHeading;
        mIsFirst = false;
        mName = name;
    }

    const char* mHeading;
    std::ofstream mFile;
    std::string mName;
    bool mIsFirst = true;
};

} // namespace

void GameManager::actionLog(bool withTimestamp, const char* format, ...) {
    va_list values;
    va_start(values, format);
    const std::string line = (withTimestamp ? timestamp() : "") + formatted(format, values) + "\n";
    va_end(values);
    const std::string number = mLogNumber > 0 ? std::to_string(mLogNumber) : "";
    static LogFile file("\xEF\xBB\xBF");
    file.write("action_log" + number + ".txt", line);
}

void GameManager::report(const std::string& line) {
    cocos2d::log("%s", line.c_str());
    actionLog(true, "%s", line.c_str());
}

void GameManager::debugLog(const char* format, ...) {
    va_list values;
    va_start(values, format);
    const std::string line = timestamp() + formatted(format, values) + "\n";
    va_end(values);
    static LogFile file("");
    file.write("norv_debug.txt", line);
}
