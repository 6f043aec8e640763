/*
 * Carries the buffs of a unit from being added to their end and answers questions about their
 * combined values. BuffMgr owns the groups and a group owns its buffs; time runs down that chain,
 * and endings run back up it, since an expired buff asks its group to remove it and an emptied
 * group asks the unit to remove the group. Events sent on the way can run handlers that change
 * these same lists. Loops that may trigger them therefore walk a copied list of references and
 * test each one before use.
 */
#include "combat/effects/buff.h"

#include <algorithm>

#include "app/data/affix_config.h"
#include "app/effect_manager.h"
#include "foundation/debugger.h"
#include "foundation/event_dispatcher.h"
#include "platform/core/random.h"
#include "units/unit.h"

namespace Tessar::Buff {

namespace {

constexpr int RandomlyTurned = 3; // the group whose effects lie on the ground, each turned differently

// Where the effects of a group hang: the unit, or a child of it.
platform::Ref<platform::Transform> EffectParent(const Unit& unit, const std::string& point) {
    // An empty or unknown child name falls back to the unit's own transform, which may itself be
    // null.
    auto child = point.empty() || !unit.transform() ? nullptr : unit.transform()->FindDeep(point);
    return child ? child : unit.transform();
}

template <class T> std::vector<platform::Ref<T>> RefsTo(const std::vector<platform::Own<T>>& owned) {
    std::vector<platform::Ref<T>> refs;
    for (auto& one : owned) refs.emplace_back(one.get());
    return refs;
}

// Moves ownership out to the caller, which keeps the object alive while its removal is still being
// handled. Something already taken is not found again and gives null, so a repeated removal does
// no harm.
template <class T> platform::Own<T> Take(std::vector<platform::Own<T>>& from, platform::Ref<T> what) {
    auto found = std::ranges::find_if(from, [&](auto& own) { return what == own.get(); });
    if (found == from.end()) return nullptr;
    // Has to come before erase, which destroys the slot and whatever it still owns.
    auto taken = std::move(*found);
    from.erase(found);
    return taken;
}

} // namespace

// ---- Buff

void Buff::OnAdd() {
    _exeTimer = 0;
    if (EventNotify) Notify(true);
    if (Log) utils::Debugger::LogError("增加Buff {0}", BuffType);
}

bool Buff::Expires(float deltaTime) const {
    // With a duration of 2, a timer at 1.5 and a step of 0.5, the sum reaches 2 and the buff
    // expires in this step. Other time types never do.
    return TimeType == BuffTimeType::LimitedTime && _exeTimer + deltaTime >= Duration;
}

void Buff::OnUpdate(float deltaTime) {
    // Asked before the timer advances, because Expires adds the step itself and would otherwise
    // count it twice.
    bool expires = Expires(deltaTime);
    _exeTimer += deltaTime;
    // The group destroys this buff during the call, so no member may be touched after it.
    if (expires && Owner) Owner->RemoveBuff(this);
}

void Buff::OnRemove() {
    if (EventNotify) Notify(false);
    if (Log) utils::Debugger::LogError("删除Buff {0}", BuffType);
}

int Buff::CompareTo(const Buff& other) const {
    auto order = [](auto a, auto b) { return a < b ? -1 : a > b; };
    if (int byType = order(BuffType, other.BuffType)) return byType;
    if (int byPriority = order(Priority, other.Priority)) return byPriority;
    // Age is that of the group, so buffs of one group with equal type and priority compare as
    // equal. So do buffs when either has no group.
    return Owner && other.Owner ? order(Owner->genTime, other.Owner->genTime) : 0;
}

void Buff::Notify(bool added) {
    // Without a group or a unit there is nobody to tell, and the event is dropped.
    auto unit = Owner ? Owner->Owner : nullptr;
    if (unit && unit->eventDispatcher)
        unit->eventDispatcher->Execute(Event::EventType::BuffUpdate, BuffUpdate{BuffType, added, this});
}

// ---- BuffGroup

void BuffGroup::AddBuff(platform::Own<Buff> buff) {
    // Only links and stores the buff. Its OnAdd runs later, from the OnAdd of the group, so the
    // buffs belong in the group before the manager receives it.
    buff->Owner = this;
    Buffs.push_back(std::move(buff));
}

void BuffGroup::RemoveBuff(platform::Ref<Buff> buff) {
    // Taken out of the list first, so a handler that asks for this type no longer finds the
    // removed buff.
    auto removed = Take(Buffs, buff);
    if (!removed) return;
    removed->OnRemove();
    // Cleared after OnRemove, which needs the group to reach the unit's dispatcher.
    removed->Owner = nullptr;
    // This can destroy the group itself and therefore stands last.
    if (Buffs.empty() && Owner) Owner->RemoveBuffGroup(this);
}

void BuffGroup::RemoveBuffByType(BuffType type, bool removeEventNotify) {
    for (auto& buff : Snapshot()) {
        if (!buff || buff->BuffType != type) continue;
        // OnRemove looks at this flag, so it must be cleared before the removal.
        if (removeEventNotify) buff->EventNotify = false;
        RemoveBuff(buff);
    }
}

bool BuffGroup::HasBuffType(BuffType type) const {
    return std::ranges::any_of(Buffs, [&](auto& buff) { return buff->BuffType == type; });
}

std::vector<platform::Ref<Buff>> BuffGroup::Snapshot() const { return RefsTo(Buffs); }

void BuffGroup::OnAdd() {
    // The buffs are announced before any effect is spawned, so a group that a handler takes back
    // leaves no effect behind.
    for (auto& buff : Snapshot())
        if (buff) buff->OnAdd();
    if (!Alive() || !Owner || !Config || !Config->effectPrefab) return; // a handler may have taken it back
    auto effect =
        EffectManager::Instance().SpwanCommonEffect(Config->effectPrefab, EffectParent(*Owner, Config->effectPoint));
    if (!effect) return;
    auto& place = effect->place();
    place.SetLocalPosition({0, 0, 0});
    // Multiplies the scale the prefab came with: 0.5 on a unit of scale 2 gives 1.
    place.SetLocalScale(place.localScale() * Owner->GetUnitScale());
    bool turned = Config->id == RandomlyTurned;
    place.SetLocalEulerAngles(turned ? platform::Vector3(-90, 0, platform::random::Range(0.0f, 180.0f))
                                     : platform::Vector3(0));
    _effs.push_back(effect);
}

void BuffGroup::OnRemove() {
    // A group that ended through its last buff arrives here empty, so no buff gets OnRemove twice.
    for (auto& buff : Snapshot())
        if (buff) buff->OnRemove();
    // The list is emptied before the loop starts, so the group holds no references to effects that
    // have been handed back.
    for (auto& effect : std::exchange(_effs, {}))
        if (effect) EffectManager::Instance().DespwanCommonEffect(effect);
    if (!Owner || !Owner->transform() || !Config || !Config->disposeEffectPrefab) return;
    auto& effects = EffectManager::Instance();
    // Without a parent the effect stays where the unit was; with one it moves along.
    auto parent = Config->disposeEffectFollow ? EffectParent(*Owner, Config->effectPoint) : nullptr;
    auto effect = effects.SpwanCommonEffect(Config->disposeEffectPrefab, parent);
    if (!effect) return;
    bool turned = Config->id == RandomlyTurned;
    effect->place().SetPosition(Owner->transform()->position());
    effect->place().SetEulerAngles(turned ? platform::Vector3(0, platform::random::Range(0.0f, 180.0f), 0)
                                          : platform::Vector3(0));
    // Not kept in _effs, because the group is ending. The delayed call hands the effect back
    // instead.
    effects.DespwanCommonEffectDelay(effect, turned ? 2 : 10);
}

void BuffGroup::OnUpdate(float deltaTime) {
    // Handlers only run where something ends, so only then the list needs a copy.
    if (std::ranges::none_of(Buffs, [&](auto& buff) { return buff->Expires(deltaTime); })) {
        for (auto& buff : Buffs) buff->OnUpdate(deltaTime);
        return;
    }
    // An ending buff erases itself from Buffs and may take the group with it; the copied list
    // outlives both.
    for (auto& buff : Snapshot())
        if (buff) buff->OnUpdate(deltaTime);
}

void BuffGroup::HideBuffEffs() {
    for (auto& effect : _effs)
        if (effect) effect->SetActive(false);
}

void BuffGroup::ShowBuffEffs() {
    for (auto& effect : _effs)
        if (effect) effect->SetActive(true);
}

// ---- BuffMgr

void BuffMgr::AddBuffGroup(platform::Own<BuffGroup> buffGroup) {
    auto* group = buffGroup.get();
    _buffs.push_back(std::move(buffGroup));
    // Called after the group is in the list, so handlers that query the manager already see its
    // buffs.
    group->OnAdd();
}

void BuffMgr::RemoveBuffGroup(platform::Ref<BuffGroup> buffGroup) {
    // Out of the list before OnRemove, so queries made by handlers no longer count it.
    if (auto removed = Take(_buffs, buffGroup)) removed->OnRemove();
}

void BuffMgr::OnUpdate(float deltaTime) {
    auto groups = std::move(_updateBuffs); // keeps its memory from frame to frame
    groups.clear();
    // Groups added during this update are not in the copy and first run in the next one; groups
    // removed meanwhile are skipped below.
    for (auto& group : _buffs) groups.emplace_back(group.get());
    for (auto& group : groups)
        if (group) group->OnUpdate(deltaTime);
    _updateBuffs = std::move(groups);
}

bool BuffMgr::HasBuffType(BuffType type) const {
    return std::ranges::any_of(_buffs, [&](auto& group) { return group->HasBuffType(type); });
}

// Walks the live lists in the order of adding, so the visitor must not add or remove buffs.
template <class Visit> void BuffMgr::EachOfType(BuffType type, Visit visit) const {
    for (auto& group : _buffs)
        for (auto& buff : group->Buffs)
            if (buff->BuffType == type) visit(*buff);
}

int BuffMgr::GetIntValueByType(BuffType type, int index, IntFormula formula, int defaultValue) const {
    if (!formula) formula = DefaultIntFormula;
    // The default is the starting value and takes part in the formula: with addition, 0 and buffs
    // of 10 and 15 give 25; with a maximum it acts as a lower limit. A buff with fewer parameters
    // than the index makes at() throw.
    EachOfType(type, [&](const Buff& buff) { defaultValue = formula(defaultValue, buff.Params_int.at(index - 1)); });
    return defaultValue;
}

float BuffMgr::GetFloatValueByType(BuffType type, int index, FloatFormula formula, float defaultValue) const {
    if (!formula) formula = DefaultFloatFormula;
    EachOfType(type, [&](const Buff& buff) { defaultValue = formula(defaultValue, buff.Params_float.at(index - 1)); });
    return defaultValue;
}

bool BuffMgr::GetBoolValueByType(BuffType type, bool checkValue) const {
    bool found = false;
    EachOfType(type,
               [&](const Buff& buff) { found |= !buff.Params_bool.empty() && buff.Params_bool[0] == checkValue; });
    return found;
}

// The pointer leads into the buff itself and is valid only while that buff and its parameter list
// last.
const std::string* BuffMgr::GetStringValueByType(BuffType type) const {
    const std::string* first = nullptr;
    EachOfType(type, [&](const Buff& buff) {
        if (!first && !buff.Params_string.empty()) first = &buff.Params_string[0];
    });
    return first;
}

void BuffMgr::RemoveBuffByType(BuffType type, bool removeEventNotify) {
    // Removing the last buff of a group can remove the group from _buffs, so the loop runs over a
    // copy.
    for (auto& group : RefsTo(_buffs))
        if (group) group->RemoveBuffByType(type, removeEventNotify);
}

void BuffMgr::RemoveBuffByTypeAndSource(BuffType type, SourceId source, bool removeEventNotify) {
    // The source belongs to the group, so buffs of the same type from other sources stay.
    for (auto& group : RefsTo(_buffs))
        if (group && group->Source == source) group->RemoveBuffByType(type, removeEventNotify);
}

void BuffMgr::RemoveBuffBySource(SourceId source) {
    for (auto& group : RefsTo(_buffs))
        if (group && group->Source == source) RemoveBuffGroup(group);
}

void BuffMgr::RemoveAll() {
    // A reference that has become null matches no owned group, so it needs no test. Groups that
    // handlers add meanwhile are not in the copy and stay.
    for (auto& group : RefsTo(_buffs)) RemoveBuffGroup(group);
}

void BuffMgr::HideBuffEffs() {
    for (auto& group : _buffs) group->HideBuffEffs();
}

void BuffMgr::ShowBuffEffs() {
    for (auto& group : _buffs) group->ShowBuffEffs();
}

} // namespace Tessar::Buff
