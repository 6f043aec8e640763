#include "ui/ui_hud.h"

#include "platform/scene/object.h"
#include "platform/ui/image.h"

namespace Tessar {

void UIHUD::ShowHudNum(platform::Vector3, int, const platform::Color&, bool, Battle::DamageAttr) {}
void UIHUD::ShowMonsterEs(uint32_t, bool, platform::Vector3, int, int) {}
void UIHUD::UpdateMonsterEsPos(uint32_t, platform::Vector3) {}

void UIHUD::ShowStoreForceProgressBar(float value) {
    auto bar = transform()->FindDeep("StoreProgress");
    if (!bar) return;
    bar->gameObject()->SetActive(true);
    if (auto image = bar->gameObject()->GetComponent<platform::Image>()) image->fillAmount = value;
}

void UIHUD::HideStoreForceProgress() {
    ShowStoreForceProgressBar(0);
    if (auto bar = transform()->FindDeep("StoreProgress")) bar->gameObject()->SetActive(false);
}

} // namespace Tessar

RECORD(Tessar::UIHUD)
