#pragma once

#include "engine/Component.h"

// The managers, by the names that the rules use: services.Grid->GetNode(place). Each is asked for anew, so none can be
// out of date. Most stand in templates/Scene/Managers.xml; only the guides, and what one room or the start brings, can be missing.
#define MANAGERS(Do) \
    Do(Abyss, AbyssManager) Do(Achievements, AchieveManager) Do(Alert, Alram) Do(Alter, AlterManager) \
    Do(AlterBook, AlterBook) Do(Analytics, Analytics) Do(Arcade, ArcadeManager) Do(Artifacts, ArtifactManager) \
    Do(BalanceAlter, BalanceAlterManager) Do(Buffs, BuffDebuffManager) Do(Cheats, CheatManager) Do(Coupons, CouponManager) \
    Do(DarkShaman, DarkShamanManager) Do(DailyWeekReward, DailyWeekRewardManager) Do(Dialogs, DialogManager) \
    Do(DungeonMaster, DungeonMasterManager) Do(EventTokens, EventTokenManager) Do(FollowCamera, FollowCamera) \
    Do(Game, GameManager) Do(Grid, GridManager) Do(Input, SwipeDetector) Do(Inventory, InventoryManager) \
    Do(MonsterBook, MonsterBookManager) Do(MonsterShop, MonsterShopManager) Do(Mystic, MysticManager) \
    Do(Notifications, NotificationManager) Do(ObjectPools, ObjectPoolManager) Do(PaletteSwap, PaletteSwapManager) \
    Do(People, NPCManager) Do(PlayerSelection, PlayerSelect) Do(Priest, PriestManager) Do(Progression, Infomation) \
    Do(RewardOffers, RewardOfferManager) Do(ScreenCapture, ScreenShot) Do(ServerTime, Manager) \
    Do(Sound, SoundManager) Do(Statue, GoldenGhoulStatueBehvaiour) Do(Strings, StringManager) Do(Texts, TextController) \
    Do(Transitions, TransitionManager) Do(Treasures, TreasureManager) Do(Tutorial1, Tutorial1Manager) \
    Do(Tutorial2, Tutorial2Manager) Do(Tutorial3, Tutorial3Manager) Do(Tutorial4, Tutorial4Manager) \
    Do(Tutorial5, Tutorial5Manager) Do(TutorialBattle, TutorialBattleManager) Do(TutorialClear, TutorialClearManager) \
    Do(TutorialDie, TutorialDieManager) Do(TutorialPet, TutorialPetManager) Do(TutorialStone, TutorialStoneManager) \
    Do(Ui, UIManager) Do(UserData, UserDataManager) Do(WorldMap, WorldMapManager)

#define DECLARE_MANAGER(Name, Type) class Type;
MANAGERS(DECLARE_MANAGER)
#undef DECLARE_MANAGER

template <class T>
class ManagerSlot {
public:
    Ref<T> Get() const { return kept ? kept : Waiting(); }
    T* operator->() const { return &**this; }
    T& operator*() const { return kept ? *kept : *Waiting(); }
    explicit operator bool() const { return kept || Waiting(); }
    operator Ref<T>() const { return Get(); }

private:
    template <class, class> friend class Singleton;
    struct Made { Ref<T> manager; const Component* component; bool isCreated = false; };
    [[gnu::noinline]] static Ref<T> Waiting() {  // rare, and thousands of lines ask for managers
        for (std::size_t i = made.size(); i-- > 0;) {
            const Made& other = made[i];
            if (!other.manager) continue;
            const Object& object = other.component->ThisObject();  // the class itself can be unknown here
            if (other.isCreated || (!object.IsActive() && !object.IsTemplate())) return other.manager;  // not before its turn
        }
        return nullptr;
    }
    static inline Ref<T> kept;              // the first live one that was created
    static inline std::vector<Made> made;   // also duplicates, and those on objects that nobody has seen yet
};

struct Services {
#define DECLARE_SLOT(Name, Type) ManagerSlot<::Type> Name;
    MANAGERS(DECLARE_SLOT)
#undef DECLARE_SLOT
};
inline constexpr Services services;

// The base of every manager. The first live one of a class is kept; a second one changes nothing. What several managers share
// is the second type.
template <class T, class Base = Component>
class Singleton : public Base {
public:
    Singleton() {
        std::erase_if(Slot::made, [](auto& other) { return !other.manager; });
        Slot::made.push_back({static_cast<T*>(this), this});
    }
    void OnCreated() override {
        if (!Slot::kept) Slot::kept = static_cast<T*>(this);
        for (auto& other : Slot::made) other.isCreated |= other.component == this;
    }
    bool IsKept() const { return Slot::kept.Id() == this->Id(); }  // false: a duplicate

private:
    using Slot = ManagerSlot<T>;
};
