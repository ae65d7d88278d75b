#include "data/Texts.h"

#include <fmt/format.h>

#include "engine/Content.h"
#include "engine/Log.h"

static std::string ColumnOf(LanguageCode language) {
    if (language == LanguageCode::Taiwan) return "China-TR";
    if (language == LanguageCode::China) return "China-Simple";
    return std::string(Name(language));
}

// The number of a blessing, as its record writes it, or nothing.
static std::string NumberOf(std::string_view name) {
    static const auto numbers = [] {
        std::unordered_map<std::string, std::string> texts;
        Loading loading;
        for (const Value& record : ReadXml(loading, ReadContent("records/BuffData.xml")).parts)
            for (const Value& number : record.parts) texts[number.name] = number.text;
        return texts;
    }();
    const bool isShare = name.ends_with('%');
    auto number = numbers.find(std::string(name.substr(0, name.size() - isShare)));
    if (number == numbers.end()) return "";
    return isShare ? fmt::format("{:.4g}", std::stod(number->second) * 100) : number->second;
}

static std::string WithNumbers(std::string text) {
    for (std::size_t start = 0; (start = text.find('{', start)) != text.npos; ++start) {
        const std::size_t end = text.find('}', start);
        if (end == text.npos) break;
        if (std::string number = NumberOf(std::string_view(text).substr(start + 1, end - start - 1)); !number.empty())
            text.replace(start, end + 1 - start, number);
    }
    return text;
}

std::unordered_map<std::string, Texts> ReadTexts(const std::vector<CSVReader::Row>& rows) {
    std::unordered_map<std::string, Texts> all;
    for (const CSVReader::Row& row : rows) {
        auto cell = [&](const std::string& column, const std::string& otherwise) {
            auto found = row.find(column);
            return found == row.end() || found->second.empty() ? otherwise : found->second;
        };
        const std::string id = cell("ID", ""), english = cell(ColumnOf(LanguageCode::USA), id);
        if (all.contains(id)) Log::Error("a second text " + id);
        for (LanguageCode language : Kinds<LanguageCode>()) {
            std::string text = cell(ColumnOf(language), english);
            std::ranges::replace(text, '^', ',');
            std::ranges::replace(text, '$', '\n');
            all[id][language] = WithNumbers(std::move(text));
        }
    }
    all.erase("");
    return all;
}

// By LanguageCode.
static constexpr std::string_view codes[] = {"en", "ja", "ko", "es", "pt", "fr", "de", "ru",
                                             "zh-TW", "zh-CN", "vi", "it", "id"};
static_assert(std::size(codes) == Int(LanguageCode::Total));

std::string_view CodeOf(LanguageCode language) { return codes[Int(language)]; }

LanguageCode LanguageOf(std::string_view language, std::string_view region) {
    if (language == "zh") {
        if (region == "TW" || region == "HK" || region == "MO") return LanguageCode::Taiwan;
        if (region == "CN" || region == "SG") return LanguageCode::China;
    }
    auto code = std::ranges::find(codes, language);
    return code == std::end(codes) ? LanguageCode::USA : LanguageCode{static_cast<int>(code - codes)};
}
