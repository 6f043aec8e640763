#pragma once

#include "units/unit.h"

namespace Tessar {

// A cat that idles near the hero and runs after him. Whoever makes one gives it a body, calls Init, keeps `curRoom` up
// to date and drives it.
class Cat : public Unit {
public:
    platform::Ref<Room> curRoom; // where it strolls; null for anywhere

    using Unit::Init;
    void InitComponents() override;
    void InitFSM() override;
    void DoUpdate() override;
    void DoFixedUpdate() override;

private:
    void OnAnimationEnd();
};

struct CatBehave {
    enum Id { None, Idle, Follow, Consider, IdleDecision, IdleAnim, IdleMove };
};
struct CatBehaveParam {
    enum Id { Idle, Follow, Consider, IdleMove, IdleAnim }; // triggers
};

} // namespace Tessar
