#pragma once

#include "engine/Component.h"
#include "engine/Engine.h"

// Each scene manager has a class and a slot, through which the others reach it. A manager fills its slot when it is
// created; nothing clears it, so a slot can name a manager that has gone, and then tests false.
#define MANAGER_SLOTS(Do) \
    Do(Manager, manager) Do(StringManager, stringManager) Do(Analytics, analytics) Do(Alram, alram) \
    Do(NotificationManager, notificationManager) Do(SoundManager, soundManager) Do(AchieveManager, achieveManager) \
    Do(Infomation, infomation) Do(TransitionManager, transitionManager) Do(WorldMapManager, worldMapManager) \
    Do(RewardOfferManager, rewardOfferManager) Do(RewardOfferGrants, rewardOfferGrants) \
    Do(PlayerSelect, playerSelect) Do(GameManager, gameManager) Do(GridManager, gridManager) \
    Do(ObjectPoolManager, objectPoolManager) Do(BuffDebuffManager, buffDebuffManager) \
    Do(ArtifactManager, artifactManager) Do(UIManager, uiManager) Do(MonsterBookManager, monsterBookManager) \
    Do(BalanceAlterManager, balanceAlterManager) Do(PriestManager, priestManager) Do(MysticManager, mysticManager) \
    Do(AbyssManager, abyssManager) Do(TreasureManager, treasureManager) Do(MonsterShopManager, monsterShopManager) \
    Do(ArcadeManager, arcadeManager) Do(DungeonMasterManager, dungeonMasterManager) Do(AlterBook, alterBook) \
    Do(AlterManager, alterManager) Do(InventoryManager, inventoryManager) Do(FollowCamera, followCamera) \
    Do(UserDataManager, userDataManager) Do(TextController, textController) \
    Do(PaletteSwapManager, paletteSwapManager) Do(DialogManager, dialogManager) Do(ScreenShot, screenShot) \
    Do(SwipeDetector, swipeDetector) Do(Tutorial2Manager, tutorial2Manager) Do(Tutorial3Manager, tutorial3Manager) \
    Do(Tutorial4Manager, tutorial4Manager) Do(Tutorial5Manager, tutorial5Manager) \
    Do(TutorialClearManager, tutorialClearManager) Do(TutorialDieManager, tutorialDieManager) \
    Do(DarkShamanManager, darkShamanManager) Do(EventTokenManager, eventTokenManager) \
    Do(DailyWeekRewardManager, dailyWeekRewardManager) Do(CheatManager, CheatManager)

#define DECLARE_MANAGER(Type, slot) class Type;
MANAGER_SLOTS(DECLARE_MANAGER)
#undef DECLARE_MANAGER

class Singletons {
public:
#define DECLARE_SLOT(Type, slot) static inline Ref<Type> slot;
    MANAGER_SLOTS(DECLARE_SLOT)
#undef DECLARE_SLOT

    template <class T> static inline Ref<T>* slotOf = nullptr;  // by class; none for managers without a slot
    template <class T> static Ref<T> Get() { return slotOf<T> ? *slotOf<T> : nullptr; }

    static void ResetCompatibilityReferences();  // all slots become empty, when the process starts
};
#define NOTE_SLOT(Type, slot) template <> inline Ref<Type>* Singletons::slotOf<Type> = &Singletons::slot;
MANAGER_SLOTS(NOTE_SLOT)
#undef NOTE_SLOT

// The base of every manager. The first live one of a class is kept, in its slot too; a second one changes nothing.
template <class T>
class Singleton : public Component {
public:
    void OnCreated() override { RegisterInstance(static_cast<T*>(this)); }

    static Ref<T> RegisterInstance(Ref<T> instance) {
        if (instance && !kept) kept = instance;
        if (Singletons::slotOf<T>) *Singletons::slotOf<T> = kept;
        return kept;
    }
    // The kept one, or one found in the loaded scenes, inactive ones included.
    static Ref<T> Instance() {
        if (!kept) kept = Objects::First<T>();
        return kept;
    }
    bool IsKept() const { return kept.Id() == Id(); }  // false: a duplicate

private:
    static inline Ref<T> kept;
    static inline const AtStart reset{AtStart::ResetStatics, [] { kept = nullptr; }};
};
