#include "meta/MysticManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "dungeon/GridManager.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "meta/AlterManager.h"
#include "ui/BlessingRow.h"
#include "ui/MysticPanel.h"
#include "ui/UIManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(MysticManager);

using enum MysticCardType;

constexpr int daggerDamage = 3;

static Player& Hero() { return *services.Game->CurPlayer(); }

// ---- The deal ----

static MysticCard Coin() { return {Random::Range(0, 2) == 0 ? GoldPocket : Dagger}; }

static MysticCardType Roll() {
    const float held = 1.5f * static_cast<float>(services.Buffs->run.slots.size());
    const float blessing = std::max(45 - held, 0.0f), health = std::min(held, 45.0f);  // percent; what is left is a golden heart
    float roll = Random::Range(0.0f, 100.0f);
    for (auto [kind, rate] : {std::pair{FixedAlter, blessing}, {RandomAlter, blessing}, {HPRecovery, health}, {Shield, health}})
        if (roll < rate) return kind;
        else roll -= rate;
    return GoldenHeart;
}

// Gold and daggers may come twice, all others once.
static MysticCard Dealt(const std::vector<MysticCard>& before) {
    auto isThere = [&](MysticCardType kind) { return std::ranges::count(before, kind, &MysticCard::kind) > 0; };
    MysticCardType kind = Roll();
    if (isThere(kind)) return Coin();
    if (kind == HPRecovery && Hero().FightsOnShield()) kind = Shield;
    else if (kind == Shield && !Hero().CarriesShield()) kind = HPRecovery;
    return isThere(kind) ? Coin() : MysticCard{kind};
}

const std::vector<MysticCard>& MysticManager::CardType() {
    Deal& deal = deals[services.Grid->curMap];
    while (deal.cards.size() < cards) deal.cards.push_back(Dealt(deal.cards));
    for (MysticCard& card : deal.cards) {      // he may have found its blessing elsewhere meanwhile
        if (deal.isTaken || !card.IsBlessing() || (card.blessing != noBlessing && services.Buffs->AlterCheck(card.blessing))) continue;
        card.blessing = card.kind == RandomAlter ? services.Alter->DrawGift() : services.Alter->Draw([](AlterType kind) { return services.Buffs->AlterCheck(kind); });
        if (card.blessing == noBlessing) card = Coin();
    }
    return deal.cards;
}

void MysticManager::OpenMystic() { services.Ui->Get<MysticPanel>().Open(); }

// ---- What a card gives ----

std::optional<Gain> MysticManager::GainOf(MysticCardType card) {
    switch (card) {
    case HPRecovery: return Gain{.heal = 4, .asShield = 0, .asStrength = 4};
    case Shield: return Gain{.shield = 2, .asHP = 0};
    case GoldenHeart: return Gain{.maxHP = 2, .asStrength = Hero().FightsOnShield() ? 0 : 2};
    default: return {};
    }
}

void MysticManager::CardGet(int index) {
    const Ref<Map> room = services.Grid->curMap;
    if (IsTaken(room)) return;
    const auto [kind, blessing] = CardType().at(static_cast<std::size_t>(index));
    deals[room].isTaken = true;
    if (services.Grid->IsAtHome()) takenAtHome = kind;
    Player& hero = Hero();
    SoundManager& sound = *services.Sound;
    sound.PlayOneShotSFX(sound.mysticCardSFX);
    services.ObjectPools->PopFromPool(Particles::ItemLoot, hero.ThisObject().Position());
    switch (kind) {
    case FixedAlter:
    case RandomAlter:
        if (!hero.AcceptsBlessing()) break;
        services.Buffs->AlterOn(blessing);
        if (kind == RandomAlter) TellGained(blessing);
        break;
    case HPRecovery:
    case Shield:
    case GoldenHeart:
        Give(hero, GainOf(kind).value());
        if (kind != GoldenHeart) sound.PlayOneShotSFX(sound.getHeartSFX);
        break;
    case GoldPocket: Item::HandGold(Random::Range(1, 500)); break;
    case Dagger: hero.AttackDamagePlus += daggerDamage; break;
    case Total: break;
    }
}

void MysticManager::GiveAgain(Player& hero) const {
    if (takenAtHome == Dagger) hero.AttackDamagePlus += daggerDamage;
    if (const auto gain = GainOf(takenAtHome)) hero.MaxHP += WorthOf(hero, *gain).maxHP, hero.SetHP(hero.GetMaxHP());
}

int MysticManager::ShieldGiven() const {
    const auto gain = GainOf(takenAtHome);
    return gain ? WorthOf(Hero(), *gain).shield : 0;
}

// ---- Weaker monsters ----

void MysticManager::EnemyDebuff() {
    enemyDebuff = false;
    --EnemyAttackDamage;
    EnemyHPRate *= 0.7f;
}

void MysticManager::MapChangeInit() {
    enemyDebuff = false;
    EnemyHPRate = 1;
    EnemyAttackDamage = 0;
}
