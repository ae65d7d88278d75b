#pragma once

#include <string>
#include <string_view>

std::string FromBase64(std::string_view text);  // throws a FormatError when it isn't
std::string ToBase64(std::string_view bytes);
