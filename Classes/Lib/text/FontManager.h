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

// Makes labels in the fonts of the project: TrueType files, or pictures that hold a grid of letters. While it lives,
// labels made by scripts find their fonts by the same names.
class FontManager : public cocos2d::Ref {
public:
    static FontManager* getInstance();
    static void purge();

    // Gives the label another text, font and size, or makes a new one for null. Null when nothing can be shown. The
    // letters of a picture have its size at the base size and are scaled from there.
    cocos2d::Label* createOrSetWithFontData(const std::string& text, const norv::data::FontData* font, int baseSize,
                                            int size, cocos2d::Label* label);

    // Of one cell of an image font, in whole pixels; 0 for other fonts and for a picture that is missing.
    static float getImageFontWidth(const norv::data::FontData* font);
    static float getImageFontHeight(const norv::data::FontData* font);

    // "name.ttf" or "name.ttc", whatever ending the name has, from the search path or else from the project's folder.
    // The name itself when there is no such file.
    static std::string getFontFilePath(const std::string& name);

    cocos2d::Label* createWithArialFont(const std::string& text, float size);

private:
    FontManager();
    ~FontManager() override;
    struct Source;
    Source& getSource(const norv::data::FontData* font);

    std::unordered_map<const void*, std::unique_ptr<Source>> mSources; // by setting
};
