#include "engine/Asset.h"

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/Log.h"
#include "engine/ObjectReader.h"

namespace {

struct Entry {
    Ref<Object> root;
    int handles = 0;
};
// Never destroyed, since a handle can live until the process ends.
auto& entries = *new std::unordered_map<std::string, Entry>;
auto& kept = *new std::unordered_map<std::string, AssetHandle>;  // for the whole session

const AtStart reset(AtStart::ResetStatics, [] {
    static int readAt = 0;
    if (std::exchange(readAt, contentChanges) != contentChanges) kept.clear();
});

Entry& EntryOf(const std::string& key) {
    if (auto known = entries.find(key); known != entries.end() && known->second.root) return known->second;
    if (!Assets::Exists(key)) throw KeyNotFoundError("no template " + key + " (" + ObjectReader::FileOf(key) + ")");
    Loading loading;
    // Other templates may refer to this one, and it to them: it can be found before its fields are read.
    Object* root = ObjectReader::ReadTemplate(loading, key, [&](Object& made) { entries[key].root = &made; });
    if (!root) throw FormatError(loading.problems.empty() ? "nothing in " + loading.file : loading.problems.front());
    for (const std::string& problem : loading.problems) Log::Error(problem);
    return entries[key];
}

}  // namespace

struct AssetHandle::State {
    explicit State(std::string name) : key(std::move(name)) { ++EntryOf(key).handles; }
    State(const State&) = delete;
    ~State() { Release(); }

    void Release() {
        if (std::exchange(isReleased, true)) return;
        auto entry = entries.find(key);
        if (--entry->second.handles > 0) return;
        Hooks::Discard(*entry->second.root);
        entries.erase(entry);
    }

    std::string key;
    bool isReleased = false;
};

Ref<Object> AssetHandle::Template() const { return IsReleased() ? nullptr : entries[state->key].root; }
void AssetHandle::Release() { if (state) state->Release(); }
bool AssetHandle::IsReleased() const { return !state || state->isReleased; }

AssetHandle Assets::Load(std::string_view key) { return {std::make_shared<AssetHandle::State>(std::string(key))}; }

Task<AssetHandle> Assets::LoadAsync(std::string key) {
    co_await NextTurn;
    co_return Load(key);
}

bool Assets::Exists(std::string_view key) { return ObjectReader::Exists(key); }

Object& Assets::Template(std::string_view key) {
    auto known = kept.find(std::string(key));
    if (known == kept.end()) known = kept.emplace(key, Load(key)).first;
    return *known->second.Template();
}
