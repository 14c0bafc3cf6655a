#pragma once

#include "base/Containers.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace norv {

// The console of executed commands and script errors. Its lines are numbered for the whole run, and only the last ones
// are kept. Every command of every object writes one, so that costs next to nothing.
class DebugExecuteLogWindow {
public:
    static constexpr int mostLines = 1001;
    static constexpr int longestLine = 1023; // bytes without the number; the rest is cut

    static void addLog(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void addLine(std::initializer_list<std::string_view> parts); // the same without a format
    // Tells an error on standard error as well, where authors look first. Many come back in every frame: the same one
    // of the same place is told once.
    static void showError(const std::string& place, const std::string& message);
    static void clear(); // the numbers go on
    static int getLineCount() { return static_cast<int>(mLines.size()); }
    static std::string getLine(int place); // with its number; 0 is the oldest one

private:
    static std::vector<std::string> mLines; // a ring when it is full
    static size_t mOldest;
    static int mLastNumber;
};

} // namespace norv
