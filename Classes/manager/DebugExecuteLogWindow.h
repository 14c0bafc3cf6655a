#pragma once

#include "base/Containers.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace norv {

// The console of executed commands and script errors. Its lines are numbered for the whole run, and only the last ones
// are kept. Every command of every object writes a line, so writing must cost almost nothing.
class DebugExecuteLogWindow {
public:
    static constexpr int mostLines = 1001;
    static constexpr int longestLine = 1023; // bytes without the number; the rest is cut

    static void addLog(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void addLine(std::initializer_list<std::string_view> parts); // without a format
    // Also writes an error to standard error, where authors look first. Many errors come back in every frame, so the
    // same error at the same place is written only once.
    static void showError(const std::string& place, const std::string& message);
    static void clear(); // numbering continues
    static int getLineCount() { return static_cast<int>(mLines.size()); }
    static std::string getLine(int place); // with the line's number; place 0 is the oldest line

private:
    static std::vector<std::string> mLines; // a ring when it is full
    static size_t mOldest;
    static int mLastNumber;
};

} // namespace norv
