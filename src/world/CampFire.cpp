#include "world/CampFire.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/ArcadeTypes.h"
#include "data/BuffData.h"
#include "data/Infomation.h"
#include "data/Pictures.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "tutorial/TutorialClearManager.h"
#include "tutorial/TutorialDieManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(CampFire);

CampFire::CampFire() = default;

void CampFire::OnFirstFrame() { SetSkin(services.Arcade->CampfireSkinIndex); }

void CampFire::SetSkin(int index) {
    if (index < 0 || index >= Int(ArcadeCampfireSkin::Total)) return;
    animator->Beside<SpriteRenderer>()->sprite = Sprite(PictureOf(ArcadeCampfireSkin{index}));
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

void CampFire::FireOn(bool isCamp) {
    Infomation& profile = *services.Progression;
    if (profile.petEscape == 1 && profile.tutorialPet == 0) profile.tutorialPet = 1;  // the pets are shown here
    if (isCamp) return Burn(true);

    GridManager& grid = *services.Grid;
    const Map& room = *grid.curMap;
    const auto afterDeath = services.TutorialDie.Get();
    if (room.mapType == MapType::MapLobby && (!afterDeath || afterDeath->tutorialTextIndex == 4 || profile.tutorialPet == 1)) {
        services.Sound->PlayOneShotSFX(services.Sound->campFireSFX);
        return services.Game->SelectPlayer();
    }
    const auto afterBoss = services.TutorialClear.Get();
    if (IsOn() || !room.enemyList.empty() || !room.ghostList.empty() || services.ObjectPools->HasPendingSummonEnemyMarkers() ||
        (afterBoss && afterBoss->tutorialTextIndex != 3)) return;

    // STAND-IN: from the first stage on, a choice of three cards: health, a blessing, or both.
    const BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    if (buffs.Has(AlterType::Candle))
        Give(*services.Game->CurPlayer(), {.shield = data.candleShield, .asHP = data.candleHP, .asStrength = data.candleHP});
    services.Game->KeepRun();
    Burn(true);
    services.Sound->PlayOneShotSFX(services.Sound->campFireSFX);
    services.Sound->PlayOneShotSFX(services.Sound->campfireOnSFX);
    if (afterBoss) afterBoss->tutorialTextIndex = 4;
    if (grid.selectedStage > 8 && !services.Arcade->PlaysArcade()) grid.AbyssMiddleSave();
}
