#include "meta/AlterManager.h"

#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/EffectPolicies.h"
#include "data/ItemTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Trap_Alter.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "meta/AlterBook.h"
#include "meta/Infomation.h"
#include "ui/UIManager.h"
#include "world/Item.h"

COMPONENT(AlterManager);

// ---- Sets ----

static bool IsBlessing(AlterType kind) { return Int(kind) >= 0 && kind < AlterType::Total; }

bool AlterSet::Has(AlterType kind) const { return IsBlessing(kind) && words[AlterWord(kind)] & AlterBit(kind); }

void AlterSet::Set(AlterType kind, bool isIn) {
    if (!IsBlessing(kind) || Has(kind) == isIn) return;
    words[AlterWord(kind)] = words[AlterWord(kind)] ^ AlterBit(kind);
}

std::vector<AlterType> AlterSet::List() const {
    std::vector<AlterType> kinds = Kinds<AlterType>();
    std::erase_if(kinds, [this](AlterType kind) { return !Has(kind); });
    return kinds;
}

void AlterSet::Keep() {
    for (auto& word : words)
        if (!word.IsStored()) word.Write();
}

// ---- Relics ----

void AlterManager::OnCreated() {
    Singleton::OnCreated();
    owned.Keep();
    banned.Keep();
    const int places = static_cast<int>(RecordOf<RelicData>().banPlusNeedGold.size());
    if (BanPlus < 0 || BanPlus > places) BanPlus = std::clamp(BanPlus(), 0, places);  // a damaged one
    const int bans = static_cast<int>(banAlterList().size());
    if (BanPlus + BanCount() < bans) BanPlus = bans - BanCount();  // each has its place
}

int AlterManager::BanCount() const { return services.Progression->AlterBanUpgrade() == 1 ? 5 : 3; }

static std::vector<AlterType> Owned(bool areBanned) {
    std::vector<AlterType> kinds = AlterManager::owned.List();
    std::erase_if(kinds, [=](AlterType kind) { return AlterManager::banned.Has(kind) != areBanned; });
    return kinds;
}
std::vector<AlterType> AlterManager::banAlterList() { return Owned(true); }
std::vector<AlterType> AlterManager::notBanAlterList() { return Owned(false); }

std::vector<AlterType> AlterManager::notOwnAlterList() {
    std::vector<AlterType> kinds = Kinds<AlterType>();
    std::erase_if(kinds, [](AlterType kind) { return owned.Has(kind); });
    return kinds;
}

void AlterManager::UseAlterGet() {
    const AlterType found{Random::Range(0, Int(AlterType::Total))};
    if (owned.Has(found)) return;
    GetNewAlter(found);
    services.Ui->FindAlter(found);
}

// ---- Offers ----

AlterType AlterManager::Draw(const std::function<bool(AlterType)>& isEligible) const {
    std::vector<AlterType> offered = notBanAlterList();
    if (offered.empty()) offered = owned.List();  // all of them are banned
    return AlterCandidateSelector::TrySelect(offered, isEligible, [](int count) { return Random::Range(0, count); }).value_or(AlterType::Total);
}

// A fallen boss has left it here, and a second one would do nothing.
static bool AwaitsHim(AlterType kind) {
    return !HeldBlessings::Stacks(kind) && std::ranges::any_of(services.Grid->curMap->itemList, [kind](auto& item) {
        return item && item->itemType == ItemType::BuffDebuff && item->itemValue == Int(kind);
    });
}

AlterType AlterManager::DrawGift() const {
    return Draw([](AlterType kind) { return !IsVow(kind) && kind != AlterType::Shuffle && services.Buffs->AlterCheck(kind) && !AwaitsHim(kind); });
}

// A mode of the arcade is about these.
static bool SpoilsTheMode(AlterType kind) { return std::ranges::count(services.Arcade->Rules().blessings, kind) > 0; }

bool AlterManager::ShuffleAlterCheck(AlterType kind) const {
    return !Same<ShuffleBanAlterType>(kind) && !SpoilsTheMode(kind) && !IsOfferedIn(*services.Grid->curMap, kind);
}

void AlterManager::UnlockSynergy(SynergyType type) {
    if (synergyUnlock[type] == 0) synergyUnlock[type] = 1;
}
