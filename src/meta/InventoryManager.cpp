#include "meta/InventoryManager.h"

#include <fmt/format.h>

#include "data/InterfaceTypes.h"
#include "data/ItemGroups.h"
#include "data/ItemTypes.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "ui/UIManager.h"

COMPONENT(InventoryManager);

struct InventoryManager::Totals : std::array<int, static_cast<std::size_t>(InventoryItemType::Total)> {};

int InventoryManager::Hourglass() const { return Amount(InventoryItemType::Hourglass); }
int InventoryManager::SkinToken() const { return Amount(InventoryItemType::SkinToken); }
int InventoryManager::Chaosshard() const { return Amount(InventoryItemType::Chaosshard); }
int InventoryManager::SpiritCore() const { return Amount(InventoryItemType::SpiritCore); }
int InventoryManager::ArcadeCoin() const { return Amount(InventoryItemType::ArcadeCoin); }
int InventoryManager::WeeklyTicket() const { return Amount(InventoryItemType::WeeklyTicket); }
int InventoryManager::FallToken() const { return Amount(InventoryItemType::FallToken); }
int InventoryManager::HalloweenToken() const { return Amount(InventoryItemType::HalloweenToken); }
int InventoryManager::ChristmasToken() const { return Amount(InventoryItemType::ChristmasToken); }

using enum InventoryItemType;

static int Saturated(std::int64_t count) {
    return static_cast<int>(std::clamp<std::int64_t>(count, 0, std::numeric_limits<int>::max()));
}

InventoryItemGrade InventoryManager::GradeOf(InventoryItemType item) {
    switch (item) {
    case SilverKey: return InventoryItemGrade::Grade2;
    case PhotonCore: return InventoryItemGrade::Grade4;
    case InventoryItemType::Hourglass: case RoyalKey: case AbyssEye: return InventoryItemGrade::Grade5;
    case BronzeKey: case MonsterEssence1: case MonsterEssence2: case MonsterEssence3: case MonsterEssence4: case MonsterEssence5:
    case MonsterEssence6: return InventoryItemGrade::Grade1;
    default: return InventoryItemGrade::Grade3;
    }
}

// Who follows a currency, and what it is called when that fails. Keys and materials have none: who changes keys says so.
struct Follower {
    InventoryItemType item;
    Event<> InventoryManager::*event;
    const char* name;
};
constexpr Follower followers[] = {
    {Artifact0, &InventoryManager::ArtifactChange, "아티팩트"}, {Artifact1, &InventoryManager::ArtifactChange, "아티팩트"},
    {Artifact2, &InventoryManager::ArtifactChange, "아티팩트"}, {Artifact3, &InventoryManager::ArtifactChange, "아티팩트"},
    {Hourglass, &InventoryManager::HourglassChange, "모래시계"}, {SkinToken, &InventoryManager::SkinTokenChange, "스킨 토큰"},
    {Chaosshard, &InventoryManager::ChaosshardChange, "카오스 조각"}, {SpiritCore, &InventoryManager::SpiritCoreChange, "스피릿 코어"},
    {ArcadeCoin, &InventoryManager::ArcadeCoinChange, "아케이드 코인"}, {WeeklyTicket, &InventoryManager::WeeklyTicketChange, "주간 티켓"},
    {FallToken, &InventoryManager::EventTokenChange, "이벤트 토큰"}, {HalloweenToken, &InventoryManager::EventTokenChange, "이벤트 토큰"},
    {ChristmasToken, &InventoryManager::EventTokenChange, "이벤트 토큰"}};

static void Notify(const Event<>& event, const char* name) {
    try {
        event();
    } catch (const std::exception& error) {
        Logger::Warning(fmt::format("[Inventory] {} 표시 갱신에 실패했습니다: {}", name, error.what()));
    }
}

InventoryManager::InventoryManager() = default;

void InventoryManager::OnCreated() {
    Singleton::OnCreated();
    Load();
    Store::TakenBack.Add(this, &InventoryManager::ReadAgain);
}

// What was taken back must not be stored again with the next change.
void InventoryManager::ReadAgain() {
    ApplyInventoryTotals(ParseTotals(stored));
    ShowChange(false);
}

void InventoryManager::OnFirstFrame() {
    NotifyAll();
    ShowChange(false);
}

void InventoryManager::NotifyAll() {
    Notify(KeyChange, "열쇠");
    const Event<>* last = nullptr;
    for (auto& [item, event, name] : followers)
        if (const Event<>* next = &(this->*event); std::exchange(last, next) != next) Notify(*next, name);
}

// ---- The stored text ----

InventoryManager::Totals InventoryManager::ParseTotals(const std::string& text) {
    Totals totals{};
    for (std::size_t start = 0; start < text.size();) {
        std::size_t end = std::min(text.find(';', start), text.size());
        std::string_view entry = std::string_view(text).substr(start, end - start);
        start = end + 1;
        auto line = entry.find('_');
        if (line == entry.npos || entry.find('_', line + 1) != entry.npos) continue;
        int count = 0;
        auto [stop, error] = std::from_chars(entry.data() + line + 1, entry.data() + entry.size(), count);
        auto item = Parse<InventoryItemType>(entry.substr(0, line));
        if (error != std::errc{} || stop != entry.data() + entry.size() || count <= 0 || !item || *item == Total) continue;
        int& total = totals[static_cast<std::size_t>(*item)];
        total = Saturated(std::int64_t{total} + count);
    }
    return totals;
}

std::string InventoryManager::TextOf(const Totals& totals) {
    std::string text;
    for (std::size_t i = 0; i < totals.size(); ++i)
        if (totals[i] > 0) text += fmt::format("{}{}_{}", text.empty() ? "" : ";", Name(InventoryItemType(i)), totals[i]);
    return text;
}

void InventoryManager::InventoryInit() {
    std::string text;
    for (const InventoryItem& item : inventoryList)
        text += fmt::format("{}{}_{}", text.empty() ? "" : ";", Name(item.itemData.type), item.count);
    stored = text;
}

void InventoryManager::Load() {
    constexpr int fewest = 28, most = 500;  // more than anybody can fill, and a scene must still hold them
    if (const int count = std::clamp(inventorySlotCount(), fewest, most); count != inventorySlotCount) inventorySlotCount = count;
    InventoryDataSet();
}

void InventoryManager::InventoryDataSet() {
    KeepRun();
    ApplyInventoryTotals(ParseTotals(stored));
    if (stored.IsStored()) return InventoryInit();
    AddItem(SilverKey, 10);  // a new player
    AddItem(InventoryItemType::Hourglass, 3);
}

void InventoryManager::ApplyInventoryTotals(const Totals& totals) {
    inventoryList.clear();
    for (std::size_t i = 0; i < totals.size(); ++i)
        if (totals[i] > 0) inventoryList.push_back({{InventoryItemType(i), GradeOf(InventoryItemType(i))}, totals[i]});
    for (InventoryItemType item : {BronzeKey, SilverKey, GoldKey, RoyalKey}) Sync(item, false);
    for (auto& follower : followers) Sync(follower.item, true);
}

// ---- Items ----

InventoryItem* InventoryManager::Entry(InventoryItemType item, bool addUp) {
    InventoryItem* first = nullptr;
    for (std::size_t i = 0; i < inventoryList.size(); ++i) {
        if (inventoryList[i].itemData.type != item) continue;
        if (!first) {
            first = &inventoryList[i];
            continue;
        }
        if (addUp) first->count = Saturated(std::int64_t{first->count} + inventoryList[i].count);
        inventoryList.erase(inventoryList.begin() + static_cast<std::ptrdiff_t>(i--));
    }
    return first;
}

void InventoryManager::AddItem(InventoryItemType item, int addCount, bool showPresentation) {
    InventoryItem* entry = Entry(item, true);
    bool isNew = !entry;
    if (isNew) {
        if (addCount <= 0) return;
        inventoryList.push_back({{item, GradeOf(item)}, addCount});
    } else if ((entry->count = Saturated(std::int64_t{entry->count} + addCount)) < 1) {
        inventoryList.erase(inventoryList.begin() + (entry - inventoryList.data()));
    }
    Sync(item, showPresentation);
    InventoryInit();
    if (showPresentation) ShowChange(isNew);
}

void InventoryManager::SetItem(InventoryItemType item, int setCount) {
    std::size_t entriesBefore = inventoryList.size();
    InventoryItem* entry = Entry(item, false);
    bool isNew = !entry && setCount > 0, isChanged = inventoryList.size() != entriesBefore || isNew;
    if (isNew) {
        inventoryList.push_back({{item, GradeOf(item)}, setCount});
    } else if (entry && entry->count != setCount) {
        isChanged = true;
        if (setCount < 1) inventoryList.erase(inventoryList.begin() + (entry - inventoryList.data()));
        else entry->count = setCount;
    }
    if (!isChanged) return;
    Sync(item, true);
    InventoryInit();
    ShowChange(isNew, "목표 수량 UI");
}

bool InventoryManager::ItemExist(InventoryItemType item) const {
    return std::ranges::any_of(inventoryList, [&](auto& entry) { return entry.itemData.type == item; });
}

int InventoryManager::GetItemCount(InventoryItemType item) const {
    std::int64_t count = 0;
    for (const InventoryItem& entry : inventoryList)
        if (entry.itemData.type == item) count += entry.count;
    return Saturated(count);
}

int InventoryManager::GetItemCount(ItemType item) const {
    auto same = Same<InventoryItemType>(item);
    return same ? GetItemCount(*same) : 0;
}

void InventoryManager::Key(const std::array<int, 4>& counts) {
    key = counts;
    Notify(KeyChange, "열쇠");
}

void InventoryManager::Sync(InventoryItemType item, bool notify) {
    constexpr InventoryItemType keys[] = {BronzeKey, SilverKey, GoldKey, RoyalKey};
    if (auto found = std::ranges::find(keys, item); found != std::end(keys)) key[static_cast<std::size_t>(found - keys)] = GetItemCount(item);
    if (!notify) return;
    for (auto& [followed, event, name] : followers)
        if (followed == item) Notify(this->*event, name);
}

// The change is made already, and stays when it can't be shown.
void InventoryManager::ShowChange(bool isNew, const char* what) {
    try {
        if (!services.Ui) return;  // it is made later
        if (isNew) services.Ui->ShowNewPin(UnderPanel::Inventroy);
        services.Ui->InventoryInit();
    } catch (const std::exception& error) {
        Logger::Warning(fmt::format("[Inventory] {} 갱신에 실패했습니다: {}", what, error.what()));
    }
}

bool InventoryManager::TrySetItemDurably(InventoryItemType item, int setCount, const std::string& receiptKey, const std::string& receiptValue) {
    auto isGiven = [](const std::string& text) { return text.find_first_not_of(" \t") != text.npos; };
    bool hasReceipt = isGiven(receiptKey) && isGiven(receiptValue);
    if (hasReceipt && Store::GetText(receiptKey) == receiptValue) return true;
    setCount = std::max(0, setCount);
    try {
        Store::Transaction change;  // all of it reaches the disk, or nothing
        SetItem(item, setCount);
        if (hasReceipt) Store::SetText(receiptKey, receiptValue);
        InventoryInit();
    } catch (const std::exception& error) {
        Logger::Error(fmt::format("[Inventory] item={}, expected={}: {}", Name(item), setCount, error.what()));
        return false;
    }
    return true;
}

// ---- The copy at the camp fire ----

int InventoryManager::GetActiveCheckpointItemCount(InventoryItemType item) const {
    return ParseTotals(CheckPointInventory)[static_cast<std::size_t>(item)];
}

bool InventoryManager::AddToActiveCheckpointItemCount(InventoryItemType item, int delta) {
    if (!services.Game->checkPointMap) return true;
    int expected = GetActiveCheckpointItemCount(item);
    return TrySetActiveCheckpointItemCount(item, expected, Saturated(std::int64_t{expected} + delta));
}

bool InventoryManager::TrySetActiveCheckpointItemCount(InventoryItemType item, int expectedCount, int targetCount) {
    Totals totals = ParseTotals(CheckPointInventory);
    int& current = totals[static_cast<std::size_t>(item)];
    int target = std::max(0, targetCount);
    if (current == target) return true;
    if (current != std::max(0, expectedCount)) {
        Logger::Error(fmt::format("[Inventory] 체크포인트 재화 상태가 모호합니다. item={}, expected={}, target={}, current={}", Name(item),
                                  expectedCount, target, current));
        return false;
    }
    current = target;
    CheckPointInventory = TextOf(totals);
    return true;
}

void InventoryManager::RestoreRun() {
    ApplyInventoryTotals(ParseTotals(CheckPointInventory));
    NotifyAll();
    InventoryInit();
    ShowChange(false);
    services.Ui->ShowNewPin(UnderPanel::Inventroy, false);
}
