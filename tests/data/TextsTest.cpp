#include <gtest/gtest.h>

#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/ArcadeTypes.h"
#include "data/ArcadeWaveTypes.h"
#include "data/CSVReader.h"
#include "data/Fill.h"
#include "data/InterfaceTypes.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/PetTypes.h"
#include "data/Pictures.h"
#include "data/PlayerTypes.h"
#include "data/SecureManager.h"
#include "data/SynergyTypes.h"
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
    const std::string table = "ID,USA,Korea,Note\r\nHello,Hello^ world$Bye,안녕\n\n,skipped\rQuote,\"a, b\",,a note\n\r007,2.50\n"
                              "Numbers,{attackBuff} of {0} at {novaDamageRate%}%^ {attackBuff+1}^ {attackBuff+attackBuff}^ {attackBuff+bow}";
    const std::string german = "ID,Germany\nHello,Hallo^ Welt\n007,";
    for (const auto& [file, own] : {std::pair{table, german}, {"\xEF\xBB\xBF" + table, german},
                                    {SecureManager::TotalEncrypt(table) + "\nignored", SecureManager::TotalEncrypt(german)}}) {
        PutContent("texts/texts.csv", file);
        PutContent("texts/Germany.csv", own);
        Texts english = ReadTexts(LanguageCode::USA), written = ReadTexts(LanguageCode::Germany);
        EXPECT_EQ(english.size(), 4u);
        EXPECT_EQ(english["Hello"], "Hello, world\nBye");
        EXPECT_EQ(english["Quote"], "\"a, b\"");
        EXPECT_EQ(english["7"], "2.5");
        EXPECT_EQ(english["Numbers"], "3 of {0} at 50%, 4, 6, {attackBuff+bow}");
        EXPECT_EQ(ReadTexts(LanguageCode::Korea)["Hello"], "안녕");
        EXPECT_EQ(written["Hello"], "Hallo, Welt");
        EXPECT_EQ(written["7"], "2.5") << "English, until it is written";
    }
    EXPECT_TRUE(CSVReader::Read("\n" + table).empty());  // as an enciphered one that holds nothing
    EXPECT_TRUE(CSVReader::Read("").empty());
}

TEST(GameTexts, AreWhole) {
    const auto rows = CSVReader::Read(ReadContent("texts/texts.csv"));
    const Texts texts = ReadTexts(LanguageCode::USA);
    EXPECT_GT(texts.size(), 1000u);
    EXPECT_EQ(texts.size(), rows.size()) << "an id stands there twice";
    for (auto& row : rows) EXPECT_TRUE(row.contains("USA") && row.contains("Korea")) << row.at("ID");
    for (LanguageCode language : {LanguageCode::USA, LanguageCode::Korea})
        for (auto& [id, text] : ReadTexts(language))
            for (std::size_t i = text.find('{'); i != text.npos; i = text.find('{', i + 1))
                EXPECT_TRUE(std::isdigit(text[i + 1])) << id << ": " << text;
}

// So notes that go by themselves can be read in each one.
TEST(GameTexts, TakeAboutAsLongToReadInAllLanguages) {
    auto whole = [](LanguageCode language) {
        double seconds = 0;
        for (auto& [id, text] : ReadTexts(language)) seconds += ReadingTime(text);
        return seconds;
    };
    const double english = whole(LanguageCode::USA);
    for (LanguageCode language : Kinds<LanguageCode>()) EXPECT_NEAR(whole(language) / english, 1.1, 0.25) << Name(language);
    EXPECT_EQ(ReadingTime("<size=70%>Now</size>"), ReadingTime("Now"));
}

// By their names; what is missing would be shown as its id.
TEST(GameTexts, TellOfWhateverCanBeAdded) {
    const Texts texts = ReadTexts(LanguageCode::USA);
    auto expect = [&texts](std::string_view name, std::initializer_list<const char*> parts) {
        for (const char* part : parts) EXPECT_TRUE(texts.contains(std::string(name) + part)) << name << part;
    };
    auto expectEach = [&]<class E>(E, const std::string& before, std::initializer_list<const char*> parts) {
        for (E kind : Kinds<E>()) expect(before + std::string(Name(kind)), parts);
    };
    expectEach(AlterType{}, "AlterType_", {"", "_Info"});
    expectEach(SynergyType{}, "SynergyType_", {"", "_Info"});
    expectEach(MonsterType{}, "", {"", "_Info"});
    expectEach(PetType{}, "Pet_", {"", "_Info"});
    expectEach(InventoryItemType{}, "Item_", {"_Name", "_Info"});
    expectEach(ArcadeWaveBuffType{}, "ArcadeWaveBuffType_", {"", "_Info"});
    for (PlayerType hero : Kinds<PlayerType>())
        expect(Name(hero), {"", "_Info", "_Passive", "_Active", "_Level1Info", "_Level2Info", "_Level3Info", "_Level4Info", "_Level5Info", "_UltimateA", "_UltimateB"});
    for (Achieve medal : Kinds<Achieve>()) expect(PictureOf(medal), {"_Name", "_Info"});
    for (ArcadeMode mode : Kinds<ArcadeMode>()) {
        expect("ArcadeMode" + std::to_string(Int(mode)), {"_Title", "_Info"});
        expect("ArcadeUnlock_" + std::string(Name(mode)), {"_Info"});
        expect(RecordOf<ArcadeData>(Name(mode)).stage, {""});
    }
}

TEST(Utf, KeepsCharactersAndMarksWhatIsBroken) {
    for (std::string text : {"aé한🗡", ""}) EXPECT_EQ(ToText(ToCharacters(text)), text);
    EXPECT_EQ(ToCharacters("aé한🗡").size(), 4u);
    for (std::string broken : {"\x80", "\xC0\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE2\x82", "\xFF"})
        EXPECT_EQ(ToCharacters(broken)[0], U'\uFFFD') << testing::PrintToString(broken);
}

}  // namespace
