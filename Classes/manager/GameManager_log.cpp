#include "files/FileUtils.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"

#include <cstdarg>
#include <cstdio>
#include <ctime>

using namespace cocos2d;

int GameManager::mLogNumber = 0;

namespace {

// The file stays open, and writing takes no memory, because a fight logs hits in every frame. Each line is written at
// once, so that no crash loses it. The first line of a run replaces the last run's log.
class LogFile {
public:
    explicit LogFile(const char* heading) : mHeading(heading) {}

    void write(const std::string& name, bool withTimestamp, const char* format, va_list values) {
        if (!mFile || name != mName) open(name);
        if (!mFile) return;
        if (withTimestamp) writeTimestamp();
        std::vfprintf(mFile.get(), format, values);
        std::fputc('\n', mFile.get());
        std::fflush(mFile.get());
    }

private:
    void writeTimestamp() {
        const std::time_t now = std::time(nullptr);
        std::tm local{};
        localtime_r(&now, &local); // unlike localtime, it doesn't read the time zone again
        char text[64] = "";
        std::strftime(text, sizeof text, "[%Y/%m/%d %H:%M:%S] ", &local);
        std::fputs(text, mFile.get());
    }

    void open(const std::string& name) {
        FileUtils* files = FileUtils::getInstance();
        const std::string path = files->fullPathForFilename(files->getApplicationPath() + name);
        mFile.reset(std::fopen(path.c_str(), mIsFirst ? "wb" : "ab"));
        if (mIsFirst && mFile) std::fputs(mHeading, mFile.get());
        mIsFirst = false;
        mName = name;
    }

    const char* mHeading;
    FileUtils::Stream mFile{nullptr, std::fclose};
    std::string mName;
    bool mIsFirst = true;
};

} // namespace

void GameManager::actionLog(bool withTimestamp, const char* format, ...) {
    const std::string number = mLogNumber > 0 ? std::to_string(mLogNumber) : "";
    static LogFile file("\xEF\xBB\xBF");
    va_list values;
    va_start(values, format);
    file.write("action_log" + number + ".txt", withTimestamp, format, values);
    va_end(values);
}

void GameManager::report(const std::string& line) {
    cocos2d::log("%s", line.c_str());
    actionLog(true, "%s", line.c_str());
}

void GameManager::debugLog(const char* format, ...) {
    static LogFile file("");
    va_list values;
    va_start(values, format);
    file.write("norv_debug.txt", true, format, values);
    va_end(values);
}
