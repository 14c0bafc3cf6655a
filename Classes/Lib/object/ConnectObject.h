#pragma once

#include "Lib/object/Object.h"

namespace norv {

// An object that hangs on another one, its base, because the base's definition says so: at the base's centre, foot or a
// connection point of its animation. Once unconnected, it is an ordinary object.
class ConnectObject : public Object {
public:
    // All connected objects are made through this pointer, so that plug-ins can install a factory of their own.
    using CreateConnected = ConnectObject* (*)(Object* base, int settingId, int actionId);
    static CreateConnected create;
    static void setCreate(CreateConnected function) { create = function; }
    static ConnectObject* _create(Object* base, int settingId, int actionId);
    // At a given place, for an object that is restored.
    static ConnectObject* create2(Object* base, int settingId, cocos2d::Vec2 position, cocos2d::Vec2 scale,
                                  int actionId, int moveDirection);
    // The same for a base that may have become another object, without a setting of its own for the connected one.
    static ConnectObject* createBySetting(Object* base, data::ObjectConnectSettingData* setting, cocos2d::Vec2 position,
                                          cocos2d::Vec2 scale, int actionId, int moveDirection);

    ConnectObject();
    ~ConnectObject() override;
    using Object::init;
    virtual bool init(Object* base, int settingId, int actionId); // false without the setting or its definition
    virtual bool init2(Object* base, int settingId, cocos2d::Vec2 position, cocos2d::Vec2 scale, int actionId,
                       int moveDirection);
    bool isConnectObject() const override { return true; }
    void objectUpdateBefore(float dt) override;
    void objectUpdateWallCollision(float dt) override;
    void objectUpdateAfter(float dt) override;

    void hangOn(Object* next); // next: the successor of its base
    void unconnect();
    cocos2d::Vec2 getConnectPosition() const; // its place at the base
    Object* getConnectBaseObject() const { return mConnectBaseObject.get(); }

    NORV_RETAINED(data::ObjectConnectSettingData, ObjectConnectSettingData)
    NORV_PROPERTY(int, ConnectionId, -1) // the base's connection point at which it stands; -1: none
    NORV_PROPERTY(bool, IsConnecting, false)

public:
    // --- only for plug-ins: no part of the program calls these ---
    void changeConnectBaseObject(Object* base) { mConnectBaseObject = base; }
    void changeObjectConnectSettingData(data::ObjectConnectSettingData* setting) {
        setObjectConnectSettingData(setting);
    }

private:
    bool initBySetting(Object* base, data::ObjectConnectSettingData* setting, cocos2d::Vec2 position,
                       cocos2d::Vec2 scale, int actionId, int moveDirection);
    bool isLeftAlone() const { return mIsConnecting && !getOwnParentObject() && !mConnectBaseObject; }
    void becomeChildOf(Object* base);
    void placeAtDepthOf(const Object* base);
    void existLike(const Object* owner);

    ObjectRef mConnectBaseObject;
};

} // namespace norv
