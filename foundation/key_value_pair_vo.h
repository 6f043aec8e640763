/*
 * Pairs a key with a value, both value-initialised by default.
 */
#pragma once

namespace Tessar {

template <class K, class V> struct KeyValuePairVo {
    K key{};
    V value{};
};

} // namespace Tessar
