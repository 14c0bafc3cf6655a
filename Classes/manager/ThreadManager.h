#pragma once

#include "base/Ref.h"

#include <array>
#include <exception>
#include <functional>
#include <semaphore>
#include <thread>

// How many threads, the main thread among them, may share the wall phase of a large layer: 1 to 8.
inline int usedThreadCount = 2;
// So many objects must move in a layer before threads share their wall steps. With fewer, waking them and moving the
// objects' memory from core to core costs more than it saves.
inline size_t worthwhileCrowd = 8000;
void changeUsedThreadCount(int step);

// A line in "thread.log" beside the program; from any thread.
void threadLog(const char* format, ...) __attribute__((format(printf, 1, 2)));

// Workers that help the main thread. Each starts with its first work and then lies still until there is more.
class ThreadManager : public cocos2d::Ref {
public:
    static constexpr int workerCount = 7;

    static ThreadManager* getInstance();
    static void purge(); // ends and joins the threads

    // Calls the function on all threads in use at the same time, this one among them: it takes one piece after the
    // other until none is left. Returns, or throws what it has thrown, when nobody is at work any more.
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
    const std::function<void()>* mWork = nullptr; // null: the threads end
    std::array<Worker, workerCount> mWorkers;
};
