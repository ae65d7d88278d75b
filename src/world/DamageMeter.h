#pragma once

#include "data/PlayerTypes.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/draw/WorldText.h"

// Says over the training dummy how much the hero does to it in a second.
class DamageMeter : public Component {
public:
    void OnDisabled() override;
    void Record(int damage);                   // it has lost so much

    FIELD(Ref<WorldText>, text, nullptr);

private:
    Routine Measure();
    double PerSecond() const;
    void Write() const;

    struct Hit {                               // all of one frame
        double time;                           // s
        std::int64_t damage;
    };
    std::vector<Hit> hits;                     // of this measurement
    PlayerType hero = PlayerType::Total;       // whose
    RoutineHandle measuring;
};
