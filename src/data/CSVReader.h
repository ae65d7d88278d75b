#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Reads tables of comma-separated text, plain or enciphered as one line by SecureManager. The first line names the
// columns. Quotes keep the commas between them, and stay in the cell. Numbers lose idle zeros: 007 is 7, 2.50 is 2.5.
class CSVReader {
public:
    using Row = std::unordered_map<std::string, std::string>;  // by column
    static std::vector<Row> Read(std::string_view file);
};
