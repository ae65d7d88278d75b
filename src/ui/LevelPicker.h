#pragma once

#include "engine/ui/Canvas.h"

// Chooses a level in steps of one and ten, with hundreds="100" also of a hundred: <row name="picker" style="LevelPicker"/>.
// Nothing has changed before its window takes the level over.
class LevelPicker : public Component {
public:
    void Begin(int now, int least, int most);
    void Step(int by);
    int Level() const { return level; }
    OPERATIONS(Step);

    FIELD(Ref<Text>, shown);

private:
    int level = 0, lowest = 0, highest = 0;
};
