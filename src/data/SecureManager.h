#pragma once

#include <string>
#include <string_view>

// Enciphers texts of the game's data: each character moves by one, as two random digits in front say, and the whole
// goes through AES. The same text looks different each time. What cannot be deciphered throws a FormatError.
class SecureManager {
public:
    static std::string TotalEncrypt(std::string_view text);
    static std::string TotalEncrypt(int number);
    static std::string TotalDecrypt(std::string_view text);
    static int TotalDecryptToInt(std::string_view text);
    static float TotalDecryptToFloat(std::string_view text);
    static std::string AESEncryptString(std::string_view text);  // the AES part alone

    // Base64 of 32 and of 16 bytes, set by the build. Never write them to a log.
    static std::string key, iv;
};
