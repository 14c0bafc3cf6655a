#include "Lib/text/TextGui.h"

#include "base/Numbers.h"
#include "data/FontData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/text/FontManager.h"
#include "Lib/text/TextLineNode.h"
#include "render/RenderTexture.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

// In units. Larger than any screen, so larger pictures would have invisible parts.
constexpr float largestPicture = 4096;

// An even length has whole pixels on both sides of its centre.
float madeEven(float length) {
    const float rest = std::fmod(length, 2.0f);
    return rest == 0 ? length : length - rest + 2;
}

float besideMargin(float align, float length, int margin) {
    const float inwards = align > 0 ? 1.0f : align < 0 ? -1.0f : 0.0f;
    return align * length + inwards * static_cast<float>(margin);
}

} // namespace

TextGui* TextGui::create(int fontId, Color3B color, uint8_t opacity) {
    data::FontData* font = data::project()->getFontData(fontId);
    return font && font->getMainFontSetting() ? autoreleaseIf(true, new TextGui(font, color, opacity)) : nullptr;
}

TextGui::TextGui(data::FontData* font, Color3B color, uint8_t opacity) : mFont(font), mColor(color), mOpacity(opacity) {
    setCascadeOpacityEnabled(true);
}
TextGui::~TextGui() = default;

void TextGui::setAlign(float x, float y) {
    mAlign = {x, y};
    mLineAlign = x;
}

Rect TextGui::getBox() const {
    if (!mHolder) return {};
    const Size& size = mHolder->getContentSize();
    return {getPosition() + mHolder->getPosition() - Vec2(size.width, size.height) / 2, size};
}

void TextGui::dropHolder() {
    if (!mHolder) return;
    for (const auto& line : mLines) line->removeFromParent();
    mHolder->removeFromParent();
    mHolder = nullptr;
}

void TextGui::clear() {
    dropHolder();
    mLineCount = 0;
}

int TextGui::getBaseSize() const {
    return mFont->getMainFontSetting()->getImageFontFlag() ? static_cast<int>(FontManager::getImageFontHeight(mFont))
                                                           : mFont->getMainFontSetting()->getFontSize();
}

// Sets the lines and gives the size of the text. An empty line has no height, but the space between lines is kept.
Size TextGui::measure(const TextBox& box) {
    TextLineNode::Style style = {getBaseSize(), mColor};
    const int baseSize = style.size;
    Size size;
    mLineCount = 0;
    for (std::string_view rest = mText; !rest.empty();) {
        const size_t end = std::min(rest.find('\n'), rest.size());
        std::string_view text = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (text.ends_with('\r')) text.remove_suffix(1);
        if (mLineCount == mLines.size()) {
            mLines.push_back(RefPtr<TextLineNode>::adopt(new TextLineNode));
            mLines.back()->setOpacity(mOpacity);
        }
        TextLineNode* line = mLines[mLineCount++];
        line->setText(text, mFont, box.letterSpace, baseSize, mColor, &style);
        size.width = std::max(size.width, line->getContentSize().width);
        size.height += line->getContentSize().height + (mLineCount > 1 ? static_cast<float>(box.lineSpace) : 0);
    }
    if (size.height <= 0 && mLineCount > 0) size.height = mLines[0]->getContentSize().height;
    return size;
}

void TextGui::layOut(const std::string& text, const TextBox& box, bool asPicture) {
    mText = text;
    const Size size = measure(box);
    Size holder((box.width > 0 ? box.width : size.width) - 2.0f * static_cast<float>(box.marginX),
                (box.height > 0 ? box.height : size.height) - 2.0f * static_cast<float>(box.marginY));
    if (size.width <= 0 || size.height <= 0 || holder.width <= 0 || holder.height <= 0) return clear();
    mRealHeight = truncateToInt(size.height);
    holder = {madeEven(holder.width), madeEven(holder.height)};
    if (asPicture) holder = {std::min(holder.width, largestPicture), std::min(holder.height, largestPicture)};
    mTextBox = holder;
    hold(holder, asPicture);
    mHolder->setPosition(besideMargin(mAlign.x, holder.width, box.marginX),
                         besideMargin(mAlign.y, holder.height, box.marginY));
    const float share = 0.5f - mAlign.y; // share of the free room that lies above the text
    const float top = std::round(static_cast<float>(mRealHeight) * (1 - share) + share * holder.height);
    showLines(box.lineSpace, top,
              [&](float width) { return std::round((holder.width - width) * (0.5f - mLineAlign)); });
}

// The lines keep their places relative to each other.
void TextGui::scroll(const TextBox& box, float shift, bool asPicture) {
    Size holder(box.width - 2.0f * static_cast<float>(box.marginX),
                box.height - 2.0f * static_cast<float>(box.marginY));
    if (mLineCount == 0 || holder.width <= 0 || holder.height <= 0) return;
    if (asPicture) holder = {std::min(holder.width, largestPicture), std::min(holder.height, largestPicture)};
    hold(holder, asPicture);
    mHolder->setPosition(besideMargin(mAlign.x, holder.width, box.marginX),
                         besideMargin(mAlign.y, mTextBox.height, box.marginY));
    const float top = mTextBox.height + (holder.height - mTextBox.height) / 2 + shift;
    showLines(box.lineSpace, top, [&](float width) {
        return (holder.width - mTextBox.width) * (0.5f - mAlign.x) + (mTextBox.width - width) * (0.5f - mLineAlign);
    });
}

void TextGui::hold(Size size, bool asPicture) {
    if (mHolder && (mIsPicture != asPicture || (asPicture && mHolder->getContentSize() != size))) dropHolder();
    if (!mHolder) {
        mIsPicture = asPicture;
        if (asPicture) {
            RenderTexture* picture = RenderTexture::create(static_cast<int>(size.width), static_cast<int>(size.height));
            // Nearest texels, to be as sharp as the background.
            if (picture) picture->getTexture()->setAliasTexParameters();
            mHolder = picture;
        }
        if (!mHolder) { // also when the graphics card refuses a picture
            mHolder = Node::create();
            mHolder->setAnchorPoint({0.5f, 0.5f});
        }
        mHolder->setCascadeOpacityEnabled(true);
        addChild(mHolder);
    }
    mHolder->setContentSize(size);
    setContentSize(size);
}

template<class Place>
void TextGui::showLines(int lineSpace, float top, Place placeOf) {
    auto* picture = dynamic_cast<RenderTexture*>(mHolder.get());
    if (picture) picture->beginWithClear(0, 0, 0, 0);
    for (size_t i = 0; i < mLineCount; ++i) {
        TextLineNode* line = mLines[i];
        const Size& size = line->getContentSize();
        line->setPosition(placeOf(size.width), top + size.height); // the letters hang below the line's position
        top -= size.height + static_cast<float>(lineSpace);
        if (picture) {
            line->visit();
        } else if (!line->getParent()) {
            mHolder->addChild(line);
        }
    }
    for (size_t i = mLineCount; i < mLines.size(); ++i) mLines[i]->removeFromParent();
    if (picture) picture->end();
}

} // namespace norv
