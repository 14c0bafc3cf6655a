#pragma once

#include <rapidjson/document.h>

namespace norv {

// What a save slot would hold now: save/SaveTable.h.
rapidjson::Document createSaveDocument();

} // namespace norv
