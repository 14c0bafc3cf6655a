#include "audio/Sound.h"

#include "platform/Platform.h"

#include <cmath>
#include <cstdlib>
#include <sndfile.h>
#include <vorbis/vorbisfile.h>

namespace cocos2d::experimental {

namespace {

// The side on which each channel is heard (left, right, centre), by the number of channels. Ogg files have an order of
// their own.
constexpr const char* sidesOfChannels[] = {"", "C", "LR", "LRC", "LRLR", "LRCLR", "LRCCLR", "LRCCCLR", "LRCCLRLR"};
constexpr const char* sidesInOgg[] = {"", "C", "LR", "LCR", "LRLR", "LCRLR", "LCRLRC", "LCRLRCC", "LCRLRLRC"};

constexpr int64_t framesAtOnce = 4096;

int16_t toSample(float value) {
    return static_cast<int16_t>(std::lrint(std::clamp(value * 32768, -32768.0f, 32767.0f)));
}

// The mean of the channels that are heard on a side; channels in the centre count half.
float mix(const float* frame, const std::string& sides, char side) {
    float sum = 0, weights = 0;
    for (size_t i = 0; i < sides.size(); ++i) {
        const float weight = sides[i] == side ? 1 : sides[i] == 'C' ? 0.5f : 0;
        sum += weight * frame[i];
        weights += weight;
    }
    return sum / weights;
}

} // namespace

double SoundInfo::getPlace(double seconds, bool loops) const {
    if (!std::isfinite(seconds) || seconds <= 0 || length == 0) return 0;
    const double start = 1.0 * getLoopStart() / rate, end = 1.0 * getLoopEnd() / rate;
    if (!loops) return std::min(seconds, getSeconds());
    return seconds < end ? seconds : start + std::fmod(seconds - end, end - start);
}

// --- the file ---

int64_t SoundReader::Content::read(void* target, int64_t count) {
    count = std::clamp<int64_t>(count, 0, size - place);
    if (stream) {
        count = static_cast<int64_t>(std::fread(target, 1, count, stream.get()));
    } else {
        std::copy_n(bytes->data() + place, count, static_cast<uint8_t*>(target));
    }
    place += count;
    return count;
}

int64_t SoundReader::Content::seek(int64_t offset, int origin) {
    const int64_t target = offset + (origin == SEEK_SET ? 0 : origin == SEEK_CUR ? place : size);
    if (target < 0 || target > size) return -1;
    if (stream && target != place && std::fseek(stream.get(), target, SEEK_SET) != 0) return -1;
    return place = target;
}

bool SoundReader::openContent(const std::string& file, SoundBytes bytes) {
    mContent.bytes = std::move(bytes);
    if (!mContent.bytes) mContent.stream = FileUtils::getInstance()->open(file);
    if (mContent.stream) {
        std::fseek(mContent.stream.get(), 0, SEEK_END);
        mContent.size = std::ftell(mContent.stream.get());
        std::rewind(mContent.stream.get());
        return true;
    }
    if (!mContent.bytes) {
        auto content = std::make_shared<std::vector<uint8_t>>();
        ResizableBufferAdapter buffer(content.get());
        if (FileUtils::getInstance()->getContents(file, &buffer) != FileUtils::Status::OK) return false;
        mContent.bytes = std::move(content);
    }
    mContent.size = static_cast<int64_t>(mContent.bytes->size());
    return true;
}

std::unique_ptr<SoundReader> SoundReader::open(const std::string& file, SoundBytes bytes) {
    SF_VIRTUAL_IO access = {
        [](void* content) -> sf_count_t { return static_cast<Content*>(content)->size; },
        [](sf_count_t offset, int origin, void* content) -> sf_count_t {
            return static_cast<Content*>(content)->seek(offset, origin);
        },
        [](void* target, sf_count_t count, void* content) -> sf_count_t {
            return static_cast<Content*>(content)->read(target, count);
        },
        nullptr,
        [](void* content) -> sf_count_t { return static_cast<Content*>(content)->place; },
    };
    std::unique_ptr<SoundReader> reader(new SoundReader);
    if (!reader->openContent(file, std::move(bytes))) return nullptr;
    SF_INFO format{};
    reader->mFile = sf_open_virtual(&access, SFM_READ, &format, &reader->mContent);
    if (!reader->mFile || format.channels < 1 || format.channels >= std::ssize(sidesInOgg) || format.samplerate < 1) {
        return nullptr;
    }
    const bool isOgg = (format.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_OGG;
    reader->mSides = (isOgg ? sidesInOgg : sidesOfChannels)[format.channels];

    SoundInfo& info = reader->mInfo;
    info.channels = std::min(format.channels, 2);
    info.rate = format.samplerate;
    info.length = format.frames;
    if (info.length == SF_COUNT_MAX) { // the end of the file is missing, so nothing names its length
        info.length = std::max<int64_t>(0, sf_seek(reader->mFile, 0, SEEK_END));
        reader->seek(0);
    }
    isOgg ? reader->readCommentLoop() : reader->readSamplerLoop();
    return reader;
}

SoundReader::~SoundReader() {
    if (mFile) sf_close(mFile);
}

// The loop of a WAV file's sampler. Its end belongs to the loop.
void SoundReader::readSamplerLoop() {
    SF_INSTRUMENT instrument;
    if (sf_command(mFile, SFC_GET_INSTRUMENT, &instrument, sizeof instrument) != SF_TRUE || instrument.loop_count < 1) {
        return;
    }
    mInfo.loopStart = instrument.loops[0].start;
    mInfo.loopLength = instrument.loops[0].end - instrument.loops[0].start;
}

// The loop that the comments LOOPSTART and LOOPLENGTH of an Ogg Vorbis file name.
void SoundReader::readCommentLoop() {
    const ov_callbacks callbacks = {[](void* target, size_t size, size_t count, void* content) -> size_t {
                                        return static_cast<Content*>(content)->read(target, size * count) / size;
                                    },
                                    nullptr, nullptr, nullptr}; // not needed for reading the beginning
    const int64_t place = mContent.place;
    mContent.seek(0, SEEK_SET);
    OggVorbis_File file;
    if (ov_test_callbacks(&mContent, &file, nullptr, 0, callbacks) == 0) {
        vorbis_comment* comments = ov_comment(&file, -1);
        const char* start = vorbis_comment_query(comments, "LOOPSTART", 0);
        const char* length = vorbis_comment_query(comments, "LOOPLENGTH", 0);
        if (start && length) {
            mInfo.loopStart = static_cast<uint32_t>(std::strtoul(start, nullptr, 10));
            mInfo.loopLength = static_cast<uint32_t>(std::strtoul(length, nullptr, 10));
        }
    }
    ov_clear(&file);
    mContent.seek(place, SEEK_SET);
}

// --- samples ---

// All samples are read as fractions. Asked for whole numbers, the library turns samples stored as fractions into 0.
int64_t SoundReader::read(int16_t* samples, int64_t frames) {
    const size_t channels = mSides.size();
    mSamples.resize(framesAtOnce * channels);
    int64_t done = 0;
    while (done < frames) {
        const int64_t count = sf_readf_float(mFile, mSamples.data(), std::min(frames - done, framesAtOnce));
        if (count <= 0) break;
        if (channels <= 2) {
            samples = std::transform(mSamples.begin(), mSamples.begin() + count * channels, samples, toSample);
        } else {
            for (int64_t i = 0; i < count; ++i) {
                for (const char side : {'L', 'R'}) *samples++ = toSample(mix(&mSamples[i * channels], mSides, side));
            }
        }
        done += count;
    }
    return done;
}

void SoundReader::seek(int64_t frame) { sf_seek(mFile, std::clamp<int64_t>(frame, 0, mInfo.length), SEEK_SET); }

std::shared_ptr<const Sound> Sound::load(const std::string& file, bool decode) {
    const std::unique_ptr<SoundReader> reader = SoundReader::open(file);
    if (!reader) {
        log("The sound %s is missing or damaged.", file.c_str());
        return nullptr;
    }
    auto sound = std::make_shared<Sound>();
    sound->file = file;
    sound->info = reader->getInfo();
    if (!decode) return sound;
    if (sound->isLong()) {
        sound->bytes = reader->getBytes();
    } else {
        sound->samples.resize(sound->info.length * sound->info.channels);
        sound->info.length = reader->read(sound->samples.data(), sound->info.length);
        sound->samples.resize(sound->info.length * sound->info.channels);
    }
    return sound;
}

} // namespace cocos2d::experimental
