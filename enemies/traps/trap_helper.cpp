/*
 * Makes a trap from the prefab of its id, puts it at height 0 and gives it to TrapManager to own.
 * The limit per id is checked before anything is loaded, so a refused trap costs no instance.
 */
#include "enemies/traps/trap_helper.h"

#include <fmt/core.h>

#include "app/resource_manager.h"
#include "enemies/traps/trap.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "platform/assets/template.h"

namespace Tessar {

platform::Ref<Trap> TrapHelper::CreateTrap(int trapId, platform::Vector3 position) {
    auto& manager = TrapManager::Instance();
    if (manager.GetTrapCountById(trapId) >= GameConst::TrapCountLimit) return nullptr;
    auto path = fmt::format("Prefabs/Trap/Trap_{}.prefab", trapId);
    auto model = ResourceManager::Instance().SyncLoad<platform::Template>(path);
    if (!model) return nullptr; // the loader has told
    auto body = model->Instantiate();
    body->place().SetPosition({position.x, 0, position.z});
    if (auto def = body->GetComponent<TrapDef>()) return manager.AddTrap(def);
    utils::Debugger::LogError("{0} lacks its TrapDef", path);
    // Without a TrapDef no manager takes the body over, so it has to be destroyed here or it would
    // stay in the scene.
    body->Destroy();
    return nullptr;
}

} // namespace Tessar
