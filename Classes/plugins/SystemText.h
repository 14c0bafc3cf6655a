#pragma once

#include <string>

// Converts a text for the system's console. All consoles on which the player runs read UTF-8, so nothing changes.
inline std::string utf8ToSystemString(const std::string& text) { return text.c_str(); }
