#include "ui/ArcadePanel.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "data/ArcadeData.h"
#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "flow/ArcadeManager.h"
#include "flow/CampLook.h"
#include "flow/GameManager.h"
#include "flow/RunSummary.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "meta/Buy.h"
#include "meta/InventoryManager.h"
#include "meta/LeaderBoardObject.h"
#include "meta/RewardOfferManager.h"
#include "platform/Manager.h"
#include "platform/PlatformSocial.h"
#include "ui/Alram.h"
#include "ui/GainPopup.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(ArcadePanel);
COMPONENT(ArcadeCoinPanel);
COMPONENT(CampLookPanel);

static std::string TextOf(const std::string& key, const auto&... values) { return services.Strings->GetString(key, values...); }
static const Color dark = Color::Hex(0x4d4468), faint = Color::Hex(0x8f84b4), plain = Color::Hex(0xf4ecd8);

// ---- Modes ----

// What keeps him from playing it. Empty: nothing
static std::string LockOf(ArcadeMode mode) {
    if (ArcadeManager::arcadeUnlock[mode] != 1) return TextOf(fmt::format("ArcadeUnlock_{}_Info", Name(mode)));
    const PlayerType hero = services.Game->selectedPlayerType;
    return hero == ArcadeManager::DataOf(mode).notFor ? TextOf("ArcadeUnlock_BanPlayerType", TextOf(std::string(Name(hero)))) : "";
}

static void ShowMode(Object& card, ArcadeMode mode, bool isSelected) {
    const std::string lock = LockOf(mode);
    const bool isOpen = lock.empty();
    card.Find<Image>()->sprite = Sprite(isSelected ? "UI_CardSelected" : isOpen ? "UI_Card" : "UI_ButtonFlat");
    card.Child("Picture")->Find<Image>()->colour = isOpen ? white : dark;
    card.Child("Lock")->SetActive(!isOpen);
    card.Child("Name")->Find<Text>()->colour = isOpen ? plain : faint;
    card.Child("Note")->Find<Text>()->Set(lock);
    Object& difficulty = *card.Child("Difficulty");
    difficulty.SetActive(isOpen);
    for (int i = 0; i < difficulty.ChildCount(); ++i) difficulty.Child(i).SetActive(i < ArcadeManager::DataOf(mode).stars);
    const float best = ArcadeManager::BestTime(mode);
    card.Child("Best")->Find<Text>()->Set(!isOpen ? "" : best < 1 ? TextOf("ArcadeNotWon") : ClockText(best));
}

void ArcadePanel::OnCreated() {
    Popup::OnCreated();
    ShowCopies(*modes, Int(ArcadeMode::Total));
    for (ArcadeMode mode : Kinds<ArcadeMode>()) {
        Object& card = modes->Child(Int(mode));
        card.name = fmt::format("Mode_{}", Name(mode));
        card.Child("Picture")->Find<Image>()->sprite = Sprite(PictureOf(mode));
        card.Child("Name")->Find<Text>()->Key(ArcadeManager::TitleOf(mode));
        card.Find<Button>()->ReplaceClick(this, [this, mode] { Select(mode); });
    }
}

void ArcadePanel::OnEnabled() {
    ArcadeManager::newMode = false;  // he sees them here
    selected = ArcadeMode::EnemyWave;
    Popup::OnEnabled();
}

void ArcadePanel::Refresh() {
    for (ArcadeMode mode : Kinds<ArcadeMode>()) ShowMode(modes->Child(Int(mode)), mode, mode == selected);
    chosen->Child("Icon")->Find<Image>()->sprite = Sprite(PictureOf(selected));
    chosen->Child("Name")->Find<Text>()->Key(ArcadeManager::TitleOf(selected));
    chosen->Child("Info")->Find<Text>()->Key(fmt::format("ArcadeMode{}_Info", Int(selected)));
    charge->Set(ArcadeManager::NextCoin().empty() ? "" : "+1  " + ArcadeManager::NextCoin());
    lock->Set(LockOf(selected));
    play->SetActive(lock->Get().empty());
    ranking->SetActive(PlatformSocial::IsAuthenticated());
}

void ArcadePanel::Select(ArcadeMode mode) {
    selected = mode;
    Refresh();
}

void ArcadePanel::Play() {
    if (services.Inventory->ArcadeCoin() < 1) return services.Ui->Get<ArcadeCoinPanel>().Open();
    if (!services.ServerTime->IsServerTimeTrusted()) return services.Alert->Open({}, TextOf("NoInternet"), 1);  // no coin can be spent
    Close();
    services.Arcade->EnterMode(selected);
}

void ArcadePanel::OpenLooks() {
    Close();
    services.Ui->Get<CampLookPanel>().Open();
}

void ArcadePanel::ReturnFromLooks() {
    const ArcadeMode before = selected;
    Open();
    Select(before);
}

void ArcadePanel::OpenLeaderboard() { LeaderBoardObject::ShowOverlay(BoardOf(selected)); }

// ---- Coins ----

void ArcadeCoinPanel::Refresh() {
    charge->Set(ArcadeManager::ChargeText());
    const int gifts = services.Arcade->ArcadeADCount();
    const Price tokens{.items = {{InventoryItemType::SkinToken, ArcadeCoinRules::SkinTokenPurchasePrice}}};
    offers->Set(TextOf("EnterArcadeWithAD", gifts));
    price->Show(tokens);
    ShowReach(*offers->ThisObject().Parent()->Find<Button>(), gifts > 0);
    ShowReach(*price->ThisObject().Parent()->Find<Button>(), gifts == 0 && IsWithinReach(tokens));
}

void ArcadeCoinPanel::EnterArcadeWithSkinToken() {
    bool isTooLittle = false;
    if (ArcadeCoinRuntimeService().TryPurchaseCoinWithSkinTokens(isTooLittle)) services.Sound->PlayOneShotSFX(services.Sound->coinChargeSFX);
    else if (isTooLittle) services.Ui->OpenNotEnoughPopup(InventoryItemType::SkinToken, ArcadeCoinRules::SkinTokenPurchasePrice);
    else Refuse();
}

// Nobody knows the time, or the next coin is almost there.
void ArcadeCoinPanel::Refuse() {
    Close();
    services.Alert->Open({}, services.ServerTime->IsServerTimeTrusted() ? ArcadeManager::ChargeText() : TextOf("NoInternet"), 1);
}

void ArcadeCoinPanel::GetArcadeCoinWithAD() {
    if (!ArcadeCoinRuntimeService().CanReceiveArcadeCoinReward() || services.Arcade->ArcadeADCount < 1) return Refuse();
    if (!services.RewardOffers->ShowReward(RewardOfferType::ArcadeCoin, [this] { GetArcadeCoinWithAD(); })) return;
    services.Sound->PlayOneShotSFX(services.Sound->coinChargeSFX);
    services.Ui->Get<GainPopup>().Show("Item_ArcadeCoin_Name", {{InventoryItemType::ArcadeCoin, 1}}, "Portrait_Arcade");
}

// ---- Looks of the camp ----

void CampLookPanel::OnEnabled() {
    hint->Key("CampLookHint");
    Popup::OnEnabled();
}

void CampLookPanel::Refresh() {
    for (std::size_t i = 0; i < looks.size(); ++i) {
        const CampLook& look = CampLook::All()[i];
        for (int skin = 0; skin < looks[i]->ChildCount(); ++skin) {
            Object& card = looks[i]->Child(skin);
            const bool isHis = look.Has(skin);
            card.Find<Image>()->sprite = Sprite(look.worn == skin ? "UI_CardSelected" : isHis ? "UI_Card" : "UI_ButtonFlat");
            card.Child("Picture")->Find<Image>()->sprite = Sprite(look.picture(skin));
            card.Child("Picture")->Find<Image>()->colour = isHis ? white : dark;
            card.Child("Lock")->SetActive(!isHis);
        }
    }
}

void CampLookPanel::Select(std::size_t i, int skin) {
    const CampLook& look = CampLook::All()[i];
    if (look.Has(skin)) {
        look.Wear(skin);
    } else {
        const CampLook::Win& win = look.wins[static_cast<std::size_t>(skin - 1)];
        hint->Set(TextOf(win.how, TextOf(win.what)));
    }
    Refresh();
}

void CampLookPanel::Back() {
    Close();
    services.Ui->Get<ArcadePanel>().ReturnFromLooks();
}
