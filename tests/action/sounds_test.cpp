#include "action/Commands.h"
#include "base/Scheduler.h"
#include "data/SystemIds.h"
#include "Sounds.h"

#include <gmock/gmock.h>

using namespace norv;
using testing::ElementsAre;

namespace {

enum { soundEffect, voice, music };

// Two objects with a variable 101 of their own, and sounds 1 and 2 of each kind, which last for 4 s.
struct Players : SettledWorld {
    Players()
        : SettledWorld({object("'variableList': [{'id': 101, 'name': ''}]")}, {placed(1, 0, 0), placed(1, 0, 0)}, "",
                       "'variableList': [{'id': 101, 'initialValue': 2}]," + sounds("bgmList", {1, 2}) + "," +
                           sounds("seList", {1, 2}) + "," + sounds("voiceList", {1, 2})) {}

    static std::string ids(int type, int id) {
        const std::string number = std::to_string(id);
        return "'soundType': " + std::to_string(type) + ", 'seId': " + number + ", 'voiceId': " + number +
               ", 'bgmId': " + number;
    }
    void start(int player, int type, int id, const std::string& members = "") const {
        run(at(player), command(25, "soundPlay", with(members, ids(type, id))));
    }
    void stop(int player, int type, int id, const std::string& members = "") const {
        run(at(player), command(51, "soundStop", with(members, ids(type, id))));
    }
    void remember(int type, int variableObject, int variableId) const {
        run(at(1),
            command(56, "soundPositionRemember",
                    "'soundType': " + std::to_string(type) + ", 'variableObjectId': " + std::to_string(variableObject) +
                        ", 'variableQualifierId': -1, 'variableId': " + std::to_string(variableId)));
    }
};

} // namespace

TEST(SoundCommands, startEachKindOfSoundWhereAVariableSays) {
    const Players game;
    const AudioManager* audio = AudioManager::getInstance();
    for (const int type : {soundEffect, voice, music}) {
        const auto kind = static_cast<AudioManager::Kind>(type);
        game.start(1, type, 1);
        EXPECT_EQ(audio->getCurrentTime(kind, 1, -1), 0) << type;
        game.start(1, type, 2,
                   "'specifyAudioPosition': true, 'audioPositionVariableObjectId': 0, 'audioPositionVariableId': 101");
        EXPECT_EQ(audio->getCurrentTime(kind, 2, -1), 2) << type;
    }
    game.start(1, 7, 1);
}

TEST(SoundCommands, stopOneOrAllSoundsOfTheOwnerOrOfAllObjects) {
    const std::string own = "'stopOnlySoundByThisObject': true";
    const struct {
        int id;
        std::string members;
        std::vector<int> left;
    } cases[] = {{-1, "", {}}, {1, "", {2, 2}}, {-1, own, {1, 2}}, {2, own, {1, 1, 2}}};
    const Players game;
    for (const auto& row : cases) {
        for (const int id : {1, 2}) {
            for (const int player : {1, 2}) game.start(player, music, id);
        }
        game.stop(1, music, row.id, row.members);
        EXPECT_EQ(heardMusic(), row.left) << row.id << row.members;
        game.stop(1, music, -1);
        heardMusic();
    }
    game.start(1, music, 1);
    game.stop(1, music, 1, "'fadeout': true, 'duration300': 300");
    game.application.director->getScheduler()->update(0.75f);
    EXPECT_THAT(heardMusic(), ElementsAre(1));
    game.application.director->getScheduler()->update(0.5f);
    EXPECT_THAT(heardMusic(), ElementsAre());
}

TEST(SoundCommands, rememberHowFarTheLastSoundHasPlayed) {
    constexpr int common = 0, owner = -2;
    const Players game;
    game.remember(voice, owner, 101);
    EXPECT_EQ(Players::variable(game.at(1), 101), -1) << "nothing plays";
    AudioManager* audio = AudioManager::getInstance();
    audio->playVoice(1, false, 0, 0, 0, 0, 1);
    audio->playVoice(2, false, 0, 0, 0, 0, 3);
    game.remember(voice, owner, 101);
    EXPECT_EQ(Players::variable(game.at(1), 101), 3);
    audio->stopVoice(2, 0, -1);
    audio->update(0);
    game.remember(voice, common, 101);
    EXPECT_EQ(game.play()->getCommonVariableData(101)->getValue(), 1) << "the other one is over";
    game.remember(music, common, data::ProjectVariableSeVolume);
    EXPECT_EQ(game.play()->getCommonVariableData(data::ProjectVariableSeVolume)->getValue(), 0)
        << "volumes have bounds";
}
