#pragma once

#include "composition/Singletons.h"

// The managers of the scene, by the names that the rules use: services.Grid->GetNode(place). Each is asked for anew.
template <class T>
struct ManagerSlot {
    Ref<T> Get() const { return Singletons::Get<T>(); }
    T* operator->() const { return &*Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return bool(Get()); }
    operator Ref<T>() const { return Get(); }
};
struct Services {
    ManagerSlot<AbyssManager> Abyss;
    ManagerSlot<AchieveManager> Achievements;
    ManagerSlot<Alram> Alert;
    ManagerSlot<AlterManager> Alter;
    ManagerSlot<::Analytics> Analytics;
    ManagerSlot<ArcadeManager> Arcade;
    ManagerSlot<ArtifactManager> Artifacts;
    ManagerSlot<BalanceAlterManager> BalanceAlter;
    ManagerSlot<BuffDebuffManager> Buffs;
    ManagerSlot<CheatManager> Cheats;
    ManagerSlot<DarkShamanManager> DarkShaman;
    ManagerSlot<DialogManager> Dialogs;
    ManagerSlot<DungeonMasterManager> DungeonMaster;
    ManagerSlot<EventTokenManager> EventTokens;
    ManagerSlot<::FollowCamera> FollowCamera;
    ManagerSlot<GameManager> Game;
    ManagerSlot<GridManager> Grid;
    ManagerSlot<Infomation> Progression;
    ManagerSlot<InventoryManager> Inventory;
    ManagerSlot<Manager> ServerTime;
    ManagerSlot<MonsterBookManager> MonsterBook;
    ManagerSlot<MonsterShopManager> MonsterShop;
    ManagerSlot<MysticManager> Mystic;
    ManagerSlot<ObjectPoolManager> ObjectPools;
    ManagerSlot<PaletteSwapManager> PaletteSwap;
    ManagerSlot<PlayerSelect> PlayerSelection;
    ManagerSlot<PriestManager> Priest;
    ManagerSlot<RewardOfferGrants> Reward;
    ManagerSlot<ScreenShot> ScreenCapture;
    ManagerSlot<SoundManager> Sound;
    ManagerSlot<StringManager> Strings;
    ManagerSlot<SwipeDetector> Input;
    ManagerSlot<TextController> Texts;
    ManagerSlot<TransitionManager> Transitions;
    ManagerSlot<TreasureManager> Treasures;
    ManagerSlot<Tutorial2Manager> Tutorial2;
    ManagerSlot<Tutorial3Manager> Tutorial3;
    ManagerSlot<Tutorial4Manager> Tutorial4;
    ManagerSlot<Tutorial5Manager> Tutorial5;
    ManagerSlot<TutorialClearManager> TutorialClear;
    ManagerSlot<TutorialDieManager> TutorialDie;
    ManagerSlot<UIManager> Ui;
    ManagerSlot<UserDataManager> UserData;
    ManagerSlot<WorldMapManager> WorldMap;
};
inline constexpr Services services;

template <class T>
Ref<T> ManagerOf() { return Singletons::Get<T>(); }
