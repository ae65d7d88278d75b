/*
 * Turns text into asset and map ids and loads assets by them, at once or as a task. Both ways end
 * in Note, which stores the handle with its id so that GetReferenceCount can tell how many are
 * still held. Released handles leave that list when the next one is noted.
 */
#include "framework/AssetProvider.h"

#include <algorithm>

static std::string NotBlank(std::string_view value, const char* problem) {
    if (value.find_first_not_of(" \t\r\n") == value.npos) throw ArgumentError("value", problem);
    return std::string(value);
}

// Backslashes become slashes, so "Map\Hall_2" and "Map/Hall_2" are one id, as the comparison in
// GetReferenceCount needs.
AssetId::AssetId(std::string_view value) : Value(NotBlank(value, "Asset id cannot be empty.")) {
    std::ranges::replace(Value, '\\', '/');
}
MapId::MapId(std::string_view value) : Value(NotBlank(value, "Map id cannot be empty.")) {}

AssetHandle CatalogAssetProvider::Note(const AssetId& id, AssetHandle handle) {
    std::erase_if(handles, [](auto& known) { return known.second.IsReleased(); });
    handles.emplace_back(id.Value, handle);
    return handle;
}

Task<AssetHandle> CatalogAssetProvider::LoadAsync(AssetId id, CancellationToken token) {
    token.ThrowIfCancelled();
    AssetHandle handle = co_await Assets::LoadAsync(id.Value);
    // Cancellation may have come during the load; the handle is then released here, as no caller
    // will receive it.
    if (token.IsCancelled()) {
        handle.Release();
        throw CancelledError();
    }
    co_return Note(id, handle);
}

int CatalogAssetProvider::GetReferenceCount(const AssetId& id) const {
    return static_cast<int>(std::ranges::count_if(handles, [&](auto& known) {
        return known.first == id.Value && !known.second.IsReleased();
    }));
}

// A released template is freed at once, so there is nothing to look for.
Task<> CatalogAssetProvider::ReleaseUnusedAsync(CancellationToken token) {
    token.ThrowIfCancelled();
    co_return;
}

AssetHandle ResourcesAssetProvider::Load(const AssetId& id) { return Note(id, Assets::Load(id.Value)); }
