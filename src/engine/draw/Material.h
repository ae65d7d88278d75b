#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Fields.h"
#include "engine/Math.h"

// How a picture is drawn: a look with numbers and colours of its own, set by name. Materials are shared; Copy() gives a
// private one. Looks: Default, Flat (one colour), Tint, Grey, Dissolve, Hole, Spirit.
class Material : public Mortal {
public:
    static std::shared_ptr<Material> Named(std::string_view name);  // of content/materials.xml; the same one each time
    std::shared_ptr<Material> Copy() const;

    float Number(std::string_view name) const;
    void Number(std::string_view name, float value);
    Color Colour(std::string_view name) const;
    void Colour(std::string_view name, Color value);
    bool Has(std::string_view name) const;

    std::string name, look = "Default";
    struct Setting { std::string name; Color value; };              // a number is its r
    std::vector<Setting> settings;
};
using MaterialRef = std::shared_ptr<Material>;                      // none: Default
void Read(Loading& loading, const Value& value, MaterialRef& field);
