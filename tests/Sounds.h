#pragma once

#include "base/Values.h"
#include "manager/AudioManager.h"

#include <initializer_list>
#include <string>
#include <vector>

// Sounds for games in tests, and functions that tell what was played.

// A member of a project document: "bgmList", "seList" or "voiceList" with these ids. Without a given file, each sound
// is a tone of 4 s.
inline std::string sounds(const std::string& list, std::initializer_list<int> ids,
                          const std::string& file = FIXTURES "loop_comments.ogg",
                          const std::string& settings = "'volume': 100, 'pan': 0, 'pitch': 0") {
    std::string records;
    for (const int id : ids) {
        records += (records.empty() ? "{'id': " : ",{'id': ") + std::to_string(id) + ", 'name': '', 'filename': '" +
                   file + "', " + settings + ", 'loop': false, 'srcLoop': false}";
    }
    return "'" + list + "': [" + records + "]";
}

// The ids of the music that plays.
inline std::vector<int> heardMusic() {
    AudioManager* audio = AudioManager::getInstance();
    audio->update(0);
    std::vector<int> ids;
    for (const cocos2d::__Dictionary* instances : cocos2d::walk<cocos2d::__Dictionary>(audio->getBgmList())) {
        for (const AudioManager::AudioInfo* info : cocos2d::walk<AudioManager::AudioInfo>(instances)) {
            if (!info->isPaused()) ids.push_back(info->getId());
        }
    }
    return ids;
}

// The number of sound effects that were started since the last call. Starts of one id count up to ten, the number that
// a frame allows.
inline int takeStartedSounds() {
    AudioManager* audio = AudioManager::getInstance();
    int count = 0;
    for (const cocos2d::__Dictionary* instances : cocos2d::walk<cocos2d::__Dictionary>(audio->getSeList())) {
        count += instances->count();
    }
    audio->stopAllSe(0);
    audio->update(0);
    return count;
}
