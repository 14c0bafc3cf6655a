#include "Disk.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <dlfcn.h>
#include <unistd.h>

int Disk::steps = 0;
int Disk::killAtStep = -1;
bool Disk::isFull = false;

namespace {

template<class Function>
Function original(const char* name) {
    return reinterpret_cast<Function>(dlsym(RTLD_NEXT, name));
}

bool diesNow() { return Disk::steps++ == Disk::killAtStep; }
void die() { kill(getpid(), SIGKILL); }

} // namespace

extern "C" {

ssize_t write(int file, const void* bytes, size_t size) {
    static const auto call = original<ssize_t (*)(int, const void*, size_t)>("write");
    if (diesNow()) {
        call(file, bytes, size / 2);
        die();
    }
    if (!Disk::isFull) return call(file, bytes, size);
    if (size > 1) return call(file, bytes, size / 2);
    errno = ENOSPC;
    return -1;
}

int fsync(int file) {
    static const auto call = original<int (*)(int)>("fsync");
    if (diesNow()) die();
    return call(file);
}

int rename(const char* from, const char* to) noexcept {
    static const auto call = original<int (*)(const char*, const char*)>("rename");
    if (diesNow()) die();
    return call(from, to);
}
}
