#include "characters/HeroAttack.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Alter.h"

namespace {

// Fights plainly, but a used altar may burn once more for him. What else altars do for a shaman, they know themselves.
class Player_Shaman : public Player {};

class Player_Shaman_Attack : public HeroAttack {
public:
    void SkillAttack(Character&) override {}

protected:
    void CastSkill() override {
        const NodeRef ahead = hero->ThisNode->GetNode(hero->Direction());
        if (const auto altar = ahead ? ahead->tile->Trigger<Trap_Alter>() : nullptr) altar->AlterRevive(hero->HasUltimateB() ? 100 : 60);
    }
};

COMPONENT(Player_Shaman);
COMPONENT(Player_Shaman_Attack);

}  // namespace
