#include "base/Utf8.h"

#include <iterator>
#include <utf8.h>
#include <utf8/unchecked.h>

namespace cocos2d {

bool utf8ToCodePoints(std::string_view text, std::u32string* codePoints) {
    if (!utf8::is_valid(text.begin(), text.end())) return false;
    readCodePoints(text, codePoints);
    return true;
}

void readCodePoints(std::string_view text, std::u32string* codePoints) {
    codePoints->clear();
    for (auto place = text.begin(); place != text.end();) {
        const auto invalid = utf8::find_invalid(place, text.end());
        utf8::unchecked::utf8to32(place, invalid, std::back_inserter(*codePoints));
        place = invalid == text.end() ? invalid : invalid + 1;
    }
}

std::string codePointsToUtf8(std::u32string_view codePoints) {
    std::string text;
    for (const char32_t codePoint : codePoints) {
        const bool isCharacter = codePoint <= 0x10FFFF && (codePoint < 0xD800 || codePoint > 0xDFFF);
        if (isCharacter) utf8::unchecked::append(codePoint, std::back_inserter(text));
    }
    return text;
}

} // namespace cocos2d
