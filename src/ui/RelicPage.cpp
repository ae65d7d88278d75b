#include "ui/RelicPage.h"

#include <fmt/format.h>

#include "data/AlterTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Tween.h"
#include "meta/AlterBook.h"
#include "meta/AlterManager.h"
#include "meta/Buy.h"
#include "meta/RewardOfferGrants.h"
#include "ui/Alram.h"
#include "ui/BlessingRow.h"
#include "ui/BottomMenu.h"
#include "ui/GainPopup.h"
#include "ui/NotePopup.h"
#include "ui/PriceTag.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(RelicPage);
COMPONENT(NewRelicPanel);

constexpr float beside = 53, alone = 109;      // units, the answer's width
constexpr int relicKinds = Int(AlterType::Total), synergyKinds = Int(SynergyType::Total);
constexpr const char* shaman = "Portrait_NPC_Shaman";

static std::string Say(const char* key, const auto&... values) {
    return services.Strings->GetString(key, values...);
}

// The slots: relics, then synergies.
void RelicPage::OnCreated() {
    AddSlots(*relics, Kinds<AlterType>(), "Relic_");
    for (const Slot& slot : slots) bans.push_back(slot.object->Child("Banned"));
    AddSlots(*synergies, Kinds<SynergyType>(), "Synergy_");
    ShowCopies(*places, AlterBook::BanPlaceLimit());
    for (int i = 0; Object* place : places->Children()) place->Find<Button>()->OnClick(this, [this, i = i++] { Place(i); });
}

void RelicPage::OnEnabled() {
    BookPage::OnEnabled();
    services.Ui->Get<BottomMenu>().ShowNewRelic(false);
    if (services.AlterBook->UpgradeBans()) services.Ui->Get<NotePopup>().Show({"BanUpgrade", shaman, "BanUpgrade_Info"});
}

bool RelicPage::IsFound(int slot) const {
    return slot < relicKinds ? AlterManager::owned.Has(AlterType{slot}) : AlterManager::synergyUnlock[SynergyType{slot - relicKinds}] == 1;
}

BookPage::Entry RelicPage::About(int slot) const {
    const bool isRelic = slot < relicKinds;
    const auto [picture, name, info] = InfoOf(isRelic ? Kind(AlterType{slot}) : Kind(SynergyType{slot - relicKinds}));
    if (!IsFound(slot)) return {picture, "???", Say(isRelic ? "RelicMissing" : "SynergyMissing")};
    return {picture, name, info};
}

AlterType RelicPage::Chosen() const { return chosen >= 0 && chosen < relicKinds ? AlterType{chosen} : AlterType::Total; }

// ---- What is shown ----

void RelicPage::Refresh() {
    BookPage::Refresh();
    for (int i = 0; i < relicKinds; ++i) {
        const auto at = static_cast<std::size_t>(i);
        const AlterType relic{i};
        Show(*bans[at], AlterManager::owned.Has(relic) && AlterManager::banned.Has(relic));
        if (IsFound(i) && AlterManager::spirits.Has(relic)) slots[at].picture->material = Material::Named("Spirit");
    }
    const auto found = [this](int from, int to) {
        int count = 0;
        for (int slot = from; slot < to; ++slot) count += IsFound(slot);
        return count;
    };
    alterCount->Set(Say("AlterCount", found(0, relicKinds), relicKinds));
    synergyCount->Set(Say("SynergyCount", found(relicKinds, relicKinds + synergyKinds), synergyKinds));
    banCount->Set(Say("BanCount", AlterManager::banAlterList().size(), AlterBook::BanPlaces()));
    ShowPlaces();
    Show(*newRelic, services.Grid->IsAtHome());
    ban->Beside<RectTransform>()->size.x = services.Grid->IsAtHome() ? beside : alone;
    ban->interactable = AlterBook::CanBan(Chosen()) || (!services.Grid->IsAtHome() && Chosen() != AlterType::Total);
    Show(*ban->ThisObject().Child("Label")->Find<Text>(), AlterManager::banned.Has(Chosen()) ? "AllowRelic" : "BanRelic");
}

void RelicPage::ShowPlaces() const {
    const std::vector<AlterType> banned = AlterManager::banAlterList();
    const int open = AlterBook::BanPlaces();
    ShowCopies(*places, AlterBook::BanPlaceLimit());
    for (int i = 0; Object* place : places->Children()) {
        const bool isTaken = i < std::min(open, static_cast<int>(banned.size()));
        Show(*place->Child("Picture"), isTaken);
        if (isTaken) Show(*place->Child("Picture")->Find<Image>(), PictureOf(banned[static_cast<std::size_t>(i)]));
        Show(*place->Child("More"), i == open);
        Show(*place->Child("Lock"), i > open);
        ++i;
    }
}

// ---- What he touches ----

void RelicPage::Ban() {
    if (Chosen() == AlterType::Total) return;
    if (!services.Grid->IsAtHome()) return services.Ui->Get<NotePopup>().Show({"BanRelic", shaman, "BanWarning"});
    services.AlterBook->BanAlter(Chosen());
    Refresh();
}

void RelicPage::Place(int place) {
    const std::vector<AlterType> banned = AlterManager::banAlterList();
    const int open = AlterBook::BanPlaces();
    if (place < std::min(open, static_cast<int>(banned.size()))) return LeafTo(banned[static_cast<std::size_t>(place)]);
    if (place != open || AlterBook::BanPlacePrice() == 0) return;
    int token = 0;
    services.Alert->TryOpenWithTokenPreservingTimeScale([this] {  // a fight may stand still behind the book
        services.AlterBook->PlusBanCount();
        Refresh();
    }, Say("BanExpandCount", open + 1, AlterBook::BanPlacePrice()), 2, token);
}

void RelicPage::LeafTo(AlterType relic) {
    list->Show(*slots[static_cast<std::size_t>(relic)].object);
    Look(Int(relic));
}

void RelicPage::NewRelic() {
    if (AlterManager::notOwnAlterList().empty()) return services.Ui->Get<NotePopup>().Show({"NewRelic", shaman, "AllRelicsFound"});
    services.Ui->Get<NewRelicPanel>().Open();
}

// ---- A new one ----

void NewRelicPanel::Refresh() { buy->ThisObject().Child("Price")->Find<PriceTag>()->Show({.gold = AlterBook::NewRelicPrice()}); }

// A second touch in haste lands here where it was meant for the page below: until the window stands still, it chooses nothing.
bool NewRelicPanel::IsStill() const { return !Tweens::IsTweening(frame ? *frame : ThisObject()); }
void NewRelicPanel::GetNewAlterGold() { if (IsStill()) services.AlterBook->GetNewAlterGold(); }
void NewRelicPanel::GetNewAlterAD() { if (IsStill()) RewardOfferGrants::ShamanAltarAcquireReward(); }

void NewRelicPanel::Tell(AlterType found) {
    if (IsShown(&ThisObject())) Close();
    const auto page = services.Ui->Get<BookPanel>().pages[static_cast<std::size_t>(Book::Relics)].As<RelicPage>();
    if (IsShown(&page->ThisObject())) page->LeafTo(found);
    services.Sound->PlayOneShotSFX(services.Sound->newRelicSFX);
    const auto [picture, name, info] = InfoOf(found);
    services.Ui->Get<GainPopup>().Show("NewRelic", {{picture, name}}, shaman);
}
