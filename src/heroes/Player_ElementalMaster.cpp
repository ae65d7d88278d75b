#include "heroes/Player_ElementalMaster.h"

#include "characters/FollowCamera.h"
#include "combat/Effects.h"
#include "data/HeroPolicies.h"
#include "data/ItemTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Player_ElementalMaster);
COMPONENT(Player_ElementalMaster_Attack);

// ---- Elements on the floor ----

static int ElementsIn(const Map& room) {
    return static_cast<int>(std::ranges::count_if(room.itemList, [](auto& item) {
        return item && item->itemType >= ItemType::ElementalFire && item->itemType <= ItemType::ElementalEarth;
    }));
}

// None behind the bars of an entry: he couldn't fetch it while he fights.
static NodeRef FreeCell(const Map& room) {
    const auto count = static_cast<int>(room.nodes.size()), first = Random::Range(0, count);
    for (int i = 0; i < count; ++i)
        if (const NodeRef& cell = room.nodes[static_cast<std::size_t>((first + i) % count)]; cell && cell->tile->IsSpawnTile() && !room.InSafeArea(cell->position.x, cell->position.y)) return cell;
    return nullptr;
}

Routine Player_ElementalMaster::DropElements() {
    constexpr int most = 4;
    for (;; co_await NextFrame) {
        const Ref<Map> room = services.Grid->curMap;
        const bool isFight = services.Game->FloorStart() && room && ThisNode && room->mapIndex >= Int(NeutralMap::Total) && !room->enemyList.empty() && !room->PlayerInSafeArea();
        if (!isFight || ElementsIn(*room) >= most) continue;
        co_await Seconds(elementalRespawnTime);
        if (room != services.Grid->curMap || ElementsIn(*room) >= most) continue;
        const auto element = ElementalType{Random::Range(0, Int(ElementalType::Total))};
        if (const NodeRef cell = FreeCell(*room)) services.ObjectPools->SpawnItem(cell->position, &room->RuntimeObjectRoot(), ElementalItemRules::GetItemType(element), 1);
    }
}

// ---- What he holds ----

void Player_ElementalMaster::OnEnabled() {
    Player::OnEnabled();
    ElementalInit();
    Start(DropElements());
}

void Player_ElementalMaster::OnDisabled() {
    ultimateAttackDamageRate = 1;
    iceSword->Melt();
    StoneBarrior->SetActive(false);
    Player::OnDisabled();
}

void Player_ElementalMaster::ElementalInit() {
    const Color circle[] = {Color::Hex(0xff1000), Color::Hex(0x42cafd), Color::Hex(0xb6d53c), Color::Hex(0xbf7958), white};
    elementalCircle->colour = circle[Int(myElemental)].WithAlpha(0.3f);
    for (std::size_t i = 0; i < elementalOn.size(); ++i) elementalSocketImages.at(i)->colour = elementalOn[i] ? white : Color::Hex(0x222222);
}

void Player_ElementalMaster::GetElemental(ElementalType element) {
    elementalOn.at(static_cast<std::size_t>(element)) = true;
    myElemental = element;
    ElementalInit();
    if (Tokens() < static_cast<int>(elementalOn.size()) || !HasUltimateB()) return;
    Stop(NAME(UltimateAttackDamage));
    Start(UltimateAttackDamage());
}

Routine Player_ElementalMaster::UltimateAttackDamage() {
    ultimateAttackDamageRate = 1.3f;
    co_await Seconds(30);
    ultimateAttackDamageRate = 1;
}

ElementalType Player_ElementalMaster::Spend() {
    const ElementalType spent = std::exchange(myElemental, ElementalType::Total);
    ElementalInit();
    return spent;
}

void Player_ElementalMaster::SpendAll() {
    elementalOn = {};
    Spend();
}

Routine Player_ElementalMaster::EarthBarrior() {
    StoneBarrior->SetActive(true);
    co_await Seconds(5);
    StoneBarrior->SetActive(false);
}

bool Player_ElementalMaster::SpendBarrior(int damage) {
    if (!StoneBarrior->ActiveSelf()) return Player::SpendBarrior(damage);
    Stop(NAME(EarthBarrior));
    StoneBarrior->SetActive(false);
    return true;
}

// ---- His blows ----

int Player_ElementalMaster_Attack::Share(float rate) const { return MyMath::CeilToInt(rate * static_cast<float>(hero->GetDamage())); }

void Player_ElementalMaster_Attack::OnHit(Ref<Character> target) {
    const ElementalType element = hero->Spend();
    if (element != ElementalType::Total) services.Sound->PlayOneShotSFX(services.Sound->elementalSFX, element);
    switch (element) {
    case ElementalType::Fire: return BurnAround();
    case ElementalType::Ice: return hero->iceSword->Summon(1, [this] { return Share(0.5f); }, 5);
    case ElementalType::Wind: {
        const auto strike = [this](Character& foe) { Strike(foe, {.damage = Share(3), .frenzyOrb = false, .iceSword = false, .pet = false}); };
        if (target->thisEnemy->IsNest()) strike(*target);  // gusts end before it
        for (Direction way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right}) Gust(way, hero->OfSkin(hero->ElementalWindSkinType), strike);
        return;
    }
    case ElementalType::Earth:
        HeroAttack::OnHit(target);
        hero->Stop(NAME_OF(Player_ElementalMaster, EarthBarrior));  // or the old one's end would take the new one away
        hero->Start(hero->EarthBarrior());
        return;
    default: HeroAttack::OnHit(target);
    }
}

void Player_ElementalMaster_Attack::BurnAround() {
    const NodeRef here = hero->ThisNode;
    for (const NodeRef& cell : CellsIn(Around(here, 1))) {
        if (cell == here) continue;
        services.ObjectPools->PopFromPool(hero->OfSkin(hero->ElementalFireSkinType), cell->position);
        const Foe foe = FoeAt(cell);
        if (!foe || (!foe.isCore && (foe.enemy->IsSafeFromEffects() || !foe.enemy->IsAttackAble()))) continue;
        Attack(*foe.enemy, hero->GetDamage());
        foe.enemy->Burn(Share(0.5f), 5);
    }
}

// ---- His skill: a quarter of the room ----

static Area Quarter(const NodeRef& from, Direction way) {
    return [from, way](const Node& cell) {
        const int x = cell.x - from->x, y = cell.y - from->y;
        const int ahead = way == Direction::Up ? y : way == Direction::Down ? -y : way == Direction::Left ? -x : x;
        return ahead > 0 && std::abs(x) <= ahead && std::abs(y) <= ahead;
    };
}

void Player_ElementalMaster_Attack::CastSkill() {
    const NodeRef here = hero->ThisNode;
    const Direction way = hero->Direction();
    services.ObjectPools->PopFromPool(Particles::Blink, here->position);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    for (float turn : {0, -45, 45})
        if (const auto slash = services.ObjectPools->PopFromPool(hero->OfSkin(hero->SkillSkinType), here->position + Vec2{0, 0.3f})) slash->Rotation(TurnTo(way) + turn);
    const auto strike = [this](Character& foe) { Strike(foe, Blow::OfSkill(Share(hero->skillDamageRate))); };
    StrikeAll(Quarter(here, way), skillCheckLayer, strike, Monsters | Ghosts | AskGhosts);
    StrikeAll(Ahead(here, way), skillCheckLayer, strike, GhostKing);
}
