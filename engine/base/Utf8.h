#pragma once

#include <string>
#include <string_view>

namespace cocos2d {

// False, and nothing is changed, when the text is no valid UTF-8.
bool utf8ToCodePoints(std::string_view text, std::u32string* codePoints);

// The same, but skips bytes that belong to no character. The buffer keeps its memory.
void readCodePoints(std::string_view text, std::u32string* codePoints);

std::string codePointsToUtf8(std::u32string_view codePoints); // leaves out numbers that are no character

} // namespace cocos2d
