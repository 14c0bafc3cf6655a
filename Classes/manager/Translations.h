#pragma once

#include <string>

namespace norv {

// One of the player's own texts in the language of its user interface ("ja_JP"). The texts are written in English, and
// stay so when a translation is missing.
const char* translateInterfaceText(const char* text, const std::string& locale);

} // namespace norv
