#include "meta/PriestManager.h"

#include "characters/Player.h"
#include "characters/Vigour.h"
#include "data/PlayerTypes.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "ui/PurifyPanel.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(PriestManager);

static SavedTable<PlayerType, int> attackLevels{"PlayerAttackBlessLevel_"}, hpLevels{"PlayerHPBlessLevel_"}, shieldLevels{"PlayerShieldBlessLevel_"};

static const struct {
    SavedTable<PlayerType, int>& levels;
    int first, perLevel, atLast;
} blessings[] = {{attackLevels, 5, 2, 3}, {hpLevels, 2, 1, 1}, {shieldLevels, 0, 1, 1}};

static Player& Hero() { return *services.Game->CurPlayer(); }

// ---- What he has bought ----

Saved<int>& PriestManager::Stored(PriestBless bless) { return blessings[Int(bless)].levels[services.Game->selectedPlayerType]; }
int PriestManager::LevelOf(PriestBless bless) { return std::clamp(Stored(bless)(), 0, blessMaxLevel); }
Saved<int>& PriestManager::Points() { return Infomation::playerAbyssPoint[services.Game->selectedPlayerType]; }

int PriestManager::ValueAt(PriestBless bless, int level) {
    const auto& row = blessings[Int(bless)];
    return row.first + row.perLevel * level + (level == blessMaxLevel ? row.atLast : 0);
}

bool PriestManager::MayLevelUp() {
    return services.Grid->curMap && services.Grid->curMap->IsBeforeRun();
}

bool PriestManager::CanLevelUp(PriestBless bless) {
    return MayLevelUp() && LevelOf(bless) < blessMaxLevel && Points() >= NeedPoints(bless);
}

void PriestManager::LevelUp(PriestBless bless) {
    if (!CanLevelUp(bless)) return;
    const int before = ValueOf(bless);
    Buy({}, [&] {
        Points() -= NeedPoints(bless);
        Stored(bless) = LevelOf(bless) + 1;
    });
    services.Sound->PlayOneShotSFX(services.Sound->blessLevelUpSFX);
    if (services.Grid->curMap->mapType != MapType::MapStage) return;

    // Who has set out has it at once.
    const int gain = ValueOf(bless) - before;
    const Vigour all = VigourOf(Hero(), ValueOf(PriestBless::HP), ValueOf(PriestBless::Shield));
    const Vigour more = VigourOf(Hero(), bless == PriestBless::HP ? gain : 0, bless == PriestBless::Shield ? gain : 0);
    if (bless == PriestBless::Attack) AttackDamage = ValueOf(bless);
    if (more.hp > 0) PlayerHP = all.hp;
    if (more.shield > 0) PlayerShield = all.shield;
    Strengthen(Hero(), more);
}

// ---- In the abyss ----

void PriestManager::BlessInit() {
    isBlessed = false;
    PlayerHP = PlayerShield = AttackDamage = 0;
}

void PriestManager::GetBless() {
    const Vigour gain = VigourOf(Hero(), ValueOf(PriestBless::HP), ValueOf(PriestBless::Shield));
    isBlessed = true;
    AttackDamage = ValueOf(PriestBless::Attack), PlayerHP = gain.hp, PlayerShield = gain.shield;
    services.ObjectPools->PopFromPool(Particles::ItemLoot, Hero().ThisObject().Position());
}

void PriestManager::OpenPurify() { services.Ui->Get<PurifyPanel>().Open(); }

void PriestManager::Lift() {
    isPurified = true;
    Hero().SetShield(std::max(Hero().Shield(), Hero().FullShield()));
    Hero().HPChange();
}
