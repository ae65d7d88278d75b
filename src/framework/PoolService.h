#pragma once

#include <memory>
#include <unordered_map>

#include "engine/Component.h"
#include "framework/PoolSettings.h"

ENUM(PoolReturnStatus, Rejected, Pending, Completed);

// A part of a pooled copy that must be made new for each use.
class IPooledObject {
public:
    virtual void OnRent() {}    // after the copy became active, first to last
    virtual void OnReturn() {}  // before it is hidden, last to first
protected:
    ~IPooledObject() = default;
};

struct PoolStatistics {
    std::string TemplateName;
    int Active = 0, Inactive = 0, PeakActive = 0, Created = 0, Destroyed = 0, ExpansionCount = 0;
};

struct LocalPlace {
    Vec2 position;
    float rotation = 0;
    Vec2 scale{1, 1};
};

class InstanceMetadata;

// Keeps copies of templates for use again. A copy is rented, then activated, and comes back with Despawn: at once when
// it is active, else a frame later, unless it was switched on again by then.
class PoolService : public Component {
public:
    void Initialize(std::shared_ptr<const PoolRuntimeSettings> newSettings) { settings = std::move(newSettings); }

    void Configure(Object& original, const PoolPolicy& policy);
    void Prewarm(Object& original, int count);

    // None when the pool may not grow.
    Ref<Object> Spawn(Object* original, Vec2 position, float rotation = 0, Object* parent = nullptr);
    Ref<Object> SpawnLocal(Object* original, const LocalPlace& place, Object* parent);
    Ref<Object> RentLocalInactive(Object* original, const LocalPlace& place, Object* parent);
    void ActivateRented(Object& instance);
    template <class T>
    Ref<T> Spawn(T* original, Vec2 position, float rotation = 0, Object* parent = nullptr) {
        if (!original) throw ArgumentNullError("template");
        auto copy = Spawn(&original->ThisObject(), position, rotation, parent);
        return copy ? copy->template Find<T>() : nullptr;
    }

    void Despawn(Ref<Object> instance) { TryDespawn(instance); }
    bool TryDespawn(Ref<Object> instance);  // whether this call began the return
    PoolReturnStatus TryDespawnWithStatus(Ref<Object> instance);
    PoolReturnStatus GetReturnStatus(Ref<Object> instance) const;
    bool Owns(Ref<Object> instance) const;
    int Rental(const Ref<Object>& instance) const;  // another number each time it is lent; 0: it is idle, or on its way back

    void Release(Object& original, bool destroyActive);
    const std::vector<PoolStatistics>& GetStatistics();  // sorted by name
    void Trim(bool destroyActive);

    void OnDestroyed() override;

private:
    friend class InstanceMetadata;
    struct Bucket;
    struct Answer { PoolReturnStatus status; bool accepted = false; };

    Bucket& BucketOf(Object* original);
    Object& Create(Bucket& bucket);
    Ref<Object> Rent(Object* original);
    Ref<InstanceMetadata> Tracked(const Ref<Object>& instance) const;
    Answer Return(const Ref<Object>& instance);
    Routine ReturnNextFrame(Ref<Object> instance, Ref<InstanceMetadata> metadata);
    void CompleteReturn(Object& instance, InstanceMetadata& metadata);
    void Discard(Object& instance, InstanceMetadata& metadata);
    void DestroyInactive(Bucket& bucket, int retained);
    void DestroyActive(Bucket& bucket);
    void Forget(InstanceMetadata& metadata);  // its copy was destroyed by someone else

    std::shared_ptr<const PoolRuntimeSettings> settings;
    std::unordered_map<std::uint64_t, std::shared_ptr<Bucket>> buckets;  // by template
    std::unordered_map<std::uint64_t, Ref<InstanceMetadata>> instances;  // by copy
    std::vector<PoolStatistics> statistics;
    Ref<Object> poolRoot;
    int rentals = 0;
    bool isDestroying = false;
};
