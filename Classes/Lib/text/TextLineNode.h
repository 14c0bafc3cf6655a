#pragma once

#include "base/Color.h"
#include "graph/Node.h"

#include <string>

namespace norv {

namespace data {
class FontData;
}

// One line of text: a label for each letter, aligned at their upper edges. Only this class reads size and colour tags:
//
//     \S[24]  \S[+4]  \S[-4]  \S[]        another size, larger, smaller, the font's own
//     \C[#f80]  \C[#ff8800]  \C[255,136,0]  \C[]   another colour, the text's own
//     \\                                  a backslash
//
// The content size is that of the line. The letters hang below the node: their upper edge is the node's lower edge.
class TextLineNode : public cocos2d::Node {
public:
    static constexpr int largestSize = 10000; // of a letter; sizes may come from variables that players change

    // The size and colour that tags have set so far. All lines of a text share it, so that a tag also applies to later
    // lines.
    struct Style {
        int size;
        cocos2d::Color3B color;
    };

    TextLineNode();
    // Lays the line out anew. Labels are used again, and unchanged labels cost almost nothing.
    void setText(std::string_view text, const data::FontData* font, int letterSpacing, int baseSize,
                 cocos2d::Color3B defaultColor, Style* style);

    // True for every letter that is not printable ASCII.
    static bool isZenkaku(const std::string& letter) {
        const auto first = static_cast<signed char>(letter.c_str()[0]);
        return first < 32 || first > 126;
    }

private:
    cocos2d::Size addLetter(const std::string& letter, const data::FontData* font, int baseSize, float x,
                            const Style& style);
    size_t mLetterCount = 0; // number of visible labels; further labels wait for a longer text
};

} // namespace norv
