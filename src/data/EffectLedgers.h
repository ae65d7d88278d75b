#pragma once

#include "engine/Enum.h"
#include "engine/Error.h"

// Three accounts with one entry for each key, which an enumeration gives. Their sums keep the order of the keys.
template <class Entry>
class Ledger {
public:
    int ActiveCount() const {
        return static_cast<int>(std::ranges::count_if(entries, &Entry::IsActive));
    }

protected:
    template <class E>
    Entry* Find(E key) {
        auto found = std::ranges::find(entries, key, &Entry::key);
        return found == entries.end() ? nullptr : &*found;
    }
    template <class E>
    const Entry* Find(E key) const { return const_cast<Ledger*>(this)->Find(key); }

    std::vector<Entry> entries;
};

template <class E>
struct TimedEffect {
    bool IsActive() const { return value > 0; }
    E key;
    float value = 0, duration = 0;  // s; 0 never ends
};

// Values that end after a time.
template <class E>
class TimedEffectLedger : public Ledger<TimedEffect<E>> {
public:
    TimedEffectLedger(const std::vector<E>& keys, float defaultDuration, float maximumValue)
        : defaultDuration(defaultDuration), maximumValue(maximumValue) {
        for (E key : keys) this->entries.push_back({key});
    }

    void Add(E key, float value, float duration = -1) {
        auto entry = this->Find(key);
        if (!entry) throw KeyNotFoundError("no such effect: " + std::string(Name(key)));
        entry->value = std::min(entry->value + value, maximumValue);
        entry->duration = std::max(entry->duration, duration < 0 ? defaultDuration : duration);
    }
    bool Remove(E key) {
        auto entry = this->Find(key);
        if (entry) *entry = {key};
        return entry;
    }
    float GetValue(E key) const { auto entry = this->Find(key); return entry ? entry->value : 0; }
    float GetDuration(E key) const { auto entry = this->Find(key); return entry ? entry->duration : 0; }
    bool IsActive(E key) const { return GetValue(key) > 0; }

    // Each value is rounded on its own, halves to the even number.
    int SumActiveRounded(const std::function<bool(E)>& include) const {
        int sum = 0;
        for (auto& entry : this->entries)
            if (entry.IsActive() && include(entry.key)) sum += static_cast<int>(std::nearbyint(entry.value));
        return sum;
    }

    void Advance(float seconds, std::vector<E>* expired = nullptr) {
        for (auto& entry : this->entries) {
            if (entry.duration <= 0) continue;
            entry.duration -= seconds;
            if (entry.duration > 0) continue;
            entry = {entry.key};
            if (expired) expired->push_back(entry.key);
        }
    }

private:
    float defaultDuration, maximumValue;
};

template <class E>
struct ActiveModifier {
    bool IsActive() const { return isActive; }
    E key;
    float value;
    bool isActive = false;
};

// Factors that are switched on and off.
template <class E>
class ActiveModifierLedger : public Ledger<ActiveModifier<E>> {
public:
    ActiveModifierLedger(const std::vector<E>& keys, float defaultValue, float maximumValue)
        : defaultValue(defaultValue), maximumValue(maximumValue) {
        for (E key : keys) this->entries.push_back({key, defaultValue});
    }

    float Activate(E key, float value = -1) {
        auto entry = this->Find(key);
        if (!entry) entry = &this->entries.emplace_back(ActiveModifier<E>{key, 0});
        *entry = {key, std::min(value < 0 ? defaultValue : value, maximumValue), true};
        return entry->value;
    }
    bool Deactivate(E key) {
        auto entry = this->Find(key);
        if (entry) *entry = {key, defaultValue};
        return entry;
    }
    bool IsActive(E key) const { auto entry = this->Find(key); return entry && entry->isActive; }
    float GetValue(E key) const { auto entry = this->Find(key); return entry ? entry->value : defaultValue; }
    float Apply(E key, float base) const { return IsActive(key) ? GetValue(key) * base : base; }
    float ApplyCombined(float base) const {
        float product = 1;
        for (auto& entry : this->entries)
            if (entry.isActive) product *= entry.value;
        return product * base;
    }

private:
    float defaultValue, maximumValue;
};

template <class E>
struct LevelEffect {
    bool IsActive() const { return level > 0; }
    E key;
    int level = 0;
};

// Levels, each of which adds the same share.
template <class E>
class LevelEffectLedger : public Ledger<LevelEffect<E>> {
public:
    LevelEffectLedger(const std::vector<E>& keys, int maximumLevel, float effectPerLevel)
        : maximumLevel(maximumLevel), effectPerLevel(effectPerLevel) {
        for (E key : keys) this->entries.push_back({key});
    }

    // The new level, or nothing for an unknown key. Adding less than nothing may lead below 0.
    std::optional<int> TryAddLevel(E key, int amount) { return SetResolvedLevel(key, GetLevel(key) + amount); }
    std::optional<int> TrySetLevel(E key, int level) { return SetResolvedLevel(key, std::max(level, 0)); }

    int GetLevel(E key) const { auto entry = this->Find(key); return entry ? entry->level : 0; }
    float GetEffect(E key) const { return effectPerLevel * static_cast<float>(GetLevel(key)); }
    bool IsActive(E key) const { return GetLevel(key) > 0; }
    float Apply(E key, float base) const { return IsActive(key) ? (1 + GetEffect(key)) * base : base; }
    float ApplyCombined(float base) const {
        float sum = 0;
        for (auto& entry : this->entries) sum += std::max(GetEffect(entry.key), 0.0f);
        return (1 + sum) * base;
    }

private:
    std::optional<int> SetResolvedLevel(E key, int level) {
        auto entry = this->Find(key);
        if (!entry) return std::nullopt;
        return entry->level = std::min(level, maximumLevel);
    }
    int maximumLevel;
    float effectPerLevel;
};
