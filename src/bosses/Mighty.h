#pragma once

#include "bosses/Boss.h"

// A boss of the palace, grown in the abyss. He guards a wave, too, and elsewhere leaves one of two things:
//
//     struct Boss_MightyGorgon : Mighty<Boss_Gorgon> { ... };
template <class Elder>
class Mighty : public Elder {
public:
    using Elder::ItemDrop;
    void ItemDrop() override { DropMightyPrize(*this); }
    void Fallen() override {
        Elder::Fallen();
        MightyFell(*this);
    }
};

// The second thing of his loot is sure for who has his artifact at its best and beats him for the first time.
void DropMightyPrize(Enemy& boss);
void MightyFell(const Enemy& boss);
