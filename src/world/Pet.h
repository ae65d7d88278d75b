#pragma once

#include "data/PetTypes.h"
#include "engine/Component.h"
#include "engine/draw/SpriteRenderer.h"

class Character;
class PetHabit;
class Player;

// What the hero gets from his pet. Each time that it appears, all of it begins anew.
struct PetGifts {
    int AttackPlus = 0;
    float lightScale = 1;                                          // factor of his light
    float AttackDelayRate = 1, SkillTimeRate = 1;                  // factors
    float MoveSpeedRate = 0, PlusShieldRate = 0, VampireRate = 0;  // added; the last two in percent
};

// Floats beside the hero. What it does for him are its habits, small components beside this one: a pet is a line of
// content/templates/Pets.xml, and its picture bears its name.
class Pet : public Component, public PetGifts {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void StandBeside(const Player& hero);         // at once

    // What it is told of; each habit answers what concerns it
    void Attack(Character& character);            // the hero has hit this one
    void DestoryEnemy();                          // a monster died
    void Damaged();                               // the hero was hit
    void MapChangeInit();                         // the next room begins
    void MapChange();                             // the hero is in it
    void KeepRun();                               // a camp fire is lit
    void RestoreRun();                            // he is back there

    void AttractNearbyItems(float distance) const;

    FIELD(Ref<SpriteRenderer>, picture, nullptr);
    FIELD(float, MoveSpeed, 2);                   // units a second

private:
    Routine Follow();
    void LookAt(const Player& hero) const;

    std::vector<Ref<PetHabit>> habits;
    float side = 0;                               // of the hero, where it wants to be: so far to the right
};

// Something that a pet does. It begins when the pet appears, and ends when another one takes its place.
class PetHabit : public Component {
public:
    virtual void Attack(Character&) {}
    virtual void DestoryEnemy() {}
    virtual void Damaged() {}
    virtual void MapChangeInit() {}
    virtual void MapChange() {}
    virtual void KeepRun() {}
    virtual void RestoreRun() {}

protected:
    Pet& ThisPet() const { return *Beside<Pet>(); }
    static Player& Hero();
};
