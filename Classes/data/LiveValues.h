#pragma once

#include "data/SystemIds.h"

namespace norv::data {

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

// These values and the notes (PlayNotes) stand in the live object itself, since a crowd mostly waits for memory.
struct LiveValues {
    PlayValue<double> variables[liveVariableCount];
};

} // namespace norv::data
