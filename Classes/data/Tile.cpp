#include "data/Tile.h"

#include "data/Json.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>

namespace norv::data {

namespace {

constexpr int quarters = 4;

bool readNumber(const char* text, float* number) {
    char* end;
    errno = 0;
    const long value = std::strtol(text, &end, 10);
    *number = static_cast<float>(value);
    return end != text && errno == 0 && value == static_cast<int>(value);
}

// "column,row"
bool readCell(const char* text, cocos2d::Vec2* cell) {
    const char* comma = std::strchr(text, ',');
    return comma && readNumber(text, &cell->x) && readNumber(comma + 1, &cell->y);
}

} // namespace

bool Tile::init(const json::Value& json, const char* cell) {
    if (!readCell(cell, &mPosition)) return false;
    mTilesetId = json::getInt(json, "tilesetId");
    mX = json::getInt(json, "x");
    mY = json::getInt(json, "y");
    const json::Elements subtiles = json::elements(json, "subtileInfo");
    if (subtiles.count() > 0) {
        mSubtiles = std::make_unique<int[]>(2 * quarters);
        for (int quarter = 0; quarter < quarters; ++quarter) {
            const json::Elements place(subtiles.at(quarter));
            mSubtiles[2 * quarter] = json::toInt(place.at(0));
            mSubtiles[2 * quarter + 1] = json::toInt(place.at(1));
        }
    }
    return true;
}

cocos2d::__String* Tile::getId() const {
    return cocos2d::__String::create(std::to_string(static_cast<int>(mPosition.x)) + "," +
                                     std::to_string(static_cast<int>(mPosition.y)));
}

void Tile::setId(cocos2d::__String* id) {
    cocos2d::Vec2 cell;
    if (id && readCell(id->getCString(), &cell)) mPosition = cell;
}

} // namespace norv::data
