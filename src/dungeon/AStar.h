#pragma once

#include <vector>

#include "dungeon/Node.h"

// Paths of monsters through the current room, from the start's cell to the goal's, both included; empty when there is
// none. The order of neighbours (0 or another number) makes monsters differ.
class AStar {
public:
    static std::vector<NodeRef> FindPath(const NodeRef& start, const NodeRef& goal, int order);
    static std::vector<NodeRef> FindPathAir(const NodeRef& start, const NodeRef& goal, int order);
    static float HeuristicEstimateCost(const Node& node, const Node& goal);
};
