#include "engine/Layers.h"

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Error.h"

namespace {

struct Known {
    std::vector<std::string> layers, sorting, tags;
    std::array<std::uint32_t, 32> meets{};

    Known() {
        Loading loading{.file = "content/layers.xml", .objects = {}, .problems = {}};
        const Value root = ReadXml(loading, ReadContent("layers.xml"));
        for (const Value& part : root.parts) {
            if (part.name == "layer") layers.push_back(part.Part("name") ? part.Part("name")->text : "");
            else for (const Value& word : Words(part)) (part.name == "tags" ? tags : sorting).push_back(word.text);
        }
        if (layers.size() > meets.size()) loading.Problem(root, "more than 32 layers");
        std::size_t layer = 0;
        for (const Value& part : root.parts) {
            if (part.name != "layer") continue;
            for (const Value& word : part.Part("meets") ? Words(*part.Part("meets")) : std::vector<Value>()) {
                auto other = static_cast<std::size_t>(std::ranges::find(layers, word.text) - layers.begin());
                if (other == layers.size()) loading.Problem(part, "no layer " + word.text);
                else meets[layer] |= 1u << other, meets[other] |= 1u << layer;
            }
            ++layer;
        }
        if (!loading.problems.empty()) throw FormatError(loading.problems.front());
    }
};

Known& All() {
    static Known known;
    return known;
}

int IndexOf(const std::vector<std::string>& names, std::string_view name) {
    auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

const AtStart restore(AtStart::ResetStatics, [] { All() = Known(); });

}  // namespace

int Layers::Number(std::string_view name) { return IndexOf(All().layers, name); }
int Layers::SortingOrder(std::string_view sortingLayer) { return IndexOf(All().sorting, sortingLayer); }
bool Layers::HasTag(std::string_view tag) { return IndexOf(All().tags, tag) >= 0; }

const std::string& Layers::Name(int layer) {
    static const std::string none;
    auto index = static_cast<std::size_t>(layer);
    return index < All().layers.size() ? All().layers[index] : none;
}

bool Layers::Meet(int a, int b) { return All().meets[static_cast<std::size_t>(a)] >> b & 1; }

void Layers::Meet(int a, int b, bool meet) {
    for (auto [from, to] : {std::pair(a, b), std::pair(b, a)}) {
        auto& row = All().meets[static_cast<std::size_t>(from)];
        row = (row & ~(1u << to)) | std::uint32_t{meet} << to;
    }
}

void Read(Loading& loading, const Value& value, LayerMask& field) {
    field = {};
    for (const Value& word : Words(value)) {
        if (int layer = Layers::Number(word.text); layer >= 0) field.bits |= 1u << layer;
        else loading.Problem(value, "no layer " + word.text);
    }
}
