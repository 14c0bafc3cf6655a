#include "files/FileUtils.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <ctime>

using namespace cocos2d;

int GameManager::mLogNumber = 0;

namespace {

std::string timestamp() {
    const std::time_t now = std::time(nullptr);
    const std::tm* local = std::localtime(&now);
    char text[64] = "";
    std::snprintf(text, sizeof text, "[%d/%02d/%02d %02d:%02d:%02d] ", local->tm_year + 1900, local->tm_mon + 1,
                  local->tm_mday, local->tm_hour, local->tm_min, local->tm_sec);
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

// The first line of a run takes the place of the last run's log.
void writeLine(const std::string& fileName, const std::string& heading, const std::string& line, bool& isFirst) {
    FileUtils* files = FileUtils::getInstance();
    const std::string path = files->fullPathForFilename(files->getApplicationPath() + fileName);
    if (isFirst) files->writeStringToFile(heading, path);
    isFirst = false;
    files->addStringToFile(line, path);
}

} // namespace

void GameManager::actionLog(bool withTimestamp, const char* format, ...) {
    va_list values;
    va_start(values, format);
    const std::string line = (withTimestamp ? timestamp() : "") + formatted(format, values) + "\n";
    va_end(values);
    const std::string number = mLogNumber > 0 ? std::to_string(mLogNumber) : "";
    static bool isFirst = true;
    writeLine("action_log" + number + ".txt", "\xEF\xBB\xBF", line, isFirst);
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
    static bool isFirst = true;
    writeLine("norv_debug.txt", "", line, isFirst);
}
