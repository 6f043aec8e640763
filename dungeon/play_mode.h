#pragma once

#include <memory>

#include "platform/core/math.h"

namespace Tessar {

// A rule of its own for a run. None changes how the run ends.
struct IPlayMode {
    virtual ~IPlayMode() = default;
    virtual void DoUpdate() {}                            // each frame
    virtual void OnEnter() {}                             // a layer begins
    virtual void ExtraAward(platform::Vector3 /*pos*/) {} // its last fight is won

    static constexpr int Time = 1, Life = 2, FixWeapon = 3; // as the run's record names them
    static std::unique_ptr<IPlayMode> Create(int playMode);
};

struct NonePlayMode : IPlayMode {};

// Against the clock.
struct TimePlayMode : IPlayMode {
    void DoUpdate() override;
    void OnEnter() override { ShowTime(); }
    void ExtraAward(platform::Vector3 pos) override;

private:
    void ShowTime() const;
    float _leftTime = 100; // seconds
};

// Without a revive.
struct LifePlayMode : IPlayMode {
    void OnEnter() override;
    void ExtraAward(platform::Vector3 pos) override;
};

// With the weapon that one came with.
struct FixWeaponPlayMode : IPlayMode {
    void OnEnter() override;
    void ExtraAward(platform::Vector3 pos) override;
};

} // namespace Tessar
