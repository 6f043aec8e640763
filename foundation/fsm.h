#pragma once
// Layered state machines. A unit owns one FSMCtrl; each of its layers is a machine that runs on its own,
// and a machine is a state itself, so machines nest. What a machine looks like:
//
//     void DoorFSM::Init(FSMCtrl* ctrl) {
//         FSMBase::Init(ctrl);
//         auto* shut = RegisterState(platform::Make<DoorShut>());
//         RegisterState(platform::Make<DoorOpen>());
//         DefaultState(shut);
//         shut->MakeTransition(DoorState::Open)->Condition =
//             ConditionAnd{ConditionTrigger(ctrl->MakeTrigger(Knock)), ConditionTimer(0.3f)};
//     }

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/fsm_condition.h"
#include "platform/core/ref.h"

namespace Tessar::FSM {

class FSMBase;
class FSMCtrl;
class StateBase;

// A way from one state to another, taken when its condition holds.
class Transition {
public:
    virtual ~Transition() = default;
    virtual bool Check(); // never without a condition
    virtual void Action();

    StateBase* From = nullptr;
    StateBase* To = nullptr;
    ConditionPtr Condition;
};

class StateBase : public platform::Tracked {
public:
    static inline bool GLog = false;                      // new states log their enter and exit
    static constexpr int Entry = -1, Exit = -2, Any = -3; // ids of the pseudo-states

    explicit StateBase(int id) : Log(GLog), Id(id) {}
    StateBase() = default;

    virtual std::string ToString() const; // Name, or else the class name
    virtual void OnEnter();
    virtual void OnUpdate();
    virtual Transition* OnCheck(); // the first transition that may be taken, or null
    virtual void OnExit();

    // Transitions compete in the order in which their targets were first named. These need a registered state.
    Transition* MakeTransition(int toStateId); // the existing one, or a new one that lacks its condition
    void AddTransition(std::unique_ptr<Transition> t, int toStateId);
    Transition* GetTransition(int toStateId);

    bool Log = false;
    std::string Name;
    int Id = 0;
    FSMBase* FSM = nullptr; // the machine that the state is registered in
    float StateTimer = 0;   // seconds since the state was entered

private:
    friend class FSMBase;
    virtual const FSMBase* AsMachine() const { return nullptr; }
    StateBase* FindTarget(int toStateId) const;
    void WriteLog(std::string_view format) const;

    struct Way {
        int toStateId;
        std::unique_ptr<Transition> transition;
    };
    std::vector<Way> _transitionMap;
};

// Its transitions are checked first, whatever the machine's current state is.
struct Any : StateBase {
    Any() : StateBase(StateBase::Any) {}
};
// As the target of a transition: the machine that contains this one starts again.
struct Exit : StateBase {
    Exit() : StateBase(StateBase::Exit) {}
};
struct Entry : StateBase {
    Entry() : StateBase(StateBase::Entry) {}
};
// A state without behaviour.
struct None : StateBase {
    using StateBase::StateBase;
};

// Some of it has no caller yet.
class FSMBase : public StateBase {
public:
    void OnEnter() override;
    void OnUpdate() override;
    Transition* OnCheck() override;
    void OnExit() override;
    // Makes and links the states. The controller calls it for its layers, a machine for those nested in it.
    virtual void Init(FSMCtrl* ctrl);

    // The machine owns its states; a later one replaces one with the same id.
    template <class S> S* RegisterState(platform::Own<S> s) {
        S* state = s.get();
        Register(std::move(s));
        return state;
    }
    template <class... S> void RegisterStates(platform::Own<S>... states) { (RegisterState(std::move(states)), ...); }
    void DefaultState(const StateBase* s) { _defaultStateType = s->Id; }

    StateBase* GetState(int id) const;
    StateBase* GetCurState() const { return _curState; }
    const std::map<int, StateBase*>& GetStatesMap() const { return _stateMap; }
    bool IsInState(int id) const; // also when a machine nested in this one is
    void ChangeState(int id);
    bool ProcessTransition(); // takes the transition that is due, if any

    FSMCtrl* Ctrl = nullptr;

private:
    const FSMBase* AsMachine() const override { return this; }
    void Register(platform::Own<StateBase> s);

    StateBase* _curState = nullptr;
    int _defaultStateType = 0;
    std::map<int, StateBase*> _stateMap;
    std::vector<platform::Own<StateBase>> _states; // also those that were replaced, as transitions may start there
};

// Some of it has no caller yet.
class FSMCtrl {
public:
    FSMCtrl();

    void SetLayerFSM(int layer, platform::Own<FSMBase> fsm);
    int GetLayerCount() const { return static_cast<int>(_fsms.size()); }
    FSMBase* GetFSM(int layer) const { return _fsms.at(layer).get(); } // null for an empty layer
    void Start();                                                      // builds and enters one layer after the other
    void OnUpdate(); // each layer takes at most one transition, then updates its state
    bool IsInState(int id) const;

    // Parameters and triggers are shared by all layers. They keep their place as long as the controller lives.
    FSMParam<int>* MakeIntParam(int id, int defaultValue);
    FSMParam<float>* MakeFloatParam(int id, float defaultValue);
    FSMParam<bool>* MakeBoolParam(int id, bool defaultValue);
    void SetIntParam(int id, int value) { MakeIntParam(id, 0)->Value = value; }
    void SetFloatParam(int id, float value) { MakeFloatParam(id, 0)->Value = value; }
    void SetBoolParam(int id, bool value) { MakeBoolParam(id, false)->Value = value; }
    Trigger* MakeTrigger(int id);
    void SetTrigger(int id, bool value); // of a trigger that a machine has made
    void ResetTriggers();

    std::map<int, FSMParam<int>>& GetIntParams() { return _paramIntMap; }
    std::map<int, FSMParam<float>>& GetFloatParams() { return _paramFloatMap; }
    std::map<int, FSMParam<bool>>& GetBoolParams() { return _paramBoolMap; }
    std::map<int, Trigger>& GetTriggers() { return _triggerMap; }

    uint32_t guid; // names the controller in the logs of its states

private:
    std::vector<platform::Own<FSMBase>> _fsms; // one for each layer
    std::map<int, Trigger> _triggerMap;
    std::map<int, FSMParam<int>> _paramIntMap;
    std::map<int, FSMParam<float>> _paramFloatMap;
    std::map<int, FSMParam<bool>> _paramBoolMap;
};

} // namespace Tessar::FSM
