#pragma once

#include <functional>

#include "engine/Component.h"

class Player;

// Swords of ice that circle a hero and strike all who stand around him, twice a second. It sits on an object of its own
// below him, with the swords as its children, and switches that on and off:
//     <object name="swords" active="false"> <OrbitSwords/> <AutoRotate rotationSpeed="360"/> ... </object>
class OrbitSwords : public Component {
public:
    using Damage = std::function<int()>;       // asked for each blow
    void Summon(int count, Damage damage, float seconds, std::function<void()> whenGone = {});  // anew, if some are out
    void Melt();
    int Out() const;
    void OnCreated() override;
    void OnTick() override;

private:
    Routine Circle(Damage damage, int blows, std::function<void()> whenGone);
    bool StrikeAround(const Damage& damage);
    Ref<Player> hero;
};
