#pragma once

#include "Lib/physics/PhysicsBase.h"
#include "object/World.h"
#include "physics/PhysicsBody.h"
#include "PlayedGame.h"

#include <gtest/gtest.h>

// Short forms for physics parts written down in a test. Places are in scene coordinates, y downward.

inline std::string number(double value) { return std::to_string(value); }

inline std::string physicsPart(int type, const std::string& kind, const std::string& members,
                               const std::string& partMembers = "") {
    const std::string look = "'coloring': true, 'a': 255, 'r': 190, 'g': 120, 'b': 60, 'imageId': -1,"
                             "'placementType': 0, 'placementX': 0, 'placementY': 0, 'scaling': 100, 'invisible': false";
    return with(partMembers, "'partType': 1, 'layerIndex': 0, 'name': '', 'priority': 0, 'type': " +
                                 std::to_string(type) + ", '" + kind + "': {" + with(members, look) + "}");
}

enum Form { disk, rectangle };
inline std::string body(Form form, float x, float y, float width, float height, const std::string& members = "",
                        const std::string& partMembers = "") {
    return physicsPart(
        form, form == disk ? "disk" : "rectangle",
        with(members, "'rotation': 0, 'density': 1, 'mass': 0, 'friction': 0.5, 'repulsion': 0, 'x': " + number(x) +
                          ", 'y': " + number(y) + ", 'width': " + number(width) + ", 'height': " + number(height)),
        partMembers);
}

// One end of a joint: "upper" and "lower" of pins and axes, "connect" with the number 1 or 2 of ropes and springs.
inline std::string end(const std::string& name, int id, int x, int y, const std::string& which = "") {
    return "'" + name + "Id" + which + "': " + std::to_string(id) + ", '" + name + "X" + which +
           "': " + std::to_string(x) + ", '" + name + "Y" + which + "': " + std::to_string(y);
}

inline std::string pin(const std::string& upper, const std::string& lower, const std::string& partMembers = "") {
    return physicsPart(2, "pin", upper + ", " + lower + ", 'width': 12, 'height': 12", partMembers);
}

inline std::string rope(const std::string& points, const std::string& ends, const std::string& partMembers = "") {
    return physicsPart(3, "rope", "'length': 0, 'width': 6, 'pointList': [" + points + "], " + ends, partMembers);
}

inline std::string spring(const std::string& ends, const std::string& members) {
    return physicsPart(4, "spring",
                       with(members, ends + ", 'fixConnectAngle1': false, 'fixConnectAngle2': false, 'width': 10"));
}

inline std::string axis(const std::string& ends, const std::string& members) {
    std::string switches;
    for (const char* use : {"rightRotation", "leftRotation", "brake"}) {
        for (const char* of : {"Switch", "SwitchQualifier", "Key"}) {
            switches += std::string("'") + use + of + "Id': -1, ";
        }
        switches += std::string("'") + use + "SwitchObjectId': 0, "; // common switches
    }
    return physicsPart(5, "axis",
                       with(members, switches + ends +
                                         ", 'width': 12, 'height': 12, 'addRightRotation': true,"
                                         "'reverseDirection': false, 'addBrakeFunction': false,"
                                         "'enableBySwitch': false, 'useVerificationKey': false, 'dampingRatio': 0"));
}

inline std::string field(const std::string& members) {
    return with(members, "'rotateAccordingToConnectedObject': false, 'limitDirectionRange': false,"
                         "'enableBySwitch': false, 'strength': 1, 'direction': 90, 'rangeType': 0, 'fanAngle': 90,"
                         "'bandWidth': 50, 'useVerificationKey': false, 'connectId': -1, 'connectX': 0, 'connectY': 0");
}
inline std::string explosion(const std::string& members) {
    return physicsPart(6, "explosion",
                       field(with(members, "'duration300': 60, 'effectiveDistance': 200, 'effectiveInfinite': false,"
                                           "'switchId': -1, 'switchObjectId': 0, 'switchQualifierId': -1,"
                                           "'keyId': -1")));
}
inline std::string force(const std::string& members) {
    std::string switches;
    for (const char* use : {"attractiveForce", "repulsiveForce"}) {
        for (const char* of : {"Switch", "SwitchQualifier", "Key"}) {
            switches += std::string("'") + use + of + "Id': -1, ";
        }
        switches += std::string("'") + use + "SwitchObjectId': 0, "; // common switches
    }
    return physicsPart(7, "force",
                       field(with(members, switches + "'attractiveForce': true, 'constantForce': false,"
                                                      "'distance': 200, 'infinite': false")));
}

// An object's settings. It neither affects other objects nor is affected by them unless the members say so.
inline std::string physicsSetting(const std::string& members = "") {
    return "'physicsSettingFlag': true, 'physicsSetting': {" +
           with(members, "'physicsAffected': false, 'affectPhysics': false, 'followConnectedPhysics': false,"
                         "'templateId': -1, 'density': 1, 'mass': 0, 'friction': 0.5, 'repulsion': 0") +
           "}";
}

inline std::string slope(int startX, int startY, int endX, int endY, const std::string& members = "") {
    return "'partType': 2, 'layerIndex': 0, 'othersType': 4, 'slope': {" +
           with(members, "'startX': " + std::to_string(startX) + ", 'startY': " + std::to_string(startY) +
                             ", 'endX': " + std::to_string(endX) + ", 'endY': " + std::to_string(endY) +
                             ", 'physicsFriction': 0.5") +
           "}";
}

// The whole game with one scene of 640 × 480 whose lowest row of tiles is solid, with a wall at its right end: the
// floor is at y = 448, the wall at x = 608. Gravity pulls downward with 20 units a frame².
class PhysicsGame {
public:
    explicit PhysicsGame(const std::vector<std::string>& parts, std::initializer_list<std::string> objects = {},
                         const std::string& sceneMembers = "", bool isThirtyFrames = false)
        : mGame(mFolder.write("game/data/project.json", document(listed(parts), listed(objects), sceneMembers,
                                                                 isThirtyFrames ? "'mode30Fps': true, " : ""))) {
        std::filesystem::copy_file(FIXTURES "three_by_two.png", mFolder.path / "game/tiles.png");
        EXPECT_TRUE(mGame.start());
        while (!manager()->getCurrentScene() || manager()->isSceneChanging()) turns(1);
    }

    void turns(int count) { mGame.turns(count); }
    void load() {
        setSwitch(norv::data::ProjectSwitchLoadFile, true);
        turns(1);
        while (!scene() || manager()->isSceneChanging()) turns(1);
    }
    static GameManager* manager() { return GameManager::getInstance(); }
    static norv::Scene* scene() { return manager()->getCurrentScene(); }
    static norv::SceneLayer* layer(int id = 1) { return scene()->getSceneLayer(id); }
    static norv::Object* at(int placeId) { return scene()->getObjectInstance(-1, placeId, norv::Scene::allLayers); }
    static void setSwitch(int id, bool on) { manager()->getPlayData()->getCommonSwitchData(id)->setValue(on); }

    // The part with that place in the list; for a rope, one of its segments.
    static norv::PhysicsBase* part(int id, int segment = 0) {
        for (const norv::SceneLayer* layer : cocos2d::walk<norv::SceneLayer>(scene()->getSceneLayerList())) {
            for (norv::PhysicsBase* part : cocos2d::walk<norv::PhysicsBase>(layer->getPhysicsObjectList())) {
                if (part->getId() == id && part->getIdx() == segment) return part;
            }
        }
        return nullptr;
    }
    static cocos2d::Vec2 place(int id, int segment = 0) { // of the part's centre
        const cocos2d::Vec2 position = part(id, segment)->getPosition();
        return {position.x, 480 - position.y};
    }

private:
    static std::string document(const std::string& parts, const std::string& objects, const std::string& sceneMembers,
                                const std::string& projectMembers) {
        const std::string solid = "': {'tilesetId': 1, 'x': 0, 'y': 0}";
        std::string tiles = "'19,11" + solid + ", '19,12" + solid + ", '19,13" + solid;
        for (int column = 0; column < 20; ++column) tiles += ", '" + std::to_string(column) + ",14" + solid;
        const std::string scene =
            with(sceneMembers, "'id': 1, 'horzScreenCount': 1, 'vertScreenCount': 1, 'gravityAccel': 20,"
                               "'gravityDirection': 180, 'airResistance': 0, 'disableLimitArea': true,"
                               "'layer2': {'name': 'Back'}, 'scenePartList': " +
                                   parts + ", 'layer1': {'name': 'Front', 'tile': {" + tiles + "}}");
        return projectDocument(projectMembers +
                               "'objectGroup': ['player', 'enemy'], 'switchList': ["
                               "{'id': 60, 'name': 'A', 'toBeSaved': true}, {'id': 61, 'name': 'B'},"
                               "{'id': 62, 'name': 'C'}], 'animationList': " +
                               listed({boxAnimation()}) + ", 'objectList': " + objects +
                               ", 'imageList': [{'id': 1, 'filename': 'tiles.png'}],"
                               "'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 4, 'vertTileCount': 1,"
                               "'wallSetting': [15, 1, 0, 0]}], 'sceneList': [{" +
                               scene + "}]");
    }

    const TestFolder mFolder;
    PlayedGame mGame;
};
