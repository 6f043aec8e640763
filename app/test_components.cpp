/*
 * Frame and collision handlers for the test components. The two throwers share one helper that
 * creates a ball and gives it a velocity, after which physics moves it; ShootTest instead moves
 * its own transform and reacts when it touches something.
 */
#include "app/test_components.h"

#include "foundation/debugger.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/physics/contacts.h"
#include "platform/physics/fractured_object.h"
#include "platform/render/billboards.h"

using namespace platform;

namespace {

// The template needs a RigidBody on its top object, as the velocity is set there without asking.
Ref<SceneObject> Throw(const AssetRef<Template>& bullet, Ref<Transform> from, Vector3 velocity) {
    auto ball = SceneObject::Instantiate(bullet->object(), from->position(), from->rotation());
    ball->GetComponent<RigidBody>()->SetVelocity(velocity);
    return ball;
}

void ShowRay(Vector3 from, Vector3 direction) {
    billboards::Billboard line{.position = from, .size = 0.05f, .color = {255, 255, 255, 255}, .direction = direction};
    billboards::Draw({&line, 1}, billboards::Picture::Streak, billboards::Blend::Alpha, billboards::Facing::Along);
}

std::string Text(Vector3 v) { return fmt::format("({:.1f}, {:.1f}, {:.1f})", v.x, v.y, v.z); }

} // namespace

namespace Tessar {

void ShootTest::OnFrame() {
    constexpr float LongestFlight = 10; // seconds
    // The frame that uses up the delay still does not move; flight and its time begin with the
    // next one.
    if (curTime > 0) {
        curTime -= time::Delta();
        return;
    }
    // The length of dir counts too: with length 1 and speed 5 it covers about 50 units before its
    // time is up, with length 2 twice that.
    transform()->Translate(dir * time::Delta() * speed, false);
    destoryTime += time::Delta();
    if (destoryTime > LongestFlight) gameObject()->Destroy();
}

void ShootTest::OnCollisionEnter(const Collision& collision) {
    auto other = collision.collider->gameObject();
    for (auto& point : collision.points) {
        ShowRay(point.position, point.normal);
        utils::Debugger::Log("Normal" + Text(point.normal));
        utils::Debugger::Log("Point" + Text(point.position));
        if (other->tag() != "Breakable") continue;
        auto body = other->GetComponent<RigidBody>();
        // isLineForce leaves out this push only; the pieces below still explode.
        if (!isLineForce && body) body->AddImpulseAt(point.normal * static_cast<float>(force), point.position);
        auto pieces = FracturedObject::Of(*other);
        if (!pieces) continue;
        // The whole object is hidden before its pieces fly, or both would be seen at once.
        FracturedObject::HideWhole(*other);
        pieces->Explode(point.position, static_cast<float>(force));
    }
    // Whatever it touched, breakable or not, ends it.
    gameObject()->Destroy();
}

void ShootB::OnFrame() {
    if (!input::GetButtonDown("KeyJ")) return;
    ++ballIndex;
    objBall.push_back(Throw(bullet, transform(), transform()->forward() * speed));
    objBall.back()->SetName("Ball" + std::to_string(ballIndex));
    // The index counts all throws and never goes down. The sixth throw makes six balls and removes
    // the oldest; from then on each throw adds one and removes one.
    if (ballIndex <= 5) return;
    // The ball may have been destroyed by something else.
    if (objBall.front()) objBall.front()->Destroy();
    objBall.pop_front();
}

void TestAudioPlay::OnFrame() {
    if (PlayerSource && input::GetButtonDown("KeyQ")) PlayerSource->Play();
    if (EnemySource && input::GetButtonDown("KeyE")) EnemySource->Play();
}

void Rotator::OnFrame() {
    // The order matters, as turns about two axes do not commute.
    transform()->Rotate(Right * rightSpeed * time::Delta());
    transform()->Rotate(Up * upSpeed * time::Delta());
}

} // namespace Tessar

void shoot::OnFrame() {
    // The ball starts at FPonit but flies along this object's own forward direction.
    if (input::GetButtonDown("KeyJ")) Throw(Bullet, FPonit, transform()->forward() * static_cast<float>(Speed));
}

RECORD(Tessar::ShootTest)
RECORD(Tessar::ShootB)
RECORD(Tessar::TestAudioPlay)
RECORD(Tessar::Rotator)
RECORD(Tessar::TestParam)
RECORD(Tessar::TestConfig)
RECORD(shoot)
