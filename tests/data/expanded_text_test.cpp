#include "data/TestGame.h"

using namespace norv::data;

namespace {
const char* const texts = R"('gameInformation': {'language': ['en_US']},
    'variableList': [{'id': 30, 'name': 'Coins', 'initialValue': 12.75}, {'id': 31, 'initialValue': -0.5},
        {'id': 32, 'initialValue': 5e9}],
    'textList': [{'id': 1, 'name': 'one', 'text': {'en_US': 'a\\T[1]b'}}, {'id': 2, 'name': 'two', 'text': {'en_US': 'x'}}],
    'objectList': [{'id': 5, 'name': 'Cat'}, {'id': 8, 'name': 'x\\O[8]y'}, {'id': 9, 'name': '<\\O[8]\\V[0,30]>'}])";
}

TEST(ExpandedText, replacesTags) {
    TestGame game(createProject(texts));
    game.addObject(5, 3)->setHp(44);
    game.addObject(5, 4, RunningGame::SceneLayers, "Tom")->setHp(55);
    const struct {
        const char *text, *expanded;
    } cases[] = {
        {"\\V[0,30]", "12"},
        {"\\V[0,30,2] coins", "12.75 coins"},
        {"\\V[0,30,1]", "12.8"},
        {"\\V[0,Coins]", "12"},
        {"\\V[0,31]", "0"},
        {"\\V[0,32]", "5000000000"},
        {"\\V[0,30,-3]", "12"},
        {"a\\V[0]b", "ab"},
        {"\\V[5,2]", "44"},
        {"\\V[Tom,HP]", "55"},
        {"\\V[Nobody,HP]", ""},
        {"\\T[1]", "ab"},
        {"\\T[two]\\T[2]", "x"},
        {"\\O[5]", "Cat"},
        {"\\O[7]", ""},
        {"\\O[\\T[5]\\V[0,31]]", ""},
        {"\\V[0,3\\V[0,31]]", "12"}, // a tag can give the number for another tag
        {"\\O[8]", "xy"},            // a name can't expand itself for ever
        {"\\O[8]\\O[8]", "xyxy"},
        {"\\O[9]", "<xy12>"},
        // no tags
        {"\\V[]", "\\V[]"},
        {"\\\\V[0,30]", "\\\\V[0,30]"},
        {"\\V[0,30", "\\V[0,30"},
        {"\\C[3]\\", "\\C[3]\\"},
    };
    for (const auto& row : cases) {
        std::list<int> used;
        EXPECT_EQ(game.project->getExpandedText(nullptr, row.text, used), row.expanded) << row.text;
    }
}

TEST(ExpandedText, aTextExpandsOnceForEachList) {
    TestGame game(createProject(texts));
    std::list<int> used;
    EXPECT_EQ(game.project->getExpandedText("en_US", "a\\T[1]b", used), "aabb");
    EXPECT_EQ(used, std::list<int>{1});
    EXPECT_EQ(game.project->getExpandedText("en_US", "a\\T[1]b", used), "ab");
}
