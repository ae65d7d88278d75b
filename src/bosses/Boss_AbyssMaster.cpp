#include "bosses/Boss_AbyssMaster.h"

#include "characters/FollowCamera.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "characters/PlayerMove.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/Yielders.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Boss_AbyssMaster);
COMPONENT(AbyssMasterProjectile);

static bool IsDeep() { return services.Abyss && services.Abyss->IsHardcore(); }

void Boss_AbyssMaster::OnCreated() {
    for (auto& bead : skillProjectiles) bead->abyssMaster = this;
    Boss::OnCreated();
}

// ---- On the stage and off it ----

void Boss_AbyssMaster::StartAttacks() {
    abyssSpearCount = 0;
    Attack(Repeat({.pause = [this] { return abyssSpearTime; }, .attack = [this] { return NextSpear(); }}));
    if (IsDeep()) Attack(Repeat({.pause = [this] { return abyssThunderTime; }, .attack = [this] { return AbyssThunder(); }}));
    TeleportLater();
    CallBeadsLater();
}

void Boss_AbyssMaster::TeleportLater() {
    randomTeleport.Stop();
    randomTeleport = Attack(Repeat({.pause = [this] { return teleportTime; }, .attack = [this] { return Teleport(); }, .holdsStill = true}));
}

void Boss_AbyssMaster::CallBeadsLater() {
    beads.Stop();
    beads = Attack(Repeat({.pause = [this] { return skillTime; }, .attack = [this] { return CallBeads(); }, .holdsStill = true}));
}

void Boss_AbyssMaster::HideMarks() {
    for (auto& mark : abyssMasterMark) mark->SetActive(false);
}

void Boss_AbyssMaster::ResetScene(bool isOn) {
    HideMarks();
    for (auto& mark : abyssMasterMark) mark->SetParent(isOn ? ThisObject().Parent() : &ThisObject());
}

void Boss_AbyssMaster::Fallen() {
    HideMarks();
    if (services.Arcade->PlaysArcade()) services.Transitions->ArcadeClear();
}

// A push ends whatever he was at, and makes him wait anew for his beads.
void Boss_AbyssMaster::SentBack() {
    Boss::SentBack();
    skillInUse.Stop();
    CallBeadsLater();
    for (const char* pose : {"StompAttack", "Teleport"}) thisAnimator->SetBool(pose, false);
}

// ---- What he pierces ----

using enum Direction;
constexpr std::array straight{Up, Down, Left, Right}, slanting{UpLeft, UpRight, DownLeft, DownRight};

// Lines light up, and a second later rays run along them.
Routine Boss_AbyssMaster::Burst(Area area) {
    services.Sound->PlayOneShotSFX(services.Sound->bossAbyssMasterChargeSFX);
    co_await StrikeArea(std::move(area), ThisNode, {.seconds = 1, .sound = &SoundManager::bossAbyssMasterPiercingSFX});
}

// ---- His blows ----

void Boss_AbyssMaster::Face(const NodeRef& target) {
    isStomp = Distance(target->position, ThisNode->position) <= 1;
    if (!isStomp) Boss::Face(target);
}

std::vector<NodeRef> Boss_AbyssMaster::BlowCells(const NodeRef&) {
    if (!isStomp) return LineOfFire(ThisNode, Direction());
    std::vector<NodeRef> cells = CellsIn(Around(ThisNode, 1));
    std::erase(cells, ThisNode);
    return cells;
}

void Boss_AbyssMaster::Pierce() { ShowRay(ThisNode, Direction()); }

Routine Boss_AbyssMaster::Blow() {
    if (!isStomp) {
        co_await Boss::Blow();
        Attack(Attack1());
        co_return;
    }
    thisAnimator->SetBool("StompAttack", true);
    co_await Seconds(stompTime);
    Attack(Attack2());
    services.Sound->PlayOneShotSFX(services.Sound->bossAbyssMasterStompSFX);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    services.ObjectPools->PopFromPool(Particles::AbyssMasterWave, ThisNode->position);
    co_await Yielders::WaitForAnimation(thisAnimator, "StompAttack");
    if (Random::Range(0, 2) == 0) co_return;
    TeleportLater();
    UseSkill(Teleport());
    co_await NextFrame;                                     // that ended this blow
}

// After the line: three others beside it.
Routine Boss_AbyssMaster::Attack1() {
    const bool isColumn = Direction() == Up || Direction() == Down;
    const GridManager& grid = *services.Grid;
    const int own = isColumn ? ThisNode->x : ThisNode->y, count = isColumn ? grid.numOfX : grid.numOfY, length = isColumn ? grid.numOfY : grid.numOfX;
    std::vector<int> lines;
    for (int line = 1; line + 1 < count; ++line)
        if (line != own) lines.push_back(line);
    Random::Shuffle(lines);
    lines.resize(std::min<std::size_t>(lines.size(), 3));
    const ::Direction way = Direction();
    co_await Burst([isColumn, lines](const Node& cell) { return std::ranges::find(lines, isColumn ? cell.x : cell.y) != lines.end(); });
    const int start = way == Up || way == Right ? 0 : length - 1;
    for (int line : lines) ShowRay(isColumn ? services.Grid->GetNode(line, start) : services.Grid->GetNode(start, line), way);
}

// After the stomp: his row and column, or both diagonals.
Routine Boss_AbyssMaster::Attack2() {
    const NodeRef centre = ThisNode;
    const bool isPlus = Random::Range(0, 2) == 0;
    co_await Burst(isPlus ? RowAndColumn(centre) : Diagonals(centre));
    for (::Direction way : isPlus ? straight : slanting) ShowRay(centre, way);
}

// ---- Spears ----

Routine Boss_AbyssMaster::NextSpear() {
    if (IsSkill) co_return;
    const bool isFull = abyssSpearCount >= 3;
    abyssSpearCount = isFull ? 0 : abyssSpearCount + 1;
    if (isFull) Attack(AbyssSpearExplosion());
    else Attack(AbyssSpear(abyssSpearCount - 1));
}

Routine Boss_AbyssMaster::AbyssSpear(int number) {
    const NodeRef target = services.Game->CurPlayer()->ThisNode;
    services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
    co_await StrikeArea(Around(target, 1), target, {.seconds = 1.5f, .effect = Particles::AbyssSpear, .sound = &SoundManager::bossAbyssMasterSpearSFX, .isHisOwn = true});
    Object& mark = *abyssMasterMark.at(static_cast<std::size_t>(number));
    mark.Position(target->position);
    mark.SetActive(true);
}

Routine Boss_AbyssMaster::AbyssSpearExplosion() {
    std::vector<NodeRef> cells;
    for (auto& mark : abyssMasterMark)
        if (mark->ActiveSelf()) cells.push_back(services.Grid->GetNode(mark->Position()));
    co_await Burst([cells](const Node& cell) { return std::ranges::any_of(cells, [&](auto& mark) { return mark->x == cell.x || mark->y == cell.y; }); });
    for (auto& cell : cells)
        for (::Direction way : straight) ShowRay(cell, way);
    HideMarks();
}

Routine Boss_AbyssMaster::AbyssThunder() {
    if (IsSkill) co_return;
    const NodeRef target = services.Game->CurPlayer()->ThisNode;
    Attack(StrikeArea(Around(target, 0), target, {.seconds = 1, .effect = Particles::RedThunder, .sound = &SoundManager::bossAbyssMasterThunderSFX, .isHisOwn = true}));
}

// ---- Elsewhere at once ----

constexpr float vanishTime = 0.66f;                         // s, until he is gone

void Boss_AbyssMaster::Vanish() {
    for (const char* pose : {"Attack", "StompAttack"}) thisAnimator->SetBool(pose, false);
    thisAnimator->SetBool("Teleport", true);
    thisAnimator->Play("Teleport");
}

Routine Boss_AbyssMaster::Teleport() {
    struct Away {                                           // nobody can strike him meanwhile
        explicit Away(Boss_AbyssMaster& master) : master(master) { master.IsImmotal = true; }
        ~Away() { master.IsImmotal = false; }
        Boss_AbyssMaster& master;
    } const away(*this);
    Vanish();
    co_await Seconds(vanishTime);
    std::vector<NodeRef> cells = services.Grid->curMap->nodes;
    std::erase_if(cells, [](const NodeRef& cell) { return !cell->tile->IsFloorTileEnemy(); });
    if (!cells.empty()) PlaceOn(Random::Of(cells));
    co_await Yielders::WaitForAnimation(thisAnimator, "Teleport");
}

// ---- Beads ----

// However it ends: everything is back at him, and the hero's shield is gone.
struct Boss_AbyssMaster::BeadSkill {
    explicit BeadSkill(Boss_AbyssMaster& master) : master(master) { Set(true); }
    ~BeadSkill() {
        Set(false);
        master.RecallBeads();
        if (const auto hero = services.Game ? services.Game->CurPlayer() : nullptr; hero && hero->abyssShieldObject) hero->abyssShieldObject->SetActive(false);
        for (const char* pose : {"SkillReady", "Skill"}) master.thisAnimator->SetBool(pose, false);
    }
    void Set(bool isOn) {
        master.IsSkill = master.IsImmotal = isOn;
        master.barrior->SetActive(isOn);
    }
    Boss_AbyssMaster& master;
};

void Boss_AbyssMaster::RecallBeads() {
    usedSkillProjectiles = 0;
    getSkillProjectiles.clear();
    for (auto& bead : skillProjectiles) bead->ThisObject().SetActive(false);
}

// To the middle of the hall, from where the hero is pushed away.
void Boss_AbyssMaster::TakeTheMiddle() {
    const NodeRef centre = services.Grid->GetNode(services.Grid->numOfX / 2, services.Grid->numOfY / 2);
    const auto hero = services.Game->CurPlayer();
    auto firstFree = [&](auto... cells) {
        for (const NodeRef& cell : {cells...})
            if (cell && cell->tile->IsFloorTileEnemy()) return cell;
        return NodeRef();
    };
    if (hero->ThisNode == centre)
        if (const NodeRef aside = firstFree(centre->GetNode(0, -1), centre->GetNode(-1, 0), centre->GetNode(1, 0), centre->GetNode(0, 1)))
            hero->Beside<PlayerMove>()->ForceMove(aside);
    if (const NodeRef place = firstFree(centre, centre->GetNode(0, 1), centre->GetNode(0, -1), centre->GetNode(1, 0), centre->GetNode(-1, 0)); place && ThisNode != centre)
        PlaceOn(place);
}

Routine Boss_AbyssMaster::CallBeads() {
    {
        const BeadSkill skill(*this);
        Vanish();
        co_await Seconds(vanishTime);
        TakeTheMiddle();
        co_await Yielders::WaitForAnimation(thisAnimator, "Teleport");
        thisAnimator->SetBool("SkillReady", true);
        co_await Seconds(0.917);
        for (auto& bead : skillProjectiles) {
            bead->Launch(ThisObject().Position() + 5 * WayOf(static_cast<::Direction>(Random::Range(0, 8))));
            co_await Seconds(1);
        }
        for (const double end = Clock::time + 10; usedSkillProjectiles < static_cast<int>(skillProjectiles.size()) && Clock::time < end;) co_await NextFrame;
        RecallBeads();

        thisAnimator->SetBool("Skill", true);
        thisAnimator->SetBool("SkillReady", false);
        co_await Seconds(1);
        services.Sound->PlayOneShotSFX(services.Sound->bossAbyssMasterChargeSFX);
        co_await Seconds(1);
        services.FollowCamera->Shake(Int(ShakeType::Earthquake));
        services.ObjectPools->PopFromPool(Particles::AbyssMasterWave, ThisNode->position);
        services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
        Player& hero = *services.Game->CurPlayer();
        if (hero.abyssShieldObject->ActiveSelf()) ShowGuard(hero);
        else Harm(hero, {.damage = skillDamage, .by = this, .from = hero.ThisObject().Position()});
        hero.abyssShieldObject->SetActive(false);
        co_await Seconds(1);
        thisAnimator->SetBool("Skill", false);
        co_await Seconds(0.5);
    }
    TeleportLater();                                        // first he can be struck
}

// Of those that didn't reach him, some make a shield.
void Boss_AbyssMaster::BeadEnded(AbyssMasterProjectile& bead, bool hasArrived) {
    ++usedSkillProjectiles;
    if (hasArrived) getSkillProjectiles.push_back(&bead.ThisObject());
    const int all = static_cast<int>(getSkillProjectiles.size()), needed = IsDeep() ? 7 : 5;
    services.Game->CurPlayer()->abyssShieldObject->SetActive(usedSkillProjectiles - all >= needed);

    constexpr int inRow = 5;                                // they hang before him, in rows
    for (int i = 0; i < all; ++i) {
        const int row = i / inRow, count = std::min(all - row * inRow, inRow);
        getSkillProjectiles[static_cast<std::size_t>(i)]->LocalPosition(Vec2{static_cast<float>(i % inRow) - static_cast<float>(count - 1) / 2, static_cast<float>(-row)} * 0.6f);
    }
}

void AbyssMasterProjectile::Launch(Vec2 from) {
    ThisObject().Position(from);
    Beside<Collider>()->Enabled(true);
    const Vec2 way = abyssMaster->ThisObject().Position() - from;
    moveDir = way * (1 / std::hypot(way.x, way.y));
    ThisObject().SetActive(true);
}

void AbyssMasterProjectile::OnDisabled() {
    DisposeAndForget(tick);
    moveDir = {};
}

void AbyssMasterProjectile::FixedTick(float fixedDeltaTime) {
    if (moveDir == Vec2{}) return;
    const Vec2 place = ThisObject().Position() + moveDir * (abyssMaster->ArrowSpeed * fixedDeltaTime);
    ThisObject().Position(place);
    constexpr float least = -2, most = 10;                  // around the hall
    if (std::min(place.x, place.y) >= least && std::max(place.x, place.y) <= most) return;
    ThisObject().SetActive(false);
    abyssMaster->BeadEnded(*this, false);
}

void AbyssMasterProjectile::OnTriggerEnter(Collider& other) {
    if (moveDir == Vec2{}) return;
    moveDir = {};
    Beside<Collider>()->Enabled(false);                     // the next ones fly past it
    const Object& met = other.ThisObject();
    const bool isCaught = met.tag == "Player", hasArrived = checkLayer.Has(met.layer) && !isCaught;
    if (isCaught) {
        services.Sound->PlayOneShotSFX(services.Sound->bossAbyssMasterGetBeadSFX);
        services.ObjectPools->PopFromPool(Particles::GetBlink, met.Position());
    }
    if (!hasArrived) ThisObject().SetActive(false);
    abyssMaster->BeadEnded(*this, hasArrived);
}
