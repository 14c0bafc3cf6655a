#pragma once

#include "debug/DebugWindow.h"

namespace norv {

// Shows the lines of the action-log console.
class DebugLogWindow : public DebugWindow {
public:
    void draw() override;

private:
    char mFilter[64] = "";
};

} // namespace norv
