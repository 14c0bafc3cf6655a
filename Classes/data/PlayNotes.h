#pragma once

namespace norv::data {

// What the switches and variables of an object tell its record, so that nobody has to look at each of them every frame.
struct PlayNotes {
    unsigned int writes = 0;                        // grows with every write but those by which the owner drives them
    unsigned int switches = 0;                      // the values of the built-in ones, bit n for id n
    bool hasRequests = false;                       // one of them waits for its delayed write
    static inline unsigned int priorityChanges = 0; // grows when a display priority of any object may be another one
};

} // namespace norv::data
