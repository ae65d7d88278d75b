#pragma once

#include <string>
#include <string_view>

// Numbers of the layers and sorting layers that content/layers.xml names, and which layers meet. Layers (0 to 31) say
// what touches and which camera sees; sorting layers, in their order, say what is drawn over what.
class Layers {
public:
    static int Number(std::string_view name);          // -1 when there is none
    static const std::string& Name(int layer);
    static bool Meet(int a, int b);
    static int SortingOrder(std::string_view sortingLayer);
};
