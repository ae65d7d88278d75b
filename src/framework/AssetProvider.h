#pragma once

#include "engine/Asset.h"
#include "engine/Cancellation.h"

// Where an asset is found, with forward slashes.
struct AssetId {
    explicit AssetId(std::string_view value);
    bool operator==(const AssetId&) const = default;
    std::string Value;
};

// The name of a room template, "Hall_2".
struct MapId {
    explicit MapId(std::string_view value);
    ::AssetId AssetId() const { return ::AssetId("Map/" + Value); }
    bool operator==(const MapId&) const = default;
    std::string Value;
};

class IAssetProvider {
public:
    virtual ~IAssetProvider() = default;
    virtual Task<AssetHandle> LoadAsync(AssetId id, CancellationToken token = {}) = 0;
    virtual int GetReferenceCount(const AssetId& id) const = 0;  // handles that were not released yet
    virtual Task<> ReleaseUnusedAsync(CancellationToken token = {}) = 0;
};

class ILegacySynchronousAssetProvider {
public:
    virtual ~ILegacySynchronousAssetProvider() = default;
    virtual AssetHandle Load(const AssetId& id) = 0;
};

// Loads beside the game, never within a call.
class CatalogAssetProvider : public IAssetProvider, public std::enable_shared_from_this<CatalogAssetProvider> {
public:
    Task<AssetHandle> LoadAsync(AssetId id, CancellationToken token = {}) override;
    int GetReferenceCount(const AssetId& id) const override;
    Task<> ReleaseUnusedAsync(CancellationToken token = {}) override;

protected:
    AssetHandle Note(const AssetId& id, AssetHandle handle);

private:
    std::vector<std::pair<std::string, AssetHandle>> handles;
};

// Can load at once, too.
class ResourcesAssetProvider : public CatalogAssetProvider, public ILegacySynchronousAssetProvider {
public:
    AssetHandle Load(const AssetId& id) override;
};
