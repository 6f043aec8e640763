/*
 * Runs layered, nestable state machines. On each update the controller lets every filled layer
 * take one due transition and then updates whatever state is current. The search for a due
 * transition goes from the outer machine down to the innermost current state, but the transition
 * found acts on the machine that holds its source state. States must be registered before they are
 * linked, and layers set before Start, which builds and enters them.
 */
#include "foundation/fsm.h"

#include <algorithm>

#include "foundation/debugger.h"
#include "foundation/guid.h"
#include "platform/core/time.h"
#include "platform/core/type_name.h"

namespace Tessar::FSM {

using utils::Debugger;

bool Transition::Check() { return Condition && Condition->Check(*this); }

void Transition::Action() {
    // The condition acts before the change, so a trigger is already cleared when the next state
    // enters, and one set during that enter survives.
    if (Condition) Condition->Action();
    if (From && To && From->FSM) From->FSM->ChangeState(To->Id);
}

std::string StateBase::ToString() const { return Name.empty() ? platform::TypeName(typeid(*this)) : Name; }

void StateBase::OnEnter() {
    // Timer conditions read this from the state being left, so an override that skips the base
    // call would carry over the time of the last visit.
    StateTimer = 0;
    if (Log) WriteLog("{2}, {1}帧, 进入：{0}");
}

void StateBase::OnUpdate() { StateTimer += platform::time::Delta(); }

Transition* StateBase::OnCheck() {
    for (auto& way : _transitionMap)
        if (way.transition->Check()) return way.transition.get();
    return nullptr;
}

void StateBase::OnExit() {
    if (Log) WriteLog("{2}, {1}帧, 退出：{0}");
}

void StateBase::WriteLog(std::string_view format) const {
    uint32_t guid = FSM && FSM->Ctrl ? FSM->Ctrl->guid : 0;
    Debugger::Log(format, platform::TypeName(typeid(*this)), platform::time::Frame(), guid);
}

StateBase* StateBase::FindTarget(int toStateId) const {
    if (FSM) return FSM->GetState(toStateId);
    Debugger::LogError("此状态没有所属的状态机");
    return nullptr;
}

Transition* StateBase::GetTransition(int toStateId) {
    auto way = std::ranges::find(_transitionMap, toStateId, &Way::toStateId);
    return way == _transitionMap.end() ? nullptr : way->transition.get();
}

Transition* StateBase::MakeTransition(int toStateId) {
    StateBase* to = FindTarget(toStateId);
    if (!to) return nullptr;
    if (Transition* existing = GetTransition(toStateId)) return existing;
    AddTransition(std::make_unique<Transition>(), toStateId);
    // No transition to this target existed, so AddTransition has appended the new one at the back.
    return _transitionMap.back().transition.get();
}

void StateBase::AddTransition(std::unique_ptr<Transition> t, int toStateId) {
    StateBase* to = FindTarget(toStateId);
    if (!to) return;
    t->From = this;
    t->To = to;
    auto way = std::ranges::find(_transitionMap, toStateId, &Way::toStateId);
    // A replacement keeps its rank: with targets 5 and 7, a new transition to 5 is still checked
    // before the one to 7. The old one is destroyed, so pointers to it dangle.
    if (way != _transitionMap.end()) way->transition = std::move(t);
    else _transitionMap.push_back({toStateId, std::move(t)});
}

void FSMBase::Init(FSMCtrl* ctrl) { Ctrl = ctrl; }

void FSMBase::Register(platform::Own<StateBase> s) {
    s->FSM = this;
    // Lookups find the newest state of an id. Transitions made to a replaced one reach the newest
    // too, as Transition::Action goes by id.
    _stateMap[s->Id] = s.get();
    _states.push_back(std::move(s));
}

StateBase* FSMBase::GetState(int id) const {
    auto state = _stateMap.find(id);
    if (state != _stateMap.end()) return state->second;
    Debugger::LogError("此状态机中没有{0}状态", id);
    return nullptr;
}

bool FSMBase::IsInState(int id) const {
    if (_curState && _curState->Id == id) return true;
    // Looking into all nested machines is enough, since one that was left has no current state.
    return std::ranges::any_of(_stateMap, [&](auto& entry) {
        auto* nested = entry.second->AsMachine();
        return nested && nested->IsInState(id);
    });
}

void FSMBase::ChangeState(int id) {
    if (id == StateBase::Exit) {
        if (!FSM) return;
        // Leaving the containing machine also exits this one and its current state; entering it
        // again starts from its default state.
        FSM->OnExit();
        FSM->OnEnter();
        return;
    }
    StateBase* next = GetState(id);
    if (!next) return;
    // An unknown id has returned above, leaving the current state running. Changing to the state
    // that is already current exits and enters it again.
    if (_curState) _curState->OnExit();
    _curState = next;
    next->OnEnter();
}

bool FSMBase::ProcessTransition() {
    Transition* due = OnCheck();
    if (due) due->Action();
    return due != nullptr;
}

void FSMBase::OnEnter() {
    StateBase::OnEnter();
    // Without DefaultState the id is 0. If no state has it, an error is logged and the machine
    // runs without a current state.
    _curState = GetState(_defaultStateType);
    if (_curState) _curState->OnEnter();
}

void FSMBase::OnUpdate() {
    StateBase::OnUpdate();
    if (_curState) _curState->OnUpdate();
}

Transition* FSMBase::OnCheck() {
    if (auto any = _stateMap.find(StateBase::Any); any != _stateMap.end())
        if (Transition* due = any->second->OnCheck()) return due;
    // The machine's own ways out come before those of its current state, so an outer transition
    // wins over an inner one.
    if (Transition* due = StateBase::OnCheck()) return due;
    return _curState ? _curState->OnCheck() : nullptr;
}

void FSMBase::OnExit() {
    // The inner state exits before the machine does, and GetCurState is already null while it runs
    // its OnExit.
    if (StateBase* last = std::exchange(_curState, nullptr)) last->OnExit();
    StateBase::OnExit();
}

FSMCtrl::FSMCtrl() : guid(GUID::GetCurrentUid()) {}

void FSMCtrl::SetLayerFSM(int layer, platform::Own<FSMBase> fsm) {
    if (layer < 0) {
        Debugger::LogError("layer cannot less than 0!");
        return;
    }
    // Setting layer 2 first makes three layers, with 0 and 1 empty; the loops over layers skip
    // those.
    if (layer >= GetLayerCount()) _fsms.resize(layer + 1);
    _fsms[layer] = std::move(fsm);
}

void FSMCtrl::Start() {
    for (size_t layer = 0; layer < _fsms.size(); ++layer) {
        if (!_fsms[layer]) continue;
        _fsms[layer]->Init(this);
        _fsms[layer]->OnEnter();
    }
}

void FSMCtrl::OnUpdate() {
    for (size_t layer = 0; layer < _fsms.size(); ++layer) {
        FSMBase* fsm = _fsms[layer].get();
        if (!fsm) continue;
        // The transition goes first, so a newly entered state gets its first update in the same
        // frame.
        fsm->ProcessTransition();
        fsm->OnUpdate();
    }
}

bool FSMCtrl::IsInState(int id) const {
    return std::ranges::any_of(_fsms, [&](auto& fsm) { return fsm && fsm->IsInState(id); });
}

FSMParam<int>* FSMCtrl::MakeIntParam(int id, int defaultValue) {
    // The default counts only for the first call with an id: after 3, asking again with 8 returns
    // the parameter unchanged.
    return &_paramIntMap.try_emplace(id, FSMParam<int>{defaultValue}).first->second;
}
FSMParam<float>* FSMCtrl::MakeFloatParam(int id, float defaultValue) {
    return &_paramFloatMap.try_emplace(id, FSMParam<float>{defaultValue}).first->second;
}
FSMParam<bool>* FSMCtrl::MakeBoolParam(int id, bool defaultValue) {
    return &_paramBoolMap.try_emplace(id, FSMParam<bool>{defaultValue}).first->second;
}

Trigger* FSMCtrl::MakeTrigger(int id) { return &_triggerMap[id]; }

void FSMCtrl::SetTrigger(int id, bool value) {
    auto trigger = _triggerMap.find(id);
    if (trigger != _triggerMap.end()) trigger->second.Value = value;
    else Debugger::LogError("不存在TriggerId{0}", id);
}

void FSMCtrl::ResetTriggers() {
    for (auto& [id, trigger] : _triggerMap) trigger.Value = false;
}

} // namespace Tessar::FSM
