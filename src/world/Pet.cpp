#include "world/Pet.h"

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "world/Item.h"

COMPONENT(Pet);

constexpr float away = 0.3f;                      // units, from the hero
constexpr float further = 0.2f;                   // units, that its picture is away from there, or it hides his face
constexpr float lookTime = 0.2f;                  // s: one that rests looks for him only so often

Player& PetHabit::Hero() { return *services.Game->CurPlayer(); }

void Pet::OnCreated() {
    picture->sprite = Sprite("Pet_" + ThisObject().name);
    habits = ThisObject().AllBelow<PetHabit>();
}

void Pet::OnEnabled() {
    StandBeside(*services.Game->CurPlayer());
    static_cast<PetGifts&>(*this) = {};
    Start(Follow());
}

void Pet::StandBeside(const Player& hero) {
    const Vec2 place = hero.ThisNode ? hero.ThisNode->position : hero.ThisObject().Position();
    ThisObject().Position(place - Vec2{away, 0});
    picture->sortingOrder = hero.thisRenderer->sortingOrder + 1;
    LookAt(hero);
}

void Pet::LookAt(const Player& hero) const {
    const bool isRight = ThisObject().Position().x > hero.ThisObject().Position().x;
    picture->flipX = !isRight;
    Object& shown = picture->ThisObject();
    shown.LocalPosition({isRight ? further : -further, shown.LocalPosition().y});
}

// It keeps to the side of the hero on which it is.
Routine Pet::Follow() {
    const auto hero = [] {
        const Player& him = *services.Game->CurPlayer();
        return him.IsDrop && him.ThisNode ? him.ThisNode->position : him.ThisObject().Position();  // from a hole he comes back there
    };
    const auto distance = [&] { return Distance(ThisObject().Position(), hero() + Vec2{side, 0}); };
    for (;;) {
        do co_await Seconds(lookTime);
        while (distance() <= 0.5f);
        side = ThisObject().Position().x > hero().x ? away : -away;
        for (co_await NextFrame; distance() > 0.05f; co_await NextFrame) {
            const Vec2 place = ThisObject().Position(), to = hero();
            const bool isRight = place.x > to.x, isUp = place.y > to.y;
            side = isRight ? away : -away;
            ThisObject().Position(MoveTowards(place, to + Vec2{side, 0}, MoveSpeed * Clock::delta));
            picture->sortingOrder = Character::DepthAt(ThisObject().Position().y) + (isUp ? -1 : 1);
            LookAt(*services.Game->CurPlayer());
        }
    }
}

void Pet::Attack(Character& character) { for (auto& habit : habits) habit->Attack(character); }
void Pet::DestoryEnemy() { for (auto& habit : habits) habit->DestoryEnemy(); }
void Pet::Damaged() { for (auto& habit : habits) habit->Damaged(); }
void Pet::MapChangeInit() { for (auto& habit : habits) habit->MapChangeInit(); }
void Pet::MapChange() { for (auto& habit : habits) habit->MapChange(); }
void Pet::KeepRun() { for (auto& habit : habits) habit->KeepRun(); }
void Pet::RestoreRun() { for (auto& habit : habits) habit->RestoreRun(); }

void Pet::AttractNearbyItems(float distance) const {
    for (auto& item : std::vector(services.Grid->curMap->itemList))
        if (item && Distance(item->ThisObject().Position(), ThisObject().Position()) < distance) item->Magnet();
}
