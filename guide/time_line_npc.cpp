#include "guide/time_line_npc.h"

#include "foundation/game_const.h"
#include "platform/physics/collider.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"

namespace Tessar {

using platform::Collider;
using platform::Ref;

Ref<TimeLineNPC> TimeLineNPC::AttanchSceneObject(Ref<platform::SceneObject> object) {
    return object->GetOrAddComponent<TimeLineNPC>();
}

void TimeLineNPC::InitSpeakInfo(float speakRange, std::string speakText) {
    OnTriggerExit(nullptr);
    auto zone = gameObject()->GetComponent<platform::SphereCollider>();
    if (!zone || !zone->isTrigger) {
        zone = gameObject()->AddComponent<platform::SphereCollider>();
        zone->SetTrigger(true);
    }
    zone->SetRadius(speakRange);
    m_SpeakText = std::move(speakText);
}

void TimeLineNPC::OnTriggerEnter(Ref<Collider> other) {
    if (other->gameObject()->tag() != GameTag::Player || m_SpeakText.empty()) return;
    if (!UI::Get(UI::HUD)) UI::Open(UI::HUD);
    if (auto hud = UI::Panel<UIHUD>()) m_SpeakIndex = hud->ShowTalkHud(m_SpeakText, {0, 0, 0, 1});
}

void TimeLineNPC::OnTriggerStay(Ref<Collider>) {
    if (auto hud = UI::Panel<UIHUD>()) hud->MoveTalkHud(m_SpeakIndex, transform()->position() + platform::Up);
}

void TimeLineNPC::OnTriggerExit(Ref<Collider>) {
    if (auto hud = UI::Panel<UIHUD>(); hud && m_SpeakIndex != -1) hud->HideTalkHud(m_SpeakIndex);
}

} // namespace Tessar

RECORD(Tessar::TimeLineNPC)
