#include "data/Texts.h"

#include "data/Fill.h"
#include "engine/Content.h"
#include "engine/Log.h"

static std::string ColumnOf(LanguageCode language) {
    if (language == LanguageCode::Taiwan) return "China-TR";
    if (language == LanguageCode::China) return "China-Simple";
    return std::string(Name(language));
}

// The number of a blessing, as its record has it
static std::optional<std::string> NumberOf(std::string_view name, LanguageCode language) {
    static const auto numbers = [] {
        std::unordered_map<std::string, float> read;
        Loading loading;
        for (const Value& record : ReadXml(loading, ReadContent("records/BuffData.xml")).parts)
            for (const Value& number : record.parts) Read(loading, number, read[number.name]);
        return read;
    }();
    const bool isShare = name.ends_with('%');
    auto number = numbers.find(std::string(name.substr(0, name.size() - isShare)));
    if (number == numbers.end()) return {};
    return NumberText(language, number->second * (isShare ? 100.0 : 1.0));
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
            all[id][language] = Fill(language, text, [language](std::string_view hole) { return NumberOf(hole, language); });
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
