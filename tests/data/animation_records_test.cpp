#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/AnimeParticleData.h"
#include "data/Parsed.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using namespace norv::data;
using testing::ElementsAre;

TEST(AnimationRecords, singleMotionAnimationHasOneMotionWithItsOwnFrames) {
    auto* animation = AnimationData::create(Parsed(R"({
        'id': 3, 'name': 'door', 'type': 1, 'frameCount300': 90, 'loopCount': 2,
        'frameList': [{'id': 1, 'alpha': 300, 'scalingX': 150, 'scalingY': -100}, {'id': 2}],
        'resourceInfo': {'id': 8, 'image': true, 'imageId': 5}})"));
    const DirectionData* direction = animation->getDirectionData(1, 1);
    ASSERT_TRUE(direction);
    EXPECT_STREQ(animation->getMotionData(1)->getName(), "door");
    EXPECT_EQ(animation->getMotionData(1)->getDispFrameCount300(), 90);
    EXPECT_EQ(direction->getResourceInfoId(), 8);
    EXPECT_EQ(direction->getFrameList()->count(), 2);
    auto* frame = static_cast<FrameData*>(animation->getFrameList()->objectForKey(1));
    EXPECT_EQ(direction->getFrameList()->objectForKey(1), frame);
    EXPECT_EQ(frame->getAlpha(), 44); // channels keep their low 8 bits
    EXPECT_EQ(frame->getScale(), cocos2d::Vec2(1.5f, -1));
    // The motion has no directions of its own, so its single one is shown in all directions.
    EXPECT_EQ(animation->getMotionData(1)->getDirectionDataByDirectionBit(1 << 6, 0), direction);
}

TEST(AnimationRecords, resourceSetsAreReadInPairs) {
    auto* animation = AnimationData::create(Parsed(R"({'type': 0,
        'resourceSetIdNameList': [3, 'night', 5, 'day', 9],
        'resourceInfoList': [{'id': 4, 'imageId': 7, 'resourceSetIdImageIdList': [1, 7, 3, 12, 5]},
                             {'id': 2, 'imageId': 7}]})"));
    EXPECT_THAT(animation->getResourceSetIdList(), ElementsAre(3, 5));
    EXPECT_THAT(animation->getResourceSetNameList(), ElementsAre("night", "day"));
    const ResourceInfoData* resource = animation->getResourceInfoData(-1);
    EXPECT_EQ(resource->getId(), 4u); // the first record of the document
    EXPECT_EQ(resource->getImageIdByResourceSetId(3), 12);
    EXPECT_EQ(resource->getImageIdByResourceSetId(5), -2);
    EXPECT_EQ(animation->getResourceInfoData(2)->getImageIdByResourceSetId(1), 7);
    EXPECT_TRUE(resource->compareImage(animation->getResourceInfoData(2)));
}

TEST(AnimationRecords, directionVariantIsTheNearestOne) {
    const std::string a = R"({'id': 1, 'directionBit': 260}, )";    // directions 2 and 8
    const std::string b = R"({'id': 2, 'directionBit': 64})";       // direction 6
    const std::string left = R"({'id': 4, 'directionBit': 146}, )"; // directions 1, 4 and 7
    const std::string right = R"({'id': 5, 'directionBit': 584})";  // directions 3, 6 and 9
    const std::string automatic = R"(, {'id': 3, 'autoGeneration': true})";
    const struct {
        const char* name;
        std::string variants;
        int wanted, current, expected;
    } cases[] = {
        {"drawn for it", a + b, 6, 0, 2},
        {"the first neighbour comes first", a + b, 3, 0, 1},
        {"the present variant stays when it is a neighbour", a + b, 3, 6, 2},
        {"so does one that is drawn for a neighbour, too", left + right, 8, 6, 5},
        {"neither it nor a neighbour is drawn", a + b, 4, 0, 1},
        {"the automatic one fills every gap", a + b + automatic, 3, 6, 3},
    };
    for (const auto& test : cases) {
        auto* motion = MotionData::create(Parsed("{'directionList': [" + test.variants + "]}"));
        const int current = test.current ? 1 << test.current : 0;
        const DirectionData* variant = motion->getDirectionDataByDirectionBit(1 << test.wanted, current);
        ASSERT_TRUE(variant) << test.name;
        EXPECT_EQ(static_cast<int>(variant->getId()), test.expected) << test.name;
    }
}

TEST(AnimationRecords, originIsCountedUpwardsFromTheCorner) {
    const cocos2d::Vec2 expected[] = {{0, 0}, {-32, 16}, {-32, 32}, {-10, 20}, {0, 0}};
    for (int type = 0; type < 5; ++type) {
        auto* animation = AnimationData::create(
            Parsed("{'type': 0, 'originX': 10, 'originY': 20, 'originType': " + std::to_string(type) + "}"));
        EXPECT_EQ(animation->calcOriginPosition({64, 32}), expected[type]) << "origin type " << type;
    }
}

TEST(AnimationRecords, particlesWithoutMiddleKeepTheColourOfTheirStart) {
    auto* particle = AnimeParticleData::create(Parsed(R"({'startR': 10, 'startG': 20, 'startBDispersion': 3,
        'middleR': 99, 'middleG': 'wrong', 'description': 'rain'})"));
    EXPECT_EQ(particle->getMiddleR(), 99);
    EXPECT_EQ(particle->getMiddleG(), 20);
    EXPECT_EQ(particle->getMiddleBDispersion(), 3);
    EXPECT_STREQ(particle->getDescription(), "rain");
}

TEST(AnimationRecords, typeOfAnAnimationFileFollowsFromItsName) {
    const struct {
        const char* filename;
        int type;
        const char* companion;
    } cases[] = {
        {"a.b.sspj", AnimationOnlyData::SpriteAnimation, "my.gif/a.b.ssbp"},
        {"a.GIF", AnimationOnlyData::Gif, ""},
        // The name of the project's folder doesn't matter.
        {"a.json", AnimationOnlyData::JsonWithAtlas, "my.gif/a.atlas"},
        {"a.Gif", AnimationOnlyData::Unknown, ""},
    };
    for (const auto& test : cases) {
        auto* resource = AnimationOnlyData::create(
            Parsed(std::string("{'animationInfoList': [], 'filename': '") + test.filename + "'}"), "my.gif/");
        EXPECT_EQ(resource->getDataType(), test.type) << test.filename;
        EXPECT_EQ(std::string(resource->getBinFilename()) + resource->getAtlasFilename(), test.companion);
    }
}

TEST(AnimationRecords, animationsCanStandInAFileOfTheirOwn) {
    const std::string folder = testing::TempDir() + "animation_records/";
    std::filesystem::create_directories(folder + "animations");
    std::ofstream(folder + "animations/007.json")
        << R"({"filename": "x.gif", "animationInfoList": [{"name": "run", "keyframeList": [1, 4]}, {"name": "run"}]})";
    std::ofstream(folder + "animations/008.json") << R"({"filename": "x.gif", )";

    auto* resource = AnimationOnlyData::create(Parsed("{'id': 7, 'name': 'cat'}"), folder);
    ASSERT_TRUE(resource);
    EXPECT_EQ(resource->getFilename(), folder + "x.gif");
    EXPECT_EQ(resource->getAnimationInfoData("run"), resource->getAnimationInfoData(0));
    EXPECT_EQ(resource->getAnimationInfoData(0)->getKeyframeList()->count(), 2);
    EXPECT_EQ(resource->getAnimationInfoData(0)->getImageWidth(), 512);
    EXPECT_FALSE(resource->getAnimationInfoData(2));
    EXPECT_FALSE(AnimationOnlyData::create(Parsed("{'id': 8}"), folder)) << "broken off";
    EXPECT_FALSE(AnimationOnlyData::create(Parsed("{'id': 9}"), folder)) << "missing";
}
