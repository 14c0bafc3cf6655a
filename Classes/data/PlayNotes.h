#pragma once

#include "data/SystemIds.h"

namespace norv::data {

// What everybody asks of an object in every frame: its record keeps it, and its switches and variables write it.
struct PlayNotes {
    static constexpr unsigned int switchCount = 32;
    unsigned int switches = 0;    // the values of the built-in ones, bit n for id n
    bool hasNewSwitches = false;  // written by others than the object since it has last looked
    bool hasNewVariables = false; // the same for those that it reads or drives in every frame
    bool hasRequests = false;     // one of them waits for its delayed write
    int hitObjectGroupBit = 0;    // whom its attack areas hit
    int hitTileGroupBit = 0;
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
    liveAreaAttribute,
    liveX,
    liveY,
    liveVelocityX,
    liveVelocityY,
    liveScalingX,
    liveScalingY,
    liveDisplayDirection,
    liveInvincibleDuration,
    liveVariableCount
};
constexpr EnumObjectSystemVariable liveVariableIds[liveVariableCount] = {ObjectVariablePlayerId,
                                                                         ObjectVariableHorizontalMove,
                                                                         ObjectVariableVerticalMove,
                                                                         ObjectVariableAreaAttribute,
                                                                         ObjectVariableX,
                                                                         ObjectVariableY,
                                                                         ObjectVariableVelocityX,
                                                                         ObjectVariableVelocityY,
                                                                         ObjectVariableScalingX,
                                                                         ObjectVariableScalingY,
                                                                         ObjectVariableDisplayDirection,
                                                                         ObjectVariableInvincibleDuration};

// These stand in the live object itself, as do its notes: a crowd mostly waits for memory.
struct LiveValues {
    PlayValue<double> variables[liveVariableCount];
};

} // namespace norv::data
