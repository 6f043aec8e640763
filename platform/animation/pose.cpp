/*
 * Plays clips on an object through slots, one for each property that clips move, with its value
 * packed into a Vector4. A picture takes Begin, which sets all values to rest, then Apply for each
 * layer from the lowest up, then Write, the only step that changes the scene. Apply binds a clip
 * when it first meets it, so slots may be added in the middle of a picture. They are never
 * removed, since tracks and layers refer to them by index.
 */
#include "platform/animation/pose.h"

#include "platform/render/renderer.h"
#include "platform/ui/rect_transform.h"

namespace platform {
namespace {

Vector4 Pack(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
// Quaternion's constructor takes w first, while Pack puts it last.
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
    Slot slot{kind, place, nullptr, nullptr, 0, {}};
    if (kind == Kind::Color) std::tie(slot.component, slot.field) = FindField<Color>(*place->gameObject(), field);
    if (kind == Kind::Number) std::tie(slot.component, slot.field) = FindField<float>(*place->gameObject(), field);
    if (kind == Kind::Material) {
        slot.component = place->gameObject()->GetComponent<Renderer>();
        slot.property = PropertyId(field);
    }
    // Relies on the order of Kind: from Color on, a slot needs a component, while those before it
    // need only the transform.
    if (kind >= Kind::Color && !slot.component) return -1;
    // Clips that move the same thing must share a slot. With one each, the second might take for
    // its rest what the first had already moved.
    auto same = [&](const Slot& other) {
        return other.kind == kind && other.place == place && other.field == slot.field &&
               other.property == slot.property;
    };
    if (auto known = std::ranges::find_if(slots_, same); known != slots_.end())
        return static_cast<int>(known - slots_.begin());
    slot.rest = Read(slot);
    slots_.push_back(slot);
    // Begin has already run when a clip is bound within a picture, so a new slot has to start at
    // rest by itself.
    values_.push_back(slot.rest);
    moved_.push_back(false);
    movedBefore_.push_back(false);
    return static_cast<int>(slots_.size()) - 1;
}

// Looks up the parts of a clip only once. Bound holds the clip, and so keeps the curves alive that
// its tracks point to. The reference lasts until another new clip is bound, as bound_ may then
// move.
const Pose::Bound& Pose::Bind(const std::shared_ptr<const AnimationClip>& clip) {
    for (auto& bound : bound_)
        if (bound.clip == clip) return bound;
    auto& bound = bound_.emplace_back(Bound{clip, {}});
    for (auto& part : clip->parts) {
        auto place = root_->Find(part.path);
        if (!place) place = root_->FindDeep(part.path);
        if (!place) continue;
        auto add = [&](Kind kind, auto& curve, std::string_view field = {}, bool offset = false) {
            if (curve.Empty()) return;
            int slot = SlotOf(kind, place, field);
            if (slot >= 0) bound.tracks.push_back({slot, &curve, offset});
        };
        add(Kind::Position, part.position);
        // Shares the slot of the position but counts from its rest: with a rest of x = 100 and a
        // curve at 5, the part stands at 105.
        add(Kind::Position, part.offset, {}, true);
        add(Kind::Rotation, part.rotation);
        add(Kind::Scale, part.scale);
        add(Kind::Active, part.active);
        add(Kind::Color, part.color, "color");
        for (auto& field : part.fields)
            add(field.name.starts_with('_') ? Kind::Material : Kind::Number, field.value, field.name);
    }
    return bound;
}

Vector4 Pose::Read(const Slot& slot) {
    switch (slot.kind) {
    case Kind::Position:
        if (auto* rect = slot.place->rect()) return Vector4(rect->anchoredPosition, 0, 0);
        return Vector4(slot.place->localPosition(), 0);
    case Kind::Rotation: return Pack(slot.place->localRotation());
    case Kind::Scale: return Vector4(slot.place->localScale(), 0);
    case Kind::Active: return Vector4(slot.place->gameObject()->activeSelf());
    case Kind::Color: {
        auto& color = *static_cast<Color*>(slot.field);
        return {color.r, color.g, color.b, color.a};
    }
    case Kind::Material: {
        auto material = static_cast<Renderer&>(*slot.component).SharedMaterial();
        return Vector4(material ? material->GetFloat(slot.property) : 0);
    }
    default: return Vector4(*static_cast<float*>(slot.field));
    }
}

void Pose::Write(Slot& slot, Vector4 value) {
    if (!slot.place || (slot.kind >= Kind::Color && !slot.component)) return; // destroyed meanwhile
    switch (slot.kind) {
    case Kind::Position:
        // Has to choose as Read does, since rest is an anchored position for a rect and a local
        // one otherwise.
        if (auto* rect = slot.place->rect()) rect->SetAnchoredPosition(Vector2(value));
        else slot.place->SetLocalPosition(Vector3(value));
        break;
    case Kind::Rotation: slot.place->SetLocalRotation(Unpack(value)); break;
    case Kind::Scale: slot.place->SetLocalScale(Vector3(value)); break;
    case Kind::Active: slot.place->gameObject()->SetActive(value.x > 0); break;
    case Kind::Color: *static_cast<Color*>(slot.field) = {value.x, value.y, value.z, value.w}; break;
    case Kind::Number: *static_cast<float*>(slot.field) = value.x; break;
    case Kind::Material:
        if (auto material = static_cast<Renderer&>(*slot.component).material())
            material->SetFloat(slot.property, value.x);
    }
}

// Only the kind tells what the curve points to, so each cast must match the curve that Bind adds
// under that kind. Rotations come as Euler angles and are mixed as quaternions.
Vector4 Pose::Evaluate(Kind kind, const void* curve, float seconds) {
    switch (kind) {
    case Kind::Rotation: return Pack(FromEuler(static_cast<const VectorCurve*>(curve)->Evaluate(seconds)));
    case Kind::Active: return Vector4(static_cast<const SwitchCurve*>(curve)->Evaluate(seconds));
    case Kind::Color: {
        auto color = static_cast<const ColorCurve*>(curve)->Evaluate(seconds);
        return {color.r, color.g, color.b, color.a};
    }
    case Kind::Number:
    case Kind::Material: return Vector4(static_cast<const Curve*>(curve)->Evaluate(seconds));
    default: return Vector4(static_cast<const VectorCurve*>(curve)->Evaluate(seconds), 0);
    }
}

// A switch has no halfway: it takes the new state at once, even at t = 0.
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
    // Comes before the sizing below, because binding may add slots.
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
            if (track.offset) value += slots_[slot].rest;
            // A slot that this layer moved at the time of Hold starts from the held value, another
            // from what the layers below gave in this picture.
            if (passes) value = Mix(kind, layer.fromOwned[slot] ? layer.from[slot] : values_[slot], value, layer.blend);
            values_[slot] = value;
            layer.owned[slot] = moved_[slot] = true;
        }
    }
    if (!passes) return;
    // What the held pose moved and the new clip doesn't goes over to the layers below, or to rest.
    // It counts as owned meanwhile, so that another Hold on the way takes it along. At a blend of
    // 1 the layer lets go of it.
    for (size_t i = 0; i < slots_.size(); ++i) {
        if (!layer.fromOwned[i] || layer.owned[i]) continue;
        values_[i] = Mix(slots_[i].kind, layer.from[i], values_[i], layer.blend);
        layer.owned[i] = moved_[i] = true;
    }
}

void Pose::Write() {
    // A slot moved in the last picture but not in this one is written once more, with its rest,
    // and then left alone.
    for (size_t i = 0; i < slots_.size(); ++i)
        if (moved_[i] || movedBefore_[i]) Write(slots_[i], values_[i]);
}

// Belongs after Apply and before the next Begin, which overwrites values_. Layers applied after
// this one may have added slots that its owned doesn't cover, hence the resize.
void Pose::Hold(Layer& layer) {
    layer.from = values_;
    layer.fromOwned = layer.owned;
    layer.fromOwned.resize(values_.size());
}

// Without a clip, what the last picture moved goes back to rest.
void Pose::Show(std::shared_ptr<const AnimationClip> clip, float seconds) {
    single_.clip = std::move(clip);
    single_.seconds = seconds;
    Begin();
    Apply(single_);
    Write();
}

} // namespace platform
