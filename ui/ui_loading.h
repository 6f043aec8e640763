#pragma once

#include <vector>

#include "foundation/ui_behaviour.h"

namespace platform {
class Image;
class Text;
} // namespace platform

// The screen of the loading scene: makes ready who will be met there, loads the scene that LoadingMgr names, and shows
// how far it is.
class UILoading : public UIBehaviour {
public:
    platform::Ref<platform::Image> progressBar;
    platform::Ref<platform::Text> tipText;

    void OnCreate() override;
    void OnStart() override;
    FIELDS_OF(UILoading, UIBehaviour, progressBar, tipText)

private:
    static std::vector<int> EnemiesThere();
    platform::Routine LoadScene(std::string sceneName);
    void ShowProgress(int percent);
    bool StepTowards(int toProgress); // false once it is there

    int displayProgress = 0; // percent
};
