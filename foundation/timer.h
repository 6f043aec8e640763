#pragma once
// Delayed calls, count-downs and progress over time:
//
//     auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, 1.5f, gameObject, false);
//     timer->EndHandler = {this, &Door::Close};

#include <any>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace platform {
class SceneObject;
}

namespace Tessar::Util {

// Some of it has no caller yet.
class Timer : public std::enable_shared_from_this<Timer> {
public:
    enum COUNTER_TYPE {
        INC, // from 0 up to the limit
        DEC, // from the limit down to 0
    };

    Timer(COUNTER_TYPE cntType, float timeLimit); // not started
    virtual ~Timer() = default;
    // Started, but nobody drives it: see TimerManager.
    static std::shared_ptr<Timer> Create(COUNTER_TYPE cntType, float timeLimit,
                                         platform::Ref<platform::SceneObject> attachGo, bool useRealTime);

    virtual void Start();
    virtual void End();               // runs the end handlers
    virtual void Update(float delta); // seconds
    virtual void Stop();              // ends it without any handler
    // Starts it once more, also from within its own handlers.
    void Reset(COUNTER_TYPE cntType, float timeLimit, platform::Ref<platform::SceneObject> attachGo, bool useRealTime);

    // The timer goes with this object, without its end handlers.
    platform::Ref<platform::SceneObject> AttachObject() const { return attachGo_; }
    void SetAttachObject(platform::Ref<platform::SceneObject> go);
    bool CheckObject() const { return checkObject_; } // whether it is bound to an object
    bool isEnded() const { return isEnded_; }
    int64_t guid() const { return guid_; }

    platform::Action StartHandler;
    platform::Action EndHandler;
    platform::Delegate<void(const std::string&)> EndWithIndexHandler; // gets `arguments`
    platform::Delegate<void(const std::any&)> EndWithParamHandler;    // gets `param`
    platform::Delegate<void(bool)> EndWithBoolHandler;                // gets `boolParam`
    // The count, the seconds of this step and false; not in the step that ends the timer.
    platform::Delegate<void(float, float, bool)> UpdateHandler;
    std::string arguments;
    std::any param;
    bool boolParam = false;
    bool real = false; // follows real time, not game time

private:
    COUNTER_TYPE cntType_;
    float timeLimit_; // seconds; a negative one is never reached
    float timeCnt_ = 0;
    int per_ = 1; // direction of the count
    bool isStarted_ = false, isEnded_ = false, checkObject_ = false;
    platform::Ref<platform::SceneObject> attachGo_;
    int64_t guid_;
};

// Some of it has no caller yet.
class TimerManager : public Singleton<TimerManager> {
public:
    // Started at once and advanced from the next Update() on. The caller sets its handlers afterwards.
    std::shared_ptr<Timer> Create(Timer::COUNTER_TYPE cntType, float timeLimit,
                                  platform::Ref<platform::SceneObject> attachObj, bool real);
    void AddTimer(std::shared_ptr<Timer> timer);
    void Update(float delta, float realTimeDelta); // seconds of game time and of real time
    // Forget timers without running their handlers: all, or those that are bound to an object.
    void Clear() { _timerDic.clear(); }
    void Clear(platform::Ref<platform::SceneObject> obj);

private:
    std::map<int64_t, std::shared_ptr<Timer>> _timerDic;
    std::vector<int64_t> _timerIdList;
};

} // namespace Tessar::Util
