#include "ui/ValueText.h"

#include <fmt/format.h>

#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "engine/ObjectReader.h"
#include "engine/ui/Elements.h"
#include "flow/ArcadeManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"

COMPONENT(ValueText);

static const ShortElement element("value", "RectTransform, Text, ValueText", &PrepareElement);

static std::vector<const ShownValue*>& Values() {
    static std::vector<const ShownValue*> values;
    return values;
}
ShownValue::ShownValue(std::string_view name, int (*get)()) : name(name), get(get) { Values().push_back(this); }

const ShownValue* ShownValue::Find(std::string_view name) {
    auto found = std::ranges::find(Values(), name, [](auto* value) { return value->name; });
    return found == Values().end() ? nullptr : *found;
}

void Read(Loading& loading, const Value& value, const ShownValue*& field) {
    field = ShownValue::Find(value.text);
    if (!field) loading.Problem(value, "no value to show is called " + value.text);
}

void ValueText::Show() {
    const std::pair now{of ? of->get() : 0, needed};
    if (isShown && now == shown) return;
    shown = now;
    const auto [value, need] = now;
    std::string number = isShort && value >= 1000 ? services.Strings->Number((value + 50) / 100 / 10.0) + "K" : fmt::format("{}", value);
    if (need) number += fmt::format("/{}", need);
    Text& text = *Beside<Text>();
    text.Set(fmt::format(fmt::runtime(format), number));
    if (!isShown) enough = text.colour;
    text.colour = value < need ? tooLittle : enough;
    isShown = true;
}

// ---- What can be shown ----

static const ShownValue values[] = {
    {"Gold", [] { return services.Progression->Gold(); }},
    {"WaveShard", [] { return services.Arcade->waveShardCount; }},
};

// All that the inventory holds, by its name
template <std::size_t... item>
static auto Items(std::index_sequence<item...>) {
    return std::array{ShownValue(Name(InventoryItemType{item}), [] { return services.Inventory->GetItemCount(InventoryItemType{item}); })...};
}
static const auto items = Items(std::make_index_sequence<Int(InventoryItemType::Total)>());
