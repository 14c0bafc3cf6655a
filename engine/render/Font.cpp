#include "render/Font.h"

#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "render/Texture2D.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <ft2build.h>
#include <memory>

#include FT_FREETYPE_H

namespace cocos2d {

namespace {

constexpr int pageSide = 1024;
// A text that grows through all sizes would fill pages without end. Above this number all fonts begin new pages; labels
// hold the old ones as long as they need them.
constexpr size_t mostPages = 32;

// Fills pages with rectangles, row by row from the top.
class GlyphPages {
public:
    bool isFull() const { return mPages.size() > mostPages; }
    void clear() { *this = {}; }

    void add(const Font::Bitmap& bitmap, Font::Glyph* glyph) {
        if (bitmap.width >= pageSide || bitmap.height >= pageSide) return; // too large for a page: shows nothing
        if (mX + bitmap.width >= pageSide) startRow();
        if (mPages.empty() || mY + bitmap.height >= pageSide) startPage();
        const auto& page = mPages.back();
        page->updateWithData(bitmap.coverage.data(), mX, mY, bitmap.width, bitmap.height);
        constexpr float share = 1.0f / pageSide;
        glyph->page = page;
        glyph->texels = {mX * share, mY * share, bitmap.width * share, bitmap.height * share};
        glyph->width = bitmap.width;
        glyph->height = bitmap.height;
        mX += bitmap.width + 1; // an empty texel keeps neighbouring glyphs apart
        mRowHeight = std::max(mRowHeight, bitmap.height + 1);
    }

private:
    void startRow() {
        mX = 0;
        mY += mRowHeight;
        mRowHeight = 0;
    }
    void startPage() {
        const std::vector<uint8_t> empty(pageSide * pageSide);
        const auto page = RefPtr<Texture2D>::adopt(new Texture2D);
        page->initWithData(empty.data(), empty.size(), Texture2D::PixelFormat::A8, pageSide, pageSide,
                           Size(pageSide, pageSide));
        page->setAliasTexParameters();
        mPages.push_back(page);
        mX = mY = mRowHeight = 0;
    }

    std::vector<RefPtr<Texture2D>> mPages;
    int mX = 0;
    int mY = 0;
    int mRowHeight = 0;
};

GlyphPages pages;
std::unordered_map<std::string, std::unique_ptr<Font>> fonts; // null: the file can't be read, and the log says so
std::string defaultName;

platform::SystemFont findSystemFont(const std::string& path) {
    std::string name = path.substr(path.rfind('/') + 1);
    name = name.substr(0, name.rfind('.'));
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return platform::findSystemFont(name);
}

FT_Library library() {
    static const FT_Library library = [] {
        FT_Library fresh = nullptr;
        FT_Init_FreeType(&fresh);
        return fresh;
    }();
    return library;
}

} // namespace

Font* Font::get(const std::string& path) {
    const auto known = fonts.find(path);
    if (known != fonts.end()) return known->second.get();
    std::unique_ptr<Font> font(new Font);
    if (!font->open(path)) {
        log("The font %s is missing or damaged.", path.c_str());
        font = nullptr;
    }
    return (fonts[path] = std::move(font)).get();
}

bool Font::exists(const std::string& path) {
    return FileUtils::getInstance()->isFileExist(path) || !findSystemFont(path).path.empty();
}

void Font::setDefaultName(const std::string& name) { defaultName = name; }
std::string Font::getDefaultPath() { return "fonts/" + defaultName + ".ttf"; }

void Font::purge() {
    fonts.clear();
    pages.clear();
}

bool Font::open(const std::string& path) {
    const bool isOfGame = FileUtils::getInstance()->isFileExist(path);
    const platform::SystemFont other = isOfGame ? platform::SystemFont() : findSystemFont(path);
    mFile = std::move(FileUtils::getInstance()->getDataFromFile(other.path.empty() ? path : other.path).bytes());
    return FT_New_Memory_Face(library(), mFile.data(), static_cast<FT_Long>(mFile.size()), other.face, &mFace) == 0 &&
           FT_IS_SCALABLE(mFace);
}

bool Font::has(char32_t letter) const { return FT_Get_Char_Index(mFace, letter) != 0; }

// Searches the default font for a letter that this font lacks. Null when the default font lacks it, too.
const Font::Glyph* Font::findElsewhere(char32_t letter, float size, int aliasThreshold) const {
    Font* font = defaultName.empty() ? nullptr : get(getDefaultPath());
    return font && font != this && font->has(letter) ? &font->getGlyph(letter, size, aliasThreshold) : nullptr;
}

Font::~Font() {
    if (mFace) FT_Done_Face(mFace);
}

int Font::getAscender(float size) const { return std::lround(mFace->ascender * size / mFace->units_per_EM); }
int Font::getDescender(float size) const { return std::lround(mFace->descender * size / mFace->units_per_EM); }

std::vector<char32_t> Font::getLetters() const {
    std::vector<char32_t> letters;
    FT_UInt glyph = 0;
    for (FT_ULong letter = FT_Get_First_Char(mFace, &glyph); glyph; letter = FT_Get_Next_Char(mFace, letter, &glyph)) {
        letters.push_back(static_cast<char32_t>(letter));
    }
    return letters;
}

Font::Bitmap Font::draw(char32_t letter, float size, int aliasThreshold) {
    constexpr int unitsPerPixel = 64;
    FT_Set_Char_Size(mFace, 0, std::max(1L, std::lround(size * unitsPerPixel)), 72, 72);
    if (FT_Load_Char(mFace, letter, FT_LOAD_NO_BITMAP)) return {};
    const FT_GlyphSlot slot = mFace->glyph;
    // Damaged fonts hold glyphs that would take seconds and a gigabyte each.
    const FT_Pos limit = pageSide * unitsPerPixel;
    const bool isDrawn = slot->metrics.width < limit && slot->metrics.height < limit &&
                         FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) == 0;
    const int width = isDrawn ? slot->bitmap.width : 0, height = isDrawn ? slot->bitmap.rows : 0;
    Bitmap bitmap = {slot->bitmap_left,
                     slot->bitmap_top,
                     width,
                     height,
                     static_cast<int>((slot->advance.x + unitsPerPixel / 2) / unitsPerPixel),
                     std::vector<uint8_t>(size_t(width) * height)};
    for (int y = 0; y < height; ++y) {
        const uint8_t* row = slot->bitmap.buffer + y * slot->bitmap.pitch;
        std::copy(row, row + width, bitmap.coverage.begin() + size_t(y) * width);
    }
    if (aliasThreshold >= 0) {
        for (uint8_t& texel : bitmap.coverage) texel = texel > aliasThreshold ? 255 : 0;
    }
    return bitmap;
}

const Font::Glyph& Font::getGlyph(char32_t letter, float size, int aliasThreshold) {
    const Key key{letter, size, aliasThreshold};
    const auto known = mGlyphs.find(key);
    if (known != mGlyphs.end()) return known->second;
    if (pages.isFull()) {
        for (const auto& [path, font] : fonts) {
            if (font) font->mGlyphs.clear();
        }
        pages.clear();
    }
    if (!has(letter)) {
        if (const Glyph* other = findElsewhere(letter, size, aliasThreshold)) return mGlyphs[key] = *other;
    }
    const Bitmap bitmap = draw(letter, size, aliasThreshold);
    Glyph& glyph = mGlyphs[key];
    glyph.advance = bitmap.advance;
    glyph.left = bitmap.left;
    glyph.top = bitmap.top;
    if (bitmap.width && bitmap.height) pages.add(bitmap, &glyph);
    return glyph;
}

size_t Font::KeyHash::operator()(const Key& key) const {
    return (key.letter * 1031 + std::hash<float>()(key.size)) * 257 + key.aliasThreshold;
}

} // namespace cocos2d
