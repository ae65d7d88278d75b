#pragma once

#include <string>
#include <string_view>

// Texts are UTF-8. Broken sequences and lone surrogates become U+FFFD.
std::u32string ToCharacters(std::string_view text);
std::string ToText(std::u32string_view characters);
