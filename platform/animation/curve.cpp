/*
 * Reads a curve of any value type from JSON, leaving to the derived type how keys are stored. Keys
 * whose time doesn't rise are reported and left out, as Evaluate searches by time.
 */
#include "platform/animation/curve.h"

#include <cmath>
#include <nlohmann/json.hpp>

namespace platform::detail {

void CurveType::Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const {
    Clear(to);
    // The first element decides: [30, 0, 0] is one vector that stays, [[0, [30, 0, 0]]] a list of
    // keys, and [] an empty curve.
    bool single = !from.is_array() || (!from.empty() && !from[0].is_array());
    if (single) return Value().Read(Add(to, 0, Ease::Default), from, context);
    float last = -INFINITY;
    for (size_t i = 0; i < from.size(); ++i) {
        ReadContext::Place place(context, std::to_string(i));
        auto& key = from[i];
        if (!key.is_array() || key.size() < 2 || key.size() > 3 || !key[0].is_number()) {
            context.Problem("expected [time, value] or [time, value, ease]");
            continue;
        }
        auto time = key[0].get<float>();
        if (!(time > last)) {
            context.Problem("each key comes after the one before it");
            continue;
        }
        last = time;
        auto ease = Ease::Default;
        if (key.size() > 2) FieldTypeOf<Ease>().Read(&ease, key[2], context);
        Value().Read(Add(to, time, ease), key[1], context);
    }
}

} // namespace platform::detail
