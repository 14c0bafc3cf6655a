#include "data/Parsed.h"
#include "data/RecordLists.h"

using namespace norv::data;

TEST(Json, numbersThatDontFitAreOfTheWrongType) {
    const struct {
        const char* json;
        int integer; // 5 when the number is refused
        float real;
    } cases[] = {
        {"[1]", 1, 1},
        {"[-2.9]", -2, -2.9f},
        {"[2147483647.5]", 2147483647, 2147483648.f},
        {"[4294967296]", 5, 4294967296.f},
        {"[1e300]", 5, 5},
        {"[18446744073709551615]", 5, 18446744073709551616.f},
        {"[-0.0000000000000000000000000000000000000000000000000000001e-300]", 0,
         0}, // digits beyond the parser's own table
        {"['7']", 5, 5},
        {"[true]", 5, 5},
        {"[null]", 5, 5},
        {"[]", 5, 5},
    };
    for (const auto& row : cases) {
        const Parsed parsed(row.json);
        const json::Value& value = json::Elements(parsed).at(0);
        float real = 5;
        json::read(value, real);
        EXPECT_EQ(json::toInt(value, 5), row.integer) << row.json;
        EXPECT_EQ(real, row.real) << row.json;
    }
}

TEST(Json, ofTwoMembersWithOneNameTheFirstCounts) {
    const Parsed parsed("{'a': 1, 'A': 2, 'a': 3}");
    EXPECT_EQ(json::getInt(parsed, "a"), 1);
    EXPECT_TRUE(json::has(parsed, "A"));
    EXPECT_FALSE(json::has(parsed, "b"));
    EXPECT_EQ(json::getInt(Parsed("[1]"), "a", 9), 9);
}

TEST(Json, refusesDocumentsThatAreNestedTooDeeply) {
    const auto isRead = [](int depth) {
        std::string text = std::string(depth, '[') + std::string(depth, ']');
        rapidjson::Document document;
        return json::parse(document, text);
    };
    EXPECT_TRUE(isRead(500));
    EXPECT_FALSE(isRead(1000000));
    std::string cut = "{\"a\": [1, 2";
    rapidjson::Document document;
    EXPECT_FALSE(json::parse(document, cut));
}
