#include "ui/ui_loading.h"

#include "app/audio_manager.h"
#include "app/loading_mgr.h"
#include "app/resource_manager.h"
#include "platform/scene/scene.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/tip_helper.h"

using namespace Tessar;

void UILoading::OnCreate() {
    ShowProgress(0);
    if (auto tip = transform()->Find("LoadTip"))
        if (auto text = tip->gameObject()->GetComponent<platform::Text>()) text->text = TipHelper::GetNextTip();
}

void UILoading::OnStart() {
    AudioManager::Instance().StopBGM();
    auto sceneName = LoadingMgr::Instance().SceneName();
    if (!sceneName.empty()) StartRoutine(LoadScene(sceneName));
}

void UILoading::ShowProgress(int percent) {
    displayProgress = percent;
    auto bar = transform()->Find("ProgressBg/ProgressBar");
    if (auto image = bar ? bar->gameObject()->GetComponent<platform::Image>() : nullptr)
        image->fillAmount = static_cast<float>(percent) * 0.01f;
}

bool UILoading::StepTowards(int toProgress) {
    if (displayProgress >= toProgress) return false;
    ShowProgress(displayProgress + (toProgress - displayProgress < 6 ? 1 : 5));
    return true;
}

platform::Routine UILoading::LoadScene(std::string sceneName) {
    co_await platform::NextFrame{};
    ResourceManager::Instance().LoadScene("Assets/Scenes/" + sceneName + ".scene");
    int startProgress = displayProgress;
    auto load = platform::scenes::LoadInBackground(sceneName);
    if (!load) co_return; // told already
    load->allowActivation = false;
    while (load->progress < 0.9f) {
        StepTowards(startProgress + static_cast<int>(load->progress * static_cast<float>(100 - startProgress)));
        co_await platform::NextFrame{};
    }
    while (StepTowards(100)) co_await platform::NextFrame{};
    load->allowActivation = true;
}

RECORD(UILoading)
