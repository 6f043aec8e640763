/*
 * Runs the registered handlers each frame, using pooled records. Update works on a copy of the
 * valid ones, so a handler may add or remove others meanwhile. Removal only marks a record; the
 * sweep at the end of Update takes it out and returns it to the pool.
 */
#include "foundation/update_manager.h"

#include <algorithm>

#include "foundation/debugger.h"
#include "foundation/pool_manager.h"

namespace Tessar {

void UpdateManager::Init() {
    if (_inited) return;
    _inited = true;
    PoolManager::Instance().RegistCreater<Updater>([] { return std::make_shared<Updater>(); });
}

bool UpdateManager::IsValid(const Updater& updater) {
    return !updater.markDeleted && (!updater.checkGameObject || updater.gameObject);
}

std::shared_ptr<UpdateManager::Updater> UpdateManager::Find(const platform::Action& action) const {
    // Skips marked records, so a handler that is removed and added again in one frame gets a new
    // record at the end of the order.
    for (auto& updater : _updaters)
        if (!updater->markDeleted && updater->action == action) return updater;
    return nullptr;
}

void UpdateManager::AddHandler(platform::Action action, platform::Ref<platform::SceneObject> go) {
    if (!action) return;
    // Fetch gives null for an empty pool unless the creater has been registered.
    Init();
    if (Find(action)) return;
    auto updater = PoolManager::Instance().Fetch<Updater>();
    *updater = {go, static_cast<bool>(go), std::move(action), false};
    _updaters.push_back(std::move(updater));
}

void UpdateManager::RemoveHandler(const platform::Action& action) {
    if (auto updater = Find(action)) updater->markDeleted = true;
}

void UpdateManager::Update() {
    _runUpdaters.clear();
    std::ranges::copy_if(_updaters, std::back_inserter(_runUpdaters), [](auto& updater) { return IsValid(*updater); });
    for (auto& updater : _runUpdaters) {
        if (!IsValid(*updater)) continue; // since an earlier handler of this frame
        // A handler that throws is logged and does not keep the later ones from running.
        try {
            updater->action();
        } catch (const std::exception& e) {
            utils::Debugger::LogError(e);
        }
    }
    std::erase_if(_updaters, [](auto& updater) {
        if (IsValid(*updater)) return false;
        updater->action = nullptr; // with all that it holds
        PoolManager::Instance().Return(updater);
        return true;
    });
}

} // namespace Tessar
