#pragma once

#include <vector>

#include "engine/Component.h"

// A box that notices others: triggers only, no forces. It moves, turns and scales with its object. OnTriggerEnter
// comes once per overlap, also when one is switched on or moved onto the other; OnTriggerExit also when the other side
// is hidden. Which layers meet is in content/layers.xml.
class Collider : public Component {
public:
    FIELD(Vec2, size, Vec2{1, 1});
    FIELD(Vec2, offset, Vec2{0, 0});

    void Size(Vec2 value);
    void Offset(Vec2 value);
    bool Contains(Vec2 world) const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Contacts;
    std::uint32_t number = 0;  // another one each time that it is enabled
};

class Contacts {
public:
    static void Step();                                            // a step of the frame, after the fixed ticks
    static std::vector<Ref<Collider>> At(Vec2 world);              // all enabled ones that cover the point, newest first
    static bool AreTouching(const Collider& a, const Collider& b);
};
