#include <gtest/gtest.h>

#include "data/SecureManager.h"
#include "data/Texts.h"
#include "engine/Content.h"
#include "engine/Error.h"
#include "engine/Utf.h"

namespace {

class TextsTest : public testing::Test {
protected:
    void SetUp() override {
        SecureManager::key = "AAECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh8=";
        SecureManager::iv = "AAECAwQFBgcICQoLDA0ODw==";
    }
    void TearDown() override { SecureManager::key = oldKey, SecureManager::iv = oldIv; }
    const std::string oldKey = SecureManager::key, oldIv = SecureManager::iv;
};

std::string Row(const std::string& id, const std::string& cell) {
    std::string row = id;
    for (int i = 0; i < 13; ++i) row += "," + cell;
    return row;
}
const std::string header =
    "ID,USA,Japan,Korea,Spain,Portugal,France,Germany,Russia,China-TR,China-Simple,Vietnam,Italy,Indonesia";

TEST_F(TextsTest, ComeBackFromTheirCipher) {
    for (std::string text : {"", "a", "Sword, 5 gold", "검사가 왔다\n이겼다", "Ошибка ×"}) {
        const std::string first = SecureManager::TotalEncrypt(text);
        EXPECT_EQ(SecureManager::TotalDecrypt(first), text);
        bool differs = text.empty();  // by two random digits
        for (int i = 0; i < 30; ++i) differs |= SecureManager::TotalEncrypt(text) != first;
        EXPECT_TRUE(differs) << text;
    }
    EXPECT_EQ(SecureManager::TotalDecryptToInt(SecureManager::TotalEncrypt(-1234)), -1234);
    for (std::string wrong : {"ID,USA", "IDID", "====", "AAECAwQFBgcICQoLDA0ODw=="})
        EXPECT_THROW(SecureManager::TotalDecrypt(wrong), FormatError) << wrong;
    EXPECT_THROW(SecureManager::TotalDecryptToInt(""), FormatError);

    // Made once by another program: digits 1 and 2, so that the first character moves up, the second down.
    EXPECT_EQ(SecureManager::TotalDecrypt("6Mi/wHovvN/PvvxawxYWew=="), "Hi");
}

TEST_F(TextsTest, ReadAlikePlainAndEnciphered) {
    const std::string table = header + "\r\n" + Row("Hello", "Hello^ world$Bye") + "\n\n" + Row("", "skipped") + "\r" +
        Row("Quote", "\"a, b\"") + "\n\r" + Row("007", "2.50") + "\n" + Row("Twice", "old") + "\n" +
        Row("Twice", "new") + "\nNumbers,{attackBuff} of {0} at {novaDamageRate%}%";
    for (std::string file : {table, "\xEF\xBB\xBF" + table, SecureManager::TotalEncrypt(table) + "\nignored"}) {
        auto texts = ReadTexts(CSVReader::Read(file));
        EXPECT_EQ(texts.size(), 5u);
        EXPECT_EQ(texts["Hello"][LanguageCode::Korea], "Hello, world\nBye");
        EXPECT_EQ(texts["Quote"][LanguageCode::Taiwan], "\"a, b\"");
        EXPECT_EQ(texts["7"][LanguageCode::Indonesia], "2.5");
        EXPECT_EQ(texts["Twice"][LanguageCode::USA], "new");
        EXPECT_EQ(texts["Numbers"][LanguageCode::Japan], "3 of {0} at 50%");
    }
    EXPECT_TRUE(CSVReader::Read("\n" + table).empty());  // as an enciphered one that holds nothing
    EXPECT_TRUE(CSVReader::Read("").empty());
}

TEST(GameTexts, AreWhole) {
    const auto rows = CSVReader::Read(ReadContent("texts/texts.csv"));
    const auto texts = ReadTexts(rows);
    EXPECT_GT(texts.size(), 1000u);
    EXPECT_EQ(texts.size(), rows.size()) << "an id stands there twice";
    for (auto& row : rows) EXPECT_TRUE(row.contains("USA") && row.contains("Korea")) << row.at("ID");
    for (auto& [id, text] : texts)
        for (const std::string& language : text)
            for (std::size_t i = language.find('{'); i != language.npos; i = language.find('{', i + 1))
                EXPECT_TRUE(std::isdigit(language[i + 1])) << id << ": " << language;
}

TEST(Utf, KeepsCharactersAndMarksWhatIsBroken) {
    for (std::string text : {"aé한🗡", ""}) EXPECT_EQ(ToText(ToCharacters(text)), text);
    EXPECT_EQ(ToCharacters("aé한🗡").size(), 4u);
    for (std::string broken : {"\x80", "\xC0\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE2\x82", "\xFF"})
        EXPECT_EQ(ToCharacters(broken)[0], U'\uFFFD') << testing::PrintToString(broken);
}

}  // namespace
