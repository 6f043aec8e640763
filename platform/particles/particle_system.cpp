/*
 * Runs and draws particle effects on the CPU. Each frame OnAnimate first moves the living
 * particles and removes the expired, then emits what falls into the elapsed time, and finally
 * turns the rest into billboards. Play, Stop and Clear only change the state that the next frame
 * works from, and reach the systems of the children too. Time within a round starts below zero
 * while the delay runs.
 */
#include "platform/particles/particle_system.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "platform/core/time.h"

namespace platform {
namespace {

constexpr float Gravity = 9.81f;

// A source of its own, so that what is merely seen never changes the course of a game.
uint32_t seed = 1;
// A xorshift generator: the seed must not be 0, or it would stay 0 for good. The upper 24 bits fit
// a float exactly, so the result is at least 0 and always below 1.
float Fraction() {
    seed ^= seed << 13;
    seed ^= seed >> 17;
    seed ^= seed << 5;
    return static_cast<float>(seed >> 8) / static_cast<float>(1 << 24);
}
float Pick(const DrawnRange& range) { return range.min + (range.max - range.min) * Fraction(); }

// An even height and heading give an even spread of directions. The cube root evens out the
// volume: without it particles would crowd at the center, while so half of them lie beyond 0.79 of
// the radius.
Vector3 InBall() {
    float height = Fraction() * 2 - 1, heading = Fraction() * 2 * Pi, width = std::sqrt(1 - height * height);
    return Vector3(std::cos(heading) * width, height, std::sin(heading) * width) * std::cbrt(Fraction());
}

struct RangeType final : FieldType {
    void Read(void* to, const nlohmann::ordered_json& from, ReadContext& context) const override {
        auto& range = *static_cast<DrawnRange*>(to);
        // A single number sets both ends of the range. Content of another form is reported and
        // leaves the range as it was.
        if (from.is_number()) range = from.get<float>();
        else if (from.is_array() && from.size() == 2 && from[0].is_number() && from[1].is_number())
            range = {from[0].get<float>(), from[1].get<float>()};
        else context.Problem("expected a number or [min, max]");
    }
    void Copy(void* to, const void* from, CopyContext&) const override {
        *static_cast<DrawnRange*>(to) = *static_cast<const DrawnRange*>(from);
    }
};

template <class F> void ForTree(const SceneObject& object, F call) {
    for (auto& system : object.GetComponentsInChildren<ParticleSystem>()) call(*system);
}

} // namespace

const FieldType& DrawnRange::GetFieldType() {
    static const auto& type = *new RangeType;
    return type;
}

// ---- switching on and off

void ParticleSystem::Play() {
    ForTree(*gameObject(), [](ParticleSystem& system) {
        if (!system.enabled) return;
        system.time_ = -system.delay;
        system.debt_ = 0;
        // Forgotten so that the first frame doesn't spread particles back to a place from an
        // earlier run.
        system.lastPosition_.reset();
        system.emitting_ = true;
    });
}

void ParticleSystem::Stop() {
    ForTree(*gameObject(), [](ParticleSystem& system) { system.emitting_ = false; });
}

void ParticleSystem::Clear() {
    ForTree(*gameObject(), [](ParticleSystem& system) { system.particles_.clear(); });
}

void ParticleSystem::Restart() {
    Clear();
    Play();
}

bool ParticleSystem::IsPlaying() const {
    bool any = false;
    ForTree(*gameObject(), [&](ParticleSystem& system) { any |= system.emitting_ || !system.particles_.empty(); });
    return any;
}

void ParticleSystem::OnEnable() {
    if (!playAutomatically) return;
    time_ = -delay;
    debt_ = 0;
    lastPosition_.reset();
    emitting_ = true;
}

void ParticleSystem::OnDisable() {
    emitting_ = false;
    particles_.clear();
}

// ---- running

void ParticleSystem::OnAnimate() {
    if (!emitting_ && particles_.empty()) return;
    float seconds = time::Delta();
    if (seconds > 0) {
        Move(seconds);
        auto place = transform()->position();
        if (!lastPosition_) lastPosition_ = place; // whoever switched it on may have moved it since
        // A frame is cut where a round ends, so that no burst is skipped. With duration 0.3, time
        // 0.25 and a frame of 0.1, a looping system emits for 0.25 to 0.3 and then for 0 to 0.05.
        for (float left = seconds; emitting_ && left > 0;) {
            float step = duration > 0 ? std::min(left, duration - time_) : left;
            Emit(time_, time_ + step);
            time_ += step;
            left -= step;
            if (time_ < duration) continue;
            // Tiny durations don't loop, as one frame would take a huge number of rounds.
            emitting_ = looping && duration > 0.001f;
            time_ = 0;
        }
        // Only now, since Add still needs the former place.
        lastPosition_ = place;
    }
    if (billboards::Active()) Draw();
}

void ParticleSystem::Move(float seconds) {
    Vector3 fall = {0, -Gravity * gravity * seconds, 0};
    if (local && gravity != 0) fall = transform()->InverseTransformDirection(fall);
    // Held at 0 or above, as strong drag in a long frame would otherwise turn the particle around:
    // drag 20 over 0.1 seconds would give -1.
    float kept = std::max(0.0f, 1 - drag * seconds);
    for (size_t i = 0; i < particles_.size();) {
        auto& particle = particles_[i];
        particle.age += seconds * particle.life;
        if (particle.age >= 1) {
            // The last particle fills the gap and the index stays, because that one has yet to be
            // moved. The order of particles is not kept.
            particle = particles_.back();
            particles_.pop_back();
            continue;
        }
        particle.velocity = (particle.velocity + fall) * kept;
        particle.position += particle.velocity * seconds;
        particle.turn += particle.spin * seconds;
        ++i;
    }
}

void ParticleSystem::Emit(float from, float to) {
    if (to <= 0) return;
    // The start counts and the end doesn't, so a burst on the border between two steps comes once.
    for (auto& burst : bursts)
        if (burst.time >= from && burst.time < to) Add(RoundToInt(Pick(burst.count)), false);
    // Time before 0 is delay and owes nothing. What is left over stays for later frames: a rate of
    // 20 at 0.02 seconds owes 0.4 each time.
    debt_ += rate * (to - std::max(from, 0.0f));
    int count = ToInt(debt_);
    debt_ -= static_cast<float>(count);
    Add(count, true);
}

void ParticleSystem::Add(int count, bool spread) {
    auto place = transform();
    float scale = place->lossyScale().x;
    auto rotation = place->rotation();
    auto position = place->position();
    // May fall below 0 when maxCount was lowered meanwhile; then the loop adds none.
    count = std::min(count, maxCount - Count());
    for (int i = 0; i < count; ++i) {
        Vector3 start{0}, direction = Forward;
        switch (shape) {
        case ParticleShape::Cone: {
            // The root spreads starts evenly over the disc. The lean grows with the distance from
            // the middle: at angle 20 a particle halfway out leans by 10 degrees, one at the rim
            // by 20.
            float heading = Fraction() * 2 * Pi, width = std::sqrt(Fraction());
            Vector3 side{std::cos(heading), std::sin(heading), 0};
            float lean = angle * width * Pi / 180;
            start = side * (radius * width);
            direction = Forward * std::cos(lean) + side * std::sin(lean);
            break;
        }
        case ParticleShape::Sphere:
            start = InBall();
            direction = Normalize(start);
            start *= radius;
            break;
        case ParticleShape::Circle:
        case ParticleShape::Edge: {
            float heading = Fraction() * 2 * Pi;
            direction = {std::cos(heading), 0, std::sin(heading)};
            start = direction * (radius * (shape == ParticleShape::Edge ? 1 : std::sqrt(Fraction())));
            break;
        }
        case ParticleShape::Box:
            start = Vector3(Fraction() - 0.5f, Fraction() - 0.5f, Fraction() - 0.5f) * boxSize;
            break;
        }
        Particle particle;
        particle.velocity = direction * Pick(speed);
        particle.position = start;
        particle.size = Pick(size);
        if (!local) { // spread along the way that the object has come in this frame
            // Four particles start at 1/8, 3/8, 5/8 and 7/8 of the way back, so a fast object
            // leaves an even trail instead of clumps.
            float back = spread ? (static_cast<float>(i) + 0.5f) / static_cast<float>(count) : 0;
            particle.velocity = rotation * particle.velocity * scale;
            particle.position = position + rotation * (start * scale) + (*lastPosition_ - position) * back;
            particle.size *= scale;
        }
        particle.age = 0;
        // A lifetime of 2 seconds becomes 0.5 a second, and age runs from 0 to 1. The lower bound
        // keeps the division away from 0.
        particle.life = 1 / std::max(Pick(lifetime), 0.01f);
        particle.turn = Pick(turn);
        particle.spin = Pick(spin);
        particles_.push_back(particle);
    }
}

// ---- showing

void ParticleSystem::PrepareLooks() {
    looks_ = std::make_unique<Looks>();
    // Both ends are included, hence one entry more than Steps.
    for (int i = 0; i <= Steps; ++i) {
        float t = static_cast<float>(i) / Steps;
        looks_->size[i] = sizeOverLife.Empty() ? 1 : sizeOverLife.Evaluate(t);
        auto tint = colorOverLife.Empty() ? Color() : colorOverLife.Evaluate(t);
        looks_->color[i] = Color{tint.r * color.r, tint.g * color.g, tint.b * color.b, tint.a * color.a};
    }
}

void ParticleSystem::Draw() {
    static std::vector<billboards::Billboard> list; // one for all, as it is filled anew each time
    if (!looks_) PrepareLooks();
    list.clear();
    auto place = transform();
    float scale = local ? place->lossyScale().x : 1;
    for (auto& particle : particles_) {
        // Move has removed whatever reached age 1, so the index stays below Steps; age 0.5 reads
        // entry 16.
        auto step = static_cast<int>(particle.age * Steps);
        auto& billboard = list.emplace_back();
        billboard.position = local ? place->TransformPoint(particle.position) : particle.position;
        billboard.size = particle.size * scale * looks_->size[step];
        billboard.color = looks_->color[step];
        billboard.turn = particle.turn;
        if (facing != billboards::Facing::Along) continue;
        billboard.direction = particle.velocity * stretch;
        if (local) billboard.direction = place->TransformDirection(billboard.direction) * scale;
    }
    billboards::Draw(list, picture, blend, facing, gameObject()->layer());
}

} // namespace platform

RECORD(platform::ParticleBurst)
RECORD(platform::ParticleSystem)
