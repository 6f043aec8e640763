/*
 * Plays out short fights in a simulated hall and checks how enemies enter, move, attack, take
 * hits, die and come back. A test spawns an enemy beside the hero, lets time run by frames or
 * seconds until the enemy's state machine, position or buffs show what is awaited, and then
 * compares numbers. Spawning goes through the EnemyManager singleton, which hands out a cleared or
 * dead body again, so loops clear the enemies before the next case. The dungeon, the city data and
 * the current scene are shared in the same way: they have to be set before the spawn or kill that
 * reads them.
 */
#include "enemies/enemy.h"

#include "app/audio_manager.h"
#include "app/data/affix_config.h"
#include "app/data/difficulty_helper.h"
#include "app/data/enemy_config.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "combat/effects/affix_helper.h"
#include "combat/shield_ctrl.h"
#include "combat/skills/skill.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/flying_item.h"
#include "dungeon/room.h"
#include "dungeon/room_manager.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/behaviour/enemy_skill.h"
#include "net/proto/records_generated.h"
#include "platform/navigation/navigation.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/collider.h"
#include "platform/render/renderer.h"
#include "tests/support/in_the_hall.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "units/model_render_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using OpenCity::EnemyBorthType;
using platform::Ref;
using platform::Vector3;
using State = EnemyBehaveType;

struct EnemyTest : InTheHall {
    EnemyTest() { NavHelper::ToBoss(); } // the ground on which ways are found lies around him
    // Puts the enemy on the x axis beside the hero, so many tests can reason with x alone. Direct
    // skips the staged entrances; tests about entrances call the manager themselves. A failed
    // spawn is reported but doesn't stop the test here.
    Ref<Enemy> Spawn(int id, float distance = 3) {
        Vector3 place = hero->transform()->position() + Vector3(distance, 0, 0);
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(id, place, nullptr, EnemyBorthType::Direct);
        EXPECT_TRUE(enemy) << id;
        return enemy;
    }
    // The buff has no source and no end of its own: it stays until a test removes it or the
    // enemy's life is over.
    void GiveTo(Ref<Enemy> enemy, Buff::BuffType type, std::vector<std::string> params = {}) {
        Buff::BuffHelper::AddPermanentBuff(type, std::move(params), nullptr, enemy);
    }
    // Health and shield are added up, because a hit that the shield absorbs leaves hp as it was
    // and would otherwise go unnoticed.
    int HeroLife() { return Stats().hp + Stats().es; }
    float DistanceTo(Ref<Enemy> enemy) {
        return platform::Distance(enemy->transform()->position(), hero->transform()->position());
    }
};

// Each in its own way: bites, shots, a charge, a jump, a blast, a fall from the sky.
TEST_F(EnemyTest, EveryKindAnnouncesItsAttackAndHurtsWhoStandsStill) {
    for (int id : {1002, 1001, 1003, 2031, 2032, 2041}) {
        SCOPED_TRACE(id);
        // The hero isn't invincible here, as his loss of life is what is measured. He is refilled
        // so that six attackers in a row don't wear him down.
        hero->FullHp();
        hero->FullShield();
        Seconds(1); // he can be hurt again
        int before = HeroLife();
        auto enemy = Spawn(id);
        // The change goes into a copy, since the config is held by a shared pointer and other
        // enemies of this id may read the same object.
        auto config = std::make_shared<EnemyConfig>(*enemy->enemyData_);
        config->colliderDamage = false; // the jumper's touch hurts, too
        enemy->enemyData_ = config;
        bool warned = false;
        EXPECT_TRUE(FramesUntil(15, [&] {
            // The flag gathers over the frames: by the time the hero loses life, the enemy may
            // have left PREATTACK and its warning may be hidden again. It is updated before the
            // return, so the last frame counts too.
            warned |= enemy->FSM->IsInState(State::PREATTACK) &&
                      enemy->transform()->Find("Warning")->gameObject()->activeSelf();
            return HeroLife() < before;
        }));
        EXPECT_TRUE(warned);
        EnemyManager::Instance().ClearAllEnemies();
        Seconds(2.5f);
    }
}

// A blow hits whom it reaches, and nobody who has run during its warning.
TEST_F(EnemyTest, WhoStepsBackInTimeIsNotStruck) {
    for (int id : {1002, 2041}) {
        SCOPED_TRACE(id);
        hero->FullShield();
        auto enemy = Spawn(id, 1.5f);
        ASSERT_TRUE(FramesUntil(15, [&] {
            auto& plan = enemy->ActionGroupPlan;
            // An enemy can have several plans, and not all of them are blows one can step away
            // from. The wait goes on until the warning belongs to a plan that ends in a General
            // action or to the slam.
            bool strikes =
                plan && (plan->types.back().type == ActionTypeEnum::General || plan->path.ends_with("BossSlam.asset"));
            return strikes && enemy->FSM->IsInState(State::PREATTACK);
        }));
        int before = HeroLife();
        // The enemy is moved instead of the hero, which opens the same distance: from about 1.5 to
        // 5.5. It happens during the warning, so the blow that follows has to find out anew whom
        // it reaches.
        enemy->transform()->SetPosition(hero->transform()->position() + Vector3(5.5f, 0, 0));
        ASSERT_TRUE(FramesUntil(3, [&] { return enemy->FSM->IsInState(State::PostAttack); }));
        // Life may have risen in the meantime, which is no failure; a loss is.
        EXPECT_GE(HeroLife(), before);
        EnemyManager::Instance().ClearAllEnemies();
        Seconds(0.5f);
    }
}

TEST_F(EnemyTest, AHitIsWeighedByProtectionsPoisonAndShield) {
    auto enemy = Spawn(1001);
    int hp = Hp(*enemy);
    GiveTo(enemy, Buff::BuffType::ST_Protect);
    Strike(*enemy, 5);
    EXPECT_EQ(Hp(*enemy), hp) << "the protection takes one hit";
    Strike(*enemy, 5);
    EXPECT_EQ(Hp(*enemy), hp - 5);
    GiveTo(enemy, Buff::BuffType::ST_PoisonAmplifyDamage, {"30"});
    // The two amplifiers don't add up, the stronger one counts: 5 * 1.5 = 7.5 becomes 8, while 30
    // and 50 together would give 5 * 1.8 = 9.
    GiveTo(enemy, Buff::BuffType::ST_PoisonAmplifyDamage, {"50"});
    Strike(*enemy, 5);
    EXPECT_EQ(Hp(*enemy), hp - 5 - 8) << "half of 5 more, rounded up";
    GiveTo(enemy, Buff::BuffType::ST_Invincible);
    Strike(*enemy, 5);
    // The expected value is the one from before, hp - 5 - 8, so the last hit took nothing.
    EXPECT_EQ(Hp(*enemy), hp - 13);
}

TEST_F(EnemyTest, ItsShieldTakesWhatItCan) {
    auto enemy = Spawn(1001);
    // This enemy gets its shield by hand, without a dungeon layer that would grant one. Init comes
    // before the amount is set, so that the 5 below is what the hits meet.
    enemy->ShieldCtrl = std::make_unique<ShieldCtrl>(enemy);
    enemy->ShieldCtrl->Init();
    // es is a reference to the enemy's live shield value, not a copy; the later comparisons read
    // what the strikes have left of the 5.
    int hp = Hp(*enemy), &es = enemy->propertyMgr->UnitProperty.es = 5;
    Strike(*enemy, 3);
    EXPECT_EQ(std::pair(Hp(*enemy), es), std::pair(hp, 2));
    // The shield has 2 left and the hit is worth 3: the shield goes to 0, not below, and the
    // remaining 1 comes off the health.
    Strike(*enemy, 3);
    EXPECT_EQ(std::pair(Hp(*enemy), es), std::pair(hp - 1, 0));
}

TEST_F(EnemyTest, ItRestsBetweenItsAttacks) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto enemy = Spawn(1002, 1);
    ASSERT_TRUE(FramesUntil(10, [&] { return enemy->FSM->IsInState(State::PostAttack); }));
    // atkSpd is in attacks per second, so its inverse is the pause between two. The checks come at
    // 0.5 and at 0.5 + 0.6 = 1.1 pauses, on both sides of the end.
    float pause = 1 / enemy->propertyMgr->UnitProperty.atkSpd;
    Seconds(pause * 0.5f);
    EXPECT_FALSE(enemy->CanAttack());
    Seconds(pause * 0.6f);
    // Once the pause is over the enemy may already have begun its next attack, in which case
    // CanAttack alone would be the wrong question.
    EXPECT_TRUE(enemy->CanAttack() || enemy->FSM->IsInState(State::ATTACK));
}

TEST_F(EnemyTest, AHitPushesItBackButDoesNotEndItsAttack) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto enemy = Spawn(1001, 12);                       // too far to attack at once
    for (int way : {State::NAVMOVE, State::FREEMOVE}) { // it hunts, and later it wanders about between two attacks
        SCOPED_TRACE(way);
        // For NAVMOVE the flag starts as true and the wait below is over at once, as the hunt
        // comes before the first attack. For FREEMOVE it starts as false, so an attack has to be
        // finished first.
        bool attacked = way == State::NAVMOVE;
        ASSERT_TRUE(FramesUntil(10, [&] { return attacked |= enemy->FSM->IsInState(State::PostAttack); }));
        ASSERT_TRUE(FramesUntil(10, [&] { return enemy->FSM->IsInState(way); }));
        Seconds(0.5f);
        // The state is checked again after half a second, so that the strike meets an enemy that
        // is well into its movement and not just passing through the state.
        ASSERT_TRUE(enemy->FSM->IsInState(way));
        float before = DistanceTo(enemy);
        Strike(*enemy, 1, 12);
        Seconds(0.2f);
        EXPECT_TRUE(enemy->FSM->IsInState(State::HURT));
        // An enemy that hunts is coming closer, so a gain of 0.2 within 0.2 seconds can't be its
        // own walking.
        EXPECT_GT(DistanceTo(enemy), before + 0.2f);
    }
    ASSERT_TRUE(FramesUntil(10, [&] { return enemy->FSM->IsInState(State::PREATTACK); }));
    // The same strike that made it stagger above now falls into the warning, where the attack has
    // precedence over HURT.
    Strike(*enemy, 1, 12);
    Seconds(0.1f);
    EXPECT_FALSE(enemy->FSM->IsInState(State::HURT));
}

TEST_F(EnemyTest, ShootersKeepTheirDistance) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto enemy = Spawn(1001, 1.5f);
    for (int attack = 0; attack < 5; ++attack) {
        ASSERT_TRUE(FramesUntil(10, [&] { return enemy->FSM->IsInState(State::PREATTACK); }));
        float distance = DistanceTo(enemy), least = enemy->GetEnemyData()->enemyProperty.enemySafeRange - 0.5f;
        // It starts at 1.5, too close, and needs time to get away. The first two attacks may
        // therefore come from any distance; from the third on it must be beyond its safe range,
        // with half a unit of tolerance.
        EXPECT_TRUE(distance > least || attack < 2) << distance;
        ASSERT_TRUE(FramesUntil(10, [&] { return enemy->FSM->IsInState(State::PostAttack); }));
    }
}

// Its body keeps the heading of its last drive, while only the turret aims.
TEST_F(EnemyTest, ATankBacksOffAlsoFromWhoComesFromBehind) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto tank = Spawn(2061, 5);
    // Two opposite headings along the line between tank and hero: in one of them the hero is in
    // front of the body, in the other behind it.
    for (float heading : {90, 270}) {
        SCOPED_TRACE(heading);
        ASSERT_TRUE(FramesUntil(15, [&] { return tank->FSM->IsInState(State::PostAttack); }));
        // Backing off belongs to the time between attacks, so the tank is moved when it has just
        // begun to wait and not in the middle of a shot.
        ASSERT_TRUE(FramesUntil(1, [&] { return tank->FSM->IsInState(State::WAITEATTACK); }));
        // With a safe range of 6 and a distance of 4 the hero is clearly too close. Half a second
        // must be enough to gain 0.5.
        tank->propertyMgr->UnitProperty.safeRg = 6;
        tank->transform()->SetPosition(hero->transform()->position() + Vector3(4, 0, 0));
        tank->transform()->SetEulerAngles({0, heading, 0});
        Seconds(0.5f);
        EXPECT_GT(DistanceTo(tank), 4.5f);
    }
}

TEST_F(EnemyTest, FrozenAndStunnedItStandsStillUntilItThaws) {
    Give(Buff::BuffType::ST_Invincible, {});
    for (auto type : {Buff::BuffType::ST_IceFreeze, Buff::BuffType::ST_LightningStun}) {
        SCOPED_TRACE(static_cast<int>(type));
        auto enemy = Spawn(1002, 12);
        // Calling this lets half a second pass, so the order of the calls below is also the order
        // of events in the fight.
        auto walked = [&] { // in half a second
            auto before = enemy->transform()->position();
            Seconds(0.5f);
            return platform::Distance(enemy->transform()->position(), before);
        };
        Seconds(0.5f);
        // It has to be on its way first, otherwise standing still under the buff would prove
        // nothing.
        EXPECT_GT(walked(), 0.5f);
        // Compares which material object is in use: the buff swaps it for another one, and its end
        // has to bring back the very same.
        auto look = [&] { return enemy->RenderCtrl->Renders.at(0)->SharedMaterial(); };
        auto own = look();
        GiveTo(enemy, type);
        EXPECT_LT(walked(), 0.01f);
        Strike(*enemy, 1, 12);
        EXPECT_LT(walked(), 0.01f) << "no hit pushes it";
        EXPECT_EQ(enemy->Animator->speed, 0);
        EXPECT_NE(look(), own);
        // The permanent buff doesn't run out, so it is taken away by hand. Movement, animation
        // speed and material must then all return.
        enemy->buffMgr->RemoveBuffByType(type);
        EXPECT_GT(walked(), 0.5f);
        EXPECT_EQ(enemy->Animator->speed, 1);
        EXPECT_EQ(look(), own);
        EnemyManager::Instance().ClearAllEnemies();
    }
}

TEST_F(EnemyTest, AfterAFireBlastItNoLongerBurns) {
    auto enemy = Spawn(2041); // it survives that
    auto look = [&] { return enemy->RenderCtrl->Renders.at(0)->SharedMaterial(); };
    auto own = look();
    constexpr int Fire = 1001; // marks who is hit, and sets the mark off when he is hit again: both by chance
    // The skill is put into the hero's list directly, so its source and level have to be filled in
    // here before it is triggered.
    hero->Skills.push_back(Skill::SkillFactory::CreateSkill(Fire));
    hero->Skills.back()->source = hero;
    hero->Skills.back()->level = 1;
    Battle::Damage hit;
    hit.AddOne(4, Battle::DamageAttr::None);
    for (bool burns : {true, false}) {
        // In the first round it hits until the fire mark is there, in the second until it is gone.
        // Chance decides when, so up to 200 tries are allowed, and the loop stops at the first
        // change.
        for (int hits = 0; hits < 200 && enemy->buffMgr->HasBuffType(Buff::BuffType::ST_FireFlag) != burns; ++hits)
            hero->TriggerSkill(TriggerSkillType::BulletHit, {.hit = &hit, .unit = enemy});
        EXPECT_TRUE(enemy->IsAlive());
        // Holds in both directions: with the mark the material differs from its own, and after the
        // blast it is its own again.
        EXPECT_EQ(look() != own, burns);
    }
}

// One that is only kept at hand for later isn't there yet, nor has a boss begun who stands in a street far away.
TEST_F(EnemyTest, ItCriesWhenTheHeroMeetsIt) {
    auto& audio = AudioManager::Instance();
    auto heard = [&](int id) {
        auto clips = audio.GetEnemyClipById(id);
        // An enemy without clips of its own uses the entry 9999, so the expected file name has to
        // follow the same fallback.
        auto name = std::to_string((clips ? clips : audio.GetEnemyClipById(9999))->spwanClip) + ".mp3";
        // Goes through the sound sources until there is none at the next index, and compares the
        // end of the clip's path with the expected number.
        for (int source = 0; audio.GetSEAudioClip(source); ++source)
            if (audio.GetSEAudioClip(source)->path.ends_with(name)) return true;
        return false;
    };
    EnemyManager::Instance().AddTempEnemy(1001);
    Frame();
    EXPECT_FALSE(heard(1001));
    Spawn(1001);
    Frame();
    EXPECT_TRUE(heard(1001));

    auto boss = Spawn(7161);
    Frame();
    EXPECT_FALSE(heard(7161));
    // Being spawned isn't enough for the boss: the cry comes with its search for the hero, and it
    // is there at once, without another frame.
    boss->EnterSearchState();
    EXPECT_TRUE(heard(7161));
}

TEST_F(EnemyTest, WhoeverDiesLeavesLootByThePlacesTables) {
    constexpr int Treasure = 1004; // always pays
    auto killed = [&] {
        // Gold from the previous kill is removed first, so that the sum belongs to this kill
        // alone.
        DropManager::Instance().ClearAll();
        Strike(*Spawn(Treasure, 20), 9999);
        Frame();
        int gold = 0;
        for (auto& coin : DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Gold)])
            if (coin->BIsAwake) gold += coin->itemNum;
        return gold;
    };
    EXPECT_EQ(killed(), 0) << "he has seen no city yet";
    // A reference to the manager's own pointer: the assignment installs the city, and the later
    // changes of Difficulty reach the game through it.
    auto& city = OpenCity::CityAreaBlockManager::Instance().Data = std::make_shared<OpenCity::CityVo>();
    city->AreaBlocks.emplace_back();
    // The expected gold grows with the difficulty: 200 to 300 at 1, and three times that, 600 to
    // 900, at 3.
    for (auto& [difficulty, least, most] : {std::tuple(1, 200, 300), {3, 600, 900}}) {
        city->Difficulty = difficulty;
        int gold = killed();
        EXPECT_TRUE(gold >= least && gold <= most) << gold;
    }
    auto& run = SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    run->Data = std::make_shared<Model::DungeonVo>();
    run->Data->type = Proto::DungeonTypePo::Train;
    // The city is still there with difficulty 3, which would pay 600 or more. Getting 200 to 300
    // shows that in a Copy scene the dungeon's table decides.
    GameContext::curScene = SceneType::Copy;
    int gold = killed();
    EXPECT_TRUE(gold >= 200 && gold <= 300) << gold;
    // The current scene is shared by the whole program, so it is set back for the tests that
    // follow.
    GameContext::curScene = SceneType::Hall;
}

TEST_F(EnemyTest, ALayersAffixGivesAllOfThemAShield) {
    constexpr int Trial = 5;
    auto& run = SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    for (auto [layer, shield] : {std::pair(1, false), {2, true}}) {
        // The difficulty must be in place before OnEnter, and OnEnter has to come before the
        // spawn: the enemy gets its shield from what the layer has set up by then. Layer 1 brings
        // none, layer 2 does.
        run->CurrentLayer->LevelDifficulty = DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(Trial, layer);
        run->CurrentLayer->OnEnter();
        auto enemy = Spawn(1001);
        EXPECT_EQ(enemy->ShieldCtrl != nullptr, shield);
        EXPECT_EQ(enemy->propertyMgr->UnitProperty.es > 0, shield);
        run->CurrentLayer->OnExit();
        EnemyManager::Instance().ClearAllEnemies();
    }
}

// Not in the empty air before they come, nor over the fallen.
TEST_F(EnemyTest, AShieldsBarIsSeenWithWhoHasIt) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto& run = SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    run->CurrentLayer->LevelDifficulty = DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(5, 2);
    run->CurrentLayer->OnEnter();
    // A reference to the HUD's own collection, so its size can be watched from frame to frame.
    auto& bars = UI::Panel<UIHUD>()->_monsterInfoCtrl._monsterEsImages;
    using enum EnemyBorthType;
    struct Case {
        int id;
        EnemyBorthType entrance;
    };
    constexpr Case cases[] = {{1001, Immediately},  {1001, Direct},      {1001, RunToPoint},
                              {2041, JumpToPoint},  {1001, Relax},       {1001, CrawlToPoint},
                              {1001, DrillToPoint}, {2061, Immediately}, {7161, Immediately}};
    for (auto& [id, entrance] : cases) { // most of them use the same body again
        SCOPED_TRACE(fmt::format("{} by entrance {}", id, static_cast<int>(entrance)));
        auto place = hero->transform()->position() + Vector3(6, 0, 0);
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(id, place, nullptr, entrance);
        auto differs = [&] {
            bool seen = enemy && enemy->gameObject()->activeInHierarchy() && enemy->IsAlive();
            // The bool becomes 0 or 1, the number of bars there should be. This works because
            // there is one enemy at a time.
            return bars.size() != size_t{seen};
        };
        Strike(*enemy, 1); // a blast may reach who isn't there yet
        Frame();
        // The condition is the mismatch, so running into the time limit is the good outcome: in
        // three seconds there was no frame with a bar too many or too few.
        EXPECT_FALSE(FramesUntil(3, differs));
        EXPECT_EQ(bars.size(), 1u);
        // Some of these, such as the boss or one that relaxes, don't begin to fight by themselves.
        enemy->EnterSearchState();
        Strike(*enemy, 99999);
        Strike(*enemy, 99999);
        Frame();
        EXPECT_FALSE(FramesUntil(6, differs)) << "when it has fallen";
        EnemyManager::Instance().ClearAllEnemies();
    }
    run->CurrentLayer->OnExit();
}

TEST_F(EnemyTest, TheDeadAreUsedAgainAndRememberNothing) {
    auto enemy = Spawn(1002);
    int hp = Hp(*enemy);
    // It dies frozen on purpose: a freeze that outlived it would show below, when the next life
    // can't walk.
    GiveTo(enemy, Buff::BuffType::ST_IceFreeze);
    Strike(*enemy, 9999);
    Strike(*enemy, 9999);
    Seconds(1);
    EXPECT_TRUE(enemy->bIsActive) << "it is still dying";
    // One that is dying still counts as alive here. The number falls to 0 when its body is put
    // away, between 1 and 2.5 seconds after the blow.
    EXPECT_EQ(EnemyManager::Instance().GetAliveEnemyCount(), 1);
    Seconds(1.5f);
    EXPECT_FALSE(enemy->bIsActive);
    EXPECT_EQ(EnemyManager::Instance().GetAliveEnemyCount(), 0);
    auto again = Spawn(1002);
    // It is the same object, not a new one, so whatever the first life left behind would be
    // carried into the second.
    EXPECT_EQ(again, enemy);
    EXPECT_EQ(Hp(*again), hp);
    EXPECT_TRUE(again->CanWalk());
    EXPECT_TRUE(FramesUntil(3, [&] { return again->FSM->IsInState(State::WAITEATTACK); }));
}

// A scene change takes enemies away in the middle of whatever they do.
TEST_F(EnemyTest, AnInterruptedAttackDoesNotGoOnInTheNextLife) {
    for (int id : {1003, 2031, 2041}) {
        SCOPED_TRACE(id);
        auto enemy = Spawn(id, 4);
        auto attacking = [&] {
            auto skills = enemy->SkillCtrl->Snapshot();
            return !skills.empty() && skills.front()->Running;
        };
        ASSERT_TRUE(FramesUntil(15, attacking));
        EnemyManager::Instance().ClearAllEnemies();
        // The very body whose attack was cut short must be the one that comes back, otherwise the
        // checks below would look at a fresh one.
        ASSERT_EQ(Spawn(id, 4), enemy);
        EXPECT_FALSE(attacking());
        EXPECT_FALSE(enemy->Physics->Fly);
        // Leapers are invincible while they are in the air, and a leap that is cut off has no
        // landing to take this away again.
        EXPECT_FALSE(enemy->buffMgr->HasBuffType(Buff::BuffType::ST_Invincible));
        EnemyManager::Instance().ClearAllEnemies();
    }
}

TEST_F(EnemyTest, InAClosedFightEverybodyFindsTheHero) {
    auto hunter = Spawn(1002, 35), treasure = Spawn(1004, 35);
    Seconds(1);
    EXPECT_FALSE(hunter->GetTarget()) << "he is too far away";
    BattleRoom room;
    RoomManager::Instance().curRoom = &room;
    // Distance stops mattering when three things meet: a current room, the Copy scene, and enemies
    // that belong to this room. Nobody has moved closer in between.
    GameContext::curScene = SceneType::Copy;
    hunter->room = treasure->room = &room;
    Frame();
    EXPECT_EQ(hunter->GetTarget(), hero);
    EXPECT_FALSE(treasure->GetTarget()) << "it never fights";
    GameContext::curScene = SceneType::Hall;
}

TEST_F(EnemyTest, AJumperComesDownAgain) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto enemy = Spawn(2031, 4);
    float ground = enemy->transform()->position().y;
    auto height = [&] { return enemy->transform()->position().y - ground; };
    ASSERT_TRUE(FramesUntil(15, [&] { return height() > 0.3f; }));
    ASSERT_TRUE(FramesUntil(3, [&] { return enemy->FSM->IsInState(State::PostAttack); }));
    EXPECT_NEAR(height(), 0, 0.01f);
    EXPECT_FALSE(enemy->Physics->Fly) << "it walks";

    ASSERT_TRUE(FramesUntil(15, [&] { return height() > 0.3f; }));
    // The second leap is interrupted by death in mid-air, where the regular landing doesn't come
    // any more.
    Strike(*enemy, 9999);
    Seconds(0.1f);
    EXPECT_NEAR(height(), 0, 0.01f) << "the dead don't hang in the air";
}

// They all run for the hero, and end up around him: not in him, and not in each other.
TEST_F(EnemyTest, APackSurroundsTheHero) {
    Give(Buff::BuffType::ST_Invincible, {});
    std::vector<Ref<Enemy>> pack;
    // Starting from one spot makes it hard: they have to push each other apart while all of them
    // want to go the same way.
    for (int id : {1002, 1002, 1002, 2041}) pack.push_back(Spawn(id, 3)); // on one spot
    Seconds(0.5f);
    // Larger than any distance that can occur here, so the first measurement replaces it.
    float nearest = 99;
    for (int i = 0; i < 120; ++i) {
        Frame();
        for (auto& one : pack) {
            if (one->buffMgr->HasBuffType(Buff::BuffType::ST_Invincible)) continue; // up in the air
            Vector3 at = one->transform()->position();
            nearest = std::min(nearest, platform::Distance(at, hero->transform()->position()));
            for (auto& other : pack)
                if (other != one) nearest = std::min(nearest, platform::Distance(at, other->transform()->position()));
        }
    }
    EXPECT_GT(nearest, 0.5f);
    // Keeping apart could also be had by standing still, so the first one must have come within 2
    // of the hero.
    EXPECT_LT(platform::Distance(pack[0]->transform()->position(), hero->transform()->position()), 2) << "it came near";
}

// The hero stands still, so its way is an old one.
TEST_F(EnemyTest, WhoIsPushedOffItsWayFindsAnother) {
    Give(Buff::BuffType::ST_Invincible, {});
    Vector3 center = hero->transform()->position() + Vector3(5, 0, 0);
    auto box = platform::SceneObject::Create("box");
    box->transform()->SetPosition(center);
    // The collider stops the body, and the obstacle below makes the path search lead around it;
    // they have the same size.
    box->AddComponent<platform::BoxCollider>()->SetSize({1.5f, 4, 4});
    box->AddComponent<platform::NavigationObstacle>()->size = {1.5f, 4, 4};
    auto enemy = Spawn(1002, 8);
    // Positive on the hero's side of the box. Its face is 0.75 from the center, so 1.6 means that
    // the enemy is clear of it.
    auto ahead = [&] { return center.x - enemy->transform()->position().x; };
    ASSERT_TRUE(FramesUntil(6, [&] { return ahead() > 1.6f; })) << "it goes around";
    // Back behind the box, where the rest of the old way would lead straight into it.
    enemy->transform()->SetPosition(center + Vector3(1.5f, 0, 0));
    EXPECT_TRUE(FramesUntil(6, [&] { return ahead() > 1.6f; }));
}

TEST_F(EnemyTest, WhoIsLargeGoesAroundWhatOthersSlipThrough) {
    Give(Buff::BuffType::ST_Invincible, {});
    Vector3 gap = hero->transform()->position() + Vector3(5, 0, 0);
    // Each box is 3 deep and reaches from 0.9 to 3.9 on its side, which leaves a gap of 1.8
    // between them.
    for (float side : {-2.4f, 2.4f}) {
        auto box = platform::SceneObject::Create("box");
        box->transform()->SetPosition(gap + Vector3(0, 0, side));
        box->AddComponent<platform::BoxCollider>()->SetSize({1, 4, 3});
        box->AddComponent<platform::NavigationObstacle>()->SetSize({1, 4, 3});
    }
    for (bool large : {false, true}) {
        SCOPED_TRACE(large);
        auto enemy = Spawn(1002, 8);
        // A radius of 1 needs a width of 2, more than the 1.8 of the gap.
        if (large) enemy->Physics->CharCtrl()->radius = 1;
        float aside = 0;
        EXPECT_TRUE(FramesUntil(10, [&] {
            Vector3 way = enemy->transform()->position() - gap;
            // Remembers how far to the side it is while it passes between x -0.5 and 0.5, the
            // thickness of the boxes. Near 0 it went through the gap, beyond 3.9 around the
            // outside.
            if (std::abs(way.x) < 0.5f) aside = std::abs(way.z);
            return way.x < -1.6f;
        }));
        EXPECT_EQ(aside > 3.9f, large);
        EnemyManager::Instance().ClearAllEnemies();
    }
}

TEST_F(EnemyTest, ThePlanSuitsTheDistance) {
    for (auto [distance, skill] : {std::pair(1.5f, Skill::Enemy::EnemySkillType::MoveAttack),
                                   std::pair(6.0f, Skill::Enemy::EnemySkillType::FlyFall)}) {
        auto enemy = Spawn(2041, distance);
        ASSERT_TRUE(FramesUntil(3, [&] { return enemy->ActionGroupPlan != nullptr; }));
        // The step at index 1 is what tells the plans apart: a moving attack from 1.5 away, a leap
        // from 6.
        EXPECT_EQ(enemy->ActionGroupPlan->types.at(1).skillId, skill);
        EnemyManager::Instance().ClearAllEnemies();
    }
}

TEST_F(EnemyTest, CallersCallNoMoreThanTheyMay) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto caller = Spawn(2005, 6);
    int most = 0;
    for (int i = 0; i < 60 * 30; ++i) { // he only calls by chance
        Frame();
        // The highest number seen at any moment counts, as those who were called may be gone again
        // by the end.
        most = std::max(most, EnemyManager::Instance().GetAliveEnemyCountById(3005));
    }
    EXPECT_GT(most, 0);
    EXPECT_LE(most, caller->GetEnemyData()->callEnemyLimit);
}

// A room opens when all its enemies are gone: none may get to where the hero can't.
TEST_F(EnemyTest, NobodyLeavesTheRoomOfHisFight) {
    auto room = platform::Make<Room>();
    room->SetGameObject(platform::SceneObject::Create("Room"));
    float west = hero->transform()->position().x + 0.5f; // he stands in the door, just outside
    // The position is the room's corner: from there it extends 15 along x, and along z from -7.5
    // to 7.5, as the last check expects.
    room->transform()->SetPosition({west, 0, -7.5f});
    auto enemy = Spawn(2041, 7);
    enemy->room = room.get();
    auto x = [&] { return enemy->transform()->position().x; };
    ASSERT_TRUE(FramesUntil(20, [&] { return x() < west + 3; })) << "it leaps at him";
    EXPECT_GT(x(), west + 1) << "and lands before the wall";

    // One is beyond the west wall, one beyond the east wall, and one below the ground and past the
    // side. A single frame has to bring it back inside.
    for (Vector3 thrown : {Vector3(west - 3, 0, 0), Vector3(west + 20, 0, 0), Vector3(west + 5, -4, 12)}) {
        enemy->transform()->SetPosition(thrown);
        Frame();
        Vector3 at = enemy->transform()->position();
        EXPECT_TRUE(at.x > west && at.x < west + 15 && std::abs(at.z) < 7.5f && at.y > -1) << at.x << " " << at.z;
    }
}

// He stands where a larger one has no room, as between a tree and a barrier: it would stay on him, and nobody could move.
TEST_F(EnemyTest, WhoLeapsIntoAGapLandsBesideIt) {
    Give(Buff::BuffType::ST_Invincible, {});
    Vector3 at = hero->transform()->position();
    for (float side : {-1.0f, 1.0f}) {
        auto solid = platform::SceneObject::Create("Solid");
        solid->SetLayer(GameLayer::Wall);
        // The blocks are 1 deep with centers 0.9 away, so their faces are 0.4 from the hero on
        // both sides and leave him a lane of 0.8.
        solid->transform()->SetPosition(at + Vector3(0, 2, side * 0.9f));
        solid->AddComponent<platform::BoxCollider>()->SetSize({1.6f, 4, 1});
    }
    auto enemy = Spawn(2041, 6);
    auto distance = [&] { return platform::Distance(enemy->transform()->position(), at); };
    ASSERT_TRUE(FramesUntil(20, [&] { return distance() < 3; })) << "it leaps at him";
    Seconds(0.5f);
    // Not on top of the hero, but still near enough to fight him.
    EXPECT_GT(distance(), 1);
    EXPECT_LT(distance(), 3);
}

// It was about to strike him, which nobody can from there.
TEST_F(EnemyTest, WhoIsHemmedInWhenTheHeroGoesLeapsAfterHim) {
    Give(Buff::BuffType::ST_Invincible, {});
    auto enemy = Spawn(2041, 2);
    Vector3 at = enemy->transform()->position();
    for (Vector3 side : {Vector3(1.5f, 0, 0), Vector3(-1.5f, 0, 0), Vector3(0, 0, 1.5f), Vector3(0, 0, -1.5f)}) {
        auto box = platform::SceneObject::Create("box");
        // Centers at 1.5 with half a width of 0.7 leave 0.8 of free ground to each of the four
        // sides.
        box->transform()->SetPosition(at + side);
        box->AddComponent<platform::BoxCollider>()->SetSize({1.4f, 4, 1.4f});
        box->AddComponent<platform::NavigationObstacle>()->SetSize({1.4f, 4, 1.4f});
    }
    ASSERT_TRUE(FramesUntil(5, [&] { return enemy->FSM->IsInState(State::PostAttack); }));
    // It is left to finish one attack with the hero nearby, so that its next choice is made for a
    // close target before he goes 8 away.
    ASSERT_TRUE(FramesUntil(1, [&] { return enemy->FSM->IsInState(State::WAITEATTACK); }));
    hero->transform()->SetPosition(at + Vector3(-8, 0, 0));
    // It can't walk out of the boxes, so coming within 3 of him takes a leap.
    EXPECT_TRUE(FramesUntil(12, [&] { return DistanceTo(enemy) < 3; }));
}

TEST_F(EnemyTest, TheDeadFlyAwayFromWhoKilledThemAsFarAsThereIsRoom) {
    for (auto& [id, wall] :
         {std::pair(1001, false), {1002, false}, {1001, true}, {1002, true}}) { // limp ones, and others
        SCOPED_TRACE(std::to_string(id) + (wall ? " before a wall" : ""));
        auto enemy = Spawn(id);
        Seconds(0.2f);
        auto limb = enemy->transform()->Find("Hips");
        // In a limp body the limbs move apart from the root, so the distance is measured at the
        // hips where there are any.
        auto body = limb ? limb : enemy->transform();
        auto distance = [&] { return platform::Distance(body->position(), hero->transform()->position()); };
        auto box = platform::SceneObject::Create("Wall")->AddComponent<platform::BoxCollider>();
        box->SetSize({1, 4, 6});
        // Without a wall the box hangs 20 higher, out of the way. As a wall its near face is 1
        // from the enemy, 1.5 less half its thickness, and the body can't get further than that.
        box->transform()->SetPosition(enemy->transform()->position() + Vector3(1.5f, wall ? 0 : 20, 0));
        float before = distance();
        enemy->transform()->SetEulerAngles({0, 90, 0}); // wherever it looks
        Strike(*enemy, 9999);
        Seconds(0.6f);
        if (wall) EXPECT_LT(distance(), before + 1);
        else EXPECT_GT(distance(), before + 1.2f);
        box->gameObject()->Destroy();
        Seconds(2);
    }
}

TEST_F(EnemyTest, SomeAreDangerousAfterTheirDeath) {
    for (int id : {2011, 2013, 1001}) { // one bursts, one leaves fire, and the run has all others leave bombs
        SCOPED_TRACE(id);
        // This case comes last because the dungeon stays set afterwards and would put its bombs
        // under the others as well.
        if (id == 1001) {
            SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
            SceneMain::Instance().Dungeon->affixConfigs.push_back(Battle::Affix::AffixHelper::GetAffixConfig(302));
            SceneMain::Instance().Dungeon->CurrentLayer->OnEnter();
        }
        hero->FullHp();
        hero->FullShield();
        auto enemy = Spawn(id, 1);
        Seconds(0.2f);
        Strike(*enemy, 9999);
        Seconds(0.5f);
        // Measured after the kill, so that what the enemy did while it lived isn't mistaken for
        // the danger it leaves.
        int before = HeroLife();
        Vector3 body = enemy->transform()->FindDeep("Hips")->position(); // it has flown away from where it was hit
        hero->transform()->SetPosition({body.x, 0, body.z});
        EXPECT_TRUE(FramesUntil(4, [&] { return HeroLife() < before; }));
        Seconds(5);
    }
}

TEST_F(EnemyTest, ADroneThatIsShotDownFallsAndFliesAgainInItsNextLife) {
    auto enemy = Spawn(3005);
    // The height is that of the Body part inside the model, taken relative to the hero, so a fall
    // that moves just this part is noticed.
    auto height = [&] { return enemy->transform()->FindDeep("Body")->position().y - hero->transform()->position().y; };
    Seconds(0.5f);
    float flying = height();
    Strike(*enemy, 9999, 5);
    Seconds(1.2f);
    EXPECT_LT(height(), flying / 2);
    EXPECT_GT(height(), -0.2f) << "the ground holds it";
    Seconds(2);
    ASSERT_FALSE(enemy->bIsActive);
    ASSERT_EQ(Spawn(3005), enemy);
    Seconds(0.5f);
    // The fall has displaced the part, and the next life has to start with it back at flying
    // height.
    EXPECT_NEAR(height(), flying, 0.2f);
}

// What an entrance hides or makes bodiless comes back, even when it is cut short.
TEST_F(EnemyTest, EveryEntranceEndsInTheFight) {
    for (auto entrance : {EnemyBorthType::RunToPoint, EnemyBorthType::JumpToPoint, EnemyBorthType::CrawlToPoint,
                          EnemyBorthType::DrillToPoint, EnemyBorthType::Immediately, EnemyBorthType::Direct}) {
        SCOPED_TRACE(static_cast<int>(entrance));
        Vector3 place = hero->transform()->position() + Vector3(0, 0, 4);
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1001, place, nullptr, entrance);
        EXPECT_TRUE(FramesUntil(6, [&] { return enemy->FSM->IsInState(State::WAITEATTACK); }));
        EXPECT_TRUE(enemy->gameObject()->activeSelf());
        // Someone who crawls, digs or jumps in leaves the ground's height on the way and must have
        // it back in the end.
        EXPECT_NEAR(enemy->transform()->position().y, place.y, 0.2f);
        EnemyManager::Instance().ClearAllEnemies();
    }
}

TEST_F(EnemyTest, WhoIsFrozenOrStunnedOnHisWayInStandsStillAndThenArrives) {
    Give(Buff::BuffType::ST_Invincible, {});
    for (auto entrance : {EnemyBorthType::RunToPoint, EnemyBorthType::CrawlToPoint, EnemyBorthType::DrillToPoint})
        for (auto hold : {Buff::BuffType::ST_IceFreeze, Buff::BuffType::ST_LightningStun}) {
            SCOPED_TRACE(fmt::format("entrance {}, buff {}", static_cast<int>(entrance), static_cast<int>(hold)));
            Vector3 place = hero->transform()->position() + Vector3(0, 0, 4);
            auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, place, nullptr, entrance);
            Seconds(0.2f);
            // The buff has to meet it while it is still coming in, so the test stops here if the
            // entrance is already over.
            ASSERT_TRUE(enemy->FSM->IsInState(State::Borth));
            GiveTo(enemy, hold);
            Vector3 held = enemy->transform()->position();
            Seconds(2);
            EXPECT_LT(platform::Distance(enemy->transform()->position(), held), 0.01f);
            enemy->buffMgr->RemoveBuffByType(hold);
            // The entrance isn't given up during the hold: it goes on from there and ends in the
            // usual waiting state.
            EXPECT_TRUE(FramesUntil(6, [&] { return enemy->FSM->IsInState(State::WAITEATTACK); }));
            EnemyManager::Instance().ClearAllEnemies();
        }
}

TEST_F(EnemyTest, WhoIsStruckInsideAWallOnHisWayInComesOutOfItAndStaggersThen) {
    Give(Buff::BuffType::ST_Invincible, {});
    Vector3 place = hero->transform()->position() + Vector3(0, 0, 4);
    auto wall = platform::SceneObject::Create("wall");
    wall->SetLayer(GameLayer::Wall);
    wall->transform()->SetPosition(place + Vector3(0, 0, 2.5f));
    // The wall reaches from 1.5 to 3.5 beyond the place and is 20 wide, so the way in leads
    // through it.
    wall->AddComponent<platform::BoxCollider>()->SetSize({20, 4, 2});
    for (auto entrance : {EnemyBorthType::RunToPoint, EnemyBorthType::CrawlToPoint}) {
        SCOPED_TRACE(static_cast<int>(entrance));
        auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(1002, place, nullptr, entrance);
        auto ahead = [&] { return enemy->transform()->position().z - place.z; };
        ASSERT_TRUE(FramesUntil(1, [&] { return ahead() > 4; }));
        // At 2.5 it is in the middle of the wall, where it must not be stopped by the strike that
        // follows.
        ASSERT_TRUE(FramesUntil(6, [&] { return ahead() < 2.5f; }));
        Strike(*enemy, 1);
        ASSERT_TRUE(FramesUntil(6, [&] { return enemy->FSM->IsInState(State::HURT); }));
        // HURT waits until the entrance is through: below 1 it has passed the wall's near face at
        // 1.5.
        EXPECT_LT(ahead(), 1);
        EnemyManager::Instance().ClearAllEnemies();
    }
}

} // namespace
} // namespace Tessar
