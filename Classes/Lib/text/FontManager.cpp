#include "Lib/text/FontManager.h"

#include "data/FontData.h"
#include "data/ImageData.h"
#include "data/ProjectData.h"
#include "files/FileUtils.h"
#include "manager/GameManager.h"
#include "render/Label.h"
#include "script/ScriptingCore.h"

#include <cctype>

using namespace cocos2d;
using norv::data::FontData;
using norv::data::ImageData;

namespace {

RefPtr<FontManager> manager;
FontNameHook hookBefore;

constexpr const char* fontEndings[] = {".ttf", ".ttc"};

bool endsWith(const std::string& name, std::string_view ending) {
    return name.size() >= ending.size() &&
           std::equal(ending.rbegin(), ending.rend(), name.rbegin(),
                      [](char a, char b) { return a == std::tolower(static_cast<unsigned char>(b)); });
}

ImageData* getImage(const FontData::FontSetting* setting) {
    const bool hasImage = setting && setting->getImageFontFlag() && setting->getImageId() >= 0;
    return hasImage ? norv::data::project()->getImageData(setting->getImageId()) : nullptr;
}

int divided(int length, int count) { return count > 0 ? length / count : 0; }

Size getCellSize(const FontData::FontSetting* setting) {
    const ImageData* image = getImage(setting);
    if (!image) return {};
    return {static_cast<float>(divided(image->getTexWidth(), setting->getLetterColumnCount())),
            static_cast<float>(divided(image->getTexHeight(), setting->getLetterRowCount()))};
}

} // namespace

// Everything that a font's labels are made from. It is looked up once, because texts need a label for every letter.
struct FontManager::Source {
    RefPtr<FontData::FontSetting> setting;
    TTFConfig trueType;
    std::string imageFile; // empty for a TrueType font
    Size cell;

    explicit Source(FontData::FontSetting* setting) : setting(setting) {
        if (!setting) return;
        if (setting->getImageFontFlag()) {
            ImageData* image = getImage(setting);
            if (image && image->getFilename()) imageFile = image->getFilename();
            cell = getCellSize(setting);
        } else if (setting->getFontName()) {
            trueType.fontFilePath = getFontFilePath("fonts/" + setting->getFontName()->getValue());
            if (setting->getAntialiasDisabled()) trueType.aliasThreshold = setting->getAliasThreshold();
        }
    }
};

FontManager* FontManager::getInstance() {
    if (!manager) manager = RefPtr<FontManager>::adopt(new FontManager);
    return manager;
}

void FontManager::purge() { manager = nullptr; }

FontManager::FontManager() { hookBefore = setFontNameHook(getFontFilePath); }
FontManager::~FontManager() { setFontNameHook(std::move(hookBefore)); }

FontManager::Source& FontManager::getSource(const FontData* font) {
    FontData::FontSetting* setting = font->getMainFontSetting();
    std::unique_ptr<Source>& source = mSources[setting];
    if (!source) source = std::make_unique<Source>(setting);
    return *source;
}

Label* FontManager::createOrSetWithFontData(const std::string& text, const FontData* font, int baseSize, int size,
                                            Label* label) {
    Source& source = getSource(font);
    if (size <= 0 || !source.setting) return nullptr;
    if (!source.setting->getImageFontFlag()) {
        source.trueType.fontSize = static_cast<float>(size);
        if (!label) return Label::createWithTTF(source.trueType, text);
        if (!label->initWithTTF(source.trueType, text)) return nullptr;
        label->setScale(1); // the label may have shown an image font
        return label;
    }
    if (source.imageFile.empty() || baseSize <= 0) return nullptr;
    const int width = static_cast<int>(source.cell.width), height = static_cast<int>(source.cell.height);
    const std::string& layout = source.setting->getLetterLayout()->getValue();
    if (!label) {
        label = Label::createWithCharMap(source.imageFile, width, height, layout);
    } else if (!label->setCharMap(source.imageFile, width, height, layout)) {
        label = nullptr;
    }
    if (!label) return nullptr;
    if (label->getString() != text) label->setString(text);
    label->setScale(static_cast<float>(size) / static_cast<float>(baseSize));
    return label;
}

float FontManager::getImageFontWidth(const FontData* font) { return getCellSize(font->getMainFontSetting()).width; }
float FontManager::getImageFontHeight(const FontData* font) { return getCellSize(font->getMainFontSetting()).height; }

std::string FontManager::getFontFilePath(const std::string& name) {
    std::string base = name;
    for (const char* ending : fontEndings) {
        if (endsWith(base, ending)) base.resize(base.size() - 4);
    }
    const __String* project = GameManager::getInstance()->getProjectFilePath();
    const std::string folder = GameManager::getProjectPathFromProjectFile(project ? project->getValue() : "");
    for (const char* ending : fontEndings) {
        for (const std::string& path : {base + ending, folder + base + ending}) {
            if (FileUtils::getInstance()->isFileExist(path)) return path;
        }
    }
    return name;
}

Label* FontManager::createWithArialFont(const std::string& text, float size) {
    Label* label = Label::createWithSystemFont(text, "Arial", size);
    if (label) label->setAnchorPoint({0, 0});
    return label;
}
