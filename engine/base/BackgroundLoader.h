#pragma once

#include "base/Director.h"
#include "platform/GLView.h"
#include "platform/Platform.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <utility>

namespace cocos2d {

// Reads files in a thread of its own, which touches nothing else, and hands them over in later turns.
template<class Content>
class BackgroundLoader : public std::enable_shared_from_this<BackgroundLoader<Content>> {
public:
    using Read = std::function<Content(const std::string& path)>;                  // in the thread
    using Receive = std::function<void(const std::string& path, Content content)>; // in the main thread
    using GetSize = size_t (*)(const Content& content);                            // bytes

    BackgroundLoader(Read read, GetSize getSize, Receive receive)
        : mRead(std::move(read)), mGetSize(getSize), mReceive(std::move(receive)), mThread([this] { run(); }) {}
    ~BackgroundLoader() {
        {
            const std::lock_guard lock(mMutex);
            mEnding = true;
        }
        mChanged.notify_all();
        mThread.join();
    }

    void request(const std::string& path) {
        ++mOpenRequests;
        deliverInNextTurn();
        const std::lock_guard lock(mMutex);
        mPaths.push_back(path);
        mChanged.notify_all();
    }

private:
    static constexpr size_t mostWaitingBytes = size_t(256) << 20; // of results; then the thread waits, too
    static constexpr double secondsPerTurn = 0.004;               // for receiving; more would make fades stutter

    struct Result {
        std::string path;
        Content content;
        size_t size = 0;
    };

    void deliverInNextTurn() {
        if (std::exchange(mIsDeliveryDue, true)) return;
        Director::getInstance()->runOnMainThread([self = this->weak_from_this()] {
            if (const auto loader = self.lock()) loader->deliver();
        });
    }

    // Without a window the clock is virtual. So that a game goes the same way every time, the turn then waits for all
    // files instead of taking those that happen to be ready.
    void deliver() {
        mIsDeliveryDue = false;
        const bool takesAll = GLView::isHeadless();
        const double end = platform::clockSeconds() + secondsPerTurn;
        Result result;
        while (mOpenRequests > 0 && takeResult(takesAll, &result)) {
            --mOpenRequests;
            mReceive(result.path, std::move(result.content));
            if (!takesAll && platform::clockSeconds() >= end) break;
        }
        if (mOpenRequests > 0) deliverInNextTurn();
    }

    bool takeResult(bool wait, Result* result) {
        std::unique_lock lock(mMutex);
        if (wait) mChanged.wait(lock, [this] { return !mResults.empty(); });
        if (mResults.empty()) return false;
        *result = std::move(mResults.front());
        mResults.pop_front();
        mWaitingBytes -= result->size;
        mChanged.notify_all();
        return true;
    }

    void run() {
        std::unique_lock lock(mMutex);
        while (true) {
            mChanged.wait(lock, [this] { return mEnding || (!mPaths.empty() && mWaitingBytes < mostWaitingBytes); });
            if (mEnding) return;
            const std::string path = std::move(mPaths.front());
            mPaths.pop_front();
            lock.unlock();
            Content content = mRead(path);
            const size_t size = mGetSize(content);
            lock.lock();
            mWaitingBytes += size;
            mResults.push_back({path, std::move(content), size});
            mChanged.notify_all();
        }
    }

    const Read mRead;
    const GetSize mGetSize;
    const Receive mReceive;

    // The main thread's.
    int mOpenRequests = 0;
    bool mIsDeliveryDue = false;

    std::mutex mMutex; // guards what follows
    std::condition_variable mChanged;
    std::deque<std::string> mPaths;
    std::deque<Result> mResults;
    size_t mWaitingBytes = 0;
    bool mEnding = false;
    std::thread mThread; // last: it uses all of the above
};

} // namespace cocos2d
