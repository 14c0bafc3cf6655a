#pragma once

#include "base/Ref.h"

#include <array>
#include <exception>
#include <memory>
#include <semaphore>
#include <thread>

// How many threads, the main thread among them, may share the wall phase of a layer: 1 to 8. Set and shown, but the
// phase runs on one thread all the same (see SceneLayer::moveObjects).
inline int usedThreadCount = 2;
void changeUsedThreadCount(int step);

// A line in "thread.log" beside the program; from any thread.
void threadLog(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Workers that lie still until the main thread hands them a task.
class ThreadManager : public cocos2d::Ref {
public:
    static constexpr int workerCount = 7;

    struct ThreadInfo {
        enum EnumState { idle = 0, ready = 1, running = 2, finished = 3, quit = 4 };
        using Task = void (*)(ThreadInfo&);

        EnumState state = idle; // belongs to the worker from start() to wait()
        int index = 0;          // 1 to 7; tells the task which share is its own
        Task task = nullptr;
        void* context = nullptr; // the task's, never looked at here

    private:
        friend class ThreadManager;
        void run();
        std::binary_semaphore started{0};
        std::binary_semaphore done{0};
        std::exception_ptr error;
        std::thread thread;
    };

    static ThreadManager* getInstance();
    static void purge(); // ends and joins the threads

    // Every started worker has to be waited for, which throws what its task has thrown.
    void start(int index, ThreadInfo::Task task, void* context);
    void wait(int index);

private:
    ThreadManager();
    ~ThreadManager() override;

    static ThreadManager* _threadManager;
    std::array<ThreadInfo, workerCount> mWorkers;
};
