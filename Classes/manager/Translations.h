#pragma once

#include <string>

namespace norv {

// One of the player's own texts in the language of its user interface ("ja_JP"). The code is written in English, and a
// text or language without translation stays so.
const char* translateInterfaceText(const char* text, const std::string& locale);

} // namespace norv
