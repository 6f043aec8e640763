/*
 * Makes an object talk when the player comes near. The constructor adds a trigger zone and ties
 * its enter, stay and exit events to the handlers, which show, move and hide one speech bubble.
 * `hudIndex` tells them whether there is one.
 */
#include "guide/tech_npc_tip.h"

#include <any>

#include "dungeon/room.h"
#include "dungeon/room_manager.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"

namespace Tessar {

using platform::Collider;
using platform::Ref;

TechNPCTip::TechNPCTip(Ref<Room> room, std::string tip, Ref<platform::SceneObject> object, bool noticeSkill,
                       float distance)
    : room(room), tipText(std::move(tip)), sceneObject(object), uiHUD(UI::Panel<UIHUD>()), noticeSkill(noticeSkill),
      _inRoom(room != nullptr) {
    constexpr float Size = 3;
    object->SetLayer(GameLayer::Trap);
    object->transform()->SetLocalScale(platform::Vector3(Size));
    auto zone = object->AddComponent<platform::SphereCollider>();
    zone->SetTrigger(true);
    zone->SetRadius(distance);

    // The object can outlive this tip, so the handlers hold a tracked reference and do nothing
    // once it is null.
    Ref<TechNPCTip> self = this;
    using Handler = void (TechNPCTip::*)(Ref<Collider>);
    auto tell = [self](Handler handler) {
        return [self, handler](const std::any&, Ref<Collider> other) {
            if (self) ((*self).*handler)(other);
        };
    };
    auto wrapper = object->AddComponent<EngineNative::TriggerWrapper>();
    wrapper->TriggerEnterAction = tell(&TechNPCTip::OnTriggerEnter);
    wrapper->TriggerStayAction = tell(&TechNPCTip::OnTriggerStay);
    wrapper->TriggerExitAction = tell(&TechNPCTip::OnTriggerExit);
}

bool TechNPCTip::TalksTo(Ref<Collider> other) const {
    if (!uiHUD || other->gameObject()->tag() != GameTag::Player) return false;
    // `_inRoom` tells a tip made without a room, which always talks, from one whose room is gone,
    // which must be silent.
    if (!_inRoom) return true;
    return room && RoomManager::Instance().curRoom == room;
}

void TechNPCTip::ShowTip() {
    auto main = noticeSkill ? UI::Panel<UIMain>() : nullptr;
    if (main) main->SetSkillAni(true);
    if (Source == NPCTipSource::Random) tipText = TipHelper::GetNextTip();
    // The old bubble goes first, or its index would be lost and it would stay on the screen.
    HideTip();
    hudIndex = uiHUD->ShowTalkHud(tipText, {0, 0, 0, 1});
}

void TechNPCTip::OnTriggerEnter(Ref<Collider> other) {
    if (TalksTo(other)) ShowTip();
}

void TechNPCTip::OnTriggerStay(Ref<Collider> other) {
    if (!TalksTo(other)) return;
    // Happens when the hero was already in the zone before the room became the current one:
    // entering was refused then.
    if (hudIndex < 0) ShowTip();
    uiHUD->MoveTalkHud(hudIndex, sceneObject->transform()->position() + platform::Up * 0.5f);
}

void TechNPCTip::OnTriggerExit(Ref<Collider> other) {
    // Doesn't ask TalksTo, so the bubble also goes when the room has changed meanwhile.
    if (other->gameObject()->tag() == GameTag::Player) HideTip();
}

void TechNPCTip::HideTip() {
    if (hudIndex >= 0 && uiHUD) uiHUD->HideTalkHud(hudIndex);
    hudIndex = -1;
}

} // namespace Tessar
