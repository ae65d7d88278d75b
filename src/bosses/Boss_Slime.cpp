#include "bosses/Boss.h"

// The slime king. He swells and bursts over all cells around him; who strikes him steps back in time. He dies into four.
class Boss_Slime : public Boss {
public:
    Boss_Slime() { blowShape = BlowShape::Around; }
    float SwingTime() const override { return 0.27f; }
    void Fallen() override { TrySpawnDeathBabySlimesOnce(babyCount, false, babySlime); }

    FIELD(int, babyCount, 4);
    FIELD(std::string, babySlime, "");
};
COMPONENT(Boss_Slime);
