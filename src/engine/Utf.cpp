/*
 * Decodes UTF-8 into code points and encodes them back, one character at a time; bad input stops
 * neither loop, so the rest of a damaged text survives.
 */
#include "engine/Utf.h"

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    for (std::size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        // -1 marks a byte that can't begin a character; it never equals `read`, so the check below
        // rejects it.
        const int following =
            first < 0x80 ? 0 : first < 0xC2 || first > 0xF4 ? -1 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
        char32_t character = following > 0 ? first & (0x3F >> following) : first;
        int read = 0;
        // Stops before a byte that doesn't continue the sequence, leaving it to begin the next
        // character.
        for (; read < following && i < text.size() && (text[i] & 0xC0) == 0x80; ++read, ++i)
            character = character << 6 | (text[i] & 0x3F);
        // Rejects overlong forms; two-byte ones are already excluded by the 0xC2 bound.
        const char32_t least = following == 2 ? 0x800 : following == 3 ? 0x10000 : 0;
        const bool isWrong = read != following || character < least || character > 0x10FFFF ||
            (character >= 0xD800 && character < 0xE000);  // half of a pair
        characters += isWrong ? U'\uFFFD' : character;
    }
    return characters;
}

std::string ToText(std::u32string_view characters) {
    std::string text;
    for (char32_t c : characters) {
        if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = 0xFFFD;
        auto put = [&](char32_t byte) { text += static_cast<char>(byte); };
        if (c < 0x80) {
            put(c);
            continue;
        }
        const int following = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        // For U+20AC, `following` is 2: the marker 0xE0 gives E2, then 82 AC follow.
        put((0xFF00 >> (following + 1) & 0xFF) | c >> 6 * following);
        for (int i = following - 1; i >= 0; --i) put(0x80 | (c >> 6 * i & 0x3F));
    }
    return text;
}
