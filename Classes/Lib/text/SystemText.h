#pragma once

#include <string>

// The text as the system's console shows it. Consoles read UTF-8 wherever the player runs, so nothing changes.
inline std::string utf8ToSystemString(const std::string& text) { return text.c_str(); }
