#pragma once

#include "Lib/object/Object.h"

namespace norv {

class BulletLocus;
class FireBullet;
struct BulletFlight;

namespace data {
class ObjectFireBulletSettingData;
}

// An object that another one has fired. Its locus steers it until an action of its own begins.
class Bullet : public Object {
public:
    // Everybody makes bullets through this pointer, so that plug-ins can install a factory of their own.
    using Create = Bullet* (*)(Object* parent, data::ObjectFireBulletSettingData* setting, int connectionId, int index,
                               int volleySize);
    static void setCreate(Create function) { create = function; }
    static Bullet* _create(Object* parent, data::ObjectFireBulletSettingData* setting, int connectionId, int index,
                           int volleySize);
    static Create create;

    Bullet();
    ~Bullet() override;
    using Object::init;
    // The parent is who fires it, from a connection point unless its id is negative. False when the parent's picture
    // lacks that point now, or the setting names no object or no way of flying.
    virtual bool init(Object* parent, data::ObjectFireBulletSettingData* setting, int connectionId, int index,
                      int volleySize);
    // One of a save, which is on its way. Null when its object or its way of flying is unknown.
    static Bullet* createFlying(SceneLayer* layer, int objectId, int actionId, cocos2d::Vec2 position,
                                cocos2d::Vec2 scale, int direction, data::ObjectFireBulletSettingData* setting,
                                const BulletFlight& flight);
    BulletFlight getFlight() const;
    void setFlight(const BulletFlight& flight);
    void setRelations(Object* shooter, Object* target); // of one that flies already; null: they have left
    void start(int index, int volleySize);
    void end(); // it flies on by itself
    void objectUpdateBefore(float dt) override;

    Object* getParentObject() const { return mParentObject.get(); } // null once it has left
    float getMoveSpeed() const { return mMoveSpeed; }               // a factor
    float getGravityShare() const { return mGravityShare; }         // that the setting leaves

private:
    // Read in every frame, so these stand first, beside the object's last fields.
    bool mIsSteered = false;
    float mMoveSpeed = 1;
    float mGravityShare = 1;

    NORV_RETAINED(data::ObjectFireBulletSettingData, ObjectFireBulletSettingData)
    NORV_RETAINED(norv::BulletLocus, BulletLocus)
    NORV_RETAINED(norv::FireBullet, FireBullet) // that has fired it
    NORV_PROPERTY(bool, BulletIgnored, false)   // the locus is off

private:
    bool followSetting(data::ObjectFireBulletSettingData* setting, const BulletFlight& flight);
    void takeSpeeds();
    void turnToStart(int index, int volleySize);

    ObjectRef mParentObject;
};

} // namespace norv
