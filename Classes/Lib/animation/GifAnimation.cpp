#include "Lib/animation/GifAnimation.h"

#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "render/GifReader.h"
#include "render/Texture2D.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <unordered_map>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int ticksPerHundredth = 3;
constexpr int delayWithoutAny = 10; // hundredths of a second, for a picture without delay
constexpr int longest = 1 << 30;    // ticks, more or less; later pictures are shown in no time
constexpr size_t mostBytes = size_t(512) << 20;

} // namespace

struct GifAnimation::Picture {
    std::vector<uint8_t> pixels;
    Bitmap bitmap;
    int firstTick, endTick;
    mutable RefPtr<Texture2D> texture;
};

bool GifAnimation::isGifFile(const char* path) {
    return path && (std::strstr(path, ".gif") || std::strstr(path, ".GIF"));
}

GifAnimation::GifAnimation(std::shared_ptr<const Pictures> pictures) : mPictures(std::move(pictures)) {}
GifAnimation::~GifAnimation() = default;

GifAnimation* GifAnimation::create(const std::string& path) {
    static std::unordered_map<std::string, std::weak_ptr<const Pictures>> files;
    std::shared_ptr<const Pictures> pictures = files[path].lock();
    if (!pictures) {
        pictures = std::make_shared<const Pictures>(decode(path));
        files[path] = pictures;
    }
    if (pictures->empty()) {
        logOnce("The animation " + path + " can't be read.");
        return nullptr;
    }
    auto* animation = new GifAnimation(std::move(pictures));
    return autoreleaseIf(true, animation);
}

// Every picture is a copy of the canvas after its image was drawn. Then the canvas is made ready for the next image.
GifAnimation::Pictures GifAnimation::decode(const std::string& path) {
    const Data file = FileUtils::getInstance()->getDataFromFile(path);
    GifReader reader({file.getBytes(), file.getSize()});
    const int width = reader.getWidth(), height = reader.getHeight();
    if (width < 1 || height < 1 || size_t(width) * height * 4 > mostBytes) return {};

    Pictures pictures;
    std::vector<uint8_t> canvas(size_t(width) * height * 4);
    std::vector<uint8_t> before = canvas;
    GifReader::Frame frame;
    int tick = 0;
    while (reader.readFrame(canvas.data(), &frame)) {
        if ((pictures.size() + 1) * canvas.size() > mostBytes) return {};
        const int delay = frame.delay > 0 ? frame.delay : delayWithoutAny;
        const int end = std::min(tick, longest) + delay * ticksPerHundredth;
        Picture& picture = pictures.emplace_back(Picture{canvas, {}, tick, end, nullptr});
        picture.bitmap = {picture.pixels.data(), canvas.size(), width, height};
        tick = end;

        for (int y = frame.y; y < frame.y + frame.height; ++y) {
            uint8_t* row = &canvas[(size_t(y) * width + frame.x) * 4];
            if (frame.disposal == 2) std::fill_n(row, frame.width * 4, 0);
            if (frame.disposal == 3) std::copy_n(&before[(size_t(y) * width + frame.x) * 4], frame.width * 4, row);
        }
        before = canvas;
    }
    return pictures;
}

// --- time ---

int GifAnimation::getFrameCount() const { return static_cast<int>(mPictures->size()); }
int GifAnimation::getLength() const { return mPictures->back().endTick; }

int GifAnimation::getFirstTick(int index) const {
    return (*mPictures)[std::clamp(index, 0, getFrameCount() - 1)].firstTick;
}

int GifAnimation::getFrameAt(int tick) const {
    const auto next = std::partition_point(mPictures->begin(), mPictures->end() - 1,
                                           [tick](const Picture& picture) { return picture.endTick <= tick; });
    return static_cast<int>(next - mPictures->begin());
}

void GifAnimation::play(int start) {
    mCurrent = std::clamp(start, 0, getFrameCount() - 1);
    mShownFor = 0;
}

bool GifAnimation::update(float dt) {
    const int shown = mCurrent;
    const double tick = std::fmod(getFirstTick(mCurrent) + mShownFor + std::max(dt, 0.0f) * 300.0, getLength());
    mCurrent = getFrameAt(static_cast<int>(tick));
    mShownFor = tick - getFirstTick(mCurrent);
    return mCurrent != shown;
}

// --- pictures ---

const GifAnimation::Bitmap* GifAnimation::getBitmap(int index) const {
    return index >= 0 && index < getFrameCount() ? &(*mPictures)[index].bitmap : nullptr;
}

Texture2D* GifAnimation::getTexture(int index) const {
    const Picture& picture = (*mPictures)[index];
    if (!picture.texture) {
        const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
        const Bitmap& bitmap = picture.bitmap;
        texture->initWithData(bitmap.data, bitmap.length, Texture2D::PixelFormat::RGBA8888, bitmap.width, bitmap.height,
                              Size(bitmap.width, bitmap.height));
        texture->setAliasTexParameters();
        picture.texture = texture;
    }
    return picture.texture;
}

} // namespace norv
