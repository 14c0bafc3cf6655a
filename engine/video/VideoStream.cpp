#include "video/VideoStream.h"

#include "files/FileUtils.h"
#include "platform/Platform.h"

#include <atomic>
#include <chrono>
#include <future>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>
#include <vlc/vlc.h>

using namespace std::chrono_literals;

namespace cocos2d {

namespace {

constexpr int maxSide = 8192; // of a picture; its memory is taken three times

// Shared by all movies, and kept: starting it takes longer than opening a file.
libvlc_instance_t* getLibrary() {
    static libvlc_instance_t* library = [] {
        const char* const options[] = {"--quiet", "--no-video-title-show"};
        return libvlc_new(std::size(options), options);
    }();
    return library;
}

} // namespace

// Three pictures: one is being decoded, one is ready, one belongs to the caller. So nobody waits for anybody.
struct VideoStream::Decoder {
    using Pixels = std::unique_ptr<uint8_t[]>;

    ~Decoder() {
        if (!player) return;
        libvlc_media_player_stop(player); // waits for its threads
        libvlc_media_player_release(player);
    }

    libvlc_media_player_t* player = nullptr;
    std::mutex mutex;
    Pixels decoding, ready, taken;
    bool isNew = false;
    std::atomic<bool> ended = false;

    static void* lock(void* self, void** planes) {
        planes[0] = static_cast<Decoder*>(self)->decoding.get();
        return nullptr;
    }
    static void unlock(void* self, void*, void* const*) {
        auto* decoder = static_cast<Decoder*>(self);
        const std::lock_guard guard(decoder->mutex);
        std::swap(decoder->decoding, decoder->ready);
        decoder->isNew = true;
    }
    static void end(const libvlc_event_t*, void* self) { static_cast<Decoder*>(self)->ended = true; }
};

void VideoStream::prepare() {
    static const std::future<void> start = std::async(std::launch::async, [] { getLibrary(); });
}

VideoStream::VideoStream(std::unique_ptr<Decoder> decoder) : mDecoder(std::move(decoder)) {}

std::unique_ptr<VideoStream> VideoStream::open(const std::string& file, int width, int height, bool loop) {
    if (!FileUtils::getInstance()->isFileExist(file)) {
        log("The movie %s does not exist.", file.c_str());
        return nullptr;
    }
    const std::string path = FileUtils::getInstance()->fullPathForFilename(file);
    if (width < 1 || height < 1 || width > maxSide || height > maxSide || !getLibrary()) return nullptr;
    libvlc_media_t* media = libvlc_media_new_path(getLibrary(), path.c_str());
    if (!media) return nullptr;
    if (loop) libvlc_media_add_option(media, "input-repeat=65535"); // there is no number for "always"

    auto decoder = std::make_unique<Decoder>();
    for (auto* picture : {&decoder->decoding, &decoder->ready, &decoder->taken}) {
        *picture = std::make_unique_for_overwrite<uint8_t[]>(static_cast<size_t>(width) * height * 4);
    }
    decoder->player = libvlc_media_player_new_from_media(media);
    libvlc_media_release(media);
    if (!decoder->player) return nullptr;
    libvlc_video_set_callbacks(decoder->player, Decoder::lock, Decoder::unlock, nullptr, decoder.get());
    libvlc_video_set_format(decoder->player, "RGBA", width, height, width * 4);
    libvlc_event_manager_t* events = libvlc_media_player_event_manager(decoder->player);
    for (const int event : {libvlc_MediaPlayerEndReached, libvlc_MediaPlayerEncounteredError}) {
        libvlc_event_attach(events, event, Decoder::end, decoder.get());
    }
    return std::unique_ptr<VideoStream>(new VideoStream(std::move(decoder)));
}

// The end of a player takes longer than a turn of the game, which therefore doesn't wait for it. The program does.
VideoStream::~VideoStream() {
    static std::vector<std::future<void>> ending;
    std::erase_if(ending, [](const std::future<void>& end) { return end.wait_for(0s) == std::future_status::ready; });
    ending.push_back(std::async([decoder = std::move(mDecoder)]() mutable { decoder = nullptr; }));
}

void VideoStream::play() {
    mDecoder->ended = false;
    if (libvlc_media_player_play(mDecoder->player) != 0) mDecoder->ended = true;
}
void VideoStream::setPaused(bool paused) { libvlc_media_player_set_pause(mDecoder->player, paused); }
void VideoStream::setVolume(int percent) { libvlc_audio_set_volume(mDecoder->player, percent); }
bool VideoStream::hasEnded() const { return mDecoder->ended; }

const uint8_t* VideoStream::takePicture() {
    const std::lock_guard guard(mDecoder->mutex);
    if (!std::exchange(mDecoder->isNew, false)) return nullptr;
    std::swap(mDecoder->ready, mDecoder->taken);
    return mDecoder->taken.get();
}

} // namespace cocos2d
