// encipher OUTPUT SOURCE: writes a text as the game keeps it when the build has a key.
#include <filesystem>
#include <fstream>

#include "data/SecureManager.h"

int main(int count, char** arguments) {
    if (count != 3) return 2;
    std::ifstream source(arguments[2], std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(source), {});
    std::filesystem::create_directories(std::filesystem::path(arguments[1]).parent_path());
    std::ofstream output(arguments[1], std::ios::binary);
    output << SecureManager::TotalEncrypt(text) << '\n';
    return source && output ? 0 : 1;
}
