#pragma once

#include "ui/Panel.h"

// The map of all areas, which slides behind its window. WorldMapManager says when.
class WorldMapPanel : public Panel {
public:
    FIELD(Ref<RectTransform>, map, nullptr);
    FIELD(std::vector<Ref<RectTransform>>, areas, {});  // in their order, each under its fog
    FIELD(Ref<Image>, hero, nullptr);                   // stands on the map
    FIELD(Ref<Text>, areaText, nullptr);

    Image& Fog(std::size_t area) const { return *areas.at(area)->ThisObject().Child("Fog")->Find<Image>(); }
    float Height(int area) const { return -areas.at(static_cast<std::size_t>(area))->at.y; }  // of the map, with this area in the middle
};
