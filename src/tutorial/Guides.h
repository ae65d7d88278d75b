#pragma once

#include "engine/Component.h"

// The first-time guides of the game's own scene: content/templates/Guides.xml. Where they are off, none of them exists, the game
// begins in the camp, and what is stored of them stays.
class Guides : public Component {
public:
    static inline bool areOn = false;
    void OnCreated() override;

    // What a game holds that begins beyond them. Whoever skips them has all of it from now on; before the first scene, what was
    // saved stays.
    static void Pass(int tutorial);
    static void OpenFirstHeroes();
};
