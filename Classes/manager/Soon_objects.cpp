#include "Lib/ObjectAction.h"

// Conditions of actions are being written: until then no link has any. Whoever writes them deletes this file.
namespace norv {
__attribute__((weak)) bool ObjectAction::checkInputCondition(data::ObjectActionLinkData*) { return false; }
__attribute__((weak)) int ObjectAction::checkLinkCondition(data::ObjectActionLinkData*) { return -1; }
} // namespace norv
