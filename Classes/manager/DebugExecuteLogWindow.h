#pragma once

#include "base/Containers.h"

#include <string>
#include <vector>

namespace norv {

// The console of executed commands and script errors. Its lines are numbered for the whole run, and only the last ones
// are kept. Every command of every object writes one: it costs no memory once the console is full.
class DebugExecuteLogWindow {
public:
    static constexpr int mostLines = 1001;

    static void addLog(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void clear(); // the numbers go on
    static int getLineCount() { return static_cast<int>(mLines.size()); }
    static const std::string& getLine(int place); // 0 is the oldest one
    static cocos2d::__Array* getLogList();        // a new one with all lines, oldest first

private:
    static std::vector<std::string> mLines; // a ring when it is full
    static size_t mOldest;
    static int mLastNumber;
};

} // namespace norv
