/*
 * Turns the data of a clip into effects on a scene object: a moved transform, an animator state,
 * an active flag, a sound or a temporary camera. CreateBehaviour gives a play its own behaviour,
 * whose director and object the Director fills in before it calls OnStart, OnFrame and OnEnd.
 * OnStart comes again after a pause, so behaviours whose effect must not be repeated remember that
 * they have had it. With a null object a clip does nothing.
 */
#include "platform/sequence/clips.h"

#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/cameras/camera_driver.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/scene/object.h"
#include "platform/sequence/director.h"

namespace platform {
namespace {

// Behaviours copy their clip: it is small, and the play may outlive the template.
template <class Clip> struct BehaviourOf : ClipBehaviour {
    Clip clip;
    explicit BehaviourOf(const Clip& clip) : clip(clip) {}
};

Ref<Animator> AnimatorOf(Ref<SceneObject> object) {
    return object ? object->GetComponentInChildren<Animator>(true) : nullptr;
}

struct Move : BehaviourOf<MoveClip> {
    using BehaviourOf::BehaviourOf;

    void OnFrame(float seconds) override {
        if (!object) return;
        auto place = object->transform();
        // A rotation curve works without a position curve; "Speed" is then left alone until OnEnd.
        if (!clip.rotation.Empty()) place->SetLocalEulerAngles(clip.rotation.Evaluate(seconds));
        if (clip.position.Empty()) return;
        constexpr float Moment = 0.05f; // seconds ahead, to see where the way goes
        auto here = clip.position.Evaluate(seconds);
        auto way = clip.position.Evaluate(seconds + Moment) - here;
        // Without the height, a climb straight up neither turns the object nor counts as running.
        way.y = 0;
        place->SetLocalPosition(here);
        // More than 0.01 within 0.05 s means faster than 0.2 per second. Below that there is
        // hardly a direction to face, so the object keeps the one that it had.
        if (clip.rotation.Empty() && Length(way) > 0.01f) place->SetLocalRotation(LookRotation(way));
        SetSpeed(Length(way) > 0.01f ? 1.0f : 0.0f);
    }
    // Director::Stop comes here without a last OnFrame, so an object stopped on its way would
    // otherwise go on running on the spot.
    void OnEnd() override { SetSpeed(0); }

    void SetSpeed(float speed) {
        if (auto animator = AnimatorOf(object)) animator->SetFloat("Speed", speed);
    }
};

struct ChangeState : BehaviourOf<StateClip> {
    using BehaviourOf::BehaviourOf;
    bool done = false;
    void OnStart() override {
        auto animator = AnimatorOf(object);
        // The animator is tested first, so a start without one leaves done unset and a later
        // OnStart can still take effect.
        if (!animator || std::exchange(done, true)) return;
        if (!clip.parameter.empty()) animator->SetBool(clip.parameter, true);
        animator->Play(clip.state);
    }
};

struct Appear : ClipBehaviour {
    void OnStart() override {
        if (object) object->SetActive(true);
    }
    // A clip without length gets both calls in one evaluation and so leaves the object inactive.
    void OnEnd() override {
        if (object) object->SetActive(false);
    }
};

struct Sound : BehaviourOf<SoundClip> {
    using BehaviourOf::BehaviourOf;
    bool done = false;
    void OnStart() override {
        auto source = object ? object->GetComponent<AudioSource>() : nullptr;
        // The flag holds for the whole play: neither a resume nor time going back into the clip
        // plays the sound again.
        if (!source || std::exchange(done, true)) return;
        source->clip = clip.clip;
        source->Play();
    }
};

struct Shot : BehaviourOf<CameraShot> {
    using BehaviourOf::BehaviourOf;
    static constexpr int Priority = 100; // over all cameras of the game
    Ref<VirtualCamera> camera;

    void OnStart() override {
        // After a pause the camera is still there; a second one would leave the first with nobody
        // to destroy it.
        if (camera || !object || !object->GetComponent<CameraDriver>()) return;
        // As a child of the director it can take the clip's positions as they are.
        auto place = SceneObject::Create("Shot", director->transform());
        camera = place->AddComponent<VirtualCamera>();
        camera->priority = Priority;
        camera->blendTime = clip.blend;
    }
    void OnFrame(float seconds) override {
        if (!camera) return;
        auto root = director->transform();
        auto place = camera->transform();
        place->SetLocalPosition(clip.position.Evaluate(seconds));
        // LookAt wants a point in the world, but the curve is local to the director. It also
        // depends on the camera's own position, which is therefore set first.
        place->LookAt(root->TransformPoint(clip.lookAt.Evaluate(seconds)), Up);
        camera->fieldOfView = clip.fieldOfView.Evaluate(seconds);
    }
    void OnEnd() override {
        if (camera) camera->gameObject()->Destroy();
    }
};

} // namespace

std::shared_ptr<ClipBehaviour> MoveClip::CreateBehaviour() const { return std::make_shared<Move>(*this); }
std::shared_ptr<ClipBehaviour> StateClip::CreateBehaviour() const { return std::make_shared<ChangeState>(*this); }
std::shared_ptr<ClipBehaviour> ActiveClip::CreateBehaviour() const { return std::make_shared<Appear>(); }
std::shared_ptr<ClipBehaviour> SoundClip::CreateBehaviour() const { return std::make_shared<Sound>(*this); }
std::shared_ptr<ClipBehaviour> CameraShot::CreateBehaviour() const { return std::make_shared<Shot>(*this); }

} // namespace platform

RECORD(platform::MoveClip)
RECORD(platform::StateClip)
RECORD(platform::ActiveClip)
RECORD(platform::SoundClip)
RECORD(platform::CameraShot)
