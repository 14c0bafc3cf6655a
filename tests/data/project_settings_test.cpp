#include "data/DatabaseData.h"
#include "data/InputMappingData.h"
#include "data/MainLanguage.h"
#include "data/ProjectSettingsData.h"
#include "data/TestGame.h"

#include <gmock/gmock.h>

using namespace norv::data;
using cocos2d::walk;
using testing::ElementsAre;

TEST(GameInformation, thePlayersLanguageWinsWhenTheProjectHasIt) {
    TestGame game(createProject());
    const struct {
        const char *locale, *user, *languages, *own, *expected;
        int count;
    } cases[] = {
        {"en_US", "en_US", "['ja_JP', 'en_US']", "'ja_JP'", "en_US", 2},
        // The exact language comes before a related one.
        {"en_GB", "en_US", "['en_US', 'en_GB']", "'en_US'", "en_GB", 2},
        {"en_GB", "en_US", "['ja_JP', 'en_US']", "'ja_JP'", "en_US", 2},
        {"fr_FR", "fr_FR", "['ja_JP', 'en_US']", "'ja_JP'", "ja_JP", 2},
        {"", "", "['ja_JP']", "null", "en_US", 2}, // the language in use always stands in the list
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.expected);
        game.userLocale = row.locale;
        game.userLanguage = row.user;
        auto* information = GameInformationData::create(
            Parsed("{'language': " + std::string(row.languages) + ", 'mainLanguage': " + row.own + "}"));
        EXPECT_STREQ(information->getMainLanguage(), row.expected);
        EXPECT_STREQ(information->getInitMainLanguage(), row.expected);
        EXPECT_EQ(information->getLanguageCount(), row.count);
        EXPECT_EQ(currentMainLanguage, row.expected);
    }
}

TEST(PlayerCharacters, shorterListsAreFilledUp) {
    const auto* characters = PlayerCharacterData::create(Parsed("[[1, 2], [3], [], [4, 5, 6]]"));
    std::vector<int> line;
    for (const cocos2d::__Integer* id : walk<cocos2d::__Integer>(characters->getPlayerCharacterLine(1)))
        line.push_back(id->getValue());
    EXPECT_THAT(line, ElementsAre(2, -1, -1, 5));
    EXPECT_EQ(characters->getPlayerCharacterList(3)->count(), 3);
    EXPECT_EQ(characters->getPlayerCharacterList(4), nullptr);
}

TEST(InputMapping, keysOfThePcAreTranslatedBothWays) {
    const struct {
        const char* what;
        int document, record, writtenBack;
    } cases[] = {
        {"the letter A", 97, 125, 97},
        {"the mouse", 20, 20, 20},
        {"none", -1, -1, -1},
        {"one of two keys with a code of their own", 32 + 0x1000061, 38, 32 + 0x1000000},
    };
    rapidjson::MemoryPoolAllocator<> allocator;
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        const auto* mapping = InputMapping::create(Parsed("{'pcInput': " + std::to_string(row.document) + "}"));
        EXPECT_EQ(mapping->getPcInput(), row.record);
        EXPECT_EQ(json::getInt(mapping->serialize(allocator), "pcInput"), row.writtenBack);
    }
    auto* withoutCode = InputMapping::create(Parsed("{}"));
    withoutCode->setPcInput(186);
    EXPECT_EQ(json::getInt(withoutCode->serialize(allocator), "pcInput"), 31);
}

TEST(InputMapping, directionsWithoutAnInputTakeThatOfTheirGroup) {
    const auto* mapping = InputMappingData::create(Parsed(R"({'inputMappingList': [
        {'id': 1, 'keyId': -1, 'diInput': 4, 'custom1Input': 3, 'custom2Input': -1, 'pcInput': -1},
        {'id': 2, 'keyId': -2, 'diInput': -1, 'custom1Input': -1, 'custom2Input': -1, 'pcInput': -1},
        {'id': 3, 'keyId': -3, 'diInput': -1, 'custom1Input': 5, 'custom2Input': -1, 'pcInput': -1},
        {'id': 4, 'keyId': -5, 'diInput': -1, 'custom1Input': -1, 'custom2Input': -1, 'pcInput': -1}]})"));
    EXPECT_EQ(mapping->getInputMapping(2)->getDiInput(), 4);
    EXPECT_EQ(mapping->getInputMapping(2)->getCustom1Input(), 5) << "the last of the group counts";
    EXPECT_EQ(mapping->getInputMapping(2)->getCustom2Input(), -1);
    EXPECT_EQ(mapping->getInputMapping(4)->getDiInput(), -1) << "another group";
}

TEST(InputMapping, thePlayersInputsChangeOnlyTheRowsThatTheyWereChosenFor) {
    auto* mapping = InputMappingData::create(Parsed(R"({'inputMappingList': [
        {'id': 1, 'keyId': 1, 'pcInput': 0}, {'id': 2, 'keyId': 2, 'pcInput': 1}, {'id': 3, 'keyId': 3, 'pcInput': 2}]})"));
    mapping->deserialize(Parsed(R"({'inputMappingList': [
        {'id': 1, 'keyId': 1, 'pcInput': 10}, {'id': 3, 'keyId': 5, 'pcInput': 11}, {'id': 4, 'keyId': 4, 'pcInput': 12}]})"));
    EXPECT_EQ(mapping->getInputMapping(1)->getPcInput(), 10);
    EXPECT_EQ(mapping->getInputMapping(2)->getPcInput(), 1) << "new since then";
    EXPECT_EQ(mapping->getInputMapping(3)->getPcInput(), 2) << "of another operation now";
    EXPECT_EQ(mapping->getInputMappingCount(), 3);
    mapping->deserialize(Parsed("{}"));
    EXPECT_EQ(mapping->getInputMapping(1)->getPcInput(), 10);
}

TEST(InputMapping, theProjectsKeysJoinTheBuiltInOnes) {
    TestGame game(createProject());
    auto* mapping = InputMappingData::create(Parsed("{'operationKeyList': [{'id': 1, 'name': 'Jump'}]}"));
    EXPECT_EQ(mapping->getOperationKeyCount(), 22);
    EXPECT_STREQ(mapping->getOperationKey(1)->getName(), "Jump");
    EXPECT_STREQ(mapping->getOperationKey(26)->getName(), "<OK>");
    EXPECT_EQ(keysOf(mapping->getOperationKeyList()).back(), 1);
    EXPECT_EQ(InputMappingData::create(Parsed("{}"))->getOperationKeyCount(), 0);
}

TEST(Database, cellsAreFoundByColumnAndRow) {
    const auto* database = DatabaseData::create(Parsed(R"({'id': 3, 'type': 2, 'columnList': ['HP', 'MP'],
        'databaseValueList': [{'column': 2, 'row': 3, 'val': 'a'}, {'column': 2, 'row': 3, 'val': 'b'}, 7]})"));
    EXPECT_EQ(database->getDatabaseValue(2, 3), "a") << "the first one counts";
    EXPECT_EQ(database->getDatabaseValue(0, 9), "");
    EXPECT_EQ(database->getDatabaseColumnName(1), "MP");
    EXPECT_EQ(database->getDatabaseColumnName(-1), "");
    EXPECT_EQ(database->getDatabaseColumnName(2), "");
}
