#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

#include "data/CSVReader.h"
#include "data/InterfaceTypes.h"
#include "data/Texts.h"
#include "engine/Content.h"
#include "engine/Utf.h"
#include "engine/draw/Font.h"

namespace {

struct Writing {
    LanguageCode language;
    const char* column;
    std::size_t forms;              // that a number asks for: монета, монеты, монет
    bool isLatin;
    std::u32string_view quotes;     // its own
    const char* held = nullptr;     // with a space that is U+00A0, so that no line ends there
};
constexpr Writing writings[] = {
    {LanguageCode::Korea, "Korea", 1, false, U"‘’“”'"},
    {LanguageCode::Japan, "Japan", 1, false, U"「」『』"},
    {LanguageCode::Spain, "Spain", 2, true, U"«»“”’"},
    {LanguageCode::Portugal, "Portugal", 2, true, U"“”‘’", "[0-9}] (s|h|min)\\b"},
    {LanguageCode::France, "France", 2, true, U"«»’", " [?!;:%]| »|« |[0-9}] (s|h|min|PV)\\b"},
    {LanguageCode::Germany, "Germany", 2, true, U"„“‚‘’", "[0-9}] (s|h|min)\\b"},
    {LanguageCode::Russia, "Russia", 3, false, U"«»„“",
     "(^|[ \n])(а|в|до|за|и|из|к|на|не|о|от|по|с|у|я|А|В|До|За|И|Из|К|На|Не|О|От|По|С|У|Я) | —"},
    {LanguageCode::Taiwan, "China-TR", 1, false, U"「」『』"},
    {LanguageCode::China, "China-Simple", 1, false, U"“”‘’"},
    {LanguageCode::Vietnam, "Vietnam", 1, true, U"“”‘’"},
    {LanguageCode::Italy, "Italy", 2, true, U"«»“”’"},
    {LanguageCode::Indonesia, "Indonesia", 1, true, U"“”‘’"}};
static_assert(std::size(writings) == Int(LanguageCode::Total) - 1, "all but English");

// All that a pattern finds, in its order or sorted
std::multiset<std::string> Found(const std::string& text, const char* pattern) {
    const std::regex wanted(pattern);
    std::multiset<std::string> found;
    for (std::sregex_iterator match(text.begin(), text.end(), wanted), end; match != end; ++match) found.insert(match->str(match->size() - 1));
    return found;
}
std::set<std::string> Once(const std::multiset<std::string>& all) { return {all.begin(), all.end()}; }

// What a reader of that language would stumble over, as a program sees it
std::vector<std::string> Faults(const Writing& writing, const std::string& english, const std::string& text) {
    std::vector<std::string> faults;
    auto check = [&](bool isWell, const std::string& fault) { if (!isWell) faults.push_back(fault); };
    const char* hole = "\\{([^}:]+)";
    check(Once(Found(english, hole)) == Once(Found(text, hole)), "has other holes");
    check(Found(english, "(<[^>]*>)") == Found(text, "(<[^>]*>)"), "has other tags");
    for (const std::string& forms : Found(text, "\\{[^}:]+:([^}]*)"))
        check(static_cast<std::size_t>(std::ranges::count(forms, '|')) + 1 == writing.forms, "has other forms than the language: " + forms);

    const std::string bare = std::regex_replace(text, std::regex("\\{[^}]*\\}|<[^>]*>"), " 0 ");
    for (const std::string& number : Once(Found(std::regex_replace(english, std::regex("\\{[^}]*\\}|<[^>]*>"), ""), "([0-9]+)")))
        check(bare.find(number) != bare.npos, "lacks the number " + number);
    const std::u32string letters = ToCharacters(text);
    check(std::ranges::none_of(letters, [](char32_t c) { return c >= 0x300 && c < 0x370; }), "has letters in two parts");
    check(text.find("  ") == text.npos && !text.starts_with(' ') && !text.ends_with(' '), "has a space too many");
    check(!writing.held || !std::regex_search(text, std::regex(writing.held)), "may end a line where none ends");
    for (char32_t quote : std::u32string_view(U"\"'«»„“”‚‘’「」『』"))
        check(letters.find(quote) == letters.npos || writing.quotes.find(quote) != writing.quotes.npos, "has a quote of another language: " + ToText({&quote, 1}));

    for (const std::string& word : Found(bare, writing.isLatin ? "\\b([Tt]he|[Yy]our|and|with|of|this)\\b" : "\\b([A-Za-z]{3,})\\b"))
        check(word == "DPS" || word == "Lv", "has English left: " + word);

    TextLayout layout, unknown;
    Fonts::Language(CodeOf(writing.language));
    unknown.Set("?", {});
    layout.Set(text, {.rich = false});
    for (const Glyph& glyph : layout.Glyphs())
        if (glyph.index == unknown.Glyphs()[0].index && glyph.face == unknown.Glyphs()[0].face)
            check(text.find('?') != text.npos, "has a letter that no font draws");
    return faults;
}

std::map<std::string, std::string> ColumnOf(const std::string& file, const std::string& column) {
    std::map<std::string, std::string> texts;
    for (const CSVReader::Row& row : CSVReader::Read(ReadContent(file))) {
        EXPECT_EQ(texts.count(row.at("ID")), 0u) << column << " has it twice: " << row.at("ID");
        if (auto cell = row.find(column); cell != row.end()) texts[row.at("ID")] = cell->second;
    }
    return texts;
}

}  // namespace

TEST(Translations, AreWholeAndWrittenAsTheirReadersWrite) {
    const std::string source = "texts/texts.csv";
    const auto english = ColumnOf(source, "USA"), notes = ColumnOf(source, "Note");
    for (const Writing& writing : writings) {
        const std::string own = std::string("texts/") + writing.column + ".csv";
        const bool isSource = writing.language == LanguageCode::Korea;
        if (!isSource && !ContentExists(own)) continue;
        const auto texts = ColumnOf(isSource ? source : own, writing.column);
        std::map<std::string, std::string> same;  // by the English text
        std::string missing;
        for (auto& [id, original] : english) {
            auto text = texts.find(id);
            if (text == texts.end() || text->second.empty()) {  // it shows in English until then
                missing += " " + id;
                continue;
            }
            for (const std::string& fault : Faults(writing, original, text->second))
                ADD_FAILURE() << writing.column << ", " << id << " " << fault << ": " << text->second;
            const auto [first, isNew] = same.try_emplace(original, text->second);
            EXPECT_TRUE(isNew || first->second == text->second || notes.contains(id))
                << writing.column << ", " << id << ": \"" << original << "\" is also \"" << first->second << "\"; a note would say why";
        }
        if (!missing.empty()) std::printf("%s lacks%s\n", writing.column, missing.c_str());
        for (auto& [id, text] : texts) EXPECT_TRUE(english.contains(id)) << writing.column << " has an unknown " << id;
    }
}

// One of each kind, so that the check above can be trusted
TEST(Translations, AreCheckedForEachFault) {
    const Writing &german = writings[5], &russian = writings[6], &french = writings[4];
    struct Case { const Writing& writing; const char *english, *text, *fault; };
    for (auto& [writing, english, text, fault] : {
             Case{german, "{0} steps", "{0} {0:Schritt|Schritte}", ""}, {german, "{0} of {1}", "{0} mal", "other holes"},
             {german, "<b>Now</b>", "Jetzt", "other tags"}, {russian, "{0} coins", "{0} {0:монета|монет}", "other forms"},
             {german, "After 20 steps", "Nach einigen Schritten", "number 20"}, {french, "Well", "E\u0301te\u0301", "two parts"},
             {german, "A b", "A  b", "space too many"}, {french, "'Go'", "“Va»", "quote of another"},
             {german, "The end", "The Ende", "English left"}, {russian, "The end", "End игры", "English left"},
             {french, "Go!", "Va !", "may end a line"}, {russian, "Into the fire", "Прямо в огонь", "may end a line"}, {german, "A", "\u4e00\U0001f5e1", "no font"}}) {
        const auto faults = Faults(writing, english, text);
        EXPECT_EQ(faults.size(), *fault ? 1u : 0u) << text;
        if (!faults.empty()) EXPECT_NE(faults[0].find(fault), std::string::npos) << faults[0];
    }
    Fonts::Language("en");
}
