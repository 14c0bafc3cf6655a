#include "manager/DebugExecuteLogWindow.h"

#include "platform/Platform.h"

#include <cstdarg>
#include <cstdio>
#include <map>
#include <set>

namespace norv {

std::vector<std::string> DebugExecuteLogWindow::mLines;
size_t DebugExecuteLogWindow::mOldest = 0;
int DebugExecuteLogWindow::mLastNumber = 0;

void DebugExecuteLogWindow::addLog(const char* format, ...) {
    char message[longestLine + 1];
    va_list values;
    va_start(values, format);
    if (std::vsnprintf(message, sizeof message, format, values) < 0) message[0] = '\0';
    va_end(values);
    addLine({message});
}

void DebugExecuteLogWindow::addLine(std::initializer_list<std::string_view> parts) {
    ++mLastNumber;
    const bool isFull = mLines.size() == mostLines;
    std::string& line = isFull ? mLines[mOldest] : mLines.emplace_back();
    if (isFull) mOldest = (mOldest + 1) % mostLines;
    line.clear(); // keeps its memory
    for (const std::string_view part : parts) line += part;
    if (line.size() > longestLine) line.resize(longestLine);
}

void DebugExecuteLogWindow::showError(const std::string& place, const std::string& message) {
    constexpr size_t mostOfOnePlace = 10; // for errors whose text is different each time
    static std::map<std::string, std::set<std::string>> known;
    std::set<std::string>& messages = known[place];
    if (messages.size() < mostOfOnePlace && messages.insert(message).second)
        cocos2d::log("%s: %s", place.c_str(), message.c_str());
}

void DebugExecuteLogWindow::clear() {
    mLines.clear();
    mOldest = 0;
}

std::string DebugExecuteLogWindow::getLine(int place) {
    char number[16];
    std::snprintf(number, sizeof number, "%04d ", mLastNumber - getLineCount() + 1 + place);
    return number + mLines[(mOldest + place) % mLines.size()];
}

} // namespace norv
