#include "engine/draw/Pages.h"

#include <epoxy/gl.h>
#include <zlib.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <future>

#include "engine/Log.h"

namespace {

// Pictures are drawn for a phone, 1080 pixels wide, and packed into blocks that a device reads as they are, which takes a
// quarter of the memory; all their pixels come from a build on a machine that can't pack them. A small window shows halves of
// them, pixel by pixel.
constexpr int smallWindow = 700;
bool isSmall = true;

struct Pixels {
    int side = 0, levels = 1;  // each level is half as wide as the one before
    GLenum format = GL_RGBA8;
    std::vector<unsigned char> data;
};

struct Page {
    std::string file;
    int width = 0, height = 0;
    Pages::Kind kind = Pages::Kind::Colours;
    std::future<Pixels> reading;
    unsigned texture = 0;
    bool isSeen = false;  // since pages were forgotten last
    bool isSharp = false;
};
std::vector<Page> pages;

std::size_t SizeOf(GLenum format, int side) {
    const auto pixels = static_cast<std::size_t>(side) * static_cast<std::size_t>(side);
    return format == GL_RGBA8 ? pixels * 4 : pixels;
}

Pixels Unpack(const std::string& file, bool half) {
    Pixels pixels = half ? Pixels{.side = 1024, .data = {}} : Pixels{2048, 3, GL_COMPRESSED_RGBA8_ETC2_EAC, {}};
    std::ifstream stream(file + (half ? ".half" : ".etc"), std::ios::binary | std::ios::ate);
    if (!stream && !half) {
        stream.open(file + ".full", std::ios::binary | std::ios::ate);
        pixels.format = GL_RGBA8;
    }
    std::size_t whole = 0;
    for (int i = 0; i < pixels.levels; ++i) whole += SizeOf(pixels.format, pixels.side >> i);
    std::vector<char> packed(stream ? static_cast<std::size_t>(stream.tellg()) : 0);
    stream.seekg(0).read(packed.data(), static_cast<std::streamsize>(packed.size()));
    pixels.data.resize(whole);
    uLongf size = whole;
    if (stream && uncompress(pixels.data.data(), &size, reinterpret_cast<const Bytef*>(packed.data()), packed.size()) == Z_OK && size == whole)
        return pixels;
    Log::Error("cannot read the picture " + file);
    return {1, 1, GL_RGBA8, {255, 0, 255, 255}};
}

Page& At(int page) { return pages.at(static_cast<std::size_t>(page)); }

void Read(Page& page) { page.reading = std::async(std::launch::async, Unpack, page.file, isSmall); }

void StartReading(Page& page) {
    if (!page.file.empty() && !page.reading.valid() && !page.texture) Read(page);
}

// Or it is shown as it was, until the one that fits the new window has been read.
bool IsRead(const Page& page) { return page.reading.valid() && page.reading.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

void Forget(Page& page) {
    if (page.texture) glDeleteTextures(1, &page.texture);
    page.texture = 0;
    page.reading = {};
}

void Make(Page& page, int levels, GLenum format) {
    glGenTextures(1, &page.texture);
    glBindTexture(GL_TEXTURE_2D, page.texture);
    glTexStorage2D(GL_TEXTURE_2D, levels, format, page.width, page.height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 && !page.isSharp ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    if (page.kind == Pages::Kind::Shapes)
        for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
}

}  // namespace

void Pages::Expect(int page) { StartReading(At(page)); }

void Pages::ForgetUnseen() {
    for (Page& page : pages)
        if (!std::exchange(page.isSeen, false) && !page.file.empty()) Forget(page);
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

void Pages::KeepSharp(int page) { At(page).isSharp = true; }

int Pages::Add(int width, int height, Kind kind) {
    pages.push_back({.file = {}, .width = width, .height = height, .kind = kind, .reading = {}});
    return static_cast<int>(pages.size()) - 1;
}

void Pages::Write(int page, int x, int y, int width, int height, const void* data, int rowLength) {
    ++changes;
    glBindTexture(GL_TEXTURE_2D, Texture(page));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, rowLength);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, At(page).kind == Kind::Shapes ? GL_RED : GL_RGBA,
                    GL_UNSIGNED_BYTE, data);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

bool Pages::IsMade(int page) { return At(page).texture; }
bool Pages::HasWhite(int page) { return !At(page).file.empty() || At(page).kind == Kind::Shapes; }

unsigned Pages::Texture(int number) {
    Page& page = At(number);
    page.isSeen = true;
    if (page.texture && !IsRead(page)) return page.texture;
    if (page.file.empty()) {
        Make(page, 1, page.kind == Kind::Shapes ? GL_R8 : GL_RGBA8);
        return page.texture;
    }
    StartReading(page);
    const Pixels pixels = page.reading.get();
    if (page.texture) glDeleteTextures(1, &page.texture);
    page.width = page.height = pixels.side;
    Make(page, pixels.levels, pixels.format);
    const unsigned char* from = pixels.data.data();
    for (int i = 0, side = pixels.side; i < pixels.levels; ++i, side /= 2) {
        const std::size_t size = SizeOf(pixels.format, side);
        if (pixels.format == GL_RGBA8) glTexSubImage2D(GL_TEXTURE_2D, i, 0, 0, side, side, GL_RGBA, GL_UNSIGNED_BYTE, from);
        else glCompressedTexSubImage2D(GL_TEXTURE_2D, i, 0, 0, side, side, pixels.format, static_cast<GLsizei>(size), from);
        from += size;
    }
    return page.texture;
}

void Pages::Close() {
    for (Page& page : pages) Forget(page);
}
