#include "save/SaveRecord.h"

#include <random>

#include "Camp.h"
#include "LegacyWriter.h"
#include "data/ItemTypes.h"
#include "engine/Base64.h"
#include "engine/Error.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "save/CloudSavePayloadCodec.h"
#include "save/StoredForms.h"

namespace {

// What the record leaves out. Who adds a value decides: here, or at the end of the table.
constexpr std::string_view staysHere[] = {
    // How this device is held, heard and seen, and what it reminds of
    "ADsBallon", "AutoSave", "BGMVolume", "ControllerDir", "ControllerMiniMode", "ControllerSize", "DisplayDMG", "EveningOnOff", "ExpOnOff",
    "GatchaOnOff", "GoldOnOff", "HourglassOnOff", "IsInputBufferRate", "IsKeypadVisible", "MusicMute", "NightTimeOnOff", "NoonOnOff",
    "NoticeDate", "Notification", "OneHandMode", "Pelkor.ProgressionJourney.v2", "ReviewAskInAppReviewV1", "SfxMute", "ShowAbyssLevel", "SoundVolume", "Vibration", "Window",
    // Whose progress lies here, and what was granted here
    "CloudSaveDeviceId", "InstalledRewardEconomyScope_v1", "RestoredLegacyCloudPayload_v1", "RewardAdGuestAccountScope_v1",
    "LastGrantedArcadeRewardOfferClaim_v1", "LastGrantedArcadeRewardOfferInventoryStep_v1",
    "PendingEarnedRewardedAd_v1", "WaitingEarnedRewardedAds_v1",
    "PendingNormalCouponReceipts_v1",
    // A score that was counted otherwise, and news that nobody has looked at
    "AbyssBestScore", "ArcadeClear_NewProduct", "ArcadeUnlock_NewMode",
    // People who greet each device anew, and what is chosen for a moment
    "CampExitGuideState", "DarkShamanDialogIndex", "Greetings", "HardcoreMysticDialogIndex", "LastPlayed", "LikeAlterList", "Likeability", "SelectedPlayerIndex",
    "SelectedUpgradeArtifactIndex", "SilverDoorNoticed", "SwampNoticed", "TutorialSkip"};

using Texts = std::map<std::string, std::string>;
constexpr std::string_view never = "0001-01-01T00:00:00.0000000+00:00";

// What the store holds of the table. A hero without medals may have an empty text or none.
Texts Kept() {
    Texts kept;
    for (const SaveField& field : SaveFields())
        for (const std::string& key : field.keys) kept[key] = Store::GetText(key, std::to_string(Store::GetFloat(key)));
    std::erase_if(kept, [](const auto& value) { return value.second.empty() || !Store::Has(value.first); });
    return kept;
}

// Somebody who has something of everything, each number another one.
void BeRich() {
    int next = 1;
    for (AnySaved* value : AnySaved::all) {
        if (auto whole = dynamic_cast<Saved<int>*>(value)) *whole = next++ % 90;
        if (auto single = dynamic_cast<Saved<float>*>(value)) *single = 0.1f * static_cast<float>(next++);
        if (auto yes = dynamic_cast<Saved<bool>*>(value)) *yes = true;
        if (auto time = dynamic_cast<Saved<DateTime>*>(value)) *time = DateTime(2026, 1, next++ % 28 + 1, 13, 30, 1.5, DateTime::Kind::Utc).ToLocal();
    }
    const std::pair<const char*, const char*> texts[] = {
        {"PlayerMedal_Dwarf", "Royal:1/Hardcore:0"}, {"PlayerSkinOwn_Archer", "Archer:1/Poppy:1"}, {"DailyRewardDate", "utc-day:2026-03-01"},
        {"ArcadeCoinADDate", "utc-day:min"}, {"Inventory", "SilverKey_10;Hourglass_3"}, {"Artifact", "3;10;0;0;2;0;0;0"}, {"Stone", "1;2;3;4;5;6;7;8"},
        {"SelectedPlayerType", "Monk"}, {"SelectedPetType", "Tengu"}, {"NeedEssences", "MonsterEssence2_MonsterEssence4_MonsterEssence6"},
        {"UsedEventCoupons", "GIFT24;한글"}, {"AbyssMiddleSaveDate", "2026-03-01 10:00"}, {"AbyssMiddleSavePlayerData", "Archer;2;1"},
        {"AbyssMiddleSaveAlter", "Move;Attack"}};
    for (const auto& [key, text] : texts) Store::SetText(key, text);
    Store::SetInt("DungeonMasterType", 1);
    Store::SetInt("FirstCampGoldSummonState", 2);
    Store::SetInt("SelectedLanguage", 2);
}

struct SaveRecordTest : testing::Test {
    SaveRecordTest() { Store::Close(); }
    ~SaveRecordTest() override { Store::Close(); }
};

}  // namespace

TEST_F(SaveRecordTest, HasEachSavedValueThatDoesNotStayOnItsDevice) {
    std::set<std::string, std::less<>> keys(std::begin(staysHere), std::end(staysHere));
    for (const SaveField& field : SaveFields())
        for (const std::string& key : field.keys) {
            EXPECT_TRUE(AnySaved::Find(key)) << key << " stands in the table, and nothing in the game is saved so";
            EXPECT_TRUE(keys.insert(key).second) << key << " stands there twice";
        }
    for (const AnySaved* value : AnySaved::all)
        EXPECT_TRUE(keys.contains(value->Key())) << value->Key() << ": add a line to SaveFields.cpp, or it is lost with the phone";
    EXPECT_EQ(SaveFields().at(109).name, "DailyWeekCheck") << "what other versions know comes first";
}

TEST_F(SaveRecordTest, GoesToTheCloudAndIntoAnEmptySaveAndAllIsThere) {
    BeRich();
    const Texts before = Kept();
    const std::string payload = CloudSavePayloadCodec::Encode(Snapshot());
    Store::Close();
    Store::SetText("Inventory", "GoldKey_5");
    Store::SetText("UsedEventCoupons", "OTHER");

    const CloudSavePayload loaded = CloudSavePayloadCodec::TryDecode(payload);
    ASSERT_TRUE(loaded.record) << loaded.error;
    Install(*loaded.record);
    Texts after = Kept();
    for (const auto& [key, text] : before) EXPECT_EQ(after[key], text) << key;
    EXPECT_EQ(after.size(), before.size());
    EXPECT_EQ(CloudSavePayloadCodec::Encode(Snapshot()), payload);

    std::vector<std::string> names{"SaveVersion"}, members;
    for (const SaveField& field : SaveFields()) names.push_back(field.name);
    const auto written = nlohmann::ordered_json::parse(payload);
    for (const auto& member : written.items()) members.push_back(member.key());
    EXPECT_EQ(members, names);
}

TEST_F(SaveRecordTest, IsNotWrittenOverByWhoStillLives) {
    BeRich();
    for (const char* gift : {"ArcadeClear_RewardCount", "AbyssEyeClear"}) Store::SetInt(gift, 0);  // the camp would hand them out
    const SaveRecord rich = Snapshot();
    Store::Close();
    Camp camp;
    Install(rich);
    SaveRecord installed = Snapshot();            // each owner keeps within his bounds
    camp.play.Wait(3);
    services.Progression->AddGold(10);
    services.Inventory->AddItem(InventoryItemType::GoldKey, 1);
    installed["Gold"] = std::to_string(*ReadWhole(rich.at("Gold")) + 10);
    installed["Inventory"] = rich.at("Inventory") + ";GoldKey_1";
    for (const auto& [name, text] : Snapshot())
        if (name != "PlayTime") EXPECT_EQ(text, installed[name]) << name;
}

TEST_F(SaveRecordTest, OfANewPlayerTellsWhatHeBeginsWith) {
    SaveRecord record = Snapshot();
    const Texts begins{{"AlterType1", std::to_string(0x6040197)}, {"AbyssLevelLimit", "100"}, {"DungeonLevel", "1"}, {"MakingArtifactIndex", "-1"},
                       {"SelectedPlayerType", "SwordMan"}, {"SelectedPetType", "Total"}, {"ADGachaTime", std::string(never)},
                       {"DailyRewardDate", "utc-day:min"}, {"ArcadeTileSkinUnlock", "Basic_1;Skin1_0;Skin2_0;Skin3_0;Skin4_0"}};
    for (const auto& [name, text] : begins) EXPECT_EQ(record[name], text) << name;
}

TEST_F(SaveRecordTest, ChangesOnlyWhatItHasAndWhatCanBeRead) {
    struct Case {
        const char *field, *text, *key, *before, *after;
    };
    constexpr Case cases[] = {
        {"Gold", "x", "Gold", "7", "7"},
        {"PlayerLevel", "Archer_3;Nobody_4;SwordMan_x;../Gold_9", "PlayerLevel_Archer", "1", "3"},
        {"PlayerLevel", "4;5;;2", "PlayerLevel_Archer", "1", "5"},
        {"PlayerLevel", "4;5;;2", "PlayerLevel_Theif", "1", "1"},           // behind what can't be read, nobody knows whose it is
        {"PlayerSkin", "4;5", "PlayerSkin_Archer", "1", "1"},
        {"AlterType1", "Move, Attack", "AlterType1", "8", "3"},
        {"AlterType1", "Move, Nothing", "AlterType1", "8", "8"},
        {"AlterType2", "Move", "AlterType2", "8", "8"},                     // of another set
        {"SelectedLanguage", "Korea", "SelectedLanguage", "0", "2"},
        {"SelectedLanguage", "13", "SelectedLanguage", "1", "1"},
        {"DungeonMasterType", " Princess ", "DungeonMasterType", "0", "1"},
        {"MosterExperience", "Ghoul_12", "Ghoul_Experience", "0", "12"},
        {"PlayerAbyssExperience", "Archer_1,5", "PlayerAbyssExp_Archer", "0", "1.5"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(std::string(each.field) + " " + each.text);
        auto number = [&] { return Store::GetFloat(each.key); };
        Store::SetInt(each.key, std::stoi(each.before));
        Install({{each.field, each.text}});
        EXPECT_EQ(number(), std::stof(each.after));
    }
    EXPECT_FALSE(Store::Has("PlayerLevel_Nobody"));

    Store::SetText("UsedEventCoupons", "GIFT24");
    Install({{"PlayTime", "7200.5"}, {"PlayTimeHour", "1"}, {"DailyRewardDate", "2025-03-01T23:00:00.0000000-05:00"}});
    EXPECT_FALSE(Store::Has("UsedEventCoupons"));
    EXPECT_EQ(Store::GetInt("PlayTimeHour"), 3);
    EXPECT_EQ(Store::GetText("DailyRewardDate"), "utc-day:2025-03-02");

    EXPECT_THROW(Install({{"Gold", "5000"}, {"PlayTime", "-1"}}), Error);
    EXPECT_THROW(Install({{"Gold", "5000"}}, [] { throw Error("the claim can't be stored"); }), Error);
    EXPECT_EQ(Store::GetInt("Gold"), 7);
}

// ---- What the cloud may hold ----

TEST_F(SaveRecordTest, IsRefusedWithAReason) {
    BeRich();
    const std::string sound = CloudSavePayloadCodec::Encode(Snapshot());
    auto with = [&](const char* name, nlohmann::json value) {
        nlohmann::json payload = nlohmann::json::parse(sound);
        if (value.is_discarded()) payload.erase(name);
        else payload[name] = std::move(value);
        return payload.dump();
    };
    const nlohmann::json gone(nlohmann::json::value_t::discarded);
    const std::pair<std::string, std::string> cases[] = {
        {"", "Cloud payload is empty."},
        {"0", "Cloud payload is empty."},
        {" [1]", "JSON cloud payload must be an object."},
        {sound.substr(0, 900), "could not be parsed"},
        {"{\"Gold\":" + std::string(100'000, '['), "could not be parsed"},
        {with("Gold", 5), "could not be parsed"},
        {with("Gold", ""), "missing required field 'Gold'"},
        {with("Gold", "+5"), "'Gold' must be a non-negative integer"},
        {with("PlayerSkin", gone), "missing required field 'PlayerSkin'"},
        {with("MenuFolded", " 1"), "'MenuFolded' must be a 32-bit integer"},
        {with("BestScore", "99999999999"), "'BestScore' must be a 32-bit integer"},
        {with("PlayTime", std::string(70, '\'')), "\\'...', PlayTimeHour='"},
        {with("SaveVersion", "3"), "Unsupported cloud save version '3'."},
        {"nothing at all", "not Base64"},
        {std::string(5'592'409, 'A'), "exceeds the supported size"},
    };
    for (const auto& [payload, reason] : cases) {
        const CloudSavePayload loaded = CloudSavePayloadCodec::TryDecode(payload);
        EXPECT_FALSE(loaded.record) << payload.substr(0, 100);
        EXPECT_NE(loaded.error.find(reason), std::string::npos) << loaded.error;
        EXPECT_EQ(loaded.isNewer, reason.starts_with("Unsupported"));
    }
    for (const std::string& payload : {with("Inventory", ""), with("MenuFolded", "-1"), with("BestScore", ""), with("Unknown", "5"), with("Stone", "x")})
        EXPECT_EQ(CloudSavePayloadCodec::TryDecode(payload).error, "");
    for (const char* later : {R"({"SaveVersion":"3","Gold":5})", R"({"SaveVersion":3})"}) EXPECT_TRUE(CloudSavePayloadCodec::TryDecode(later).isNewer) << later;
    nlohmann::json old = nlohmann::json::parse(sound);
    old["PlayerSkin_"] = old["PlayerSkin"], old.erase("PlayerSkin");
    EXPECT_TRUE(CloudSavePayloadCodec::TryDecode(old.dump()).record.value().contains("PlayerSkin"));
}

TEST_F(SaveRecordTest, ReadsTheBinaryFormOfLongAgo) {
    for (const auto& [type, isWrapped] : {std::pair{"UserData", true}, {"SaveData", false}}) {
        const std::string payload = LegacyWriter().Write(type, oldFields, isWrapped);
        const CloudSavePayload loaded = CloudSavePayloadCodec::TryDecode(payload + "\n");
        EXPECT_TRUE(CloudSavePayloadCodec::IsLegacyBinary(payload));
        EXPECT_EQ(loaded.format, CloudSavePayloadFormat::LegacyBinary);
        EXPECT_EQ(loaded.record, SaveRecord(oldFields.begin(), oldFields.end())) << loaded.error;
    }
    EXPECT_EQ(CloudSavePayloadCodec::TryDecode(LegacyWriter().Write("Door", oldFields, false)).error, "Legacy cloud type 'Door' is not allowed.");
}

TEST_F(SaveRecordTest, WithAnyDamageIsRefusedOrCanBePlayedAndSaved) {
    BeRich();
    const std::string sound = CloudSavePayloadCodec::Encode(Snapshot()), old = FromBase64(LegacyWriter().Write("UserData", oldFields, true));
    std::mt19937 chance(7);
    auto upTo = [&](std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(chance); };
    const std::string bad[] = {"", "-1", "2147483647", "-2147483648", "99999999999999999999", "1e999", "nan", "_", ";;;;", "SwordMan_-7;Archer_", "한", std::string(5000, ';')};
    int refused = 0, installed = 0;
    for (int i = 0; i < 1000; ++i) {
        std::string payload = i % 3 ? sound : old;
        if (i % 3 == 2) {
            nlohmann::json record = nlohmann::json::parse(sound);
            for (int fields = 0; fields < 3; ++fields) record[SaveFields()[upTo(SaveFields().size())].name] = bad[upTo(std::size(bad))];
            payload = record.dump();
        } else {
            for (std::size_t bytes = upTo(4) + 1; bytes-- > 0;) payload[upTo(payload.size())] = static_cast<char>(upTo(256));
            if (upTo(5) == 0) payload.resize(upTo(payload.size()));
            if (i % 3 == 0) payload = ToBase64(payload);
        }
        const CloudSavePayload loaded = CloudSavePayloadCodec::TryDecode(payload);
        if (!loaded.record) {
            EXPECT_NE(loaded.error, "");
            ++refused;
            continue;
        }
        Install(*loaded.record);
        const CloudSavePayload again = CloudSavePayloadCodec::TryDecode(CloudSavePayloadCodec::Encode(Snapshot()));
        EXPECT_TRUE(again.record) << again.error;
        if (++installed % 50 == 0) Camp().play.Key("Up").Wait(1);
    }
    EXPECT_GT(refused, 100);
    EXPECT_GT(installed, 100);
}
