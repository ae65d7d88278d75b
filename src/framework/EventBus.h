#pragma once

#include <functional>
#include <typeindex>
#include <unordered_map>

#include "framework/Disposable.h"

// The events of one game session, told apart by their type:
//
//     Handle subscription = events.Subscribe<DamageNumberDisplayed>([this](const auto& number) { ... });
//     events.Publish(DamageNumberDisplayed{12, DamageTarget::enemy, position});
//
// Who joins while an event is published hears the next one; who leaves meanwhile is not called any more. An error in a
// handler ends the publishing and reaches the publisher.
class IEventBus {
public:
    virtual ~IEventBus() = default;

    template <class E, class Handler>
    Handle Subscribe(Handler handler) {
        return Subscribe(typeid(E), [handler = std::move(handler)](const void* event) { handler(*static_cast<const E*>(event)); });
    }
    template <class E>
    void Publish(const E& event) { Publish(typeid(E), &event); }
    virtual void Clear() = 0;

protected:
    using Call = std::function<void(const void* event)>;
    virtual Handle Subscribe(std::type_index type, Call handler) = 0;
    virtual void Publish(std::type_index type, const void* event) = 0;
};

class EventBus : public IEventBus {
public:
    ~EventBus() override { Clear(); }
    void Clear() override;

private:
    struct SubscriptionList;
    struct SubscriptionToken;
    Handle Subscribe(std::type_index type, Call handler) override;
    void Publish(std::type_index type, const void* event) override;
    std::unordered_map<std::type_index, std::shared_ptr<SubscriptionList>> subscriptions;
};
