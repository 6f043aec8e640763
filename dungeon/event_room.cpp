#include "dungeon/event_room.h"

#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "dungeon/room_manager.h"

namespace Tessar {

EventRoomProperty::EventRoomProperty(std::shared_ptr<const EventRoomCo> row)
    : data(row), id(row->id), gold(row->triggerGold), hpMaxPlusPct(row->hpMaxPlusPct), esMaxPlusPct(row->esMaxPlusPct) {}

void EventRoom::Generate() {
    ElementGo = Place(RoomManager::Instance().GetEventElementPath(static_cast<int>(EventType)));
}

platform::Own<EventRoom> EventRoomFactory::CreateEventRoom(int) { return platform::Make<EventRoom>(); }

std::shared_ptr<const EventRoomCo> EventRoomHelper::GetEventRoom(int type) {
    return DataLoader::First(DataLoader::Instance().GetEventRoom(), [=](auto& row) { return row->type == type; });
}

} // namespace Tessar
