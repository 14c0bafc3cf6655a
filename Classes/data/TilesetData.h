#pragma once

#include "data/GroundData.h"

// An image cut into equal tiles, with the walls of each tile and what tiles do to the objects on them.
namespace norv::data {

// One switch or variable that must have a certain value for a tile to react.
class TileSwitchVariableConditionData : public cocos2d::Ref {
public:
    static TileSwitchVariableConditionData* create(const json::Value& json) {
        return createRecord<TileSwitchVariableConditionData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, Swtch, false) // false: a variable is tested
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(int, SwitchQualifierId, 0)
    NORV_FIELD(int, SwitchValue, 0)
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(int, VariableQualifierId, 0)
    NORV_FIELD(int, CompareOperator, 0)
    NORV_FIELD(int, CompareValueType, 0)
    NORV_FIELD(double, ComparedValue, 0)
    NORV_FIELD(int, ComparedVariableObjectId, 0)
    NORV_FIELD(int, ComparedVariableId, 0)
    NORV_FIELD(int, ComparedVariableQualifierId, 0)
};

// One switch or variable that a tile changes when it reacts.
class TileSwitchVariableAssignData : public cocos2d::Ref {
public:
    static TileSwitchVariableAssignData* create(const json::Value& json) {
        return createRecord<TileSwitchVariableAssignData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, Swtch, false) // false: a variable is changed
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchQualifierId, 0)
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(int, SwitchValue, 0)
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(int, VariableQualifierId, 0)
    NORV_FIELD(int, VariableAssignValueType, 0)
    NORV_FIELD(int, VariableAssignOperator, 0)
    NORV_FIELD(double, AssignValue, 0)
    NORV_FIELD(int, AssignVariableObjectId, 0)
    NORV_FIELD(int, AssignVariableId, 0)
    NORV_FIELD(int, AssignVariableQualifierId, 0)
    NORV_FIELD(int, RandomMin, 0)
    NORV_FIELD(int, RandomMax, 0)
    NORV_REF(cocos2d::__String, AssignScript)
};

// One picture of an animated tile: another tile of the tileset, shown for some 1/300 s.
class TileAnimationData : public cocos2d::Ref {
public:
    static TileAnimationData* create(const json::Value& json) { return createRecord<TileAnimationData>(json); }
    virtual bool init(const json::Value& json); // reads a list of the three fields

    NORV_FIELD(int, X, 0)
    NORV_FIELD(int, Y, 0)
    NORV_FIELD(int, Frame300, 0)
};

// What a tile does to the objects on it, and when and how it changes itself.
class TileData : public cocos2d::Ref, public GroundData {
public:
    static TileData* create(const json::Value& json) { return createRecord<TileData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    int getTileAnimationMaxFrame300() const; // the length of the whole animation
    int getGroupBit() const { return static_cast<int>(1u << (mGroup & 31)); }

    NORV_FIELD(int, ConditionType, 2)
    NORV_FIELD(int, Group, 0)
    NORV_FIELD(int, TargetObjectGroupBit, 0)
    NORV_FIELD(bool, AreaAttributeFlag, false)
    NORV_FIELD(int, AreaAttribute, 0)

    NORV_FIELD(int, A, 255)
    NORV_FIELD(int, R, 255)
    NORV_FIELD(int, G, 255)
    NORV_FIELD(int, B, 255)
    NORV_REF(cocos2d::__Array, TileAnimationData) // of class data::TileAnimationData; null for a still tile
    NORV_TEXT(Memo)
    NORV_TEXT(GimmickDescription)

    // When the tile reacts.
    NORV_FIELD(int, PlayerMoveType, 4)
    NORV_FIELD(bool, TileAttackAreaTouched, false)
    NORV_FIELD(bool, TimePassed, false)
    NORV_FIELD(int, PassedTime, 0) // 1/300 s
    NORV_FIELD(bool, SwitchVariableCondition, false)
    NORV_REF(cocos2d::__Array, SwitchVariableConditionList) // TileSwitchVariableConditionData
    NORV_FIELD(int, GimmickTargetObjectGroupBit, 0)

    // What the tile does when it reacts.
    NORV_FIELD(int, ChangeTileType, 3)
    NORV_FIELD(int, ChangeTileX, 0)
    NORV_FIELD(int, ChangeTileY, 0)
    NORV_FIELD(bool, PlaySe, false)
    NORV_FIELD(int, PlaySeId, 0)
    NORV_FIELD(bool, AppearObject, false)
    NORV_FIELD(int, AppearObjectId, 0)
    NORV_FIELD(bool, ShowEffect, false)
    NORV_FIELD(int, ShowEffectId, 0)
    NORV_FIELD(bool, ShowParticle, false)
    NORV_FIELD(int, ShowParticleId, 0)
    NORV_FIELD(int, SwitchVariableAssign, 0)             // a flag, though a number
    NORV_REF(cocos2d::__Array, SwitchVariableAssignList) // TileSwitchVariableAssignData
    NORV_TEXT(GimmickMemo)
};

// Tiles are numbered row by row from 0.
class TilesetData : public cocos2d::Ref {
public:
    enum WallSet : int { Upper, Left, Right, Lower }; // bits of a wall setting

    static TilesetData* create(const json::Value& json) { return createRecord<TilesetData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    virtual cocos2d::__Array* getWallSetting() const { return mWallSetting; } // __Integer by tile number
    virtual void setWallSetting(cocos2d::__Array* setting) { mWallSetting = setting; }
    int getWallSetting(int tile) const; // 0, no wall, for an unknown tile
    bool getWallSetting(int tile, WallSet side) const { return getWallSetting(tile) >> side & 1; }

    TileData* getTileData(int tile) const; // null for a tile that does nothing
    TileData* getTileData(int x, int y) const { return getTileData(getTileNumber(x, y)); }
    int getTileNumber(int x, int y) const; // -1, which no tile has, when the number is no int

    NORV_FIELD(int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, TilesetType, 3) // 1: the tiles react to objects
    NORV_FIELD(int, ImageId, 0)
    NORV_TEXT(Memo)
    NORV_FIELD(int, HorzTileCount, 0)
    NORV_FIELD(int, VertTileCount, 0)
    NORV_REF(cocos2d::__Dictionary, TileDataList) // TileData by tile number
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)

private:
    cocos2d::RefPtr<cocos2d::__Array> mWallSetting;
};

} // namespace norv::data
