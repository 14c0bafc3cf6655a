#pragma once

#include "external/spriteanimation/ResourceSet.h"

#include <span>

namespace ss {

// Null for a damaged file, which leaves nothing behind. Pictures are looked for in the folder that the file names, or
// else in the given folder.
cocos2d::RefPtr<ResourceSet> readSpriteFile(std::span<const uint8_t> file, const std::string& folder);

// Reads an effect, whose record lies at this place of the file. The cells are the file's.
class FileBytes;
SsEffectModel readEffect(FileBytes& file, int64_t record, const std::vector<CellEntry>& cells);

bool isAbsolutePath(const std::string& path); // also recognises absolute paths of Windows

} // namespace ss
