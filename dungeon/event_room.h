#pragma once

#include <memory>

#include "dungeon/room.h"
#include "foundation/engine_wrappers.h"

namespace Tessar {

struct EventRoomCo;
enum class HandleType;

// What one kind of event costs and promises in the present run. All its rooms share it, so that a price raised in one
// is the price in the next.
struct EventRoomProperty {
    explicit EventRoomProperty(std::shared_ptr<const EventRoomCo> row);

    std::shared_ptr<const EventRoomCo> data;
    int id = 0;                             // of the row
    int gold = 0;                           // price of the next use
    int hpMaxPlusPct = 0, esMaxPlusPct = 0; // chances of the great prizes, percent

    // So far nothing calls this.
    std::shared_ptr<EventRoomProperty> Copy() const { return std::make_shared<EventRoomProperty>(*this); }
};

// A room with something to use in place of a fight. Kinds without a class of their own just show what stands in them.
class EventRoom : public Room {
public:
    EventRoom() : Room(Tessar::RoomStyle::Event) {}

    int triggerCount = 0; // uses made of this room
    RoomEventType EventType = {};
    std::shared_ptr<EventRoomProperty> Property;

    void Generate() override;
    void Exit() override;
    // It has given what can be had once: whoever resumes the run gets nothing more here.
    void Given();

    // The main screen's button does this until it is taken back, at the latest when the hero leaves the room.
    void Offer(HandleType handleType, platform::Action action, int price = 0);
    void TakeBack();
    bool IsOffered() const { return _offered.has_value(); }
    // Takes that much gold. False when the hero has less, which he is told.
    static bool Pay(int gold);
    static void Complain(const std::string& text); // a red tip

protected:
    // Parts of what stands in the room, by their path. Null, and logged, when one isn't there.
    platform::Ref<platform::SceneObject> Part(const std::string& path) const;
    template <class T> platform::Ref<T> AddTo(const std::string& path) const {
        auto part = Part(path);
        return part ? part->template GetOrAddComponent<T>() : nullptr;
    }
    template <class T> platform::Ref<T> Get(const std::string& path) const {
        auto part = Part(path);
        return part ? part->template GetComponent<T>() : nullptr;
    }
    // A part that notices the hero.
    platform::Ref<EngineNative::TriggerWrapper> AddZone(const std::string& path, platform::Action enter,
                                                        platform::Action exit) const;
    // So many uses were made as there may be.
    bool IsUsedUp(int uses) const;

private:
    std::optional<HandleType> _offered;
};

struct EventRoomFactory {
    // The caller sets its type and property.
    static platform::Own<EventRoom> CreateEventRoom(int eventType);
};

struct EventRoomHelper {
    static std::shared_ptr<const EventRoomCo> GetEventRoom(int type); // the first row of that type, or null
};

} // namespace Tessar
