#include "engine/Base64.h"

#include <openssl/evp.h>

#include "engine/Error.h"

std::string FromBase64(std::string_view text) {
    text = text.substr(0, text.find_last_not_of(" \r\n") + 1);
    const std::size_t padding = text.size() - (text.find_last_not_of('=') + 1);
    std::string bytes(text.size() / 4 * 3, '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (size < 0 || padding > 2) throw FormatError("not Base64");
    bytes.resize(static_cast<std::size_t>(size) - padding);
    return bytes;
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // with the zero that is written behind it
    text.resize(static_cast<std::size_t>(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()))));
    return text;
}
