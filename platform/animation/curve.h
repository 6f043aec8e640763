#pragma once
// Values that change over time. In content a list of keys, each [time, value] or [time, value, ease], where the ease is
// that of the way to this key; or a single value that stays:
//
//     "speedCurve": [[0, 1], [0.5, 3, "OutQuad"]]
//     "rotation": [[0, [0, 0, 0]], [0.2, [30, 0, 0]], [0.4, [0, 0, 0]]]

#include <algorithm>

#include "platform/core/fields.h"
#include "platform/tween/between.h"
#include "platform/tween/ease.h"

namespace platform {

template <class T> struct CurveKey {
    float time = 0; // seconds, or whatever the curve runs over
    T value{};
    Ease ease = Ease::Default;
};

namespace detail {
struct CurveType : FieldType {
    virtual const FieldType& Value() const = 0;
    virtual void Clear(void* curve) const = 0;
    virtual void* Add(void* curve, float time, Ease ease) const = 0; // returns the new key's value
    void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const override;
};
} // namespace detail

template <class T> struct CurveOf {
    std::vector<CurveKey<T>> keys; // in order of time

    bool Empty() const { return keys.empty(); }
    float LastTime() const { return keys.empty() ? 0 : keys.back().time; }

    // Held before the first and after the last key.
    T Evaluate(float time) const {
        if (keys.empty()) return T{};
        if (time >= keys.back().time) return keys.back().value;
        if (time <= keys.front().time) return keys.front().value;
        auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey<T>::time);
        auto& from = next[-1];
        return Between(from.value, next->value, Eased(next->ease, (time - from.time) / (next->time - from.time)));
    }

    static const FieldType& GetFieldType();
};

using Curve = CurveOf<float>;
using VectorCurve = CurveOf<Vector3>;
using ColorCurve = CurveOf<Color>;
using SwitchCurve = CurveOf<bool>;

namespace detail {
template <class T> struct CurveTypeOf final : CurveType {
    const FieldType& Value() const override { return FieldTypeOf<T>(); }
    void Clear(void* curve) const override { static_cast<CurveOf<T>*>(curve)->keys.clear(); }
    void* Add(void* curve, float time, Ease ease) const override {
        return &static_cast<CurveOf<T>*>(curve)->keys.emplace_back(CurveKey<T>{time, T{}, ease}).value;
    }
    void Copy(void* to, const void* from, CopyContext&) const override {
        *static_cast<CurveOf<T>*>(to) = *static_cast<const CurveOf<T>*>(from);
    }
};
} // namespace detail

template <class T> const FieldType& CurveOf<T>::GetFieldType() {
    static const auto& type = *new detail::CurveTypeOf<T>;
    return type;
}

} // namespace platform
