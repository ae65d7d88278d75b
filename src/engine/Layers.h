#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct Loading;
struct Value;

// Numbers of the layers and sorting layers that content/layers.xml names, and which layers meet. Layers (0 to 31) say
// what touches and which camera sees; sorting layers, in their order, say what is drawn over what.
class Layers {
public:
    static int Number(std::string_view name);          // -1 when there is none
    static const std::string& Name(int layer);         // empty when there is none
    static bool Meet(int a, int b);
    static void Meet(int a, int b, bool meet);         // from the next contact step on
    static int SortingOrder(std::string_view sortingLayer);  // -1 when there is none
    static bool Has(std::string_view layer) { return Number(layer) >= 0; }
    static bool HasSorting(std::string_view sortingLayer) { return SortingOrder(sortingLayer) >= 0; }
    static bool HasTag(std::string_view tag);
};

// A set of layers. In files: checkLayer="Plants, Tools".
struct LayerMask {
    std::uint32_t bits = 0;
    bool Has(int layer) const { return bits >> layer & 1; }
    bool operator==(const LayerMask&) const = default;
    operator int() const { return static_cast<int>(bits); }
};
void Read(Loading& loading, const Value& value, LayerMask& field);
