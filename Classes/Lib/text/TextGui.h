#pragma once

#include "base/Color.h"
#include "graph/Node.h"

#include <string>
#include <vector>

namespace norv {

class TextLineNode;

namespace data {
class FontData;
}

// Where a text stands. A width or height of 0 or less is the text's own.
struct TextBox {
    float width = 0, height = 0;
    int marginX = 0, marginY = 0; // inside
    int letterSpace = 0, lineSpace = 0;
};

// A text of several lines in a box. It is shown in one of two ways: as nodes, which somebody may clip, or as a picture
// of the box's size, which clips by itself, also where the view is zoomed or turned.
class TextGui : public cocos2d::Node {
public:
    static TextGui* create(int fontId, cocos2d::Color3B color, uint8_t opacity); // null without such a font
    ~TextGui() override;

    // Where the box lies at the node's position, and the text in the box. Across: 0.5 box to the right and lines at its
    // left, 0 both centred, -0.5 box to the left and lines at its right. Upwards: 0.5 box above and text at its lower
    // edge, 0 both centred, -0.5 box below and text at its upper edge.
    void setAlign(float x, float y);

    void updateText(const std::string& text, const TextBox& box) { layOut(text, box, false); }
    void updateTextRender(const std::string& text, const TextBox& box) { layOut(text, box, true); }
    // Shows the text of the last layout shifted upwards, in a box of a given size.
    void scrollText(const TextBox& box, float shift) { scroll(box, shift, false); }
    void scrollTextRender(const TextBox& box, float shift) { scroll(box, shift, true); }
    void clear();
    void dropHolder(); // the next layout shows it in another way

    const std::string& getString() const { return mText; }
    cocos2d::Rect getBox() const;                     // that shows it, in the parent's space
    int getRealHeight() const { return mRealHeight; } // of the text without the box

private:
    TextGui(data::FontData* font, cocos2d::Color3B color, uint8_t opacity);
    int getBaseSize() const;
    cocos2d::Size measure(const TextBox& box);
    void layOut(const std::string& text, const TextBox& box, bool asPicture);
    void scroll(const TextBox& box, float shift, bool asPicture);
    void hold(cocos2d::Size size, bool asPicture);
    template<class Place>
    void showLines(int lineSpace, float top, Place placeOf);

    const cocos2d::RefPtr<data::FontData> mFont;
    const cocos2d::Color3B mColor;
    const uint8_t mOpacity;
    cocos2d::Vec2 mAlign;    // of the box
    float mLineAlign = 0.5f; // of the lines
    std::string mText;
    std::vector<cocos2d::RefPtr<TextLineNode>> mLines;
    size_t mLineCount = 0;  // of the text; further lines wait for a longer one
    cocos2d::Size mTextBox; // of the last layout
    int mRealHeight = 0;
    cocos2d::RefPtr<cocos2d::Node> mHolder; // of the lines: a plain node or a render texture; null: nothing is shown
    bool mIsPicture = false;
};

} // namespace norv
