/*
 * Lends out copies of template objects and takes them back, with one bucket for each template and
 * one metadata component on each copy. Renting moves a copy from the idle list to the active one,
 * activation runs its OnRent hooks, and a return runs OnReturn, then hides the copy below the
 * bucket's root or destroys it. The map of instances decides what belongs to the pool: a copy
 * erased from it is no longer the pool's. Hooks can call back into the pool, so flags and lists
 * are updated before they run, and copies are looked up again afterwards.
 */
#include "framework/PoolService.h"

#include <algorithm>

COMPONENT(PoolService);

// Shared by the map and by the metadata of its copies, so its lists stay valid for a copy even
// after the map entry is erased.
struct PoolService::Bucket {
    Ref<Object> original;
    std::string name;  // the template can be gone before its copies are
    PoolPolicy policy;
    Ref<Object> root;  // idle copies hang below it, hidden
    std::vector<Ref<Object>> inactive;  // the first goes out first; a deque would allocate on and on
    std::vector<Ref<Object>> active;
    int peakActive = 0, created = 0, destroyed = 0, expansions = 0;
};

// What the pool notes on each of its copies.
class InstanceMetadata : public Component {
public:
    // Also runs for copies that the pool destroys itself, but Discard has erased those from the
    // map by then, and Forget leaves them alone.
    void OnDestroyed() override { if (service) service->Forget(*this); }

    Ref<PoolService> service;
    std::shared_ptr<PoolService::Bucket> bucket;
    std::vector<Ref<IPooledObject>> callbacks;
    bool isRented = false, isActivated = false, isReturnPending = false;
    // Comes from one counter for the whole service that starts at 1, so a number noted at one loan
    // never matches a later loan of the same copy while the counter climbs.
    int rental = 0;

    void Call(void (IPooledObject::*hook)(), bool backwards) {
        // A local list, so that reversing it leaves the stored order alone.
        auto called = callbacks;
        if (backwards) std::ranges::reverse(called);
        for (auto& callback : called) {
            // Caught for each callback, so one hook that throws is logged and the others still
            // run.
            try {
                if (callback) ((*callback).*hook)();
            } catch (...) {
                LogException(ThisObject().name);
            }
        }
    }
};
COMPONENT(InstanceMetadata);

PoolService::Bucket& PoolService::BucketOf(Object* original) {
    if (!original) throw ArgumentNullError("template");
    // Makes an empty entry for an unknown id. The name is a reference into the map, so the
    // assignment below fills that entry.
    auto& bucket = buckets[original->Id()];
    if (bucket) return *bucket;
    bucket = std::make_shared<Bucket>();
    bucket->original = original;
    bucket->name = original->name;
    bucket->policy = PoolRuntimeSettings::ResolvePolicy(settings.get(), PoolCategory::Default);
    if (!poolRoot) poolRoot = &Object::Make("PelkorPoolRoot", &ThisObject());
    bucket->root = &Object::Make("Pool_" + original->name, &*poolRoot);
    bucket->root->SetActive(false);
    return *bucket;
}

// Registers the new copy but puts it in neither list: Prewarm files it as idle, Rent as active.
Object& PoolService::Create(Bucket& bucket) {
    Object& copy = bucket.original->CopyInactive(&*bucket.root);
    auto& metadata = copy.Add<InstanceMetadata>();
    metadata.service = this;
    metadata.bucket = buckets.at(bucket.original.Id());
    // Gathered once, so a part added to the copy later gets no hooks.
    metadata.callbacks = copy.AllBelow<IPooledObject>();
    instances[copy.Id()] = &metadata;
    ++bucket.created;
    return copy;
}

void PoolService::Configure(Object& original, const PoolPolicy& policy) {
    Bucket& bucket = BucketOf(&original);
    bucket.policy = policy.Sanitized();
    // Shrinks before it fills up. With 10 idle copies, a maximum of 4 and an initial capacity of
    // 6, six are destroyed; the two then asked for find no room, and 4 remain.
    DestroyInactive(bucket, bucket.policy.MaximumRetained);
    Prewarm(original, bucket.policy.InitialCapacity - static_cast<int>(bucket.inactive.size()));
}

void PoolService::Prewarm(Object& original, int count) {
    if (count < 1) return;
    Bucket& bucket = BucketOf(&original);
    // The maximum limits the request: with 30 idle of 32, asking for 5 makes 2.
    int room = std::max(0, bucket.policy.MaximumRetained - static_cast<int>(bucket.inactive.size()));
    for (int i = std::min(count, room); i > 0; --i) bucket.inactive.push_back(&Create(bucket));
}

// ---- Renting ----

Ref<Object> PoolService::Rent(Object* original) {
    Bucket& bucket = BucketOf(original);
    Ref<Object> copy;
    // Goes on past idle references that have become empty, until it finds a live copy or the list
    // runs out.
    while (!copy && !bucket.inactive.empty()) {
        copy = bucket.inactive.front();
        bucket.inactive.erase(bucket.inactive.begin());
    }
    if (!copy) {
        // Refuses only while a copy is out, so a pool that may not grow still makes its first one
        // when nothing was prepared.
        if (!bucket.policy.AllowExpansion && !bucket.active.empty()) return nullptr;
        copy = &Create(bucket);
        // With an expansion size of 4, one copy is lent now and up to 3 wait idle. The counter
        // below goes up by one for the whole step, not for each copy.
        Prewarm(*original, bucket.policy.ExpansionSize - 1);
        ++bucket.expansions;
    }
    auto& metadata = *instances.at(copy.Id());
    metadata.isRented = true;
    metadata.rental = ++rentals;
    metadata.isActivated = metadata.isReturnPending = false;
    bucket.active.push_back(copy);
    bucket.peakActive = std::max(bucket.peakActive, static_cast<int>(bucket.active.size()));
    return copy;
}

Ref<Object> PoolService::RentLocalInactive(Object* original, const LocalPlace& place, Object* parent) {
    Ref<Object> copy = Rent(original);
    if (!copy) return nullptr;
    // The parent comes first, because the local values below are relative to it.
    copy->SetParent(parent, Object::Keep::Local);
    copy->LocalPosition(place.position);
    copy->LocalRotation(place.rotation);
    copy->LocalScale(place.scale);
    return copy;
}

Ref<Object> PoolService::SpawnLocal(Object* original, const LocalPlace& place, Object* parent) {
    Ref<Object> copy = RentLocalInactive(original, place, parent);
    if (copy) ActivateRented(*copy);
    return copy;
}

Ref<Object> PoolService::Spawn(Object* original, Vec2 position, float rotation, Object* parent) {
    Ref<Object> copy = Rent(original);
    if (!copy) return nullptr;
    copy->SetParent(parent, Object::Keep::Local);
    copy->Position(position);
    copy->Rotation(rotation);
    // Comes last, so that OnRent finds the copy already in its place.
    ActivateRented(*copy);
    return copy;
}

void PoolService::ActivateRented(Object& instance) {
    Ref<InstanceMetadata> metadata = Tracked(&instance);
    // Ignores strangers, idle copies and those on their way back. A second call does nothing
    // either, so OnRent runs once for each loan.
    if (!metadata || !metadata->isRented || metadata->isActivated || metadata->isReturnPending) return;
    metadata->isActivated = true;
    instance.SetActive(true);
    metadata->Call(&IPooledObject::OnRent, false);
}

// ---- Coming back ----

Ref<InstanceMetadata> PoolService::Tracked(const Ref<Object>& instance) const {
    auto found = instance ? instances.find(instance.Id()) : instances.end();
    return found == instances.end() ? nullptr : found->second;
}

bool PoolService::Owns(Ref<Object> instance) const { return bool(Tracked(instance)); }
int PoolService::Rental(const Ref<Object>& instance) const {
    const auto metadata = Tracked(instance);
    return metadata && metadata->isRented && !metadata->isReturnPending ? metadata->rental : 0;
}
bool PoolService::TryDespawn(Ref<Object> instance) { return Return(instance).accepted; }
PoolReturnStatus PoolService::TryDespawnWithStatus(Ref<Object> instance) { return Return(instance).status; }

PoolReturnStatus PoolService::GetReturnStatus(Ref<Object> instance) const {
    auto metadata = Tracked(instance);
    if (!metadata) return PoolReturnStatus::Rejected;
    if (metadata->isReturnPending) return PoolReturnStatus::Pending;
    // A copy that is still lent answers Rejected, just like an unknown object; Completed means
    // that it lies idle.
    return metadata->isRented ? PoolReturnStatus::Rejected : PoolReturnStatus::Completed;
}

PoolService::Answer PoolService::Return(const Ref<Object>& instance) {
    auto metadata = Tracked(instance);
    if (!metadata) return {PoolReturnStatus::Rejected};
    // Here and in the two answers around it accepted stays false, so a repeated despawn learns the
    // status but does not count as the call that began the return.
    if (metadata->isReturnPending) return {PoolReturnStatus::Pending};
    if (!metadata->isRented) return {PoolReturnStatus::Completed};
    // An inactive copy waits a frame, but only while the service itself is active; otherwise the
    // return completes at once.
    if (!metadata->IsActiveAndEnabled() && IsActiveAndEnabled()) {
        // Set before the wait, so that a second despawn gets Pending and starts no second routine.
        metadata->isReturnPending = true;
        Start(ReturnNextFrame(instance, metadata));
        return {PoolReturnStatus::Pending, true};
    }
    CompleteReturn(*instance, *metadata);
    return {PoolReturnStatus::Completed, true};
}

Routine PoolService::ReturnNextFrame(Ref<Object> instance, Ref<InstanceMetadata> metadata) {
    co_await NextFrame;
    // The copy may have been destroyed or dropped from the pool during the wait.
    if (!instance || Tracked(instance) != metadata) co_return;
    metadata->isReturnPending = false;
    // A copy that was switched on again stays rented, under the same rental number.
    if (metadata->isRented && !metadata->IsActiveAndEnabled()) CompleteReturn(*instance, *metadata);
}

void PoolService::CompleteReturn(Object& instance, InstanceMetadata& metadata) {
    Bucket& bucket = *metadata.bucket;
    metadata.isRented = metadata.isReturnPending = false;
    std::erase(bucket.active, Ref(&instance));
    // A copy that was rented but never activated had no OnRent, so it gets no OnReturn. The flag
    // drops before the hooks run, so they cannot set them off again.
    if (std::exchange(metadata.isActivated, false)) metadata.Call(&IPooledObject::OnReturn, true);

    // Counted after the hooks, which may have rented or returned other copies of this template.
    bool hasRoom = static_cast<int>(bucket.inactive.size()) < bucket.policy.MaximumRetained && bucket.root;
    if (Tracked(&instance) && hasRoom) {
        instance.SetActive(false);
        // Looked up again, since a copy that left the pool while it was switched off must not be
        // filed as idle.
        if (!Tracked(&instance)) return;
        instance.SetParent(&*bucket.root, Object::Keep::Local);
        bucket.inactive.push_back(&instance);
    } else {
        Discard(instance, metadata);
    }
}

void PoolService::Discard(Object& instance, InstanceMetadata& metadata) {
    // Erasing comes first and acts as the guard: a second call stops here, and Forget finds no
    // entry when the destruction reaches it, so the copy is counted once.
    if (!instances.erase(instance.Id())) return;
    std::erase(metadata.bucket->active, Ref(&instance));
    ++metadata.bucket->destroyed;
    instance.Destroy();
}

void PoolService::Forget(InstanceMetadata& metadata) {
    Object& copy = metadata.ThisObject();
    // While the service is being destroyed, Trim does the bookkeeping alone.
    if (isDestroying || !instances.erase(copy.Id())) return;
    Bucket& bucket = *metadata.bucket;
    std::erase(bucket.active, Ref(&copy));
    // Sweeps out idle references that have become empty as well.
    std::erase_if(bucket.inactive, [&](auto& idle) { return !idle || idle == Ref(&copy); });
    ++bucket.destroyed;
}

// ---- Emptying. The hooks of what goes may rent again, but not without end. ----

constexpr int mostRounds = 10;

void PoolService::DestroyInactive(Bucket& bucket, int retained) {
    // A negative limit counts as 0. The oldest idle copies go first, and each leaves the list
    // before it is destroyed.
    while (static_cast<int>(bucket.inactive.size()) > std::max(0, retained)) {
        Ref<Object> copy = bucket.inactive.front();
        bucket.inactive.erase(bucket.inactive.begin());
        if (copy) Discard(*copy, *instances.at(copy.Id()));
    }
}

void PoolService::DestroyActive(Bucket& bucket) {
    // Each round takes the whole list out before it runs hooks, so a copy rented by a hook lands
    // in a fresh list and waits for the next round.
    for (int round = 0; round < mostRounds && !bucket.active.empty(); ++round)
        for (Ref<Object> copy : std::exchange(bucket.active, {})) {
            auto metadata = Tracked(copy);
            if (!metadata) continue;
            metadata->isRented = metadata->isReturnPending = false;
            if (std::exchange(metadata->isActivated, false)) metadata->Call(&IPooledObject::OnReturn, true);
            if (copy) Discard(*copy, *metadata);
        }
}

void PoolService::Release(Object& original, bool destroyActive) {
    auto found = buckets.find(original.Id());
    if (found == buckets.end()) return;
    auto bucket = found->second;
    DestroyInactive(*bucket, 0);
    if (destroyActive) DestroyActive(*bucket);
    // With copies still out the bucket stays, so that they have somewhere to return to.
    if (!bucket->active.empty()) return;
    // Erased by id, because hooks may have changed the map since the lookup and made the iterator
    // invalid.
    buckets.erase(original.Id());
    if (bucket->root) bucket->root->Destroy();
}

const std::vector<PoolStatistics>& PoolService::GetStatistics() {
    // The same vector is refilled at each call, so copy the result to compare two readings.
    statistics.clear();
    for (auto& [id, bucket] : buckets)
        statistics.push_back({bucket->name, static_cast<int>(bucket->active.size()), static_cast<int>(bucket->inactive.size()),
                              bucket->peakActive, bucket->created, bucket->destroyed, bucket->expansions});
    std::ranges::sort(statistics, {}, &PoolStatistics::TemplateName);
    return statistics;
}

void PoolService::Trim(bool destroyActive) {
    for (int round = 0; round < (destroyActive ? mostRounds : 1) && !buckets.empty(); ++round) {
        // A copy of the map, because hooks can add buckets and the loop below erases them. Buckets
        // added meanwhile get their turn in the next round, if there is one.
        const auto trimmed = buckets;
        for (auto& [id, bucket] : trimmed) DestroyInactive(*bucket, 0);
        for (auto& [id, bucket] : trimmed) {
            if (destroyActive) DestroyActive(*bucket);
            if (!destroyActive && (bucket->original || !bucket->active.empty())) continue;  // one without a template serves nobody
            if (bucket->root) bucket->root->Destroy();
            buckets.erase(id);
        }
    }
}

void PoolService::OnDestroyed() {
    // Must be set before Trim, whose destroyed copies would otherwise reach the bookkeeping in
    // Forget.
    isDestroying = true;
    Trim(true);
    if (poolRoot) poolRoot->Destroy();
}
