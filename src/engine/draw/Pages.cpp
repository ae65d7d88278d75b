#include "engine/draw/Pages.h"

#include <epoxy/gl.h>
#include <png.h>

#include <chrono>
#include <csetjmp>
#include <cstdio>
#include <cstring>
#include <future>

#include "engine/Content.h"
#include "engine/Log.h"

namespace {

// Pictures are drawn for a phone, 1080 pixels wide. A small window reads halves of them, which saves three quarters of
// the memory and much time at the start; a large one shows what is small from halves and quarters made here.
constexpr int smallWindow = 700;
bool isSmall = true;

struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint32_t> levels[3];
};

struct Page {
    std::string file;
    int width = 0, height = 0;
    Pages::Kind kind = Pages::Kind::Colours;
    std::future<Pixels> reading;
    unsigned texture = 0;
};
std::vector<Page> pages;

// Two rows become one of half the width. Two neighbours are summed up at once.
void Halve(const std::uint32_t* upper, const std::uint32_t* lower, int width, std::uint32_t* to) {
    constexpr std::uint64_t every = 0xff00ff00ff00ff;  // second byte, so that sums have room
    for (int x = 0; x < width; x += 2) {
        std::uint64_t above, below;
        std::memcpy(&above, upper + x, sizeof above), std::memcpy(&below, lower + x, sizeof below);
        const std::uint64_t even = (above & every) + (below & every), odd = (above >> 8 & every) + (below >> 8 & every);
        *to++ = static_cast<std::uint32_t>(((even + (even >> 32) + 0x20002) >> 2 & 0xff00ff) | ((odd + (odd >> 32) + 0x20002) >> 2 & 0xff00ff) << 8);
    }
}

// Nothing in here may need a destructor: an error of the library jumps out.
bool ReadRows(std::FILE* file, bool half, Pixels& pixels, std::vector<std::uint32_t>& rows) {
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    if (setjmp(png_jmpbuf(png))) {
        png_destroy_read_struct(&png, &info, nullptr);
        return false;
    }
    png_set_crc_action(png, PNG_CRC_QUIET_USE, PNG_CRC_QUIET_USE);
    png_set_option(png, PNG_IGNORE_ADLER32, PNG_OPTION_ON);
    png_init_io(png, file);
    png_read_info(png, info);
    const int width = static_cast<int>(png_get_image_width(png, info)),
              height = static_cast<int>(png_get_image_height(png, info));
    if (png_get_rowbytes(png, info) != static_cast<std::size_t>(width) * 4 || width % 8 || height % 8)
        png_error(png, "not as the baker writes it");
    pixels.width = width >> half, pixels.height = height >> half;
    pixels.levels[0].resize(static_cast<std::size_t>(pixels.width) * static_cast<std::size_t>(pixels.height));
    rows.resize(static_cast<std::size_t>(width) * 2);
    std::uint32_t *to = pixels.levels[0].data(), *upper = rows.data(), *lower = upper + width;
    for (int y = 0; y < pixels.height; ++y, to += pixels.width) {
        png_read_row(png, reinterpret_cast<png_bytep>(half ? upper : to), nullptr);
        if (!half) continue;
        png_read_row(png, reinterpret_cast<png_bytep>(lower), nullptr);
        Halve(upper, lower, width, to);
    }
    png_destroy_read_struct(&png, &info, nullptr);
    return true;
}

Pixels Decode(const std::string& file, bool half) {
    Pixels pixels;
    std::vector<std::uint32_t> rows;
    std::FILE* stream = std::fopen(file.c_str(), "rb");
    if (!stream || !ReadRows(stream, half, pixels, rows)) {
        Log::Error("cannot read the picture " + file);
        pixels.width = pixels.height = 4;
        pixels.levels[0].assign(16, 0xffff00ff);
    }
    if (stream) std::fclose(stream);
    if (half) return pixels;
    for (int i = 1, width = pixels.width, height = pixels.height; i < 3; ++i, width /= 2, height /= 2) {
        pixels.levels[i].resize(pixels.levels[i - 1].size() / 4);
        for (int y = 0; y < height; y += 2) {
            const std::uint32_t* from =
                &pixels.levels[i - 1][static_cast<std::size_t>(y) * static_cast<std::size_t>(width)];
            Halve(from, from + width, width,
                  &pixels.levels[i][static_cast<std::size_t>(y / 2) * static_cast<std::size_t>(width / 2)]);
        }
    }
    return pixels;
}

Page& At(int page) { return pages.at(static_cast<std::size_t>(page)); }

void Read(Page& page) { page.reading = std::async(std::launch::async, Decode, page.file, isSmall); }

void StartReading(Page& page) {
    if (!page.file.empty() && !page.reading.valid() && !page.texture) Read(page);
}

// Or it is shown as it was, until the one that fits the new window has been read.
bool IsRead(const Page& page) { return page.reading.valid() && page.reading.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

void Make(Page& page, int levels) {
    glGenTextures(1, &page.texture);
    glBindTexture(GL_TEXTURE_2D, page.texture);
    glTexStorage2D(GL_TEXTURE_2D, levels, page.kind == Pages::Kind::Shapes ? GL_R8 : GL_RGBA8, page.width, page.height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (page.kind == Pages::Kind::Shapes)
        for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
}

}  // namespace

void Pages::ReadAhead() {
    for (Page& page : pages) StartReading(page);
}

void Pages::ForgetUnseen() {
    for (Page& page : pages)
        if (!page.texture) page.reading = {};
}

void Pages::FitTo(int windowWidth) {
    if (isSmall == (windowWidth < smallWindow)) return;
    isSmall = !isSmall;
    for (Page& page : pages) {
        if (page.file.empty()) continue;
        if (page.texture) Read(page);
        else page.reading = {};
    }
}

int Pages::AddFile(const std::string& file) {
    pages.push_back({.file = file, .reading = {}});
    return static_cast<int>(pages.size()) - 1;
}

int Pages::Add(int width, int height, Kind kind) {
    pages.push_back({.file = {}, .width = width, .height = height, .kind = kind, .reading = {}});
    return static_cast<int>(pages.size()) - 1;
}

void Pages::Write(int page, int x, int y, int width, int height, const void* data) {
    ++changes;
    glBindTexture(GL_TEXTURE_2D, Texture(page));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, At(page).kind == Kind::Shapes ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, data);
}

bool Pages::IsMade(int page) { return At(page).texture; }
bool Pages::HasWhite(int page) { return !At(page).file.empty() || At(page).kind == Kind::Shapes; }

unsigned Pages::Texture(int number) {
    Page& page = At(number);
    if (page.texture && !IsRead(page)) return page.texture;
    if (page.file.empty()) {
        Make(page, 1);
        return page.texture;
    }
    StartReading(page);
    const Pixels pixels = page.reading.get();
    page.width = pixels.width, page.height = pixels.height;
    const int levels = pixels.levels[1].empty() ? 1 : 3;
    if (page.texture) glDeleteTextures(1, &page.texture);
    Make(page, levels);
    for (int i = 0; i < levels; ++i)
        glTexSubImage2D(GL_TEXTURE_2D, i, 0, 0, pixels.width >> i, pixels.height >> i, GL_RGBA, GL_UNSIGNED_BYTE,
                        pixels.levels[i].data());
    return page.texture;
}

void Pages::Close() {
    for (Page& page : pages) {
        if (page.texture) glDeleteTextures(1, &page.texture);
        page.texture = 0;
        page.reading = {};
    }
}
