/*
 * Builds running buffs from configurations and hands them to units. An id is resolved to a group
 * configuration, each target gets a new group that shares it, and KindOf decides how the text
 * parameters of each buff are parsed. A permanent buff takes the same path with a configuration
 * made in memory. The remaining functions look up buff types and change nothing.
 */
#include "combat/effects/buff_factory.h"

#include <algorithm>

#include "app/resource_manager.h"
#include "combat/params.h"
#include "foundation/debugger.h"
#include "platform/core/time.h"
#include "units/unit.h"

namespace Tessar::Buff {

namespace {

constexpr BuffType elementBuffs[] = {BuffType::ST_FireFlag, BuffType::ST_IceSpdDown, BuffType::ST_IceFreeze,
                                     BuffType::ST_LightningStun, BuffType::ST_PoisonAmplifyDamage};

// The defaults describe a buff that is just present or absent: no numbers and no event.
struct Kind {
    int ints = 0, floats = 0; // parameters
    bool announced = false;
};

// Decides which parameters exist at run time. A type read through GetIntValueByType needs its
// integers declared here, or its list stays empty and the read throws.
Kind KindOf(BuffType type) {
    using enum BuffType;
    switch (type) {
    // clang-format off
    case ST_InverseSpace: case ST_FireFlag: case ST_IceFreeze: case ST_LightningStun:
        return {.announced = true};
    case ST_EpMax: case ST_HpMax: case ST_EsMax: case ST_EpCost: case ST_IceSpdDown: case ST_PoisonAmplifyDamage:
        return {.ints = 1, .announced = true};
    case ST_ViewRgRate: case ST_PickUpRg: case ST_AtkRg: case Bullet_Lifetime: case Bullet_FixedAngle:
        return {.floats = 1};
    case ST_AtkSpd: case ST_KillDropHpRate: case ST_EpRecover: case ST_CloseAtkDmg: case ST_AtkMoveSpd:
    case ST_MvSpdPct:
    case ST_AtkNone: case ST_AtkFire: case ST_AtkIce: case ST_AtkPoison: case ST_AtkLightning:
    case Bullet_Number: case Bullet_RandomAngle: case Bullet_ShockForce: case Bullet_IntervalPct:
    case Bullet_DeathCurveId:
        return {.ints = 1};
    case ST_CritNone: case ST_CritFire: case ST_CritIce: case ST_CritPoison: case ST_CritLightning:
        // Both integers are kept in order, so index 1 of GetIntValueByType reads the first and
        // index 2 the second.
        return {.ints = 2};
    case None: case ST_Invincible: case ST_Protect: case ST_CloseAtkRebound: case ST_SuperShield:
    case ST_ResistNone: case ST_ResistFire: case ST_ResistIce: case ST_ResistPoison: case ST_ResistLightning:
    case Bullet_Through: case Bullet_Follow: case Bullet_Reflect:
        break;
    }
    // clang-format on
    return {};
}

} // namespace

platform::Own<Buff> BuffFactory::CreateBuff(BuffType buffType, const std::vector<std::string>& params_str) {
    auto buff = platform::Make<Buff>();
    auto kind = KindOf(buffType);
    buff->BuffType = buffType;
    buff->EventNotify = kind.announced;
    // Takes as many strings as the kind asks for and ignores the rest: "10" and "50" become two
    // integers for ST_CritNone but only 10 for ST_AtkNone. Integers and floats both start at
    // string 0, which works because no kind has both.
    for (int i = 0; i < kind.ints; ++i) buff->Params_int.push_back(ParamInt(params_str, i, buffType));
    for (int i = 0; i < kind.floats; ++i) buff->Params_float.push_back(ParamFloat(params_str, i, buffType));
    return buff;
}

void BuffHelper::AddBuffGroup(std::shared_ptr<const BuffGroupConfig> buff_data, SourceId source,
                              std::initializer_list<platform::Ref<Unit>> targets) {
    if (!buff_data) return utils::Debugger::LogError("a buff group to be applied is missing in its configuration");
    // Targets must not be null, as each is used without a test.
    for (auto target : targets) {
        auto group = platform::Make<BuffGroup>();
        group->Config = buff_data;
        group->Source = source;
        group->genTime = platform::time::SinceStart();
        for (auto& entry : buff_data->buffs) {
            auto buff = BuffFactory::CreateBuff(entry.type, entry.params_value);
            // Time type and duration come from the group configuration, so the buffs of a limited
            // group run out in the same update.
            buff->TimeType = buff_data->timeType;
            buff->Duration = buff_data->duration;
            group->AddBuff(std::move(buff));
        }
        // Handed over only when complete, since adding a group announces the buffs that are in it.
        target->AddBuffGroup(std::move(group));
    }
}

void BuffHelper::AddBuffGroup(int buffGroupId, SourceId source, std::initializer_list<platform::Ref<Unit>> targets) {
    auto path = fmt::format("Prefabs/Config/Buff/{}.asset", buffGroupId);
    if (auto config = ResourceManager::Instance().SyncLoad<BuffGroupConfig>(path, 0, true))
        AddBuffGroup(config, source, targets);
    else utils::Debugger::LogError("{0}不存在", path);
}

void BuffHelper::AddPermanentBuff(BuffType type, std::vector<std::string> params, SourceId source,
                                  platform::Ref<Unit> target) {
    // The group keeps a shared pointer to this configuration, so it lives on after the function
    // returns. No duration is needed, because a permanent buff never expires.
    auto group = std::make_shared<BuffGroupConfig>();
    group->timeType = BuffTimeType::Permanent;
    group->buffs.push_back({type, std::move(params)});
    AddBuffGroup(group, source, {target});
}

bool BuffHelper::HasElementBuff(const BuffMgr& buffMgr) {
    // Asks the manager once per listed type and stops at the first one present.
    return std::ranges::any_of(elementBuffs, [&](BuffType type) { return buffMgr.HasBuffType(type); });
}

bool BuffHelper::IsElementBuff(BuffType type) {
    return std::ranges::find(elementBuffs, type) != std::end(elementBuffs);
}

const BuffConfig* BuffExtension::GetBuffByType(const BuffGroupConfig& buff_data, BuffType buffType) {
    // Returns the first match as a pointer into the configuration, valid while that and its buff
    // list stay unchanged; null when the type is absent.
    for (auto& entry : buff_data.buffs)
        if (entry.type == buffType) return &entry;
    return nullptr;
}

} // namespace Tessar::Buff
