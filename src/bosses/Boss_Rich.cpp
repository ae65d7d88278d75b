#include "bosses/Boss.h"
#include "enemies/Summoner.h"

// The lich. He shoots along rows and columns, which light up first, and calls two of his dead, three times.
class Boss_Rich : public Summoner<Boss> {
public:
    Boss_Rich() { blowShape = BlowShape::Line, summonsAtOnce = 2; }
    float SwingTime() const override { return 0.3f; }
    std::vector<Danger::Cell> Threatened(float seconds) override {  // each cell until his shot is there
        std::vector<Danger::Cell> cells = Summoner::Threatened(seconds);
        for (auto& [cell, time] : cells) time += Distance(cell->position, ThisNode->position) / AttackProjectilesSpeed;
        return cells;
    }
};
COMPONENT(Boss_Rich);
