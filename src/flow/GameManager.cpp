#include "flow/GameManager.h"

#include "characters/Player.h"
#include "characters/SwipeDetector.h"
#include "combat/BuffDebuffManager.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/PetTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapLobby.h"
#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/Store.h"
#include "flow/ArcadeManager.h"
#include "flow/TransitionManager.h"
#include "flow/TutorialScene.h"
#include "meta/ArtifactManager.h"
#include "meta/BalanceAlterManager.h"
#include "meta/DarkShamanManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/MysticManager.h"
#include "meta/PlayerSelect.h"
#include "meta/PriestManager.h"
#include "meta/TreasureManager.h"
#include "save/UserDataManager.h"
#include "tutorial/Guides.h"
#include "tutorial/TutorialPetManager.h"
#include "ui/Alram.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

COMPONENT(GameManager);

Saved<PlayerType> GameManager::storedPlayerType{"SelectedPlayerType", PlayerType::Total};
Saved<PetType> GameManager::selectedPetType{"SelectedPetType", PetType::Total};

GameManager::GameManager() : selectedNPC(NPCType::Total) {}

static bool CameFrom(const char* scene) {
    return services.Progression->prevSceneName.find(scene) != std::string::npos;
}

// ---- Start ----

void GameManager::OnCreated() {
    Singleton::OnCreated();
    if (!mainCamera) mainCamera = Camera::Main();
    LoadSelection();
    PlaceHeroes();
    for (auto& pet : petList)
        if (pet) pet->ThisObject().SetActive(false);

    if (!::IsTutorialScene()) {
        const bool isGuided = Guides::areOn && services.Progression->tutorial < 3;
        if (Ref<Player> player = CurPlayer(); player && services.Grid->curMap)
            player->ThisObject().Position(isGuided ? services.Grid->tutorialPosition : services.Grid->curMap->prevPosition);
    } else if (selectedPlayerType > PlayerType::Magician) {
        selectedPlayerType = PlayerType::SwordMan;
    }
    if (Ref<Player> player = CurPlayer()) player->ThisObject().SetActive(true);
    if (Ref<Pet> pet = CurPet()) pet->ThisObject().SetActive(true);
    for (Saved<bool>* option : {&IsDisplayDMG, &IsKeypadVisible, &ADsBallon}) option->Write();
    for (Saved<DateTime>* time : {&adGachaTime, &adGetExpTime, &purchaseGoldADTime, &purchaseHourGlassADTime, &purchaseBuffADTime, &arcadeCoinTime})
        if (*time != DateTime()) time->Write();  // in the form of today
    services.UserData->PreLoad();
}

// The scene names the heroes in any order; who is missing leaves a gap.
void GameManager::PlaceHeroes() {
    std::vector<Ref<Player>> placed(Count<PlayerType>);
    for (auto& player : playerList) {
        if (!player) continue;
        player->ThisObject().SetActive(false);
        auto& place = placed[static_cast<std::size_t>(player->playerType)];
        if (place) Log::Error("two heroes have the playerType " + std::string(Name(player->playerType)) + ": the second can't be played");
        else place = player;
    }
    playerList = std::move(placed);
}

void GameManager::LoadSelection() {
    if (storedPlayerType != PlayerType::Total) selectedPlayerType = storedPlayerType;
    else if (storedPlayerType.IsStored()) RestoreFallbackPlayerType();
}

void GameManager::RestoreFallbackPlayerType() {
    for (PlayerType hero : {PlayerType::SwordMan, PlayerType::Archer, PlayerType::Magician}) {
        if (services.Progression->playerUnlock[hero] != 1) continue;
        selectedPlayerType = hero;
        return;
    }
}

constexpr std::string_view dayStart = "utc-day:";

std::string SavedText(const BusinessDay& day) {
    const bool isOpen = day == DateTime() || day == DateTime::Latest();
    return std::string(dayStart) + (isOpen ? day == DateTime() ? "min" : "max" : day.Text("%Y-%m-%d"));
}

bool ReadSaved(std::string_view text, BusinessDay& value) {
    if (!text.starts_with(dayStart)) return false;
    text.remove_prefix(dayStart.size());
    const auto day = text == "min" ? DateTime() : text == "max" ? DateTime::Latest() : DateTime::Parse(std::string(text) + "T00:00:00.0000000Z");
    if (day) value = *day;
    return day.has_value();
}

void GameManager::OnEnabled() {
    Scenes::Loaded.Add(this, &GameManager::HandleSceneLoaded);
}

void GameManager::OnDisabled() {
    Scenes::Loaded.Remove(this, &GameManager::HandleSceneLoaded);
    services.Transitions->CancelFloorTransitionReservation(this);
}

void GameManager::OnDestroyed() {}

void GameManager::OnFirstFrame() {
    services.Sound->BGMPlay();
    sessionStartTime = lastEngagementLogTime = Clock::RealTime();
    isTutorialScene = ::IsTutorialScene();
    FadeInFirstTime();
    services.Transitions->LobbyArrived();
    if (!isTutorialScene) Start(ResumeResultAction());
}

void GameManager::FadeInFirstTime() {
    auto& transitions = services.Transitions;
    if (isTutorialScene) {
        services.Sound->BGMPlay(services.Sound->tutorialBGM);
    } else if (CameFrom("Tutorial")) {
        if (transitions->screenTransitionBlack) transitions->screenTransitionBlack->SetActive(false);
        transitions->FloorTransitionIn();
        if (screenTransitionMask) screenTransitionMask->SetActive(false);
    } else if (CameFrom("Splash")) {
        transitions->ScreenFadeInBlack(TransitionManager::quickFade);
    } else if (!transitions->TryCompleteFloorTransitionSceneLoadHandoff()) {
        ScreenFadeIn();
    } else if (screenTransitionMask) {
        screenTransitionMask->SetActive(false);
    }
}

void GameManager::HandleSceneLoaded(const Scene& scene, SceneMode) {
    if (!mainCamera) mainCamera = Camera::Main();
    if (services.Alert->IsOpend()) services.Alert->Close();
    Clock::timeScale = 1;  // a pause that was opened on the way out went with its scene
    if (services.Transitions->screenTransitionBlack) services.Transitions->screenTransitionBlack->SetActive(false);
    if (scene.name == "Game" && CameFrom("Tutorial")) {
        if (screenTransitionMask) screenTransitionMask->SetActive(false);
        Start(ForceRestoreHudAfterSceneLoad());
    } else if (scene.name == "Game" && !CameFrom("Splash") && screenTransitionMask) {
        screenTransitionMask->SetActive(true);  // black, so that nothing is seen before it opens
    }
}

Routine GameManager::ForceRestoreHudAfterSceneLoad() {
    co_await NextFrame;
    services.Ui->ForceRestoreHudAndInput("Tutorial->Game sceneLoaded");
}

// ---- Who plays ----

template <class T, class E>
static Ref<T> Entry(const std::vector<Ref<T>>& list, E type) {
    auto i = static_cast<std::size_t>(type);
    return i < list.size() ? list[i] : nullptr;
}

Ref<Player> GameManager::CurPlayer() const { return Entry(playerList, selectedPlayerType); }
Ref<Pet> GameManager::CurPet() const { return selectedPetType == PetType::Total ? nullptr : Entry(petList, selectedPetType()); }

bool GameManager::PlayerFindable() const {
    Ref<Player> player = CurPlayer();
    return player && player->ExistHP() && !player->isHide;
}

bool GameManager::HasAvailableGachaPlayer() const {
    return !PlayerSelect::gachaNormalPlayerList().empty() || !PlayerSelect::gachaSpecialPlayerList().empty();
}

// ---- The camp fire ----

void GameManager::KeepRun() {
    checkPointMap = services.Grid->curMap;
    lyingAtFire.clear();
    for (const Ref<Item>& item : checkPointMap->itemList) lyingAtFire.push_back({item->itemType, item->itemValue, item->beam, item->once, item->ThisObject().Position()});
    checkPointPosition = CurPlayer()->ThisObject().Position();
    atFire = *this;
    CurPlayer()->KeepRun();
    if (const auto pet = CurPet()) pet->KeepRun();
    services.Grid->KeepRun();
    services.Progression->KeepRun();
    services.Inventory->KeepRun();
    services.Artifacts->KeepRun();
    services.Buffs->KeepRun();
    services.MonsterShop->KeepRun();
    services.Mystic->KeepRun();
    services.DarkShaman->KeepRun();
    services.BalanceAlter->KeepRun();
    services.Priest->KeepRun();
    services.Treasures->KeepRun();
}

void GameManager::RestoreRun() {
    services.Buffs->PrepareForMapUnload();
    services.ObjectPools->PushAllMapObjects(checkPointMap);
    CurPlayer()->RestoreRun();  // only the living can take a cell
    services.Grid->RestoreRun();
    const bool isEssenceLeft = std::ranges::count(checkPointMap->itemList, ItemType::AbyssEssence, [](auto& item) { return item->itemType; }) > 0;
    if (!isEssenceLeft) std::erase_if(lyingAtFire, [](const Lying& item) { return item.type == ItemType::AbyssEssence; });  // what it gave is his for good
    services.ObjectPools->PushAll(PoolCategory::Item);  // now, since what sleeps with its room only goes a frame later
    static_cast<RunCounts&>(*this) = atFire;
    services.Progression->RestoreRun();
    services.Inventory->RestoreRun();
    services.Artifacts->RestoreRun();
    services.Buffs->RestoreRun();
    services.MonsterShop->RestoreRun();
    services.Mystic->RestoreRun();
    services.DarkShaman->RestoreRun();
    services.BalanceAlter->RestoreRun();
    if (const auto pet = CurPet()) pet->RestoreRun();
    services.Priest->RestoreRun();
    services.Treasures->RestoreRun();
    CurPlayer()->RestoreRun();  // again, since his maximum depends on all that he holds
    CurPlayer()->StartAfresh(Player::Afresh::AtFire);
    std::ranges::for_each(lyingAtFire, &Lay);
}

void GameManager::TakeGoldAtFire(int gold) {
    for (Lying& item : lyingAtFire) {
        if (item.type != ItemType::Gold) continue;
        const int part = std::min(item.value, gold);
        item.value -= part, gold -= part;
    }
    std::erase_if(lyingAtFire, [](const Lying& item) { return item.type == ItemType::Gold && item.value < 1; });
}

void GameManager::Lay(const Lying& item) {
    if (item.once && *item.once) return;       // he has it for good
    const auto lying = services.ObjectPools->SpawnItem(item.place, &services.Grid->curMap->RuntimeObjectRoot(), item.type, item.value, item.beam);
    if (lying) lying->once = item.once;
}

void GameManager::OnGoldenGhoulStatue(bool value) {
    onGoldenGhoulStatue = value;
    if (services.Ui->hud && services.Ui->Hud().goldenGhoulStatueIcon) services.Ui->Hud().goldenGhoulStatueIcon->SetActive(value);
}

// ---- Another hero, another pet ----

void GameManager::SelectPlayer() {
    Infomation& profile = *services.Progression;
    if (const auto camp = services.Grid->curMap.As<MapLobby>()) {
        const Ref<Object> balloon = camp->campFirePetTutorialBallon;
        if ((profile.petEscape == 1 && profile.tutorialPet < 2) || (balloon && balloon->IsActive())) {
            profile.tutorialPet = 1;
            if (services.TutorialPet) services.TutorialPet->ThisObject().Destroy();
            if (balloon) balloon->SetActive(false);
        }
    }
    services.PlayerSelection->OpenPanel();
}

void GameManager::SwitchPlayer(PlayerType type) {
    const Ref<Player> former = CurPlayer(), chosen = Entry(playerList, type);
    services.Treasures->BuffOff();
    former->StartAfresh(Player::Afresh::OldChosen);
    if (chosen && chosen != former) {
        services.Input->CancelInterruptedInput();
        const HeldBlessings::Run held = std::exchange(services.Buffs->run, {});  // what is seen of them goes over to him
        services.Buffs->Follow();
        chosen->lightTransform->LocalScale(former->lightTransform->LocalScale());
        former->lightTransform->LocalScale(1);
        former->ThisObject().SetActive(false);  // first: it puts him back on his cell, if he was between two
        chosen->ThisObject().Position(former->ThisObject().Position());
        selectedPlayerType = storedPlayerType = type;
        chosen->ThisObject().SetActive(true);
        chosen->Init();  // he may have gained a level since
        services.Input->curPlayer = services.Buffs->curPlayer = chosen;
        services.Buffs->TakeOver(held);
        Store::TrySave();  // he is here again, however the game ends
    } else {
        services.Progression->InitSkin(*former);
    }
    CurPlayer()->StartAfresh(Player::Afresh::NewChosen);
    CurPlayer()->AnimaitonSpeedInit();
}

void GameManager::SwitchPet(PetType type) {
    const Ref<Pet> former = CurPet(), chosen = type == PetType::Total ? nullptr : Entry(petList, type);
    if (type == selectedPetType || (type != PetType::Total && !chosen)) return;
    if (former) former->ThisObject().SetActive(false);
    selectedPetType = type;
    if (chosen) chosen->ThisObject().SetActive(true);
}
