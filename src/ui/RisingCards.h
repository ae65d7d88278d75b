#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

// Cards that come up from below, one after another. Before the last one stands, none can be pressed:
//     <row name="cards" class="RisingCards" ...> <CanvasGroup/> <button name="Card_#" .../> </row>
class RisingCards : public Component {
public:
    void Rise(int first = 0);  // this one comes before the others

private:
    Routine Hold(float seconds);
};
