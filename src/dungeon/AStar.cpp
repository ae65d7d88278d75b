#include "dungeon/AStar.h"

#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"

namespace {

// What a search knows of a cell. Kept between searches, so that they allocate nothing but their result.
struct Cell {
    int search = 0;  // the one that this is about
    float total = 0, estimate = 0;
    int parent = -1;
};
std::vector<Cell> cells;
std::vector<int> open;  // in the order in which they were found
int searches = 0;

bool MayEnter(Tile& tile, bool isGoal, bool isFlying) {
    if (tile.character && !isGoal) return false;
    if (tile.IsDoor() && !(isGoal && tile.character)) return false;  // a hero in a doorway can be reached
    if (tile.TileTrigger == TileTrigger::VideoTape || tile.IsBlockedTile()) return false;
    return isFlying || tile.TileType != TileType::Empty;
}

std::vector<NodeRef> Find(const NodeRef& start, const NodeRef& goal, int order, bool isFlying) {
    constexpr Vec2 up{0, 1}, left{-1, 0}, right{1, 0}, down{0, -1};
    constexpr Vec2 orders[2][4] = {{up, left, right, down}, {right, down, left, up}};
    auto map = services.Grid->curMap;
    if (!map || !start || !goal) return {};
    if (cells.size() < map->nodes.size()) cells.resize(map->nodes.size());
    ++searches;
    open.assign(1, start->index);
    cells.at(static_cast<std::size_t>(start->index)) = {searches, 0, AStar::HeuristicEstimateCost(*start, *goal), -1};

    while (!open.empty()) {
        auto best = std::ranges::min_element(open, {}, [](int index) { return cells[static_cast<std::size_t>(index)].estimate; });
        int index = *best;
        open.erase(best);
        auto& cell = cells[static_cast<std::size_t>(index)];
        const Node& node = *map->nodes[static_cast<std::size_t>(index)];
        if (index == goal->index) {
            std::vector<NodeRef> path;
            for (int step = index; step >= 0; step = cells[static_cast<std::size_t>(step)].parent)
                path.push_back(map->nodes[static_cast<std::size_t>(step)]);
            std::ranges::reverse(path);
            return path;
        }
        for (Vec2 way : orders[order != 0]) {
            NodeRef next = node.GetNode(static_cast<int>(way.x), static_cast<int>(way.y));
            if (!next || !next->tile) continue;
            Cell& known = cells[static_cast<std::size_t>(next->index)];
            if (known.search == searches || !MayEnter(*next->tile, next->index == goal->index, isFlying)) continue;
            float total = cell.total + AStar::HeuristicEstimateCost(node, *next);
            known = {searches, total, total + AStar::HeuristicEstimateCost(*next, *goal), index};
            open.push_back(next->index);
        }
    }
    return {};
}

}  // namespace

float AStar::HeuristicEstimateCost(const Node& node, const Node& goal) { return Distance(node.position, goal.position); }
std::vector<NodeRef> AStar::FindPath(const NodeRef& start, const NodeRef& goal, int order) { return Find(start, goal, order, false); }
std::vector<NodeRef> AStar::FindPathAir(const NodeRef& start, const NodeRef& goal, int order) { return Find(start, goal, order, true); }
