#include "bosses/Boss.h"
#include "enemies/Summoner.h"

// The lich. He shoots along rows and columns, which light up first, and calls two of his dead, three times.
class Boss_Rich : public Summoner<Boss> {
public:
    Boss_Rich() { blowShape = BlowShape::Line, summonsAtOnce = 2; }
};
COMPONENT(Boss_Rich);
