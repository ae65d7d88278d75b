#pragma once

#include "combat/HeldBlessings.h"
#include "data/EffectTypes.h"
#include "data/MapTypes.h"
#include "engine/Event.h"
#include "engine/Ref.h"
#include "framework/Managers.h"

class Character;
class Node;
class Player;
class SecondShadow;
struct BuffData;
struct Foe;

// What the whole game asks about combat rules: which blessings and synergies are held, each rate and counter of the run
// (as plain members, from Totals), and the hooks through which attacks, steps, hits, kills and room changes reach their
// effects.
class BuffDebuffManager : public Singleton<BuffDebuffManager>, public HeldBlessings {
public:
    BuffDebuffManager();
    Ref<Player> curPlayer;

    // A room change, in this order: unload, install, (camp: clear), MapChangeInit, ChangeMap
    void PrepareForMapUnload();
    void MapChangeInit();
    void RestorePersistentEffectsAfterMapLoad();

    // Blessings
    // Its icon, over the hero and in the row of what he holds, there perhaps over the slots that it has changed
    void ShowAtWork(Kind kind, const std::vector<int>& slots = {});
    void TellBrought(AlterType by, AlterType blessing);            // aside: a fight may begin
    int GetAttackDamage() const { return PlusAttackDamage; }       // their part of the hero's flat attack
    bool BreaksGuards() const;                                     // the synergy does, and some heroes do
    bool RecordNatureForceFood();                                  // once for each food eaten; true: it has made him stronger

    // Effects that others ask for
    void BeeAttack(Character& character);
    void Boomerang(Character& character);
    void SpiritHandAxe(const Character& struck);                   // flies at somebody else
    void GodHand(NodeRef at);
    void RearAim();
    void Nova(NodeRef at, int damage, bool skipDynamiteCheck = false);
    void PurpleNova(NodeRef at, int damage, bool skipDynamiteCheck = false);
    void IceNova(NodeRef at);
    void CrossBomb(NodeRef at, int damage);
    void CrossBombX(NodeRef at, int damage);
    void BigBangNova(NodeRef at, int damage);
    void BombWick(Character& character);
    void HeroFell();                                               // by a monster's blow
    void MatDrop(Enemy& enemy);
    void ItemDrop(NodeRef node);
    void SoulCageActive(Vec2 position);
    void SurpriseBox();
    void PalmLeafFan(Character& character, const std::shared_ptr<Node>& attakerNode);
    void Stun(Character& character, float stunTime);
    void Stoned(Character& character, float timer);
    void SoulPiece();
    void Propolis();
    void CheckAthenaShieldEffect();                                // a synergy: the hero has blocked
    void PoisonBead(Vec2 position);
    void FireDebuffAttack(Character& character, int damage, int fireTickCount, float fireRate);
    void Execution();
    void JavelinSpear();
    void JavelinBombSpear();
    void Static(const Foe& foe);                                   // charges one beside the hero
    void StaticSword(Enemy& first);
    void Reflect(Character& character, int damage);
    void DefencedAttack(Character& enemy, float damage, float damageRate);
    void GoldDrop(const std::shared_ptr<Node>& node, AlterType type);
    void EnergyCell();
    void PocketOn();
    void DeliveryServices();
    static bool IsExecutionTarget(const Enemy& enemy);

    // Values whose change has a rule of its own
    int PlusMaxHP() const { return HeldBlessings::PlusMaxHP; }
    void PlusMaxHP(int value);                                     // the hero's HP display follows
    int CreditCardDamage() const;
    void CreditCardDamage(int value);
    int ShashlikCount() const;
    void ShashlikCount(int value);
    static constexpr int shashlikGauge = 3;                        // so many at most, as HudPanel shows them
    Event<> CreditCardDamageChange;

    // What some of them look after while they last
    Ref<Enemy> ObsessionTarget;
    Ref<::SecondShadow> SecondShadow;                              // that stays in the room
    bool IsFireSwordOn = false;                                    // the next blow sweeps
    bool IsOrbFrenzyFirstAttack = false;                           // the room's first blow has come
    int OrbFrenzyDamage = 0;                                       // what it adds
    bool OrbFrenzyDamageText = false;                              // its number is shown larger

private:
    void Announce(SynergyType synergy) override;
};
