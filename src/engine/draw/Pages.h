#pragma once

#include <cstdint>
#include <string>

// The textures that pictures and letters come from, by number: first those of the atlas, then those made at run time.
// Colours are multiplied with their alpha.
class Pages {
public:
    static void Expect(int page);               // reads it beside all else, as it will be shown soon
    static void ForgetUnseen();                 // those not shown since the last call; they are read again when they are
    static void FitTo(int windowWidth);         // pixels: a small window needs pictures of half the size only
    static int AddFile(const std::string& file);
    static void KeepSharp(int page);            // shown without its smaller levels, however small its pictures are
    enum class Kind { Colours, Shapes };        // four bytes of a pixel, or one: white of that alpha
    static int Add(int width, int height, Kind kind);
    // Rows from the top. Where they are longer than what is written of them, their length says so, in pixels.
    static void Write(int page, int x, int y, int width, int height, const void* pixels, int rowLength = 0);
    static inline unsigned changes = 0;         // of what was written
    static bool IsMade(int page);               // it has its texture
    static bool HasWhite(int page);             // all but those of colours made here begin with a white spot
    static unsigned Texture(int page);          // for the device; waits for its file the first time
    static void Close();                        // the device has gone: all textures go, files are known on
};
