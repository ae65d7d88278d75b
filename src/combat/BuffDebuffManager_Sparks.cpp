#include "combat/BuffDebuffManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "enemies/Enemy.h"

// Lightning from foe to foe.

// Who is charged gets no second charge for a while.
static Routine Discharge(Enemy& foe, Vec2 place) {
    ShowSpark(HeldBlessings::Hero().ThisObject().Position(), place);
    co_await Seconds(0.1);
    if (!foe.ExistHP()) co_return;
    if (!foe.IsImmotal) Hurt(foe, services.Buffs->Share(HeldBlessings::Data().staticAttackDamageRate));
    foe.BlinkTrap(0);
    co_await Seconds(HeldBlessings::Data().staticTime);
}

void BuffDebuffManager::Static(const Foe& foe) {
    if (!foe.enemy->staticCharge.IsRunning()) foe.enemy->staticCharge = foe.enemy->Start(Discharge(*foe.enemy, foe.cell->position));
}

void BuffDebuffManager::StaticSword(Enemy& first) {
    const BuffData& data = Data();
    std::function<void(Enemy&)> also;
    if (Has(SynergyType::TrinitySword)) also = [&data](Enemy& foe) {
        if (!foe.isFrostbite) foe.Frostbite();
        if (Chance(data.fireSwordRate)) foe.Burn(services.Buffs->Share(data.fireSwordDamageRate), data.fireTickCount);
    };
    Unleash(first, {.most = 6, .rate = data.staticSwordStaticAttackDamageRate, .also = also});
}

// Around the hero, and on from each of them.
void BuffDebuffManager::EnergyCell() {
    const NodeRef here = Hero().ThisNode;
    const auto rate = static_cast<float>(Data().energyCellDamageRate);
    ForEachFoe(Around(here, 1), [&](Enemy& foe, const NodeRef& place) {
        ShowSpark(here->position, place->position);
        Hurt(foe, Share(rate));
        Unleash(foe, {.reach = wholeRoom, .rate = rate, .flight = 0.2f});
    }, Monsters | Flashing);
}
