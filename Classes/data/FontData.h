#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// A font of the project: its own setting, and others for single languages.
class FontData : public cocos2d::Ref {
public:
    // An image font cuts its letters from a picture whose cells are laid out like the lines of the letter layout.
    class FontSetting : public cocos2d::Ref {
    public:
        static FontSetting* create(const json::Value& json) { return createRecord<FontSetting>(json); }
        virtual bool init(const json::Value& json);
        static FieldTable getFields();

        NORV_FIELD(bool, ImageFontFlag, false)
        NORV_FIELD(int, ImageId, 0)
        NORV_REF(cocos2d::__String, FontName)
        NORV_REF(cocos2d::__String, TtfName) // the file's name
        NORV_FIELD(int, FontSize, 0)
        NORV_FIELD(bool, AntialiasDisabled, false)
        NORV_FIELD(int, AliasThreshold, 126) // used without smoothing
        NORV_FIELD(bool, FixedWidth, false)
        NORV_FIELD(int, HankakuWidth, 0) // of half-width letters
        NORV_FIELD(int, ZenkakuWidth, 0) // of full-width letters
        NORV_REF(cocos2d::__String, LetterLayout)
        NORV_FIELD(int, LetterColumnCount, 1)
        NORV_FIELD(int, LetterRowCount, 1) // 0 for an empty layout, so don't divide by it
        NORV_REF(cocos2d::__String, LetterLayoutWithoutLF)

    private:
        void measureLetterLayout();
    };

    static FontData* create(const json::Value& json) { return createRecord<FontData>(json); }
    virtual bool init(const json::Value& json);

    // The setting for the project's main language, else the font's own; null for a folder.
    FontSetting* getMainFontSetting() const;

    // Texts of the main setting, "" when it has none.
    const char* getFontName() const;
    const char* getLetterLayout() const;
    const char* getLetterLayoutWithoutLF() const;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)
    NORV_REF(cocos2d::__Dictionary, LocaleSettings) // by language; the font's own under "mainLanguage"

    // --- only for plug-ins: no part of the program calls these ---
    const char* getTTFName() const;
};

} // namespace norv::data
