#include "render/PictureFormats.h"

#include "render/GifReader.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio> // jpeglib.h needs it
#include <cstring>
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>
#include <string_view>

namespace cocos2d {

namespace {

// The PNG and JPEG libraries leave by longjmp when a file is damaged, which runs no destructors. So the functions below
// create no objects with destructors between setjmp and the end of decoding. Everything lives in the objects that they
// are given.

using Bytes = std::span<const uint8_t>;

bool takeSize(int64_t width, int64_t height, Picture* picture) {
    if (width < 1 || height < 1 || width > maxPictureSide || height > maxPictureSide) return false;
    picture->width = static_cast<int>(width);
    picture->height = static_cast<int>(height);
    return true;
}

uint8_t* makeRoom(Picture* picture) {
    // A software rasteriser needs a little more memory for the same picture. With this reserve, the next texture fits
    // into the memory that this picture leaves.
    picture->pixels.reserve(size_t(picture->width) * picture->height * 4 + 4096);
    picture->pixels.assign(size_t(picture->width) * picture->height * 4, 0);
    return picture->pixels.data();
}

size_t readNext(Bytes* file, void* target, size_t size) {
    size = std::min(size, file->size());
    std::memcpy(target, file->data(), size);
    *file = file->subspan(size);
    return size;
}

void readPngBytes(png_structp png, png_bytep target, size_t size) {
    if (readNext(static_cast<Bytes*>(png_get_io_ptr(png)), target, size) != size) png_error(png, "cut off");
}

bool decodePng(png_structp png, png_infop info, bool wantsPixels, Picture* picture) {
    if (setjmp(png_jmpbuf(png))) return false;
    png_read_info(png, info);
    if (!takeSize(png_get_image_width(png, info), png_get_image_height(png, info), picture)) return false;
    if (!wantsPixels) return true;

    png_set_expand(png); // palettes, few bits a texel, transparent colours
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
    const int passes = png_set_interlace_handling(png);
    png_read_update_info(png, info);
    uint8_t* pixels = makeRoom(picture);
    for (int pass = 0; pass < passes; ++pass) {
        for (int y = 0; y < picture->height; ++y) {
            png_read_row(png, pixels + size_t(y) * picture->width * 4, nullptr);
        }
    }
    png_read_end(png, nullptr);
    return true;
}

bool readPng(Bytes file, bool wantsPixels, Picture* picture) {
    const auto onError = [](png_structp png, png_const_charp) { png_longjmp(png, 1); };
    const auto onWarning = [](png_structp, png_const_charp) {};
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, onError, onWarning);
    png_infop info = png_create_info_struct(png);
    png_set_read_fn(png, &file, readPngBytes);
    const bool complete = decodePng(png, info, wantsPixels, picture);
    png_destroy_read_struct(&png, &info, nullptr);
    return complete;
}

struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf leave;
    bool isCut;
};

// The row holds cyan, magenta, yellow and black: the light that each ink lets through, or the amount of ink.
void showInks(uint8_t* row, int width, bool isAmount) {
    for (uint8_t* texel = row; texel != row + size_t(width) * 4; texel += 4) {
        for (int i = 0; i < 4; ++i) texel[i] = isAmount ? 255 - texel[i] : texel[i];
        for (int i = 0; i < 3; ++i) texel[i] = texel[i] * texel[3] / 255;
        texel[3] = 255;
    }
}

bool decodeJpeg(jpeg_decompress_struct* jpeg, JpegErrors* errors, Bytes file, bool wantsPixels, Picture* picture) {
    if (setjmp(errors->leave)) return false;
    jpeg_create_decompress(jpeg);
    jpeg_mem_src(jpeg, file.data(), file.size());
    jpeg_read_header(jpeg, true);
    if (!takeSize(jpeg->image_width, jpeg->image_height, picture)) return false;
    if (!wantsPixels) return true;

    const bool isForPrint = jpeg->num_components == 4;
    jpeg->out_color_space = isForPrint ? JCS_CMYK : JCS_EXT_RGBA;
    jpeg_start_decompress(jpeg);
    uint8_t* pixels = makeRoom(picture);
    while (jpeg->output_scanline < jpeg->output_height) {
        uint8_t* row = pixels + size_t(jpeg->output_scanline) * picture->width * 4;
        jpeg_read_scanlines(jpeg, &row, 1);
        if (isForPrint) showInks(row, picture->width, !jpeg->saw_Adobe_marker);
    }
    jpeg_finish_decompress(jpeg);
    return !errors->isCut;
}

bool readJpeg(Bytes file, bool wantsPixels, Picture* picture) {
    jpeg_decompress_struct jpeg = {};
    JpegErrors errors = {};
    jpeg.err = jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr jpeg) { std::longjmp(static_cast<JpegErrors*>(jpeg->err)->leave, 1); };
    // The library fills missing parts with grey and only warns. Its other warnings are about harmless flaws.
    errors.emit_message = [](j_common_ptr jpeg, int level) {
        auto* errors = static_cast<JpegErrors*>(jpeg->err);
        const int code = errors->msg_code;
        if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER)) errors->isCut = true;
    };
    const bool complete = decodeJpeg(&jpeg, &errors, file, wantsPixels, picture);
    jpeg_destroy_decompress(&jpeg);
    return complete;
}

bool readGif(Bytes file, bool wantsPixels, Picture* picture) {
    GifReader gif(file);
    if (!takeSize(gif.getWidth(), gif.getHeight(), picture)) return false;
    GifReader::Frame frame;
    return !wantsPixels || gif.readFrame(makeRoom(picture), &frame);
}

} // namespace

bool readPicture(Bytes file, bool wantsPixels, Picture* picture) {
    constexpr struct {
        std::string_view start;
        bool (*read)(Bytes, bool, Picture*);
    } formats[] = {{"\x89PNG\r\n\x1a\n", readPng}, {"\xff\xd8\xff", readJpeg}, {"GIF8", readGif}};
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    for (const auto& [start, read] : formats) {
        if (text.starts_with(start)) return read(file, wantsPixels, picture);
    }
    return false;
}

} // namespace cocos2d
