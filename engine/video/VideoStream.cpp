#include "video/VideoStream.h"

#include "files/FileUtils.h"
#include "platform/GLView.h"
#include "platform/Platform.h"
#include "video/RepeatedSound.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <future>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>
#include <vlc/vlc.h>

using namespace std::chrono_literals;

namespace cocos2d {

namespace {

constexpr int maxSide = 8192; // of a picture, in texels; each movie holds three pictures

// Shared by all movies and never closed, because starting the library takes longer than opening a file.
libvlc_instance_t* getLibrary() {
    static libvlc_instance_t* library = [] {
        const char* const options[] = {"--quiet", "--no-video-title-show"};
        return libvlc_new(std::size(options), options);
    }();
    return library;
}

libvlc_media_t* openMedia(const std::string& path) { return libvlc_media_new_path(getLibrary(), path.c_str()); }

// A movie that repeats, joined to one long file that holds the movie many times. When the library itself starts a file
// again, the pause is seen and heard.
class RepeatedFile {
public:
    explicit RepeatedFile(const std::string& path) : mFile(FileUtils::getInstance()->open(path)) {
        if (!mList) return;
        const std::string place = platform::pathOfOpenFile(mFile.get());
        std::string list = "ffconcat version 1.0\n";
        // Only the name without the folder, because the library refuses files of other folders than the list's own.
        for (int i = 0; i < 5000; ++i) list += "file " + place.substr(place.rfind('/') + 1) + '\n';
        std::fputs(list.c_str(), mList.get());
        std::fflush(mList.get());
    }

    // Ogg files can't be joined: the library would show none of their pictures.
    static bool canRepeat(const std::string& path) {
        const FileUtils::Stream file = FileUtils::getInstance()->open(path);
        char start[4];
        return file && std::fread(start, sizeof start, 1, file.get()) == 1 && std::memcmp(start, "OggS", 4) != 0;
    }

    libvlc_media_t* openMedia() const {
        libvlc_media_t* media = cocos2d::openMedia(platform::pathOfOpenFile(mList.get()));
        for (const char* option : {"demux=avformat", "avformat-format=concat"}) {
            if (media) libvlc_media_add_option(media, option);
        }
        return media;
    }

private:
    const FileUtils::Stream mFile, mList{std::tmpfile(), std::fclose};
};

// A player with its file. It has three pictures: one is being decoded, one is ready, one belongs to the caller. So
// neither thread waits for the other.
class Player {
public:
    Player(const std::string& path, int width, int height, bool loops) {
        if (loops) mRepeatedFile.emplace(path);
        libvlc_media_t* media = loops ? mRepeatedFile->openMedia() : openMedia(path);
        if (!media) return;
        mPlayer = libvlc_media_player_new_from_media(media);
        libvlc_media_release(media);
        if (!mPlayer) return;
        if (loops) mRepeatedSound.emplace().attachTo(mPlayer);
        for (Pixels* picture : {&mDecoding, &mReady, &mTaken}) {
            *picture = std::make_unique_for_overwrite<uint8_t[]>(static_cast<size_t>(width) * height * 4);
        }
        libvlc_video_set_callbacks(mPlayer, lock, unlock, nullptr, this);
        libvlc_video_set_format(mPlayer, "RGBA", width, height, width * 4);
        libvlc_event_manager_t* events = libvlc_media_player_event_manager(mPlayer);
        for (const int event : {libvlc_MediaPlayerEndReached, libvlc_MediaPlayerEncounteredError}) {
            libvlc_event_attach(events, event, set, &mHasEnded);
        }
    }
    ~Player() {
        if (!mPlayer) return;
        libvlc_media_player_stop(mPlayer); // waits for the player's threads
        libvlc_media_player_release(mPlayer);
    }

    void play() {
        if (!mPlayer || libvlc_media_player_play(mPlayer) != 0) mHasEnded = true;
    }
    void setPaused(bool paused) { libvlc_media_player_set_pause(mPlayer, paused); }
    void setVolume(int percent) {
        if (mRepeatedSound) {
            mRepeatedSound->setVolume(static_cast<float>(percent) / 100);
        } else { // the library raises its percent to the third power
            libvlc_audio_set_volume(mPlayer, static_cast<int>(std::lround(100 * std::cbrt(percent / 100.0))));
        }
    }
    bool isUsable() const { return mPlayer; }
    bool hasEnded() const { return mHasEnded; }
    bool hasShownPictures() const { return mHasShownPictures; }

    const uint8_t* takePicture() {
        const std::lock_guard guard(mMutex);
        if (!std::exchange(mIsNew, false)) return nullptr;
        std::swap(mReady, mTaken);
        return mTaken.get();
    }

private:
    using Pixels = std::unique_ptr<uint8_t[]>;

    static void* lock(void* self, void** planes) {
        planes[0] = static_cast<Player*>(self)->mDecoding.get();
        return nullptr;
    }
    static void unlock(void* self, void*, void* const*) {
        auto* player = static_cast<Player*>(self);
        const std::lock_guard guard(player->mMutex);
        std::swap(player->mDecoding, player->mReady);
        player->mIsNew = player->mHasShownPictures = true;
    }
    static void set(const libvlc_event_t*, void* flag) { *static_cast<std::atomic<bool>*>(flag) = true; }

    std::optional<RepeatedFile> mRepeatedFile;
    std::optional<RepeatedSound> mRepeatedSound;
    libvlc_media_player_t* mPlayer = nullptr;
    std::mutex mMutex; // guards mReady and mTaken
    Pixels mDecoding, mReady, mTaken;
    bool mIsNew = false;
    std::atomic<bool> mHasShownPictures = false, mHasEnded = false;
};

// Ends a player in another thread, because that takes longer than a turn. Only the end of the program waits for it.
void endLater(std::unique_ptr<Player> player) {
    static std::vector<std::future<void>> ending;
    std::erase_if(ending, [](const std::future<void>& end) { return end.wait_for(0s) == std::future_status::ready; });
    ending.push_back(std::async([player = std::move(player)]() mutable { player = nullptr; }));
}

class SeenMovie final : public VideoStream {
public:
    SeenMovie(std::string path, int width, int height, bool loops)
        : mPath(std::move(path)), mWidth(width), mHeight(height), mLoops(loops),
          mIsLongFile(loops && RepeatedFile::canRepeat(mPath)), mPlayer(makePlayer()) {}
    ~SeenMovie() override { endLater(std::move(mPlayer)); }
    bool isUsable() const { return mPlayer->isUsable(); }

    void play() override { mPlayer->play(); }
    void setPaused(bool paused) override { mPlayer->setPaused(paused); }
    void setVolume(int percent) override {
        mVolume = percent;
        mPlayer->setVolume(percent);
    }

    void advance(float) override { // even the long file ends after some hours
        if (!mPlayer->hasEnded() || !beginsAgain()) return;
        endLater(std::exchange(mPlayer, makePlayer()));
        mPlayer->setVolume(mVolume);
        mPlayer->play();
    }

    const uint8_t* takePicture() override { return mPlayer->takePicture(); }
    bool hasEnded() const override { return mPlayer->hasEnded() && !beginsAgain(); }

private:
    bool beginsAgain() const { return mLoops && mPlayer->hasShownPictures(); }
    std::unique_ptr<Player> makePlayer() const { return std::make_unique<Player>(mPath, mWidth, mHeight, mIsLongFile); }

    const std::string mPath;
    const int mWidth, mHeight;
    const bool mLoops, mIsLongFile;
    int mVolume = 100;
    std::unique_ptr<Player> mPlayer;
};

// A movie without pictures and sound. It only knows its length.
class UnseenMovie final : public VideoStream {
public:
    UnseenMovie(const std::string& path, bool loops) : mLoops(loops) {
        libvlc_media_t* media = openMedia(path);
        if (!media) return;
        if (libvlc_media_parse_with_options(media, libvlc_media_parse_local, -1) == 0) {
            while (libvlc_media_get_parsed_status(media) == 0) platform::sleepSeconds(0.001);
            mSecondsLeft = static_cast<double>(libvlc_media_get_duration(media)) / 1000;
        }
        libvlc_media_release(media);
    }

    void play() override {}
    void setPaused(bool) override {}
    void setVolume(int) override {}
    void advance(float seconds) override {
        if (!mLoops) mSecondsLeft -= seconds;
    }
    const uint8_t* takePicture() override { return nullptr; }
    bool hasEnded() const override { return mSecondsLeft <= 0; }

private:
    const bool mLoops;
    double mSecondsLeft = 0;
};

} // namespace

void VideoStream::prepare() {
    static const std::future<void> start = std::async(std::launch::async, [] { getLibrary(); });
}

std::unique_ptr<VideoStream> VideoStream::open(const std::string& file, int width, int height, bool loop) {
    if (!FileUtils::getInstance()->isFileExist(file)) {
        log("The movie %s does not exist.", file.c_str());
        return nullptr;
    }
    const std::string path = FileUtils::getInstance()->fullPathForFilename(file);
    if (width < 1 || height < 1 || width > maxSide || height > maxSide || !getLibrary()) return nullptr;
    if (GLView::isHeadless()) return std::make_unique<UnseenMovie>(path, loop);
    auto movie = std::make_unique<SeenMovie>(path, width, height, loop);
    return movie->isUsable() ? std::move(movie) : nullptr;
}

} // namespace cocos2d
