#include "debug/DebugFont.h"

#include "manager/GameManager.h"
#include "render/Font.h"

#include <algorithm>
#include <imgui.h>
#include <map>

using namespace cocos2d;

namespace norv {

namespace {

constexpr float fontSize = 16;
constexpr int pictureWidth = 2048; // of the picture that holds all letters

// First and last letters of each range.
constexpr ImWchar japaneseLetters[] = {0x0020, 0x007E, 0x00A2, 0x00F7, 0x0391, 0x03C9, 0x0401,
                                       0x0451, 0x2010, 0x2312, 0x2500, 0x266F, 0x3000, 0x30FE,
                                       0x4E00, 0x9FA0, 0xFF01, 0xFF9F, 0xFFE3, 0xFFE5, 0};

bool isIn(const ImWchar* ranges, char32_t letter) {
    for (; *ranges; ranges += 2) {
        if (letter >= ranges[0] && letter <= ranges[1]) return true;
    }
    return false;
}

} // namespace

// Dear ImGui could read the file itself, but ends the program when the file is damaged. The engine's reader refuses
// such a file.
void loadDebugFont(const std::string& path) {
    ImFontAtlas* atlas = ImGui::GetIO().Fonts;
    if (atlas->IsBuilt()) return;
    Font* file = Font::exists(path) ? Font::get(path) : nullptr;
    std::map<int, Font::Bitmap> letters; // by their places in the picture
    if (file) {
        ImFontConfig config;
        config.SizePixels = fontSize;
        ImFont* font = atlas->AddFontDefault(&config);
        atlas->TexDesiredWidth = pictureWidth;
        const bool isChinese = GameManager::getInstance()->getEditorLocale() == "zh_CN";
        const ImWchar* wanted = isChinese ? atlas->GetGlyphRangesChineseFull() : japaneseLetters;
        // A line is lower than the font's full height, so its letters are put in the middle.
        const int baseline =
            (static_cast<int>(fontSize) + file->getAscender(fontSize) + file->getDescender(fontSize)) / 2;
        for (const char32_t letter : file->getLetters()) {
            if (!isIn(wanted, letter)) continue;
            Font::Bitmap bitmap = file->draw(letter, fontSize, -1);
            const bool isSpace = letter == ' ' || letter == 0x3000;
            if (bitmap.width == 0 && !isSpace) continue; // a damaged letter: Dear ImGui's own font shows it instead
            const ImVec2 corner(static_cast<float>(bitmap.left), static_cast<float>(baseline - bitmap.top));
            const int place =
                atlas->AddCustomRectFontGlyph(font, static_cast<ImWchar>(letter), std::max(bitmap.width, 1),
                                              std::max(bitmap.height, 1), static_cast<float>(bitmap.advance), corner);
            letters.emplace(place, std::move(bitmap));
        }
    } else {
        atlas->AddFontDefault();
    }
    unsigned char* picture = nullptr;
    int width = 0, height = 0;
    atlas->GetTexDataAsAlpha8(&picture, &width, &height);
    for (const auto& [place, bitmap] : letters) {
        const ImFontAtlasCustomRect* area = atlas->GetCustomRectByIndex(place);
        if (!area->IsPacked()) continue;
        for (int y = 0; y < bitmap.height; ++y) {
            std::copy_n(&bitmap.coverage[size_t(y) * bitmap.width], bitmap.width,
                        picture + size_t(area->Y + y) * width + area->X);
        }
    }
}

} // namespace norv
