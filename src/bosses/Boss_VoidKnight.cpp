#include "bosses/Mighty.h"
#include "characters/FollowCamera.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "meta/Infomation.h"
#include "world/Danger.h"
#include "world/SoundManager.h"

// The void knight. His bolts fall where the hero was, so that he must keep walking; the next time anywhere, so that he
// must look before he goes. Rays run from him along row and column, or along both diagonals: one step is enough.
class Boss_VoidKnight : public Boss {
public:
    Boss_VoidKnight() { blowShape = BlowShape::BlockAndSides; }
    void StartAttacks() override;
    void Fallen() override;
    float SwingTime() const override { return 0.3f; }

    FIELD(float, skillTime, 10);                       // s, before each cross of rays
    FIELD(float, thunderTime, 7);                      // s, before each thunderstorm
    FIELD(float, thunder1Time, 0.5f);                  // s, between two bolts that follow him
    FIELD(float, thunder2Time, 0.1f);                  // s, between two that fall anywhere
    FIELD(Particles, bolt, Particles::VoidThunder);
    FIELD(Particles, ray, Particles::VoidLay);
    FIELD(SoundClip, stormSFX, nullptr);               // while he lifts his sword for the bolts

protected:
    void SentBack() override;

private:
    Routine Thunder();
    Routine VoidRay();
    int storms = 0;
};

void Boss_VoidKnight::StartAttacks() {
    storms = 0;
    Attack(Repeat({.pause = [this] { return thunderTime; }, .attack = [this] { return Thunder(); }, .holdsStill = true}));
    Attack(Repeat({.pause = [this] { return skillTime; }, .attack = [this] { return VoidRay(); }, .holdsStill = true}));
}

void Boss_VoidKnight::SentBack() {
    Boss::SentBack();
    thisAnimator->SetBool("SkillReady1", false);
}

void Boss_VoidKnight::Fallen() {
    Infomation::SetFree(NPCType::BlackSmith);
}

// ---- Bolts ----

static NodeRef AnyFreeCell() {
    std::vector<NodeRef> cells = services.Grid->curMap->nodes;
    std::erase_if(cells, [](const NodeRef& cell) { return !cell->tile->IsFloorTileEnemy() || Danger::IsAt(cell->position); });
    return cells.empty() ? nullptr : Random::Of(cells);
}

Routine Boss_VoidKnight::Thunder() {
    thisAnimator->SetBool("ThunderAttack", true);
    services.Sound->PlayOneShotSFX(stormSFX);
    co_await Yielders::WaitForAnimation(thisAnimator, "ThunderAttack");
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    const bool follows = storms % 2 == 0;
    const Warned blow{1, Particles::Alert, bolt, &SoundManager::lightningSFX, Guards::Wound, 1, true};
    for (int i = 0; i < (follows ? 5 : 10); ++i) {
        const NodeRef cell = follows ? services.Game->CurPlayer()->ThisNode : AnyFreeCell();
        if (cell) Attack(StrikeArea(Around(cell, 0), cell, blow));
        co_await Seconds(follows ? thunder1Time : thunder2Time);
    }
    ++storms;
}

// ---- Rays ----

Routine Boss_VoidKnight::VoidRay() {
    constexpr float windUp = 1;                        // s
    const bool isCross = Chance(50);
    const char* ready = isCross ? "SkillReady" : "SkillReady1";
    const Area lines = isCross ? RowAndColumn(ThisNode) : Diagonals(ThisNode);
    constexpr Vec2 heart{0, 0.3f};
    const Danger red(lines, windUp, rayTime);
    thisAnimator->SetBool(ready, true);
    services.Sound->PlayOneShotSFX(services.Sound->bossVoidKnightChargeSFX);
    co_await Seconds(windUp);

    thisAnimator->SetBool("Skill", true);
    thisAnimator->SetBool(ready, false);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    using enum ::Direction;
    for (::Direction way : isCross ? std::array{Up, Down, Left, Right} : std::array{UpLeft, UpRight, DownLeft, DownRight}) ShowRay(ray, 9, ThisNode, way, heart);
    services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
    co_await Burn(lines, Guards::Wound);
    co_await Seconds(0.5f);
    thisAnimator->SetBool("Skill", false);
}

// ---- The mighty one. What he has struck bursts again and again, so the ground there is lost for a while. ----

class Boss_MightyVoidKnight : public Mighty<Boss_VoidKnight> {
public:
    Routine Blow() override;
    FIELD(int, explosionAttackCount, 5);               // once a second

private:
    Routine Explode(std::vector<NodeRef> cells, NodeRef middle);
    RoutineHandle explosionAttack;
};

Routine Boss_MightyVoidKnight::Blow() {
    co_await Mighty::Blow();
    explosionAttack.Stop();
    explosionAttack = Attack(Explode(AttackNode, ThisNode->GetNode(Direction())));
}

Routine Boss_MightyVoidKnight::Explode(std::vector<NodeRef> cells, NodeRef middle) {
    const Area struck = [cells](const Node& cell) { return std::ranges::any_of(cells, [&](const NodeRef& one) { return &*one == &cell; }); };
    for (int i = 0; middle && i < explosionAttackCount; ++i) co_await StrikeArea(struck, middle, {.effect = Particles::MightyWave, .sound = &SoundManager::novaSFX});
}

COMPONENT(Boss_VoidKnight);
COMPONENT(Boss_MightyVoidKnight);
