#include "Lib/text/TextLineNode.h"

#include "base/Utf8.h"
#include "data/FontData.h"
#include "data/ProjectData.h"
#include "Lib/text/FontManager.h"
#include "render/Label.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

using data::ProjectData;
using Style = TextLineNode::Style;

int readSize(const std::string& body, int size, int baseSize) {
    if (body.empty()) return baseSize;
    const bool isMore = body[0] == '+', isLess = body[0] == '-';
    int number;
    if (!ProjectData::isNumber(body.c_str() + (isMore || isLess), &number)) return isMore || isLess ? size : baseSize;
    number = std::min(number, TextLineNode::largestSize);
    return std::clamp(isMore ? size + number : isLess ? size - number : number, 0, TextLineNode::largestSize);
}

Color3B readColor(const std::string& body, Color3B defaultColor) {
    if (body.empty()) return defaultColor;
    int parts[3];
    if (body[0] == '#') {
        const size_t length = (body.size() - 1) / 3; // digits for each channel
        if (body.size() != 4 && body.size() != 7) return Color3B::WHITE;
        for (size_t i = 0; i < 3; ++i) {
            if (!ProjectData::isHexNumber(body.substr(1 + i * length, length).c_str(), &parts[i])) {
                return Color3B::WHITE;
            }
            if (length == 1) parts[i] *= 17;
        }
    } else {
        const std::vector<std::string> pieces = ProjectData::stringSplit(body, ',');
        if (pieces.size() < 3) return Color3B::WHITE;
        for (size_t i = 0; i < 3; ++i) {
            if (!ProjectData::isNumber(pieces[i].c_str(), &parts[i])) parts[i] = 255;
            parts[i] = std::min(parts[i], 255);
        }
    }
    return {static_cast<uint8_t>(parts[0]), static_cast<uint8_t>(parts[1]), static_cast<uint8_t>(parts[2])};
}

// The length of a tag at the beginning of the text; 0 when there is none.
size_t readTag(std::u32string_view text, int baseSize, Color3B defaultColor, Style* style) {
    const bool isSize = text.starts_with(U"\\S["), isColor = text.starts_with(U"\\C[");
    const size_t end = isSize || isColor ? text.find(U']', 3) : std::u32string_view::npos;
    if (end == std::u32string_view::npos) return 0;
    const std::string body = codePointsToUtf8(text.substr(3, end - 3));
    if (isSize) style->size = readSize(body, style->size, baseSize);
    if (isColor) style->color = readColor(body, defaultColor);
    return end + 1;
}

} // namespace

TextLineNode::TextLineNode() {
    setAnchorPoint({0, 1});
    setCascadeOpacityEnabled(true);
}

// Every letter but the last one of the text is followed by the spacing, even when only a tag comes after it.
void TextLineNode::setText(std::string_view text, const data::FontData* font, int letterSpacing, int baseSize,
                           Color3B defaultColor, Style* style) {
    static std::u32string letters; // static to keep its memory
    const size_t shownBefore = std::exchange(mLetterCount, 0);
    letters.clear();
    utf8ToCodePoints(text, &letters);
    Size size(0, text.empty() ? FontManager::getImageFontHeight(font) : 0);
    float x = 0, firstWidth = 0;
    for (size_t i = 0; i < letters.size(); ++i) {
        const size_t start = i;
        const std::u32string_view rest = std::u32string_view(letters).substr(i);
        if (rest.starts_with(U"\\\\")) {
            ++i;
        } else if (const size_t length = readTag(rest, baseSize, defaultColor, style)) {
            i += length - 1;
            continue;
        }
        const Size letter = addLetter(codePointsToUtf8({&letters[i], 1}), font, baseSize, x, *style);
        x += letter.width;
        if (start == 0) firstWidth = x;
        if (i + 1 < letters.size()) x += static_cast<float>(letterSpacing);
        size.height = std::max(size.height, letter.height);
    }
    size.width = x > 0 ? x : firstWidth;
    setContentSize(size);
    for (size_t i = mLetterCount; i < shownBefore; ++i) mChildren[i]->setVisible(false);
}

Size TextLineNode::addLetter(const std::string& letter, const data::FontData* font, int baseSize, float x,
                             const Style& style) {
    auto* old = mLetterCount < mChildren.size() ? static_cast<Label*>(mChildren[mLetterCount].get()) : nullptr;
    Label* label = FontManager::getInstance()->createOrSetWithFontData(letter, font, baseSize, style.size, old);
    if (!label) {
        if (old) old->setVisible(false);
        return {};
    }
    const data::FontData::FontSetting* setting = font->getMainFontSetting();
    if (setting->getImageFontFlag() && !setting->getFixedWidth()) {
        const float cellWidth = FontManager::getImageFontWidth(font);
        const int width = isZenkaku(letter) ? setting->getZenkakuWidth() : setting->getHankakuWidth();
        label->setScaleX(cellWidth > 0 ? label->getScaleX() * static_cast<float>(width) / cellWidth : 0);
    }
    if (!old) {
        label->setAnchorPoint({0, 1});
        addChild(label);
    }
    label->setVisible(true);
    label->setColor(style.color);
    // Without it, the box would cut off the letter's overhang.
    const float inset = x == 0 ? label->getOverhang() * label->getScaleX() : 0;
    label->setPosition(x + inset, 0);
    ++mLetterCount;
    return {inset + label->getContentSize().width * label->getScaleX(),
            label->getContentSize().height * label->getScaleY()};
}

} // namespace norv
