#pragma once

#include <string>

namespace norv {

// Gives the overlay the letters of a TrueType file. Letters that the file lacks come from Dear ImGui's own font, which
// only has English ones. The same font is used when the file is unusable.
void loadDebugFont(const std::string& path);

} // namespace norv
