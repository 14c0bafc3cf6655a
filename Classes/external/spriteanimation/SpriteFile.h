#pragma once

#include "external/spriteanimation/ResourceSet.h"

#include <span>

namespace ss {

// Null for a damaged file, of which nothing is kept then. Pictures are looked for in the folder that the file names, or
// else in the given one.
cocos2d::RefPtr<ResourceSet> readSpriteFile(std::span<const uint8_t> file, const std::string& folder);

// Of the effect with that name, whose nodes lie there. The cells are the file's.
class FileBytes;
SsEffectModel readEffect(FileBytes& file, int64_t record, const std::vector<CellEntry>& cells);

bool isAbsolutePath(const std::string& path); // also in the way of Windows

} // namespace ss
