#include "engine/draw/Material.h"

#include "engine/Content.h"
#include "engine/Error.h"

static std::unordered_map<std::string, MaterialRef>& All() {
    static std::unordered_map<std::string, MaterialRef> all = [] {
        std::unordered_map<std::string, MaterialRef> materials;
        Loading loading{.file = "content/materials.xml", .objects = {}, .problems = {}};
        for (const Value& element : ReadXml(loading, ReadContent("materials.xml")).parts) {
            auto material = std::make_shared<Material>();
            for (const Value& part : element.parts) {
                Color value;
                if (part.name == "name") material->name = part.text;
                else if (part.name == "look") material->look = part.text;
                else if (part.text.starts_with('#'))
                    Read(loading, part, value), material->settings.push_back({part.name, value});
                else Read(loading, part, value.r), material->settings.push_back({part.name, value});
            }
            materials[material->name] = material;
        }
        if (!loading.problems.empty()) throw FormatError(loading.problems.front());
        return materials;
    }();
    return all;
}

MaterialRef Material::Named(std::string_view name) {
    auto found = All().find(std::string(name));
    if (found == All().end()) throw KeyNotFoundError("no material " + std::string(name));
    return found->second;
}

MaterialRef Material::Copy() const {
    auto copy = std::make_shared<Material>();
    copy->name = name, copy->look = look, copy->settings = settings;
    return copy;
}

static const Material::Setting* Find(const Material& material, std::string_view name) {
    for (auto& setting : material.settings)
        if (setting.name == name) return &setting;
    return nullptr;
}

bool Material::Has(std::string_view setting) const { return Find(*this, setting); }

Color Material::Colour(std::string_view setting) const {
    if (auto found = Find(*this, setting)) return found->value;
    throw KeyNotFoundError("material " + name + " has no " + std::string(setting));
}
void Material::Colour(std::string_view setting, Color value) {
    Colour(setting);  // is it there?
    const_cast<Setting*>(Find(*this, setting))->value = value;
}
float Material::Number(std::string_view setting) const { return Colour(setting).r; }
void Material::Number(std::string_view setting, float value) { Colour(setting, {value, value, value, 1}); }

void Read(Loading& loading, const Value& value, MaterialRef& field) {
    if (value.text.empty()) field = nullptr;
    else if (auto found = All().find(value.text); found != All().end()) field = found->second;
    else loading.Problem(value, "no material " + value.text);
}
