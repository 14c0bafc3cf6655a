#include "manager/ThreadManager.h"

#include "files/FileUtils.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cassert>
#include <cstdarg>
#include <cstdio>
#include <mutex>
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
    static FILE* file = nullptr; // open until the process ends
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

ThreadManager::ThreadManager() {
    int index = 0;
    for (ThreadInfo& worker : mWorkers) {
        worker.index = ++index;
        worker.thread = std::thread([&worker] { worker.run(); });
    }
}

ThreadManager::~ThreadManager() {
    for (ThreadInfo& worker : mWorkers) {
        worker.state = ThreadInfo::quit;
        worker.started.release();
    }
    for (ThreadInfo& worker : mWorkers) worker.thread.join();
}

void ThreadManager::ThreadInfo::run() {
    platform::raiseThreadPriority(); // the main thread stands still while it waits for us
    while (true) {
        started.acquire();
        if (state == quit) return;
        state = running;
        try {
            task(*this);
        } catch (...) {
            error = std::current_exception();
        }
        state = finished;
        done.release();
    }
}

void ThreadManager::start(int index, ThreadInfo::Task task, void* context) {
    ThreadInfo& worker = mWorkers.at(index - 1);
    assert(worker.state == ThreadInfo::idle || worker.state == ThreadInfo::finished);
    worker.task = task;
    worker.context = context;
    worker.state = ThreadInfo::ready;
    worker.started.release();
}

void ThreadManager::wait(int index) {
    ThreadInfo& worker = mWorkers.at(index - 1);
    worker.done.acquire();
    if (worker.error) std::rethrow_exception(std::exchange(worker.error, nullptr));
}
