#include "data/SecureManager.h"

#include <openssl/evp.h>

#include "TextKey.h"
#include "engine/Base64.h"
#include "engine/Error.h"
#include "engine/Random.h"
#include "engine/Utf.h"

std::string SecureManager::key = TEXT_KEY;
std::string SecureManager::iv = TEXT_IV;

namespace {

std::string Aes(std::string_view input, bool encrypt) {
    const std::string key = FromBase64(SecureManager::key), iv = FromBase64(SecureManager::iv);
    if (key.size() != 32 || iv.size() != 16) throw FormatError("the build has no key for texts");
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    auto bytes = [](auto& text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    std::string output(input.size() + 16, '\0');
    auto out = reinterpret_cast<unsigned char*>(output.data());
    int size = 0, rest = 0;
    if (!EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, bytes(key), bytes(iv), encrypt) ||
        !EVP_CipherUpdate(context.get(), out, &size, bytes(input), static_cast<int>(input.size())) ||
        !EVP_CipherFinal_ex(context.get(), out + size, &rest))
        throw FormatError("not an enciphered text");
    output.resize(static_cast<std::size_t>(size + rest));
    return output;
}

// The shift works on 16-bit units, of which rare characters have two.
std::u16string ToUnits(std::string_view text) {
    std::u16string units;
    for (char32_t c : ToCharacters(text)) {
        if (c > 0xFFFF) units += static_cast<char16_t>(0xD7C0 + (c >> 10));
        units += static_cast<char16_t>(c > 0xFFFF ? 0xDC00 + (c & 0x3FF) : c);
    }
    return units;
}

std::string FromUnits(std::u16string_view units) {
    std::u32string characters;
    for (char32_t unit : units) {
        const char32_t before = characters.empty() ? 0 : characters.back();
        if (before >= 0xD800 && before < 0xDC00 && unit >= 0xDC00 && unit < 0xE000)
            characters.back() = ((before - 0xD7C0) << 10) + (unit - 0xDC00);
        else characters += unit;
    }
    return ToText(characters);
}

std::u16string Shift(std::u16string units, std::u16string_view digits, int direction) {
    for (std::size_t i = 0; i < units.size(); ++i)
        units[i] = static_cast<char16_t>(units[i] + (digits[i % 2] % 2 ? direction : -direction));
    return units;
}

std::string SimpleEncrypt(std::string_view text) {
    auto digit = [] { return static_cast<char16_t>('0' + Random::Range(0, 9)); };
    const std::u16string digits{digit(), digit()};
    return FromUnits(digits + Shift(ToUnits(text), digits, 1));
}

std::string SimpleDecrypt(std::string_view text) {
    const std::u16string units = ToUnits(text);
    return units.size() < 3 ? "" : FromUnits(Shift(units.substr(2), units, -1));
}

template <class Number>
Number ToNumber(const std::string& text) {
    Number number;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size()) throw FormatError("not an enciphered number");
    return number;
}

}  // namespace

std::string SecureManager::TotalEncrypt(std::string_view text) {
    return text.empty() ? "" : AESEncryptString(SimpleEncrypt(text));
}
std::string SecureManager::TotalEncrypt(int number) { return TotalEncrypt(std::to_string(number)); }
std::string SecureManager::TotalDecrypt(std::string_view text) {
    return text.empty() ? "" : SimpleDecrypt(Aes(FromBase64(text), false));
}
int SecureManager::TotalDecryptToInt(std::string_view text) { return ToNumber<int>(TotalDecrypt(text)); }
float SecureManager::TotalDecryptToFloat(std::string_view text) { return ToNumber<float>(TotalDecrypt(text)); }
std::string SecureManager::AESEncryptString(std::string_view text) {
    return text.empty() ? "" : ToBase64(Aes(text, true));
}
