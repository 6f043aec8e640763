#pragma once

#include "platform/animation/clip.h"
#include "platform/scene/object.h"

namespace platform {

// Puts an object and its children where clips have them at a given time.
//
// Everything that any of the clips moves has a slot, which also remembers how it stood before: there it returns when
// no clip moves it any more. Parts that a clip names and the object lacks are left out.
class Pose {
public:
    explicit Pose(Ref<Transform> root) : root_(root) {}

    // What one layer of clips shows, and where it comes from while it passes over from an earlier pose.
    struct Layer {
        std::shared_ptr<const AnimationClip> clip;
        float seconds = 0;                  // within the clip
        float blend = 1;                    // how far it has passed over, up to 1
        std::vector<Vector4> from;          // by slot
        std::vector<char> owned, fromOwned; // by slot: moved by this layer, now and before
    };

    void Begin();             // of a new picture of the whole object
    void Apply(Layer& layer); // over those before it
    void Write();             // moves the object
    void Hold(Layer& layer);  // lets the layer pass over from what is shown now; set its blend to 0

    // For a single clip.
    void Show(std::shared_ptr<const AnimationClip> clip, float seconds);

private:
    enum class Kind : uint8_t { Position, Rotation, Scale, Active, Color, Number, Material };
    struct Slot {
        Kind kind;
        Ref<Transform> place;
        Ref<Component> component; // whose field or material it is
        void* field;
        int property; // of the material
        Vector4 rest;
    };
    struct Track {
        int slot;
        const void* curve;
        bool offset;
    };
    struct Bound {
        std::shared_ptr<const AnimationClip> clip;
        std::vector<Track> tracks;
    };

    const Bound& Bind(const std::shared_ptr<const AnimationClip>& clip);
    int SlotOf(Kind kind, Ref<Transform> place, std::string_view field = {});
    static Vector4 Read(const Slot& slot);
    static void Write(Slot& slot, Vector4 value);
    static Vector4 Evaluate(Kind kind, const void* curve, float seconds);
    static Vector4 Mix(Kind kind, Vector4 from, Vector4 to, float t);

    Ref<Transform> root_;
    std::vector<Slot> slots_;
    std::vector<Vector4> values_; // by slot
    std::vector<char> moved_, movedBefore_;
    std::vector<Bound> bound_;
    Layer single_;
};

} // namespace platform
