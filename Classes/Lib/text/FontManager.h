#pragma once

#include "base/Ref.h"

#include <memory>
#include <string>
#include <unordered_map>

namespace cocos2d {
class Label;
}
namespace norv::data {
class FontData;
}

// Makes labels in the fonts of the project: TrueType files, or pictures with a grid of letters. While this object
// lives, labels of scripts find their fonts by the same names.
class FontManager : public cocos2d::Ref {
public:
    static FontManager* getInstance();
    static void purge();

    // Gives the label another text, font and size. For null, it makes a new label. Null when nothing can be shown. At
    // the base size, the letters of a picture have their natural size; other sizes are scaled from there.
    cocos2d::Label* createOrSetWithFontData(const std::string& text, const norv::data::FontData* font, int baseSize,
                                            int size, cocos2d::Label* label);

    // Size of a cell of an image font, in whole pixels; 0 for other fonts and for a missing picture.
    static float getImageFontWidth(const norv::data::FontData* font);
    static float getImageFontHeight(const norv::data::FontData* font);

    // The path of "name.ttf" or "name.ttc" in the search path or else in the project's folder. The name may have any
    // ending. The name itself when there is no such file.
    static std::string getFontFilePath(const std::string& name);

    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::Label* createWithArialFont(const std::string& text, float size);

private:
    FontManager();
    ~FontManager() override;
    struct Source;
    Source& getSource(const norv::data::FontData* font);

    std::unordered_map<const void*, std::unique_ptr<Source>> mSources; // by the address of the font's setting
};
