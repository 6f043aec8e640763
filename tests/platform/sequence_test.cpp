/*
 * Drives a Director through time by hand and compares what its clips report with the expected
 * order. A TellingClip hands its name and optional action to a new behaviour, which appends its
 * start and end to the shared list told. Told() returns that list and empties it, so an
 * expectation covers just what happened since the last reading. The camera test uses a CameraShot
 * instead and looks at the camera after a frame.
 */
#include <gtest/gtest.h>

#include "platform/cameras/camera_driver.h"
#include "platform/render/camera.h"
#include "platform/scene/object.h"
#include "platform/sequence/clips.h"
#include "platform/sequence/director.h"
#include "tests/support/world.h"

using namespace platform;

namespace {

std::vector<std::string> told;

// Tells what happens to it, and may do something at its start.
struct TellingClip : SequenceClip {
    std::string name;
    std::function<void(Director&)> act;

    struct Behaviour : ClipBehaviour {
        std::string name;
        std::function<void(Director&)> act;
        void OnStart() override {
            // Written down before the action runs, so the start is in the list even if the action
            // restarts or destroys the sequence.
            told.push_back(name + " starts");
            if (act) act(*director);
        }
        void OnEnd() override { told.push_back(name + " ends"); }
    };
    std::shared_ptr<ClipBehaviour> CreateBehaviour() const override {
        auto behaviour = std::make_shared<Behaviour>();
        behaviour->name = name;
        behaviour->act = act;
        return behaviour;
    }
    FIELDS_OF(TellingClip, SequenceClip)
};

struct Sequence : testing::Test {
    Sequence() { told.clear(); }

    void Add(const std::string& name, float start, float length, std::function<void(Director&)> act = {}) {
        auto clip = std::make_shared<TellingClip>();
        clip->name = name;
        clip->start = start;
        clip->length = length;
        clip->act = std::move(act);
        // Each clip gets a track of its own, so tracks stand in the order of the Add calls, which
        // need not be the order in time.
        director->tracks.push_back({.name = {}, .object = {}, .clips = {AssetRef<SequenceClip>(clip)}});
    }
    void GoTo(float time) {
        director->time = time;
        director->Evaluate();
    }
    std::vector<std::string> Told() { return std::exchange(told, {}); }

    World world;
    Ref<Director> director = SceneObject::Create("sequence")->AddComponent<Director>();
    using Texts = std::vector<std::string>;
};

} // namespace

TEST_F(Sequence, ClipsStartAndEndAsTimeMeetsThemAlsoWhenOneStepPassesThem) {
    Add("late", 1, 1);
    Add("long", 0, 3);
    Add("short", 0.51f, 0.01f);
    director->Play();
    GoTo(0.5f);
    EXPECT_EQ(Told(), Texts{"long starts"});
    GoTo(1);
    // The step from 0.5 to 1 passes the whole of short (0.51 to 0.52). It must still start and
    // end, both before late, whose start at exactly 1 counts as reached.
    EXPECT_EQ(Told(), (Texts{"short starts", "short ends", "late starts"}));
    GoTo(2);
    EXPECT_EQ(Told(), Texts{"late ends"});
    director->Stop();
    EXPECT_EQ(Told(), Texts{"long ends"});
    GoTo(2.5f);
    EXPECT_EQ(Told(), Texts{}) << "a stopped sequence went on";
}

TEST_F(Sequence, GoesOnWhilePausedAndTellsActiveClipsOfTheResume) {
    Add("long", 0, 3);
    Add("late", 1, 1);
    director->Play();
    GoTo(0.5f);
    director->Pause();
    // A pause doesn't keep Evaluate from starting clips, so late starts here too. Resume then runs
    // OnStart again for both active clips, with no end in between.
    GoTo(1.5f);
    EXPECT_EQ(Told(), (Texts{"long starts", "late starts"}));
    director->Resume();
    EXPECT_EQ(Told(), (Texts{"long starts", "late starts"}));
    director->Resume();
    EXPECT_EQ(Told(), Texts{}) << "resumed without a pause";
}

TEST_F(Sequence, AClipMayStopItsSequenceDestroyItOrPlayItAnew) {
    int plays = 0;
    Add("first", 0, 3);
    // The first time, this sets the time back and plays again, which ends both active clips and
    // starts none until the next GoTo. The second time plays is 2 and the object is destroyed,
    // with the same ends. Either way the step to 1 has also reached the clip at 0.6, which must
    // not start any more.
    Add("anew", 0.5f, 1, [&](Director& own) {
        if (++plays > 1) return own.gameObject()->Destroy();
        own.time = 0;
        own.Play();
    });
    Add("never", 0.6f, 1);
    director->Play();
    GoTo(1);
    EXPECT_EQ(Told(), (Texts{"first starts", "anew starts", "first ends", "anew ends"}));
    GoTo(1);
    EXPECT_EQ(Told(), (Texts{"first starts", "anew starts", "first ends", "anew ends"}));
    EXPECT_FALSE(director);
    world.Frame();
}

TEST_F(Sequence, ACameraShotShowsWhatItsTrackIsBoundTo) {
    auto camera = SceneObject::Create("camera");
    camera->AddComponent<Camera>();
    camera->AddComponent<CameraDriver>();
    auto shot = std::make_shared<CameraShot>();
    shot->length = 1;
    shot->position.keys = {{0, {1, 2, 3}}};
    shot->lookAt.keys = {{0, {1, 2, 9}}};
    director->tracks.push_back({.name = "CameraTrack", .object = {}, .clips = {AssetRef<SequenceClip>(shot)}});
    director->Bind("CameraTrack", camera);
    director->Play();
    GoTo(0.1f);
    world.Frame();
    EXPECT_EQ(camera->transform()->position(), Vector3(1, 2, 3));
    // Past the shot's length of 1, so after the next frame the driver must have let go of it.
    GoTo(1.1f);
    world.Frame();
    EXPECT_FALSE(camera->GetComponent<CameraDriver>()->Live()) << "the shot outlived its clip";
}

RECORD(TellingClip)
