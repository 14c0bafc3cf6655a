#pragma once

#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/walls/ObjectCollision.h"
#include "object/World.h"

#include <algorithm>
#include <sstream>

// A scene drawn with letters, one for each cell of 32 × 32: "#" is solid, "-" has only a top, "|" only a left wall and
// "!" only a right one, "." is empty. Cells outside the drawing are empty, too. The drawing stands in the scene's lower
// left corner. Its mirror image changes left and right.
//
// Tests move the objects by hand, so that only the walls decide where they get to. Engine coordinates.
class Room : public ObjectWorld {
public:
    Room(const std::vector<std::string>& rows, std::initializer_list<std::string> objects, bool mirrored = false,
         const std::string& slopes = "", const std::string& tileData = "'tileData': {}",
         const std::string& projectMembers = "")
        : ObjectWorld(
              objects, {},
              "'limitAreaWidth': 640, 'limitAreaHeight': 480, 'layer1': {'tile': {" + tiles(rows, mirrored) +
                  "}}, 'scenePartList': [" + slopes + "]",
              with(projectMembers,
                   "'imageList': [{'id': 1, 'filename': '" FIXTURES "three_by_two.png'}], 'tilesetList': [{'id': 1,"
                   "'imageId': 1, 'horzTileCount': 6, 'vertTileCount': 1, 'wallSetting': [15, 1, 2, 4, 15, 0], " +
                       tileData + "}]")),
          mirrored(mirrored) {}

    cocos2d::Vec2 see(cocos2d::Vec2 point) const { return mirrored ? cocos2d::Vec2(640 - point.x, point.y) : point; }
    int see(int sides) const { return mirrored ? (sides & 9) | (sides & 2) << 1 | (sides & 4) >> 1 : sides; }

    norv::Object* put(int definition, cocos2d::Vec2 feet) const {
        norv::Object* object = create(definition, object_(see(feet)));
        object->getObjectMovement()->setGravity({0, -0.35f});
        object->getObjectMovement()->setCanMoveLift(true);
        object->getPlayer()->update(0);
        return object;
    }
    cocos2d::Vec2 feetOf(const norv::Object* object) const { return see(object_(object->getPosition())); }

    // One frame of some objects, in one wall pass or in two. All objects have gone their way before the first meets
    // walls.
    template<class WayOf>
    void go(const std::vector<norv::Object*>& objects, WayOf wayOf, int passes = 1) const {
        norv::ObjectWalk walk;
        for (size_t i = 0; i < objects.size(); ++i) {
            walk.add(objects[i]);
            objects[i]->setUpdatePlace(static_cast<int>(i));
            const cocos2d::Vec2 way = wayOf(static_cast<int>(i));
            objects[i]->enterFrame();
            objects[i]->setDt(1 / 60.0f);
            objects[i]->setPremoveObjectPosition(objects[i]->getPosition());
            objects[i]->addPosition({mirrored ? -way.x : way.x, way.y});
        }
        layer()->meetWalls(walk, 0, passes, 1 / 60.0f);
        for (norv::Object* object : objects) object->noteWallAreas();
    }
    void go(norv::Object* object, cocos2d::Vec2 way, int passes = 1) const {
        go(
            {object}, [way](int) { return way; }, passes);
    }

    const bool mirrored;

private:
    static cocos2d::Vec2 object_(cocos2d::Vec2 point) { return {point.x, 480 - point.y}; } // to the scene and back

    static std::string tiles(const std::vector<std::string>& rows, bool mirrored) {
        std::ostringstream text;
        for (size_t row = 0; row < rows.size(); ++row) {
            for (size_t column = 0; column < rows[row].size(); ++column) {
                const std::string kinds = mirrored ? "#-!|xo" : "#-|!xo";
                const size_t cell = kinds.find(rows[row][column]);
                if (cell == std::string::npos) continue;
                text << (text.tellp() ? ", '" : "'") << (mirrored ? 19 - column : column) << ","
                     << 15 - rows.size() + row << "': {'tilesetId': 1, 'x': " << cell << ", 'y': 0}";
            }
        }
        return text.str();
    }
};

inline std::string labelOf(const char* name, bool mirrored, int passes) {
    return std::string(name) + (mirrored ? ", mirrored" : "") + (passes > 1 ? ", in two passes" : "");
}

// An object that walls stop; 32 wide and 48 high.
inline std::string solid(const std::string& members = "") {
    return object(with(members, "'collideWithTileGroupBit': 1, 'collideWithObjectGroupBit': 7"));
}

// Points are in scene coordinates, as authors draw them; the mirror image changes left and right.
inline std::string slope(int id, cocos2d::Vec2 start, cocos2d::Vec2 end, bool mirrored,
                         const std::string& members = "") {
    const auto x = [mirrored](float place) { return std::to_string(static_cast<int>(mirrored ? 640 - place : place)); };
    const auto y = [](float place) { return std::to_string(static_cast<int>(480 - place)); };
    return "{'id': " + std::to_string(id) + ", 'partType': 2, 'layerIndex': 0, 'othersType': 4, 'slope': {" +
           with(members, "'startX': " + x(start.x) + ", 'startY': " + y(start.y) + ", 'endX': " + x(end.x) +
                             ", 'endY': " + y(end.y)) +
           "}}";
}

// A level whose objects move by themselves, with gravity. Ticks are frames at 60 a second; in the 30-frames mode a
// frame takes two.
struct Play : Room {
    Play(const std::vector<std::string>& rows, std::initializer_list<std::string> objects, bool mirrored, int scale,
         const std::string& slopes = "", const std::string& tileData = "'tileData': {}",
         const std::string& projectMembers = "")
        : Room(rows, objects, mirrored, slopes, tileData, projectMembers), scale(scale) {
        scene->getGravity()->setGravity({0, -0.5f});
        GameManager::getInstance()->setFrameProgressScale(static_cast<float>(scale));
    }
    ~Play() { GameManager::getInstance()->setFrameProgressScale(1); }
    void walk(norv::Object* object, float x, float y = 0) const {
        object->getObjectMovement()->setDirection({mirrored ? -x : x, y});
    }
    void ticks(int count) { frames(count / scale, static_cast<float>(scale) / 60); }
    const int scale;
};

template<class Test>
void inAllWays(Test test) {
    for (const bool mirrored : {false, true}) {
        for (const int scale : {1, 2}) {
            SCOPED_TRACE(labelOf("", mirrored, scale));
            test(mirrored, scale);
        }
    }
}
