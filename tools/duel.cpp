// usage: duel [options] BOSS_ID...
// Fights bosses in their arenas as a person would, without showing anything, and tells how long it took and which
// attacks hit: for those who make bosses. The hero can't die here; what he lost is reckoned in lives.
//   --weapon ID       in his hand; 41071 by default
//   --times N         fights with each boss; 3 by default
//   --picture FOLDER  writes a picture there every second

#include <filesystem>
#include <iostream>
#include <map>

#include <fmt/core.h>

#include "app/data/action_group_config.h"
#include "app/data/data_loader.h"
#include "app/data/enemy_config.h"
#include "app/data/item_tables.h"
#include "app/data/weapon_data.h"
#include "app/game_context.h"
#include "app/players/fighter.h"
#include "app/players/hands.h"
#include "app/resource_manager.h"
#include "app/run.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/bullets/explosion.h"
#include "combat/bullets/store_force_laser_curve.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/drop_manager.h"
#include "dungeon/flying_item.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/command_line.h"
#include "foundation/game_const.h"
#include "foundation/string_utils.h"
#include "guide/boss_scene.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/render/render.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"
#include "services/item_vo.h"
#include "units/player.h"

using namespace Tessar;
using platform::Ref;
using platform::Vector3;

namespace {

constexpr float FrameLength = 1 / 30.0f;

struct Fight {
    float seconds = 0;
    // lives holds the points of one life, not a number of lives: 20 lost with 8 to a life are 2.5.
    // It starts at 1 so that the division in main is defined.
    int lost = 0, lives = 1;
    std::map<std::string, int> hits; // by the latest plan of attack
    bool won = false;
};

// Null while there is no enemy manager, no enemy with this id, or one of another type. Callers ask
// anew each frame rather than keep the boss.
Ref<Boss_Common> BossOf(int id) {
    return EnemyManager::Exist() ? platform::RefCast<Boss_Common>(EnemyManager::Instance().GetEnemyById(id)) : nullptr;
}

// Each fight has a game of its own: it waits for the hero, goes to the arena, arms him there and
// then lets Fighter choose the keys frame by frame.
Fight Play(int bossId, int weaponId, const std::string& pictures) {
    // Pictures need something to be drawn, so a display, though an unseen one, is opened only for
    // them.
    GameRun game(
        {.display = pictures.empty() ? platform::window::Display::None : platform::window::Display::Offscreen});
    platform::time::HoldRealTime(platform::time::WallMilliseconds()); // it goes with the frames
    auto frame = [&] { game.engine().Frame(FrameLength); };
    // Gives up after 900 frames, or 30 seconds of play; the exception ends the program, not just
    // this fight.
    auto until = [&](const std::function<bool()>& reached) {
        for (int frames = 0; frames < 900 && !reached(); ++frames) frame();
        if (!reached()) throw std::runtime_error("the fight doesn't begin");
    };
    until([] { return GameContext::hero && GameContext::hero->EnableInput(); });
    auto hero = GameContext::hero;
    TransitionHelper::ToBossScene(bossId);
    until([&] { return BossOf(bossId) && hero->EnableInput(); });
    auto weapon = std::make_shared<ItemVo>();
    weapon->Init(DataLoader::Instance().GetItem(weaponId));
    hero->WeaponCtrl->InitialWeapon({weapon});

    Fight fight;
    auto& stats = hero->propertyMgr->UnitProperty;
    // His health on arrival is both the level he is refilled to and the measure of a life.
    const int full = fight.lives = stats.hp;
    // Kept from frame to frame, because a hit that the shield stops costs no health and would go
    // unnoticed.
    int shield = stats.es;
    Fighter player;
    Hands hands;
    // Stands for hits before the boss has its first plan. Later the latest plan stays, so a late
    // bullet still counts for the attack before.
    std::string plan = "walking into it";
    auto& arena = *SceneMain::Instance().BossScene;
    // The portal opening ends the fight as a win. The limit counts fighting time only, not the
    // walk up to the boss.
    while (fight.seconds < 400 && !arena.PortalPoint->activeSelf()) {
        auto boss = BossOf(bossId);
        // The name of the file without folder and ending serves as the plan's name: "a/rush.asset"
        // gives "rush".
        if (boss && boss->ActionGroupPlan) plan = std::filesystem::path(boss->ActionGroupPlan->path).stem();
        hands.Hold(player.Keys());
        frame();
        if (boss && boss->Sensitize && boss->IsAlive()) fight.seconds += FrameLength;
        // Refills him and reads the loss in one step: from 8 points down to 5 gives 3.
        int lost = full - std::exchange(stats.hp, full);
        // At most one hit is counted for a frame, however many bullets struck in it.
        if (lost > 0 || stats.es < shield) ++fight.hits[plan];
        fight.lost += lost;
        shield = stats.es;
        // The two differ only in the frame that passes a full second: 5.01 after 4.98 gives 5 and
        // 4, so picture 5 is written.
        int second = static_cast<int>(fight.seconds), before = static_cast<int>(fight.seconds - FrameLength);
        if (!pictures.empty() && second != before)
            platform::render::SavePicture(fmt::format("{}/{}_{:03}.png", pictures, bossId, second));
    }
    fight.won = arena.PortalPoint->activeSelf();
    // Lets go of the keys, so that none stays pressed into the next fight.
    hands.Hold({});
    return fight;
}

// Throws for bosses and weapons that don't exist.
void Check(const std::vector<int>& bosses, int weapon) {
    // The tables and files can be read only with a game, so this one lives just for the checks.
    GameRun game;
    auto row = DataLoader::Instance().GetItem(weapon);
    if (!row || row->gType != ItemType::Weapon) throw std::runtime_error(fmt::format("there is no weapon {}", weapon));
    for (int boss : bosses) {
        auto path = fmt::format("Prefabs/Config/Enemy/{}.asset", boss);
        // Ids of bosses run from 7000 to 7999; others are refused before a file is looked for.
        if (boss / 1000 != 7 || !ResourceManager::Instance().SyncLoad<EnemyConfig>(path))
            throw std::runtime_error(fmt::format("there is no boss {}", boss));
    }
}

} // namespace

int main(int argc, char** argv) try {
    int weapon = 41071, times = 3;
    std::string pictures;
    std::vector<int> bosses;
    // Fights begin only after the last word, so an option holds for all bosses, even those named
    // before it.
    for (CommandLine words(argc, argv); words.Next();) {
        auto& word = words.Word();
        if (word == "--weapon") weapon = words.Int();
        else if (word == "--times") times = words.Int();
        else if (word == "--picture") pictures = words.Value();
        else if (auto boss = ReadInt(word)) bosses.push_back(*boss);
        else throw std::invalid_argument("unknown option " + word);
    }
    if (bosses.empty())
        throw std::invalid_argument("usage: duel [options] BOSS_ID...; tools/duel.cpp lists the options");
    // One wrong id stops the program here, before time is spent on the first fight.
    Check(bosses, weapon);
    for (int boss : bosses)
        for (int time = 0; time < times; ++time) {
            auto fight = Play(boss, weapon, pictures);
            fmt::print("{}: {} after {:.0f} s, {:.1f} lives lost", boss, fight.won ? "won" : "given up", fight.seconds,
                       static_cast<float>(fight.lost) / static_cast<float>(fight.lives));
            // The map is sorted, so the plans come in alphabetical order and the lines of several
            // fights are easy to compare.
            for (auto& [plan, count] : fight.hits) fmt::print("; {} {}", plan, count);
            fmt::print("\n");
            std::fflush(stdout);
        }
} catch (const std::exception& e) {
    std::cerr << e.what() << '\n';
    return dynamic_cast<const std::invalid_argument*>(&e) ? 2 : 1; // 2 for wrong usage
}
