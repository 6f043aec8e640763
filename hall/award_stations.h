#pragma once
// Places of the hall where the server gives something away.

#include "hall/hub_triggers.h"

namespace platform {
class WorldText;
}

namespace Tessar {

namespace Proto {
struct AdsDailyAwardPo;
}

// Diamonds for a watched video, with a pause between two and only a few times a day.
class HallAdsTrigger : public TriggerUIHandle {
public:
    int adsCoolDown = 0;          // seconds between two videos
    int maxShowAdTimes = 0;       // a day
    int adsCoolLeftTime = 0;      // seconds, of the running countdown
    bool needCountCDTime = false; // it runs
    bool canWatchAd = false;

    void OnWatchAD();
    void ShowAdsDailyAwardData(const Proto::AdsDailyAwardPo& state);
    void SetShowAdsCdInfo(int left);
    void SetTextMeshStr(int seconds);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;
    void OnFrame() override;
    FIELDS_OF(HallAdsTrigger, TriggerUIHandle)

private:
    void Show(bool icon, bool ready, bool countdown);

    platform::Ref<platform::SceneObject> adsIcon, redPoint;
    platform::Ref<platform::WorldText> timeCount;
    platform::Ref<platform::Collider> triggerCollider;
    int64_t adsLastTime = 0; // when he watched the last video: server time, milliseconds
};

// A present on the second day.
class GetServerAward : public TriggerUIHandle {
public:
    void OnCreate() override;
    void GetAward();
    FIELDS_OF(GetServerAward, TriggerUIHandle)
};

} // namespace Tessar
