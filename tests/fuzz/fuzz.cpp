#include "fuzz/Target.h"
#include "platform/Platform.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <unistd.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>

// A small file for which the player takes all memory is a fault, too.
extern "C" const char* __asan_default_options() { return "hard_rss_limit_mb=4000"; }
extern "C" const char* __ubsan_default_options() { return "abort_on_error=1:print_stacktrace=1"; }
extern "C" int dlclose(void*) { return 0; } // keeps libraries loaded, because the leak report can't name unloaded ones
#endif

#ifdef WITH_LIBFUZZER

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t length) {
    static const Target* const target = [] {
        const char* name = std::getenv("FUZZ_TARGET");
        for (const Target& target : Target::all()) {
            if (name && std::strcmp(name, target.name) == 0) return &target;
        }
        return &Target::all().front();
    }();
    cocos2d::setLogReceiver([](const std::string&) {});
    target->take(std::string(reinterpret_cast<const char*>(data), length));
    return 0;
}

#else
namespace {

// The target and number of the running case, by which a failure can be repeated.
const char* currentTarget = "";
volatile sig_atomic_t currentCase = 0;

void tellCase() {
    char line[80];
    const int length = std::snprintf(line, sizeof line, "\nfailed at: fuzz 0 %s %d\n", currentTarget, int(currentCase));
    if (write(STDERR_FILENO, line, length) < 0) return;
}

void giveUp(int) {
    tellCase();
    _exit(1);
}

void run(const Target& target, double seconds, int first) {
    using namespace std::chrono;
    const auto end = steady_clock::now() + duration<double>(seconds);
    currentTarget = target.name;
    currentCase = first;
    do {
        alarm(30); // ends a case that hangs
        Random random(static_cast<unsigned>(currentCase) + 1);
        target.take(target.make(random));
        currentCase = currentCase + 1;
    } while (steady_clock::now() < end);
    std::printf("%s: %d damaged files were read or refused.\n", target.name, int(currentCase) - first);
    std::fflush(stdout);
}

} // namespace

// fuzz [seconds, 60 when left out] [one target instead of all] [its first case]
int main(int argc, char** argv) {
    const double seconds = argc > 1 ? std::atof(argv[1]) : 60;
    const char* only = argc > 2 ? argv[2] : nullptr;
#ifdef __SANITIZE_ADDRESS__
    __sanitizer_set_death_callback(tellCase);
#else
    std::signal(SIGSEGV, giveUp);
#endif
    std::signal(SIGABRT, giveUp); // raised by assertions, and by arithmetic without a result
    std::signal(SIGALRM, giveUp);
    cocos2d::setLogReceiver([](const std::string&) {});
    bool isKnown = !only;
    for (const Target& target : Target::all()) {
        if (!only) run(target, seconds * target.share / 100, 0);
        if (!only || std::strcmp(only, target.name) != 0) continue;
        run(target, seconds, argc > 3 ? std::atoi(argv[3]) : 0);
        isKnown = true;
    }
    return isKnown ? 0 : 2;
}
#endif
