#pragma once

#include <string>

namespace norv {

// Gives the overlay the letters of a TrueType file. For those that it lacks, or without a usable file, the overlay has
// a font of its own, which knows English only.
void loadDebugFont(const std::string& path);

} // namespace norv
