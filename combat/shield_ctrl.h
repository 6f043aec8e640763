#pragma once

#include <memory>

#include "platform/core/ref.h"

namespace Tessar {

class UIHUD;
class Unit;
namespace FSM {
class FSMCtrl;
}

// Refills a unit's energy shield. A hit sets the trigger ShieldInterrupt, which starts the wait anew.
class ShieldCtrl {
public:
    explicit ShieldCtrl(platform::Ref<Unit> owner);
    ~ShieldCtrl();

    platform::Ref<Unit> Owner;
    std::unique_ptr<FSM::FSMCtrl> FSM;

    void Init();     // once
    void DoUpdate(); // each frame; an enemy has its bar above its head as long as it lives and is to be seen
    void HideBar();  // of one that leaves

private:
    platform::Ref<UIHUD> _hud; // looked up once
};

} // namespace Tessar
