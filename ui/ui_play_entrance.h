#pragma once

#include <string>

#include "foundation/ui_behaviour.h"

namespace platform {
class Text;
}

namespace Tessar {

struct Trial;

// Where the player chooses what to play: the open world, stage training or boss training.
class UIPlayEntrance : public UIBehaviour {
public:
    static constexpr const char* PanelName = "UIPlayEntrancePanel";
    platform::Ref<platform::Text> worldInfo, stageInfo, bossInfo; // entries left, or the time until there are new ones
    int nextDaySecTime = 0;                                       // seconds until then

    void FreshBtnState();
    std::string GetSecondString() const; // that time, as "01:02:05"

    void OnOpenWorldBtnClick();
    void OnStageModeBtnClick();
    void OnBossModeBtnClick();

    using UIBehaviour::Open;
    void Open() override;
    void OnFrame() override;
    FIELDS_OF(UIPlayEntrance, UIBehaviour, worldInfo, stageInfo, bossInfo)
    METHODS(UIPlayEntrance, OnOpenWorldBtnClick, OnStageModeBtnClick, OnBossModeBtnClick)

private:
    void AskAgain();                                                  // the server, how many entries are left
    void ShowEntries(platform::Text& info, const Trial& trial) const; // or the time until there are new ones
    int SecondsLeft() const;

    int64_t lastSecond = 0; // of the day, in the server's time, milliseconds
};

} // namespace Tessar
