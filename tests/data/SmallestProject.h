#pragma once

#include "data/Parsed.h"
#include "data/ProjectData.h"

#include <string>

// The smallest project that can be read, without scenes. Given members replace the project's own.
inline norv::data::ProjectData* createProject(const std::string& members = "", const std::string& folder = "") {
    return norv::data::ProjectData::create(
        Parsed("{" + members + (members.empty() ? "" : ",") +
               "'tileWidth': 32, 'tileHeight': 32, 'screenWidth': 640, 'screenHeight': 480, 'transitionFlow': {},"
               "'transitionPortalList': [], 'playerCharacter': []}"),
        folder);
}
