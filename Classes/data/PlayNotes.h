#pragma once

#include "data/SystemIds.h"

namespace norv::data {

// What the switches and variables of an object tell its record, so that nobody has to look at each of them every frame.
struct PlayNotes {
    static constexpr unsigned int switchCount = 32;
    unsigned int switches = 0;                      // the values of the built-in ones, bit n for id n
    bool isWritten = false;                         // by others than the object, since it has last looked
    bool hasRequests = false;                       // one of them waits for its delayed write
    static inline unsigned int priorityChanges = 0; // grows when a display priority of any object may be another one

    bool isOn(EnumObjectSystemSwitch id) const { return switches >> id & 1; }
};

// The value of a switch or variable, and the one before the last write.
template<class T>
struct PlayValue {
    T value{};
    T old{};
    void write(T next) {
        old = value;
        value = next;
    }
};

// The variables that an object reads or drives in every frame.
enum LiveVariable {
    livePlayerId,
    liveHorizontalMove,
    liveVerticalMove,
    liveInvincibleDuration,
    liveX,
    liveY,
    liveVelocityX,
    liveVelocityY,
    liveScalingX,
    liveScalingY,
    liveDisplayDirection,
    liveAreaAttribute,
    liveVariableCount
};
constexpr EnumObjectSystemVariable liveVariableIds[liveVariableCount] = {ObjectVariablePlayerId,
                                                                         ObjectVariableHorizontalMove,
                                                                         ObjectVariableVerticalMove,
                                                                         ObjectVariableInvincibleDuration,
                                                                         ObjectVariableX,
                                                                         ObjectVariableY,
                                                                         ObjectVariableVelocityX,
                                                                         ObjectVariableVelocityY,
                                                                         ObjectVariableScalingX,
                                                                         ObjectVariableScalingY,
                                                                         ObjectVariableDisplayDirection,
                                                                         ObjectVariableAreaAttribute};

// The part of a record that stands in the live object itself: a crowd mostly waits for memory. The switches and
// variables write there as well.
struct LiveValues {
    PlayNotes notes;
    PlayValue<double> variables[liveVariableCount];
};

} // namespace norv::data
