#pragma once

#include <cstddef>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Tessar {

// A map that is walked in the order in which its keys came. A new value for a known key takes the old one's place.
template <class K, class V> class OrderedMap {
public:
    V* Find(const K& key) {
        auto found = places_.find(key);
        return found == places_.end() ? nullptr : &entries_[found->second].second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    void Set(const K& key, V value) {
        auto [place, isNew] = places_.emplace(key, entries_.size());
        if (isNew) entries_.emplace_back(key, std::move(value));
        else entries_[place->second].second = std::move(value);
    }
    void Clear() {
        places_.clear();
        entries_.clear();
    }

    size_t Count() const { return entries_.size(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

private:
    std::vector<std::pair<K, V>> entries_;
    std::unordered_map<K, size_t> places_;
};

} // namespace Tessar
