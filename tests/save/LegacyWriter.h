#pragma once

#include <string>
#include <vector>

#include "engine/Base64.h"

// A save as versions of long ago wrote it. Their own form had wrapped texts, which came behind the object that has them.
class LegacyWriter {
public:
    std::string Write(const std::string& type, const std::vector<std::pair<std::string, std::string>>& fields, bool isWrapped) {
        bytes = std::string("\0\1\0\0\0\xff\xff\xff\xff\1\0\0\0\0\0\0\0", 17);
        bytes += '\x0c', Number(2), Text("Game");
        bytes += '\5', Number(1), Text(type), Number(static_cast<int>(fields.size()));
        for (const auto& [name, text] : fields) Text(name);
        bytes.append(fields.size(), isWrapped ? '\4' : '\1');
        if (isWrapped) for (std::size_t i = 0; i < fields.size(); ++i) Text("WrappedText"), Number(2);
        Number(2);
        for (int id = 100; const auto& [name, text] : fields) {
            bytes += isWrapped ? '\x09' : '\6', Number(id++);
            if (!isWrapped) Text(text);
        }
        for (int id = 100; const auto& [name, text] : fields) {
            if (!isWrapped) break;
            if (id == 100) bytes += '\5', Number(id), Text("WrappedText"), Number(1), Text("text"), bytes += '\1', Number(2);
            else bytes += '\1', Number(id), Number(100);
            bytes += '\6', Number(1000 + id++), Text(text);
        }
        return ToBase64(bytes + '\x0b');
    }

private:
    void Number(int number) { for (int i = 0; i < 4; ++i) bytes += static_cast<char>(number >> 8 * i); }
    void Text(const std::string& text) {
        std::size_t length = text.size();
        for (; length > 127; length >>= 7) bytes += static_cast<char>(length | 128);
        bytes += static_cast<char>(length), bytes += text;
    }
    std::string bytes;
};

inline const std::vector<std::pair<std::string, std::string>> oldFields{
    {"Tutorial", "4"}, {"PlayerUnlock", "1;1;0;" + std::string(300, '0')}, {"PlayTime", "10"}, {"PlayTimeHour", "2"}, {"Gold", "900"}, {"Inventory", ""}};
