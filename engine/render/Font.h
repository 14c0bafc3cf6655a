#pragma once

#include "base/Rect.h"
#include "base/Ref.h"

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;

namespace cocos2d {

class Texture2D;

// A TrueType file. Its glyphs are drawn once for each size into texture pages that all fonts share, so that a screen of
// text is one draw call.
class Font {
public:
    static constexpr float largestSize = 512; // pixels of the em square; larger texts are enlarged

    // Each file is opened once, from memory (it may have been enciphered), and kept. Null when it can't be read.
    static Font* get(const std::string& path);
    static bool exists(const std::string& path); // as a file of the game or a font of the system
    // The default font is "fonts/" + name + ".ttf". Other fonts take the letters from it that they lack.
    static void setDefaultName(const std::string& name);
    static std::string getDefaultPath();
    static void purge(); // called by the end of the engine

    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // Sizes are in whole pixels, y upward from the base line.
    struct Glyph {
        int advance = 0;
        int left = 0;
        int top = 0;
        int width = 0; // 0 for a glyph that shows nothing, such as a space
        int height = 0;
        RefPtr<Texture2D> page;
        Rect texels; // in shares of the page, y down
    };
    // A texel is set fully when its coverage is above the threshold, else not at all; -1 keeps the smooth edges.
    const Glyph& getGlyph(char32_t letter, float size, int aliasThreshold);
    int getAscender(float size) const;
    int getDescender(float size) const; // below 0

    std::vector<char32_t> getLetters() const; // all letters that the font has, in its own order

    struct Bitmap {
        int left, top, width, height, advance;
        std::vector<uint8_t> coverage; // top row first
    };
    Bitmap draw(char32_t letter, float size, int aliasThreshold);

private:
    struct Key {
        char32_t letter;
        float size;
        int aliasThreshold;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const;
    };

    Font() = default;
    bool open(const std::string& path);
    bool has(char32_t letter) const;
    const Glyph* findElsewhere(char32_t letter, float size, int aliasThreshold) const;

    std::vector<uint8_t> mFile; // the face reads from these bytes
    FT_FaceRec_* mFace = nullptr;
    std::unordered_map<Key, Glyph, KeyHash> mGlyphs;
};

} // namespace cocos2d
