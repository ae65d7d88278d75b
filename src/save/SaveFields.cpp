#include "data/ArcadeTypes.h"
#include "data/ArcadeWaveTypes.h"
#include "data/InterfaceTypes.h"
#include "data/ItemGroups.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Saved.h"
#include "flow/CampLook.h"
#include "flow/GameManager.h"
#include "save/SaveRecord.h"
#include "save/StoredForms.h"

namespace {

// Other versions of the game know it. Here it only comes back as it went.
Saved<DateTime> nightTimePushTime{"NightTimePushTime"};

// ---- One value of the store, in the form that its owner gives it ----

// With what the game begins with, as long as it never changed.
std::string Stored(const std::string& key, const std::string& otherwise = "") {
    const AnySaved* value = AnySaved::Find(key);
    if (auto whole = dynamic_cast<const Saved<int>*>(value)) return std::to_string(*whole);
    if (auto single = dynamic_cast<const Saved<float>*>(value)) return SingleText(*single);
    if (auto yes = dynamic_cast<const Saved<bool>*>(value)) return *yes ? "1" : "0";
    return Store::GetText(key, otherwise);
}

bool Put(const std::string& key, std::string_view text) {  // false: it can't be read
    AnySaved* value = AnySaved::Find(key);
    auto set = [](auto& saved, const auto& number) {
        if (number) saved = *number;
        return number.has_value();
    };
    if (auto whole = dynamic_cast<Saved<int>*>(value)) return set(*whole, ReadWhole(text));
    if (auto single = dynamic_cast<Saved<float>*>(value)) return set(*single, ReadSingle(text));
    if (auto yes = dynamic_cast<Saved<bool>*>(value)) return set(*yes, ReadWhole(text));
    Store::SetText(key, text);
    return true;
}

// ---- What a line can be ----

SaveField Whole(const std::string& name, const std::string& key) {
    return {name, {key}, [=] { return Stored(key); }, [=](const std::string& text) { Put(key, text); }, SaveField::Check::Whole};
}
SaveField Whole(const std::string& name) { return Whole(name, name); }

SaveField Text(const std::string& name) {  // an empty one counts, as an empty bag does
    return {name, {name}, [=] { return Stored(name); }, [=](const std::string& text) { Put(name, text); }};
}
SaveField Text(const std::string& name, const std::string& otherwise, const std::string& key) {  // an empty one says nothing
    return {name, {key}, [=] { return Stored(key, otherwise); }, [=](const std::string& text) { if (!text.empty()) Put(key, text); }};
}

SaveField Moment(const std::string& name) {
    const std::string never = MomentText({});
    return {name, {name}, [=] { return Stored(name, never); }, [=](const std::string& text) {
        const auto time = ReadMoment(text);
        if (time == DateTime()) Store::Delete(name);  // it begins so
        else if (time) Put(name, MomentText(*time));
    }};
}

SaveField Day(const std::string& name) {
    return {name, {name}, [=] { return Stored(name, "utc-day:min"); }, [=](const std::string& text) {
        if (const auto day = ReadDay(text)) Put(name, SavedText(BusinessDay(*day)));
    }};
}

template <class E>
SaveField Kind(const std::string& name, E otherwise, E last) {
    auto read = [=] { return std::string(Name(ReadKind(Stored(name), last).value_or(otherwise))); };
    return {name, {name}, read, [=](const std::string& text) {
        const auto kind = ReadKind(text, last);
        if (!kind) return;
        if (dynamic_cast<Saved<int>*>(AnySaved::Find(name))) Put(name, std::to_string(Int(*kind)));
        else Put(name, Name(*kind));
    }};
}

// One for each kind: "SwordMan_3;Archer_1". Old records can have the numbers alone, in the order of their kinds.
enum class Old { Named, ByPlace };

SaveField Family(const std::string& name, const std::vector<std::string_view>& kinds, Old old, std::string key) {
    if (key.empty()) key = name + "_*";
    std::vector<std::string> keys;
    for (std::string_view kind : kinds) keys.push_back(std::string(key).replace(key.find('*'), 1, kind));
    auto read = [=] {
        std::string text;
        for (std::size_t i = 0; i < keys.size(); ++i) text.append(i ? ";" : "").append(kinds[i]).append("_").append(Stored(keys[i]));
        return text;
    };
    return {name, keys, read, [=](const std::string& text) {
        for (std::size_t place = 0; std::string_view item : Split(text, ';')) {
            const std::size_t line = item.find('_'), at = place++;
            if (line != item.npos) {
                const auto kind = std::ranges::find(kinds, item.substr(0, line));
                if (kind != kinds.end()) Put(keys[static_cast<std::size_t>(kind - kinds.begin())], item.substr(line + 1));
            } else if (old == Old::ByPlace) {
                if (at >= keys.size() || !Put(keys[at], item)) return;  // no longer sure whose the next one is
            }
        }
    }};
}

template <class E>
SaveField Each(const std::string& name, Old old = Old::Named, const std::string& key = "") {
    std::vector<std::string_view> kinds;
    for (E kind : Kinds<E>()) kinds.push_back(Name(kind));
    return Family(name, kinds, old, key);
}

SaveField AlterWord(const std::string& name) {
    return {name, {name}, [=] { return Stored(name); }, [=, word = name.back() - '1'](const std::string& text) {
        if (const auto bits = ReadAlterWord(text, word)) Put(name, std::to_string(*bits));
    }};
}

// Follows from what was won, so it is told and never read.
template <class E>
SaveField Looks(const std::string& name, std::string_view of) {
    return {name, {}, [=] {
        std::string text;
        const CampLook& look = *std::ranges::find(CampLook::All(), of, &CampLook::name);
        for (E skin : Kinds<E>()) text.append(text.empty() ? "" : ";").append(Name(skin)).append(look.Has(Int(skin)) ? "_1" : "_0");
        return text;
    }, [](const std::string&) {}};
}

SaveField Gold() {
    return {"Gold", {"Gold", "FirstCampGoldSummonState"}, [] { return Stored("Gold"); }, [](const std::string& text) {
        if (Put("Gold", text)) Put("FirstCampGoldSummonState", "2");  // he is no new player
    }, SaveField::Check::Count};
}

SaveField Maybe(const std::string& name) {  // that it isn't stored says something, too
    return {name, {name}, [=] { return Store::Has(name) ? Stored(name) : ""; }, [=](const std::string& text) {
        if (text.empty()) Store::Delete(name);
        else Put(name, text);
    }};
}

SaveField Master() {
    SaveField field = Kind("DungeonMasterType", DungeonMaster::Prince, DungeonMaster::Princess);
    field.read = [] { return Stored("DungeonMasterType"); };  // its number, while others are told by name
    return field;
}

}  // namespace

SaveField SaveField::Required(Need how) const {
    SaveField field = *this;
    field.need = how;
    return field;
}

SaveField SaveField::AlwaysRequired(Need how) const {
    SaveField field = Required(how);
    field.oldNeed = how;
    return field;
}

SaveField SaveField::Checked(Check how) const {
    SaveField field = *this;
    field.check = how;
    return field;
}

// Each saved value stands here, or in the test's list of what stays on its device. New ones follow at the end: readers go by
// name, and may lack them.
const std::vector<SaveField>& SaveFields() {
    using enum Old;
    using Check = SaveField::Check;
    constexpr auto Present = SaveField::Need::Present;
    static const std::vector<SaveField> fields{
        Whole("Tutorial").Checked(Check::Count).AlwaysRequired(),
        Whole("TutorialClear"),
        Whole("TutorialDie"),
        Whole("TutorialStone"),
        Whole("TutorialBattle"),
        Whole("TutorialPet"),
        Whole("MenuFolded"),
        Moment("ADGachaTime"),
        Moment("ADGetExpTime"),
        Moment("PurchaseGoldADTime"),
        Moment("PurchaseHourGlassADTime"),
        Moment("PurchaseBuffADTime"),
        Moment("NightTimePushTime"),
        Day("DailyRewardDate"),

        Each<PlayerType>("PlayerUnlock", ByPlace).AlwaysRequired(),
        Each<PlayerType>("PlayerPiece", ByPlace).Required(),
        Each<PlayerType>("PlayerLevel", ByPlace).Required(),
        Each<PlayerType>("PlayerPlusLevel", ByPlace).Required(),
        Each<PlayerType>("PlayerPlusExperience", ByPlace),
        Each<PlayerType>("PlayerPassiveAlterA", ByPlace),
        Each<PlayerType>("PlayerPassiveAlterB", ByPlace),
        Each<PlayerType>("PlayerUltimateSkill", ByPlace),
        Each<PlayerType>("PlayerMedal"),
        Each<PlayerType>("PlayerAbyssLevel", ByPlace),
        Each<PlayerType>("PlayerAbyssExperience", ByPlace, "PlayerAbyssExp_*"),
        Each<PlayerType>("PlayerAbyssPoint", ByPlace),

        Each<PetType>("PetUnlock", ByPlace).Required(),
        Whole("PetEscape"),
        Each<NPCType>("NPCEscape", ByPlace).Required(),
        Each<MonsterType>("MosterExperience", ByPlace, "*_Experience"),

        AlterWord("AlterType1"), AlterWord("AlterType2"), AlterWord("AlterType3"),
        AlterWord("AlterType4"), AlterWord("AlterType5"), AlterWord("AlterType6"),
        AlterWord("BanAlterType1"), AlterWord("BanAlterType2"), AlterWord("BanAlterType3"),
        AlterWord("BanAlterType4"), AlterWord("BanAlterType5"), AlterWord("BanAlterType6"),
        AlterWord("SpiritAlterType1"), AlterWord("SpiritAlterType2"), AlterWord("SpiritAlterType3"),
        AlterWord("SpiritAlterType4"), AlterWord("SpiritAlterType5"), AlterWord("SpiritAlterType6"),
        Each<SynergyType>("SynergyUnlock", ByPlace),

        Whole("MakingArtifactIndex"),
        Whole("PlayTime", "PlayTimer").Checked(Check::No).AlwaysRequired(),
        Whole("PlayTimeHour").Checked(Check::No).AlwaysRequired(),
        Gold().AlwaysRequired(),
        Whole("DestinyAlter"),
        Whole("AlterBanUpgrade"),
        Whole("InventorySlotCount"),
        Master(),
        Whole("BossClear"),
        Whole("SelectedStage"),
        Text("Inventory").AlwaysRequired(Present),
        Text("Artifact").Required(Present),
        Text("Stone").Required(Present),
        Moment("MakingArtifactStartTimer"),
        Moment("MakingArtifactEndTimer"),

        Whole("DungeonMasterDialogIndex"),
        Whole("MonsterScholarDialogIndex"),
        Whole("BlackSmithDialogIndex"),
        Whole("ShamanDialogIndex"),
        Whole("FortuneTellerDialogIndex"),
        Whole("KnightDialogIndex"),
        Whole("PriestDialogIndex"),
        Whole("MysticDialogIndex"),
        Kind("SelectedLanguage", LanguageCode::USA, lastOf<LanguageCode>),
        Whole("StageStart"),
        Whole("DungeonLevel").Required(),
        Text("NeedEssence", "MonsterEssence1_MonsterEssence2_MonsterEssence3", "NeedEssences"),
        Each<NeedEssence>("UseEssence", ByPlace).Required(),
        Whole("BestScore"),
        Kind("SelectedPlayerType", PlayerType::SwordMan, lastOf<PlayerType>),
        Kind("SelectedPetType", PetType::Total, PetType::Total),

        Each<PlayerType>("PlayerSkin").Required(),
        Each<PlayerType>("PlayerSkinOwn").Required(),
        Each<Achieve>("AchieveCount", ByPlace).Required(),
        Whole("MaxAchieveReward0", "MaxAchieveReward_0"),
        Whole("MaxAchieveReward1", "MaxAchieveReward_1"),
        Whole("MaxAchieveReward2", "MaxAchieveReward_2"),
        Each<PlayerType>("PlayerAttackBlessLevel"),
        Each<PlayerType>("PlayerHPBlessLevel"),
        Each<PlayerType>("PlayerShieldBlessLevel"),
        Whole("BanPlusCount"),

        Whole("AbyssEnter"),
        Whole("AbyssClear"),
        Whole("AbyssLevel").Required(),
        Whole("AbyssLevelLimit"),
        Whole("ChestLevel"),
        Whole("ChestExperience"),
        Moment("TreasureBuffTime"),

        Each<ArcadeMode>("ArcadeUnlock").Required(),
        Each<ArcadeMode>("ArcadeClear"),
        Each<ArcadeWaveBossType>("ArcadeWaveBossClear"),
        Whole("TileSkinIndex"),
        Looks<ArcadeTileSkin>("ArcadeTileSkinUnlock", "Floor"),
        Whole("TorchSkinIndex"),
        Looks<ArcadeTorchSkin>("ArcadeTorchSkinUnlock", "Torch"),
        Whole("CampfireSkinIndex"),
        Looks<ArcadeCampfireSkin>("ArcadeCampfireSkinUnlock", "CampFire"),
        Day("ArcadeCoinADDate"),
        Moment("ArcadeCoinTime"),
        Maybe("UsedEventCoupons"),
        Whole("DailyWeekCheck"),

        // Records of other versions end here
        Whole("GateBlueOpen"),
        Whole("GatePurpleOpen"),
        Maybe("GoldenGhoulHP"),
        Whole("GoldenGhoulKillCount"),
        Each<ArcadeWaveBossType>("AbyssFirstKill", Named, "*_AbyssFirstKill"),
        Whole("AbyssEyeClear"),
        Whole("ArcadeClear_RewardCount"),
        Maybe("AbyssMiddleSaveSelectedStage"),
        Maybe("AbyssMiddleSaveFloor"),
        Maybe("AbyssMiddleSaveLoadCount"),
        Maybe("AbyssMiddleSaveDate"),
        Maybe("AbyssMiddleSavePlayerData"),
        Maybe("AbyssMiddleSaveAlter"),
        Maybe("AbyssMiddleSaveSynergy"),
        Maybe("AbyssBestLevelScore"),
        Maybe("ArcadeBestScoreEnemyWave"),
        Maybe("ArcadeBestScoreRagePalace"),
        Maybe("ArcadeBestScoreRageAbyss"),
        Maybe("ArcadeBestScoreRandomAlter"),
        Maybe("ArcadeBestScoreShackles"),
        Whole("ArcadeADCount"),
    };
    return fields;
}
