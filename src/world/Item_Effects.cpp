#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "data/Infomation.h"
#include "data/InventoryManager.h"
#include "engine/Random.h"
#include "engine/Scene.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "tutorial/Tutorial2Manager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// What each kind does for the hero who takes it.

static bool MayHeal(const BuffDebuffManager& buffs) { return !buffs.Has(AlterType::DevilPledge) && !buffs.Has(AlterType::AngelicDevotion) && !buffs.Has(SynergyType::PhoenixFeather); }

// A full hero doesn't waste his food.
void Item::FillShashlik(Player& hero) {
    BuffDebuffManager& buffs = *services.Buffs;
    if (buffs.Has(SynergyType::Shashlik) && buffs.ShashlikCount() < buffs.shashlikGauge && hero.HP() == hero.GetMaxHP()) buffs.ShashlikCount(buffs.ShashlikCount() + 1);
}

void Item::Heal(Player& hero, int points) {
    FillShashlik(hero);
    hero.HP(std::min(hero.HP() + points, std::max(hero.HP(), hero.GetMaxHP())));
    services.ObjectPools->PopFromPool(Particles::Heal, hero.ThisObject().Position());
}

void Item::AddPurpleHeart(Player& hero) {
    BuffDebuffManager& buffs = *services.Buffs;
    if (!buffs.Has(SynergyType::PurpleHeart) || hero.playerType == PlayerType::Berserker) return;
    hero.Shield(hero.Shield() + 1);
    buffs.SynergyEffectCenter(SynergyType::PurpleHeart);
    buffs.SynergyEffectIcon(SynergyType::PurpleHeart);
}

void Item::AddToInventory(InventoryItemType item) {
    services.Inventory->AddItem(item, itemValue);
    if (item == InventoryItemType::BronzeKey || item == InventoryItemType::SilverKey || item == InventoryItemType::GoldKey || item == InventoryItemType::RoyalKey)
        services.Inventory->KeyChange();
}

void Item::Serve(Player& hero) {
    using enum ItemType;
    BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    SoundManager& sound = *services.Sound;
    ObjectPoolManager& pools = *services.ObjectPools;
    const bool livesOnShield = hero.FightsOnShield(), mayHeal = MayHeal(buffs);
    auto buffet = [&] {
        if (!buffs.Has(SynergyType::Buffet) || !Chance(data.buffetRate)) return;
        ++hero.MaxHP;
        hero.HP(hero.HP() + 1);
    };
    auto addArtifact = [&](ItemType first, int index) { services.Artifacts->AddArtifact(Int(itemType) - Int(first) + index); };

    SoundClip heard = sound.getItemSFX;
    switch (itemType) {
    case Gold:
        heard = sound.getGoldSFX;
        pools.PopFromPool(Particles::Coin, ThisObject().Position());
        services.Progression->AddGold(itemValue);
        services.ObjectPools->PopFromPoolDamagetext(services.Game->CurPlayer()->ThisObject().Position() + Vec2{0, 0.5f}, itemValue, DamageTarget::gold);
        services.Game->stageGetGold = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{services.Game->stageGetGold} + itemValue, 0, std::numeric_limits<int>::max()));
        services.Achievements->AchieveCountAdd(Achieve::GetGold, itemValue);
        Stop(NAME(GoldBombAct));
        if (buffs.Has(AlterType::BloodyCoin) && static_cast<float>(Random::Range(0, 100)) <= data.bloodyCoinRate && !livesOnShield && mayHeal) {
            FillShashlik(hero);
            hero.HP(hero.HP() + 1);
            pools.PopFromPool(Particles::Heal, hero.ThisObject().Position());
        }
        break;
    case Heart:
        heard = sound.getHeartSFX;
        if (mayHeal && !livesOnShield) {
            if (itemValue <= 2) buffet();
            Heal(hero, itemValue);
            AddPurpleHeart(hero);
        }
        if (itemValue <= 2) buffs.RecordNatureForceFood();
        break;
    case HeartSlot:
        heard = sound.getHeartSFX;
        if (mayHeal) {
            if (livesOnShield) {
                hero.Shield(hero.Shield() + 1);
            } else {
                buffet();
                ++hero.MaxHP;
                hero.HP(hero.HP() + 1);
            }
            pools.PopFromPool(Particles::Heal, hero.ThisObject().Position());
            AddPurpleHeart(hero);
        } else if (buffs.Has(AlterType::DevilPledge)) {
            ++buffs.run.earned.PlusAttackDamage;
            buffs.Recount();
            pools.PopFromPool(Particles::AttackUp, hero.ThisObject().Position());
        }
        buffs.RecordNatureForceFood();
        break;
    case BuffDebuff: buffs.AlterOn(AlterType{itemValue}); break;
    case SilverKey:
        AddToInventory(InventoryItemType::SilverKey);
        if (services.Tutorial2 && services.Tutorial2->tutorialTextIndex == 20) services.Tutorial2->tutorialTextIndex = 21;
        break;
    case Shoes:
        buffs.Shoes += static_cast<float>(itemValue) * 0.01f;
        hero.AnimaitonMoveSpeedInit();
        break;
    case Artifact1_Piece: case Artifact2_Piece: case Artifact3_Piece: addArtifact(Artifact1_Piece, 0); break;
    case Artifact1: case Artifact2: case Artifact3: addArtifact(Artifact1, 4); break;
    case Artifact4_Piece: addArtifact(Artifact1_Piece, 0); break;  // STAND-IN: the story ends here
    case Artifact4: addArtifact(Artifact1, 4); break;
    case StoneA: case StoneB: case StoneC: case StoneD: case StoneE: case StoneF: case StoneG: case StoneH:
        services.Artifacts->AddStone(Int(itemType) - Int(StoneA), itemValue);
        break;
    case AbyssEssence: {
        const PlayerType type = services.Game->selectedPlayerType;
        services.Progression->playerAbyssExperience[type] += 30;
        services.Progression->AbyssLevelInit(type);
        break;
    }
    case DropStar: hero.BlinkAll(2); break;
    case LifeLeaves:
        if (livesOnShield) {
            hero.Shield(hero.Shield() + data.lifeLeavesHP);
            pools.PopFromPool(Particles::Heal, hero.ThisObject().Position());
        } else if (mayHeal) {
            Heal(hero, data.lifeLeavesHP);
        }
        break;
    case WaveShard: services.Arcade->waveShardCount += itemValue; break;
    case ElementalFire: case ElementalIce: case ElementalWind: case ElementalEarth:
        break;  // STAND-IN: the elemental master takes up the element
    case SpiritCore: case ArcadeCoin: case WeeklyTicket: case Total: return;
    default:  // all others lie in the inventory, under the same name
        if (auto kept = Same<InventoryItemType>(itemType)) AddToInventory(*kept);
    }
    sound.PlayOneShotSFX(heard);
}
