#include "render/Label.h"

#include "base/Director.h"
#include "base/Utf8.h"
#include "render/Font.h"
#include "render/Renderer.h"
#include "render/Texture2D.h"
#include "render/TextureCache.h"

#include <algorithm>

namespace cocos2d {

namespace {

std::string systemFontFile(const std::string& fontName) {
    std::string file = "fonts/" + fontName + ".ttf";
    std::transform(file.begin(), file.end(), file.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return Font::exists(file) ? file : Font::getDefaultPath();
}

} // namespace

void setDefaultFontName(const std::string& name) { Font::setDefaultName(name); }

// A picture of letters. Labels with the same picture and layout share one object.
struct Label::CharMap {
    std::string imageFile;
    int cellWidth;
    int cellHeight;
    std::string layout;
    RefPtr<Texture2D> texture;
    std::unordered_map<char32_t, Rect> texels; // in shares of the texture

    bool isFor(const std::string& file, int width, int height, const std::string& letterLayout) const {
        return cellWidth == width && cellHeight == height && imageFile == file && layout == letterLayout;
    }
    void readLayout();
};

void Label::CharMap::readLayout() {
    const float width = static_cast<float>(cellWidth) / texture->getPixelsWide();
    const float height = static_cast<float>(cellHeight) / texture->getPixelsHigh();
    std::u32string letters;
    readCodePoints(layout, &letters);
    int column = 0, row = 0;
    for (const char32_t letter : letters) {
        if (letter == '\n') {
            column = 0;
            ++row;
        } else if (letter != '\r') {
            texels.try_emplace(letter, column * width, row * height, width, height);
            ++column;
        }
    }
}

Label::Label() { setAnchorPoint({0.5f, 0.5f}); }
Label::~Label() = default;

Label* Label::createWithTTF(const TTFConfig& config, const std::string& text, TextHAlignment alignment,
                            int maxLineWidth) {
    auto* label = new Label;
    return autoreleaseIf(label->initWithTTF(config, text, alignment, maxLineWidth), label);
}

bool Label::initWithTTF(const TTFConfig& config, const std::string& text, TextHAlignment, int) {
    if (!(config.fontSize > 0)) return false;
    Font* font = Font::get(config.fontFilePath);
    if (!font) return false;
    if (font == mFont && !mCharMap && text == mText && config == mConfig) return true;
    mFont = font;
    mConfig = config;
    mCharMap = nullptr;
    setString(text);
    return true;
}

Label* Label::createWithCharMap(const std::string& imageFile, int cellWidth, int cellHeight,
                                const std::string& letterLayout) {
    auto* label = new Label;
    return autoreleaseIf(label->setCharMap(imageFile, cellWidth, cellHeight, letterLayout), label);
}

bool Label::setCharMap(const std::string& imageFile, int cellWidth, int cellHeight, const std::string& letterLayout) {
    static std::weak_ptr<const CharMap> lastMap;
    std::shared_ptr<const CharMap> map = mCharMap;
    if (!map || !map->isFor(imageFile, cellWidth, cellHeight, letterLayout)) map = lastMap.lock();
    if (!map || !map->isFor(imageFile, cellWidth, cellHeight, letterLayout)) {
        if (cellWidth < 1 || cellHeight < 1) return false;
        Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(imageFile);
        if (!texture) return false;
        texture->setAliasTexParameters();
        const auto fresh =
            std::make_shared<CharMap>(CharMap{imageFile, cellWidth, cellHeight, letterLayout, texture, {}});
        fresh->readLayout();
        lastMap = map = fresh;
    }
    if (mCharMap == map) return true;
    mCharMap = map;
    layOut();
    return true;
}

Label* Label::createWithSystemFont(const std::string& text, const std::string& fontName, float fontSize) {
    return createWithTTF({systemFontFile(fontName), fontSize}, text);
}

void Label::setString(const std::string& text) {
    mText = text;
    layOut();
}

float Label::getOverhang() const { return mLetters.empty() ? 0 : std::max(-mLetters.front().place.getMinX(), 0.0f); }

void Label::layOut() {
    static std::u32string letters; // static to keep its memory
    readCodePoints(mText, &letters);
    mLetters.clear();
    if (mCharMap) {
        layOutCharMap(letters);
    } else {
        layOutTrueType(letters);
    }
}

void Label::layOutTrueType(const std::u32string& letters) {
    const float size = std::min(mConfig.fontSize, Font::largestSize);
    const float scale = mConfig.fontSize / size;
    const int descender = mFont->getDescender(size);
    constexpr int spacesPerTab = 4;
    constexpr char32_t softHyphen = 0xAD;
    int x = 0;
    for (const char32_t letter : letters) {
        if (letter == '\t') x += spacesPerTab * mFont->getGlyph(' ', size, mConfig.aliasThreshold).advance;
        if (letter == '\t' || letter == softHyphen) continue;
        const Font::Glyph& glyph = mFont->getGlyph(letter, size, mConfig.aliasThreshold);
        if (glyph.width) {
            const Vec2 corner(x + glyph.left, glyph.top - glyph.height - descender);
            mLetters.push_back({glyph.page, {corner * scale, Size(glyph.width, glyph.height) * scale}, glyph.texels});
        }
        x += glyph.advance;
    }
    setContentSize(Size(x, mFont->getAscender(size) - descender) * scale);
}

void Label::layOutCharMap(const std::u32string& letters) {
    const Size cell(mCharMap->cellWidth, mCharMap->cellHeight);
    float x = 0;
    for (const char32_t letter : letters) {
        const auto texels = mCharMap->texels.find(letter);
        if (texels != mCharMap->texels.end()) {
            mLetters.push_back({mCharMap->texture, {Vec2(x, 0), cell}, texels->second});
        }
        x += cell.width;
    }
    setContentSize(Size(x, cell.height));
}

void Label::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const Color4B color(Node::getColor(), getDisplayedOpacity());
    for (const auto& [texture, place, texels] : mLetters) {
        const auto corner = [&](float x, float y, float u, float v) {
            const Vec2 point = transform.transformPoint({x, y});
            return Vertex{point.x, point.y, u, v, color};
        };
        const Vertex corners[4] = {
            corner(place.getMinX(), place.getMaxY(), texels.getMinX(), texels.getMinY()),
            corner(place.getMinX(), place.getMinY(), texels.getMinX(), texels.getMaxY()),
            corner(place.getMaxX(), place.getMaxY(), texels.getMaxX(), texels.getMinY()),
            corner(place.getMaxX(), place.getMinY(), texels.getMaxX(), texels.getMaxY()),
        };
        renderer->addQuad(getGlobalZOrder(), {.texture = texture}, corners);
    }
}

} // namespace cocos2d
