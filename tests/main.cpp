#include <gtest/gtest.h>

#ifdef __SANITIZE_ADDRESS__
// Drivers and plug-ins that are unloaded before the leak report would show up as "unknown module".
extern "C" int dlclose(void*) { return 0; }
#endif

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
