/*
 * Delivers an event to the handlers subscribed to its type, in the order they joined. Each type
 * has a list that owns its tokens, while a token points back only weakly, so a handle may outlive
 * the bus. Disposing a token marks it inactive; it is erased once no publishing runs on that list.
 */
#include "framework/EventBus.h"

#include "engine/Error.h"

struct EventBus::SubscriptionToken : IDisposable {
    SubscriptionToken(std::weak_ptr<SubscriptionList> list, Call handler) : list(std::move(list)), handler(std::move(handler)) {}
    void Dispose() override;

    std::weak_ptr<SubscriptionList> list;
    Call handler;
    bool isActive = true;
};

struct EventBus::SubscriptionList {
    void Publish(const void* event) {
        struct Depth {  // also after an error
            explicit Depth(SubscriptionList& owner) : list(owner) { ++list.depth; }
            ~Depth() { if (--list.depth == 0) list.Compact(); }
            SubscriptionList& list;
        } running(*this);
        // A handler may add others during the loop: the count taken beforehand leaves them out,
        // and the copied pointer keeps the running token alive if the vector moves its elements.
        for (std::size_t i = 0, count = handlers.size(); i < count; ++i)
            if (auto handler = handlers[i]; handler->isActive) handler->handler(event);
    }
    void Compact() { std::erase_if(handlers, [](auto& handler) { return !handler->isActive; }); }

    std::vector<std::shared_ptr<SubscriptionToken>> handlers;
    int depth = 0;  // of publishing inside publishing
};

void EventBus::SubscriptionToken::Dispose() {
    if (!std::exchange(isActive, false)) return;
    // Erasing during a Publish would shift the indexes of its loop; the outermost one compacts
    // instead when depth is back at 0.
    if (auto owner = list.lock(); owner && owner->depth == 0) owner->Compact();
}

Handle EventBus::Subscribe(std::type_index type, Call handler) {
    if (!handler) throw ArgumentNullError("handler");
    auto& list = subscriptions[type];
    if (!list) list = std::make_shared<SubscriptionList>();
    return list->handlers.emplace_back(std::make_shared<SubscriptionToken>(list, std::move(handler)));
}

void EventBus::Publish(std::type_index type, const void* event) {
    auto found = subscriptions.find(type);
    if (found == subscriptions.end()) return;
    auto list = found->second;  // a handler may clear the bus
    list->Publish(event);
}

void EventBus::Clear() {
    // A running Publish may still hold a list, so its handlers are switched off before the map
    // lets go of it.
    for (auto& [type, list] : subscriptions)
        for (auto& handler : list->handlers) handler->isActive = false;
    subscriptions.clear();
}
