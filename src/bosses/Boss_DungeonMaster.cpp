#include <deque>

#include "bosses/Boss.h"
#include "characters/FollowCamera.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "data/ArcadeData.h"
#include "data/EnemyData.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/SummonEnemy.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/MyMath.h"
#include "framework/Yielders.h"
#include "meta/MysticManager.h"
#include "world/Rented.h"
#include "world/SoundManager.h"

// Who sits is smaller, and the throne stands before its wall: on short screens the boss's bar hides what is higher.
constexpr Vec2 seat{0, -0.42f};                           // from his place
constexpr float seated = 0.75f;                           // of his size
constexpr float leapTime = 0.917f, flightTime = 0.717f;  // s: onto a cell; of a shadow along the hall

// The prince or the princess, whoever doesn't run the camp.
//     0   the guards fight, while the master waits on the throne behind a barrier
//     1   down in the hall: thrusts, three lines at a time, swords from above
//     2   risen once more, always beside the hero, and with two shadows
class Boss_DungeonMaster : public Boss {
public:
    Boss_DungeonMaster() { blowShape = BlowShape::Line; }
    void OnCreated() override;
    void OnDisabled() override;
    void FrameTick(float deltaTime) override;
    bool Thinks() const override { return phase > 0; }
    bool Wakes() override;
    bool WaitsAfterBlows() const override { return phase == 2; }
    bool IsAttackAble() const override { return phase > 0; }
    bool IsUntouchable() const override { return isBlink; }
    int Phase() const override { return phase; }
    bool ComesBack() const override { return phase < 2; }
    bool IsAwaited() const override { return phase == 0 || (phase == 1 && !ExistHP()); }
    void Revive() override;

    FIELD(Ref<Object>, barrior, nullptr);
    FIELD(Ref<SpriteRenderer>, royalPattern, nullptr);  // behind who has risen
    FIELD(float, piercingTime, 4);                      // s, before each attack
    FIELD(float, piercing2Time, 13);
    FIELD(float, lightSwordTime, 5);
    FIELD(float, cloneSkillTime, 5);
    FIELD(float, cloneSkill2Time, 15);

protected:
    void StartAttacks() override;
    void ResetScene(bool isOn) override;
    void Fallen() override;

private:
    struct Aloof;
    void TakeTheThrone();
    Routine Descend();
    Routine Appear(NodeRef cell);
    Routine Rise();
    void Fight(int next);
    Routine Piercing();
    Routine Pierce(bool isRow, int number, bool isForward);
    Routine LightSwords();
    Routine LightSword();
    Routine CloneDash();
    Routine CloneSweep();
    Ref<Object> Clone(Vec2 place);
    int HPOfSecondLife() const;

    int phase = 0;
    bool isBlink = false;                               // appears somewhere else just now
};
COMPONENT(Boss_DungeonMaster);

// Blows glance off, as long as this lasts.
struct Boss_DungeonMaster::Aloof {
    explicit Aloof(Boss_DungeonMaster& master) : master(master) { master.IsImmotal = true; }
    ~Aloof() { master.IsImmotal = master.isBlink = false; }
    Boss_DungeonMaster& master;
};

// In no order, and not in the doorway.
static std::vector<NodeRef> FreeCells(const Area& area = [](const Node&) { return true; }) {
    std::vector<NodeRef> cells = CellsIn(area);
    std::erase_if(cells, [](const NodeRef& cell) {
        const bool isInHall = cell->x > 0 && cell->y > 0 && cell->x < services.Grid->numOfX - 1 && cell->y < services.Grid->numOfY - 1;
        return !isInHall || !cell->tile->IsFloorTileEnemy();
    });
    Random::Shuffle(cells);
    return cells;
}

void Boss_DungeonMaster::OnCreated() {
    if (record.empty()) record = services.Arcade->Rules().master;
    Boss::OnCreated();
}

// ---- From one life to the next ----

void Boss_DungeonMaster::StartAttacks() {
    phase = 0;
    TakeTheThrone();
    Attack(Descend());
}

// Also when the hall is entered again in the middle of the fight. Who sits there is in nobody's way.
void Boss_DungeonMaster::TakeTheThrone() {
    ReleaseNode(ThisNode);
    ThisObject().Position(initPosition + seat);
    ThisObject().LocalScale(seated);
    ThisNode = PrevNode = services.Grid->GetNode(initPosition);
    SortAt(initPosition.y);
    thisRenderer->sortingOrder += 2;           // before the throne
    Direction(Direction::Down);
}

void Boss_DungeonMaster::ResetScene(bool isOn) {
    barrior->SetActive(isOn);
    royalPattern->ThisObject().SetActive(false);
}

void Boss_DungeonMaster::OnDisabled() {
    if (!ExistHP() && ComesBack()) SetHP(MaxHP);  // left while he was about to rise: his first life begins anew
    Boss::OnDisabled();
}

void Boss_DungeonMaster::FrameTick(float deltaTime) {
    Boss::FrameTick(deltaTime);
    royalPattern->sortingOrder = thisRenderer->sortingOrder - 1;
}

Routine Boss_DungeonMaster::Descend() {
    co_await Until([this] { return IsPlayRunning(); });
    co_await Seconds(5);
    co_await While([] { return !services.Grid->curMap->enemyList.empty() || services.ObjectPools->HasPendingSummonEnemyMarkers(); });
    co_await Seconds(2);
    barrior->SetActive(false);
    NodeRef entry = ThisNode->GetNode(0, -2);
    if (!entry->tile->IsFloorTileEnemy())
        if (const NodeRef beside = FreeCellBeside(entry, 1)) entry = beside;
    Fight(1);
    UseSkill(Appear(entry), false);
}

void Boss_DungeonMaster::Fight(int next) {
    phase = next;
    services.Grid->curMap->enemyList.push_back(this);
    Attack(LightSwords());
    Attack(Repeat({.pause = [this] { return phase == 1 ? piercingTime : piercing2Time; }, .attack = [this] { return Piercing(); }, .holdsStill = true}));
    if (phase == 1) return;
    Attack(Repeat({.pause = [this] { return cloneSkillTime; }, .attack = [this] { return CloneDash(); }, .holdsStill = true}));
    Attack(Repeat({.pause = [this] { return cloneSkill2Time; }, .attack = [this] { return CloneSweep(); }, .holdsStill = true}));
}

void Boss_DungeonMaster::Revive() {
    SetColliderEnabled(true);
    IsDead = false;                            // what ends the weak may do so once more
    Attack(Rise());
}

Routine Boss_DungeonMaster::Rise() {
    royalPattern->colour.a = 0;
    royalPattern->ThisObject().SetActive(true);
    Tween::Fade(*royalPattern, 1, 1);
    co_await Seconds(1);
    ResetAnimatorBools();
    thisAnimator->Play("Revive");
    services.ObjectPools->PopFromPool(Particles::HolyExplosion, ThisObject().Position());
    services.Sound->PlayOneShotSFX(services.Sound->reviveSFX);
    co_await Seconds(2);
    MaxHP = HPOfSecondLife();
    SetHP(MaxHP);
    SetShield(Data().shield);
    PlaceOn(ThisNode);                         // while he lay there, anybody could step on it
    ShowBossBar();
    Wait();
    Fight(2);
}

static bool IsInPalace() { return !services.Grid->IsInAbyss(); }  // else in exile

int Boss_DungeonMaster::HPOfSecondLife() const {
    constexpr int more = 200;
    const bool isDungeon = IsInPalace();
    const float rate = isDungeon ? services.DungeonMaster->EnemyHPRate() : services.Mystic->EnemyHPRate;
    const int points = MyMath::CeilToInt(static_cast<float>(Data().hp + more) * services.Game->EnemyHPRate * rate);
    const int level = isDungeon || services.Arcade->PlaysArcade() ? 0 : services.Abyss->AbyssLevel;
    return level > 0 ? points * level * 2 : points;
}

void Boss_DungeonMaster::Fallen() {
    ArcadeManager& arcade = *services.Arcade;
    if (!arcade.PlaysArcade()) {
        for (ArcadeMode mode : arcade.ofDungeonMaster) arcade.Unlock(mode);
    } else if (IsInPalace()) {
        services.Transitions->ArcadeClear();
    }
}

// ---- Beside the hero ----

bool Boss_DungeonMaster::Wakes() {
    if (phase != 2) return false;
    const std::vector<NodeRef> beside = FreeCells(RowAndColumn(services.Game->CurPlayer()->ThisNode, 1));
    UseSkill(Appear(beside.empty() ? ThisNode : beside[0]));
    return true;
}

Routine Boss_DungeonMaster::Appear(NodeRef cell) {
    const Aloof untilThere(*this);
    isBlink = true;
    services.ObjectPools->PopFromPool(Particles::Blink, ThisObject().Position());
    PlaceOn(cell);
    ThisObject().LocalScale(1);
    thisAnimator->SetBool("Teleport", true);
    thisAnimator->Play("Teleport");
    co_await Yielders::WaitForAnimation(thisAnimator, "Teleport");
}

// ---- Three lines, one after another ----

Routine Boss_DungeonMaster::Piercing() {
    constexpr float seconds = 1.6f, apart = 0.3f;
    thisAnimator->SetBool("SpecAttack", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossDungeonMasterChargeSFX);
    const bool isRow = Random::Range(0, 2) == 0;
    std::vector<int> numbers;
    for (int i = 1; i < (isRow ? services.Grid->numOfY : services.Grid->numOfX) - 1; ++i) numbers.push_back(i);
    Random::Shuffle(numbers);
    for (std::size_t i = 0; i < 3; ++i) {
        Attack(Pierce(isRow, numbers[i], i % 2 == 0));
        co_await Seconds(apart);
    }
    co_await Seconds(seconds - 3 * apart);
    thisAnimator->SetBool("SpecAttack", false);
}

Routine Boss_DungeonMaster::Pierce(bool isRow, int number, bool isForward) {
    const int length = (isRow ? services.Grid->numOfX : services.Grid->numOfY) - 2;
    const NodeRef first = isRow ? services.Grid->GetNode(1, number) : services.Grid->GetNode(number, 1);
    co_await StrikeArea(isRow ? Row(first) : Column(first), first, {.seconds = 1, .sound = &SoundManager::novaSFX, .guards = Guards::Unseen});
    const float start = isForward ? -0.5f : static_cast<float>(length) - 0.5f;
    const Vec2 from = first->position + (isRow ? Vec2{start, 0} : Vec2{0, start});
    const Ref<Object> ray = services.ObjectPools->PopFromPool(Particles::Piercing, from);
    if (!ray) co_return;
    ray->Rotation((isRow ? 0.0f : 90.0f) + (isForward ? 180.0f : 0.0f));
    ray->LocalScale({static_cast<float>(length) / 2, 1});  // it is drawn two cells long
}

// ---- Swords from above, whatever else he does ----

Routine Boss_DungeonMaster::LightSwords() {
    while (true) {
        co_await Seconds(lightSwordTime);
        co_await Until([this] { return IsPlayRunning(); });
        Attack(LightSword());
    }
}

Routine Boss_DungeonMaster::LightSword() {
    constexpr Warned sword{1.5f, Particles::LightSwordAlert, Particles::LightSword, &SoundManager::novaSFX, Guards::Unseen};
    const std::vector<NodeRef> cells = FreeCells();
    if (cells.empty()) co_return;
    services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
    co_await StrikeArea(Around(cells[0], 1), cells[0], sword);
}

// ---- Shadows. They only show where he strikes. ----

Ref<Object> Boss_DungeonMaster::Clone(Vec2 place) {
    const Ref<Object> clone = services.ObjectPools->PopFromPoolDungeonMasterClone(place);
    if (clone) clone->FindBelow<SpriteRenderer>()->sprite = thisRenderer->sprite;
    return clone;
}

// He and two shadows leap onto a cell each, and strike all around it.
Routine Boss_DungeonMaster::CloneDash() {
    constexpr float aimTime = 0.5f, restTime = 0.5f;
    std::vector<NodeRef> goals = FreeCells();
    goals.resize(std::min<std::size_t>(goals.size(), 3));
    if (goals.empty()) co_return;
    {
        const Aloof untilHeRests(*this);
        std::deque<Rented> clones;
        for (std::size_t i = 1; i < goals.size(); ++i) clones.emplace_back(Clone(ThisObject().Position()));
        auto pose = [&](const char* name, bool isOn) {
            thisAnimator->SetBool(name, isOn);
            for (Rented& clone : clones)
                if (clone) clone->FindBelow<Animator>()->SetBool(name, isOn);
        };
        const auto isStruck = [&](const Node& cell) { return std::ranges::any_of(goals, [&](const NodeRef& goal) { return Around(goal, 1)(cell); }); };
        const Danger red(isStruck, leapTime + aimTime);
        services.Sound->PlayOneShotSFX(services.Sound->bossDungeonMasterChargeSFX);
        pose("SkillReady", true);
        TryTransferNodeOccupancy(goals[0]);
        SortAt(goals[0]->position.y);
        Tween::Move(ThisObject(), goals[0]->position, leapTime);
        Tween::Scale(ThisObject(), 1, leapTime);  // he may come from the throne
        for (std::size_t i = 0; i < clones.size(); ++i)
            if (clones[i]) Tween::Move(*clones[i], goals[i + 1]->position, leapTime);
        co_await Seconds(leapTime + aimTime);

        pose("SkillReady", false);
        pose("Skill", true);
        services.FollowCamera->Shake(0);
        services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
        Player& hero = *services.Game->CurPlayer();
        for (const NodeRef& goal : goals) {
            services.ObjectPools->PopFromPool(Particles::HolyExplosion, goal->position);
            if (hero.ThisNode && Around(goal, 1)(*hero.ThisNode)) Harm(hero, {.by = this, .guards = Guards::Unseen});
        }
        co_await Seconds(flightTime);
        pose("Skill", false);
    }
    co_await Seconds(restTime);
}

// Back on the throne, he lets his shadows sweep the hall three times. One column is spared.
Routine Boss_DungeonMaster::CloneSweep() {
    const Aloof untilHeRests(*this);
    thisAnimator->SetBool("SkillReady", true);
    ReleaseNode(ThisNode);
    Tween::Move(ThisObject(), initPosition + seat, leapTime);
    Tween::Scale(ThisObject(), {seated, seated}, leapTime);
    co_await Seconds(leapTime);
    thisAnimator->SetBool("SkillReady", false);
    TakeTheThrone();
    barrior->SetActive(true);
    struct Open {                              // however it ends
        Ref<Object> barrior;
        ~Open() { if (barrior) barrior->SetActive(false); }
    };
    const Open afterwards{barrior};
    for (int pass = 0; pass < 3; ++pass) {
        constexpr std::array<int, 2> middles[] = {{3, 6}, {2, 5}, {2, 6}};  // of three columns each: 1, 7 or 4 is left
        const std::array<int, 2> swept = middles[Random::Range(0, 3)];
        const Area isStruck = [swept](const Node& cell) { return std::ranges::any_of(swept, [&](int middle) { return std::abs(cell.x - middle) <= 1; }); };
        services.Sound->PlayOneShotSFX(services.Sound->bossDungeonMasterChargeSFX);
        co_await StrikeArea(isStruck, ThisNode, {.seconds = 2, .sound = &SoundManager::novaSFX});
        services.FollowCamera->Shake(0);
        std::deque<Rented> clones;
        for (int x : swept) {
            const Rented& clone = clones.emplace_back(Clone({static_cast<float>(x), 8}));
            if (!clone) continue;
            clone->FindBelow<Animator>()->SetBool("Skill", true);
            Tween::MoveY(*clone, 1, flightTime);
        }
        co_await Seconds(flightTime);
    }
    OccupyNode(ThisNode);
}
