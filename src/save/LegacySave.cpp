#include "save/LegacySave.h"

#include <variant>

#include "engine/Error.h"

namespace {

enum Record : unsigned char {
    Header, ClassAgain, SystemClassUntyped, ClassUntyped, SystemClass, Class, Text, Array, Primitive, Reference, Null, End, Library
};
enum Form : unsigned char { PrimitiveForm, TextForm, ObjectForm, SystemClassForm, ClassForm };

constexpr std::string_view saveTypes[] = {"UserData", "SaveData"}, wrappedText = "WrappedText";
constexpr std::string_view allowedTypes[] = {saveTypes[0], saveTypes[1], wrappedText, "System.String", "System.Char[]", "System.Byte[]"};
constexpr std::size_t mostObjects = 10'000, mostMembers = 1'000;
constexpr int deepest = 4;

struct Layout {
    std::string type;
    std::vector<std::string> names = {};
    std::vector<Form> forms = {};
};
struct Missing {};
struct To { std::int32_t id; };
using Value = std::variant<Missing, std::string, To>;
struct Object {
    std::shared_ptr<const Layout> layout;
    std::vector<Value> values;
};

// Every length, count and depth is checked, and a name in it makes nothing: it is only compared.
class Reader {
public:
    explicit Reader(std::string_view bytes) : rest(bytes) {}

    SaveRecord Read() {
        if (Byte() != Header) throw FormatError("Legacy cloud payload has an invalid header.");
        const std::int32_t root = Number();
        for (int i = 0; i < 3; ++i) Number();  // another header and the form's version
        while (Next(0)) {}
        const auto save = objects.find(root);
        if (save == objects.end()) throw FormatError("Unexpected legacy deserialized type: null");
        const Layout& layout = *save->second.layout;
        if (std::ranges::find(saveTypes, layout.type) == std::end(saveTypes))
            throw FormatError("Unexpected legacy deserialized type: " + layout.type);
        SaveRecord record;
        for (std::size_t i = 0; i < layout.names.size(); ++i)
            if (auto text = TextOf(save->second.values[i])) record[layout.names[i]] = *text;
        if (layout.type == "UserData") record.erase("SaveVersion");
        return record;
    }

private:
    std::string_view Take(std::size_t count) {
        if (count > rest.size()) throw FormatError("Legacy cloud payload is cut off.");
        const std::string_view taken = rest.substr(0, count);
        rest.remove_prefix(count);
        return taken;
    }
    unsigned char Byte() { return static_cast<unsigned char>(Take(1)[0]); }
    std::int32_t Number() {
        std::uint32_t number = 0;
        for (unsigned shift = 0; shift < 32; shift += 8) number |= std::uint32_t{Byte()} << shift;
        return static_cast<std::int32_t>(number);
    }
    std::string String() {
        std::size_t length = 0;
        for (unsigned shift = 0;; shift += 7) {
            const unsigned char part = Byte();
            if (shift > 21) throw FormatError("Legacy cloud payload has a text that is too long.");
            length |= std::size_t{part & 127u} << shift;
            if (part < 128) return std::string(Take(length));
        }
    }
    std::string Type() {
        std::string name = String();
        if (name.empty()) throw FormatError("Legacy cloud type name is empty.");
        if (std::ranges::find(allowedTypes, name) == std::end(allowedTypes)) throw FormatError("Legacy cloud type '" + name + "' is not allowed.");
        return name;
    }

    // A record that stands by itself or as a member's value; none at the end.
    std::optional<Value> Next(int depth) {
        if (depth > deepest) throw FormatError("Legacy cloud payload is nested too deeply.");
        unsigned char record;
        while ((record = Byte()) == Library) Number(), String();
        switch (record) {
        case Class:
        case SystemClass: {
            const std::int32_t id = Number();
            auto layout = std::make_shared<Layout>(ReadLayout());
            if (record == Class) Number();
            return Members(id, std::move(layout), depth);
        }
        case ClassAgain: {
            const std::int32_t id = Number();
            const auto like = layouts.find(Number());
            if (like == layouts.end()) throw FormatError("Legacy cloud payload refers to a class that it lacks.");
            return Members(id, like->second, depth);
        }
        case Text: {
            const std::int32_t id = Number();
            Room();
            return texts[id] = String();
        }
        case Reference: return To{Number()};
        case Null: return Missing{};
        case End: return std::nullopt;
        default: throw FormatError("Legacy cloud payload has an unsupported record " + std::to_string(record) + ".");
        }
    }

    Layout ReadLayout() {
        Layout layout{.type = Type()};
        const std::int32_t count = Number();
        if (count < 0 || static_cast<std::size_t>(count) > mostMembers) throw FormatError("Legacy cloud payload has too many fields.");
        for (std::int32_t i = 0; i < count; ++i) layout.names.push_back(String());
        for (std::int32_t i = 0; i < count; ++i) layout.forms.push_back(Form{Byte()});
        for (Form form : layout.forms) {
            if (form == SystemClassForm || form == ClassForm) Type();
            if (form == ClassForm) Number();
            if (form == PrimitiveForm || form > ClassForm) throw FormatError("Legacy cloud payload has a field that is no text.");
        }
        return layout;
    }

    Value Members(std::int32_t id, std::shared_ptr<const Layout> layout, int depth) {
        Room();
        layouts[id] = layout;
        std::vector<Value> values;
        while (values.size() < layout->names.size()) {
            auto value = Next(depth + 1);
            if (!value) throw FormatError("Legacy cloud payload is cut off.");
            values.push_back(std::move(*value));
        }
        objects[id] = {std::move(layout), std::move(values)};
        return To{id};
    }

    void Room() const {
        if (objects.size() + texts.size() >= mostObjects) throw FormatError("Legacy cloud payload has too many objects.");
    }

    std::optional<std::string> Plain(const Value& value) const {
        if (auto text = std::get_if<std::string>(&value)) return *text;
        auto to = std::get_if<To>(&value);
        const auto text = to ? texts.find(to->id) : texts.end();
        return text == texts.end() ? std::nullopt : std::optional(text->second);
    }

    // That of a wrapped one is its first text.
    std::optional<std::string> TextOf(const Value& value) const {
        auto to = std::get_if<To>(&value);
        const auto object = to ? objects.find(to->id) : objects.end();
        if (object == objects.end()) return Plain(value);
        if (object->second.layout->type == wrappedText)
            for (const Value& inner : object->second.values)
                if (auto text = Plain(inner)) return text;
        return std::nullopt;
    }

    std::string_view rest;
    std::map<std::int32_t, std::string> texts;
    std::map<std::int32_t, Object> objects;
    std::map<std::int32_t, std::shared_ptr<const Layout>> layouts;
};

}  // namespace

bool HasBinaryFormatterHeader(std::string_view bytes) { return bytes.starts_with(std::string_view("\0\1\0\0", 4)); }

SaveRecord ReadLegacySave(std::string_view bytes) { return Reader(bytes).Read(); }
