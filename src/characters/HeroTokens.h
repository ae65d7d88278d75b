#pragma once

#include "engine/Component.h"
#include "engine/Enum.h"
#include "engine/Fields.h"

ENUM(TokenOrder,
    Orbit,  // they slide to and fro, behind him and before him
    Ring,   // they circle his feet, spread evenly
    Row);   // side by side

// What a hero gathers and spends: small signs around him, from which the player reads his next move. The signs are the
// children, so he can't have more than there are; a hero finds them as `tokens`, in `standing`:
//     <object name="tokens" at="0 0.3">
//         <HeroTokens order="Ring" size="0.45"/>
//         <repeat count="3"> <object layer="Eye"> <SpriteRenderer sprite="Token_Wind" sortingLayer="Particle"/> </object> </repeat>
//     </object>
class HeroTokens : public Component {
public:
    int Count() const { return count; }
    void Count(int value);
    float fadeTime = 0;                        // s without a change, after which one is lost, and then the next; 0: they stay

    void OnEnabled() override { Count(count); }
    void OnTick() override;
    FIELD(TokenOrder, order, TokenOrder::Orbit);
    FIELD(float, size, 0.45f);                 // of the ring: from its middle; of the row: from one to the next
    FIELD(float, speed, 90);                   // degrees a second, of the ring

private:
    void Arrange();
    int count = 0;
    float left = 0;
};
