/*
 * The common part of event rooms: their layout, the main screen's button, payment and the zones
 * that notice the hero. A zone made by AddZone runs the room's actions as he comes and goes; such
 * an action can Offer something on the button, and what the button does can Pay and finally call
 * Given. CreateEventRoom sets neither EventType nor Property, yet Generate needs the first and
 * IsUsedUp the second, so the caller must fill them in before.
 */
#include "dungeon/event_room.h"

#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "dungeon/fight_rooms.h"
#include "dungeon/reward_rooms.h"
#include "dungeon/room_manager.h"
#include "dungeon/shop_room.h"
#include "dungeon/vendor_rooms.h"
#include "foundation/debugger.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/game_util.h"

namespace Tessar {

using platform::Ref;

// The price and chances are copied out because they may change during the run, while the row
// itself is const and keeps the starting values.
EventRoomProperty::EventRoomProperty(std::shared_ptr<const EventRoomCo> row)
    : data(row), id(row->id), gold(row->triggerGold), hpMaxPlusPct(row->hpMaxPlusPct), esMaxPlusPct(row->esMaxPlusPct) {
}

void EventRoom::Generate() { PlaceLayout(RoomManager::Instance().GetEventElementPath(static_cast<int>(EventType)), 0); }

void EventRoom::Exit() {
    Room::Exit();
    // Otherwise the button would still act for a room that the hero has left.
    TakeBack();
}

void EventRoom::Given() {
    // Only the first call reports to the server. A room that was already complete reports nothing.
    if (std::exchange(complete, true)) return;
    if (auto& dungeon = SceneMain::Instance().Dungeon) dungeon->TosCompleteRoom(*this);
}

void EventRoom::Offer(HandleType handleType, platform::Action action, int price) {
    // Another kind of button offered by this room is withdrawn first. The same kind is simply
    // overwritten with the new action and price.
    if (_offered != handleType) TakeBack();
    _offered = handleType;
    if (auto main = UI::Panel<UIMain>()) main->SetHandleAction(handleType, std::move(action), price);
}

void EventRoom::TakeBack() {
    // Emptied at once, so a second call does nothing: Exit may follow a zone or a purchase that
    // has already taken the offer back. Only the button this room offered is cleared.
    auto offered = std::exchange(_offered, std::nullopt);
    if (!offered) return;
    if (auto main = UI::Panel<UIMain>()) main->SetHandleAction(*offered, nullptr);
}

bool EventRoom::Pay(int gold) {
    auto& purse = PackageMgr::Instance();
    // Having exactly the price is enough: 50 gold pays 50 and leaves 0. On failure nothing is
    // taken.
    if (purse.gold < gold) {
        Complain("金币不足");
        return false;
    }
    // The purse gets the new total, the server the difference: with 80 gold and a price of 30,
    // that is 50 here and -30 there.
    purse.SetPurse({.gold = purse.gold - gold});
    if (GameContext::game->config.networkMode)
        PackCtrl::Instance().TosGetGold(-gold); // else the next coin brings it back
    return true;
}

void EventRoom::Complain(const std::string& text) { TipHelper::ShowTip(text, {1, 0, 0, 1}); }

Ref<platform::SceneObject> EventRoom::Part(const std::string& path) const {
    auto part = ElementGo ? ElementGo->transform()->Find(path) : nullptr;
    if (part) return part->gameObject();
    // A room whose layout is missing altogether ends up here too.
    utils::Debugger::LogError("event room {0} has no {1}", static_cast<int>(EventType), path);
    return nullptr;
}

Ref<EngineNative::TriggerWrapper> EventRoom::AddZone(const std::string& path, platform::Action enter,
                                                     platform::Action exit) const {
    auto zone = AddTo<EngineNative::TriggerWrapper>(path);
    if (!zone) return nullptr;
    // Other colliders can touch the zone as well, so both entering and leaving are filtered by
    // CheckPlayer.
    auto ifHero = [](platform::Action action) -> EngineNative::TriggerWrapper::Handler {
        return [action](const std::any&, Ref<platform::Collider> other) {
            if (GameUtil::CheckPlayer(other, false)) action();
        };
    };
    zone->TriggerEnterAction = ifHero(std::move(enter));
    zone->TriggerExitAction = ifHero(std::move(exit));
    return zone;
}

bool EventRoom::IsUsedUp(int uses) const {
    // A triggerCount of 0 or less in the row means no limit. With 2, uses of 0 and 1 pass and 2 is
    // used up.
    return Property->data->triggerCount > 0 && uses >= Property->data->triggerCount;
}

platform::Own<EventRoom> EventRoomFactory::CreateEventRoom(int eventType) {
    switch (static_cast<RoomEventType>(eventType)) {
    case RoomEventType::WaterCooler: return platform::Make<WaterCoolerRoom>();
    case RoomEventType::Crate: return platform::Make<CrateRoom>();
    case RoomEventType::Shop: return platform::Make<ShopRoom>();
    case RoomEventType::Gamble: return platform::Make<GambleRoom>();
    case RoomEventType::CrateSelect: return platform::Make<CrateSelectRoom>();
    case RoomEventType::GoldMonster: return platform::Make<GoldMonsterRoom>();
    case RoomEventType::Challenge: return platform::Make<ChallengeRoom>();
    case RoomEventType::Food: return platform::Make<FoodRoom>();
    case RoomEventType::Shield: return platform::Make<ShieldRoom>();
    case RoomEventType::Inlay: return platform::Make<InlayRoom>();
    case RoomEventType::None: break;
    }
    // None and unknown numbers get a plain room, so a strange value still yields something to
    // enter.
    return platform::Make<EventRoom>();
}

std::shared_ptr<const EventRoomCo> EventRoomHelper::GetEventRoom(int type) {
    return DataLoader::First(DataLoader::Instance().GetEventRoom(), [=](auto& row) { return row->type == type; });
}

} // namespace Tessar
