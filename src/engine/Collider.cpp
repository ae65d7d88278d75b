#include "engine/Collider.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/Layers.h"

COMPONENT(Collider);

namespace {

constexpr float slop = 0.002f;  // units: neighbours that only touch, as tiles do, have no contact

// An enabled collider, with the box that it covered in the last step. Each time it is enabled it is somebody new, so
// that contacts of before end, and those of after begin anew.
struct Body {
    Collider* collider;
    std::uint32_t number;
    std::uint32_t moves = ~0u;  // of its object, when the box was last worked out
    Vec2 size = {}, offset = {};
    Vec2 centre = {}, right = {}, up = {}, min = {}, max = {};  // from the centre to the middle of two sides

    void Follow() {
        Object& object = collider->ThisObject();
        if (moves == object.Moves() && size == collider->size && offset == collider->offset) return;
        const Affine& world = object.ToWorld();
        moves = object.Moves(), size = collider->size, offset = collider->offset;
        centre = world * offset;
        right = world.x * (size.x / 2);
        up = world.y * (size.y / 2);
        const Vec2 half{std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
        min = centre - half, max = centre + half;
    }
};

// Is there a line between the two? If so, one is along a side.
bool Overlap(const Body& a, const Body& b) {
    for (Vec2 side : {a.right, a.up, b.right, b.up}) {
        const Vec2 across{-side.y, side.x};
        auto reach = [&](Vec2 v) { return std::abs(v.x * across.x + v.y * across.y); };
        const float gap = reach(b.centre - a.centre) - reach(a.right) - reach(a.up) - reach(b.right) - reach(b.up);
        if (gap >= -slop * side.Length()) return false;
    }
    return true;
}

struct Contact {
    std::uint64_t pair;                  // the two numbers, the older one first
    Collider *a, *b;
    Hold holdA = {}, holdB = {};         // who was destroyed can still be looked at when the other one hears of it
    bool heardA = false, heardB = false; // that it began
};

std::vector<Body> bodies;      // by their left edge, as of the last step
std::vector<Contact> contacts, touching;
std::uint32_t numbers = 0;

const AtStart reset(AtStart::ResetStatics, [] { contacts.clear(); });

void FindTouching() {
    for (Body& body : bodies) body.Follow();
    for (std::size_t i = 1; i < bodies.size(); ++i)  // little has changed since the last time
        for (std::size_t j = i; j > 0 && bodies[j].min.x < bodies[j - 1].min.x; --j) std::swap(bodies[j], bodies[j - 1]);
    touching.clear();
    for (auto first = bodies.begin(); first != bodies.end(); ++first) {
        const Body& a = *first;
        for (auto second = first + 1; second != bodies.end() && second->min.x < a.max.x; ++second) {
            const Body& b = *second;
            if (b.min.y >= a.max.y || a.min.y >= b.max.y) continue;
            Object &objectA = a.collider->ThisObject(), &objectB = b.collider->ThisObject();
            if (&objectA == &objectB || !Layers::Meet(objectA.layer, objectB.layer) || !Overlap(a, b)) continue;
            const Body &older = a.number < b.number ? a : b, &newer = a.number < b.number ? b : a;
            touching.push_back({std::uint64_t{older.number} << 32 | newer.number, older.collider, newer.collider});
        }
    }
    std::ranges::sort(touching, {}, &Contact::pair);
}

void Tell(Collider& who, Collider& other, void (Component::*hook)(Collider&)) {
    Object& object = who.ThisObject();
    for (std::size_t i = 0; i < object.Components().size(); ++i) {  // a hook may add more
        Component& component = *object.Components()[i];
        if (!component.IsPresent() || !component.IsActiveAndEnabled()) continue;
        try {
            (component.*hook)(other);
        } catch (...) {
            LogException(object.name + ", " + component.Class().name);
        }
    }
}

}  // namespace

void Collider::Size(Vec2 value) { size = value; }
void Collider::Offset(Vec2 value) { offset = value; }

bool Collider::Contains(Vec2 world) const {
    const Vec2 from = ThisObject().ToLocal(world) - offset;
    return std::abs(from.x) <= size.x / 2 && std::abs(from.y) <= size.y / 2;
}

void Collider::OnEnabled() {
    number = ++numbers;
    bodies.push_back({this, number});
}

void Collider::OnDisabled() {
    number = 0;
    bodies.erase(std::ranges::find(bodies, this, &Body::collider));
}

void Contacts::Step() {
    FindTouching();

    // What was touching before and does not any more has ended. Who was hidden is told nothing.
    static std::vector<Contact> ended;
    std::ranges::set_difference(contacts, touching, std::back_inserter(ended), {}, &Contact::pair, &Contact::pair);
    auto known = contacts.begin();
    for (Contact& contact : touching) {
        known = std::ranges::lower_bound(known, contacts.end(), contact.pair, {}, &Contact::pair);
        if (known != contacts.end() && known->pair == contact.pair) contact = *known;
        else contact.holdA = Hold(contact.a), contact.holdB = Hold(contact.b);
    }
    std::swap(contacts, touching);
    touching.clear();

    auto isStill = [](const Collider* who, std::uint64_t number) { return who->number == static_cast<std::uint32_t>(number); };
    for (Contact& contact : ended) {
        if (contact.heardA && isStill(contact.a, contact.pair >> 32)) Tell(*contact.a, *contact.b, &Component::OnTriggerExit);
        if (contact.heardB && isStill(contact.b, contact.pair)) Tell(*contact.b, *contact.a, &Component::OnTriggerExit);
    }
    ended.clear();
    for (Contact& contact : contacts) {
        auto bothAre = [&] { return isStill(contact.a, contact.pair >> 32) && isStill(contact.b, contact.pair); };
        if (!contact.heardA && bothAre()) contact.heardA = true, Tell(*contact.a, *contact.b, &Component::OnTriggerEnter);
        if (!contact.heardB && bothAre()) contact.heardB = true, Tell(*contact.b, *contact.a, &Component::OnTriggerEnter);
    }
}

std::vector<Ref<Collider>> Contacts::At(Vec2 world) {
    std::vector<Ref<Collider>> found;
    for (const Body& body : bodies)
        if (body.collider->Contains(world)) found.push_back(body.collider);
    std::ranges::sort(found, std::greater(), [](auto& collider) { return collider->number; });
    return found;
}

bool Contacts::AreTouching(const Collider& a, const Collider& b) {
    const std::uint64_t pair = std::uint64_t{std::min(a.number, b.number)} << 32 | std::max(a.number, b.number);
    return std::ranges::binary_search(contacts, pair, {}, &Contact::pair);
}
