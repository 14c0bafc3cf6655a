#include "manager/ThreadManager.h"

#include "files/FileUtils.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <span>
#include <string_view>
#include <utility>

using namespace cocos2d;

ThreadManager* ThreadManager::_threadManager = nullptr;

void changeUsedThreadCount(int step) {
    const int count = std::clamp(usedThreadCount + step, 1, ThreadManager::workerCount + 1);
    if (count == usedThreadCount) return;
    usedThreadCount = count;
    threadLog("#usedThreadCount: %d", count);
}

void threadLog(const char* format, ...) {
    static std::mutex mutex;
    static FILE* file = nullptr; // stays open until the process ends
    const std::lock_guard lock(mutex);
    if (!file) file = std::fopen((FileUtils::getInstance()->getApplicationPath() + "thread.log").c_str(), "wb");
    if (!file) return;
    va_list values;
    va_start(values, format);
    std::vfprintf(file, format, values);
    va_end(values);
    if (!std::string_view(format).ends_with("\n")) std::fputs("\r\n", file);
    std::fflush(file);
}

ThreadManager* ThreadManager::getInstance() {
    if (!_threadManager) _threadManager = new ThreadManager;
    return _threadManager;
}

void ThreadManager::purge() {
    if (_threadManager) std::exchange(_threadManager, nullptr)->release();
}

ThreadManager::~ThreadManager() {
    mWork = nullptr;
    for (Worker& worker : mWorkers) worker.started.release();
    for (Worker& worker : mWorkers) {
        if (worker.thread.joinable()) worker.thread.join();
    }
}

namespace {

std::exception_ptr attempt(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        return std::current_exception();
    }
    return nullptr;
}

} // namespace

void ThreadManager::run(Worker& worker) {
    platform::raiseThreadPriority(); // the main thread waits for this one
    while (true) {
        worker.started.acquire();
        if (!mWork) return;
        worker.error = attempt(*mWork);
        worker.done.release();
    }
}

void ThreadManager::share(const std::function<void()>& work) {
    const std::span workers(mWorkers.data(), usedThreadCount - 1);
    for (Worker& worker : workers) {
        if (!worker.thread.joinable()) worker.thread = std::thread([this, &worker] { run(worker); });
    }
    mWork = &work;
    for (Worker& worker : workers) worker.started.release();
    std::exception_ptr error = attempt(work);
    for (Worker& worker : workers) {
        // A worker may not have woken up on a busy machine; then its work isn't waited for.
        if (worker.started.try_acquire()) continue;
        worker.done.acquire();
        if (worker.error) error = std::exchange(worker.error, nullptr);
    }
    if (error) std::rethrow_exception(error);
}
