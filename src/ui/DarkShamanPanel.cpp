#include "ui/DarkShamanPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "combat/BlessingRows.h"
#include "combat/BuffDebuffManager.h"
#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "engine/Script.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "ui/BlessingRow.h"
#include "ui/IconEffects.h"
#include "ui/PriceTag.h"
#include "ui/RisingCards.h"
#include "ui/TalkPanel.h"
#include "ui/TextController.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(DarkShamanPanel);

constexpr Color pale{1, 1, 1, 0.45f};

DarkShamanPanel::View DarkShamanPanel::Shown() const {
    const ShamanVisit& visit = services.DarkShaman->Visit();
    if (visit.likeDislikeAlter != AlterType::Total) return View::Like;
    if (visit.owed != DarkShamanCardType::Total) return View::Choice;
    return areCardsOpen ? View::Deal : View::Chat;
}

void DarkShamanPanel::OnEnabled() {
    areCardsOpen = false;
    chosen = none;
    picked.clear();
    parts->SetActive(false);
    ServicePanel::OnEnabled();
    if (Shown() != View::Chat) Say();
}

// ---- What she says ----

static std::string_view LineOf(DarkShamanPanel::View view) {
    using enum DarkShamanPanel::View;
    using enum DarkShamanCardType;
    const ShamanVisit& visit = services.DarkShaman->Visit();
    if (view == Like) return "Talk";
    if (view == Deal) return "Card";
    if (view == Chat) return "Greeting";
    return visit.owed == Oblivion2 ? "Oblivion" : visit.owed == Illusion2 ? "Illusion" : visit.given.empty() ? "Fate1" : "Fate2";
}

void DarkShamanPanel::Say(std::string_view line) {
    Refresh();
    Point(false);
    parts->SetActive(false);
    typing.Stop();
    if (line.empty()) line = LineOf(Shown());
    const bool isGreeting = line == "Greeting";  // he hears again what she received him with
    const std::string text = isGreeting ? services.Ui->Get<TalkPanel>().Said() : services.Strings->GetString(fmt::format("NPC_DarkShaman_{}", line));
    typing = Start(services.Texts->TextControl(said, {text}, true, true, SoundClip("Voice_DarkShaman")));
}

// ---- What is shown ----

void DarkShamanPanel::Refresh() {
    const View view = Shown();
    for (auto [kind, elements] : {std::pair{View::Chat, &chat}, {View::Like, &like}, {View::Deal, &deal}, {View::Choice, &choice}})
        for (auto& element : *elements) element->SetActive(view == kind);
    leave->SetActive(view != View::Like);  // she wants an answer
    held->Child("None")->SetActive(services.Buffs->run.slots.empty());
    if (view == View::Deal) return ShowCards();
    if (view == View::Choice) return ShowChoices();

    DarkShamanManager& shaman = *services.DarkShaman;
    const ShamanVisit& visit = shaman.Visit();
    if (view == View::Like) {
        const auto [picture, name, info] = InfoOf(visit.likeDislikeAlter);
        Object& asked = *like[0];
        asked.Child("Icon")->Find<Image>()->sprite = picture;
        asked.Child("Name")->Find<Text>()->Set(name);
        asked.Child("Info")->Find<Text>()->Set(info);
        return;
    }
    auto use = [&](const char* name, bool isUsed) {
        Object& button = *chat[0]->Child(name);
        button.Find<Button>()->interactable = !isUsed;
        button.Child("Used")->SetActive(isUsed);
        return &button;
    };
    use("Talk", visit.hasTalked);
    Object& price = *use("Present", visit.hasPresent)->Child("Price");
    price.SetActive(!visit.hasPresent);
    price.Find<PriceTag>()->Show({.gold = shaman.PresentPrice()});
    chat[1]->Find<Button>()->interactable = shaman.ShowsCards() && !visit.hasBought;
    const bool isLocked = !visit.hasBought && !shaman.ShowsCards();
    std::string word = services.Strings->GetString(visit.hasBought ? "ShamanCardsUsed" : isLocked ? "ShamanCardsLocked" : "TalkCards");
    if (isLocked) word += fmt::format(" ({}/{})", services.Buffs->run.slots.size(), DarkShamanManager::leastBlessings);  // his synergies stand there, too, but don't count
    chat[1]->Child("Label")->Find<Text>()->Set(word);
}

void DarkShamanPanel::ShowCards() {
    const DarkShamanManager& shaman = *services.DarkShaman;
    const auto& dealt = services.DarkShaman->Visit().selectedCardList;
    for (int i = 0; i < DarkShamanManager::cards; ++i) {
        const DarkShamanCardType kind = dealt[static_cast<std::size_t>(i)];
        Object& place = deal[0]->Child(i);
        Object& card = place.Child(0);
        card.Find<Image>()->sprite = Sprite(PictureOf(kind));
        card.Find<Image>()->colour = shaman.CanServe(kind) && (chosen == none || chosen == i) ? white : Color::Hex(0x8a80a8);
        card.Child("Chosen")->SetActive(chosen == i);
        card.Child("Price")->Find<PriceTag>()->Show({.gold = shaman.PriceOf(kind)});
        place.Child("Title")->Find<Text>()->Key(fmt::format("DarkShamanCardType_{}", Name(kind)));
    }
    Object& take = *deal[1];
    const bool canTake = chosen != none && shaman.CanServe(dealt[static_cast<std::size_t>(chosen)]);
    take.Find<Button>()->interactable = canTake;
    take.Child("Price")->SetActive(canTake);
    const Price price{.gold = canTake ? shaman.PriceOf(dealt[static_cast<std::size_t>(chosen)]) : 0};
    take.Child("Price")->Find<PriceTag>()->Show(price);
    ShowReach(*take.Find<Button>(), IsWithinReach(price));
}

// With what he will hold: those that he gives no longer count.
HeldBlessings::Step DarkShamanPanel::StepOf(AlterType blessing) const {
    const ShamanVisit& visit = services.DarkShaman->Visit();
    std::vector<AlterType> blessings;
    for (const auto& slot : services.Buffs->run.slots) blessings.push_back(slot.kind);
    for (AlterType kind : visit.given) blessings.erase(std::ranges::find(blessings, kind));
    if (!visit.given.empty()) blessings.push_back(blessing);
    return services.Buffs->StepWith(blessing, blessings);
}

static void ShowIcons(Object& row, const std::vector<AlterType>& kinds) {
    for (int i = 0; i < row.ChildCount(); ++i) {
        const bool isThere = i < static_cast<int>(kinds.size());
        row.Child(i).SetActive(isThere);
        if (isThere) row.Child(i).Find<Image>()->sprite = Sprite(PictureOf(kinds[static_cast<std::size_t>(i)]));
    }
}

void DarkShamanPanel::ShowChoices() {
    const ShamanVisit& visit = services.DarkShaman->Visit();
    const auto& choices = visit.Choices();
    const int count = static_cast<int>(choices.size()), needed = services.DarkShaman->ToChoose();
    std::erase_if(picked, [&](int place) { return place >= count; });
    for (int i = 0; i < DarkShamanManager::choices; ++i) {
        Object& offer = choice[0]->Child(i);
        offer.SetActive(i < count);
        if (i >= count) continue;
        const AlterType kind = choices[static_cast<std::size_t>(i)];
        const auto [picture, name, info] = InfoOf(kind);
        offer.Find<Image>()->sprite = Sprite(std::ranges::find(picked, i) == picked.end() ? "UI_Card" : "UI_CardSelected");
        offer.Child("Icon")->Find<Image>()->sprite = picture;
        offer.Child("Name")->Find<Text>()->Set(name);
        offer.Child("Info")->Find<Text>()->Set(info);

        const auto [recipe, has, needs] = StepOf(kind);
        Image& set = *offer.Child("Set")->Find<Image>();
        set.ThisObject().SetActive(recipe);
        offer.Child("Steps")->SetActive(recipe && has < needs);
        if (!recipe) continue;
        set.sprite = Sprite(PictureOf(recipe->gives));
        set.colour = has < needs ? pale : white;
        offer.Child("Steps")->Find<Text>()->Set(fmt::format("{}/{}", has, needs));
    }
    std::vector<AlterType> kinds;
    for (int place : picked) kinds.push_back(choices[static_cast<std::size_t>(place)]);
    ShowIcons(*goes, visit.given.empty() ? kinds : visit.given);
    ShowIcons(*comes, visit.given.empty() ? std::vector<AlterType>() : kinds);
    const int chosenCount = static_cast<int>(picked.size());
    choice[1]->Find<Button>()->interactable = needed > 0 && chosenCount == needed;
    const std::string& label = services.Strings->GetString(visit.given.empty() ? "ShamanGive" : "ShamanSwap");
    choice[1]->Child("Label")->Find<Text>()->Set(needed > 1 ? fmt::format("{} {}/{}", label, chosenCount, needed) : label);
}

// ---- What he does ----

void DarkShamanPanel::Back() {
    if (Shown() == View::Like) return;
    areCardsOpen ? DarkShamanCardClose() : ServicePanel::Back();
}

void DarkShamanPanel::DarkShamanAlterLikeOpen() {
    services.DarkShaman->DarkShamanAlterLikeOpen();
    Say("Talk");
}

void DarkShamanPanel::DarkShamanPresentOpen() {
    services.DarkShaman->DarkShamanPresentOpen();
    if (services.DarkShaman->Visit().hasPresent) Say("Present");
}

void DarkShamanPanel::AlterLike() {
    services.DarkShaman->AlterLike();
    Say("Greeting_Liked");
}

void DarkShamanPanel::AlterDislike() {
    services.DarkShaman->AlterDislike();
    Say("Greeting_Disliked");
}

void DarkShamanPanel::DarkShamanCardOpen() {
    areCardsOpen = true;
    chosen = none;
    Say();
    deal[0]->Find<RisingCards>()->Rise();
}

void DarkShamanPanel::DarkShamanCardClose() {
    areCardsOpen = false;
    Say();
}

void DarkShamanPanel::SelectDarkShamanCard(int card) {
    const DarkShamanCardType kind = services.DarkShaman->Visit().selectedCardList.at(static_cast<std::size_t>(card));
    const std::string key = fmt::format("DarkShamanCardType_{}", Name(kind));
    chosen = card;
    Tell(Sprite(PictureOf(kind)), services.Strings->GetString(key), services.Strings->GetString(key + "_Info"));
    parts->SetActive(false);
    Refresh();
    Object& large = deal[0]->Child(card).Child(0);
    Tweens::Kill(large);
    large.LocalScale(0.8f);
    Tween::Scale(large, 1, 0.3f).SetEase(Ease::OutBack).SetUnscaled();
}

void DarkShamanPanel::SelectDarkShamanBigCard() {
    if (chosen == none) return;
    const auto changes = services.DarkShaman->SelectDarkShamanBigCard(chosen);
    if (services.DarkShaman->Visit().hasBought) Settle(changes);
}

void DarkShamanPanel::Pick(int place) {
    const std::size_t needed = static_cast<std::size_t>(services.DarkShaman->ToChoose());
    if (std::erase(picked, place) == 0) picked.push_back(place);
    if (picked.size() > needed) picked.erase(picked.begin());
    const AlterType kind = services.DarkShaman->Visit().Choices().at(static_cast<std::size_t>(place));
    const auto [recipe, has, needs] = StepOf(kind);
    Point(recipe);
    parts->SetActive(recipe);
    if (recipe) {
        const auto [picture, name, info] = InfoOf(recipe->gives);
        Tell(picture, name, info);
        for (int i = 0; i < parts->ChildCount(); ++i) {
            const Kind part = recipe->parts[i];
            parts->Child(i).SetActive(part != Kind());
            if (part != Kind()) parts->Child(i).Find<Image>()->sprite = Sprite(PictureOf(part));
        }
    }
    Refresh();
}

void DarkShamanPanel::Choose() {
    DarkShamanManager& shaman = *services.DarkShaman;
    std::ranges::sort(picked);
    std::vector<AlterType> kinds;
    for (int place : picked) kinds.push_back(shaman.Visit().Choices().at(static_cast<std::size_t>(place)));
    Settle(shaman.Visit().given.empty() ? shaman.SelectChangeAlterList(kinds) : shaman.SelectFateAlterList(kinds));
}

// What goes burns in her hands, and what comes for it appears there.
void DarkShamanPanel::Settle(const DarkShamanManager::Changes& changes) {
    areCardsOpen = false;
    picked.clear();
    Say();
    if (changes.empty()) return;
    services.Sound->PlayOneShotSFX(services.Sound->mysticCardSFX);
    constexpr float apart = 26;                // units
    float aside = -apart / 2 * static_cast<float>(changes.size() - 1);
    for (const auto& [place, off, on] : changes) {
        services.Ui->Get<IconEffects>().Burn(PictureOf(off), on == AlterType::Total ? "" : PictureOf(on), aside);
        aside += apart;
    }
    const AlterType come = changes[0].on;
    if (changes.size() > 1 || come == AlterType::Total) return;
    typing.Stop();                             // in place of her line: he couldn't read of it before
    const auto [picture, name, info] = InfoOf(come);
    Tell(picture, name, info);
}

// ---- For programs that play ----

static const ScriptState shamanState([](nlohmann::json& state) {
    if (!services.Game || services.Game->selectedNPC != NPCType::DarkShaman) return;
    const DarkShamanPanel& panel = services.Ui->Get<DarkShamanPanel>();
    if (!IsShown(&panel.ThisObject())) return;
    const ShamanVisit& visit = services.DarkShaman->Visit();
    nlohmann::json& cards = state["cards"] = nlohmann::json::array();
    using enum DarkShamanPanel::View;
    const DarkShamanPanel::View view = panel.Shown();
    if (view == Like) cards.push_back(Name(visit.likeDislikeAlter));
    if (view == Deal) for (auto card : visit.selectedCardList) cards.push_back(Name(card));
    if (view == Choice) for (auto kind : visit.Choices()) cards.push_back(Name(kind));
});
