#include "world/CampFire.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/ArcadeWaveTypes.h"
#include "data/BuffData.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "dungeon/MapBossStage.h"
#include "engine/draw/Light.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/AlterManager.h"
#include "meta/Infomation.h"
#include "tutorial/TutorialClearManager.h"
#include "tutorial/TutorialDieManager.h"
#include "ui/BlessingRow.h"
#include "ui/CandlePanel.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(CampFire);

// What the fire throws on the ground around it, for each ArcadeCampfireSkin.
static const Color glows[] = {Color::Hex(0xffb45a), Color::Hex(0x7fd0ff), Color::Hex(0xc890ff)};
static_assert(std::size(glows) == Int(ArcadeCampfireSkin::Total));

CampFire::CampFire() = default;

void CampFire::OnFirstFrame() { SetSkin(services.Arcade->CampfireSkinIndex); }

void CampFire::SetSkin(int index) {
    if (index < 0 || index >= Int(ArcadeCampfireSkin::Total)) return;
    animator->Beside<SpriteRenderer>()->sprite = Sprite(PictureOf(ArcadeCampfireSkin{index}));
    lights->Find<Light>()->colour = glows[index];
}

void CampFire::Burn(bool isOn) {
    animator->SetBool("On", isOn);
    lights->SetActive(isOn);
}

void CampFire::PrepareForPoolReturn() {
    if (owningMap) {
        std::erase(owningMap->CampFireList, Ref(this));
        std::erase(owningMap->playerSelectList, Ref(&ThisObject()));
    }
    owningMap = nullptr;
    Burn(false);
}

// The hero can go on from here: in the abyss on another day, too.
static void KeepRun() {
    services.Game->KeepRun();
    if (services.Grid->IsInAbyss() && !services.Arcade->PlaysArcade()) services.Grid->AbyssMiddleSave();
}

void CampFire::FireOn(bool isCamp) {
    Infomation& profile = *services.Progression;
    if (profile.petEscape == 1 && profile.tutorialPet == 0) profile.tutorialPet = 1;  // the pets are shown here
    if (isCamp) return Burn(true);

    GridManager& grid = *services.Grid;
    const Map& room = *grid.curMap;
    const auto afterDeath = services.TutorialDie.Get();
    if (grid.IsAtHome()) {
        const bool isAwaited = !afterDeath || afterDeath->tutorialTextIndex() == 4 || profile.tutorialPet == 1;
        if (!isAwaited) return Lesson::IsSpeaking() ? void() : SayShut("Tutorial3_Text1");  // it stands in his way to the gate
        services.Sound->PlayOneShotSFX(services.Sound->campFireSFX);
        return services.Game->SelectPlayer();
    }
    const auto afterBoss = services.TutorialClear.Get();
    const int told = afterBoss ? afterBoss->tutorialTextIndex() : 0;  // 0: it has not begun
    if (IsOn() || (told != 0 && told != 3)) return;
    if (!room.IsWon() || !room.ghostList.empty()) return SayShut("NotInFight");

    const BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    if (buffs.Has(AlterType::Candle))
        Give(*services.Game->CurPlayer(), {.shield = data.candleShield, .asHP = data.candleHP, .asStrength = data.candleHP});
    KeepRun();
    Burn(true);
    services.Sound->PlayOneShotSFX(services.Sound->campFireSFX);
    services.Sound->PlayOneShotSFX(services.Sound->campfireOnSFX);
    if (afterBoss) afterBoss->Done({3});
    const auto hall = grid.curMap.As<MapBossStage>();
    if (hall && hall->leadsHome) return;       // what it gives would be gone at home
    if (grid.selectedStage > 0) services.Ui->Get<CandlePanel>().Open();
    else if (!services.Arcade->PlaysArcade()) services.Ui->Get<InfoPopup>().ShowBriefly({"CampFire_Basic", services.Strings->GetString("CandleReward"), services.Strings->GetString("CandleSays")});
}

// ---- What it gives ----

static void Warm(Player& hero) {
    services.ObjectPools->PopFromPool(Particles::Heal, hero.ThisObject().Position());
    Give(hero, {.heal = services.Buffs->Data().candleHP});
}

static AlterType Blessing() {
    if (!services.Arcade->Rules().onlyRainbows) return services.Alter->DrawGift();
    return services.Buffs->AlterCheck(AlterType::RainbowQuestionmark) ? AlterType::RainbowQuestionmark : AlterType::Total;
}

static void Bless(Player& hero) {
    const AlterType blessing = hero.TakesBlessing() ? Blessing() : AlterType::Total;
    if (blessing == AlterType::Total) return Warm(hero);
    services.ObjectPools->PopFromPool(Particles::ItemLoot, hero.ThisObject().Position());
    services.Buffs->AlterOn(blessing);
    TellGained(blessing);
}

void CampFire::Take(CandleCard card) {
    Player& hero = *services.Game->CurPlayer();
    if (card != CandleCard::Alter) Warm(hero);
    if (card != CandleCard::HP) Bless(hero);
    services.Sound->PlayOneShotSFX(services.Sound->mysticCardSFX);
    KeepRun();
}
