#include "manager/DebugExecuteLogWindow.h"

#include "base/Values.h"

#include <cstdarg>
#include <cstdio>

namespace norv {

std::vector<std::string> DebugExecuteLogWindow::mLines;
size_t DebugExecuteLogWindow::mOldest = 0;
int DebugExecuteLogWindow::mLastNumber = 0;

void DebugExecuteLogWindow::addLog(const char* format, ...) {
    char message[1024]; // what is longer is cut
    va_list values;
    va_start(values, format);
    if (std::vsnprintf(message, sizeof message, format, values) < 0) message[0] = '\0';
    va_end(values);
    char number[16];
    std::snprintf(number, sizeof number, "%04d ", ++mLastNumber);

    if (mLines.size() < mostLines) {
        mLines.emplace_back(number).append(message);
        return;
    }
    mLines[mOldest].assign(number).append(message);
    mOldest = (mOldest + 1) % mostLines;
}

void DebugExecuteLogWindow::clear() {
    mLines.clear();
    mOldest = 0;
}

const std::string& DebugExecuteLogWindow::getLine(int place) { return mLines[(mOldest + place) % mLines.size()]; }

cocos2d::__Array* DebugExecuteLogWindow::getLogList() {
    cocos2d::__Array* lines = cocos2d::__Array::create();
    for (int i = 0; i < getLineCount(); ++i) lines->addObject(cocos2d::__String::create(getLine(i)));
    return lines;
}

} // namespace norv
