#include "world/Item.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "enemies/SummonEnemy.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/Infomation.h"
#include "platform/GameplayAnalytics.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Item);

Item::Item() : itemType(ItemType::Total) {}

static bool IsNamed(ItemType type, const char* part) { return Name(type).find(part) != std::string_view::npos; }

// ---- Out of the box, onto the floor ----

void Item::OnCreated() { itemCollider->Enabled(false); }

void Item::ItemIconSet() {
    const bool hasLooks = itemType == ItemType::Gold || itemType == ItemType::Heart || itemType == ItemType::BuffDebuff;
    itemIcon->sprite = services.Ui->GetItemSprite(itemType, hasLooks ? itemValue : 0);
}

void Item::OnEnabled() {
    const int version = ++activationVersion;
    artifactTimer = 0;
    consumed = onGround = magnetActive = false;
    itemCollider->Enabled(false);
    Object& icon = itemIcon->ThisObject();
    Tweens::Kill(ThisObject());
    Tweens::Kill(icon);
    owningMap = ThisObject().FindAbove<Map>();
    if (!owningMap) owningMap = services.Grid->curMap;
    const Vec2 place = ThisObject().Position();
    thisNode = owningMap ? owningMap->At(MyMath::RoundToInt(place.x), MyMath::RoundToInt(place.y)) : nullptr;

    const float size = itemType == ItemType::BuffDebuff ? 0.06f : 1;  // a blessing's picture is one of the display, as over its altar
    itemIcon->SortingLayer("Particle");
    icon.LocalScale(0.2f * size);
    icon.LocalPosition({0, 0});
    icon.LocalRotation(180);
    Tween::Scale(icon, size, 0.2f).SetEase(Ease::OutBack);
    Tween::LocalRotate(icon, 720, 0.4f).SetEase(Ease::Linear);
    Tween::LocalMoveY(icon, 1.5f, 0.2f).SetLoops(2, true).OnComplete(this, [this, version] { Land(version); });

    if (owningMap && std::ranges::find(owningMap->itemList, Ref(this)) == owningMap->itemList.end()) owningMap->itemList.push_back(this);
    tick = TickBinding::Every(0.1f, *this);
}

void Item::Land(int version) {
    if (version != activationVersion || !ThisObject().IsActive()) return;  // another life of the same object
    if (beam != Particles::Total) lay = services.ObjectPools->PopFromPool(beam, thisNode ? thisNode->position : ThisObject().Position());
    itemIcon->SortingLayer("Trap");
    itemIcon->ThisObject().LocalRotation(0);
    itemCollider->Enabled(true);
    onGround = true;
    SoundManager& sound = *services.Sound;
    sound.PlayOneShotSFX(itemType == ItemType::Gold ? sound.dropGoldSFX : IsNamed(itemType, "Key") ? sound.dropKeySFX : sound.dropItemSFX);
}

void Item::OnDisabled() {
    onGround = magnetActive = consumed = false;
    ++activationVersion;
    Tweens::Kill(ThisObject());
    Tweens::Kill(itemIcon->ThisObject());
    DisposeAndForget(tick);
    itemCollider->Enabled(false);
    if (lay) services.ObjectPools->PushToPool(lay);
    lay = nullptr;
    if (owningMap) std::erase(owningMap->itemList, Ref(this));
    owningMap = nullptr;
}

void Item::LowFrequencyTick(float elapsedTime) {
    if (magnetActive || consumed) return;
    LeaveBlockedCell();
    if (services.Buffs->Has(AlterType::Magnet)) return Magnet();  // also what lay there before he had it
    if (!IsAutoMagnet()) return;
    artifactTimer += elapsedTime;
    if (artifactTimer >= artifactAutoGetTime) Magnet();
}

// Where the hero can't step, or would fall, nothing may lie.
void Item::LeaveBlockedCell() {
    if (!thisNode) return;
    using enum TileTrigger;
    const Tile& tile = *thisNode->tile;
    const bool isBlocked = tile.TileType == TileType::Empty || tile.TileTrigger == PlayerSelect || (tile.triggerObj && (tile.TileTrigger == Obstacle || tile.TileTrigger == ArrowTrap || tile.TileTrigger == Door));
    if (!isBlocked) return;
    const NodeRef target = FreeCellBeside(thisNode, 2, Pick::First, &Tile::IsFloorTileEnemy);
    if (!target) return;
    thisNode = target;
    Tween::Move(ThisObject(), target->position, 0.5f);
    if (lay) Tween::Move(*lay, target->position, 0.5f);
}

// ---- The flight to the hero ----

bool Item::IsMagnetPossible() const { return itemType != ItemType::DropStar && itemType != ItemType::LifeLeaves; }

bool Item::IsAutoMagnet() const {
    if (IsNamed(itemType, "Elemental"))
        return services.Game->selectedPlayerType == PlayerType::ElementalMaster && services.Progression->SelectedUltimateSkillA(PlayerType::ElementalMaster);
    return IsNamed(itemType, "Artifact") || itemType == ItemType::Chaosshard || itemType == ItemType::WaveShard;
}

// In a doorway nothing heals or blesses him.
bool Item::ComesAlong() const {
    const bool waits = itemType == ItemType::Heart || itemType == ItemType::HeartSlot || itemType == ItemType::BuffDebuff;
    return IsAutoMagnet() || (magnetActive && !waits);
}

void Item::Magnet() {
    if (magnetActive || !IsMagnetPossible() || !ThisObject().IsActive()) return;
    magnetActive = true;
    Tweens::Kill(ThisObject());
    if (lay) Tweens::Kill(*lay);
    Start(MagnetActive());
}

Routine Item::MagnetActive() {
    while (!onGround) co_await NextFrame;
    const bool heals = itemType == ItemType::Heart || itemType == ItemType::HeartSlot;
    for (; ThisObject().IsActive(); co_await NextFrame) {
        Ref<Player> hero = services.Game->CurPlayer();
        if (!hero || !hero->ExistHP() || (heals && !services.Game->FloorStart())) continue;  // on his way through a door nothing heals him
        const Vec2 place = ThisObject().Position(), way = hero->ThisObject().Position() + Vec2{0, 0.5f} - place;
        const float distance = way.Length();
        if (distance <= 0) continue;
        const float step = Clock::delta * distance / std::min(0.5f * distance, 0.5f);  // the farther, the faster
        ThisObject().Position(step >= distance ? place + way : place + way * (step / distance));
    }
    magnetActive = false;
}

// ---- Gold that explodes ----

void Item::GoldBombStart() { Start(GoldBombAct()); }

Routine Item::GoldBombAct() {
    Ref<Map> room = owningMap;
    while (!onGround) co_await NextFrame;
    auto isThere = [&] { return IsActiveAndEnabled() && room && owningMap == room && services.Grid->curMap == room; };
    if (!isThere()) co_return;
    const int damage = BombDamage();
    if (!services.Buffs->Has(SynergyType::Squandering)) co_await Seconds(3);
    if (isThere()) Explode(damage);
}

int Item::BombDamage() const {
    const int blow = services.Game->CurPlayer()->GetDamage();
    if (services.Buffs->Has(SynergyType::Squandering)) return MyMath::CeilToInt(services.Buffs->Data().squanderingDamageRate * static_cast<float>(blow));
    return blow * (itemValue <= 5 ? 1 : itemValue <= 50 ? 2 : itemValue <= 100 ? 3 : 4);
}

void Item::Explode(int damage) {
    services.ObjectPools->PopFromPool(Particles::GoldBomb, ThisObject().Position());
    services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
    if (NodeRef centre = thisNode) {
        auto isInCross = [centre](const Node& cell) {
            const int dx = std::abs(cell.x - centre->x), dy = std::abs(cell.y - centre->y);
            return (dx == 0 && dy <= 2) || (dy == 0 && dx <= 2);
        };
        ForEachFoe(isInCross, [&](Enemy& foe, const NodeRef&) {
            foe.BlinkTrap(0);
            Hurt(foe, damage);
        });
    }
    services.ObjectPools->PushToPool(&ThisObject());
}

// ---- Somebody touches it ----

void Item::Take() { services.ObjectPools->PushToPool(&ThisObject()); }

void Item::OnTriggerEnter(Collider& other) {
    if (consumed) return;
    Object& toucher = other.ThisObject();
    if (auto hero = toucher.Find<Player>(); hero && hero == services.Game->CurPlayer()) {
        consumed = true;
        services.ObjectPools->PopFromPool(Particles::GetBlink, ThisObject().Position());
        GameplayAnalytics::TrackItemAcquired(itemType, itemValue, "Drop");
        Serve(*hero);
        Take();
    } else if (auto monster = toucher.Find<Enemy>()) {
        if (itemType == ItemType::LifeLeaves) {
            consumed = true;
            monster->HP(monster->MaxHP);
            services.ObjectPools->PopFromPool(Particles::Heal, monster->ThisObject().Position());
            Take();
        } else if (itemType == ItemType::DropStar) {
            consumed = true;
            services.ObjectPools->PopFromPool(Particles::GetBlink, ThisObject().Position());
            monster->BlinkAll(2);
            Take();
        }
    }
}
