#include "meta/BalanceAlterManager.h"

#include <fmt/format.h>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/AlterManager.h"
#include "meta/Infomation.h"
#include "ui/Banner.h"
#include "ui/BlessingRow.h"
#include "ui/GainText.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(BalanceAlterManager);

using enum BalanceAlterType;

constexpr int moreHP = 3, lessHP = 2, moreShield = 5, lessShield = 3, moreDamage = 10, lessDamage = 5, blessings = 2;
constexpr float weakerFoes = 0.8f, strongerFoes = 1.2f;  // of their health

static Player& Hero() { return *services.Game->CurPlayer(); }

// ---- What it is about ----

static bool SuitsHim(BalanceAlterType type) { return type != PlayerShield || Hero().CarriesShield(); }

BalanceAlterType BalanceAlterManager::BalanceType() {
    if (subject != Total) return subject;
    std::vector<BalanceAlterType> all = Kinds<BalanceAlterType>();
    std::erase_if(all, [](BalanceAlterType kind) { return !SuitsHim(kind); });
    return subject = Random::Of(all);
}

static Gain GiftOf(BalanceAlterType type) { return type == PlayerHP ? Gain{.maxHP = moreHP} : Gain{.shield = moreShield}; }

static int HeldBlessings() { return static_cast<int>(services.Buffs->run.slots.size()); }

static std::string Say(const std::string& key, int value = 0) { return services.Strings->GetString(key, value); }

static std::string HealthLost(bool isHP) {
    const bool isMaxHP = isHP && !Hero().FightsOnShield();
    if (isMaxHP && !Hero().LivesOnOnePoint()) return Say("BalanceAlter_Curse_PlayerHP", lessHP);
    const int loss = isMaxHP ? 0 : std::min(isHP ? lessHP : lessShield, Hero().Shield());
    return loss > 0 ? Say("BalanceAlter_Curse_PlayerShield", loss) : Say("NoGain");
}

std::string BalanceAlterManager::TextOf(bool isBless) {
    const bool isHP = BalanceType() == PlayerHP;
    if (isHP || subject == PlayerShield) return isBless ? GainText(GiftOf(subject)) : HealthLost(isHP);
    const int loss = std::min(HeldBlessings(), blessings);
    if (subject == BalanceAlterType::Alter && !isBless && loss == 0) return Say("NoGain");
    return Say(fmt::format("BalanceAlter_{}_{}", isBless ? "Bless" : "Curse", Name(subject)), loss);
}

bool BalanceAlterManager::IsDeadly() {
    const int loss = BalanceType() == PlayerHP ? lessHP : subject == PlayerShield ? lessShield : 0;
    return Hero().FightsOnShield() && Hero().Shield() <= loss;
}

// ---- The coin ----

bool BalanceAlterManager::IsUsed() { return used[services.Grid->curMap]; }

void BalanceAlterManager::BalanceAlterOn() {
    BalanceType();
    if (!std::exchange(used[services.Grid->curMap], true)) Start(Flip());
}

// It hangs over the hero, who stands still until it is gone, however that ends.
class FallingCoin {
public:
    FallingCoin(const Ref<Animator>& coin, bool isBless) : coin(coin) {
        if (!coin) return;
        coin->ThisObject().SetActive(true);
        coin->SetInteger("Bless", isBless);
    }
    FallingCoin(const FallingCoin&) = delete;
    ~FallingCoin() { if (coin) coin->ThisObject().SetActive(false); }

private:
    Ref<Animator> coin;
};

Routine BalanceAlterManager::Flip() {
    SoundManager& sound = *services.Sound;
    const bool isBless = Random::Range(0, 2) == 1;
    const std::string outcome = TextOf(isBless);
    const FallingCoin coin(Hero().blessCurseCoin, isBless);
    sound.PlayOneShotSFX(sound.balanceAlterCoinSFX);
    co_await Seconds(1.517);

    services.Ui->Get<Banner>().Tell({isBless ? "BalanceBlessed" : "BalanceCursed", {PictureOf(subject), outcome, outcome}});
    sound.PlayOneShotSFX(isBless ? sound.balanceAlterBlessSFX : sound.balanceAlterCurseSFX);
    co_await Seconds(0.5);

    services.ObjectPools->PopFromPool(isBless ? Particles::ItemLoot : Particles::CurseThunder, Hero().ThisObject().Position());
    if (isBless) co_await Bless();
    else Curse();
    co_await Seconds(0.5);
}

// ---- What it changes ----

Routine BalanceAlterManager::Bless() {
    switch (subject) {
    case PlayerHP:
        Give(Hero(), GiftOf(subject));
        services.Sound->PlayOneShotSFX(services.Sound->getHeartSFX);
        break;
    case PlayerShield: Give(Hero(), GiftOf(subject)); break;
    case EnemyHP: EnemyHPRate *= weakerFoes; break;
    case Damage: Hero().AttackDamagePlus += moreDamage; break;
    case BalanceAlterType::Alter:
        for (int i = 0; i < blessings; ++i) {
            const AlterType found = services.Alter->DrawGift();
            if (found == noBlessing) break;
            services.Buffs->AlterOn(found);
            TellGained(found);
            co_await Seconds(1);
        }
        break;
    case Total: break;
    }
}

static void LoseShield(Player& hero, int points) {
    if (hero.Shield() < 1) return;
    services.Progression->BeHit = "BalanceAlter";  // it was all that the dark swordsman had
    hero.SetShield(std::max(hero.Shield() - points, 0));
    hero.HPReduce();
    hero.HPChange();
}

static void LoseBlessings() {
    for (int i = 0; i < blessings && HeldBlessings() > 0; ++i) services.Buffs->AlterOff(Random::Range(0, HeldBlessings()));
}

void BalanceAlterManager::Curse() {
    Player& hero = Hero();
    switch (subject) {
    case PlayerHP:
        if (hero.FightsOnShield() && services.Arcade->PlaysRage()) return LoseShield(hero, lessHP);  // a hit would be his end
        if (hero.FightsOnShield()) return void(Harm(hero, {.damage = lessHP, .cause = "BalanceAlter", .guards = 0}));
        hero.MaxHP -= lessHP;
        return hero.HPChange();
    case PlayerShield: return LoseShield(hero, lessShield);
    case EnemyHP: EnemyHPRate *= strongerFoes; return;
    case Damage: hero.AttackDamagePlus -= lessDamage; return;
    case BalanceAlterType::Alter: return LoseBlessings();
    case Total: return;
    }
}
