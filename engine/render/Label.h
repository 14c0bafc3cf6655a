#pragma once

#include "graph/Node.h"

#include <memory>
#include <string>
#include <vector>

namespace cocos2d {

class Font;
class Texture2D;

struct TTFConfig {
    std::string fontFilePath;
    float fontSize = 12;     // pixels of the em square
    int aliasThreshold = -1; // -1: smooth; else a texel is fully set when its coverage (0 to 255) is greater, or empty
    bool operator==(const TTFConfig&) const = default;
};

enum class TextHAlignment { LEFT };

// One line of text, from a TrueType font or from a picture that holds a grid of letters.
//
// A label is cheap to make, to measure and to use again: a screen of text has one label for each letter. It is always a
// single line, aligned left and sampled nearest; the arguments for alignment and width have no effect. The content size
// is the unscaled size of the text: the sum of its advances, and a height that depends only on font and size, so that a
// line doesn't jump with its letters. A new font or text leaves transform, colour and opacity as they are.
class Label : public Node {
public:
    // Null (false) for a font that is missing or unreadable and for a size of 0 or less.
    static Label* createWithTTF(const TTFConfig& config, const std::string& text,
                                TextHAlignment alignment = TextHAlignment::LEFT, int maxLineWidth = 0);
    bool initWithTTF(const TTFConfig& config, const std::string& text, TextHAlignment alignment = TextHAlignment::LEFT,
                     int maxLineWidth = 0);

    // The n-th letter in line r of the layout is the picture's cell in column n and row r. Other letters are one cell
    // wide and empty. Null (false) for a missing picture and for a cell without width or height.
    static Label* createWithCharMap(const std::string& imageFile, int cellWidth, int cellHeight,
                                    const std::string& letterLayout);
    bool setCharMap(const std::string& imageFile, int cellWidth, int cellHeight, const std::string& letterLayout);

    // "fonts/" + the name in small letters + ".ttf", else the default font, else null.
    static Label* createWithSystemFont(const std::string& text, const std::string& fontName, float fontSize);

    void setString(const std::string& text);
    const std::string& getString() const { return mText; }
    const TTFConfig& getTTFConfig() const { return mConfig; }
    float getOverhang() const; // how far the first letter reaches out of the label to the left, as a "j" does

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

private:
    struct Letter {
        RefPtr<Texture2D> texture;
        Rect place;  // in the label's space
        Rect texels; // in shares of the texture, y down
    };
    struct CharMap;

    Label();
    ~Label() override;
    void layOut();
    void layOutTrueType(const std::u32string& letters);
    void layOutCharMap(const std::u32string& letters);

    std::string mText;
    TTFConfig mConfig;
    Font* mFont = nullptr;
    std::shared_ptr<const CharMap> mCharMap; // null for a TrueType font
    std::vector<Letter> mLetters;
};

// The font for labels whose system font is missing, and for letters that a font lacks.
void setDefaultFontName(const std::string& name);
struct MenuItemFont {
    static void setFontName(const std::string& name) { setDefaultFontName(name); }
};
namespace ui {
struct RichText {
    static void setFontName(const std::string& name) { setDefaultFontName(name); }
};
} // namespace ui

} // namespace cocos2d
