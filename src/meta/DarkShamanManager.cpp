#include "meta/DarkShamanManager.h"

#include <fmt/format.h>

#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Random.h"
#include "meta/AlterManager.h"
#include "meta/Buy.h"
#include "ui/DarkShamanPanel.h"
#include "ui/UIManager.h"

COMPONENT(DarkShamanManager);

constexpr int presentPrice = 50;

struct Card { int price, count = 1; bool picks = false, replaces = false, choosesNew = false; };
constexpr Card cardKinds[] = {  // by DarkShamanCardType
    {.price = 100}, {.price = 200, .picks = true},
    {.price = 100, .replaces = true}, {.price = 200, .picks = true, .replaces = true},
    {.price = 300, .picks = true, .replaces = true, .choosesNew = true},
    {.price = 500, .count = 2, .picks = true, .replaces = true, .choosesNew = true},
};
static_assert(std::size(cardKinds) == static_cast<std::size_t>(DarkShamanCardType::Total));
static const Card& CardOf(DarkShamanCardType card) { return cardKinds[Int(card)]; }

static int InTheRun(int price) { return services.Buffs->Has(SynergyType::GoldSpoon) ? 0 : price; }

void DarkShamanManager::DarkShamanOpen() { services.Ui->Get<DarkShamanPanel>().Open(); }

// ---- What he likes ----

std::string SavedText(const Likes& likes) {
    std::string text;
    for (AlterType kind : Kinds<AlterType>()) text += fmt::format("{}{}_{}", text.empty() ? "" : ";", Name(kind), likes[static_cast<std::size_t>(kind)]);
    return text;
}

bool ReadSaved(std::string_view text, Likes& likes) {
    constexpr int most = 1000;                 // of one: she draws from a list that holds it as often
    likes = {};
    std::vector<std::string> entries;
    ReadSaved(text, entries);
    for (const std::string& entry : entries) {
        const std::size_t end = entry.find('_');
        const auto kind = Parse<AlterType>(entry.substr(0, end));
        if (int count = 0; kind && end != entry.npos && ReadSaved(std::string_view(entry).substr(end + 1), count))
            likes[static_cast<std::size_t>(*kind)] = std::clamp(count, -most, most);
    }
    return true;
}

int DarkShamanManager::GetLikeability() const {
    const int liking = Likeability;
    if (liking <= 30) return liking;
    if (liking <= 70) return 30 + (liking - 30) / 2;
    if (liking <= 170) return 50 + (liking - 70) * 3 / 10;
    if (liking <= 270) return 80 + (liking - 170) / 10;
    return 90;
}

static AlterType AskedAbout(int likeability) {
    std::vector<AlterType> liked;              // each as often as he has liked it
    for (AlterType kind : Kinds<AlterType>()) liked.insert(liked.end(), static_cast<std::size_t>(std::max(DarkShamanManager::likeAlterList()[static_cast<std::size_t>(kind)], 0)), kind);
    if (!liked.empty() && Chance(static_cast<float>(likeability))) return Random::Of(liked);
    std::vector<AlterType> owned = AlterManager::owned.List();
    std::erase_if(owned, [](AlterType kind) { return !services.Alter->ShuffleAlterCheck(kind); });
    return owned.empty() ? AlterType::Total : Random::Of(owned);
}

void DarkShamanManager::DarkShamanAlterLikeOpen() {
    ShamanVisit& visit = Here();
    if (std::exchange(visit.hasTalked, true)) return;
    visit.likeDislikeAlter = AskedAbout(GetLikeability());
    Likeability += 1;
}

int DarkShamanManager::PresentPrice() const { return InTheRun(presentPrice); }

void DarkShamanManager::DarkShamanPresentOpen() {
    ShamanVisit& visit = Here();
    const int known = GetLikeability();        // before it
    if (visit.hasPresent || !BuyForGood({.gold = PresentPrice()}, [] { Likeability += 2; })) return;
    visit.hasPresent = true;
    visit.likeDislikeAlter = AskedAbout(known);
}

static void Remember(AlterType kind, int change) {
    if (kind == AlterType::Total) return;
    Likes likes = DarkShamanManager::likeAlterList;
    likes[static_cast<std::size_t>(kind)] += change;
    DarkShamanManager::likeAlterList = likes;
}

void DarkShamanManager::AlterLike() { Remember(std::exchange(Here().likeDislikeAlter, AlterType::Total), 1); }

// It counts for nothing as long as he has never liked any.
void DarkShamanManager::AlterDislike() {
    const AlterType kind = std::exchange(Here().likeDislikeAlter, AlterType::Total);
    if (likeAlterList.IsStored()) Remember(kind, -1);
}

// ---- What could go, and what could come ----

static std::vector<AlterType> Held() {
    std::vector<AlterType> kinds;
    for (const auto& slot : services.Buffs->run.slots)
        if (std::ranges::find(kinds, slot.kind) == kinds.end()) kinds.push_back(slot.kind);
    return kinds;
}

static bool MayCome(AlterType kind) { return services.Buffs->AlterCheck(kind) && services.Alter->ShuffleAlterCheck(kind); }

// None of those that go comes back for itself.
static std::vector<AlterType> Eligible(const std::vector<AlterType>& given = {}) {
    std::vector<AlterType> kinds = AlterManager::notBanAlterList();
    std::erase_if(kinds, [&](AlterType kind) { return !MayCome(kind) || std::ranges::find(given, kind) != given.end(); });
    return kinds;
}

static std::vector<AlterType> SomeOf(std::vector<AlterType> kinds, int count) {
    Random::Shuffle(kinds);
    kinds.resize(std::min(kinds.size(), static_cast<std::size_t>(count)));
    return kinds;
}

// He may have lost or found something since he paid. What only rests, because of a stronger synergy, is still his.
static void Renew(ShamanVisit& visit) {
    auto isLost = [held = Held()](AlterType kind) { return std::ranges::find(held, kind) == held.end(); };
    if (visit.changeAlterList.empty() || std::ranges::any_of(visit.changeAlterList, isLost)) {
        visit.changeAlterList = SomeOf(Held(), DarkShamanManager::choices);
        visit.given.clear();
    }
    if (visit.given.empty()) visit.fateAlterList.clear();
    else if (visit.fateAlterList.empty() || !std::ranges::all_of(visit.fateAlterList, MayCome)) visit.fateAlterList = SomeOf(Eligible(visit.given), DarkShamanManager::choices);
}

ShamanVisit& DarkShamanManager::Here() {
    ShamanVisit& visit = visits[services.Grid->curMap];
    if (visit.selectedCardList.empty()) {
        visit.selectedCardList = Kinds<DarkShamanCardType>();
        Random::Shuffle(visit.selectedCardList);
        visit.selectedCardList.resize(cards);
    }
    if (visit.owed != DarkShamanCardType::Total) Renew(visit);
    return visit;
}

// ---- Cards ----

bool DarkShamanManager::ShowsCards() const { return services.Buffs->run.slots.size() >= leastBlessings; }
int DarkShamanManager::PriceOf(DarkShamanCardType card) const { return InTheRun(CardOf(card).price); }

bool DarkShamanManager::CanServe(DarkShamanCardType kind) const {
    const Card& card = CardOf(kind);
    const auto count = static_cast<std::size_t>(card.count);
    return Held().size() >= count && (!card.replaces || Eligible().size() >= 2 * count);  // as many are left without those that go
}

DarkShamanManager::Changes DarkShamanManager::SelectDarkShamanBigCard(int index) {
    ShamanVisit& visit = Here();
    const DarkShamanCardType kind = visit.selectedCardList.at(static_cast<std::size_t>(index));
    if (visit.hasBought || !CanServe(kind) || !Buy({.gold = PriceOf(kind)}, [] {})) return {};
    visit.hasBought = true;
    visit.owed = kind;
    if (!CardOf(kind).picks) return Settle({Random::Range(0, static_cast<int>(services.Buffs->run.slots.size()))}, {});
    Renew(visit);
    return {};
}

// The first of each kind
static std::vector<int> PlacesOf(const std::vector<AlterType>& kinds) {
    const auto& slots = services.Buffs->run.slots;
    std::vector<int> places;
    for (AlterType kind : kinds) places.push_back(static_cast<int>(std::ranges::find(slots, kind, &HeldBlessings::Slot::kind) - slots.begin()));
    return places;
}

int DarkShamanManager::ToChoose() {
    const ShamanVisit& visit = Here();
    if (visit.owed == DarkShamanCardType::Total) return 0;
    const std::size_t count = visit.given.empty() ? static_cast<std::size_t>(CardOf(visit.owed).count) : visit.given.size();
    return static_cast<int>(std::min(count, visit.Choices().size()));
}

DarkShamanManager::Changes DarkShamanManager::SelectChangeAlterList(const std::vector<AlterType>& picked) {
    ShamanVisit& visit = Here();
    if (picked.empty() || !visit.given.empty() || static_cast<int>(picked.size()) != ToChoose()) return {};
    if (!CardOf(visit.owed).choosesNew) return Settle(PlacesOf(picked), {});
    visit.given = picked;
    Renew(visit);
    return {};
}

DarkShamanManager::Changes DarkShamanManager::SelectFateAlterList(const std::vector<AlterType>& picked) {
    const ShamanVisit& visit = Here();
    if (picked.empty() || visit.given.empty() || static_cast<int>(picked.size()) != ToChoose()) return {};
    return Settle(PlacesOf(visit.given), picked);
}

// All go before the first one comes, and synergies wait for the last one: they would take what is about to go, and move the
// places of the others.
DarkShamanManager::Changes DarkShamanManager::Settle(const std::vector<int>& places, std::vector<AlterType> fresh) {
    BuffDebuffManager& buffs = *services.Buffs;
    std::vector<AlterType> off;
    for (int place : places) off.push_back(buffs.run.slots.at(static_cast<std::size_t>(place)).kind);
    ShamanVisit& visit = Here();
    if (CardOf(visit.owed).replaces && fresh.empty()) fresh = SomeOf(Eligible(off), static_cast<int>(off.size()));
    visit.owed = DarkShamanCardType::Total;
    visit.changeAlterList = visit.given = visit.fateAlterList = {};

    Changes changes;
    for (std::size_t i = 0; i < off.size(); ++i) changes.push_back({places[i], off[i], i < fresh.size() ? fresh[i] : AlterType::Total});
    std::ranges::sort(changes, {}, &Change::place);
    for (std::size_t i = changes.size(); i-- > 0;) buffs.AlterOff(changes[i].place);
    for (std::size_t coming = fresh.size(); const Change& change : changes)
        if (change.on != AlterType::Total) buffs.AlterOn(change.on, change.place, --coming == 0);
    return changes;
}
