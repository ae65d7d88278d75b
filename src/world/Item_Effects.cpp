#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/Map.h"
#include "engine/Random.h"
#include "engine/Scene.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/MyMath.h"
#include "heroes/Player_ElementalMaster.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "tutorial/Tutorial2Manager.h"
#include "tutorial/TutorialStoneManager.h"
#include "ui/BlessingRow.h"
#include "ui/HudPanel.h"
#include "ui/IconEffects.h"
#include "ui/UIManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// What each kind does for the hero who takes it.

void Item::AddToInventory(InventoryItemType item) {
    if (once) GiveForGood(item, itemValue), *once = true;
    else services.Inventory->AddItem(item, itemValue);
    if (item == InventoryItemType::BronzeKey || item == InventoryItemType::SilverKey || item == InventoryItemType::GoldKey || item == InventoryItemType::RoyalKey)
        services.Inventory->KeyChange();
}

void Item::GainGold(int amount) {
    int& sum = services.Game->stageGetGold;
    sum = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{sum} + amount, 0, std::numeric_limits<int>::max()));
    services.Progression->AddGold(amount);
    services.Achievements->AchieveCountAdd(Achieve::GetGold, amount);
}

void Item::HandGold(int amount) {
    const Vec2 hero = services.Game->CurPlayer()->ThisObject().Position();
    GainGold(amount);
    services.ObjectPools->PopFromPool(Particles::Coin, hero);
    services.ObjectPools->PopFromPoolDamagetext(hero + Vec2{0, 0.5f}, amount, DamageTarget::gold);
    services.Sound->PlayOneShotSFX(services.Sound->getGoldSFX);
}

void Item::TakeAll(const Map& room, bool (Item::*isWanted)() const) {
    for (const Ref<Item>& item : std::vector(room.itemList)) {  // it shrinks, and with what ends the story goes all at once
        if (!item || !item->owningMap || item->consumed || (isWanted && !(*item.*isWanted)())) continue;
        item->consumed = true;
        item->Serve(*services.Game->CurPlayer());
        item->Take();
    }
}

void Item::Serve(Player& hero) {
    using enum ItemType;
    BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    SoundManager& sound = *services.Sound;
    ObjectPoolManager& pools = *services.ObjectPools;
    auto addArtifact = [&](ItemType first, int index) { services.Artifacts->AddArtifact(Int(itemType) - Int(first) + index, itemValue); };
    auto endStory = [&] {
        if (owningMap) TakeAll(*owningMap);
        services.Transitions->BeginEndingPresentation();
    };

    SoundClip heard = sound.getItemSFX;
    switch (itemType) {
    case Gold:
        heard = sound.getGoldSFX;
        pools.PopFromPool(Particles::Coin, ThisObject().Position());
        GainGold(itemValue);
        if (auto& ui = services.Ui; ui->hud && ui->Hud().gold) ui->Get<IconEffects>().Collect("UI_Coin", ThisObject().Position(), *ui->Hud().gold, std::clamp(itemValue / 5, 1, 5));
        services.ObjectPools->PopFromPoolDamagetext(services.Game->CurPlayer()->ThisObject().Position() + Vec2{0, 0.5f}, itemValue, DamageTarget::gold);
        Stop(NAME(GoldBombAct));
        if (buffs.Has(AlterType::BloodyCoin) && static_cast<float>(Random::Range(0, 100)) <= data.bloodyCoinRate) Give(hero, {.heal = 1, .asShield = 0});
        break;
    case Heart:
        heard = sound.getHeartSFX;
        Give(hero, {.heal = itemValue, .isFood = itemValue <= 2, .from = Gain::Heart});
        break;
    case HeartSlot:
        heard = sound.getHeartSFX;
        Give(hero, {.maxHP = 1, .isFood = true, .from = Gain::Heart});
        break;
    case BuffDebuff:
        buffs.AlterOn(AlterType{itemValue});
        if (services.Ui->hud) services.Ui->Get<IconEffects>().HandOver(AlterType{itemValue}, ThisObject().Position());
        TellGained(AlterType{itemValue});
        break;
    case SilverKey:
        AddToInventory(InventoryItemType::SilverKey);
        if (services.Tutorial2) services.Tutorial2->Done({20});
        break;
    case Shoes:
        buffs.run.earned.PlusMoveSpeedRate += static_cast<float>(itemValue) * 0.01f;
        buffs.Recount();
        hero.AnimaitonMoveSpeedInit();
        break;
    case Artifact1_Piece: case Artifact2_Piece: case Artifact3_Piece: addArtifact(Artifact1_Piece, 0); break;
    case Artifact1: case Artifact2: case Artifact3: addArtifact(Artifact1, 4); break;
    case Artifact4_Piece: addArtifact(Artifact1_Piece, 0); endStory(); break;
    case Artifact4: addArtifact(Artifact1, 4); endStory(); break;
    case StoneA: case StoneB: case StoneC: case StoneD: case StoneE: case StoneF: case StoneG: case StoneH:
        services.Artifacts->AddStone(Int(itemType) - Int(StoneA), itemValue);
        if (services.TutorialStone) services.TutorialStone->Tutorial();
        break;
    case AbyssEssence: {
        const PlayerType type = services.Game->selectedPlayerType;
        services.Progression->playerAbyssExperience[type] += 30;
        services.Progression->AbyssLevelInit(type);
        break;
    }
    case DropStar: hero.BlinkAll(2); break;
    case LifeLeaves: Give(hero, {.heal = data.lifeLeavesHP}); break;
    case WaveShard: services.Arcade->waveShardCount += itemValue; break;
    case ElementalFire: case ElementalIce: case ElementalWind: case ElementalEarth:
        if (const auto master = Ref(&hero).As<Player_ElementalMaster>()) master->GetElemental(ElementalType{Int(itemType) - Int(ElementalFire)});
        break;
    case SpiritCore: case ArcadeCoin: case WeeklyTicket: case Total: return;
    default:  // all others lie in the inventory, under the same name
        if (auto kept = Same<InventoryItemType>(itemType)) AddToInventory(*kept);
    }
    sound.PlayOneShotSFX(heard);
}
