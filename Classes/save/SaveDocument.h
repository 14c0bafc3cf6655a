#pragma once

#include <rapidjson/document.h>

namespace norv {

// What a save slot would hold now, as save/SaveTable.h lists it.
rapidjson::Document createSaveDocument();

} // namespace norv
