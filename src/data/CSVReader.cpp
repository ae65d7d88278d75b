#include "data/CSVReader.h"

#include <fmt/format.h>

#include "data/SecureManager.h"
#include "engine/Error.h"
#include "engine/Log.h"

namespace {

std::vector<std::string_view> Lines(std::string_view text) {
    std::vector<std::string_view> lines;
    for (;;) {
        const auto end = text.find_first_of("\r\n");
        lines.push_back(text.substr(0, end));
        if (end == text.npos) return lines;
        const std::string_view both = text.substr(end, 2);
        const bool isPair = both == "\r\n" || both == "\n\r";
        text.remove_prefix(end + (isPair ? 2 : 1));
    }
}

// A comma ends a cell when an even number of quotes follows it.
std::vector<std::string_view> Cells(std::string_view line) {
    std::vector<std::string_view> cells;
    auto following = std::ranges::count(line, '"');
    std::size_t start = 0;
    for (std::size_t i = 0; i < line.size(); ++i) {
        if (line[i] == '"') --following;
        if (line[i] != ',' || following % 2) continue;
        cells.push_back(line.substr(start, i - start));
        start = i + 1;
    }
    cells.push_back(line.substr(start));
    return cells;
}

// 007 becomes 7, and 2.50 becomes 2.5, whatever the device's region; all other texts stay as they are.
std::string WithoutIdleZeros(std::string_view cell) {
    const std::string_view sign = cell.substr(0, cell.starts_with('-'));
    std::string_view whole = cell.substr(sign.size()), fraction;
    if (auto point = whole.find('.'); point != whole.npos) {
        fraction = whole.substr(point + 1);
        whole = whole.substr(0, point);
        if (fraction.empty()) return std::string(cell);  // "3." ends a sentence
    }
    auto isNumber = [](std::string_view digits) { return digits.find_first_not_of("0123456789") == digits.npos; };
    if (whole.empty() || !isNumber(whole) || !isNumber(fraction)) return std::string(cell);
    whole.remove_prefix(std::min(whole.find_first_not_of('0'), whole.size() - 1));
    fraction = fraction.substr(0, fraction.find_last_not_of('0') + 1);
    const bool isZero = whole == "0" && fraction.empty();
    return std::string(isZero ? "" : sign).append(whole).append(fraction.empty() ? "" : ".").append(fraction);
}

std::string Plain(std::string_view file) {
    try {
        return SecureManager::TotalDecrypt(file.substr(0, file.find('\n')));
    } catch (const FormatError&) {
        return std::string(file);
    }
}

}  // namespace

std::vector<CSVReader::Row> CSVReader::Read(std::string_view file) {
    if (file.starts_with("\xEF\xBB\xBF")) file.remove_prefix(3);
    const std::string text = Plain(file);
    const auto lines = Lines(text);
    const auto columns = Cells(lines[0]);
    std::vector<Row> rows;
    for (std::size_t i = 1; i < lines.size(); ++i) {
        const auto cells = Cells(lines[i]);
        if (cells[0].empty()) continue;
        if (std::ranges::count(lines[i], '"') % 2) Log::Error(fmt::format("line {} of a table has an open quote: {}", i + 1, cells[0]));
        Row& row = rows.emplace_back();
        for (std::size_t j = 0; j < std::min(cells.size(), columns.size()); ++j)
            row[std::string(columns[j])] = WithoutIdleZeros(cells[j]);
    }
    return rows;
}
