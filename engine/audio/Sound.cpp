#include "audio/Sound.h"

#include "files/FileUtils.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <sndfile.h>
#include <vorbis/vorbisfile.h>

namespace cocos2d::experimental {

namespace {

using Cursor = SoundReader::Cursor;

// Beyond this many bytes, sounds that were not used for long give way: games hold hours of speech.
constexpr size_t greatestLibrary = 128 << 20;

// The loop of a WAV file's sampler. Its end belongs to the loop.
void readSamplerLoop(SNDFILE* file, SoundInfo* info) {
    SF_INSTRUMENT instrument;
    if (sf_command(file, SFC_GET_INSTRUMENT, &instrument, sizeof instrument) != SF_TRUE || instrument.loop_count < 1)
        return;
    info->loopStart = instrument.loops[0].start;
    info->loopLength = instrument.loops[0].end - instrument.loops[0].start;
}

// The loop that the comments LOOPSTART and LOOPLENGTH of an Ogg Vorbis file name.
void readCommentLoop(const SoundBytes& bytes, SoundInfo* info) {
    const ov_callbacks callbacks = {[](void* target, size_t size, size_t count, void* cursor) -> size_t {
                                        return static_cast<Cursor*>(cursor)->read(target, size * count) / size;
                                    },
                                    nullptr, nullptr, nullptr}; // only the beginning is read
    Cursor cursor{bytes};
    OggVorbis_File file;
    if (ov_test_callbacks(&cursor, &file, nullptr, 0, callbacks) == 0) {
        vorbis_comment* comments = ov_comment(&file, -1);
        const char* start = vorbis_comment_query(comments, "LOOPSTART", 0);
        const char* length = vorbis_comment_query(comments, "LOOPLENGTH", 0);
        if (start && length) {
            info->loopStart = static_cast<uint32_t>(std::strtoul(start, nullptr, 10));
            info->loopLength = static_cast<uint32_t>(std::strtoul(length, nullptr, 10));
        }
    }
    ov_clear(&file);
}

} // namespace

double SoundInfo::getPlace(double seconds, bool loops) const {
    if (!std::isfinite(seconds) || seconds <= 0 || length == 0) return 0;
    const double start = 1.0 * getLoopStart() / rate, end = 1.0 * getLoopEnd() / rate;
    if (!loops) return std::min(seconds, getSeconds());
    return seconds < end ? seconds : start + std::fmod(seconds - end, end - start);
}

int64_t Cursor::read(void* target, int64_t count) {
    count = std::clamp<int64_t>(count, 0, size() - place);
    std::copy_n(bytes->data() + place, count, static_cast<uint8_t*>(target));
    place += count;
    return count;
}

int64_t Cursor::seek(int64_t offset, int origin) {
    int64_t target = offset + (origin == SEEK_SET ? 0 : origin == SEEK_CUR ? place : size());
    if (target < 0 || target > size()) return -1;
    return place = target;
}

std::unique_ptr<SoundReader> SoundReader::open(SoundBytes bytes) {
    SF_VIRTUAL_IO access = {
        [](void* cursor) -> sf_count_t { return static_cast<Cursor*>(cursor)->size(); },
        [](sf_count_t offset, int origin, void* cursor) -> sf_count_t {
            return static_cast<Cursor*>(cursor)->seek(offset, origin);
        },
        [](void* target, sf_count_t count, void* cursor) -> sf_count_t {
            return static_cast<Cursor*>(cursor)->read(target, count);
        },
        nullptr,
        [](void* cursor) -> sf_count_t { return static_cast<Cursor*>(cursor)->place; },
    };
    std::unique_ptr<SoundReader> reader(new SoundReader);
    reader->mCursor.bytes = bytes;
    SF_INFO format{};
    reader->mFile = sf_open_virtual(&access, SFM_READ, &format, &reader->mCursor);
    if (!reader->mFile || format.channels < 1 || format.channels > 2 || format.samplerate < 1) return nullptr;
    sf_command(reader->mFile, SFC_SET_CLIPPING, nullptr, SF_TRUE);

    SoundInfo& info = reader->mInfo;
    info.channels = format.channels;
    info.rate = format.samplerate;
    info.length = format.frames;
    if (info.length == SF_COUNT_MAX) { // the end of the file is missing, so nothing names its length
        info.length = std::max<int64_t>(0, sf_seek(reader->mFile, 0, SEEK_END));
        reader->seek(0);
    }
    if ((format.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_OGG) {
        readCommentLoop(bytes, &info);
    } else {
        readSamplerLoop(reader->mFile, &info);
    }
    return reader;
}

SoundReader::~SoundReader() {
    if (mFile) sf_close(mFile);
}

int64_t SoundReader::read(int16_t* samples, int64_t frames) { return sf_readf_short(mFile, samples, frames); }
void SoundReader::seek(int64_t frame) { sf_seek(mFile, std::clamp<int64_t>(frame, 0, mInfo.length), SEEK_SET); }

std::shared_ptr<const Sound> Sound::load(const std::string& file, bool decode) {
    auto bytes = std::make_shared<std::vector<uint8_t>>();
    ResizableBufferAdapter<std::vector<uint8_t>> buffer(bytes.get());
    std::unique_ptr<SoundReader> reader;
    if (FileUtils::getInstance()->getContents(file, &buffer) == FileUtils::Status::OK)
        reader = SoundReader::open(bytes);
    if (!reader) {
        log("The sound %s is missing or damaged.", file.c_str());
        return nullptr;
    }
    auto sound = std::make_shared<Sound>();
    sound->info = reader->getInfo();
    if (!decode) return sound;
    if (sound->info.getSeconds() > longestDecoded) {
        sound->bytes = bytes;
    } else {
        sound->samples.resize(sound->info.length * sound->info.channels);
        sound->info.length = reader->read(sound->samples.data(), sound->info.length);
        sound->samples.resize(sound->info.length * sound->info.channels);
    }
    return sound;
}

std::shared_ptr<const Sound> SoundLibrary::get(const std::string& file) {
    auto entry = mEntries.find(file);
    if (entry != mEntries.end()) {
        entry->second.lastUse = ++mUses;
        return entry->second.sound;
    }
    std::shared_ptr<const Sound> sound = Sound::load(file, mDecodes);
    add(file, sound);
    return sound;
}

void SoundLibrary::add(const std::string& file, std::shared_ptr<const Sound> sound) {
    auto [entry, isNew] = mEntries.try_emplace(file);
    if (!isNew) mSize -= entry->second.getSize();
    entry->second = {std::move(sound), ++mUses};
    mSize += entry->second.getSize();
    while (mSize > greatestLibrary && mEntries.size() > 1) {
        auto oldest = std::min_element(mEntries.begin(), mEntries.end(), [](const auto& a, const auto& b) {
            return a.second.lastUse < b.second.lastUse;
        });
        mSize -= oldest->second.getSize();
        mEntries.erase(oldest);
    }
}

void SoundLibrary::clear() {
    mEntries.clear();
    mSize = 0;
}

} // namespace cocos2d::experimental
