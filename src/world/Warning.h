#pragma once

#include "dungeon/Node.h"
#include "engine/Component.h"
#include "engine/Object.h"

// One cell that will be struck: it fills up until the blow, flashes and fades.
class DangerMark : public Component {
public:
    FIELD(Ref<Object>, fill, nullptr);
    FIELD(Ref<Object>, light, nullptr);
    void Begin(float seconds);
    void OnEnabled() override;
    void OnDisabled() override;
    static bool IsAt(Vec2 place);  // will this cell be struck?
};

// All cells of a blow that comes in so many seconds. Called off when this ends before.
class Warning {
public:
    Warning(const std::vector<NodeRef>& cells, float seconds);
    ~Warning();
    Warning(const Warning&) = delete;

private:
    std::vector<Ref<Object>> marks;
};
