#include "platform/Platform.h"

#include <csignal>
#include <cstdint>
#include <cstring>
#include <execinfo.h>
#include <fcntl.h>
#include <ucontext.h>
#include <unistd.h>

// Everything that runs after a crash uses only what is legal inside a signal handler: no memory is taken, and the
// texts are written piece by piece. The call chain comes last, because finding it may hang or crash in a damaged
// process; the alarm or the second crash then ends the process with what was written before.

namespace cocos2d::platform {

namespace {

constexpr int crashStatus = -999;
constexpr unsigned int secondsForCallChain = 5;
constexpr struct {
    int number;
    const char* name;
} signals[] = {{SIGSEGV, "SIGSEGV"}, {SIGBUS, "SIGBUS"}, {SIGFPE, "SIGFPE"}, {SIGILL, "SIGILL"}, {SIGABRT, "SIGABRT"}};

std::string dumpPath;
pid_t mainThread;
volatile sig_atomic_t crashed = 0;
alignas(16) char handlerStack[256 * 1024]; // a stack of its own, because the usual one may be full

void put(int file, const char* text) {
    if (write(file, text, strlen(text)) < 0) return; // a fault can't be reported any more
}

void putHex(int file, const char* title, uint64_t value) {
    char digits[17] = {};
    for (int place = 15; place >= 0; --place, value >>= 4) digits[place] = "0123456789abcdef"[value & 15];
    put(file, title);
    put(file, " ");
    put(file, digits);
    put(file, "\n");
}

void putRegisters(int file, const ucontext_t* context) {
#ifdef __x86_64__
    constexpr const char* names[] = {"r8",  "r9",  "r10", "r11", "r12", "r13", "r14", "r15", "rdi",
                                     "rsi", "rbp", "rbx", "rdx", "rax", "rcx", "rsp", "rip"};
    for (size_t i = 0; i < std::size(names); ++i) putHex(file, names[i], context->uc_mcontext.gregs[i]);
#endif
}

void putMemoryMap(int file) {
    const int map = open("/proc/self/maps", O_RDONLY);
    char part[4096];
    for (ssize_t size; map >= 0 && (size = read(map, part, sizeof part)) > 0;) {
        if (write(file, part, size) < 0) break;
    }
    if (map >= 0) close(map);
}

void onCrash(int number, siginfo_t* info, void* context) {
    if (gettid() != mainThread) { // for other threads, the system's own answer
        signal(number, SIG_DFL);
        raise(number);
        return;
    }
    if (crashed) _exit(crashStatus);
    crashed = 1;
    struct sigaction late = {};
    late.sa_handler = [](int) { _exit(crashStatus); };
    sigaction(SIGALRM, &late, nullptr);
    alarm(secondsForCallChain);

    put(STDERR_FILENO, "The player has crashed. What it was doing stands in ");
    put(STDERR_FILENO, dumpPath.c_str());
    put(STDERR_FILENO, "\n");
    const int file = open(dumpPath.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0666);
    if (file >= 0) {
        for (const auto& signal : signals) {
            if (signal.number == number) put(file, signal.name);
        }
        putHex(file, "\naddress", reinterpret_cast<uintptr_t>(info->si_addr));
        putRegisters(file, static_cast<ucontext_t*>(context));
        put(file, "\nmemory\n");
        putMemoryMap(file);
        put(file, "\ncalls\n");
        void* calls[64];
        backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), file);
    }
    _exit(crashStatus);
}

} // namespace

void installCrashHandler(const std::string& path) {
    dumpPath = path;
    mainThread = gettid();
    void* call;
    backtrace(&call, 1); // the first call loads a library, which a crashed process must not do

    stack_t stack = {};
    stack.ss_sp = handlerStack;
    stack.ss_size = sizeof handlerStack;
    sigaltstack(&stack, nullptr);
    struct sigaction action = {};
    action.sa_sigaction = onCrash;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK | SA_NODEFER;
    for (const auto& signal : signals) sigaction(signal.number, &action, nullptr);
}

} // namespace cocos2d::platform
