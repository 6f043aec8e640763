#pragma once

#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

struct CommonAwardVo;
namespace Network {
struct ProtoWrapper;
}
namespace Proto {
enum class SceneTypePo : int8_t;
}

// Tells the server where the player goes, and of his stage training. Some of it has no caller yet.
class SceneCtrl : public Singleton<SceneCtrl> {
public:
    using AwardListener = platform::Delegate<void(const CommonAwardVo&)>;

    void TosChangeScene(Proto::SceneTypePo sceneType); // nobody waits for the answer
    void TocChangeScene(const Network::ProtoWrapper& wrapper);
    void TosCompleteTraining(int diffculty, int star);
    void TocCompleteTraining(const Network::ProtoWrapper& wrapper);
    void TosBuyTrainChallengeCount();
    void TocBuyTrainChallengeCount(const Network::ProtoWrapper& wrapper);
    void TosRefreshTrainChallengeCount();
    void TocRefreshTrainChallengeCount(const Network::ProtoWrapper& wrapper);

    // One listener gets what a completed stage brings. A new one takes the place of the old.
    void ResigterGetTrainAction(AwardListener listener) { trainGetTrainingAction = std::move(listener); }
    void UnResigterGetTraninAction(const AwardListener& listener) {
        if (trainGetTrainingAction == listener) trainGetTrainingAction = nullptr;
    }

private:
    AwardListener trainGetTrainingAction;
};

} // namespace Tessar
