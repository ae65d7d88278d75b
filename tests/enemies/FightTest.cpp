#include <fmt/format.h>

#include <deque>
#include <map>

#include "Monsters.h"
#include "Walk.h"
#include "data/MonsterTypes.h"
#include "world/Danger.h"
#include "world/ObjectPoolManager.h"

// Whole fights, by keys, of two players: one who runs up and strikes, and one who reads what the room tells.
namespace {

using Type = SpawnEnemyType;
using Cells = std::function<bool(const NodeRef& cell)>;

class Fight {
public:
    enum Player { Hasty, Careful };
    static constexpr int life = 100000;

    // Until the foes have fallen, he has lost all that he can, or somebody would have given up. Answers what he lost.
    int Lose(Player player, const std::vector<Type>& foes, int most = life) {
        Begin(foes);
        for (const double end = Clock::time + 120; IsOn() && life - hero.HP() < most && Clock::time < end;) {
            walk.play->Wait(0.02);
            if (const Direction way = player == Hasty ? WayTo(isFoe, {}) : Answer(); way != Direction::Common) Press(way);
        }
        const int lost = life - hero.HP();
        End();
        return lost;
    }

private:
    void Begin(const std::vector<Type>& foes) {
        constexpr Vec2 places[] = {{4, 6}, {2, 5}, {6, 5}};
        services.Game->FloorStart(true);
        hero.MaxHP = life;
        hero.SetHP(life), hero.SetShield(0);
        walk.Stand(4, 2);
        for (std::size_t i = 0; i < foes.size(); ++i)
            WakeIfMimic(*services.ObjectPools->PopFromPool(foes[i], places[i], &*room.ThisObject().Child("Enemy"))->Find<Enemy>());
    }
    void End() {
        for (int waves = 0; waves < 2; ++waves, walk.play->Wait(1.2))  // who was called comes, too
            for (auto* list : {&room.enemyList, &room.ghostList})
                for (auto& foe : std::vector(*list)) foe->ThisObject().SetActive(false);
        services.ObjectPools->ReturnInactiveCombatEnemies();
    }
    bool IsOn() const { return !room.enemyList.empty() || !room.ghostList.empty() || services.ObjectPools->HasPendingSummonEnemyMarkers(); }

    void Press(Direction way) {
        if (!hero.isMoveable || Clock::time < lastKey + 0.1) return;
        if (isFoe(hero.ThisNode->GetNode(way)) && !hero.isAttackable) return;
        lastKey = Clock::time;
        walk.Key(std::string(Name(way)).c_str());
    }

    // He sees what comes after 0.3 s and leaves such cells; else he strikes, and knights not where they look.
    Direction Answer() {
        const Cells isStruck = [](const NodeRef& cell) { return Danger::IsAt(cell->position); };
        if (!isStruck(hero.ThisNode)) {
            seen = Clock::time;
            const Cells isOpen = [&](const NodeRef& cell) { return IsFree(cell) && !isStruck(cell) && IsBesideGuard(cell); };
            const bool mustWalkRound = guard() && !IsBesideGuard(hero.ThisNode);
            return mustWalkRound ? WayTo(isOpen, isStruck) : WayTo(isFoe, isStruck);
        }
        return Clock::time > seen + 0.3 ? WayTo([&](const NodeRef& cell) { return IsFree(cell) && !isStruck(cell); }, {}) : Direction::Common;
    }
    Ref<Enemy> guard() const {
        for (auto& foe : room.enemyList)
            if (foe->enemyType == MonsterType::DarkKnight || foe->enemyType == MonsterType::RedKnight) return foe;
        return nullptr;
    }
    bool IsBesideGuard(const NodeRef& cell) const {
        const NodeRef place = guard()->ThisNode;
        return Distance(cell->position, place->position) < 1.1f && cell != place->GetNode(guard()->Direction());
    }

    static bool IsFree(const NodeRef& cell) { return cell->tile->IsMovableTile() && !cell->tile->IsDoor(); }
    Direction WayTo(const Cells& isGoal, const Cells& isAvoided) const {
        std::map<NodeRef, Direction> first{{hero.ThisNode, Direction::Common}};
        for (std::deque<NodeRef> open{hero.ThisNode}; !open.empty(); open.pop_front()) {
            const NodeRef at = open.front();
            if (at != hero.ThisNode && isGoal(at)) return first[at];
            for (Direction way : {Direction::Up, Direction::Left, Direction::Right, Direction::Down}) {
                const NodeRef next = at->GetNode(way);
                if (!next || first.contains(next) || (!isGoal(next) && (!IsFree(next) || (isAvoided && isAvoided(next))))) continue;
                first[next] = at == hero.ThisNode ? way : first[at];
                open.push_back(next);
            }
        }
        return Direction::Common;
    }
    const Cells isFoe = [](const NodeRef& cell) { return cell && cell->tile->IsCharacter(); };

    Walk walk{{"#########", "#.......#", "#.......#", "#.......#", "#.......#", "#.......#", "#.......#", "#.......#", "####E####"}};
    ::Player& hero = *walk.hero;
    Map& room = *services.Grid->curMap;
    double lastKey = 0, seen = 0;
};

// Each kind has an answer.
TEST(Fight, WhoReadsTheRoomLosesLess) {
    Fight fight;
    int answered = 0;
    for (Type type : Kinds<Type>()) {
        const std::string name(Name(type));
        if (name.find("Box") != name.npos || type == Type::GoldenGhoul || type == Type::EldRich) continue;
        Random::Seed(1);  // the others change nothing for it
        const int hasty = fight.Lose(Fight::Hasty, {type}), careful = fight.Lose(Fight::Careful, {type});
        EXPECT_LE(careful * 2, hasty) << name;
        answered += hasty > 0;
    }
    EXPECT_GE(answered, 25);
}

// What meets a beginner is won without a single blessing.
TEST(Fight, TheFirstRoomsCanBeWon) {
    using enum Type;
    const std::vector<Type> mixes[] = {{Ghoul, Slime}, {DarkMage, Bat, Bat}, {Frog, EnemyBox1},
                                       {RedDarkMage, Skelleton, Skelleton}, {BloodSlime, RedFrog}, {Ghost, EnemyBox2}};
    Fight fight;
    for (auto& mix : mixes) {
        Random::Seed(1);
        int won = 0;
        std::string losses;
        for (int i = 0; i < 10; ++i) {
            const int lost = fight.Lose(Fight::Careful, mix, 14);
            won += lost < 14;
            losses += fmt::format(" {}", lost);
        }
        EXPECT_GE(won, 6) << Name(mix[0]) << losses;
    }
}

}  // namespace
