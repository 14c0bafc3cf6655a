#pragma once

#include "base/Director.h"
#include "platform/GLView.h"
#include "platform/Platform.h"

#include <algorithm>
#include <condition_variable>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace cocos2d {

// Reads files in threads of its own and hands them over in later turns, in the order in which they were asked for. The
// threads touch nothing else.
template<class Content>
class BackgroundLoader : public std::enable_shared_from_this<BackgroundLoader<Content>> {
public:
    using Read = std::function<Content(const std::string& path)>;                  // called in any thread
    using Receive = std::function<void(const std::string& path, Content content)>; // called in the main thread
    using GetSize = size_t (*)(const Content& content);                            // in bytes

    BackgroundLoader(int threadCount, Read read, GetSize getSize, Receive receive)
        : mRead(std::move(read)), mGetSize(getSize), mReceive(std::move(receive)) {
        while (threadCount-- > 0) mThreads.emplace_back([this] { run(); });
    }
    ~BackgroundLoader() {
        {
            const std::lock_guard lock(mMutex);
            mEnding = true;
        }
        mChanged.notify_all();
        for (std::thread& thread : mThreads) thread.join();
    }

    void request(const std::string& path) {
        deliverInNextTurn();
        const std::lock_guard lock(mMutex);
        mRequests.push_back({path});
        mChanged.notify_all();
    }

    // For a caller that can't wait for a later turn: waits for a file that is being loaded and gives its content, or
    // nothing when the file isn't being loaded. Its Receive function is then called without content.
    std::optional<Content> take(const std::string& path) {
        std::unique_lock lock(mMutex);
        const auto request = std::find_if(mRequests.begin(), mRequests.end(), [&](const Request& other) {
            return other.state != taken && other.path == path;
        });
        if (request == mRequests.end()) return std::nullopt;
        if (request->state == waiting) read(*request, lock);
        mChanged.wait(lock, [&] { return request->state == ready; });
        return takeContent(*request);
    }

private:
    // Of files not handed over yet; above this, the threads wait.
    static constexpr size_t mostWaitingBytes = size_t(256) << 20;
    static constexpr double secondsPerTurn = 0.004; // for handing files over; more would make fades stutter

    enum State { waiting, reading, ready, taken };
    struct Request {
        std::string path;
        State state = waiting;
        Content content{};
        size_t size = 0;
    };

    void deliverInNextTurn() {
        if (std::exchange(mIsDeliveryDue, true)) return;
        Director::getInstance()->runOnMainThread([self = this->weak_from_this()] {
            if (const auto loader = self.lock()) loader->deliver();
        });
    }

    // Without a window the clock is virtual. The turn then waits for all files instead of taking only the finished
    // ones, so that a game goes the same way every time.
    void deliver() {
        mIsDeliveryDue = false;
        const bool takesAll = GLView::isHeadless();
        const double end = platform::clockSeconds() + secondsPerTurn;
        std::unique_lock lock(mMutex);
        while (!mRequests.empty()) {
            Request& first = mRequests.front();
            if (takesAll) mChanged.wait(lock, [&] { return first.state >= ready; });
            if (first.state < ready) break;
            const std::string path = first.path;
            Content content = takeContent(first);
            mRequests.pop_front();
            lock.unlock();
            mReceive(path, std::move(content));
            lock.lock();
            if (!takesAll && platform::clockSeconds() >= end) break;
        }
        if (!mRequests.empty()) deliverInNextTurn();
    }

    Content takeContent(Request& request) {
        mWaitingBytes -= std::exchange(request.size, 0);
        request.state = taken;
        mChanged.notify_all();
        return std::exchange(request.content, {});
    }

    void read(Request& request, std::unique_lock<std::mutex>& lock) {
        request.state = reading;
        lock.unlock();
        Content content = mRead(request.path);
        const size_t size = mGetSize(content);
        lock.lock();
        request.content = std::move(content);
        request.size = size;
        request.state = ready;
        mWaitingBytes += size;
        mChanged.notify_all();
    }

    void run() {
        std::unique_lock lock(mMutex);
        while (true) {
            auto next = mRequests.end();
            mChanged.wait(lock, [&] {
                next = std::find_if(mRequests.begin(), mRequests.end(),
                                    [](const Request& request) { return request.state == waiting; });
                return mEnding || (next != mRequests.end() && mWaitingBytes < mostWaitingBytes);
            });
            if (mEnding) return;
            read(*next, lock);
        }
    }

    const Read mRead;
    const GetSize mGetSize;
    const Receive mReceive;
    bool mIsDeliveryDue = false; // for the main thread only

    std::mutex mMutex; // guards the members below
    std::condition_variable mChanged;
    std::list<Request> mRequests; // only the main thread adds and removes
    size_t mWaitingBytes = 0;
    bool mEnding = false;
    std::vector<std::thread> mThreads;
};

} // namespace cocos2d
