#pragma once

#include <string>

namespace norv::data {

// The main language of the loaded project ("ja_JP"), in which texts and fonts answer when no other is asked for. The
// game information keeps it up to date; empty before a project is loaded.
inline std::string currentMainLanguage;

} // namespace norv::data
