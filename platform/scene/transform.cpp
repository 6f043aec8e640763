/*
 * Derives world poses from local ones and keeps the order of the tree. Setters store local values
 * and call Changed, which marks the subtree stale and tells watchers; World works the pose out
 * again at the next read, climbing through stale parents. World-space setters first convert into
 * the parent's space. SetParent moves a transform between the lists of children and roots, hands
 * on the scene, and ends in UpdateActive of its object.
 */
#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "platform/core/log.h"
#include "platform/scene/object.h"
#include "platform/scene/scene.h"
#include "platform/scene/transform.h"
#include "platform/ui/rect_transform.h"

namespace platform {
namespace {
Vector3 Divide(Vector3 a, Vector3 b) { // a scale of 0 has no inverse; 0 is the nearest safe result
    return {b.x != 0 ? a.x / b.x : 0, b.y != 0 ? a.y / b.y : 0, b.z != 0 ? a.z / b.z : 0};
}
} // namespace

// A child at x = 1 under a parent at x = 10 with scale 2 and no rotation stands at 10 + 2 * 1 =
// 12. Reading a child also refreshes its parents, so below a stale transform everything is stale,
// on which Changed relies.
const Transform::Pose& Transform::World() const {
    if (!stale_) return world_;
    stale_ = false;
    if (parent_) {
        auto& outer = parent_->World();
        world_.position = outer.position + outer.rotation * (outer.scale * localPosition());
        world_.rotation = outer.rotation * localRotation_;
        world_.scale = outer.scale * localScale_;
    } else {
        world_ = {localPosition(), localRotation_, localScale_};
    }
    return world_;
}

// Watchers are told once per run of changes: until someone reads the pose again, further changes
// stay silent.
void Transform::Changed() {
    if (stale_) return; // nobody has read it since the last change, nor that of any child
    stale_ = true;
    ++version_;
    TellWatchers();
    for (auto* child : children_) child->Changed();
}

Vector3 Transform::PositionOfRect() const { return Vector3(rect_->LocalPosition(), localPosition_.z); }

void Transform::TellWatchers() {
    for (auto* watcher = watchers_; watcher; watcher = watcher->next_) watcher->OnPoseChange();
}

// The list is strung through the watchers themselves, so one must be unwatched before it goes and
// can't be in two lists.
void Transform::Watch(PoseWatcher& watcher) {
    watcher.next_ = watchers_;
    watchers_ = &watcher;
}

void Transform::Unwatch(PoseWatcher& watcher) {
    auto** at = &watchers_;
    while (*at && *at != &watcher) at = &(*at)->next_;
    if (*at) *at = watcher.next_;
}

void Transform::SetLocalPosition(Vector3 position) {
    localPosition_ = position;
    if (rect_) rect_->TakeLocalPosition(position);
    Changed();
}
void Transform::SetLocalRotation(const Quaternion& rotation) {
    localRotation_ = rotation;
    Changed();
}
void Transform::SetLocalScale(Vector3 scale) {
    localScale_ = scale;
    Changed();
}

void Transform::SetPosition(Vector3 position) {
    SetLocalPosition(parent_ ? parent_->InverseTransformPoint(position) : position);
}
void Transform::SetRotation(const Quaternion& rotation) {
    // Under a parent turned by 90 degrees, a wanted 120 about the same axis leaves 30 as the local
    // turn.
    SetLocalRotation(parent_ ? glm::normalize(glm::inverse(parent_->rotation()) * rotation) : rotation);
}
void Transform::SetForward(Vector3 direction) {
    if (Normalize(direction) != Vector3{}) SetRotation(LookRotation(direction));
}

void Transform::Translate(Vector3 offset, bool ownSpace) {
    SetPosition(position() + (ownSpace ? rotation() * offset : offset));
}
void Transform::Rotate(Vector3 degrees, bool ownSpace) {
    auto turn = FromEuler(degrees);
    if (ownSpace) SetLocalRotation(glm::normalize(localRotation_ * turn));
    else SetRotation(glm::normalize(turn * rotation()));
}
void Transform::LookAt(Vector3 point, Vector3 up) {
    if (Normalize(point - position()) != Vector3{}) SetRotation(LookRotation(point - position(), up));
}

Vector3 Transform::TransformPoint(Vector3 local) const {
    auto& world = World();
    return world.position + world.rotation * (world.scale * local);
}
Vector3 Transform::InverseTransformPoint(Vector3 point) const {
    auto& world = World();
    // Undoes TransformPoint in reverse order: 12 becomes (12 - 10) / 2 = 1 for position 10 and
    // scale 2.
    return Divide(glm::inverse(world.rotation) * (point - world.position), world.scale);
}
Vector3 Transform::InverseTransformDirection(Vector3 direction) const {
    return glm::inverse(World().rotation) * direction;
}
Matrix4 Transform::LocalToWorld() const {
    auto& world = World();
    return glm::scale(glm::translate(Matrix4(1), world.position) * glm::mat4_cast(world.rotation), world.scale);
}

// ---- the tree

std::vector<Transform*>& Transform::Siblings() const {
    // Stands in for objects without parent or scene. It stays empty, since callers only search it
    // or erase from it, and SetSiblingIndex inserts only after an erase.
    static std::vector<Transform*> none;
    if (parent_) return parent_->children_;
    return object_->scene() ? object_->scene()->roots_ : none;
}

void Transform::SetParent(Ref<Transform> newParent, bool keepWorldPose) {
    if (newParent == parent_ || !Alive()) return; // a dead one would hang there when its memory is gone
    if (newParent && newParent->IsChildOf(this))
        return log::Error("{} can't become a child of itself or of its own child", object_->name());

    // Read before the parent changes. It also clears stale_, without which Changed would return at
    // once and tell nobody.
    Pose pose = World();
    Vector2 size = rect_ ? rect_->size() : Vector2();
    std::erase(Siblings(), this);
    parent_ = newParent.get();
    if (parent_) {
        parent_->children_.push_back(this);
        // parent_ is set by now, so SetScene leaves the scene's list of roots alone.
        object_->SetScene(parent_->object_->scene());
    } else if (object_->scene()) {
        object_->scene()->roots_.push_back(this);
    }

    if (keepWorldPose) {
        Vector3 outerScale = parent_ ? parent_->lossyScale() : Vector3{1};
        if (rect_) rect_->SetSize(size);
        SetLocalPosition(parent_ ? parent_->InverseTransformPoint(pose.position) : pose.position);
        localRotation_ = parent_ ? glm::normalize(glm::inverse(parent_->rotation()) * pose.rotation) : pose.rotation;
        localScale_ = Divide(pose.scale, outerScale);
    }
    Changed();
    // Comes last, because its callbacks should find the tree and pose complete.
    object_->UpdateActive();
}

Ref<Transform> Transform::GetChild(int index) const {
    return index >= 0 && index < ChildCount() ? Ref<Transform>(children_[static_cast<size_t>(index)]) : nullptr;
}

// Looks at direct children only, one name per step, and ".." climbs; an empty path gives this
// transform itself.
Ref<Transform> Transform::Find(std::string_view path) const {
    auto* at = const_cast<Transform*>(this);
    while (at && !path.empty()) {
        auto slash = path.find('/');
        auto name = path.substr(0, slash);
        path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
        if (name == "..") {
            at = at->parent_;
        } else {
            auto named = [&](auto* child) { return child->object_->name() == name; };
            auto found = std::ranges::find_if(at->children_, named);
            at = found == at->children_.end() ? nullptr : *found;
        }
    }
    return at;
}

Ref<Transform> Transform::FindDeep(std::string_view name) const {
    for (auto* child : children_) {
        if (child->object_->name() == name) return child;
        if (auto found = child->FindDeep(name)) return found;
    }
    return nullptr;
}

bool Transform::IsChildOf(Ref<Transform> other) const {
    for (auto* at = this; at; at = at->parent_)
        if (other == at) return true;
    return false;
}

int Transform::SiblingIndex() const {
    auto& siblings = Siblings();
    auto found = std::ranges::find(siblings, this);
    return found == siblings.end() ? 0 : static_cast<int>(found - siblings.begin());
}

void Transform::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    if (!std::erase(siblings, this)) return;
    // The index counts without the transform itself: of 3 siblings 2 remain, so 5 or 3 is clamped
    // to 2, the last place.
    siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
}

void Transform::SetAsLastSibling() { SetSiblingIndex(static_cast<int>(Siblings().size())); }

} // namespace platform

RECORD(platform::Transform)
