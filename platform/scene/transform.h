#pragma once

#include "platform/scene/component.h"

namespace platform {

class RectTransform;

// Told when an object's world pose or layer may have changed, once until the pose is read again.
class PoseWatcher {
public:
    virtual void OnPoseChange() = 0;

protected:
    ~PoseWatcher() = default;

private:
    friend class Transform;
    PoseWatcher* next_ = nullptr;
};

// Place of a scene object relative to its parent, and the tree of objects. Every scene object has exactly one.
class Transform : public Component {
public:
    Vector3 localPosition() const { return rect_ ? PositionOfRect() : localPosition_; }
    Quaternion localRotation() const { return localRotation_; }
    Vector3 localEulerAngles() const { return ToEuler(localRotation_); }
    Vector3 localScale() const { return localScale_; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }
    void SetLocalScale(Vector3 scale);

    Vector3 position() const { return World().position; }
    Quaternion rotation() const { return World().rotation; }
    Vector3 eulerAngles() const { return ToEuler(World().rotation); }
    Vector3 lossyScale() const { return World().scale; }
    void SetPosition(Vector3 position);
    void SetRotation(const Quaternion& rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(FromEuler(degrees)); }

    Vector3 forward() const { return World().rotation * Forward; }
    Vector3 right() const { return World().rotation * Right; }
    Vector3 up() const { return World().rotation * Up; }
    void SetForward(Vector3 direction); // without length: no change

    void Translate(Vector3 offset, bool ownSpace = true);
    void Rotate(Vector3 degrees, bool ownSpace = true);
    void LookAt(Vector3 point, Vector3 up = Up); // the own position: no change

    Vector3 TransformPoint(Vector3 local) const;
    Vector3 InverseTransformPoint(Vector3 world) const;
    Vector3 TransformDirection(Vector3 local) const { return World().rotation * local; }
    Vector3 InverseTransformDirection(Vector3 world) const;
    Matrix4 LocalToWorld() const;

    // The tree. A null parent makes the object a root of the scene in which it is.
    Ref<Transform> parent() const { return parent_; }
    void SetParent(Ref<Transform> parent, bool keepWorldPose = true);
    int ChildCount() const { return static_cast<int>(children_.size()); }
    Ref<Transform> GetChild(int index) const;         // null when there is none
    Ref<Transform> Find(std::string_view path) const; // "Body/Gun", inactive ones included, ".." is the parent; or null
    Ref<Transform> FindDeep(std::string_view name) const; // first descendant of that name, in order of the hierarchy
    const std::vector<Transform*>& Children() const { return children_; } // for quick walks that change nothing
    bool IsChildOf(Ref<Transform> other) const;                           // true for itself, too
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling();

    // What places it within the user interface, or null: there the position follows from the parent's rectangle.
    RectTransform* rect() const { return rect_; }

    // Goes up whenever the world pose may have changed since it was last read.
    uint32_t Version() const { return version_; }

    void Watch(PoseWatcher& watcher);
    void Unwatch(PoseWatcher& watcher);

    FIELDS_OF(Transform, Component)

private:
    friend class SceneObject;
    friend class RectTransform;
    struct Pose {
        Vector3 position{0};
        Quaternion rotation;
        Vector3 scale{1};
    };
    const Pose& World() const;
    Vector3 PositionOfRect() const;
    void Changed();
    void TellWatchers();
    std::vector<Transform*>& Siblings() const;

    Vector3 localPosition_{0}, localScale_{1};
    Quaternion localRotation_;
    mutable Pose world_;
    mutable bool stale_ = true;
    uint32_t version_ = 0;
    RectTransform* rect_ = nullptr;
    PoseWatcher* watchers_ = nullptr;
    Transform* parent_ = nullptr;
    std::vector<Transform*> children_;
};

} // namespace platform
