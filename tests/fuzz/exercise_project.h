#pragma once

#include "data/PlayData.h"
#include "data/ProjectData.h"

#include <rapidjson/document.h>

// Uses a document as the player uses projects, saves and configurations, whatever the document holds. Gives true when
// it is a project that can be played.
inline bool exerciseProject(const rapidjson::Value& json) {
    using namespace norv::data;
    bool playable = false;
    {
        const cocos2d::RefPtr<ProjectData> project = ProjectData::create(json, "game/");
        playable = project != nullptr;
        if (playable) {
            const cocos2d::RefPtr<PlayData> play = PlayData::create(project);
            rapidjson::Document save;
            const json::Value saved = play->saveData(save.GetAllocator());
            play->loadData(saved, true, true, true);
            play->loadData(json, true, true, true); // the lists of a project have the same names as those of a save
            play->adjustData();
            play->update(0.1f);
            project->deserializeConfig(project->serializeConfig());
            project->deserializeConfig(json);
        }
    }
    cocos2d::AutoreleasePool::getInstance().clear();
    return playable;
}
