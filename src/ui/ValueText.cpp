#include "ui/ValueText.h"

#include <fmt/format.h>

#include "data/Infomation.h"
#include "data/InventoryManager.h"
#include "data/ItemTypes.h"
#include "engine/ObjectReader.h"
#include "engine/ui/Elements.h"
#include "flow/ArcadeManager.h"

COMPONENT(ValueText);

static const ShortElement element("value", "RectTransform, Text, ValueText", &PrepareElement);

static std::vector<const ShownValue*>& Values() {
    static std::vector<const ShownValue*> values;
    return values;
}
ShownValue::ShownValue(const char* name, int (*get)()) : name(name), get(get) { Values().push_back(this); }

const ShownValue* ShownValue::Find(std::string_view name) {
    for (const ShownValue* value : Values())
        if (name == value->name) return value;
    return nullptr;
}

void Read(Loading& loading, const Value& value, const ShownValue*& field) {
    field = ShownValue::Find(value.text);
    if (!field) loading.Problem(value, "no value to show is called " + value.text);
}

void ValueText::Show() {
    const int value = of ? of->get() : 0;
    if (isShown && value == shown) return;
    shown = value, isShown = true;
    std::string number = isShort && value >= 1000 ? fmt::format("{}K", (value + 50) / 100 / 10.0) : fmt::format("{}", value);
    Beside<Text>()->Set(fmt::format(fmt::runtime(format), number));
}

// ---- What can be shown ----

static int Held(InventoryItemType item) { return services.Inventory->Amount(item); }
static int Keys(std::size_t kind) { return services.Inventory->Key()[kind]; }

static const ShownValue values[] = {
    {"Gold", [] { return services.Progression->Gold(); }},
    {"BronzeKey", [] { return Keys(0); }},
    {"SilverKey", [] { return Keys(1); }},
    {"GoldKey", [] { return Keys(2); }},
    {"Hourglass", [] { return Held(InventoryItemType::Hourglass); }},
    {"SkinToken", [] { return Held(InventoryItemType::SkinToken); }},
    {"Chaosshard", [] { return Held(InventoryItemType::Chaosshard); }},
    {"SpiritCore", [] { return Held(InventoryItemType::SpiritCore); }},
    {"WaveShard", [] { return services.Arcade->waveShardCount; }},
    {"ArcadeCoin", [] { return Held(InventoryItemType::ArcadeCoin); }},
};
