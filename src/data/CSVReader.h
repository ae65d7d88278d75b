#pragma once

#include "data/InterfaceTypes.h"
#include "engine/Table.h"

// Reads tables of comma-separated text, plain or enciphered as one line by SecureManager. The first line names the
// columns. Quotes keep the commas between them, and stay in the cell. Numbers lose idle zeros: 007 is 7, 2.50 is 2.5.
class CSVReader {
public:
    using Row = std::unordered_map<std::string, std::string>;  // by column
    static std::vector<Row> Read(std::string_view file);
};

// The texts of one id in all languages, commas and line breaks included. What a row lacks is shown as its id.
using Texts = Table<LanguageCode, std::string>;
std::unordered_map<std::string, Texts> ReadTexts(const std::vector<CSVReader::Row>& rows);
