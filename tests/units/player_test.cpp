/*
 * Plays the hero in the hall through keys, hits and triggers of his state machine, and checks his
 * state, stats and place after a given time. Is() answers for what he does, such as IDLE or SKILL,
 * and for what he is told to do, such as CommandAttack. Stats() gives his live values, which tests
 * also write to set up a case. A hit protects him for a moment, so tests that hit twice wait in
 * between unless the protection itself is the subject. Many tests interrupt one thing with another
 * and check that nothing of the first is left.
 */
#include "app/data/data_loader.h"
#include "app/data/player_config.h"
#include "dungeon/drop_manager.h"
#include "dungeon/drop_object.h"
#include "foundation/fsm.h"
#include "platform/physics/collider.h"
#include "services/battle_ctrl.h"
#include "tests/support/in_the_hall.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/model_render_ctrl.h"
#include "units/unit_skill_manager.h"

namespace Tessar {
namespace {

using Buff::BuffType;
using platform::Vector3;

struct PlayerTest : InTheHall {};

TEST_F(PlayerTest, AHitCostsTheShieldFirst) {
    // With 5 points of shield a hit of 3 costs 3 and one more, which leaves 1. With 2 points the
    // extra one goes first, the other takes 1 of the 5, and 4 reach the hp.
    struct {
        const char* name;
        int es, hit, esLeft, hpLost;
        bool super;
    } cases[] = {
        {"a raised shield pays a point of its own", 5, 3, 1, 0, false},
        {"the rest goes through", 2, 5, 0, 4, false},
        {"without a shield", 0, 5, 0, 5, false},
        {"a super shield pays one point for any hit", 1, 50, 0, 0, true},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        // This buff is not taken away again, so its case has to stay the last one.
        if (c.super) Give(BuffType::ST_SuperShield, {});
        Seconds(0.6f); // the protection of the last hit ends
        hero->FullHp();
        Stats().es = c.es;
        // Read after FullHp, so each case measures its own loss alone.
        int hp = Stats().hp;
        Hit(c.hit);
        EXPECT_EQ(Stats().es, c.esLeft);
        EXPECT_EQ(hp - Stats().hp, c.hpLost);
        Hit(c.hit); // too soon
        EXPECT_EQ(hp - Stats().hp, c.hpLost);
    }
}

TEST_F(PlayerTest, PoisonMakesHitsWorseAndAProtectionTakesOne) {
    Stats().es = 0;
    Stats().hp = Stats().hpMax = 100;
    Give(BuffType::ST_PoisonAmplifyDamage, {"25"});
    Hit(10);
    EXPECT_EQ(Stats().hp, 87); // 2.5 more, rounded up
    Seconds(0.6f);
    Give(BuffType::ST_Protect, {});
    // The protection takes the whole hit, poison included, and is used up by it.
    Hit(10);
    EXPECT_EQ(Stats().hp, 87);
    EXPECT_FALSE(hero->buffMgr->HasBuffType(BuffType::ST_Protect));
    Seconds(0.3f); // shorter than after a real hit
    Hit(10);
    // 13 again, as with the first hit: 87 - 13 = 74.
    EXPECT_EQ(Stats().hp, 74);
}

TEST_F(PlayerTest, NobodyHasMoreThanALoweredLimitAllows) {
    int hp = hero->HpMax(), ep = hero->EpMax(), es = hero->EsMax();
    // The hero is named as the source, which is how RemoveBuffBySource finds all three again.
    for (auto type : {BuffType::ST_HpMax, BuffType::ST_EpMax, BuffType::ST_EsMax}) Give(type, {"2"}, hero.get());
    hero->FullShield();
    EXPECT_EQ(Stats().hp, hp + 2);
    EXPECT_EQ(Stats().ep, ep + 2);
    EXPECT_EQ(Stats().es, es + 2);
    // He is full at the raised limits here, so the current values have to come down together with
    // them.
    hero->buffMgr->RemoveBuffBySource(hero.get());
    EXPECT_EQ(Stats().hp, hp);
    EXPECT_EQ(Stats().ep, ep);
    EXPECT_EQ(Stats().es, es);
    // Far more than he has: the limit, and his hp with it, stops at 1.
    Give(BuffType::ST_HpMax, {"-99"});
    EXPECT_EQ(Stats().hp, 1) << "it kills nobody";
}

TEST_F(PlayerTest, IsPushedBackByAHitAndCanActAgainSoon) {
    Vector3 from = hero->transform()->position();
    Hit(1, Vector3(1, 0, 0));
    Seconds(0.2f);
    EXPECT_TRUE(Is(PlayerState::SHIFT));
    Seconds(0.3f);
    EXPECT_TRUE(Is(PlayerState::IDLE));
    EXPECT_GT(hero->transform()->position().x, from.x + 0.4f);
}

TEST_F(PlayerTest, LiesDeadUntilOneRevivalForThisDeath) {
    Stats().es = 0;
    // A trigger set before the death must not count as the revival from it.
    hero->FSM->SetTrigger(Param::Relive, true); // left over from an earlier death
    Hit(1000);
    Frame();
    EXPECT_TRUE(Is(PlayerState::DIE));
    Seconds(1);
    // Another hit, a heal and a trigger for Idle all come while he lies there, and none may move
    // him or give him hp.
    Hit(1000, Vector3(1, 0, 0));
    hero->RecoverHp(5);
    hero->FSM->SetTrigger(Param::Idle, true); // as when a beam of his ends
    Seconds(0.3f);
    EXPECT_TRUE(Is(PlayerState::DIE));
    EXPECT_EQ(Stats().hp, 0);
    Seconds(3);
    EXPECT_EQ(platform::time::Scale(), 0);

    hero->FSM->SetTrigger(Param::Relive, true);
    // One frame is enough, although the time scale is still 0 when it begins.
    Frame();
    EXPECT_TRUE(Is(PlayerState::IDLE));
    EXPECT_EQ(Stats().hp, hero->HpMax());
    EXPECT_EQ(platform::time::Scale(), 1);
    EXPECT_FALSE(hero->GetAniBool("IsDead"));
}

TEST_F(PlayerTest, AQuickTapIsOneCommand) {
    // The key goes down and up before any frame has run, so the press would be lost if just the
    // present state of the key were looked at.
    Key(KeySpace, true);
    Key(KeySpace, false);
    int commands = 0;
    for (int i = 0; i < 10; ++i) {
        Frame();
        // Adds up frames, not presses: a sum of 1 means that the command lasted a single frame.
        commands += Is(PlayerState::CommandAttack);
    }
    EXPECT_EQ(commands, 1);
    EXPECT_TRUE(Is(PlayerState::CommandNone));
}

TEST_F(PlayerTest, AKeyPressedAgainAtOnceIsStillHeld) {
    Key(KeySpace, true);
    Seconds(0.2f);
    // Both changes fall between the same two frames. The later press has to win over the release.
    Key(KeySpace, false);
    Key(KeySpace, true);
    Seconds(0.2f);
    EXPECT_TRUE(Is(PlayerState::CommandAttack));
}

TEST_F(PlayerTest, GoesWhereTheKeysSayFromTheFirstFrameOn) {
    auto step = [&] {
        float x = hero->transform()->position().x;
        Frame();
        return hero->transform()->position().x - x;
    };
    Key(KeyD, true);
    Seconds(0.1f);
    EXPECT_GT(step(), 0.1f);
    Key(KeyE, true); // a roll
    // 22 frames reach past the end of the roll, so the change from rolling back to walking is
    // covered too; a single frame without progress fails.
    for (int frame = 0; frame < 22; ++frame) EXPECT_GT(step(), 0.1f) << "halts in frame " << frame;
    EXPECT_TRUE(Is(PlayerState::IDLE));
    Key(KeyD, false);
    Seconds(0.1f);
    EXPECT_EQ(step(), 0);
}

TEST_F(PlayerTest, HasArrivedWhenHeFirstListens) {
    Key(KeyD, true);
    Seconds(0.2f);
    for (int frame = 0; frame < 90; ++frame) { // the drill is still there
        Frame();
        // D leads along +x, which is an angle of 90 degrees.
        ASSERT_NEAR(hero->FaceAngle(), 90, 1) << "turned around in frame " << frame;
    }
}

TEST_F(PlayerTest, APressWhileHeDoesNotListenMeansNothing) {
    hero->SetEnableInput(false);
    // Pressed and released while he is deaf to input. It must not be saved up for the time after.
    Key(KeySpace, true);
    Seconds(0.2f);
    Key(KeySpace, false);
    Seconds(0.2f);
    hero->SetEnableInput(true);
    Seconds(0.2f);
    EXPECT_TRUE(Is(PlayerState::CommandNone));

    Key(KeySpace, true);
    Seconds(0.2f);
    EXPECT_TRUE(Is(PlayerState::CommandAttack));
    hero->SetEnableInput(false); // ends one that is held
    Seconds(0.1f);
    EXPECT_TRUE(Is(PlayerState::CommandNone));
}

TEST_F(PlayerTest, RollsWhereHeGoesAndThenWalksOnAtHisOldSpeed) {
    Key(KeyD, true);
    Seconds(0.2f);
    // Both are taken while he already walks, as the values to compare the roll with.
    float speed = Stats().mvSpd, from = hero->transform()->position().x;
    Key(KeyE, true);
    Seconds(0.2f);
    EXPECT_TRUE(Is(PlayerState::SKILL));
    Key(KeyE, false);
    Seconds(0.8f);
    EXPECT_TRUE(Is(PlayerState::IDLE));
    EXPECT_FALSE(hero->IsRolling);
    EXPECT_EQ(Stats().mvSpd, speed);
    // One second passes between the two readings, in which walking alone would cover his speed.
    // The roll has to gain at least one unit on that.
    EXPECT_GT(hero->transform()->position().x, from + speed + 1);
}

TEST_F(PlayerTest, ARollOutOfAnAttackIsAsFastAsAnyAndLeavesHimNoSlower) {
    Key(KeySpace, true);
    Seconds(0.3f);
    // An attack slows him down. Without this the test would prove nothing, since the danger is
    // that the roll keeps or restores the lowered speed.
    ASSERT_LT(Stats().mvSpd, hero->playerConfig->playerProperty.moveSpeed);
    Key(KeyE, true);
    Seconds(0.2f);
    float speed = Stats().mvSpd;
    // The attack key goes up in the middle of the roll. Its end must not touch the speed that the
    // roll has set.
    Key(KeySpace, false);
    Seconds(0.2f);
    EXPECT_TRUE(hero->IsRolling);
    EXPECT_EQ(Stats().mvSpd, speed);
    Seconds(0.5f);
    EXPECT_EQ(Stats().mvSpd, hero->playerConfig->playerProperty.moveSpeed);
}

TEST_F(PlayerTest, AimsAtTheNearestInFrontThatNoWallHides) {
    hero->transform()->SetPosition({0, 0, 0});
    hero->SetFaceAngle(0);
    // Both are 3 away, so the direction he faces decides between them.
    auto behind = AddEnemy({0, 0, -3}), ahead = AddEnemy({0, 0, 3});
    hero->SearchTarget();
    EXPECT_EQ(hero->GetTarget(), ahead);

    auto wall = platform::SceneObject::Create("wall");
    wall->SetLayer(GameLayer::Wall);
    // Halfway to the enemy ahead, which leaves the one behind as the only one in sight.
    wall->transform()->SetPosition({0, 1, 1.5f});
    wall->AddComponent<platform::BoxCollider>();
    hero->SearchTarget();
    EXPECT_EQ(hero->GetTarget(), behind);
    EXPECT_NEAR(hero->FaceAngle(), 180, 0.1);

    behind->bIsActive = false;
    behind->gameObject()->Destroy();
    // The frame lets the destruction take effect. What remains is the enemy behind the wall, and
    // that one is no target.
    Frame();
    hero->SearchTarget();
    EXPECT_FALSE(hero->GetTarget());
}

TEST_F(PlayerTest, AnEnemyMayHaveAViewRangeOfItsOwn) {
    hero->transform()->SetPosition({0, 0, 0});
    // It stands 3 away but has a range of 2.
    AddEnemy({0, 0, 3}, 2);
    hero->SearchTarget();
    EXPECT_FALSE(hero->GetTarget());
}

TEST_F(PlayerTest, EnemiesOfAKindSpreadAroundHim) {
    Vector3 at = hero->transform()->position();
    auto right = hero->GetPlayerHurtPoint(at + Vector3(5, 0, 0), 7);
    ASSERT_TRUE(right);
    // Counted from +z, so +x at 90 degrees is 90 / 45 = 2.
    EXPECT_EQ(right->index, 2); // every 45 degrees
    EXPECT_NEAR(right->xOffset, 1, 1e-5);
    // With the one above these are 8 points, the full circle of 360 / 45. The ninth request gets
    // nothing and logs an error.
    for (int i = 0; i < 7; ++i) EXPECT_TRUE(hero->GetPlayerHurtPoint(at + Vector3(5, 0, 0), 7));
    EXPECT_FALSE(hero->GetPlayerHurtPoint(at, 7));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("have no more hurt point for 7"));
    // Another kind has a circle of its own, so the full one of 7 doesn't matter to it.
    EXPECT_TRUE(hero->GetPlayerHurtPoint(at, 8));
    hero->ResetPointState(7, 2);
    // An index that belongs to no point has to be harmless. Point 2 is then the free one and is
    // given out again.
    hero->ResetPointState(7, -1);
    EXPECT_EQ(hero->GetPlayerHurtPoint(at, 7)->index, 2);
}

TEST_F(PlayerTest, AnotherModelIsHitAndShownLikeTheFirst) {
    auto old = hero->UnitModel;
    hero->ChangeCharModel(2);
    // The old model is destroyed, so the reference to it has turned false.
    EXPECT_FALSE(old);
    ASSERT_TRUE(hero->UnitModel);
    Hit(1);
    Seconds(1);
    EXPECT_FALSE(hero->RenderCtrl->Renders.empty());
    hero->HidePlayer(true);
    hero->ShowPlayer(false);
    EXPECT_TRUE(hero->UnitModel->activeInHierarchy());
}

TEST_F(PlayerTest, AnAttackEndsWithItsWeapon) {
    // The first weapon goes, so that the axe is what the key swings.
    hero->WeaponCtrl->UninstallWeapon(0, true);
    hero->WeaponCtrl->GetWeapon(42011);
    Key(KeySpace, true);
    ASSERT_TRUE(FramesUntil(0.3f, [&] { return Is(PlayerState::PREATTACK); })) << "an axe is swung first";
    // Taken away during the swing with the key still down. The state must not wait for a strike
    // that can't come any more.
    hero->WeaponCtrl->UninstallWeapon(0, true);
    Seconds(0.5f);
    EXPECT_TRUE(Is(PlayerState::IDLE));
}

TEST_F(PlayerTest, AnotherModelEndsWhatTheOldOneDid) {
    Key(KeyE, true);
    Seconds(0.2f);
    ASSERT_TRUE(hero->IsRolling);
    // A request that is still waiting when the model changes. It has to go along with the roll, or
    // he would start a skill in the next frame.
    hero->FSM->SetTrigger(Param::SkillStart, true); // and was about to do
    hero->ChangeCharModel(2);
    Frame();
    EXPECT_FALSE(hero->IsRolling);
    EXPECT_TRUE(Is(PlayerState::IDLE));
    EXPECT_EQ(Stats().mvSpd, hero->playerConfig->playerProperty.moveSpeed);
}

// ---- whatever a state set up, or was waiting for, ends with it

TEST_F(PlayerTest, ARollAfterAnInterruptedOneIsAsLongAsAny) {
    // Waits until the skill can be used again, starts it and counts the frames spent in SKILL. 40
    // frames are more than a roll takes.
    auto framesOfARoll = [&] {
        Seconds(6); // the cooldown
        hero->InputSkill(0);
        int frames = 0;
        for (int i = 0; i < 40; ++i) {
            Frame();
            frames += Is(PlayerState::SKILL);
        }
        return frames;
    };
    int usual = framesOfARoll();
    // Keeps the comparison below from passing with two rolls that never took place.
    EXPECT_GT(usual, 10);
    Seconds(6);
    hero->InputSkill(0);
    Seconds(0.2f);
    // Breaks the roll off after 0.2 s. Anything left of its timing would make the next one shorter
    // or longer.
    Hit(1, Vector3(1, 0, 0));
    EXPECT_EQ(framesOfARoll(), usual);
}

TEST_F(PlayerTest, EveryTapStrikesOnce) {
    hero->WeaponCtrl->UninstallWeapon(0, true);
    hero->WeaponCtrl->GetWeapon(42011); // an axe, which is swung first
    // For 0 the key is up again before a frame has run; the others let go at different moments of
    // the swing.
    for (int frames : {0, 1, 1, 2, 3, 3, 4}) {
        Seconds(1.5f);
        Key(KeySpace, true);
        for (int i = 0; i < frames; ++i) Frame();
        Key(KeySpace, false);
        int strikes = 0;
        bool before = Is(PlayerState::ATTACK);
        for (int i = 0; i < 30; ++i) {
            Frame();
            bool now = Is(PlayerState::ATTACK);
            // Counts entries into ATTACK, not frames in it: a strike is a frame in the state after
            // one outside it.
            strikes += now && !before;
            before = now;
        }
        EXPECT_EQ(strikes, 1) << "held for " << frames << " frames";
    }
}

TEST_F(PlayerTest, TurnsWithHisMovementAgainAfterACalledOffAttack) {
    hero->WeaponCtrl->UninstallWeapon(0, true);
    hero->WeaponCtrl->GetWeapon(42011);
    AddEnemy(hero->transform()->position() + Vector3(-2, 0, 0));
    Key(KeySpace, true);
    ASSERT_TRUE(FramesUntil(0.3f, [&] { return Is(PlayerState::PREATTACK); }));
    // The enemy stands at -x, so the swing has turned him to 270 degrees.
    EXPECT_NEAR(hero->FaceAngle(), 270, 1);
    // The roll calls the swing off before it strikes. If the aim still held him, he would keep his
    // angle and not turn to 90 with the key D.
    hero->InputSkill(0);
    Key(KeySpace, false);
    Seconds(1);
    Key(KeyD, true);
    Seconds(0.8f);
    EXPECT_NEAR(hero->FaceAngle(), 90, 1);
}

TEST_F(PlayerTest, OneSkillAtATime) {
    hero->InputSkill(0);
    // No frame has passed since the first request, so the second is refused while the first is
    // merely accepted, and must not start a cooldown.
    hero->InputSkill(1);
    EXPECT_FALSE(hero->unitSkillMngr->CanSkillUseByIndex(0));
    EXPECT_TRUE(hero->unitSkillMngr->CanSkillUseByIndex(1)) << "refused, and so not spent";
}

TEST_F(PlayerTest, WhatWasAskedOfTheDyingIsForgotten) {
    Stats().es = 0;
    Hit(1000);
    // Asked for while he is dying. Several frames are checked after the revival, as the request
    // could also come up late.
    hero->FSM->SetTrigger(Param::SkillStart, true);
    Seconds(0.5f);
    hero->FSM->SetTrigger(Param::Relive, true);
    for (int i = 0; i < 5; ++i) {
        Frame();
        EXPECT_FALSE(Is(PlayerState::SKILL));
    }
}

TEST_F(PlayerTest, TheDyingTakesNothingThatIsOffered) {
    int taken = 0;
    auto main = UI::Panel<UIMain>();
    main->SetHandleAction(HandleType::LevelComplete, [&] { ++taken; });
    Stats().es = 0;
    Hit(1000);
    auto& drops = DropManager::Instance();
    auto drug = drops.DropItemCo(DataLoader::Instance().GetItem(3001), hero->transform()->position(), false);
    drops.AddDropObject(drug);
    Key(KeySpace, true);
    // Space takes what is offered, as the last lines show; from a dying hero it must not.
    Seconds(0.5f);
    main->DoHandleAction(); // by the key on the screen
    Key(KeySpace, false);
    EXPECT_EQ(taken, 0);
    EXPECT_TRUE(drug) << "it would heal nobody";
    hero->FSM->SetTrigger(Param::Relive, true);
    // Alive again, he picks up the item at his feet by himself, but the presses made while he was
    // dead are not made up for.
    Seconds(0.5f);
    EXPECT_EQ(taken, 0);
    EXPECT_FALSE(drug);
    Key(KeySpace, true);
    Seconds(0.1f);
    // One and not more: just the new press counts.
    EXPECT_EQ(taken, 1);
}

TEST_F(PlayerTest, WhoHoldsFireAllTheTimeFiresAgainAfterHisRevival) {
    Key(KeySpace, true);
    Seconds(0.5f);
    Stats().es = 0;
    Hit(1000);
    Seconds(0.5f);
    EXPECT_TRUE(Is(PlayerState::CommandNone));
    int taken = 0;
    auto main = UI::Panel<UIMain>();
    main->SetHandleAction(HandleType::LevelComplete, [&] { ++taken; });
    BattleCtrl::ReliveHero();
    // The key has been down since before his death, so it is no new press and must not take the
    // offer that came meanwhile.
    Seconds(0.7f); // until he appears
    EXPECT_EQ(taken, 0) << "he doesn't ask for it";
    // With the offer withdrawn, the key still held means fire again, without being let go first.
    main->SetHandleAction(HandleType::LevelComplete, nullptr);
    Seconds(0.1f);
    EXPECT_TRUE(Is(PlayerState::CommandAttack));
    Key(KeySpace, false);
    Seconds(0.1f);
    EXPECT_TRUE(Is(PlayerState::CommandNone));
}

TEST_F(PlayerTest, ASwitchWithoutASecondWeaponIsRefusedForGood) {
    ASSERT_FALSE(hero->CanSwitch());
    Key(KeyQ, true);
    Seconds(0.1f);
    Key(KeyQ, false);
    // The second weapon arrives after the press was refused. A request kept until now would switch
    // to it.
    hero->WeaponCtrl->GetWeapon(42011);
    for (int i = 0; i < 5; ++i) {
        Frame();
        EXPECT_FALSE(Is(PlayerState::CHANGEWEAPON));
    }
}

TEST_F(PlayerTest, TheShieldComesBackAfterAQuietTime) {
    for (bool isHit : {true, false}) {
        SCOPED_TRACE(isHit ? "after a hit" : "after a heal");
        Stats().es = 3;
        if (isHit) Hit(1);
        else hero->RecoverHp(1);
        // Read after the hit or heal, so it is the value that has to stand still for the next 2.9
        // s.
        int left = Stats().es;
        Seconds(2.9f);
        EXPECT_EQ(Stats().es, left);
        // The rate is used as seconds per point, so this is the time to fill an empty shield, with
        // half a second for the rest of the pause.
        Seconds(static_cast<float>(Stats().esMax) * hero->playerConfig->playerProperty.shildRate + 0.5f);
        EXPECT_EQ(Stats().es, hero->EsMax());
    }
}

} // namespace
} // namespace Tessar
