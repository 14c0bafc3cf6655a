#include "action/Commands.h"
#include "data/ObjectActionLinkData.h"

using namespace norv;

namespace {

std::string link(int from, int to, int priority, const std::string& members = "") {
    return actionLink(from, to, with(members, "'priority': " + std::to_string(priority)));
}

// Common action 9 can be reached from all other actions and leads back.
std::string commonAction(int priority) {
    return "'commonActionSettingFlag': true, 'commonActionSettingList': " +
           listed({"'objAction': {" + action("'id': 9") + "}, 'objActionLink': {" + link(0, 0, priority, "'id': 90") +
                   "}, 'objActionLink2': {" + link(0, 0, 0, "'id': 91") + "}"});
}

std::string linked(std::initializer_list<std::string> links, const std::string& members = "") {
    return object(with(members, "'actionLinkList': " + listed(links) +
                                    ", 'actionList': " + listed({action(), action(), action("'jumpable': true")})));
}

std::string idsInOrder(ObjectAction* action) {
    std::string ids;
    for (const auto* group : cocos2d::walk<cocos2d::__Array>(action->getNextObjectActionLinkList())) {
        for (const auto* link : cocos2d::walk<data::ObjectActionLinkData>(group)) {
            ids += std::to_string(link->getId()) + " ";
        }
        ids += "| ";
    }
    return ids;
}

} // namespace

TEST(ActionLinks, areTriedByPriorityWithCommonActionsFirst) {
    SettledWorld world({linked({link(1, 2, 5), link(1, 2, 1), link(2, 1, 9), link(1, 3, 5)}, commonAction(5))},
                       {placed(1, 0, 0)});
    const Object* hero = world.at(1);
    EXPECT_EQ(idsInOrder(hero->getObjectAction(1)), "90 1 4 | 2 | ");
    EXPECT_EQ(idsInOrder(hero->getObjectAction(9)), "91 | ");
    EXPECT_EQ(hero->getObjectAction(1)->checkActionLinkCondition(), 9);
}

TEST(ActionLinks, leadFromCommonActionsBackToWhereTheObjectCameFrom) {
    SettledWorld world({linked({}, commonAction(0))}, {placed(1, 0, 0)});
    Object* hero = world.at(1);
    hero->setup(2, 6, -1, false);
    world.frames(1);
    EXPECT_EQ(hero->getCurrentObjectAction()->getId(), 9);
    world.frames(1);
    EXPECT_EQ(hero->getCurrentObjectAction()->getId(), 2);
    hero->getObjectAction(9)->setPreActionID(-1);
    EXPECT_EQ(hero->getObjectAction(9)->checkActionLinkCondition(), 1) << "the initial action";
}

TEST(ActionLinks, waitForTheMotionAndStartJumps) {
    const std::string once = boxMotion("'infiniteLoop': false, 'loopCount': 1, 'directionList': " +
                                       listed({boxDirection("'frameList': " + listed({frame(20)}))}));
    SettledWorld world({linked({link(1, 3, 0, "'changeConditionType': 2"), link(3, 77, 0), link(2, 3, 0)})},
                       {placed(1, 0, 0)}, "",
                       "'animationList': " + listed({boxAnimation("'motionList': " + listed({once}))}));
    Object* hero = world.at(1);
    world.frames(3);
    EXPECT_EQ(hero->getCurrentObjectAction()->getId(), 1);
    world.frames(3);
    EXPECT_EQ(hero->getCurrentObjectAction()->getId(), 3);
    EXPECT_EQ(hero->getObjectAction(3)->checkActionLinkCondition(), -1) << "there is no such action";
    EXPECT_FALSE(hero->getJumpActionFlag());
    EXPECT_EQ(hero->getObjectAction(2)->checkActionLinkCondition(), 3);
    EXPECT_TRUE(hero->getJumpActionFlag());
}
