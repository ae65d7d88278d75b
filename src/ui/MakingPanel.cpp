#include "ui/MakingPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "data/StringManager.h"
#include "engine/Clock.h"
#include "engine/Script.h"
#include "meta/ArtifactKinds.h"
#include "meta/Buy.h"
#include "platform/Manager.h"
#include "ui/ArtifactTexts.h"
#include "ui/GainPopup.h"
#include "ui/GainText.h"
#include "ui/NotePopup.h"
#include "ui/PriceTag.h"
#include "ui/Redraw.h"
#include "ui/ResultView.h"
#include "ui/UIManager.h"
#include "ui/ValueText.h"
#include "world/SoundManager.h"

COMPONENT(MakingPanel);

constexpr double doubleTouch = 0.5;               // s, for which the second one must not finish what the first has begun

static std::string Told(const char* key) { return services.Strings->GetString(key); }
static int Made() { return ArtifactManager::MakingArtifactIndex - ArtifactManager::artifacts; }  // below 0: none

void MakingPanel::Refresh() {
    const bool isMaking = Made() >= 0;
    Show(*choices, !isMaking);
    Show(*making, isMaking);
    Show(make->ThisObject(), !isMaking);
    Show(finish->ThisObject(), isMaking);
    isMaking ? ShowMaking(Made()) : ShowChoices();
}

void MakingPanel::ShowChoices() {
    const int chosen = ArtifactManager::selectedUpgradeArtifactIndex, needed = ArtifactManager::Data().maxPieceCount, highest = ArtifactManager::Data().maxArtifactLevel;
    for (int i = 0; i < ArtifactManager::artifacts; ++i) {
        Object& card = choices->Child(i);
        const int level = ArtifactManager::Level(i), pieces = ArtifactManager::Pieces(i);
        Show(*card.Find<Image>(), i == chosen ? "UI_CardSelected" : "UI_Card");
        Image& icon = *card.Child("Icon")->Find<Image>();
        Show(icon, ArtifactPicture(i + 4));
        ShowFound(icon, level > 0);
        Show(*card.Child("Piece")->Find<Image>(), ArtifactPicture(i));
        card.Child("Level")->Find<Text>()->Set(ArtifactLevel(level));
        Text& count = *card.Child("Pieces")->Find<Text>();
        count.Set(level < highest ? fmt::format("{}/{}", pieces, needed) : "- / -");
        count.colour = level < highest && pieces < needed ? ValueText::tooLittle : Color::Hex(0xf4ecd8);
    }
    const bool canRise = chosen >= 0 && ArtifactManager::Level(chosen) < highest;
    make->interactable = canRise;
    Object& price = *make->ThisObject().Child("Price");
    Show(price, canRise);
    price.Find<PriceTag>()->Show({.gold = ArtifactManager::Data().makeArtifactPrice});
    ShowReach(*make, chosen >= 0 && IsWithinReach(ArtifactManager::MakingPrice(chosen)));
    if (chosen < 0) return Point(false);
    const int level = ArtifactManager::Level(chosen), next = level + canRise;
    const std::string does = ArtifactDoes(chosen, next);
    Tell(ArtifactPicture(chosen + 4), ArtifactName(chosen, next) + (canRise ? "" : "  " + Told("LevelMax")), level > 0 ? Growth(ArtifactDoes(chosen, level), does) : does);
}

void MakingPanel::ShowMaking(int artifact) {
    const auto left = services.Artifacts->MakingTimeLeft();
    const bool isReady = left && *left <= 0;
    const int next = std::min(ArtifactManager::Level(artifact) + 1, ArtifactManager::Data().maxArtifactLevel), seconds = left ? static_cast<int>(std::ceil(*left)) : 0;
    Show(*made, ArtifactPicture(artifact + 4));
    ShowFound(*made, isReady);
    gauge->Range(0, static_cast<float>(ArtifactManager::Data().makingArtifactTime * 60));
    gauge->SetSilently(left ? gauge->maxValue - static_cast<float>(*left) : 0);
    timeLeft->Set(!left ? Told("MakingNoTime") : isReady ? Told("MakingReady") : fmt::format("{}:{:02}", seconds / 60, seconds % 60));
    finish->interactable = left && Clock::unscaledTime > begun + doubleTouch;
    Show(*finish->ThisObject().Child("Label")->Find<Text>(), isReady ? "Get" : "ADGetInstantly");
    Tell(ArtifactPicture(artifact + 4), ArtifactName(artifact, next), ArtifactDoes(artifact, next));
}

void MakingPanel::Choose(int artifact) {
    services.Artifacts->SelectArtifact(artifact);
    Refresh();
}

void MakingPanel::Make() {
    if (!services.ServerTime->IsServerTimeTrusted()) services.Ui->Get<NotePopup>().Show({"NPC_FortuneTeller_Name", above->sprite, "NoInternet"});
    services.Artifacts->MakeArtifactStart();
    begun = Clock::unscaledTime;
    Refresh();
}

void MakingPanel::Finish() {
    services.Artifacts->GetArtifact();
    Refresh();
}

void MakingPanel::ShowMade(int artifact, bool isGivenBack) {
    const int level = ArtifactManager::Level(artifact);
    if (isGivenBack) {
        const Price paid = ArtifactManager::MakingPrice(artifact);
        return services.Ui->Get<GainPopup>().Show("LevelMax", {Prize::Gold(paid.gold), {paid.items[0].first, paid.items[0].second}}, above->sprite);
    }
    services.Sound->PlayOneShotSFX(services.Sound->artifactMadeSFX);
    services.Ui->Start(services.Ui->Get<ResultView>().Show({.news = level > 1 ? "UpgradeArtifact" : "GetArtifact", .picture = fmt::format("Portrait_Artifact{}", artifact + 1),
                                                            .name = ArtifactName(artifact, level), .about = ArtifactDoes(artifact, level), .answer = "TakeAll"}));
}

static const ScriptState makingState([](nlohmann::json& state) {
    if (!services.Artifacts || Made() < 0) return;
    state["craft"]["artifact"] = Made();
    if (const auto left = services.Artifacts->MakingTimeLeft()) state["craft"]["left"] = std::lround(*left);
});
