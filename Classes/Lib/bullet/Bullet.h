#pragma once

#include "Lib/object/Object.h"

namespace norv {

class BulletLocus;
class FireBullet;
struct BulletFlight;

namespace data {
class ObjectFireBulletSettingData;
}

// An object that another object, the shooter, has fired. The bullet's locus steers it until an action of its own
// begins.
class Bullet : public Object {
public:
    // All bullets are made through this pointer, so that plug-ins can install a factory of their own.
    using Create = Bullet* (*)(Object* parent, data::ObjectFireBulletSettingData* setting, int connectionId, int index,
                               int volleySize);
    static void setCreate(Create function) { create = function; }
    static Bullet* _create(Object* parent, data::ObjectFireBulletSettingData* setting, int connectionId, int index,
                           int volleySize);
    static Create create;

    Bullet();
    ~Bullet() override;
    using Object::init;
    // parent: the shooter. A negative connectionId means no connection point. False when the shooter's picture lacks
    // that point now, or the setting names no object or no way of flying.
    virtual bool init(Object* parent, data::ObjectFireBulletSettingData* setting, int connectionId, int index,
                      int volleySize);
    // Makes a saved bullet that is already flying. Null when its object or its way of flying is unknown.
    static Bullet* createFlying(SceneLayer* layer, int objectId, int actionId, cocos2d::Vec2 position,
                                cocos2d::Vec2 scale, int direction, data::ObjectFireBulletSettingData* setting,
                                const BulletFlight& flight);
    BulletFlight getFlight() const;
    void setFlight(const BulletFlight& flight);
    void setRelations(Object* shooter, Object* target); // of a restored bullet; null: the object has left
    void setParentObject(Object* shooter) { mParentObject = shooter; }
    void start(int index, int volleySize);
    void end(); // ends the steering; the bullet flies on

    Object* getParentObject() const { return mParentObject.get(); } // the shooter; null once it has left
    float getMoveSpeed() const { return mMoveSpeed; }               // a factor
    float getGravityShare() const { return mGravityShare; }         // the share of gravity that the setting leaves

private:
    // These fields are read in every frame, so they stand first, beside the last fields of Object.
    bool mIsSteered = false;
    float mMoveSpeed = 1;
    float mGravityShare = 1;

    void steer(float dt) override;

    NORV_RETAINED(data::ObjectFireBulletSettingData, ObjectFireBulletSettingData)
    NORV_RETAINED(norv::BulletLocus, BulletLocus)
    NORV_RETAINED(norv::FireBullet, FireBullet) // its entry in the volley
    NORV_PROPERTY(bool, BulletIgnored, false)   // the locus no longer steers it

private:
    bool followSetting(data::ObjectFireBulletSettingData* setting, const BulletFlight& flight);
    void takeSpeeds();
    void turnToStart(int index, int volleySize);

    ObjectRef mParentObject;
};

} // namespace norv
