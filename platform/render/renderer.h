#pragma once

#include <algorithm>

#include "platform/render/material.h"
#include "platform/render/mesh.h"
#include "platform/scene/component.h"

namespace platform {

class DrawList;

// Base of all components that show something in the world.
//
// Each has one or more materials. SharedMaterial is the one it was given, which others may use, too; material() is its
// own to change: a copy, made when it is first asked for, that takes the shared one's place.
class Renderer : public Component {
public:
    std::vector<AssetRef<Material>> materials; // described field
    bool castShadows = true;

    int MaterialCount() const { return std::max<int>(1, static_cast<int>(materials.size())); }
    std::shared_ptr<const Material> SharedMaterial(int index = 0) const; // null when there are not so many
    std::shared_ptr<Material> material(int index = 0);                   // likewise
    void SetMaterial(std::shared_ptr<const Material> material, int index = 0);
    void SetMaterials(std::vector<std::shared_ptr<const Material>> all);

    virtual void Draw(DrawList& list) = 0; // for the renderer

    void OnEnable() override;
    void OnDisable() override;

    FIELDS_OF(Renderer, Component, materials, castShadows)

private:
    size_t place_ = 0;                               // among the active ones
    std::vector<std::weak_ptr<const Material>> own_; // those that material() made
};

const std::vector<Renderer*>& ActiveRenderers(); // in no special order

// Shows a mesh where its object stands.
class MeshRenderer : public Renderer {
public:
    AssetRef<Mesh> mesh;
    Color color; // multiplies the materials' colours: plain shapes need no material of their own

    void Draw(DrawList& list) override;
    FIELDS_OF(MeshRenderer, Renderer, mesh, color)
};

// Shows a mesh that bends with the scene objects named like its bones, below `skeleton`. Those that are missing are
// made when the object becomes active for the first time, so a template only names those it hangs something on.
class SkinnedMeshRenderer : public Renderer {
public:
    AssetRef<Mesh> mesh;
    Ref<Transform> skeleton; // without one: its own object
    Color color;

    // The mesh as it is bent now, for a MeshRenderer at the same place.
    std::shared_ptr<const Mesh> BakeMesh();

    void OnCreate() override;
    void Draw(DrawList& list) override;
    FIELDS_OF(SkinnedMeshRenderer, Renderer, mesh, skeleton, color)

private:
    void FindBones(const std::shared_ptr<const Mesh>& mesh);
    const std::vector<Matrix4>& Pose(); // from the mesh at rest to the world, for each bone
    std::vector<Ref<Transform>> bones_;
    std::shared_ptr<const Mesh> bonesOf_;
    std::vector<Matrix4> pose_;
};

// A band of light along the object's forward axis, from its place to `length` ahead, scaled with it.
class LineRenderer : public Renderer {
public:
    float length = 1;
    float startWidth = 0.1f, endWidth = 0.1f; // world units
    Color startColor, endColor;
    float jagged = 0; // how far it strays from its way like lightning, in world units

    void Draw(DrawList& list) override;
    FIELDS_OF(LineRenderer, Renderer, length, startWidth, endWidth, startColor, endColor, jagged)
};

// A band that its object draws behind itself as it moves.
class TrailRenderer : public Renderer {
public:
    float time = 0.3f; // seconds that each piece stays
    float startWidth = 0.1f, endWidth = 0;
    Color startColor, endColor{1, 1, 1, 0};

    void Clear(); // forgets where it has been

    void OnDisable() override;
    void OnLateFrame() override;
    void Draw(DrawList& list) override;
    FIELDS_OF(TrailRenderer, Renderer, time, startWidth, endWidth, startColor, endColor)

private:
    struct Point {
        Vector3 position;
        double time;
    };
    std::vector<Point> points_; // the oldest first
};

} // namespace platform
