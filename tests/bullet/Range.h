#pragma once

#include "Lib/bullet/Bullet.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Camera.h"
#include "object/World.h"

#include <vector>

// A shooter with one fire setting in the middle of an empty scene, its centre at (1600, 1000). Its bullets fly 4 units
// in 1/60 s. Objects of definition 3, in group 1, are the targets.
class Range : public ObjectWorld {
public:
    static constexpr float speed = 4;

    explicit Range(const std::string& setting, std::initializer_list<std::string> targets = {},
                   const std::string& bulletMembers = "", const std::string& shooterMembers = "",
                   const std::string& projectMembers = "", const std::string& sceneMembers = "")
        : ObjectWorld(
              {with(shooterMembers, object("'fireBulletSettingList': " + listed({with(setting, plain)}))),
               with(bulletMembers, object("'group': 2, 'horizontalMove': 4, 'verticalMove': 4,"
                                          "'diagonalMoveWithPolar': true")),
               object("'group': 1, 'horizontalMove': 1, 'verticalMove': 1")},
              {}, sceneMembers + "'horzScreenCount': 5, 'vertScreenCount': 5, 'scenePartList': " + placements(targets),
              projectMembers),
          shooter(at(1)) {
        scene->getCamera()->setPosition({1600, 1400}, 0); // engine coordinates
        frames(1);
    }

    void useThirtyFrames() {
        GameManager::getInstance()->setFrameProgressScale(2);
        mSteps = 2;
    }
    void fire(int connectionId = -1) const { BulletManager::getInstance()->createBullet(shooter, 1, connectionId); }
    void turns(int count) { frames(count, static_cast<float>(mSteps) / 60); }
    int steps() const { return mSteps; } // of 1/60 s in a frame

    std::vector<norv::Bullet*> bullets() const {
        std::vector<norv::Bullet*> found;
        scene->forEachObject(norv::Scene::sceneLayers, [&found](norv::Object* object) {
            if (object->isBullet()) found.push_back(static_cast<norv::Bullet*>(object));
        });
        return found;
    }
    // The way from the shooter's centre to the bullet; y upward.
    static cocos2d::Vec2 wayOf(const norv::Object* bullet) {
        return {bullet->getPosition().x - 1600, 1000 - bullet->getPosition().y};
    }

    norv::Object* const shooter;

private:
    static constexpr const char* plain = "'name': 'gun', 'bulletObjectId': 2, 'fireBulletCount': 1, "
                                         "'dispBulletUnlimited': true, 'initialBulletLocus': 3,"
                                         "'oneDirectionAngle': 90";
    static std::string placements(const std::vector<std::string>& targets) {
        std::string text = "[{" + placed(1, 1600, 1024, "'id': 1") + "}";
        for (const std::string& target : targets) text += ", {" + target + "}";
        return text + "]";
    }

    int mSteps = 1;
};
