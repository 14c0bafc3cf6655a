#include "data/DatabaseData.h"
#include "data/FontData.h"
#include "data/ImageData.h"
#include "data/MovieData.h"
#include "data/SoundData.h"
#include "data/TextData.h"
#include "data/TilesetData.h"
#include "script/Norv.h"
#include "script/ScriptCollection.h"

// Norv.images, movies, bgms, ses, voices, fonts, texts, tilesets and databases

namespace norv {

using data::ProjectData;

namespace {

// --- files ---

constexpr Collection<data::ImageData> images = {
    .name = "images",
    .record = "image",
    .key = "imageId",
    .list = &ProjectData::getImageList,
    .find = &ProjectData::getImageData,
    .findByName = &ProjectData::getImageDataByName,
    .fields = {"filename"},
};
constexpr Collection<data::MovieData> movies = {
    .name = "movies",
    .record = "movie",
    .key = "movieId",
    .list = &ProjectData::getMovieList,
    .find = &ProjectData::getMovieData,
    .findByName = &ProjectData::getMovieDataByName,
    .fields = {"filename"},
};
constexpr Collection<data::BgmData> bgms = {
    .name = "bgms",
    .record = "bgm",
    .key = "bgmId",
    .list = &ProjectData::getBgmList,
    .find = &ProjectData::getBgmData,
    .findByName = &ProjectData::getBgmDataByName,
    .fields = {"filename"},
};
constexpr Collection<data::SeData> ses = {
    .name = "ses",
    .record = "se",
    .key = "seId",
    .list = &ProjectData::getSeList,
    .find = &ProjectData::getSeData,
    .findByName = &ProjectData::getSeDataByName,
    .fields = {"filename"},
};
constexpr Collection<data::VoiceData> voices = {
    .name = "voices",
    .record = "voice",
    .key = "voiceId",
    .list = &ProjectData::getVoiceList,
    .find = &ProjectData::getVoiceData,
    .findByName = &ProjectData::getVoiceDataByName,
    .fields = {"filename"},
};

// --- fonts of the main language ---

bool addFontSetting(JSContext* context, JS::HandleObject object, data::FontData* font) {
    data::FontData::FontSetting* setting = font->getMainFontSetting();
    for (const data::Field& field : setting->getFields()) {
        if (!addField(context, object, field, setting)) return false;
    }
    return true;
}

constexpr Collection<data::FontData> fonts = {
    .name = "fonts",
    .record = "font",
    .key = "fontId",
    .list = &ProjectData::getFontList,
    .find = &ProjectData::getFontData,
    .findByName = &ProjectData::getFontDataByName,
    .isHidden = &data::FontData::getFolder, // a folder has no setting
    .addMore = addFontSetting,
};

// --- texts ---

bool getText(ScriptCall& call);
const JSFunctionSpec textFunctions[] = {JS_FN("getText", native<getText>, 0, 0), JS_FS_END};

ScriptObjectType localeTextType("localeText");

bool addLocaleText(JSContext* context, JS::HandleObject object, data::TextData* text) {
    const JS::RootedObject texts(context, localeTextType.create(context));
    if (!texts) return false;
    if (text->getTextList()) {
        for (const auto& [key, language, value] : *text->getTextList()) {
            const auto* translation = static_cast<const cocos2d::__String*>(value.get());
            if (!addCopy(context, texts, language.c_str(), translation->getValue())) return false;
        }
    }
    return addObject(context, object, "localeText", texts);
}

constexpr Collection<data::TextData> texts = {
    .name = "texts",
    .record = "text",
    .key = "textId",
    .list = &ProjectData::getTextList,
    .find = &ProjectData::getTextData,
    .findByName = &ProjectData::getTextDataByName,
    .fields = {"fontId", "letterSpacing", "lineSpacing"},
    .functions = textFunctions,
    .addMore = addLocaleText,
};

bool getText(ScriptCall& call) {
    std::string language;
    data::TextData* text = nullptr;
    if (!call.getText(0, &language) || !findSelf<texts>(call, &text)) return false;
    if (!text) return call.giveNull();
    std::list<int> usedTextIds = {static_cast<int>(text->getId())}; // a text may not contain itself
    return call.give(getProject()->getExpandedText(language.c_str(), text->getText(language.c_str()), usedTextIds));
}

// --- tilesets ---

bool getWallBits(ScriptCall& call);
const JSFunctionSpec tilesetFunctions[] = {JS_FN("getWallBits", native<getWallBits>, 0, 0), JS_FS_END};

constexpr Collection<data::TilesetData> tilesets = {
    .name = "tilesets",
    .record = "tileset",
    .key = "tilesetId",
    .list = &ProjectData::getTilesetList,
    .find = &ProjectData::getTilesetData,
    .findByName = &ProjectData::getTilesetDataByName,
    .fields = {"imageId"},
    .functions = tilesetFunctions,
};

bool getWallBits(ScriptCall& call) {
    int x, y;
    data::TilesetData* tileset = nullptr;
    if (!call.getNumber(0, &x) || !call.getNumber(1, &y) || !findSelf<tilesets>(call, &tileset)) return false;
    if (!tileset || x < 0 || x >= tileset->getHorzTileCount() || y < 0) return call.giveNull();
    return call.give(tileset->getWallSetting(tileset->getTileNumber(x, y)));
}

// --- databases ---

enum class Side { column, row };

template<Side side>
const std::vector<std::string>& namesOf(const data::DatabaseData* database) {
    return side == Side::column ? database->getColumnList() : database->getRowList();
}

bool isPlace(int place, const std::vector<std::string>& names) {
    return place >= 0 && place < static_cast<int>(names.size());
}

bool findDatabase(const ScriptCall& call, data::DatabaseData** database); // false when the database is gone, too

template<Side side>
bool getNames(ScriptCall& call) {
    data::DatabaseData* database = nullptr;
    if (!findDatabase(call, &database)) return false;
    return namesOf<side>(database).empty() ? call.giveNull() : call.giveList(namesOf<side>(database));
}

// Gives all cells of a column or a row.
template<Side side>
bool giveCells(const ScriptCall& call, const data::DatabaseData* database, int place) {
    if (!isPlace(place, namesOf<side>(database))) return call.giveNull();
    constexpr Side across = side == Side::column ? Side::row : Side::column;
    std::vector<std::string> cells;
    for (int other = 0; isPlace(other, namesOf<across>(database)); ++other) {
        cells.push_back(side == Side::column ? database->getDatabaseValue(place, other)
                                             : database->getDatabaseValue(other, place));
    }
    return call.giveList(cells);
}

template<Side side>
bool getByIndex(ScriptCall& call) {
    int place;
    data::DatabaseData* database = nullptr;
    return call.getNumber(0, &place) && findDatabase(call, &database) && giveCells<side>(call, database, place);
}

template<Side side>
bool getByName(ScriptCall& call) {
    std::string name;
    data::DatabaseData* database = nullptr;
    if (!call.getText(0, &name) || !findDatabase(call, &database)) return false;
    const std::vector<std::string>& names = namesOf<side>(database);
    const auto found = std::find(names.begin(), names.end(), name); // the end of the list is no valid place
    return giveCells<side>(call, database, static_cast<int>(found - names.begin()));
}

bool getFieldByIndex(ScriptCall& call) {
    int column, row;
    data::DatabaseData* database = nullptr;
    if (!call.getNumber(0, &column) || !call.getNumber(1, &row) || !findDatabase(call, &database)) return false;
    if (!isPlace(column, database->getColumnList()) || !isPlace(row, database->getRowList())) return call.giveNull();
    return call.give(database->getDatabaseValue(column, row));
}

const JSFunctionSpec databaseFunctions[] = {
    JS_FN("getColumnList", native<getNames<Side::column>>, 0, 0),
    JS_FN("getRowList", native<getNames<Side::row>>, 0, 0),
    JS_FN("getColumnByIndex", native<getByIndex<Side::column>>, 0, 0),
    JS_FN("getColumnByName", native<getByName<Side::column>>, 0, 0),
    JS_FN("getRowByIndex", native<getByIndex<Side::row>>, 0, 0),
    JS_FN("getRowByName", native<getByName<Side::row>>, 0, 0),
    JS_FN("getFieldByIndex", native<getFieldByIndex>, 0, 0),
    JS_FS_END,
};

constexpr Collection<data::DatabaseData> databases = {
    .name = "databases",
    .record = "database",
    .key = "databaseId",
    .list = &ProjectData::getDatabaseList,
    .find = &ProjectData::getDatabaseData,
    .findByName = &ProjectData::getDatabaseDataByName,
    .fields = {"type"},
    .functions = databaseFunctions,
};

bool findDatabase(const ScriptCall& call, data::DatabaseData** database) {
    return findSelf<databases>(call, database) && *database;
}

// An empty list of databases is null, unlike all other lists, because games check for that.
bool getDatabaseIdList(ScriptCall& call) {
    std::vector<int> ids;
    if (getProject()) addIds<data::DatabaseData>(getProject()->getDatabaseList(), databases.listing, &ids);
    return ids.empty() ? call.giveNull() : call.giveList(ids);
}

bool addDatabases(JSContext* context, JS::HandleObject norv) {
    JS::RootedValue object(context);
    if (!addCollection<databases>(context, norv) || !JS_GetProperty(context, norv, databases.name, &object))
        return false;
    const JS::RootedObject collection(context, &object.toObject());
    return JS_DefineFunction(context, collection, "getIdList", native<getDatabaseIdList>, 0, 0);
}

} // namespace

bool addResourceObjects(JSContext* context, JS::HandleObject norv) {
    return addCollection<tilesets>(context, norv) && addCollection<images>(context, norv) &&
           addCollection<fonts>(context, norv) && addCollection<texts>(context, norv) &&
           addCollection<movies>(context, norv) && addCollection<bgms>(context, norv) &&
           addCollection<ses>(context, norv) && addCollection<voices>(context, norv) && addDatabases(context, norv);
}

} // namespace norv
