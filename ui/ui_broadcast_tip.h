#pragma once

#include <queue>
#include <string>

#include "foundation/ui_behaviour.h"

namespace platform {
class Text;
}

namespace Tessar {

// The server's announcements, which scroll through a strip one after the other, also while the game is paused.
class UIBroadcastTip : public UIBehaviour {
public:
    platform::Ref<platform::Text> broadTipText;

    void AddMesageTip(std::string messageTip) { broadMessageQueue.push(std::move(messageTip)); }

    void Close() override;
    void OnFrame() override;
    FIELDS_OF(UIBroadcastTip, UIBehaviour, broadTipText)

private:
    void Scroll(const std::string& message);

    std::queue<std::string> broadMessageQueue;
    bool isShowingMesaage = false;
};

} // namespace Tessar
