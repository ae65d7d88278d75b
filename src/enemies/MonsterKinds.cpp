#include "combat/BuffDebuffManager.h"
#include "data/Infomation.h"
#include "enemies/Monster.h"
#include "flow/GameManager.h"

// Monsters with a rule or two of their own. All else stands in their templates.

struct Enemy_Ghoul : Enemy_Melee {
    bool SparesHero() const override { return services.Game->selectedPlayerType == PlayerType::Ghoul || services.Buffs->Has(AlterType::GhoulMask); }
};
struct Enemy_TutorialGhoul : Enemy_Ghoul {
    bool Wanders() const override { return false; }
};
struct Enemy_Skelleton : Enemy_Melee {
    bool SparesHero() const override { return services.Buffs->Has(AlterType::SkeletonMask); }
};
struct Enemy_Bat : Enemy_Melee {
    bool SparesHero() const override {
        return services.Game->selectedPlayerType == PlayerType::BloodMage && services.Progression->playerLevel[PlayerType::BloodMage] > 2;
    }
    bool WandersTo(Tile& tile) const override { return tile.IsMovableTileEnemy(); }  // over holes, too
};
COMPONENT(Enemy_Ghoul);
COMPONENT(Enemy_TutorialGhoul);
COMPONENT(Enemy_Skelleton);
COMPONENT(Enemy_Bat);

struct Enemy_DarkMage : Enemy_LongDistance {};
struct Enemy_Watcher : Enemy_LongDistance {};
struct Enemy_CurseMage : Enemy_LongDistance {};
COMPONENT(Enemy_DarkMage);
COMPONENT(Enemy_Watcher);
COMPONENT(Enemy_CurseMage);
