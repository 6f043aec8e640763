#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <typeindex>
#include <unordered_map>

#include "foundation/singleton.h"

namespace Tessar {

// Idle objects that are made often, one queue for each class.
class PoolManager : public Singleton<PoolManager> {
public:
    static constexpr size_t MAX_SIZE = 20; // a queue that holds more takes nothing back, so it keeps 21

    template <class T> using Creater = std::function<std::shared_ptr<T>()>;

    template <class T> void RegistCreater(Creater<T> creater) { createrDic_[typeid(T)] = std::move(creater); }

    // The object that has been idle longest, else a new one; null when nothing can make one.
    template <class T> std::shared_ptr<T> Fetch() {
        auto& pool = poolDic_[typeid(T)];
        if (!pool.empty()) {
            auto object = std::static_pointer_cast<T>(std::move(pool.front()));
            pool.pop_front();
            return object;
        }
        auto creater = createrDic_.find(typeid(T));
        return creater == createrDic_.end() ? nullptr : std::static_pointer_cast<T>(creater->second());
    }

    // To the queue of the object's own class, whatever class it was fetched as.
    template <class T> void Return(std::shared_ptr<T> obj) {
        if (!obj) return;
        void* whole = obj.get();
        if constexpr (std::is_polymorphic_v<T>) whole = dynamic_cast<void*>(obj.get());
        const std::type_info& type = typeid(*obj.get());
        Keep(type, std::shared_ptr<void>(std::move(obj), whole));
    }

private:
    void Keep(std::type_index type, std::shared_ptr<void> object);

    std::unordered_map<std::type_index, std::deque<std::shared_ptr<void>>> poolDic_;
    std::unordered_map<std::type_index, Creater<void>> createrDic_;
};

} // namespace Tessar
