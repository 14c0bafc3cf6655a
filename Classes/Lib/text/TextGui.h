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

// Size and margins of a text's box. A width or height of 0 or less stands for the text's own.
struct TextBox {
    float width = 0, height = 0;
    int marginX = 0, marginY = 0; // inside the box
    int letterSpace = 0, lineSpace = 0;
};

// A text of several lines in a box. It is shown in one of two ways: as nodes, which a parent may clip, or as a picture
// of the box's size. The picture clips by itself, even in a zoomed or turned view.
class TextGui : public cocos2d::Node {
public:
    static TextGui* create(int fontId, cocos2d::Color3B color, uint8_t opacity); // null when the font doesn't exist
    ~TextGui() override;

    // Places the box relative to the node's position, and the text inside the box.
    // x: 0.5 box to the right and lines at its left, 0 both centred, -0.5 box to the left and lines at its right.
    // y: 0.5 box above and text at its lower edge, 0 both centred, -0.5 box below and text at its upper edge.
    void setAlign(float x, float y);

    void updateText(const std::string& text, const TextBox& box) { layOut(text, box, false); }
    void updateTextRender(const std::string& text, const TextBox& box) { layOut(text, box, true); }
    // Shows the text of the last layout shifted upwards, in a box of a given size.
    void scrollText(const TextBox& box, float shift) { scroll(box, shift, false); }
    void scrollTextRender(const TextBox& box, float shift) { scroll(box, shift, true); }
    void clear();
    void dropHolder(); // the next layout may then use the other way of showing

    const std::string& getString() const { return mText; }
    cocos2d::Rect getBox() const;                     // the box that shows the text, in the parent's space
    int getRealHeight() const { return mRealHeight; } // height of the text without the box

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
    size_t mLineCount = 0;  // lines of the present text; further nodes wait for a longer text
    cocos2d::Size mTextBox; // of the last layout
    int mRealHeight = 0;
    // Parent of the lines: a plain node or a render texture; null while nothing is shown.
    cocos2d::RefPtr<cocos2d::Node> mHolder;
    bool mIsPicture = false;
};

} // namespace norv
