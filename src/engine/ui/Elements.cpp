// The short elements that panels are written with. Each is an object with a place and a control, made complete by its style.
#include "engine/ui/Elements.h"

#include <algorithm>

#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/ObjectReader.h"

namespace {

constexpr const char* stylesFile = "styles.xml";

const Value* Attribute(const Value& element, std::string_view name) {
    const Value* part = element.Part(name);
    return part && part->isAttribute ? part : nullptr;
}

// ---- Anchors by name ----

void SetPair(Value& element, const char* name, Vec2 value) {
    auto text = [](float number) {
        std::string digits = std::to_string(number);
        return digits.substr(0, digits.find_last_not_of('0') + 1);
    };
    if (!Attribute(element, name)) SetAttribute(element, name, text(value.x) + " " + text(value.y));
}

Vec2 TakePair(Loading& loading, Value& element, std::string_view name, Vec2 otherwise) {
    auto part = std::ranges::find(element.parts, name, &Value::name);
    if (part == element.parts.end()) return otherwise;
    Read(loading, *part, otherwise);
    element.parts.erase(part);
    return otherwise;
}

struct Anchor { const char* name; Vec2 min, max; };
constexpr Anchor anchors[] = {
    {"Centre", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"Left", {0, 0.5f}, {0, 0.5f}}, {"Right", {1, 0.5f}, {1, 0.5f}},
    {"TopLeft", {0, 1}, {0, 1}}, {"Top", {0.5f, 1}, {0.5f, 1}}, {"TopRight", {1, 1}, {1, 1}},
    {"BottomLeft", {0, 0}, {0, 0}}, {"Bottom", {0.5f, 0}, {0.5f, 0}}, {"BottomRight", {1, 0}, {1, 0}},
    {"StretchTop", {0, 1}, {1, 1}}, {"StretchMiddle", {0, 0.5f}, {1, 0.5f}}, {"StretchBottom", {0, 0}, {1, 0}},
    {"StretchLeft", {0, 0}, {0, 1}}, {"StretchCentre", {0.5f, 0}, {0.5f, 1}}, {"StretchRight", {1, 0}, {1, 1}},
    {"Stretch", {0, 0}, {1, 1}}};

// margin="4" keeps that distance to the sides at which the element is anchored; margin="4 1" across and down; margin="15 0 0 0"
// left, top, right and bottom.
std::array<float, 4> TakeMargin(Loading& loading, Value& element) {
    auto margin = std::ranges::find(element.parts, "margin", &Value::name);
    if (margin == element.parts.end()) return {};
    std::vector<float> sides;
    Read(loading, *margin, sides);
    if (sides.size() != 1 && sides.size() != 2 && sides.size() != 4) loading.Problem(*margin, "a margin has one, two or four numbers");
    element.parts.erase(margin);
    if (sides.size() == 1) sides.push_back(sides[0]);
    if (sides.size() == 2) sides.insert(sides.end(), {sides[0], sides[1]});
    sides.resize(4);
    return {sides[0], sides[1], sides[2], sides[3]};
}

// `hasOwnSize`: the size is not the style's, which does not count where the element stretches.
void ReadPlace(Loading& loading, Value& element, bool hasOwnSize) {
    const Anchor* anchor = anchors;
    if (auto named = std::ranges::find(element.parts, "anchor", &Value::name); named != element.parts.end()) {
        anchor = std::ranges::find(anchors, named->text, [](auto& known) { return std::string_view(known.name); });
        if (anchor == std::end(anchors)) loading.Problem(*named, "no anchor " + named->text), anchor = anchors;
        element.parts.erase(named);
    } else if (!Attribute(element, "margin")) {
        return;
    }
    const Vec2 pivot = TakePair(loading, element, "pivot", (anchor->min + anchor->max) / 2);
    const bool stretchesX = anchor->min.x != anchor->max.x, stretchesY = anchor->min.y != anchor->max.y;
    Vec2 size = TakePair(loading, element, "size", {}), at = TakePair(loading, element, "at", {});
    if (stretchesX && !hasOwnSize) size.x = 0;
    if (stretchesY && !hasOwnSize) size.y = 0;
    const auto [left, top, right, bottom] = TakeMargin(loading, element);
    if (stretchesX) size.x -= left + right;
    if (stretchesY) size.y -= top + bottom;
    const Vec2 share = {stretchesX ? pivot.x : anchor->min.x, stretchesY ? pivot.y : anchor->min.y};
    at += {Lerp(left, -right, share.x), Lerp(bottom, -top, share.y)};
    SetPair(element, "anchorMin", anchor->min);
    SetPair(element, "anchorMax", anchor->max);
    SetPair(element, "pivot", pivot);
    SetPair(element, "size", size);
    SetPair(element, "at", at);
}

// ---- Styles ----

void NoteFile(Value& value) {  // so that a style's mistake is not told of the panel that uses it
    value.file = "content/styles.xml";
    for (Value& part : value.parts) NoteFile(part);
}

const Value* FindStyle(Loading& loading, std::string_view name) {
    static Value styles;
    static int readAt = -1;
    if (std::exchange(readAt, contentChanges) != contentChanges) {
        styles = {};
        if (ContentExists(stylesFile)) {
            Loading own;
            own.file = std::string("content/") + stylesFile;
            styles = ReadXml(own, ReadContent(stylesFile));
            for (const std::string& problem : own.problems) loading.problems.push_back(problem);
            NoteFile(styles);
        }
    }
    auto style = std::ranges::find_if(styles.parts, [&](auto& one) { return Attribute(one, "name") && Attribute(one, "name")->text == name; });
    return style == styles.parts.end() ? nullptr : &*style;
}

// Puts the element's attributes where the style names them: key="{text}". A part that names one which the element doesn't
// have is left out, and what the element holds itself comes to stand in place of <content/>.
class StyleParts {
public:
    explicit StyleParts(Value& element) : element(element) {}

    std::vector<Value> Fill(const std::vector<Value>& parts) {
        std::vector<Value> filled;
        for (Value part : parts) {
            if (part.isAttribute) continue;
            if (part.name == "content") {
                std::ranges::copy_if(element.parts, std::back_inserter(filled), [](auto& own) { return !own.isAttribute; });
                tookContent = true;
                continue;
            }
            if (!FillAttributes(part)) {
                if (auto name = Attribute(part, "name")) leftOut.push_back(name->text);
                continue;
            }
            const Value* loop = part.name == "repeat" ? Attribute(part, "as") : nullptr;
            if (loop) loops.push_back(loop->text);
            std::vector<Value> inner = Fill(part.parts);
            if (loop) loops.pop_back();
            std::erase_if(part.parts, [](auto& other) { return !other.isAttribute; });
            std::ranges::move(inner, std::back_inserter(part.parts));
            part.line = element.line, part.file = element.file;
            filled.push_back(std::move(part));
        }
        return filled;
    }

    std::vector<std::string> used, leftOut;
    bool tookContent = false;

    bool FillText(std::string& text) {
        for (std::size_t at = 0; (at = text.find('{', at)) != std::string::npos;) {
            const std::size_t end = text.find('}', at);
            if (end == std::string::npos) break;
            const std::string name = text.substr(at + 1, end - at - 1);
            if (name.empty() || std::ranges::find(loops, name) != loops.end()) {  // format="{}", or another one in each pass
                at = end;
                continue;
            }
            const Value* given = Attribute(element, name);
            if (!given) return false;
            used.push_back(name);
            text.replace(at, end - at + 1, given->text);
            at += given->text.size();
        }
        return true;
    }

private:
    bool FillAttributes(Value& part) {
        bool isWhole = true;
        for (Value& attribute : part.parts) {
            if (!attribute.isAttribute) continue;
            attribute.line = element.line, attribute.file = element.file;
            isWhole &= FillText(attribute.text);  // all of them, so that what they name counts as used
        }
        if (!isWhole) return false;
        std::erase_if(part.parts, [](auto& attribute) { return attribute.isAttribute && attribute.name == "if"; });
        return true;
    }

    Value& element;
    std::vector<std::string> loops;
};

void ReadStyle(Loading& loading, Value& element) {
    auto named = std::ranges::find(element.parts, "style", &Value::name);
    const Value* style = FindStyle(loading, named == element.parts.end() ? element.name : named->text);
    if (named != element.parts.end()) {
        if (!style) loading.Problem(*named, "no style " + named->text + " in " + stylesFile);
        element.parts.erase(named);
    }
    const std::vector<Value>* parts = nullptr;  // of the first that has any
    StyleParts filling(element);
    for (int depth = 0; style && depth < 10; ++depth) {
        for (const Value& attribute : style->parts)
            if (attribute.isAttribute && attribute.name != "name" && attribute.name != "base" && !Attribute(element, attribute.name))
                if (Value own = attribute; filling.FillText(own.text)) element.parts.push_back(own);
        if (!parts && std::ranges::any_of(style->parts, [](auto& part) { return !part.isAttribute; })) parts = &style->parts;
        const Value* base = Attribute(*style, "base");
        style = base ? FindStyle(loading, base->text) : nullptr;
        if (base && !style) loading.Problem(*base, "no style " + base->text);
    }
    std::vector<Value> made = parts ? filling.Fill(*parts) : std::vector<Value>{};
    auto isOneOf = [](const std::vector<std::string>& names, const std::string& name) { return std::ranges::find(names, name) != names.end(); };
    std::erase_if(element.parts, [&](auto& part) {
        if (!part.isAttribute) return filling.tookContent;
        return isOneOf(filling.used, part.name) || isOneOf(filling.leftOut, part.text);  // a reference to a part that isn't there
    });
    auto own = std::ranges::find_if(element.parts, [](auto& part) { return !part.isAttribute; });
    element.parts.insert(own, std::make_move_iterator(made.begin()), std::make_move_iterator(made.end()));
}

// ---- Classes ----

// class="AlertPanel" adds that component, which gets the attributes that it has fields for.
void ReadClass(Loading& loading, Value& element) {
    auto named = std::ranges::find(element.parts, "class", &Value::name);
    if (named == element.parts.end()) return;
    const Value name = *named;
    element.parts.erase(named);
    auto type = ComponentClass::Find(name.text);
    if (!type) return loading.Problem(name, "no component class " + name.text);
    Value component{name.text, "", name.line, {}, name.file};
    std::erase_if(element.parts, [&](auto& part) {
        if (!part.isAttribute || std::ranges::find(type->describe().fields, part.name, &Field::name) == type->describe().fields.end()) return false;
        component.parts.push_back(part);
        return true;
    });
    element.parts.push_back(std::move(component));
}

const ShortElement elements[] = {
    {"canvas", "RectTransform, Canvas", &PrepareElement},
    {"panel", "RectTransform, CanvasGroup", &PrepareElement},
    {"group", "RectTransform, CanvasGroup", &PrepareElement},
    {"box", "RectTransform", &PrepareElement},
    {"image", "RectTransform, Image", &PrepareElement},
    {"text", "RectTransform, Text", &PrepareElement},
    {"button", "RectTransform, Image, Button", &PrepareElement},
    {"slider", "RectTransform, Slider", &PrepareElement},
    {"bar", "RectTransform, Slider isBar=true", &PrepareElement},
    {"toggle", "RectTransform, Toggle", &PrepareElement},
    {"input", "RectTransform, Image, InputField", &PrepareElement},
    {"touch", "RectTransform, PointerEvents", &PrepareElement},
    {"scroll", "RectTransform, ScrollView", &PrepareElement},
    {"mask", "RectTransform, Mask", &PrepareElement},
    {"row", "RectTransform, LayoutGroup flow=Row", &PrepareElement},
    {"column", "RectTransform, LayoutGroup flow=Column", &PrepareElement},
    {"grid", "RectTransform, LayoutGroup flow=Grid", &PrepareElement},
};

// A panel's file: content/panels/AlertPanel.xml. Unless it says otherwise, its class is the one that bears the file's name.
const ObjectFiles panels("Panels/", "panels/", ".xml", [](Loading& loading, const Value& file) {
    Value panel = file;
    const std::string name = loading.file.substr(loading.file.rfind('/') + 1, loading.file.size() - loading.file.rfind('/') - 5);
    if (!Attribute(panel, "class") && ComponentClass::Find(name)) SetAttribute(panel, "class", name);
    return panel;
});

}  // namespace

void PrepareElement(Loading& loading, Value& element, bool isNew) {
    const bool hasOwnSize = Attribute(element, "size");
    if (isNew) ReadStyle(loading, element);
    ReadClass(loading, element);
    ReadPlace(loading, element, hasOwnSize);
}
