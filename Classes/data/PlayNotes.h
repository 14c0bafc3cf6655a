#pragma once

#include "data/SystemIds.h"

namespace norv::data {

// What the game asks of an object in every frame. The object's record keeps these notes, and its switches and variables
// write them.
struct PlayNotes {
    static constexpr unsigned int switchCount = 32;
    unsigned int switches = 0;    // the values of the built-in switches, bit n for id n
    bool hasNewSwitches = false;  // other code has written a switch since the object last looked
    bool hasNewVariables = false; // other code has written a variable that the object reads or drives in every frame
    bool hasRequests = false;     // a switch or variable waits for its delayed write
    int hitObjectGroupBit = 0;    // the groups that the object's attack areas hit
    int hitTileGroupBit = 0;
    static inline unsigned int priorityChanges = 0; // grows when the display priority of any object may have changed

    bool isOn(EnumObjectSystemSwitch id) const { return switches >> id & 1; }
};

} // namespace norv::data
