/*
 * Makes, copies, switches and destroys trees of objects and runs the callbacks of their
 * components. A change of switch or parent ends in UpdateActive, which first sets the active flags
 * of the whole subtree and then calls Wake or Rest on its components. Copies are built without a
 * scene, so no callback runs until links and pose are in place. Destroy runs the closing
 * callbacks, marks the tree dead and leaves the memory to FrameBin.
 */
#include "platform/scene/object.h"

#include <algorithm>
#include <unordered_map>

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/frame_lists.h"
#include "platform/scene/scene.h"
#include "platform/ui/rect_transform.h"

namespace platform {

// ---- making

SceneObject::SceneObject(std::string name) : name_(std::move(name)) { transform_.object_ = this; }

// Deleting a root frees its whole tree, which is why Destroy puts only the root into FrameBin.
SceneObject::~SceneObject() {
    for (auto* child : transform_.children_) delete child->object_.operator->(); // dead, but still held
    for (auto* component : components_) delete component;
}

Ref<SceneObject> SceneObject::CreateDormant(std::string name, Ref<Transform> parent) {
    Ref<SceneObject> object = new SceneObject(std::move(name));
    if (parent) object->transform_.SetParent(parent, false);
    return object;
}

Ref<SceneObject> SceneObject::Create(std::string name, Ref<Transform> parent) {
    auto object = CreateDormant(std::move(name), parent);
    if (!parent) {
        object->SetScene(&scenes::Current());
        object->UpdateActive();
    }
    return object;
}

SceneObject* SceneObject::CopyTree(SceneObject& source, Transform* parent, CopyContext& context,
                                   std::vector<std::pair<const Tracked*, Tracked*>>& copies) {
    auto* copy = new SceneObject(source.name_);
    copy->tag_ = source.tag_;
    copy->layer_ = source.layer_;
    copy->activeSelf_ = source.activeSelf_;
    copy->transform_.localPosition_ = source.transform_.localPosition_;
    copy->transform_.localRotation_ = source.transform_.localRotation_;
    copy->transform_.localScale_ = source.transform_.localScale_;
    copies.emplace_back(&source, copy);
    copies.emplace_back(&source.transform_, &copy->transform_);
    if (parent) {
        copy->transform_.parent_ = parent;
        parent->children_.push_back(&copy->transform_);
    }
    for (auto* component : source.components_) {
        auto& type = component->GetRecordType();
        auto* twin = static_cast<Component*>(type.create());
        // The copy is inactive, so Attach runs no callback while the twin still holds its default
        // values.
        copy->Attach(twin);
        type.Copy(twin->RecordAddress(), component->RecordAddress(), context);
        copies.emplace_back(component, twin);
    }
    for (auto* child : source.transform_.children_) CopyTree(*child->object_, &copy->transform_, context, copies);
    return copy;
}

Ref<SceneObject> SceneObject::CopyDormant(Ref<SceneObject> source, Ref<Transform> parent) {
    CopyContext context;
    std::vector<std::pair<const Tracked*, Tracked*>> copies;
    Ref<SceneObject> copy = CopyTree(*source, nullptr, context, copies);
    // Links wait until the tree is whole: a root component may refer to a child that had no copy
    // yet when its fields were copied. A link that leads out of the source tree has no twin and is
    // not reassigned here.
    if (!context.links.empty()) {
        std::unordered_map<const Tracked*, Tracked*> twins(copies.begin(), copies.end());
        for (auto& link : context.links)
            if (auto twin = twins.find(link.source); twin != twins.end()) link.type->Assign(link.field, twin->second);
    }
    if (parent) copy->transform_.SetParent(parent, false);
    return copy;
}

Ref<SceneObject> SceneObject::Instantiate(Ref<SceneObject> source, Vector3 position, const Quaternion& rotation,
                                          Ref<Transform> parent) {
    auto copy = CopyDormant(source);
    // The pose is written while the copy is dormant, so OnCreate and OnEnable already find it.
    // Under a parent it counts as local, since SetParent is told not to keep the world pose.
    copy->transform_.localPosition_ = position;
    copy->transform_.localRotation_ = rotation;
    if (parent) {
        copy->transform_.SetParent(parent, false);
    } else {
        copy->SetScene(&scenes::Current());
        copy->UpdateActive();
    }
    return copy;
}

Ref<SceneObject> SceneObject::Instantiate(Ref<SceneObject> source, Ref<Transform> parent) {
    return Instantiate(source, source->transform_.localPosition_, source->transform_.localRotation_, parent);
}

// ---- components

void SceneObject::Attach(Component* component) {
    component->object_ = this;
    component->callbacks_ = component->GetRecordType().callbacks;
    if (component->callbacks_ & Callbacks::Canvas) RectTransform::Attach(*this, *component);
    components_.push_back(component);
    if (active_) Wake(*component);
}

Ref<Component> SceneObject::AddComponent(const RecordType& type) {
    // The transform is refused because each object has one built in; a type without a create
    // function can't be made either. Both give null.
    auto* component = type.Is(Component::RecordFields()) && type.create && &type != &Transform::RecordFields()
                          ? static_cast<Component*>(type.create())
                          : nullptr;
    if (component) Attach(component);
    else log::Error("{} is no component that can be added", type.name);
    return component;
}

void SceneObject::RemoveComponent(Ref<Component> component) {
    if (!component || component->object_ != this || component == &transform_) return;
    auto& part = *component;
    // The callbacks run in closing order: OnDisable if it was running, OnDeactivate if the object
    // is active, OnDestroy if OnCreate ever ran.
    Rest(part);
    if (active_) Guarded(part.GetRecordType().name, [&] { part.OnDeactivate(); });
    part.StopAllRoutines();
    if (part.created_) Guarded(part.GetRecordType().name, [&] { part.OnDestroy(); });
    if (part.callbacks_ & Callbacks::Canvas) RectTransform::Detach(*this, part);
    // A callback above may have removed the component already; then nothing is erased and it
    // doesn't go into the bin twice.
    if (std::erase(components_, &part)) FrameBin::Put(&part);
}

// ---- switching on and off

void SceneObject::Wake(Component& component) {
    // Asked again after OnCreate, which may destroy the component or switch its object off.
    auto runs = [&] { return component.Alive() && component.object_ && component.object_->active_; };
    if (!runs()) return;
    auto* name = component.GetRecordType().name;
    // A disabled component on an active object still gets OnCreate, once in its life, but no
    // OnEnable.
    if (!component.created_) {
        component.created_ = true;
        FrameLists::Add(component);
        Guarded(name, [&] { component.OnCreate(); });
    }
    if (!runs() || !component.enabled || component.running_) return;
    // Set before the callback, so that a nested Wake from within OnEnable stops at the check
    // above.
    component.running_ = true;
    Guarded(name, [&] { component.OnEnable(); });
    if (!component.started_ && component.running_) FrameLists::WaitForStart(component);
}

void SceneObject::Rest(Component& component) {
    if (!component.running_) return;
    // Clearing running_ first keeps OnDisable from running twice if it leads back here.
    component.running_ = false;
    Guarded(component.GetRecordType().name, [&] { component.OnDisable(); });
}

void SceneObject::Activate(std::vector<Component*>& woken) {
    active_ = true;
    woken.insert(woken.end(), components_.begin(), components_.end());
    for (auto* child : transform_.children_)
        if (child->object_->activeSelf_ && !child->object_->active_) child->object_->Activate(woken);
}

void SceneObject::Deactivate(std::vector<Component*>& asleep) {
    active_ = false;
    asleep.insert(asleep.end(), components_.begin(), components_.end());
    for (auto* child : transform_.children_)
        if (child->object_->active_) child->object_->Deactivate(asleep);
}

void SceneObject::UpdateActive() {
    // Templates have no scene and thus stay inactive; dying_ lets Destroy switch the tree off
    // through this same path.
    bool active = scene_ && activeSelf_ && !dying_ && (!transform_.parent_ || transform_.parent_->object_->active_);
    if (active == active_) return;
    std::vector<Component*> changed; // all flags are set before the first callback
    if (active) {
        Activate(changed);
        for (auto* component : changed) Wake(*component);
        return;
    }
    Deactivate(changed);
    for (auto* component : changed) {
        if (!component->Alive() || component->object_->active_) continue; // an earlier callback changed it
        component->StopAllRoutines();
        Rest(*component);
        if (component->created_) Guarded(component->GetRecordType().name, [&] { component->OnDeactivate(); });
    }
}

void SceneObject::SetActive(bool on) {
    if (activeSelf_ == on) return;
    activeSelf_ = on;
    UpdateActive();
}

void SceneObject::SetLayer(int layer) {
    if (layer_ == layer) return;
    layer_ = layer;
    // The layer has no notice of its own: watchers hear of it through OnPoseChange. Children keep
    // their layers.
    transform_.TellWatchers();
}

// ---- the scene it is in

void SceneObject::SetScene(Scene* scene) {
    if (scene_ == scene || !Alive()) return;
    // Only roots stand in a scene's list; below them the recursion changes nothing but scene_.
    if (!transform_.parent_) {
        if (scene_) std::erase(scene_->roots_, &transform_);
        if (scene) scene->roots_.push_back(&transform_);
    }
    scene_ = scene;
    for (auto* child : transform_.children_) child->object_->SetScene(scene);
}

void SceneObject::KeepAcrossScenes() {
    // Leaving the parent comes first, because SetScene moves only a root between the lists.
    transform_.SetParent(nullptr);
    SetScene(&scenes::Surviving());
}

// ---- destroying

void SceneObject::Destroy() {
    if (dying_ || !Alive()) return;
    dying_ = true;
    std::vector<Ref<Component>> parts; // callbacks may take some out of this tree, which then live on
    GetComponentsInChildren(true, parts);
    UpdateActive();
    for (auto& part : parts) // a callback of a parent that becomes inactive may destroy this before its own turn
        if (part && part->running_) Rest(*part);
    for (auto& part : parts)
        if (part && part->created_ && part->transform()->IsChildOf(&transform_))
            Guarded(part->GetRecordType().name, [&] { part->OnDestroy(); });
    // Siblings() picks the list by parent_, so this must come before the parent is cleared.
    std::erase(transform_.Siblings(), &transform_);
    transform_.parent_ = nullptr;
    Bury();
    FrameBin::Put(this);
}

void SceneObject::Bury() {
    for (auto* component : components_) component->MarkDead();
    for (auto* child : transform_.children_) child->object_->Bury();
    transform_.MarkDead();
    MarkDead();
}

namespace {
struct Delayed {
    Ref<SceneObject> object;
    double due;
};
std::vector<Delayed> delayed;
} // namespace

// A delay of 2.5 seconds asked for at time 10 is due at 12.5. Several calls add several entries;
// the first to ripen destroys the object, and the others are then dropped.
void SceneObject::DestroyAfter(float seconds) { delayed.push_back({this, time::Exact() + seconds}); }

void SceneObject::DestroyDue() {
    // Entries whose object is already gone count as due too, which clears them out.
    auto due = [](const Delayed& entry) { return !entry.object || entry.due <= time::Exact(); };
    auto first = std::ranges::stable_partition(delayed, [&](auto& entry) { return !due(entry); }).begin();
    std::vector<Delayed> ripe(first, delayed.end()); // their callbacks may delay further ones
    delayed.erase(first, delayed.end());
    for (auto& entry : ripe)
        if (entry.object) entry.object->Destroy();
}

} // namespace platform
