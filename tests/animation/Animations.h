#pragma once

#include "data/AnimationData.h"
#include "data/SmallestProject.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "manager/GameManager.h"

#include <initializer_list>
#include <string>

// Short forms for animations in tests. Every omitted value has a plain default: frames of natural size and colour, one
// motion with one direction, and a picture of 32 × 48 whose origin is the middle of its lower edge.

// A list of records with the ids 1, 2, 3 ...
template<class Records = std::initializer_list<std::string>>
std::string listed(const Records& records) {
    std::string text = "[";
    int id = 0;
    for (const std::string& record : records) {
        text += std::string(id ? ", " : "") + "{" + record + (record.empty() ? "" : ", ") +
                "'id': " + std::to_string(id + 1) + "}";
        ++id;
    }
    return text + "]";
}

inline std::string with(const std::string& members, const std::string& others) {
    return members + (members.empty() ? "" : ", ") + others; // the first of two equal names counts
}

inline std::string frame(int ticks, const std::string& members = "") {
    return with(members, "'frameCount300': " + std::to_string(ticks) +
                             ", 'scalingX': 100, 'scalingY': 100, 'alpha': 255, 'r': 255, 'g': 255, 'b': 255");
}

// A valid key with a rectangle: "4, 8, 24, 40".
inline std::string key(int frame, const std::string& rect, const std::string& members = "") {
    int start = 0;
    std::string text = "'frame': " + std::to_string(frame);
    for (const char* name : {"x", "y", "width", "height"}) {
        const size_t end = rect.find(',', start);
        text += std::string(", '") + name + "': " + rect.substr(start, end - start);
        start = static_cast<int>(end) + 1;
    }
    return "{" + with(members, text + ", 'valid': true") + "}";
}

inline std::string area(int type, const std::string& keys) {
    return "'timelineType': " + std::to_string(type) + ", 'areaList': [" + keys + "]";
}

inline std::string direction(const std::string& members = "") {
    return with(members, "'imageWidth': 32, 'imageHeight': 48, 'resourceInfoId': 1");
}

inline std::string motion(const std::string& members = "") {
    return with(members, "'directionList': " + listed({direction()}));
}

inline cocos2d::RefPtr<norv::Player> createPlayer(const std::string& animation) {
    auto* record = norv::data::AnimationData::create(
        Parsed("{" + with(animation, "'originType': 2, 'motionList': " + listed({motion()})) + "}"));
    return norv::Player::create(record);
}

// A player with one motion and one direction, which plays.
inline cocos2d::RefPtr<norv::Player> playing(const std::string& directionMembers, const std::string& motionMembers = "",
                                             const std::string& animationMembers = "") {
    const std::string directions = "'directionList': " + listed({direction(directionMembers)});
    auto player = createPlayer(with(animationMembers, "'motionList': " + listed({with(motionMembers, directions)})));
    EXPECT_TRUE(player->play(1, 1, false, false));
    return player;
}

// Makes a project from which players take their pictures.
class AnimationTest : public testing::Test {
protected:
    void SetUp() override { useProject(""); }
    void TearDown() override { GameManager::getInstance()->setProjectData(nullptr); }

    static void useProject(const std::string& members) {
        GameManager::getInstance()->setProjectData(createProject(members, FIXTURES));
    }

    static constexpr float step = 1 / 60.0f; // 5 ticks
};
