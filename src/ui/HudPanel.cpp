#include "ui/HudPanel.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "engine/draw/Camera.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "meta/Infomation.h"
#include "meta/PriestManager.h"
#include "meta/TreasureManager.h"
#include "ui/GainText.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"

COMPONENT(HudPanel);

constexpr int highestAbyssLevel = 9999;

static void Show(const Ref<Object>& element, bool isShown) {
    if (element) element->SetActive(isShown);
}

// ---- Signs that tell more ----

static std::string Say(const char* key, const auto&... values) { return services.Strings->GetString(key, values...); }

static InfoPopup::Info ChestBuffInfo() {
    const TreasureManager& chest = *services.Treasures;
    const std::string gains = GainText({{"BuffHPInfo", chest.PlusHP}, {"BuffShieldInfo", chest.PlusShield}, {"BuffShieldRateInfo", static_cast<int>(chest.PlusShieldRate)}});
    return {"ChestBuff", Say("ChestBuff_Title"), Say("ChestBuff_Info") + "\n" + gains + "\n" + Say("ChestBuff_Duration", chest.MinutesLeft())};
}

static InfoPopup::Info BlessInfo() {
    const PriestRun& bless = *services.Priest;
    return {"Bless", Say("Bless"), GainText({{"BuffAttackDamageInfo", bless.AttackDamage}, {"BuffHPInfo", bless.PlayerHP}, {"BuffShieldInfo", bless.PlayerShield}})};
}

void HudPanel::OnFirstFrame() {
    auto explain = [this](const Ref<Object>& sign, InfoPopup::Info (*info)()) {
        if (sign) services.Ui->Get<InfoPopup>().ShowFor(*sign->Find<PointerEvents>(), this, info);
    };
    explain(goldenGhoulStatueIcon, [] { return InfoPopup::Info{"GoldenGhoulStatue", Say("GoldenGhoulStatue"), Say("GoldenGhoulStatue_Info")}; });
    explain(chestBuffIcon, &ChestBuffInfo);
    explain(blessIcon, &BlessInfo);
    explain(playerAbyssLevelObject, [] { return InfoPopup::Info{"AbyssLevel", Say("AbyssExperience"), Say("AbyssExperience_Info")}; });
}

// In a low room a boss's bar lies over the upper row: the hero shows through while he fights there, and so do the warnings beside him.
void HudPanel::OnTick() {
    if (!IsShown(bossHPGaugeObject)) return;
    constexpr float height = 1.4f, near = 1.5f;  // cells: of somebody with a sign over him, and to the hero
    constexpr float faint = 0.35f, fadeTime = 0.2f;
    const Ref<Player> hero = services.Game->CurPlayer();
    if (!hero || !services.Grid->curMap) return;
    const Vec2 place = hero->ThisObject().Position();
    const float covered = LowerEdge() - height;
    const bool isOver = place.y > covered || std::ranges::any_of(services.Grid->curMap->enemyList, [&](const Ref<Enemy>& foe) {
        return foe && foe->ThisObject().Position().y > covered && Distance(foe->ThisObject().Position(), place) < near;
    });
    float& alpha = bossHPGaugeObject->Find<CanvasGroup>()->alpha;
    alpha = std::clamp(alpha + (isOver ? -1 : 1) * Clock::delta / fadeTime, faint, 1.0f);
}

void HudPanel::Refresh() {
    const bool isAbyss = services.Grid->IsInAbyss() && !services.Grid->IsAtHome();  // also while he leaves for it
    const bool isArcade = services.Arcade->PlaysArcade();
    Show(purse, !services.Arcade->PlaysWaves());  // shards count there
    Show(silverKeyBox, !isAbyss);
    Show(goldKeyBox, isAbyss);
    Show(chestBuffIcon, services.Treasures->IsBuffOn());
    Show(blessIcon, services.Priest->IsBlessed());
    Show(abyssCurseIcon, isAbyss && !isArcade && !services.Priest->Purify());
    Show(hardcoreScreenEffect, isAbyss && !isArcade && AbyssManager::IsHardcore());
    Show(hardcoreIcon, AbyssManager::IsHardcore());
    Show(handicaps, isArcade);
    Show(pauseButton, !IsTutorialScene());
    ShowStackDamage();
    ShowSkewer();
    ShowAbyssLevel(isAbyss);
}

float HudPanel::LowerEdge() const {
    constexpr float shade = 3;  // units, the band's lowest part
    const float edge = IsShown(bossHPGaugeObject) ? RectTransform::Of(*bossHPGaugeObject)->WorldRect().min.y
                                                  : RectTransform::Of(*ThisObject().Child("Ground"))->WorldRect().min.y + shade;
    return services.Game->mainCamera->ToWorld(Canvas::Of(ThisObject())->ToScreen({0, edge})).y;
}

void HudPanel::ShowStackDamage() {
    const bool isHeld = services.Buffs->Has(AlterType::CreditCard);
    Show(stackDamage, isHeld);
    if (isHeld && stackDamageText) stackDamageText->Set(services.Buffs->CreditCardDamage());
}

void HudPanel::ShowSkewer() {
    const bool isHeld = services.Buffs->Has(SynergyType::Shashlik);
    Show(skewer, isHeld);
    if (!isHeld || !skewerMeat) return;
    for (int piece = 0; piece < skewerMeat->ChildCount(); ++piece)
        skewerMeat->Child(piece).Find<Image>()->colour = white.WithAlpha(piece < services.Buffs->ShashlikCount() ? 1 : 0.2f);
}

void HudPanel::ShowAbyssLevel(bool isAbyss) {
    Show(playerAbyssLevelObject, isAbyss);
    if (!isAbyss || !playerAbyssLevelText) return;
    const PlayerType hero = services.Game->selectedPlayerType;
    const int level = services.Progression->playerAbyssLevel[hero];
    constexpr int need = Infomation::needAbyssExperience;
    playerAbyssLevelText->Set(std::min(level, highestAbyssLevel));
    playerAbyssExperienceGauge->Range(0, need);
    playerAbyssExperienceGauge->SetSilently(level >= highestAbyssLevel ? need : std::fmod(services.Progression->playerAbyssExperience[hero], need));
}

void HudPanel::ShowShields(int count) {
    if (!shieldIcons || shieldIcons->ChildCount() == 0) return;
    while (shieldIcons->ChildCount() < count) shieldIcons->Child(0).CopyInactive(&*shieldIcons);
    for (int i = 0; i < shieldIcons->ChildCount(); ++i) shieldIcons->Child(i).SetActive(i < count);
    auto row = shieldIcons->Find<LayoutGroup>();
    if (!row || count < 2) return;
    const float icon = RectTransform::Of(shieldIcons->Child(0))->size.x, place = RectTransform::Of(*shieldIcons)->size.x;
    row->gap = std::min(-1.0f, (place - icon * static_cast<float>(count)) / static_cast<float>(count - 1));  // many lie over each other
}

std::string CountdownText(float seconds) {
    const int hundredths = static_cast<int>(seconds * 100);  // cut first, or there would be 100 of them
    return fmt::format("{}:{:02}<size=60%>:{:02}</size>", hundredths / 6000, hundredths / 100 % 60, hundredths % 100);
}
