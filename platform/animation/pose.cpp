#include "platform/animation/pose.h"

namespace platform {
namespace {

Vector4 Pack(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
Quaternion Unpack(Vector4 v) { return Quaternion(v.w, v.x, v.y, v.z); }

// A described field of the given type, wherever among the object's components it first comes.
template <class T> std::pair<Ref<Component>, void*> FindField(SceneObject& object, std::string_view name) {
    for (auto& component : object.GetComponents<Component>()) {
        void* record = component->RecordAddress();
        for (auto* type = &component->GetRecordType(); type; record = type->toBase(record), type = type->base)
            for (auto& field : type->fields)
                if (field.name == name && &field.type() == &FieldTypeOf<T>()) return {component, field.at(record)};
    }
    return {};
}

} // namespace

int Pose::SlotOf(Kind kind, Ref<Transform> place, std::string_view field) {
    Slot slot{kind, place, nullptr, nullptr, {}};
    if (kind == Kind::Color) std::tie(slot.component, slot.field) = FindField<Color>(*place->gameObject(), field);
    if (kind == Kind::Number) std::tie(slot.component, slot.field) = FindField<float>(*place->gameObject(), field);
    if (kind >= Kind::Color && !slot.component) return -1;
    for (size_t i = 0; i < slots_.size(); ++i)
        if (slots_[i].kind == kind && slots_[i].place == place && slots_[i].field == slot.field) return static_cast<int>(i);
    slot.rest = Read(slot);
    slots_.push_back(slot);
    values_.push_back(slot.rest);
    moved_.push_back(false);
    movedBefore_.push_back(false);
    return static_cast<int>(slots_.size()) - 1;
}

const Pose::Bound& Pose::Bind(const std::shared_ptr<const AnimationClip>& clip) {
    for (auto& bound : bound_)
        if (bound.clip == clip) return bound;
    auto& bound = bound_.emplace_back(Bound{clip, {}});
    for (auto& part : clip->parts) {
        auto place = root_->Find(part.path);
        if (!place) continue;
        auto add = [&](Kind kind, auto& curve, std::string_view field = {}) {
            if (curve.Empty()) return;
            if (int slot = SlotOf(kind, place, field); slot >= 0) bound.tracks.push_back({slot, &curve});
        };
        add(Kind::Position, part.position);
        add(Kind::Rotation, part.rotation);
        add(Kind::Scale, part.scale);
        add(Kind::Active, part.active);
        add(Kind::Color, part.color, "color");
        for (auto& field : part.fields) add(Kind::Number, field.value, field.name);
    }
    return bound;
}

Vector4 Pose::Read(const Slot& slot) {
    switch (slot.kind) {
        case Kind::Position: return Vector4(slot.place->localPosition(), 0);
        case Kind::Rotation: return Pack(slot.place->localRotation());
        case Kind::Scale: return Vector4(slot.place->localScale(), 0);
        case Kind::Active: return Vector4(slot.place->gameObject()->activeSelf());
        case Kind::Color: {
            auto& color = *static_cast<Color*>(slot.field);
            return {color.r, color.g, color.b, color.a};
        }
        default: return Vector4(*static_cast<float*>(slot.field));
    }
}

void Pose::Write(Slot& slot, Vector4 value) {
    if (!slot.place) return; // destroyed meanwhile
    switch (slot.kind) {
        case Kind::Position: return slot.place->SetLocalPosition(Vector3(value));
        case Kind::Rotation: return slot.place->SetLocalRotation(Unpack(value));
        case Kind::Scale: return slot.place->SetLocalScale(Vector3(value));
        case Kind::Active: return slot.place->gameObject()->SetActive(value.x > 0);
        default: break;
    }
    if (!slot.component) return;
    if (slot.kind == Kind::Color) *static_cast<Color*>(slot.field) = {value.x, value.y, value.z, value.w};
    else *static_cast<float*>(slot.field) = value.x;
}

Vector4 Pose::Evaluate(Kind kind, const void* curve, float seconds) {
    switch (kind) {
        case Kind::Rotation: return Pack(FromEuler(static_cast<const VectorCurve*>(curve)->Evaluate(seconds)));
        case Kind::Active: return Vector4(static_cast<const SwitchCurve*>(curve)->Evaluate(seconds));
        case Kind::Color: {
            auto color = static_cast<const ColorCurve*>(curve)->Evaluate(seconds);
            return {color.r, color.g, color.b, color.a};
        }
        case Kind::Number: return Vector4(static_cast<const Curve*>(curve)->Evaluate(seconds));
        default: return Vector4(static_cast<const VectorCurve*>(curve)->Evaluate(seconds), 0);
    }
}

Vector4 Pose::Mix(Kind kind, Vector4 from, Vector4 to, float t) {
    if (kind == Kind::Rotation) return Pack(LerpRotation(Unpack(from), Unpack(to), t));
    return kind == Kind::Active ? to : Between(from, to, t);
}

void Pose::Begin() {
    std::swap(moved_, movedBefore_);
    std::ranges::fill(moved_, false);
    for (size_t i = 0; i < slots_.size(); ++i) values_[i] = slots_[i].rest;
}

void Pose::Apply(Layer& layer) {
    auto* bound = layer.clip ? &Bind(layer.clip) : nullptr;
    layer.owned.assign(slots_.size(), false);
    layer.from.resize(slots_.size());
    layer.fromOwned.resize(slots_.size());
    bool passes = layer.blend < 1;
    if (bound) {
        for (auto& track : bound->tracks) {
            auto slot = static_cast<size_t>(track.slot);
            auto kind = slots_[slot].kind;
            auto value = Evaluate(kind, track.curve, layer.seconds);
            if (passes) value = Mix(kind, layer.fromOwned[slot] ? layer.from[slot] : values_[slot], value, layer.blend);
            values_[slot] = value;
            layer.owned[slot] = moved_[slot] = true;
        }
    }
    if (!passes) return;
    for (size_t i = 0; i < slots_.size(); ++i) {
        if (!layer.fromOwned[i] || layer.owned[i]) continue;
        values_[i] = Mix(slots_[i].kind, layer.from[i], values_[i], layer.blend);
        layer.owned[i] = moved_[i] = true;
    }
}

void Pose::Write() {
    for (size_t i = 0; i < slots_.size(); ++i)
        if (moved_[i] || movedBefore_[i]) Write(slots_[i], values_[i]);
}

void Pose::Hold(Layer& layer) {
    layer.from = values_;
    layer.fromOwned = layer.owned;
    layer.fromOwned.resize(values_.size());
}

void Pose::Show(std::shared_ptr<const AnimationClip> clip, float seconds) {
    single_.clip = std::move(clip);
    single_.seconds = seconds;
    Begin();
    Apply(single_);
    Write();
}

} // namespace platform
