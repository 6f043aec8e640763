#pragma once
// Sparks, smoke, flames: many small pictures that fly about for a moment. In a template:
//
//     "ParticleSystem": {
//         "duration": 0.3, "bursts": [{"count": 12}],
//         "lifetime": [0.2, 0.4], "speed": [2, 5], "size": 0.3, "gravity": 1,
//         "picture": "Spark", "blend": "Add",
//         "colorOverLife": [[0, "#ffe080"], [1, "#ff400000"]], "sizeOverLife": [[0, 1], [1, 0.2]]
//     }
//
// An effect of several kinds of particles has a child for each.

#include <optional>

#include "platform/animation/curve.h"
#include "platform/render/billboards.h"
#include "platform/scene/object.h"

namespace platform {

// Each particle draws a number from this range. In content one number, or two: [min, max].
struct DrawnRange {
    float min = 0, max = 0;
    DrawnRange(float value = 0) : min(value), max(value) {}
    DrawnRange(float min, float max) : min(min), max(max) {}
    static const FieldType& GetFieldType();
};

struct ParticleBurst {
    float time = 0; // seconds from the start
    DrawnRange count = 10;
    FIELDS(ParticleBurst, time, count)
};

enum class ParticleShape {
    Cone,   // from a disc of `radius` forwards, spread by `angle`
    Sphere, // outwards from within a ball
    Circle, // outwards from within a flat disc
    Edge,   // outwards from the rim of a flat disc
    Box,    // forwards from within a box of `boxSize`
};
ENUM_NAMES(ParticleShape, Cone, Sphere, Circle, Edge, Box)

// Lengths and speeds are in the object's own scale.
class ParticleSystem : public Component {
public:
    // When particles come.
    float duration = 1;   // seconds; then it begins again or ends
    bool looping = false; // switched off, it dies out after the present round
    float delay = 0;      // before the first particle
    bool playAutomatically = true;
    float rate = 0; // particles a second
    std::vector<ParticleBurst> bursts;
    int maxCount = 200;

    // Where they come from.
    ParticleShape shape = ParticleShape::Cone;
    float radius = 0.1f;
    float angle = 20; // degrees
    Vector3 boxSize{1};

    // What each one does.
    DrawnRange lifetime = 1; // seconds
    DrawnRange speed = 1;
    float gravity = 0;  // 1 falls like a stone, below 0 rises
    float drag = 0;     // part of the speed that is lost in a second
    bool local = false; // moves along with the object

    // How it looks.
    billboards::Picture picture = billboards::Picture::Glow;
    billboards::Blend blend = billboards::Blend::Alpha;
    billboards::Facing facing = billboards::Facing::Camera;
    DrawnRange size = 0.2f;
    DrawnRange turn;      // degrees
    DrawnRange spin;      // degrees a second
    float stretch = 0.1f; // Facing Along: length for each unit of speed
    Color color;
    Curve sizeOverLife; // factors, over a life from 0 to 1
    ColorCurve colorOverLife;

    // Those of all active children do the same.
    void Play();            // from the start; particles still in the air stay
    void Stop();            // no new ones; those in the air live to their end
    void Clear();           // takes them away
    void Restart();         // Clear and Play
    bool IsPlaying() const; // more will come or some are still there

    int Count() const { return static_cast<int>(particles_.size()); } // of this one alone

    void OnEnable() override;
    void OnDisable() override;
    void OnAnimate() override;
    FIELDS_OF(ParticleSystem, Component, duration, looping, delay, playAutomatically, rate, bursts, maxCount, shape,
              radius, angle, boxSize, lifetime, speed, gravity, drag, local, picture, blend, facing, size, turn, spin,
              stretch, color, sizeOverLife, colorOverLife)

private:
    struct Particle {
        Vector3 position, velocity; // in the world, or in the object's space when `local`
        float age, life;            // life: how much of it a second takes
        float size, turn, spin;
    };
    static constexpr int Steps = 32; // of the tables below
    struct Looks {
        float size[Steps + 1];
        Color32 color[Steps + 1];
    };

    void Emit(float from, float to); // what falls into this part of a round
    void Add(int count, bool spread);
    void Move(float seconds);
    void Draw();
    void PrepareLooks();

    std::vector<Particle> particles_;
    std::unique_ptr<Looks> looks_;
    float time_ = 0;                      // within the round
    float debt_ = 0;                      // parts of particles that `rate` owes
    std::optional<Vector3> lastPosition_; // in the frame before; none in the first one
    bool emitting_ = false;
};

} // namespace platform
