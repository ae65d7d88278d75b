#include "data/Texts.h"

#include "data/CSVReader.h"
#include "data/Fill.h"
#include "data/InterfaceTypes.h"
#include "engine/Content.h"
#include "engine/Log.h"

static std::string ColumnOf(LanguageCode language) {
    if (language == LanguageCode::Taiwan) return "China-TR";
    if (language == LanguageCode::China) return "China-Simple";
    return std::string(Name(language));
}

// The number of a blessing, as its record has it, or a sum: {meteorTimeRate+1}
static std::optional<std::string> NumberOf(std::string_view name, LanguageCode language) {
    static const auto numbers = [] {
        std::unordered_map<std::string, float> read;
        Loading loading;
        for (const Value& record : ReadXml(loading, ReadContent("records/BuffData.xml")).parts)
            for (const Value& number : record.parts) Read(loading, number, read[number.name]);
        return read;
    }();
    const bool isShare = name.ends_with('%');
    name.remove_suffix(isShare);
    const std::size_t plus = name.find('+');
    const auto first = numbers.find(std::string(name.substr(0, plus)));
    if (first == numbers.end()) return {};
    float sum = first->second;
    if (plus != name.npos) {
        const std::string more(name.substr(plus + 1));
        const auto second = numbers.find(more);
        if (second == numbers.end() && !std::isdigit(static_cast<unsigned char>(more[0]))) return {};
        sum += second != numbers.end() ? second->second : std::stof(more);
    }
    return NumberText(language, sum * (isShare ? 100.0 : 1.0));
}

Texts ReadTexts(LanguageCode language) {
    Texts texts;
    const std::string column = ColumnOf(language), own = "texts/" + column + ".csv";
    for (CSVReader::Row& row : CSVReader::Read(ReadContent("texts/texts.csv"))) {
        std::string& text = row[column].empty() ? row["USA"] : row[column];
        if (!texts.try_emplace(row["ID"], text.empty() ? row["ID"] : text).second) Log::Error("a second text " + row["ID"]);
    }
    if (ContentExists(own))
        for (CSVReader::Row& row : CSVReader::Read(ReadContent(own))) {
            if (!texts.contains(row["ID"])) Log::Error(own + " has an unknown text " + row["ID"]);
            else if (!row[column].empty()) texts[row["ID"]] = row[column];
        }
    for (auto& [id, text] : texts) {
        std::ranges::replace(text, '^', ',');
        std::ranges::replace(text, '$', '\n');
        text = Fill(language, text, [language](std::string_view hole) { return NumberOf(hole, language); });
    }
    return texts;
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
