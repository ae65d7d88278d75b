#pragma once

#include "Walk.h"
#include "characters/HeroAttack.h"
#include "combat/Bless.h"
#include "data/PlayerTypes.h"
#include "enemies/Enemy.h"
#include "engine/Collider.h"
#include "engine/Store.h"
#include "meta/Infomation.h"

// A hero in a small room with foes that only stand there, played by keys:
//
//     Duel duel(PlayerType::Dwarf, {"######",
//                                   "#.@mm#",       @ the hero, m a foe, and all that SmallRoom.h draws
//                                   "######"}, {.level = 3, .ultimate = 'A'});
//     duel.Strike("Right");
//     duel.Cast("Right");                           holds the key until the skill is charged
//     EXPECT_EQ(duel.Lost(1), duel.Damage());       foes count as one reads
struct Trained {
    int level = 0;
    char ultimate = ' ';                             // A or B
    int skin = 0;
};

inline namespace heroes {  // who fights a boss has a Duel, too, in the same program

class Duel : Trained {
public:
    static constexpr int life = 10000;               // of each foe, unless the test sets it

    Duel(PlayerType type, const std::vector<std::string>& room, const Trained& trained = {})
        : Trained(Train(type, trained)), walk(Without(room, "@m"), {"###", "#.#", "#E#"}, 1, "MapStage", std::string(Name(type))) {
        ForEach(room, '@', [this](int x, int y) { walk.Stand(x, y); });  // first: he came in somewhere else
        ForEach(room, 'm', [this](int x, int y) { Place(x, y); });
        services.Game->FloorStart(true);
        services.Progression->ShowSkin(*hero, skin);
        services.Game->enemyBlinkTypes = {{white, 0.12f, 1}};  // as in the game's own scene
    }

    Duel& Strike(const char* key, int times = 1) {
        for (; times > 0; --times) walk.play->Key(key).Wait(hero->GetAttackDelay() + 0.15);
        return *this;
    }
    // As fast as he can.
    Duel& StrikeInRow(const char* key, int times) {
        for (; times > 0; --times) walk.play->Key(key).Until([&] { return hero->isAttackable; }, 2);
        return *this;
    }
    Duel& Cast(const char* key) {
        walk.play->Hold(key, hero->GetSkillTime() + 0.1).Wait(hero->GetAttackDelay() + 0.5);
        return *this;
    }
    // Keeps it down for so long, then lets go and waits for what flies: who shoots goes on shooting.
    Duel& Hold(const char* key, double seconds) {
        walk.play->Hold(key, seconds).Wait(1);
        return *this;
    }
    // The same, and what lies between is seen.
    Duel& Press(const std::string& key, double seconds) {
        EXPECT_EQ(Script::Do("press " + key), "ok");
        return Wait(seconds);
    }
    Duel& Release(const std::string& key) {
        EXPECT_EQ(Script::Do("release " + key), "ok");
        return *this;
    }
    Duel& Wait(double seconds) { walk.play->Wait(seconds); return *this; }
    int Damage() const { return hero->GetDamage(); }
    int Lost(std::size_t foe) const { return life - foes.at(foe)->HP(); }
    NodeRef At(int x, int y) const { return walk.grid->GetNode(x, y); }

    Enemy& Place(int x, int y) {
        Object& object = Object::Make("Foe", &services.Grid->curMap->ThisObject());
        object.SetActive(false);
        object.layer = Layers::Number("Enemy");
        object.Position(At(x, y)->position);
        object.Add<Collider>().Size({0.6f, 0.6f});
        object.Add<Animator>().controller = "Monster";
        Enemy& foe = object.Add<Enemy>();
        foe.thisRenderer = &object.Add<SpriteRenderer>();
        object.SetActive(true);
        foe.SetShield(0), foe.SetHP(life);
        foes.push_back(&foe);
        return foe;
    }

    void MakeGhost(std::size_t foe) {
        Map& room = *services.Grid->curMap;
        std::erase(room.enemyList, foes.at(foe));
        room.ghostList.push_back(foes.at(foe));
    }

private:
    static Trained Train(PlayerType type, const Trained& trained) {
        Store::SetText("SelectedPlayerType", std::string(Name(type)));
        const std::string name(Name(type));
        Store::SetInt("PlayerUnlock_" + name, 1);
        Store::SetInt("PlayerLevel_" + name, trained.level);
        Store::SetInt("PlayerPlusLevel_" + name, 5);
        Store::SetInt("PlayerUltimateSkill_" + name, trained.ultimate == 'A' ? 1 : trained.ultimate == 'B' ? 2 : 0);
        return trained;
    }
    static void ForEach(const std::vector<std::string>& room, char letter, const std::function<void(int x, int y)>& place) {
        for (std::size_t y = 0; y < room.size(); ++y)
            for (std::size_t x = 0; x < room[y].size(); ++x)
                if (room[y][x] == letter) place(static_cast<int>(x), static_cast<int>(room.size() - 1 - y));
    }
    static std::vector<std::string> Without(std::vector<std::string> room, std::string_view letters) {
        for (auto& row : room)
            for (char& letter : row)
                if (letters.find(letter) != std::string_view::npos) letter = '.';
        return room;
    }

public:
    Walk walk;
    const Ref<Player> hero = walk.hero;
    std::vector<Ref<Enemy>> foes;
};

}  // namespace heroes
