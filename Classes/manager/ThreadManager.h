#pragma once

#include "base/Ref.h"

#include <array>
#include <exception>
#include <functional>
#include <semaphore>
#include <thread>

// The number of threads, with the main thread, that may share the wall phase of a large layer: 1 to 8.
inline int usedThreadCount = 2;
// Threads share the wall steps of a layer when at least this number of objects move in it. With fewer objects, waking
// the threads and moving memory between cores costs more than it saves.
inline size_t worthwhileCrowd = 8000;
void changeUsedThreadCount(int step);

// Writes a line to "thread.log" beside the program. Any thread may call it.
void threadLog(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Threads that help the main thread. Each starts with its first work and then sleeps until there is more.
class ThreadManager : public cocos2d::Ref {
public:
    static constexpr int workerCount = 7;

    static ThreadManager* getInstance();
    static void purge(); // ends and joins the threads

    // Calls the function on all used threads at the same time, including this one. The function handles one piece of
    // work after the other until none is left. share() returns when all threads have finished, and throws again what
    // the function has thrown on this thread.
    void share(const std::function<void()>& work);

private:
    struct Worker {
        std::binary_semaphore started{0};
        std::binary_semaphore done{0};
        std::exception_ptr error;
        std::thread thread;
    };

    ThreadManager() = default;
    ~ThreadManager() override;
    void run(Worker& worker);

    static ThreadManager* _threadManager;
    const std::function<void()>* mWork = nullptr; // null ends the threads
    std::array<Worker, workerCount> mWorkers;
};
