#include "data/SwitchVariableAssignData.h"
#include "data/SwitchVariableConditionData.h"
#include "data/TestGame.h"
#include "data/TransitionData.h"

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

using namespace norv::data;
using cocos2d::walk;
using testing::ElementsAre;

namespace {

// The complete records of the whole project. Tests change them.
class TransitionRecords : public testing::Test {
protected:
    TransitionRecords() {
        std::ifstream file(FIXTURES "whole_project.json");
        std::stringstream text;
        text << file.rdbuf();
        mText = text.str();
        EXPECT_TRUE(json::parse(document, mText));
    }
    void replace(json::Value& json, const char* key, const char* value) {
        rapidjson::Document parsed(&document.GetAllocator());
        parsed.Parse(value);
        ASSERT_FALSE(parsed.HasParseError()) << value;
        json.RemoveMember(key);
        json.AddMember(json::Value(key, document.GetAllocator()), parsed, document.GetAllocator());
    }
    json::Value& link() { return document["transitionFlow"]["flowLinkList"][0]; }
    json::Value& portal() { return document["transitionPortalList"][0]; }

    rapidjson::Document document;

private:
    std::string mText;
};

std::vector<int> integers(const cocos2d::__Array* list) {
    std::vector<int> values;
    for (const cocos2d::__Integer* value : walk<cocos2d::__Integer>(list)) values.push_back(value->getValue());
    return values;
}

} // namespace

TEST_F(TransitionRecords, linksJoinTwoScreens) {
    const struct {
        const char *typed, *plain;
        std::vector<int> screens; // empty: the record is no link of the flow
    } cases[] = {
        {"[[0, 3], [0, 5]]", "[8, 9]", {3, 5}},
        {"[[1, 3], [0, 5]]", "[8, 9]", {}},
        {"null", "[8, 9]", {8, 9}},
        {"[[0, 3]]", "[8, 9]", {8, 9}}, // unusable
        {"null", "[8]", {}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.typed) + " " + row.plain);
        replace(link(), "typeIdPair", row.typed);
        replace(link(), "screenIdPair", row.plain);
        const auto* flow = TransitionFlowData::create(document["transitionFlow"]);
        const auto* found = flow->getFlowLinkData(1);
        EXPECT_EQ(found ? integers(found->getscreenIdPair()) : std::vector<int>(), row.screens);
    }
}

TEST_F(TransitionRecords, inputConditionsFormGroups) {
    replace(link(), "inputConditionList", "[]");
    json::Value& list = link()["inputConditionList"];
    int id = 0;
    for (const bool condAnd : {true, true, false, true}) {
        json::Value condition(document["objectList"][0]["actionLinkList"][0]["inputConditionList"][0],
                              document.GetAllocator());
        condition["id"] = ++id;
        condition["condAnd"] = condAnd;
        list.PushBack(condition, document.GetAllocator());
    }
    std::vector<int> sizes;
    for (const cocos2d::__Array* group :
         walk<cocos2d::__Array>(FlowLinkData::create(link())->getInputConditionGroupList()))
        sizes.push_back(group->count());
    EXPECT_THAT(sizes, ElementsAre(3, 1));
}

TEST_F(TransitionRecords, dontExistWithoutTheirRequiredMembers) {
    for (const char* key : {"id", "preMoveEffect", "postMoveSeId", "inputConditionList", "timeElapsed300", "memo"}) {
        json::Value incomplete(link(), document.GetAllocator());
        incomplete.RemoveMember(key);
        EXPECT_EQ(FlowLinkData::create(incomplete), nullptr) << key;
    }
    json::Value& move = portal()["moveSettingList"][1];
    move.RemoveMember("postMoveOnlyTransportPlayersTouching");
    const auto* complete = TransitionPortalData::create(portal());
    const auto* back = static_cast<MoveSettingData*>(complete->getMoveSettingList()->getObjectAtIndex(1));
    EXPECT_EQ(back->getId(), complete->getId());
    EXPECT_EQ(back->getAbId(), 1);
    EXPECT_FALSE(back->getPostMoveOnlyTransportPlayersTouching());

    move.RemoveMember("postMoveShowDuration300");
    portal()["reverseMoveSettingSame"] = false;
    EXPECT_EQ(TransitionPortalData::create(portal()), nullptr) << "B must not take the place of A";
    portal()["reverseMoveSettingSame"] = true;
    EXPECT_NE(TransitionPortalData::create(portal()), nullptr) << "the settings of the way back aren't needed";
}

TEST_F(TransitionRecords, portalsInFoldersAreOnlyFoundByTheirPlace) {
    json::Value inner(portal(), document.GetAllocator());
    portal()["id"] = 1;
    inner["id"] = 2;
    const int scene = inner["areaSettingList"][1]["sceneId"].GetInt();
    const int layer = inner["areaSettingList"][1]["layerIndex"].GetInt() + 1;
    json::Value& folder = document["transitionPortalList"][1];
    replace(folder, "children", "[]");
    folder["children"].PushBack(inner, document.GetAllocator());

    const ProjectData* project = ProjectData::create(document, "");
    EXPECT_EQ(project->getTransitionPortalData(2), nullptr);
    ASSERT_NE(project->getTransitionPortalData(1), nullptr);
    cocos2d::__Array* found = cocos2d::__Array::create();
    project->getPortalDataList(project->getTransitionPortalList(), scene, layer, found);
    ASSERT_EQ(found->count(), 2);
    EXPECT_EQ(static_cast<TransitionPortalData*>(found->getLastObject())->getId(), 2);
    project->getPortalDataList(project->getTransitionPortalList(), scene, layer + 1, found);
    EXPECT_EQ(found->count(), 2);
}
