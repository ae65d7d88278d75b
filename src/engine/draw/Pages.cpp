#include "engine/draw/Pages.h"

#include <epoxy/gl.h>
#include <png.h>

#include <future>

#include "engine/Content.h"
#include "engine/Log.h"

namespace {

// Pictures are drawn for a phone, 1080 pixels wide. A smaller window shows them from halves and quarters made here.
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

std::vector<std::uint32_t> Half(const std::vector<std::uint32_t>& from, int width, int height) {
    std::vector<std::uint32_t> half(from.size() / 4);
    std::uint32_t* to = half.data();
    for (int y = 0; y < height; y += 2) {
        const std::uint32_t* row = &from[static_cast<std::size_t>(y) * static_cast<std::size_t>(width)];
        for (int x = 0; x < width; x += 2, row += 2) {
            constexpr std::uint32_t every = 0xff00ff;  // second byte, so that sums have room
            const std::uint32_t four[] = {row[0], row[1], row[width], row[width + 1]};
            std::uint32_t even = 0x20002, odd = 0x20002;
            for (std::uint32_t pixel : four) even += pixel & every, odd += pixel >> 8 & every;
            *to++ = (even >> 2 & every) | (odd >> 2 & every) << 8;
        }
    }
    return half;
}

Pixels Decode(const std::string& file) {
    Pixels pixels;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (png_image_begin_read_from_file(&image, file.c_str())) {
        image.format = PNG_FORMAT_RGBA;
        pixels.width = static_cast<int>(image.width), pixels.height = static_cast<int>(image.height);
        pixels.levels[0].resize(std::size_t{image.width} * image.height);
        png_image_finish_read(&image, nullptr, pixels.levels[0].data(), 0, nullptr);
    }
    if (PNG_IMAGE_FAILED(image)) {
        Log::Error(file + ": " + image.message);
        pixels.width = pixels.height = 4;
        pixels.levels[0].assign(16, 0xffff00ff);
    }
    for (int i = 1; i < 3; ++i)
        pixels.levels[i] = Half(pixels.levels[i - 1], pixels.width >> (i - 1), pixels.height >> (i - 1));
    return pixels;
}

Page& At(int page) { return pages.at(static_cast<std::size_t>(page)); }

void StartReading(Page& page) {
    if (!page.file.empty() && !page.reading.valid() && !page.texture)
        page.reading = std::async(std::launch::async, Decode, page.file);
}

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

int Pages::AddFile(const std::string& file) {
    pages.push_back({.file = file, .reading = {}});
    return static_cast<int>(pages.size()) - 1;
}

int Pages::Add(int width, int height, Kind kind) {
    pages.push_back({.file = {}, .width = width, .height = height, .kind = kind, .reading = {}});
    return static_cast<int>(pages.size()) - 1;
}

void Pages::Write(int page, int x, int y, int width, int height, const void* data) {
    glBindTexture(GL_TEXTURE_2D, Texture(page));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, At(page).kind == Kind::Shapes ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, data);
}

bool Pages::HasWhite(int page) { return !At(page).file.empty() || At(page).kind == Kind::Shapes; }

unsigned Pages::Texture(int number) {
    Page& page = At(number);
    if (page.texture) return page.texture;
    if (page.file.empty()) {
        Make(page, 1);
        return page.texture;
    }
    StartReading(page);
    const Pixels pixels = page.reading.get();
    page.width = pixels.width, page.height = pixels.height;
    Make(page, 3);
    for (int i = 0; i < 3; ++i)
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
