#pragma once
// What lets a transition be taken. Conditions are written as values and combined:
//     ConditionAnd{ConditionTrigger(hit), ConditionNot(ConditionTimer(2))}

#include <concepts>
#include <functional>
#include <initializer_list>
#include <memory>
#include <vector>

namespace Tessar::FSM {

class Transition;

template <class T> struct FSMParam { T Value{}; };

// Stays set until a transition that asks for it is taken, or until somebody clears it.
struct Trigger {
    void Action() { Value = false; }
    bool Value = false;
};

class Condition {
public:
    virtual ~Condition() = default;
    virtual bool Check(const Transition& transition) const = 0;
    virtual void Action() const {} // when the transition is taken
};

// Several transitions may share one condition.
class ConditionPtr : public std::shared_ptr<const Condition> {
public:
    ConditionPtr() = default;
    template <std::derived_from<Condition> C>
    ConditionPtr(C condition) : shared_ptr(std::make_shared<C>(std::move(condition))) {}
};

class ConditionOK : public Condition {
public:
    bool Check(const Transition&) const override { return true; }
};

class ConditionFunc : public Condition {
public:
    explicit ConditionFunc(std::function<bool(const Transition&)> checkFunc) : _checkFunc(std::move(checkFunc)) {}
    bool Check(const Transition& transition) const override { return _checkFunc(transition); }

private:
    std::function<bool(const Transition&)> _checkFunc;
};

// The state that the transition leaves has lasted this many seconds.
class ConditionTimer : public Condition {
public:
    explicit ConditionTimer(float time) : _time(time) {}
    bool Check(const Transition& transition) const override;

private:
    float _time;
};

class ConditionTimerParam : public Condition {
public:
    explicit ConditionTimerParam(const FSMParam<float>* param) : _param(param) {}
    bool Check(const Transition& transition) const override;

private:
    const FSMParam<float>* _param;
};

class ConditionTrigger : public Condition {
public:
    explicit ConditionTrigger(Trigger* trigger) : _trigger(trigger) {}
    bool Check(const Transition&) const override { return _trigger->Value; }
    void Action() const override { _trigger->Action(); }

private:
    Trigger* _trigger;
};

enum class Compare { Equals, NotEquals, Bigger, Smaller, NotBigger, NotSmaller };

// The parameter stands on the left, the value on the right.
template <class T> class ConditionParam : public Condition {
public:
    ConditionParam(const FSMParam<T>* param, T value, Compare compare)
        : _param(param), _value(value), _compare(compare) {}
    bool Check(const Transition&) const override {
        if (_compare == Compare::Equals) return _param->Value == _value;
        if (_compare == Compare::NotEquals) return _param->Value != _value;
        if constexpr (std::same_as<T, bool>) return false; // flags have no order
        switch (_compare) {
        case Compare::Bigger: return _param->Value > _value;
        case Compare::Smaller: return _param->Value < _value;
        case Compare::NotBigger: return _param->Value <= _value;
        case Compare::NotSmaller: return _param->Value >= _value;
        default: return false;
        }
    }

private:
    const FSMParam<T>* _param;
    T _value;
    Compare _compare;
};

class ConditionAnd : public Condition {
public:
    ConditionAnd(std::initializer_list<ConditionPtr> array) : _array(array) {}
    bool Check(const Transition& transition) const override;
    void Action() const override;

private:
    std::vector<ConditionPtr> _array;
};

// Taking the transition consumes the triggers of all its parts.
class ConditionOr : public Condition {
public:
    ConditionOr(std::initializer_list<ConditionPtr> array) : _array(array) {}
    bool Check(const Transition& transition) const override;
    void Action() const override;

private:
    std::vector<ConditionPtr> _array;
};

class ConditionNot : public Condition {
public:
    explicit ConditionNot(ConditionPtr a) : _a(std::move(a)) {}
    bool Check(const Transition& transition) const override { return !_a->Check(transition); }
    void Action() const override { _a->Action(); }

private:
    ConditionPtr _a;
};

} // namespace Tessar::FSM
