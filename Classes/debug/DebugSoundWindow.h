#pragma once

#include "debug/DebugWindow.h"

namespace norv {

// The volumes of music, sounds and voices. A change is heard at once. It stays only with "OK".
class DebugSoundWindow : public DebugWindow {
public:
    void open() override;
    void close() override;
    void draw() override;

private:
    struct Volumes { // percent
        float bgm, se, voice;
    };
    static Volumes getKept();
    static void hear(const Volumes& volumes);
    void keep();

    Volumes mEdited{};
};

} // namespace norv
