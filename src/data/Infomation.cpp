#include "data/Infomation.h"

#include <fmt/format.h>

#include "characters/HeroAttack.h"
#include "data/Texts.h"
#include "engine/Device.h"
#include "engine/Records.h"
#include "engine/Store.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "ui/UIManager.h"

COMPONENT(Infomation);

// "PlayerLevel_" and a hero is "PlayerLevel_SwordMan".
template <class E>
static std::string KeyOf(const char* prefix, E kind) { return std::string(prefix).append(Name(kind)); }

static std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> parts;
    for (std::size_t start = 0; !text.empty() && start <= text.size();) {
        std::size_t end = std::min(text.find(separator, start), text.size());
        parts.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

// Calls `take` for each "name:number" of a stored text. A part that is damaged is skipped.
static void ForEachNumber(const std::string& text, auto take) {
    for (const std::string& part : Split(text, '/')) {
        auto colon = part.find(':');
        int number = 0;
        const char* end = part.data() + part.size();
        if (colon == part.npos) continue;
        auto [stop, error] = std::from_chars(part.data() + colon + 1, end, number);
        if (error == std::errc{} && stop == end) take(part.substr(0, colon), number);
    }
}

Infomation::Infomation() = default;

void Infomation::OnCreated() {
    Singleton::OnCreated();
    if (!IsKept()) return ThisObject().Destroy();
    ThisObject().KeepOverScenes();
    isDie = false;
    InfomationInit();
    Store::TakenBack.Add(this, &Infomation::ReadAgain);
}

// What was taken back must not be stored again with the next change. The fire's gold belongs to the run, not to the store.
void Infomation::ReadAgain() {
    const int atFire = checkPointGold;
    InfomationInit();
    checkPointGold = atFire;
}

// ---- Loading ----

void Infomation::InfomationInit() {
    bossClear = Store::GetInt("BossClear");
    stageStart = Store::GetInt("StageStart");
    for (PlayerType type : Kinds<PlayerType>()) LoadHero(type);
    allPlayerUnlock = true;  // locked ones were just opened

    allPetUnlock = true;
    for (PetType pet : Kinds<PetType>()) {
        petUnlock[pet] = Store::GetInt(KeyOf("PetUnlock_", pet));
        if (petUnlock[pet] == 0) allPetUnlock = false;
    }
    for (PlayerType type : Kinds<PlayerType>()) LoadSkins(type);
    if (playerSkinOwn[PlayerType::Shaman].at(1) == 0) SkinUnlock(PlayerType::Shaman, 1);
    if (playerLevel[PlayerType::Poor] == maxLevel && playerSkinOwn[PlayerType::Poor].at(1) == 0) {
        SkinUnlock(PlayerType::Poor, 1);
        playerSkin[PlayerType::Poor] = 1;
        Store::SetInt("PlayerSkin_Poor", 1);
    }
    for (NPCType npc : Kinds<NPCType>()) npcEscape[npc] = Store::GetInt(KeyOf("NPCEscape_", npc));
    LoadPetGuide();

    int master = Store::GetInt("DungeonMasterType");
    bool isMaster = master == 0 || master == 1;
    DungeonMasterType = isMaster ? ::DungeonMaster{master} : ::DungeonMaster::Prince;
    if (!isMaster) Store::SetInt("DungeonMasterType", 0);

    if (Store::Has("Gold")) {
        Gold(Store::GetInt("Gold"));
    } else {  // a new player
        Gold(2500);
        Store::SetInt("FirstCampGoldSummonState", 1);
    }
    CheckPointGold(gold);
    DestinyAlter(Store::GetInt("DestinyAlter"));
    AlterBanUpgrade(Store::GetInt("AlterBanUpgrade"));
    AutoSave(false);  // whatever was stored
    IsInputBufferRate(Store::GetFloat("IsInputBufferRate", 0.8f));
    IsVibration(Store::GetBool("Vibration", true));
    ControllerMiniMode(Store::GetBool("ControllerMiniMode"));
    OneHandMode(Store::GetBool("OneHandMode"));
    ControllerDir(Store::GetInt("ControllerDir"));
    ControllerSize(Store::GetInt("ControllerSize", 1));
    int language = Store::GetInt("SelectedLanguage", -1);
    SelectedLanguage(language >= 0 && language < Int(LanguageCode::Total) ? LanguageCode{language}
                                                                             : LanguageOf(Device::facts.language, Device::facts.region));
    if (!Store::Has("Notification")) Store::SetBool("Notification", true);
    UsedEventCoupons = Split(Store::GetText("UsedEventCoupons"), ';');

    for (auto& [key, field] : {std::pair{"Tutorial", &tutorial}, {"TutorialClear", &tutorialClear}, {"TutorialDie", &tutorialDie},
                               {"TutorialStone", &tutorialStone}, {"TutorialBattle", &tutorialBattle}, {"TutorialPet", &tutorialPet}})
        *field = Store::GetInt(key, *field);
}

void Infomation::LoadHero(PlayerType type) {
    playerUnlock[type] = Store::GetInt(KeyOf("PlayerUnlock_", type));
    if (playerUnlock[type] == 0) Store::SetInt(KeyOf("PlayerUnlock_", type), playerUnlock[type] = 2);
    playerPiece[type] = Store::GetInt(KeyOf("PlayerPiece_", type));
    playerLevel[type] = std::clamp(Store::GetInt(KeyOf("PlayerLevel_", type)), 0, maxLevel);  // tables are read by it
    playerPlusLevel[type] = std::clamp(Store::GetInt(KeyOf("PlayerPlusLevel_", type)), 0, maxPlusLevel);
    playerPlusExperience[type] = Store::GetInt(KeyOf("PlayerPlusExperience_", type));
    playerPassiveAlterA[type] = Store::GetInt(KeyOf("PlayerPassiveAlterA_", type), -1);
    playerPassiveAlterB[type] = Store::GetInt(KeyOf("PlayerPassiveAlterB_", type), -1);
    playerUltimateSkill[type] = Store::GetInt(KeyOf("PlayerUltimateSkill_", type));

    playerMedal[type] = {};
    ForEachNumber(Store::GetText(KeyOf("PlayerMedal_", type)), [&](const std::string& name, int value) {
        if (auto medal = Parse<MedalType>(name); medal && *medal != MedalType::Total) playerMedal[type][*medal] = value;
    });

    playerAbyssLevel[type] = Store::GetInt(KeyOf("PlayerAbyssLevel_", type));
    playerAbyssPoint[type] = Store::GetInt(KeyOf("PlayerAbyssPoint_", type));
    std::string key = KeyOf("PlayerAbyssExp_", type), oldKey = KeyOf("PlayerAbyssExperience_", type);
    if (!Store::Has(key) && Store::Has(oldKey)) {  // saves of long ago held whole numbers
        Store::SetFloat(key, static_cast<float>(Store::GetInt(oldKey)));
        Store::Delete(oldKey);
    }
    playerAbyssExperience[type] = Store::GetFloat(key);
}

void Infomation::LoadSkins(PlayerType type) {
    auto& skins = ProgressData(type).skinDatas;
    auto& owned = playerSkinOwn[type];
    owned.assign(skins.size(), 0);
    owned.at(0) = 1;
    ForEachNumber(Store::GetText(KeyOf("PlayerSkinOwn_", type)), [&](const std::string& name, int value) {
        for (std::size_t i = 1; i < skins.size(); ++i)
            if (skins[i].name == name) owned[i] = value;
    });
    SkinUnlock(type, 0);
    int selected = Store::GetInt(KeyOf("PlayerSkin_", type), -1);
    bool isOwned = selected >= 0 && selected < static_cast<int>(owned.size()) && owned[static_cast<std::size_t>(selected)] == 1;
    playerSkin[type] = isOwned ? selected : 0;
    if (!isOwned) Store::SetInt(KeyOf("PlayerSkin_", type), 0);
}

// The first pet is given by a guide. Where that was left half-way, the pet is taken back and the guide begins anew.
void Infomation::LoadPetGuide() {
    petEscape = Store::GetInt("PetEscape");
    int guide = Store::GetInt("TutorialPet"), pet = Store::GetInt("PetUnlock_Chiken");
    if (petEscape == 0 && pet >= 1 && guide == 2) return Store::SetInt("PetEscape", petEscape = 1);
    if (petEscape == 1 && guide == 0) Store::SetInt("TutorialPet", tutorialPet = 1);
    else if (guide > 1) return;
    if (pet >= 1) Store::SetInt("PetUnlock_Chiken", petUnlock[PetType::Chiken] = 0);
}

// ---- Gold ----

int Infomation::AddGoldWithoutOverflow(int current, int delta) {
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{current} + delta, 0, std::numeric_limits<int>::max()));
}

void Infomation::Gold(int value) {
    gold = std::max(0, value);
    Store::SetInt("Gold", gold);
    RefreshGoldPresentation();
}

void Infomation::AddGoldWithoutPresentation(int amount, bool includeActiveCheckpoint) {
    gold = AddGoldWithoutOverflow(gold, amount);
    Store::SetInt("Gold", gold);
    auto game = services.Game.Get();
    if (includeActiveCheckpoint && game && game->checkPointMap) checkPointGold = AddGoldWithoutOverflow(checkPointGold, amount);
}

void Infomation::AddGold(int amount, bool includeActiveCheckpoint) {
    AddGoldWithoutPresentation(amount, includeActiveCheckpoint);
    RefreshGoldPresentation();
}

void Infomation::RefreshGoldPresentation() {
    try {
        GoldChange();
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[Gold] 표시 갱신에 실패했습니다: ") + error.what());
    }
}

bool Infomation::TrySetGoldDurably(const GoldChangeRequest& request) {
    auto isGiven = [](const std::string& text) { return text.find_first_not_of(" \t") != text.npos; };
    int expected = std::max(0, request.expectedGold), target = std::max(0, request.targetGold);
    bool hasReceipt = isGiven(request.receiptKey) && isGiven(request.receiptValue);
    if (hasReceipt && Store::GetText(request.receiptKey) == request.receiptValue) return true;
    if (gold != expected && gold != target) return false;
    bool hasCheckpoint = request.expectedCheckpointGold >= 0 && request.targetCheckpointGold >= 0;
    if (hasCheckpoint && checkPointGold != request.expectedCheckpointGold && checkPointGold != request.targetCheckpointGold) return false;

    try {
        Store::Transaction change;  // all of it reaches the disk, or nothing
        Store::SetInt("Gold", target);
        if (hasReceipt) Store::SetText(request.receiptKey, request.receiptValue);
    } catch (const std::exception& error) {
        Logger::Error(std::string("[Gold] ") + error.what());
        return false;
    }
    gold = target;
    if (hasCheckpoint) checkPointGold = request.targetCheckpointGold;
    RefreshGoldPresentation();
    return true;
}

// ---- Options and counters ----

void Infomation::DestinyAlter(int value) { Store::SetInt("DestinyAlter", destinyAlter = value); }
void Infomation::AlterBanUpgrade(int value) { Store::SetInt("AlterBanUpgrade", alterBanUpgrade = value); }
void Infomation::AutoSave(bool value) { Store::SetBool("AutoSave", autoSave = value); }
void Infomation::IsInputBufferRate(float value) { Store::SetFloat("IsInputBufferRate", inputBufferRate = value); }
void Infomation::IsVibration(bool value) { Store::SetBool("Vibration", isVibration = value); }
void Infomation::ControllerMiniMode(bool value) { Store::SetBool("ControllerMiniMode", controllerMiniMode = value); }
void Infomation::OneHandMode(bool value) { Store::SetBool("OneHandMode", oneHandMode = value); }
void Infomation::ControllerDir(int value) { Store::SetInt("ControllerDir", controllerDir = value); }
void Infomation::ControllerSize(int value) { Store::SetInt("ControllerSize", controllerSize = value); }
void Infomation::SelectedLanguage(LanguageCode value) {
    selectedLanguage = value;
    Store::SetInt("SelectedLanguage", Int(value));
    LanguageChange();
}

// ---- Skins and medals ----

const PlayerProgressData& Infomation::ProgressData(PlayerType type) const { return RecordOf<PlayerProgressData>(Name(type)); }

std::string Infomation::CurPlayerSkinName() const {
    PlayerType type = services.Game->selectedPlayerType;
    return ProgressData(type).skinDatas.at(static_cast<std::size_t>(playerSkin[type])).name;
}

int Infomation::CurPlayerSkinPrice() const {
    PlayerType type = services.Game->selectedPlayerType;
    return ProgressData(type).skinDatas.at(static_cast<std::size_t>(playerSkin[type])).price;
}

std::string Infomation::SkinText(PlayerType type) const {
    std::string text;
    auto& skins = ProgressData(type).skinDatas;
    for (std::size_t i = 0; i < skins.size(); ++i)
        text += fmt::format("{}{}:{}", i ? "/" : "", skins[i].name, playerSkinOwn[type][i]);
    return text;
}

void Infomation::SkinUnlock(PlayerType type, int index) {
    auto& owned = playerSkinOwn[type];
    if (index < 0 || index >= static_cast<int>(ProgressData(type).skinDatas.size())) return;
    owned[static_cast<std::size_t>(index)] = 1;
    Store::SetText(KeyOf("PlayerSkinOwn_", type), SkinText(type));
}

void Infomation::MedalUnlock(PlayerType type, MedalType medal) {
    if (Int(medal) >= Int(MedalType::Total) || playerMedal[type][medal] != 0) return;
    playerMedal[type][medal] = 1;
    std::string text;
    for (MedalType each : Kinds<MedalType>())
        text += fmt::format("{}{}:{}", text.empty() ? "" : "/", Name(each), playerMedal[type][each]);
    Store::SetText(KeyOf("PlayerMedal_", type), text);
}

void Infomation::ShowSkin(Player& player, int index) {
    for (const PlayerSkin& skin : player.playerSkins) skin.skinObject->SetActive(false);
    const PlayerSkin& skin = player.playerSkins.at(static_cast<std::size_t>(index));
    skin.skinObject->SetActive(true);
    player.thisRenderer = skin.skinRenderer;
    player.thisAnimator = skin.skinAnimator;
    player.thisPlayerAttack = skin.skinObject->Find<HeroAttack>();
    player.skinIndex = index;
}

void Infomation::SetSkin(PlayerType type, int index) {
    auto& owned = playerSkinOwn[type];
    if (index < 0 || index >= static_cast<int>(owned.size()) || owned[static_cast<std::size_t>(index)] != 1) return;
    Player& player = *services.Game->playerList.at(static_cast<std::size_t>(type));
    ShowSkin(player, index);
    player.AnimaitonSpeedInit();
    playerSkin[type] = index;
    Store::SetInt(KeyOf("PlayerSkin_", type), index);
}

void Infomation::InitSkin(Player& player) {
    int index = playerSkin[player.playerType];
    auto& owned = playerSkinOwn[player.playerType];
    if (index < static_cast<int>(owned.size()) && owned[static_cast<std::size_t>(index)] == 1) ShowSkin(player, index);
}

// ---- Levels beyond the last ----

void Infomation::AddPlusExperience(PlayerType type, int plusExperience) {
    if (playerLevel[type] != maxLevel) return;
    int level = playerPlusLevel[type];
    int& experience = playerPlusExperience[type];
    if (level % 2 == 1) {
        experience += plusExperience;
        PlusLevelInit(type);
    } else if (level < maxPlusLevel && experience < playerPlusLevelNeedExp[level]) {  // the step itself costs materials
        experience = std::min(experience + plusExperience, playerPlusLevelNeedExp[level]);
        Store::SetInt(KeyOf("PlayerPlusExperience_", type), experience);
    }
    PlayerPlusLevelExperienceChange();
}

void Infomation::PlusLevelInit(PlayerType type) {
    int &level = playerPlusLevel[type], &experience = playerPlusExperience[type];
    if (level >= maxPlusLevel) return;
    while (level < maxPlusLevel && experience >= playerPlusLevelNeedExp[level]) experience -= playerPlusLevelNeedExp[level++];
    Store::SetInt(KeyOf("PlayerPlusLevel_", type), level);
    Store::SetInt(KeyOf("PlayerPlusExperience_", type), experience);
}

void Infomation::AbyssLevelInit(PlayerType type) {
    int before = playerAbyssLevel[type];
    int level = static_cast<int>(std::min(playerAbyssExperience[type] / static_cast<float>(needAbyssExperience), 9999.0f));
    Store::SetInt(KeyOf("PlayerAbyssLevel_", type), playerAbyssLevel[type] = level);
    if (level > before) {
        playerAbyssPoint[type] += level - before;
        Store::SetInt(KeyOf("PlayerAbyssPoint_", type), playerAbyssPoint[type]);
        services.Ui->ShowNewPin(UnderPanel::AbyssBless);
    }
    PlayerAbyssExperienceChange();
}
