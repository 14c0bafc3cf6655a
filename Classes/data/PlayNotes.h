#pragma once

namespace norv::data {

// What the switches and variables of an object tell its record, so that nobody has to look at each of them every frame.
struct PlayNotes {
    unsigned int writes = 0;  // grows with every write but those by which the owner drives them
    bool hasRequests = false; // one of them waits for its delayed write
};

} // namespace norv::data
