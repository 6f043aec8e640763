#pragma once
// Buffs: typed modifiers on a unit. They do nothing by themselves; whoever owns a behaviour asks the unit's BuffMgr.

#include <memory>
#include <string>
#include <vector>

#include "combat/effects/buff_type.h"
#include "combat/source_id.h"
#include "platform/core/ref.h"

namespace platform {
class SceneObject;
}
namespace Tessar {
class Unit;
struct BuffGroupConfig;
} // namespace Tessar

namespace Tessar::Buff {

class BuffGroup;

// Some of it has no caller yet.
class Buff : public platform::Tracked {
public:
    platform::Ref<BuffGroup> Owner; // null once it was removed
    Tessar::Buff::BuffType BuffType = {};
    BuffTimeType TimeType = {}; // only LimitedTime ones end by themselves
    int Priority = 0;
    float Duration = 0;       // seconds
    bool EventNotify = false; // the unit is told of its coming and going
    bool Log = false;
    std::vector<float> Params_float;
    std::vector<int> Params_int;
    std::vector<char> Params_bool;
    std::vector<std::string> Params_string;

    void OnAdd();
    void OnUpdate(float deltaTime);
    bool Expires(float deltaTime) const; // in the next OnUpdate
    void OnEffect() {}
    void OnRemove();
    int CompareTo(const Buff& other) const; // by type, priority and age

private:
    void Notify(bool added);
    float _exeTimer = 0; // seconds since it was added
};

// What the event BuffUpdate brings.
struct BuffUpdate {
    Tessar::Buff::BuffType type;
    bool added; // else removed
    platform::Ref<Buff> buff;
};

// The buffs that one application of a configuration gave. Ends with its last buff.
class BuffGroup : public platform::Tracked {
public:
    int id = 0;
    platform::Ref<Unit> Owner;
    SourceId Source;
    std::shared_ptr<const BuffGroupConfig> Config;
    float genTime = 0; // game time of its making, seconds
    std::vector<platform::Own<Buff>> Buffs;

    void AddBuff(platform::Own<Buff> buff);
    void RemoveBuff(platform::Ref<Buff> buff);
    void RemoveBuffByType(BuffType type, bool removeEventNotify); // with `removeEventNotify` nobody is told
    bool HasBuffType(BuffType type) const;

    void OnAdd();
    void OnRemove();
    void OnUpdate(float deltaTime);

    void HideBuffEffs();
    void ShowBuffEffs();

private:
    std::vector<platform::Ref<Buff>> Snapshot() const;
    std::vector<platform::Ref<platform::SceneObject>> _effs;
};

// Some of it has no caller yet.
class BuffMgr {
public:
    using IntFormula = int (*)(int, int);
    using FloatFormula = float (*)(float, float);

    void AddBuffGroup(platform::Own<BuffGroup> buffGroup);
    void RemoveBuffGroup(platform::Ref<BuffGroup> buffGroup);
    void OnUpdate(float deltaTime);

    bool HasBuffType(BuffType type) const;
    // Folds parameter `index` (from 1) of all buffs of the type, from `defaultValue` on; without a formula it adds.
    int GetIntValueByType(BuffType type, int index = 1, IntFormula formula = nullptr, int defaultValue = 0) const;
    float GetFloatValueByType(BuffType type, int index = 1, FloatFormula formula = nullptr,
                              float defaultValue = 0) const;
    bool GetBoolValueByType(BuffType type, bool checkValue) const; // some buff has this value
    const std::string* GetStringValueByType(BuffType type) const;  // of the first one, or null
    static int DefaultIntFormula(int a, int b) { return a + b; }
    static float DefaultFloatFormula(float a, float b) { return a + b; }

    void RemoveBuffByType(BuffType type, bool removeEventNotify = false);
    void RemoveBuffByTypeAndSource(BuffType type, SourceId source, bool removeEventNotify = false);
    void RemoveBuffBySource(SourceId source);
    void RemoveAll();

    void HideBuffEffs();
    void ShowBuffEffs();

private:
    template <class Visit> void EachOfType(BuffType type, Visit visit) const;

    std::vector<platform::Own<BuffGroup>> _buffs;       // in the order in which they were added
    std::vector<platform::Ref<BuffGroup>> _updateBuffs; // those of the present frame
};

} // namespace Tessar::Buff
