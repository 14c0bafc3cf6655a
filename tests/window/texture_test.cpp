#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__) // sanitizers hold freed memory back
#include "render/Image.h"
#include "window/Window.h"

#include <gtest/gtest.h>
#include <stb/stb_image_write.h>
#include <sys/resource.h>
#include <thread>

using namespace cocos2d;

namespace {

long pagesNewToThisThread() {
    rusage usage;
    getrusage(RUSAGE_THREAD, &usage);
    return usage.ru_minflt;
}

} // namespace

// A software rasteriser fills each new texture at once. In memory that is new to the program, every large picture of a
// scene change took several frames. Only the first picture may still do so.
TEST(Texture, reusesTheMemoryOfAPictureFromAnotherThread) {
    constexpr int side = 2048, count = 6, pagesOfOne = side * side * 4 / 4096;
    openWindow();
    std::string file;
    const auto append = [](void* target, void* data, int size) {
        static_cast<std::string*>(target)->append(static_cast<char*>(data), size);
    };
    const std::vector<uint8_t> texels(size_t(side) * side * 4, 255);
    stbi_write_png_to_func(append, &file, side, side, 4, texels.data(), 0);
    std::vector<RefPtr<Image>> images;
    std::thread([&] {
        for (int i = 0; i < count; ++i) {
            images.push_back(RefPtr<Image>::adopt(new Image));
            images[i]->initWithImageData(reinterpret_cast<const uint8_t*>(file.data()), file.size());
        }
    }).join();
    const long pages = pagesNewToThisThread();
    std::vector<RefPtr<Texture2D>> textures;
    for (RefPtr<Image>& image : images) {
        textures.push_back(RefPtr<Texture2D>::adopt(new Texture2D));
        ASSERT_TRUE(textures.back()->initWithImage(image));
        image = nullptr;
    }
    EXPECT_LT(pagesNewToThisThread() - pages, 2 * pagesOfOne);
}
#endif
