/*
 * Queues a returned object only once, so that two fetches cannot hand out the same one.
 */
#include "foundation/pool_manager.h"

#include <algorithm>

namespace Tessar {

void PoolManager::Keep(std::type_index type, std::shared_ptr<void> object) {
    auto& pool = poolDic_[type];
    if (pool.size() > MAX_SIZE || std::ranges::find(pool, object) != pool.end()) return;
    pool.push_back(std::move(object));
}

} // namespace Tessar
