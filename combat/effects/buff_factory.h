#pragma once
// Where buffs come from.

#include <initializer_list>

#include "app/data/affix_config.h"
#include "combat/effects/buff.h"

namespace Tessar::Buff {

struct BuffFactory {
    // Reads the parameters that the type takes. Missing or malformed ones are logged and count as 0.
    static platform::Own<Buff> CreateBuff(BuffType buffType, const std::vector<std::string>& params_str);
};

// Some of it has no caller yet.
struct BuffHelper {
    // Each target gets a group of its own. The source is what takes it back, see BuffMgr::RemoveBuffBySource.
    static void AddBuffGroup(std::shared_ptr<const BuffGroupConfig> buff_data, SourceId source,
                             std::initializer_list<platform::Ref<Unit>> targets);
    static void AddBuffGroup(int buffGroupId, SourceId source, std::initializer_list<platform::Ref<Unit>> targets);

    // One buff that stays until its source takes it back.
    static void AddPermanentBuff(BuffType type, std::vector<std::string> params, SourceId source,
                                 platform::Ref<Unit> target);

    // The marks that elements leave on a unit: burning, slowed, frozen, stunned, poisoned.
    static bool HasElementBuff(const BuffMgr& buffMgr);
    static bool IsElementBuff(BuffType type);
};

struct BuffExtension {
    static const BuffConfig* GetBuffByType(const BuffGroupConfig& buff_data, BuffType buffType); // the first, or null
};

struct BuffUtil { // to fold buffs with; some have no caller yet
    static int IntMax(int a, int b) { return a > b ? a : b; }
    static float FloatMax(float a, float b) { return a > b ? a : b; }
};

} // namespace Tessar::Buff
