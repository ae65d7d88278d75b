#include "ui/RosterPanel.h"

#include <fmt/format.h>

#include "data/HeroPolicies.h"
#include "data/MapTypes.h"
#include "data/PetTypes.h"
#include "data/Pictures.h"
#include "data/PlayerProgressData.h"
#include "data/StringManager.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/RewardOfferManager.h"
#include "platform/Manager.h"
#include "platform/ProgressionFunnel.h"
#include "ui/CostumePanel.h"
#include "ui/HeroInfoPanel.h"
#include "ui/NotePopup.h"
#include "ui/PetPanel.h"
#include "ui/PlusLevelPanel.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/ResultView.h"
#include "ui/ShopPanel.h"
#include "ui/TalentPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(RosterPanel);

static PriceTag& TagOf(const Button& button) { return *button.ThisObject().Child("Price")->Find<PriceTag>(); }

// ---- What is shown ----

void RosterPanel::OnCreated() {
    for (const Ref<Object>& hero : heroes) {
        auto child = [&](const char* name) { return hero->Child(name); };
        slots.push_back({hero->Find<Image>(), hero->FindBelow<Mask>()->ThisObject().Child("Head")->Find<Image>(), child("Mark")->Find<Image>(), child("Lock"),
                         child("Ready"), child("AbyssLevel")->Find<Text>()});
    }
}

void RosterPanel::OnDisabled() { ProgressionFunnel::RecordCurrent("hero_panel_disabled"); }

void RosterPanel::Back() {
    if (!isSpinning) ProgressionFunnel::RecordCurrent("hero_panel_back");
    RoulettePage::Back();
}

void RosterPanel::Refresh() {
    if (isSpinning) return;  // who comes is not told before it ends
    const PlayerType hero = services.PlayerSelection->tempSelectPlayerType;
    Show(abyssLevel->ThisObject(), services.Inventory->Key()[Int(LockType::Royal)] > 0);
    abyssLevel->SetSilently(showsAbyssLevel);
    for (PlayerType each : Kinds<PlayerType>()) ShowSlot(slots[static_cast<std::size_t>(each)], each);
    PointAt(Int(hero));
    ShowHero(hero);
    ShowPrices(hero);
    ShowSummon();
    Show(*shop, ShopPanel::Sells(ShopSection::Gold));
    Show(*petsLock, !Infomation::petEscape);
    Show(*petIcon, services.Game->CurPet() ? PictureOf(services.Game->selectedPetType()) : "UI_Paw");
}

void RosterPanel::PointAt(int hero) {
    for (int i = 0; i < SlotCount(); ++i) Show(*slots[static_cast<std::size_t>(i)].frame, i == hero ? "UI_SlotSelected" : "UI_Slot");
}

// A star for the last level, a medal for the hardest fights
static std::string MarkOf(PlayerType hero) {
    const bool isAtLast = Infomation::playerLevel[hero] == Infomation::maxLevel;
    if (isAtLast && Infomation::HasMedal(hero, MedalType::Hardcore)) return "Medal_Hardcore";
    if (Infomation::HasMedal(hero, MedalType::Royal)) return isAtLast ? "Medal_RoyalStar" : "Medal_Royal";
    return isAtLast ? "UI_Star" : "";
}

// The arrow calls him only when he has all that it takes.
static bool HasPlusLevel(PlayerType hero) { return PlayerSelect::IsPlusLevelDue(hero) && CanPay(*PlayerSelect::PlusLevelPrice(hero)); }

void RosterPanel::ShowSlot(const Slot& slot, PlayerType hero) const {
    const bool isOpen = Infomation::IsOpen(hero);
    const std::string mark = isOpen ? MarkOf(hero) : "";
    Show(*slot.head, PortraitOf(hero, Infomation::playerSkin[hero]));
    slot.head->colour = isOpen ? white : unknown;
    Show(*slot.lock, !isOpen);
    Show(slot.mark->ThisObject(), !mark.empty());
    if (!mark.empty()) Show(*slot.mark, mark);
    Show(*slot.ready, isOpen && HasPlusLevel(hero));
    Show(slot.abyssLevel->ThisObject(), isOpen && abyssLevel->ThisObject().ActiveSelf() && showsAbyssLevel);
    slot.abyssLevel->Set(Infomation::playerAbyssLevel[hero]);
}

void RosterPanel::ShowHero(PlayerType hero) const {
    const Infomation& profile = *services.Progression;
    const bool isOpen = Infomation::IsOpen(hero);
    const int level = profile.playerLevel[hero], plusLevel = profile.playerPlusLevel[hero], skin = services.PlayerSelection->tempSelectPlayerSkin;
    Show(*above, PortraitOf(hero, skin));
    above->colour = isOpen ? white : unknown;
    Show(*title, profile.ProgressData(hero).skinDatas.at(static_cast<std::size_t>(skin)).name);
    Show(*passive, std::string(Name(hero)) + "_Passive");
    for (int i = 0; i < static_cast<int>(stars.size()); ++i)
        Show(*stars[static_cast<std::size_t>(i)], i < plusLevel ? "UI_StarPlus" : i < level ? "UI_Star" : "UI_StarEmpty");

    const bool isLast = plusLevel == Infomation::maxPlusLevel, isGrown = level == Infomation::maxLevel;
    const int most = isGrown ? Infomation::playerPlusLevelNeedExp[std::min(plusLevel, Infomation::maxPlusLevel - 1)] : Infomation::playerMaxPiece[level];
    const int has = isLast ? most : isGrown ? profile.playerPlusExperience[hero] : profile.playerPiece[hero];
    Show(*growth, isOpen);
    Show(*growthIcon, isGrown ? "UI_StarPlus" : "UI_Piece");
    pieces->Range(0, static_cast<float>(most));
    pieces->SetSilently(static_cast<float>(has));
    piecesText->Set(isLast ? services.Strings->GetString("Max") : fmt::format("{}/{}", has, most));
}

// How he comes, or grows, if neither gold nor what he has does it. Empty: it needn't be told
static std::string WayOf(PlayerType hero) {
    if (!Infomation::IsOpen(hero)) return PlayerSelect::PlayerPrice(hero) ? "" : "ComesBySummon";
    if (PlayerSelect::TakesPieces(hero) || PlayerSelect::IsPlusLevelDue(hero)) return "";
    // The gift over the fire may be meant for somebody else than who stands there.
    if (services.RewardOffers->IsReady(RewardOfferType::GetExp) && std::ranges::any_of(Kinds<PlayerType>(), &PlayerSelect::TakesPieces)) return "PiecesForOthers";
    return Infomation::playerPlusLevel[hero] < Infomation::maxPlusLevel ? "GrowsByKills" : "";
}

void RosterPanel::ShowPrices(PlayerType hero) const {
    auto show = [](const Ref<Button>& button, bool isShown, const Price& price) {
        Show(button->ThisObject(), isShown);
        if (isShown) TagOf(*button).Show(price);
    };
    const bool isOpen = Infomation::IsOpen(hero), canGrow = PlayerSelect::TakesPieces(hero);
    const bool isAlmostThere = Infomation::playerLevel[hero] == Infomation::maxLevel - 1 && PlayerSelect::MissingPieces(hero) < PlayerSelect::piecesForGold;
    const std::optional<Price> price = PlayerSelect::PlayerPrice(hero);
    show(buyHero, !isOpen && price, price.value_or(Price{}));
    show(buyLevel, canGrow, PlayerSelect::expBuyLevelPrice(hero));
    show(buyPieces, canGrow && !isAlmostThere, {.gold = PlayerSelect::gachaData().expBuyPrices});
    show(freePieces, canGrow, {});  // without a network he is told so
    if (const std::string wait = services.RewardOffers->TimeTo(RewardOfferType::GetExp); !wait.empty()) TagOf(*freePieces).ShowWait(wait);
    Show(*plusLevelUp, PlayerSelect::IsPlusLevelDue(hero));
    Show(*plusLevelUp->Child("Ready"), HasPlusLevel(hero));
    Show(*talents, isOpen && !canGrow);
    const std::string way = WayOf(hero);
    Show(how->ThisObject(), !way.empty());
    if (!way.empty()) Show(*how, way);

    Show(*chooseButton->ThisObject().Child("Label")->Find<Text>(), isOpen ? "ChooseHero" : "Unacquired");
    chooseButton->interactable = isOpen && services.PlayerSelection->movable();
}

void RosterPanel::ShowSummon() const {
    const bool isOver = !services.Game->HasAvailableGachaPlayer(), isFree = services.PlayerSelection->IsSummonFree();
    TagOf(*summonButton).Show({.gold = isFree ? 0 : PlayerSelect::gachaData().goldGachaPrice});
    Show(*summonButton->ThisObject().Child("Price"), !isOver);
    const bool knowsTime = services.ServerTime->IsServerTimeTrusted();  // without it nobody knows when the next free one is ready
    const std::string wait = knowsTime ? services.RewardOffers->TimeTo(RewardOfferType::BonfireSummon) : "";
    const char* brings = isOver ? "Max" : PlayerSelect::PromisesNewHero() && !isFree ? "SummonBringsNewHero" : !wait.empty() ? "ADGachaTime"
                         : PlayerSelect::MayBringNewHero() ? "SummonBringsHeroes" : "SummonBringsPieces";
    summonWait->Set(services.Strings->GetString(brings, wait));
}

// ---- What he touches ----

void RosterPanel::Look(PlayerType hero) {
    services.PlayerSelection->SelectPlayer(hero);
    Refresh();
}

void RosterPanel::Choose() {
    services.PlayerSelection->SelectPlayer();
    Close();
}

void RosterPanel::Summon() {
    PlayerSelect& roster = *services.PlayerSelection;
    roster.IsSummonFree() ? roster.PlayerGachaAD() : roster.PlayerGachaGold();
}

void RosterPanel::OpenNPCShopGoldPopup() { services.Ui->Get<ShopPanel>().OpenSection(ShopSection::Gold); }
void RosterPanel::About() { services.Ui->Get<HeroInfoPanel>().Open(); }
void RosterPanel::OpenCostumes() { services.Ui->Get<CostumePanel>().Open(); }
void RosterPanel::OpenTalents() { services.Ui->Get<TalentPanel>().Open(); }
void RosterPanel::PlusLevelUpOpen() { services.Ui->Get<PlusLevelPanel>().Open(); }

void RosterPanel::OpenPets() {
    if (Infomation::petEscape) services.Ui->Get<PetPanel>().Open();
    else services.Ui->Get<NotePopup>().Show({"Pets", "PetBox", "PetsLocked"});
}

void RosterPanel::ShowAbyssLevel(bool isShown) {
    showsAbyssLevel = isShown;
    Refresh();
}

// ---- What he has won ----

// Gold buys him a level. What comes after the last one takes many things, which its own window tells; every other step opens nothing.
static std::optional<ResultView::Ahead> AheadOf(PlayerType hero) {
    const int level = Infomation::playerLevel[hero], plusLevel = Infomation::playerPlusLevel[hero];
    auto gift = [hero](int of) { return services.Strings->GetString(PlayerSelect::GiftOf(hero, of)); };
    if (level < Infomation::maxLevel) return ResultView::Ahead{gift(level + 1), PlayerSelect::expBuyLevelPrice(hero).gold};
    if (plusLevel == Infomation::maxPlusLevel) return {};
    return ResultView::Ahead{gift(level + plusLevel + 1 + plusLevel % 2)};
}

static ResultView::Result ResultOf(const HeroGain& gain) {
    const Infomation& profile = *services.Progression;
    const std::string name(Name(gain.hero));
    const int skin = profile.playerSkin[gain.hero], level = profile.playerLevel[gain.hero];
    const std::string skinName = profile.ProgressData(gain.hero).skinDatas.at(static_cast<std::size_t>(skin)).name;
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    ResultView::Result result{.news = {}, .picture = PortraitOf(gain.hero, skin), .name = text(skinName)};
    if (gain.kind != HeroGain::NewHero) result.answer = "TakeAll";
    if (gain.kind == HeroGain::NewHero) {
        result.news = "NewHero";
        result.about = text(PlayerSelect::SubtitleOf(gain.hero, skin));
        result.facts = {{"UI_Sword", text(name + "_Passive")}, {"UI_Hand", text(name + "_Active")}};
    } else if (gain.kind == HeroGain::Skin) {
        result.news = "NewSkin";
        result.about = text(PlayerSelect::SubtitleOf(gain.hero, skin));
    } else if (gain.kind == HeroGain::PlusLevel) {
        result.news = "LevelUp";
        result.stars = level, result.plusStars = profile.playerPlusLevel[gain.hero];
        result.facts = {{"UI_StarPlus", text(PlayerSelect::GiftOf(gain.hero, level + result.plusStars))}};
    } else {
        const bool hasRisen = level > gain.level;
        result.news = hasRisen ? "LevelUp" : "GetExp";
        result.stars = gain.level;
        for (int each = gain.level; each <= std::min(level, Infomation::maxLevel - 1); ++each) {
            const int most = Infomation::playerMaxPiece[each];
            result.pieces.push_back({each == gain.level ? gain.pieces : 0, each < level ? most : profile.playerPiece[gain.hero](), most});
        }
        if (hasRisen) result.facts = {{"UI_Star", text(PlayerSelect::GiftOf(gain.hero, level))}};
    }
    if (result.stars >= 0) result.ahead = AheadOf(gain.hero);
    return result;
}

constexpr float piecesTime = 0.5f;  // s; a second touch in haste buys no more

// A few more pieces are seen on the page itself, if he hasn't won them by a summon.
Routine RosterPanel::Tell(HeroGain gain) {
    if (gain.wasDrawn) co_await Roulette(Int(gain.hero), services.Sound->playerGachaSFX);
    Look(gain.hero);
    SoundManager& sound = *services.Sound;
    const SoundClip ofKind[] = {sound.playerNewSFX, sound.playerExpSFX, sound.playerSkinSFX, sound.playerPlusSFX};
    sound.PlayOneShotSFX(ofKind[gain.kind]);
    if (gain.wasDrawn || gain.kind != HeroGain::Pieces || Infomation::playerLevel[gain.hero] > gain.level) {
        co_await services.Ui->Get<ResultView>().Show(ResultOf(gain));
    } else {
        Tween::PunchScale(growthIcon->ThisObject(), {0.6f, 0.6f}, piecesTime).SetUnscaled();
        co_await WaitFor{.seconds = piecesTime, .realTime = true};
    }
    if (gain.wasDrawn) ProgressionFunnel::RecordCurrent("hero_summon_result_closed");
}
