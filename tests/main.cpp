#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
// Drivers and plug-ins that are unloaded before the leak report would show up as "unknown module".
extern "C" int dlclose(void*) { return 0; }
// The library for pads never closes its connection to the system's bus.
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus-1.so\n"; }
#endif

#ifdef __SANITIZE_THREAD__
// The libraries that decode movies, and the one that mixes sounds, share memory in ways that the check can't see.
extern "C" const char* __tsan_default_suppressions() {
    return "race:libavutil.so\nrace:libavcodec.so\nrace:libopenal.so\n";
}
#endif

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
