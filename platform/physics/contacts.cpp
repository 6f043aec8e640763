#include "platform/physics/contacts.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/physics/grid.h"
#include "platform/physics/world.h"
#include "platform/scene/layers.h"
#include "platform/scene/object.h"

namespace platform::physics {
namespace {

enum class Change { Exit, Enter, Stay };

// A side that was switched off since then has another activation, or none. So such a contact ends in silence, and
// begins anew when the side is back.
struct Side {
    int slot;
    uint64_t activation;
    Collider* Find() const {
        auto& item = items[static_cast<size_t>(slot)];
        return item.activation == activation ? item.collider : nullptr;
    }
};

struct Contact {
    Side older, younger;
    std::vector<Collision::Point> points; // of two solids; normals out of the younger
    bool solid = false;
    auto Key() const { return std::pair(older.activation, younger.activation); }
};

std::vector<Contact> contacts; // of the last step, sorted by age

Side SideOf(int slot) { return {slot, items[static_cast<size_t>(slot)].activation}; }

bool MayTouch(const Side& a, const Side& b) {
    auto& other = items[static_cast<size_t>(b.slot)];
    return layers::Has(items[static_cast<size_t>(a.slot)].touches, other.layer);
}

void TellTrigger(Component& listener, Change change, Ref<Collider> other) {
    if (change == Change::Enter) listener.OnTriggerEnter(other);
    else if (change == Change::Stay) listener.OnTriggerStay(other);
    else listener.OnTriggerExit(other);
}

void TellCollision(Component& listener, Change change, const Collision& collision) {
    if (change == Change::Enter) listener.OnCollisionEnter(collision);
    else if (change == Change::Stay) listener.OnCollisionStay(collision);
    else listener.OnCollisionExit(collision);
}

// Tells the components beside one collider about the other.
void TellSide(const Contact& contact, Change change, const Side& side, const Side& other) {
    auto* collider = side.Find();
    if (!collider || !other.Find()) return;
    static std::vector<Ref<Component>> listeners; // handlers may add and remove components
    listeners.clear();
    for (auto* component : collider->gameObject()->Components())
        if (component->Has(Callbacks::Contacts)) listeners.emplace_back(component);
    if (listeners.empty()) return;

    Collision collision;
    if (contact.solid) {
        collision.collider = other.Find();
        collision.points = contact.points;
        if (&side == &contact.younger)
            for (auto& point : collision.points) point.normal = -point.normal;
    }
    for (auto& listener : listeners) {
        if (!side.Find() || !other.Find()) return; // an earlier one switched it off
        if (!listener) continue;
        Guarded(listener->GetRecordType().name, [&] {
            if (contact.solid) TellCollision(*listener, change, collision);
            else TellTrigger(*listener, change, other.Find());
        });
    }
}

void Tell(const Contact& contact, Change change) {
    TellSide(contact, change, contact.older, contact.younger);
    TellSide(contact, change, contact.younger, contact.older);
}

void Collect(std::vector<SolidContact>& solids) {
    contacts.clear();
    for (auto& pair : grid::FindPairs()) contacts.push_back({SideOf(pair.older), SideOf(pair.younger), {}, false});
    for (auto& solid : solids) {
        Side a = SideOf(solid.slotA), b = SideOf(solid.slotB);
        if (a.activation > b.activation) {
            std::swap(a, b);
            for (auto& point : solid.points) point.normal = -point.normal;
        }
        contacts.push_back({a, b, std::move(solid.points), true});
    }
    if (!solids.empty()) std::ranges::sort(contacts, {}, &Contact::Key);
}

} // namespace

void TellContacts(std::vector<SolidContact> solids) {
    static std::vector<Contact> before;
    static std::vector<Change> changes; // of each present contact
    std::swap(before, contacts);
    Collect(solids);

    // What was left is told first: a hero who steps from one offer to the next is to keep the next.
    changes.clear();
    auto old = before.begin();
    auto tellExit = [](const Contact& contact) {
        if (contact.solid || MayTouch(contact.older, contact.younger)) Tell(contact, Change::Exit);
    };
    for (auto& contact : contacts) {
        for (; old != before.end() && old->Key() < contact.Key(); ++old) tellExit(*old);
        bool goesOn = old != before.end() && old->Key() == contact.Key() && old->solid == contact.solid;
        changes.push_back(goesOn ? Change::Stay : Change::Enter);
        if (goesOn) ++old;
    }
    for (; old != before.end(); ++old) tellExit(*old);
    for (size_t i = 0; i < contacts.size(); ++i) Tell(contacts[i], changes[i]);
}

void ResetContacts() { contacts.clear(); }

} // namespace platform::physics
