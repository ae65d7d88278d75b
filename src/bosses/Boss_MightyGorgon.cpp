#include <deque>

#include "bosses/Boss_Gorgon.h"
#include "bosses/Mighty.h"
#include "enemies/EnemyProjectile.h"

// She doesn't rest after her gaze, and each spore shoots in four directions.
class Boss_MightyGorgon : public Mighty<Boss_Gorgon> {
public:
    Boss_MightyGorgon() { stunTime = 0; }
    float SkillPause() const override { return IsAngry() ? skillBreathTime : skillStoneTime; }
    Routine PoisonNova(NodeRef cell) override;

    FIELD(float, skillBreathTime, 8);          // s, as skillTime
    FIELD(float, skillStoneTime, 5);

private:
    Routine PointOutLines(NodeRef cell);
};
COMPONENT(Boss_MightyGorgon);

using enum Direction;

Routine Boss_MightyGorgon::PoisonNova(NodeRef cell) {
    Attack(PointOutLines(cell));
    co_await Mighty::PoisonNova(cell);
    for (::Direction way : {Up, Down, Right, Left}) EnemyProjectile::Send(AttackProjectilesType, *this, cell, way);
}

Routine Boss_MightyGorgon::PointOutLines(NodeRef cell) {
    constexpr float warning = 1.2f;
    co_await Seconds(sporeTime - warning);
    std::deque<Danger> red;                    // each until its shot is there
    float longest = warning;
    for (::Direction way : {Up, Down, Right, Left}) {
        for (const NodeRef& next : LineOfFire(cell, way)) {
            if (Around(cell, 1)(*next)) continue;
            const float seconds = warning + Distance(next->position, cell->position) / AttackProjectilesSpeed;
            red.emplace_back(std::vector{next}, seconds);
            longest = std::max(longest, seconds);
        }
    }
    co_await Seconds(longest);
}
