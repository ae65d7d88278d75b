#pragma once

#include "ui/Panel.h"

// The map of all areas, which slides behind its window. WorldMapManager says when.
class WorldMapPanel : public Panel {
public:
    FIELD(Ref<RectTransform>, map, nullptr);
    FIELD(std::vector<Ref<RectTransform>>, areas, {});  // in their order
    FIELD(std::vector<Ref<Image>>, fogs, {});           // one over each
    FIELD(Ref<Image>, hero, nullptr);                   // stands on the map
    FIELD(Ref<Text>, areaText, nullptr);

    float Height(int area) const { return -areas.at(static_cast<std::size_t>(area))->at.y; }  // of the map, with this area in the middle
};
