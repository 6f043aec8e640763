#pragma once

#include <memory>

#include "dungeon/room.h"

namespace Tessar {

struct EventRoomCo;

// What one kind of event costs and promises in the present run. All its rooms share it, so that a price raised in one is
// the price in the next.
struct EventRoomProperty {
    explicit EventRoomProperty(std::shared_ptr<const EventRoomCo> row);

    std::shared_ptr<const EventRoomCo> data;
    int id = 0;                          // of the row
    int gold = 0;                        // price of the next use
    int hpMaxPlusPct = 0, esMaxPlusPct = 0; // chances of the great prizes, percent

    std::shared_ptr<EventRoomProperty> Copy() const { return std::make_shared<EventRoomProperty>(*this); }
};

// A room with something to use in place of a fight.
class EventRoom : public Room {
public:
    EventRoom() : Room(Tessar::RoomStyle::Event) {}

    int triggerCount = 0;                // uses made of this room
    RoomEventType EventType = {};
    std::shared_ptr<EventRoomProperty> Property;

    void Generate() override;
};

struct EventRoomFactory {
    // The caller sets its type and property.
    static platform::Own<EventRoom> CreateEventRoom(int eventType);
};

struct EventRoomHelper {
    static std::shared_ptr<const EventRoomCo> GetEventRoom(int type); // the first row of that type, or null
};

} // namespace Tessar
