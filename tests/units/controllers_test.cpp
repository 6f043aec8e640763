// The content's animator controllers, asked in the way in which units ask them.

#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "platform/animation/animator.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using namespace platform;
using testing::ElementsAre;
using testing::IsEmpty;

// Takes the place of a unit's script. The events in the clips arrive as method calls, and each
// method notes its own name, so a test can compare a whole sequence, its order and its
// repetitions.
struct EventRecorder : Component {
    std::vector<std::string> told;
// The name is both the method and the text noted, so the two can't differ. An event added here has
// to be listed under METHODS as well.
#define RECORDED(name)                                                                                                 \
    void name() { told.push_back(#name); }
    RECORDED(ShootReady)
    RECORDED(Shoot)
    RECORDED(OnShootEnd)
    RECORDED(RollEnd)
    RECORDED(SkillBulletEnd)
    RECORDED(DeathEnd)
    RECORDED(OnAttackReady)
    RECORDED(OnAttack)
    RECORDED(AttackEnd)
    RECORDED(OnHurtReady)
#undef RECORDED
    METHODS(EventRecorder, ShootReady, Shoot, OnShootEnd, RollEnd, SkillBulletEnd, DeathEnd, OnAttackReady, OnAttack,
            AttackEnd, OnHurtReady)
    FIELDS_OF(EventRecorder, Component)
};

struct ControllersTest : testing::Test {
    World world;
    Ref<Animator> animator;
    Ref<EventRecorder> events;

    // Each call builds a new object and points events and animator at it, so one test can go
    // through several controllers without mixing their events.
    void Use(const std::string& controller) {
        AssetBundleLoader::AnswerAssets();
        auto object = SceneObject::Create("unit");
        events = object->AddComponent<EventRecorder>();
        animator = object->AddComponent<Animator>();
        animator->SetController(
            assets::Load<AnimatorController>("Assets/Res/Animations/" + controller + ".controller"));
    }
    std::vector<std::string> After(float seconds) {
        // Runs in steps of 0.025 s, so 0.1 s are four frames. The limit of 0.001 keeps a rounding
        // rest from adding a fifth.
        for (; seconds > 0.001f; seconds -= 0.025f) world.Frame(0.025f);
        // Hands the list over and leaves it empty, so a call returns just what was told since the
        // last one.
        return std::exchange(events->told, {});
    }
};

TEST_F(ControllersTest, TheHeroShootsAndGoesOnAimingForAWhile) {
    Use("Hero");
    animator->SetFloat("Speed", 1);
    After(0.1f);
    EXPECT_TRUE(animator->IsInState("Run"));
    // Set before the attack plays: with it the hero goes on aiming after the shot, and without it
    // he goes back to Run.
    animator->SetBool("IsInLooping", true);
    animator->Play("AttackStep1");
    EXPECT_THAT(After(0.4f), ElementsAre("ShootReady", "Shoot", "OnShootEnd"));
    EXPECT_TRUE(animator->IsInState("Aim"));
    // Layer 1 moves the legs by themselves, so he can run while the upper body aims.
    EXPECT_TRUE(animator->IsInState("RunLegs", 1));
    animator->SetBool("IsInLooping", false);
    After(0.3f);
    EXPECT_TRUE(animator->IsInState("Run"));
    EXPECT_TRUE(animator->IsInState("Stand", 1));
}

TEST_F(ControllersTest, SkillsOfTheHeroPutTheirClipsInAndEndOnce) {
    Use("Hero");
    auto own = AnimatorController::MakeOverride(animator->controller);
    auto useSkill = [&](const char* slot, const char* clip) {
        // The comparison needs the std::string. Two plain char pointers would be compared by
        // address.
        bool before = slot == std::string("dodge1");
        animator->SetBool("HasSkillPre", before);
        animator->SetBool("HasSkillUse", !before);
        own->SetClip(slot, assets::Load<AnimationClip>(std::string("Assets/Res/Animations/Hero/") + clip + ".anim"));
        // The controller is set again after the clip was exchanged, and the trigger comes last,
        // when the flags and the clip it leads to are in place.
        animator->SetController(own);
        animator->SetTrigger("SkillPre");
    };
    useSkill("dodge1", "Roll");
    EXPECT_THAT(After(1), ElementsAre("RollEnd"));
    useSkill("CharSkillUse", "Cast");
    EXPECT_THAT(After(1), ElementsAre("SkillBulletEnd"));
    EXPECT_TRUE(animator->IsInState("Idle"));
    animator->Play("Roll"); // on the way into a vehicle: no skill, so nothing that ends one
    EXPECT_THAT(After(1), IsEmpty());
}

TEST_F(ControllersTest, TheHeroLiesDeadUntilHeIsRevived) {
    Use("Hero");
    animator->SetBool("IsDead", true);
    EXPECT_THAT(After(3), ElementsAre("DeathEnd"));
    // Even a complete request for a skill must not get him out of Die.
    animator->SetTrigger("SkillPre");
    animator->SetBool("HasSkillPre", true);
    After(0.1f);
    EXPECT_TRUE(animator->IsInState("Die"));
    // The flag goes down first, since it is what sends him to Die. Play then takes effect without
    // a frame in between.
    animator->SetBool("IsDead", false);
    animator->Play("Idle");
    EXPECT_TRUE(animator->IsInState("Idle"));
}

TEST_F(ControllersTest, AllKindsOfEnemiesAttackAndAreHurt) {
    for (const char* controller : {"Enemy", "Beast", "Hover", "Blob", "Crawler", "Machine"}) {
        SCOPED_TRACE(controller);
        Use(controller);
        animator->Play("Borth");
        After(2);
        // The clip doesn't lead on by itself: even after 2 s it waits for BorthEnd.
        EXPECT_TRUE(animator->IsInState("Borth"));
        animator->SetTrigger("BorthEnd");
        After(0.1f);
        EXPECT_TRUE(animator->IsInState("Idle"));
        animator->SetBool("BIsAttacking", true);
        EXPECT_THAT(After(0.1f), ElementsAre("OnAttackReady"));
        // Taken back at once, so that the attack already running is the only one and its events
        // come a single time.
        animator->SetBool("BIsAttacking", false);
        // At speed 0 the clip stands still between OnAttackReady and OnAttack, and at 1 it goes on
        // from there instead of starting over.
        animator->SetFloat("AttackSpeed", 0); // held
        EXPECT_THAT(After(2), IsEmpty());
        animator->SetFloat("AttackSpeed", 1);
        EXPECT_THAT(After(1), ElementsAre("OnAttack", "AttackEnd"));
        animator->Play("Hurt");
        EXPECT_THAT(After(0.5f), ElementsAre("OnHurtReady"));
        EXPECT_TRUE(animator->IsInState("Idle"));
        animator->SetBool("BIsDead", true);
        EXPECT_THAT(After(2), ElementsAre("DeathEnd"));
        EXPECT_TRUE(animator->IsInState("Die"));
    }
}

} // namespace
} // namespace Tessar

RECORD(Tessar::EventRecorder)
