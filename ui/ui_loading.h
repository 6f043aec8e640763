#pragma once

#include "foundation/ui_behaviour.h"

// The screen of the loading scene: loads the scene that LoadingMgr names, and shows how far it is.
class UILoading : public UIBehaviour {
public:
    void OnCreate() override;
    void OnStart() override;
    FIELDS_OF(UILoading, UIBehaviour)

private:
    platform::Routine LoadScene(std::string sceneName);
    void ShowProgress(int percent);
    bool StepTowards(int toProgress); // false once it is there

    int displayProgress = 0; // percent
};
