/*
 * Counts timers up or down and calls their handlers. TimerManager keeps them by guid and passes
 * each one game or real time per Update. A timer that ends stays listed until the next Update, so
 * a Reset before then simply carries on with the same entry. Dropping a timer from the list runs
 * no handler.
 */
#include "foundation/timer.h"

#include "foundation/guid.h"

namespace Tessar::Util {

using platform::Ref;
using platform::SceneObject;

Timer::Timer(COUNTER_TYPE cntType, float timeLimit)
    : cntType_(cntType), timeLimit_(timeLimit), guid_(GUID::GetCurrentUid()) {}

std::shared_ptr<Timer> Timer::Create(COUNTER_TYPE cntType, float timeLimit, Ref<SceneObject> attachGo,
                                     bool useRealTime) {
    auto timer = std::make_shared<Timer>(cntType, timeLimit);
    timer->real = useRealTime;
    timer->SetAttachObject(attachGo);
    // Nobody has set StartHandler yet, so it can first run on a later Start or Reset.
    timer->Start();
    return timer;
}

void Timer::SetAttachObject(Ref<SceneObject> go) {
    attachGo_ = go;
    // Kept apart from the reference: when this is true and the reference tests false, the object
    // is gone.
    checkObject_ = static_cast<bool>(go);
}

void Timer::Start() {
    isStarted_ = true;
    timeCnt_ = cntType_ == INC ? 0 : timeLimit_;
    per_ = cntType_ == INC ? 1 : -1;
    if (StartHandler) StartHandler();
}

void Timer::End() {
    // Set before the handlers run, so that a Reset in one of them can clear it again.
    isEnded_ = true;
    if (EndHandler) EndHandler();
    if (EndWithIndexHandler) EndWithIndexHandler(arguments);
    if (EndWithParamHandler) EndWithParamHandler(param);
    if (EndWithBoolHandler) EndWithBoolHandler(boolParam);
}

void Timer::Update(float delta) {
    if (!isStarted_ || isEnded_) return;
    timeCnt_ += static_cast<float>(per_) * delta;
    // A DEC timer of 1.5 with steps of 1 goes to 0.5, then to -0.5, and ends there. With a
    // negative limit it runs until something stops it.
    if (timeLimit_ >= 0 && (cntType_ == INC ? timeCnt_ >= timeLimit_ : timeCnt_ <= 0)) End();
    if (!isEnded_ && UpdateHandler) UpdateHandler(timeCnt_, delta, false);
}

void Timer::Stop() { isEnded_ = true; }

void Timer::Reset(COUNTER_TYPE cntType, float timeLimit, Ref<SceneObject> attachGo, bool useRealTime) {
    cntType_ = cntType;
    timeLimit_ = timeLimit;
    real = useRealTime;
    SetAttachObject(attachGo);
    isEnded_ = false;
    // Puts the timer back if the manager has dropped it already; if it is still listed, nothing
    // changes.
    TimerManager::Instance().AddTimer(shared_from_this());
    Start();
}

std::shared_ptr<Timer> TimerManager::Create(Timer::COUNTER_TYPE cntType, float timeLimit, Ref<SceneObject> attachObj,
                                            bool real) {
    auto timer = Timer::Create(cntType, timeLimit, attachObj, real);
    AddTimer(timer);
    return timer;
}

void TimerManager::AddTimer(std::shared_ptr<Timer> timer) { _timerDic.try_emplace(timer->guid(), timer); }

void TimerManager::Update(float delta, float realTimeDelta) {
    _timerIdList.clear();
    // Handlers may add or drop timers, so the loop walks a copy of the ids and not the map.
    for (auto& [guid, timer] : _timerDic) _timerIdList.push_back(guid);
    for (int64_t guid : _timerIdList) {
        auto found = _timerDic.find(guid);
        if (found == _timerDic.end()) continue; // a handler of this frame removed it
        auto timer = found->second;             // which its own handlers may do, too
        bool orphaned = timer->CheckObject() && !timer->AttachObject();
        if (orphaned || timer->isEnded()) {
            _timerDic.erase(found);
            timer->SetAttachObject(nullptr);
        } else {
            timer->Update(timer->real ? realTimeDelta : delta);
        }
    }
}

void TimerManager::Clear(Ref<SceneObject> obj) {
    // A null object would otherwise match the timers that are bound to none.
    if (!obj) return;
    std::erase_if(_timerDic, [&](auto& entry) {
        if (entry.second->AttachObject() != obj) return false;
        entry.second->SetAttachObject(nullptr);
        return true;
    });
}

} // namespace Tessar::Util
