#include "meta/Infomation.h"

#include <fmt/format.h>

#include "characters/HeroAttack.h"
#include "data/InterfaceTypes.h"
#include "data/NPCTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerGachaData.h"
#include "data/PlayerProgressData.h"
#include "data/StringManager.h"
#include "data/Texts.h"
#include "engine/Device.h"
#include "engine/Records.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "ui/UIManager.h"

COMPONENT(Infomation);

// What a text as "Royal:1/Hardcore:0" says of a name. A part that is damaged is passed over.
static int NumberOf(std::string_view name, const std::string& text) {
    int found = 0;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('/', start), text.size());
        const std::string_view part = std::string_view(text).substr(start, end - start);
        start = end + 1;
        if (!part.starts_with(name) || !part.substr(name.size()).starts_with(':')) continue;
        if (int number = 0; ReadSaved(part.substr(name.size() + 1), number)) found = number;
    }
    return found;
}

SavedTable<PlayerType, int> Infomation::playerUnlock{"PlayerUnlock_"};
SavedTable<PlayerType, int> Infomation::playerPiece{"PlayerPiece_"}, Infomation::playerLevel{"PlayerLevel_"};
SavedTable<PlayerType, int> Infomation::playerPlusLevel{"PlayerPlusLevel_"}, Infomation::playerPlusExperience{"PlayerPlusExperience_"};
SavedTable<PlayerType, int> Infomation::playerPassiveAlterA{"PlayerPassiveAlterA_", -1}, Infomation::playerPassiveAlterB{"PlayerPassiveAlterB_", -1};
SavedTable<PlayerType, int> Infomation::playerUltimateSkill{"PlayerUltimateSkill_"};
SavedTable<PlayerType, std::string> Infomation::playerMedal{"PlayerMedal_"};
SavedTable<PlayerType, int> Infomation::playerAbyssLevel{"PlayerAbyssLevel_"}, Infomation::playerAbyssPoint{"PlayerAbyssPoint_"};
SavedTable<PlayerType, float> Infomation::playerAbyssExperience{"PlayerAbyssExp_"};
SavedTable<PlayerType, int> Infomation::playerSkin{"PlayerSkin_"};
SavedTable<PlayerType, std::string> Infomation::playerSkinOwn{"PlayerSkinOwn_"};
SavedTable<PetType, int> Infomation::petUnlock{"PetUnlock_"};
SavedTable<NPCType, int> Infomation::npcEscape{"NPCEscape_"};
bool Infomation::HasPet(PetType type) { return petUnlock[type] > 0; }
bool Infomation::allPetUnlock() { return std::ranges::none_of(petUnlock, [](int unlock) { return unlock <= 0; }); }

Infomation::Infomation() = default;

void Infomation::OnCreated() {
    Singleton::OnCreated();
    if (!IsKept()) return ThisObject().Destroy();
    ThisObject().KeepOverScenes();
    StringManager::Chosen = [] { return services.Progression ? services.Progression->SelectedLanguage() : LanguageCode::USA; };
    isDie = false;
    InfomationInit();
    Store::TakenBack.Add(this, &Infomation::RefreshGoldPresentation);
}

// ---- Loading ----

void Infomation::InfomationInit() {
    for (PlayerType type : Kinds<PlayerType>()) LoadHero(type);
    for (PlayerType type : Kinds<PlayerType>()) LoadSkins(type);
    SkinUnlock(PlayerType::Shaman, 1);
    if (playerLevel[PlayerType::Poor] == maxLevel && !OwnsSkin(PlayerType::Poor, 1)) {
        SkinUnlock(PlayerType::Poor, 1);
        playerSkin[PlayerType::Poor] = 1;
    }
    LoadPetGuide();
    if (dungeonMasterType != 0 && dungeonMasterType != 1) dungeonMasterType = 0;
    if (ControllerSize < 0 || ControllerSize > 2) ControllerSize = 1;

    if (!gold.IsStored()) {  // a new player
        gold = 2500;
        FirstCampGoldSummonState = 1;
    }
    Gold(gold);
    KeepRun();
    AutoSave = false;  // whatever was stored
    // A player keeps what he is used to when a later version has other defaults.
    for (AnySaved* option : std::initializer_list<AnySaved*>{&DestinyAlter, &AlterBanUpgrade, &IsInputBufferRate, &IsVibration, &ControllerMiniMode,
                                                             &OneHandMode, &ControllerDir, &ControllerSize, &Notification})
        option->Write();
    const bool isLanguage = selectedLanguage.IsStored() && selectedLanguage >= 0 && selectedLanguage < Int(LanguageCode::Total);
    SelectedLanguage(isLanguage ? SelectedLanguage() : LanguageOf(Device::facts.language, Device::facts.region));
}

void Infomation::LoadHero(PlayerType type) {
    if (playerUnlock[type] <= 0 && RecordOf<PlayerGachaData>().opensAllHeroes) playerUnlock[type] = 2;
    auto limit = [](Saved<int>& value, int most) {
        if (value < 0 || value > most) value = std::clamp(value(), 0, most);
    };
    limit(playerLevel[type], maxLevel);  // tables are read by it
    limit(playerPlusLevel[type], maxPlusLevel);
    limit(playerPiece[type], playerMaxPiece[std::min(playerLevel[type](), maxLevel - 1)]);
    limit(playerPlusExperience[type], playerPlusLevelNeedExp[std::min(playerPlusLevel[type](), maxPlusLevel - 1)]);

    const std::string oldKey = "PlayerAbyssExperience_" + std::string(Name(type));
    if (playerAbyssExperience[type].IsStored() || !Store::Has(oldKey)) return;
    playerAbyssExperience[type] = static_cast<float>(Store::GetInt(oldKey));  // saves of long ago held whole numbers
    Store::Delete(oldKey);
}

void Infomation::LoadSkins(PlayerType type) {
    SkinUnlock(type, 0);
    if (!playerSkin[type].IsStored() || !OwnsSkin(type, playerSkin[type])) playerSkin[type] = 0;
}

// The first pet is given by a guide. Where that was left half-way, the pet is taken back and the guide begins anew.
void Infomation::LoadPetGuide() {
    Saved<int>& pet = petUnlock[PetType::Chiken];
    if (tutorialPet < 0 || tutorialPet > 2) tutorialPet = petEscape == 1 ? 2 : 0;
    if (petEscape == 0 && pet >= 1 && tutorialPet == 2) {
        petEscape = 1;
        return;
    }
    if (petEscape == 1 && tutorialPet == 0) tutorialPet = 1;
    else if (tutorialPet > 1) return;
    if (pet >= 1) pet = 0;
}

// ---- Gold ----

int Infomation::AddGoldWithoutOverflow(int current, int delta) {
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{current} + delta, 0, std::numeric_limits<int>::max()));
}

void Infomation::Gold(int value) {
    gold = std::max(0, value);
    RefreshGoldPresentation();
}

void Infomation::AddGoldWithoutPresentation(int amount, bool includeActiveCheckpoint) {
    gold = AddGoldWithoutOverflow(gold, amount);
    auto game = services.Game.Get();
    if (includeActiveCheckpoint && game && game->checkPointMap) CheckPointGold = AddGoldWithoutOverflow(CheckPointGold, amount);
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
    if (hasCheckpoint && CheckPointGold != request.expectedCheckpointGold && CheckPointGold != request.targetCheckpointGold) return false;

    try {
        Store::Transaction change;  // all of it reaches the disk, or nothing
        gold = target;
        if (hasCheckpoint) CheckPointGold = request.targetCheckpointGold;
        if (hasReceipt) Store::SetText(request.receiptKey, request.receiptValue);
    } catch (const std::exception& error) {
        Logger::Error(std::string("[Gold] ") + error.what());
        return false;
    }
    RefreshGoldPresentation();
    return true;
}

void Infomation::SelectedLanguage(LanguageCode value) {
    selectedLanguage = Int(value);
    if (services.Strings) services.Strings->ShowLanguage();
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

bool Infomation::OwnsSkin(PlayerType type, int index) const {
    auto& skins = ProgressData(type).skinDatas;
    if (index < 0 || index >= static_cast<int>(skins.size())) return false;
    return index == 0 || NumberOf(skins[static_cast<std::size_t>(index)].name, playerSkinOwn[type]) == 1;
}

void Infomation::SkinUnlock(PlayerType type, int index) {
    auto& skins = ProgressData(type).skinDatas;
    if (index < 0 || index >= static_cast<int>(skins.size())) return;
    std::string text;
    for (int i = 0; const PlayerSkinData& skin : skins) {
        text += fmt::format("{}{}:{:d}", i ? "/" : "", skin.name, i == index || OwnsSkin(type, i));
        ++i;
    }
    playerSkinOwn[type] = text;
}

bool Infomation::HasMedal(PlayerType type, MedalType medal) { return NumberOf(Name(medal), playerMedal[type]) != 0; }

void Infomation::MedalUnlock(PlayerType type, MedalType medal) {
    if (Int(medal) >= Int(MedalType::Total) || HasMedal(type, medal)) return;
    std::string text;
    for (MedalType each : Kinds<MedalType>())
        text += fmt::format("{}{}:{:d}", text.empty() ? "" : "/", Name(each), each == medal || HasMedal(type, each));
    playerMedal[type] = text;
}

void Infomation::ShowSkin(Player& player, int index) {
    for (const PlayerSkin& skin : player.playerSkins) skin.skinObject->SetActive(false);
    const PlayerSkin& skin = player.playerSkins.at(static_cast<std::size_t>(index));
    skin.skinObject->SetActive(true);
    player.thisRenderer = skin.skinRenderer;
    player.thisAnimator = skin.skinAnimator;
    player.thisPlayerAttack = skin.skinObject->Find<HeroAttack>();
    player.skinIndex = index;
    player.Direction(player.Direction());      // as the other one stood
    player.DrawOnRow(static_cast<int>(player.ThisObject().Position().y));
    player.AnimaitonSpeedInit();
}

void Infomation::SetSkin(PlayerType type, int index) {
    if (!OwnsSkin(type, index)) return;
    Player& player = *services.Game->playerList.at(static_cast<std::size_t>(type));
    ShowSkin(player, index);
    playerSkin[type] = index;
}

void Infomation::InitSkin(Player& player) {
    const int index = playerSkin[player.playerType];
    ShowSkin(player, OwnsSkin(player.playerType, index) ? index : 0);
}

// ---- Levels beyond the last ----

void Infomation::AddPlusExperience(PlayerType type, int plusExperience) {
    if (playerLevel[type] != maxLevel) return;
    const int level = playerPlusLevel[type];
    Saved<int>& experience = playerPlusExperience[type];
    if (level % 2 == 1) {
        experience += plusExperience;
        PlusLevelInit(type);
    } else if (level < maxPlusLevel && experience < playerPlusLevelNeedExp[level]) {  // the step itself costs materials
        experience = std::min(experience + plusExperience, playerPlusLevelNeedExp[level]);
    }
    PlayerPlusLevelExperienceChange();
}

void Infomation::PlusLevelInit(PlayerType type) {
    int level = playerPlusLevel[type], experience = playerPlusExperience[type];
    if (level >= maxPlusLevel) return;
    while (level < maxPlusLevel && experience >= playerPlusLevelNeedExp[level]) experience -= playerPlusLevelNeedExp[level++];
    playerPlusLevel[type] = level;
    playerPlusExperience[type] = experience;
}

void Infomation::AbyssLevelInit(PlayerType type) {
    const int before = playerAbyssLevel[type];
    const int level = static_cast<int>(std::min(playerAbyssExperience[type] / static_cast<float>(needAbyssExperience), 9999.0f));
    playerAbyssLevel[type] = level;
    if (level > before) {
        playerAbyssPoint[type] += level - before;
        services.Ui->ShowNewPin(UnderPanel::AbyssBless);
    }
    PlayerAbyssExperienceChange();
}
