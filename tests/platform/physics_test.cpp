#include <gmock/gmock.h>

#include "platform/physics/character_controller.h"
#include "platform/physics/physics.h"
#include "platform/physics/rigid_body.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* Layers = R"({"layers": [
    {"number": 0, "name": "Still"},
    {"number": 1, "name": "Unit", "moves": true, "blockedBy": ["Still", "Wall"], "touches": ["Still", "Bullet"]},
    {"number": 2, "name": "Bullet", "moves": true, "touches": ["Bullet", "Wall"]},
    {"number": 3, "name": "Wall"},
    {"number": 4, "name": "Other", "moves": true}
]})";
enum { Still, Unit, Bullet, Wall, Other };

std::vector<std::string> told;

// Writes down its contacts as "hero+zone", "hero=zone" and "hero-zone".
struct Toucher : Component {
    std::function<void()> onEnter;
    void Tell(char what, Ref<Collider> other) {
        told.push_back(gameObject()->name() + what + other->gameObject()->name());
    }
    void OnTriggerEnter(Ref<Collider> other) override {
        Tell('+', other);
        if (onEnter) onEnter();
    }
    void OnTriggerStay(Ref<Collider> other) override { Tell('=', other); }
    void OnTriggerExit(Ref<Collider> other) override { Tell('-', other); }
    FIELDS_OF(Toucher, Component)
};

struct PhysicsTest : testing::Test {
    World world{{{"Assets/Settings/Layers.asset", Layers}}};
    void SetUp() override { told.clear(); }
    std::vector<std::string> Step() {
        told.clear();
        world.Frame();
        return told;
    }
    template <class T> Ref<T> Make(std::string name, int layer, Vector3 position, bool trigger) {
        auto object = SceneObject::Create(std::move(name));
        object->SetLayer(layer);
        object->place().SetPosition(position);
        object->AddComponent<Toucher>();
        auto collider = object->AddComponent<T>();
        collider->SetTrigger(trigger);
        return collider;
    }
};

TEST_F(PhysicsTest, AContactBeginsGoesOnAndEndsForBothSides) {
    Make<BoxCollider>("zone", Still, {0, 0, 0}, true);
    auto hero = Make<CapsuleCollider>("hero", Unit, {5, 0, 0}, false);
    EXPECT_THAT(Step(), IsEmpty());
    hero->transform()->SetPosition({0, 0, 0});
    EXPECT_THAT(Step(), ElementsAre("zone+hero", "hero+zone"));
    EXPECT_THAT(Step(), ElementsAre("zone=hero", "hero=zone"));
    hero->transform()->SetPosition({5, 0, 0});
    EXPECT_THAT(Step(), ElementsAre("zone-hero", "hero-zone"));
}

} // namespace
} // namespace platform
