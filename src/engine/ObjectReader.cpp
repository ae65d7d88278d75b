#include "engine/ObjectReader.h"

#include <charconv>
#include <filesystem>
#include <set>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Error.h"
#include "engine/Hooks.h"
#include "engine/Layers.h"

namespace {

// Noted while static objects are made, so the lists must be made on first use.
std::vector<const ObjectFiles*>& FileKinds() {
    static std::vector<const ObjectFiles*> kinds;
    return kinds;
}
std::vector<const ShortElement*>& ShortElements() {
    static std::vector<const ShortElement*> elements;
    return elements;
}

const ObjectFiles* KindOf(std::string_view key) {
    for (const ObjectFiles* kind : FileKinds())
        if (key.starts_with(kind->start)) return kind;
    return nullptr;
}

const ShortElement* ShortElementOf(const Value& element) {
    for (const ShortElement* known : ShortElements())
        if (element.name == known->name) return known;
    return nullptr;
}

std::string Attribute(const Value& element, std::string_view name) {
    const Value* part = element.Part(name);
    return part && part->isAttribute ? part->text : "";
}

bool IsComponent(const Value& part) { return !part.isAttribute && ComponentClass::Find(part.name); }

// An object below another by its path.
Value* Below(Value& object, std::string_view path) {
    auto slash = path.find('/');
    for (Value& part : object.parts)
        if (part.name == "object" && Attribute(part, "name") == path.substr(0, slash))
            if (Value* found = slash == path.npos ? &part : Below(part, path.substr(slash + 1))) return found;
    return nullptr;
}

void NoteFile(Value& value, const char* file) {
    if (!value.file) value.file = file;
    for (Value& part : value.parts) NoteFile(part, file);
}

void Fill(Value& value, const std::string& mark, const std::string& text) {
    for (std::size_t at = 0; (at = value.text.find(mark, at)) != std::string::npos; at += text.size())
        value.text.replace(at, mark.size(), text);
    for (Value& part : value.parts) Fill(part, mark, text);
}

// Turns uses, repeats and short elements into plain objects with components.
class Expansion {
public:
    explicit Expansion(Loading& loading) : loading(loading) {}

    Value Object(const Value& element) {
        if (element.name == "use") return Use(element);
        if (++depth > 30) throw FormatError("the style of <" + element.name + "> holds itself");
        const Value plain = Plain(element, true);
        Value object{plain.name, "", plain.line, {}, plain.file};
        for (const Value& part : plain.parts) Add(object, part);
        --depth;
        return object;
    }

    void Add(Value& object, const Value& part) {
        if (part.isAttribute || IsComponent(part)) object.parts.push_back(part);
        else if (part.name == "repeat") for (const Value& copy : Copies(part)) Add(object, copy);
        else if (part.name == "object" || part.name == "use" || ShortElementOf(part)) object.parts.push_back(Object(part));
        else loading.Problem(part, "no component class or element " + part.name);
    }

private:
    Value Plain(Value element, bool isNew) {
        const ShortElement* known = ShortElementOf(element);
        if (!known) return element;
        if (known->prepare) known->prepare(loading, element, isNew);
        Value object{"object", "", element.line, {}, element.file};
        std::vector<const ComponentClass*> types;
        for (const Value& component : Names({"", known->components, element.line, {}})) {
            std::vector<Value> words = Words(component);
            types.push_back(ComponentClass::Find(words[0].text));
            if (!types.back()) throw KeyNotFoundError(std::string("<") + known->name + "> is short for an unknown " + words[0].text);
            Value& made = ComponentOf(object, words[0].text);
            for (const Value& setting : std::vector(words.begin() + 1, words.end()))
                SetAttribute(made, setting.text.substr(0, setting.text.find('=')), setting.text.substr(setting.text.find('=') + 1));
        }
        for (const Value& part : element.parts) {
            auto type = std::ranges::find_if(types, [&](auto* type) {
                return part.isAttribute && std::ranges::find(type->describe().fields, part.name, &Field::name) != type->describe().fields.end();
            });
            if (type != types.end()) SetAttribute(ComponentOf(object, (*type)->name), part.name, part.text);
            else object.parts.push_back(part);
        }
        return object;
    }

    Value Use(const Value& use);

    // What a file says about a template's object, in place of or beside what the template says.
    void Change(Value& object, const Value& change) {
        std::vector<std::string_view> changed;  // a second <Drop> changes the second Drop
        for (const Value& part : change.parts) {
            if (part.isAttribute) {
                if (part.name == "name" && Attribute(object, "name") != part.text && !object.Part("formerName"))
                    SetAttribute(object, "formerName", Attribute(object, "name"));
                if (part.name != "template") SetAttribute(object, part.name, part.text);
            } else if (IsComponent(part)) {
                auto nth = std::ranges::count(changed, part.name);
                changed.push_back(part.name);
                auto same = std::ranges::find_if(object.parts, [&](auto& other) { return other.name == part.name && nth-- == 0; });
                if (same == object.parts.end()) {  // an heir's class takes its base's place, and keeps what that says
                    auto& type = *ComponentClass::Find(part.name);
                    same = std::ranges::find_if(object.parts, [&](auto& other) {
                        return IsComponent(other) && type.IsHeirOf(*ComponentClass::Find(other.name));
                    });
                    if (same != object.parts.end()) same->name = part.name;
                }
                if (same == object.parts.end()) object.parts.push_back(part);
                else for (const Value& field : part.parts) Set(*same, field);
            } else if (part.name == "repeat") {
                Change(object, {"", "", part.line, Copies(part)});
            } else if (part.name == "add") {
                const std::string path = Attribute(part, "in");
                Value* place = path.empty() ? &object : Below(object, path);
                if (!place) loading.Problem(part, "the template has no " + path);
                else for (const Value& added : part.parts) if (!added.isAttribute) Add(*place, added);
            } else if (part.name == "object" || ShortElementOf(part)) {
                const Value plain = Plain(part, false);
                const std::string path = Attribute(plain, "name");
                if (Value* known = Below(object, path)) {
                    Value rest = plain;
                    std::erase_if(rest.parts, [](auto& other) { return other.isAttribute && other.name == "name"; });
                    Change(*known, rest);
                } else {
                    loading.Problem(part, "the template has no " + path + "; new objects belong into <add>");
                }
            } else {
                loading.Problem(part, part.name == "use" ? "new objects belong into <add>" : "no component class or element " + part.name);
            }
        }
    }

    static void Set(Value& component, const Value& field) {
        auto same = std::ranges::find(component.parts, field.name, &Value::name);
        if (same == component.parts.end()) component.parts.push_back(field);
        else *same = field;
    }

    std::vector<Value> Copies(const Value& repeat) {
        std::vector<std::string> texts;
        for (const Value& word : Words({"", Attribute(repeat, "each"), repeat.line, {}})) texts.push_back(word.text);
        int count = 0, from = 0;
        if (auto part = repeat.Part("count")) Read(loading, *part, count);
        if (auto part = repeat.Part("from")) Read(loading, *part, from);
        for (int i = from; i < from + std::min(count, 1000); ++i) texts.push_back(std::to_string(i));
        if (texts.empty()) loading.Problem(repeat, "repeat needs a count, or what to repeat for each");

        std::vector<Value> copies;
        for (const std::string& text : texts)
            for (const Value& part : repeat.parts) {
                if (part.isAttribute) continue;
                copies.push_back(part);
                Fill(copies.back(), "{" + Attribute(repeat, "as") + "}", text);
            }
        return copies;
    }

    Loading& loading;
    int depth = 0;  // of the element that is turned now
};

// A template's elements, read once however often it is used.
struct KnownTemplate {
    Value root;
    std::vector<std::string> problems;
    bool isOpen = true;  // being read: one that uses itself would never end
};
std::unordered_map<std::string, KnownTemplate>& KnownTemplates() {
    static std::unordered_map<std::string, KnownTemplate> known;
    static int readAt = 0;
    if (std::exchange(readAt, contentChanges) != contentChanges) known.clear();
    return known;
}

Value ReadRoot(Loading& loading, std::string_view key) {
    const std::string file = ObjectReader::FileOf(key);
    loading.file = "content/" + file;
    Value root = ReadXml(loading, ReadContent(file));
    if (const ObjectFiles* kind = KindOf(key)) root = kind->read(loading, root);
    if (root.name.empty()) return root;
    if (root.name != "object" && root.name != "use" && !ShortElementOf(root)) {
        loading.Problem(root, "a template is an <object>, not a <" + root.name + ">");
        return {};
    }
    if (Attribute(root, "name").empty()) SetAttribute(root, "name", std::string(key.substr(key.rfind('/') + 1)));  // not that of what it uses
    return Expansion(loading).Object(root);
}

Value Expansion::Use(const Value& use) {
    const std::string key = Attribute(use, "template");
    Value nothing{"object", "", use.line, {}, use.file};
    SetAttribute(nothing, "name", key);
    if (!ObjectReader::Exists(key)) {
        loading.Problem(use, "no template " + key + " (" + ObjectReader::FileOf(key) + ")");
        return nothing;
    }
    auto [entry, isNew] = KnownTemplates().try_emplace(key);
    KnownTemplate& known = entry->second;
    if (isNew) {
        Loading inner;
        known.root = ReadRoot(inner, key);
        known.problems = inner.problems;
        known.isOpen = false;
        static std::vector<std::unique_ptr<std::string>> files;  // that values point to
        NoteFile(known.root, files.emplace_back(std::make_unique<std::string>(inner.file))->c_str());
    }
    if (known.isOpen) {
        loading.Problem(use, key + " can't be a part of itself");
        return nothing;
    }
    for (const std::string& problem : known.problems)
        if (std::ranges::find(loading.problems, problem) == loading.problems.end()) loading.problems.push_back(problem);
    if (known.root.name.empty()) return nothing;
    Value object = known.root;
    Change(object, use);
    return object;
}

}  // namespace

ObjectFiles::ObjectFiles(const char* start, const char* folder, const char* ending, Value (*read)(Loading&, const Value&))
    : start(start), folder(folder), ending(ending), read(read) { FileKinds().push_back(this); }
ShortElement::ShortElement(const char* name, const char* components, void (*prepare)(Loading&, Value&, bool))
    : name(name), components(components), prepare(prepare) { ShortElements().push_back(this); }

void SetAttribute(Value& element, std::string_view name, std::string text) {
    auto part = std::ranges::find_if(element.parts, [&](auto& other) { return other.isAttribute && other.name == name; });
    if (part != element.parts.end()) part->text = std::move(text);
    else element.parts.push_back({std::string(name), std::move(text), element.line, {}, element.file, true});
}

Value& ComponentOf(Value& object, std::string_view type) {
    auto part = std::ranges::find_if(object.parts, [&](auto& other) { return !other.isAttribute && other.name == type; });
    if (part != object.parts.end()) return *part;
    return object.parts.emplace_back(Value{std::string(type), "", object.line, {}, object.file});
}

std::string ObjectReader::FileOf(std::string_view key) {
    const ObjectFiles* kind = KindOf(key);
    if (!kind) return "templates/" + std::string(key) + ".xml";
    return kind->folder + std::string(key.substr(std::string_view(kind->start).size())) + kind->ending;
}

bool ObjectReader::Exists(std::string_view key) { return !key.empty() && ContentExists(FileOf(key)); }

// ---- Objects ----

struct ObjectReader::Unread {  // until all objects exist and can be found
    const Value& value;
    Component& component;
};

Object& ObjectReader::Build(Loading& loading, const Value& value, Object* parent, int layer, std::vector<Unread>& unread) {
    Object& object = *new Object("Object");
    object.layer = layer;
    if (parent) object.parent = parent, parent->children.push_back(&object);

    for (const Value& part : value.parts) {
        if (!part.isAttribute) continue;
        if (part.name == "name") object.name = part.text;
        else if (part.name == "formerName") loading.formerNames[&object] = part.text;
        else if (part.name == "tag") {
            object.tag = part.text;
            if (!part.text.empty() && !Layers::HasTag(part.text)) loading.Problem(part, "no tag " + part.text);
        }
        else if (part.name == "at") Read(loading, part, object.localPosition);
        else if (part.name == "turn") Read(loading, part, object.localRotation);
        else if (part.name == "scale") Read(loading, part, object.localScale);
        else if (part.name == "active") Read(loading, part, object.isSwitchedOn);
        else if (part.name == "persistent") Read(loading, part, object.isPersistent);
        else if (part.name == "layer") {
            if (int number = Layers::Number(part.text); number >= 0) object.layer = number;
            else loading.Problem(part, "no layer " + part.text);
        } else loading.Problem(part, "an object has no " + part.name);
    }
    if (object.isPersistent && parent) loading.Problem(value, "only an object without a parent can be persistent");
    for (const Value& part : value.parts) {
        if (part.isAttribute) continue;
        if (part.name == "object") Build(loading, part, &object, object.layer, unread);
        else unread.push_back({part, object.Add(ComponentClass::Find(part.name))});
    }
    return object;
}

void ObjectReader::ReadAll(Loading& loading, const std::vector<Unread>& unread) {
    for (auto& [value, component] : unread) {
        loading.at = component.object;
        Value fields = value;
        if (auto part = std::ranges::find(fields.parts, "enabled", &Value::name); part != fields.parts.end()) {
            Read(loading, *part, component.isSwitchedOn);
            fields.parts.erase(part);
        }
        ReadFields(loading, fields, component.type->describe(), &component);
    }
    loading.at = nullptr;
}

Object* ObjectReader::ReadTemplate(Loading& loading, std::string_view key, const std::function<void(Object&)>& made) {
    const Value root = ReadRoot(loading, key);
    if (root.name.empty()) return nullptr;
    std::vector<Unread> unread;
    Object& object = Build(loading, root, nullptr, 0, unread);
    loading.objects.push_back(&object);
    made(object);
    ReadAll(loading, unread);
    return &object;
}

std::vector<Object*> ObjectReader::ReadScene(Loading& loading, std::string_view name) {
    const std::string file = "scenes/" + std::string(name) + ".xml";
    loading.file = "content/" + file;
    const Value scene = ReadXml(loading, ReadContent(file));
    Value all{"scene", "", 1, {}};
    Expansion expansion(loading);
    for (const Value& part : scene.parts) {
        if (IsComponent(part)) loading.Problem(part, "a component belongs into an object");
        else if (!part.isAttribute) expansion.Add(all, part);
    }
    std::vector<Unread> unread;
    std::vector<Object*> objects;
    for (const Value& root : all.parts) {
        objects.push_back(&Build(loading, root, nullptr, 0, unread));
        loading.objects.push_back(objects.back());
    }
    ReadAll(loading, unread);
    return objects;
}

std::vector<std::string> ObjectReader::CheckAll() {
    std::map<std::string, std::vector<std::string>> problemsOf;  // by key
    auto check = [&](const std::string& folder, std::string_view ending, const std::string& start, auto read) {
        const std::filesystem::path top = ContentPath(folder);
        if (!std::filesystem::exists(top)) return;
        for (auto& file : std::filesystem::recursive_directory_iterator(top)) {
            if (file.path().extension() != ending) continue;
            const std::string key = start + file.path().lexically_relative(top).replace_extension().string();
            Loading loading;
            try {
                read(loading, key);
            } catch (const std::exception& error) {
                loading.Problem({}, error.what());
            }
            for (auto& root : loading.objects) Hooks::Discard(*root);
            problemsOf[key] = loading.problems;
        }
    };
    auto readTemplate = [](Loading& loading, const std::string& key) { ReadTemplate(loading, key, [](Object&) {}); };
    check("templates/", ".xml", "", readTemplate);
    for (const ObjectFiles* kind : FileKinds()) check(kind->folder, kind->ending, kind->start, readTemplate);
    check("scenes/", ".xml", "", &ReadScene);

    std::set<std::string> problems;  // a template's mistakes are told by all who use it
    for (auto& [key, found] : problemsOf)
        for (const std::string& problem : found)
            // What a template leaves open, those who use it can fill in; if not, they tell.
            if (!KnownTemplates().contains(key) || problem.find(" needs ") == problem.npos) problems.insert(problem);
    return {problems.begin(), problems.end()};
}

// ---- References ----

static Ref<Object> Below(const Object& object, std::string_view path) {
    auto slash = path.find('/');
    if (object.name == path.substr(0, slash)) {
        if (slash == path.npos) return const_cast<Object*>(&object);
        if (auto found = object.Child(path.substr(slash + 1))) return found;
    }
    for (Object* child : object.Children())
        if (auto found = Below(*child, path)) return found;
    return nullptr;
}

Ref<Object> Loading::Find(std::string_view name) const {
    if (name == ".") return const_cast<Object*>(at);
    for (const Object* object = at; object; object = object->Parent()) {
        if (auto found = Below(*object, name)) return found;
        auto slash = name.find('/');
        if (auto former = formerNames.find(object); former != formerNames.end() && former->second == name.substr(0, slash))
            if (auto found = slash == name.npos ? const_cast<Object*>(object) : object->Child(name.substr(slash + 1))) return found;
    }
    for (auto& object : objects)
        if (auto found = Below(*object, name)) return found;
    return Assets::Exists(name) ? &Assets::Template(name) : nullptr;
}

bool Loading::HasBelow(std::string_view name) const {
    return at && std::ranges::any_of(at->Children(), [&](Object* child) { return bool(Below(*child, name)); });
}

std::vector<Ref<Object>> Loading::FindAll(std::string_view path) const {
    std::vector<Ref<Object>> found;
    if (!path.ends_with('*')) {
        if (auto object = Find(path)) found.push_back(object);
        return found;
    }
    auto slash = path.rfind('/');
    std::string_view start = path.substr(slash == path.npos ? 0 : slash + 1);
    start.remove_suffix(1);
    if (Ref<Object> parent = slash == path.npos ? const_cast<Object*>(at) : Find(path.substr(0, slash)))
        for (Object* child : parent->Children())
            if (child->name.starts_with(start)) found.push_back(child);
    return found;
}

void Loading::Problem(const Value& value, const std::string& problem) {
    std::string text = (value.file ? value.file : file) + ":" + std::to_string(value.line) + ": " + problem;
    if (std::ranges::find(problems, text) == problems.end()) problems.push_back(std::move(text));
}

void ReportMissing(Loading& loading, const Value& value, const Ref<Object>& found) {
    loading.Problem(value, (found ? "has no component of the right class: " : "no such object: ") + value.text);
}
