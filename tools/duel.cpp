// usage: duel [options] BOSS_ID...
// Fights bosses in their arenas as a person would, without showing anything, and tells how long it took and which attacks
// hit: for those who make bosses. The hero can't die here; what he lost is reckoned in lives.
//   --weapon ID       in his hand; 41071 by default
//   --times N         fights with each boss; 3 by default
//   --picture FOLDER  writes a picture there every second

#include <filesystem>
#include <iostream>
#include <map>

#include <fmt/core.h>

#include "app/data/action_group_config.h"
#include "app/data/data_loader.h"
#include "app/data/weapon_data.h"
#include "app/game_context.h"
#include "app/hands.h"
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
#include "foundation/game_const.h"
#include "guide/boss_scene.h"
#include "platform/core/random.h"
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

// What a player sees coming.
struct Danger {
    Vector3 at, velocity{0};
    float radius;
    Vector3 until{0}; // the other end of a beam, seen from `at`
    float DistanceTo(Vector3 place, float seconds) const {
        Vector3 way = place - at - velocity * seconds;
        way.y = 0;
        float length = platform::Length(until);
        if (length > 0) way -= until * std::clamp(glm::dot(way, until) / (length * length), 0.0f, 1.0f);
        return platform::Length(way) - radius;
    }
};

class Duellist {
public:
    void Play() {
        Look();
        if (--_sinceDecision <= 0) Decide();
        auto keys = Hands::KeysOf(_way);
        if (_rolls) keys.insert(Hands::KeyE);
        if (GameContext::hero->EnableInput()) keys.insert(Hands::KeySpace);
        _hands.Hold(keys);
    }
    void LetGo() { _hands.Hold({}); }

private:
    static constexpr int ReactionFrames = 6, DecisionFrames = 4; // a fifth of a second, and how often he changes his mind
    void Look() {
        std::map<const void*, Vector3> places;
        std::vector<Danger> seen;
        auto moving = [&](const void* who, Vector3 at, float radius) {
            places[who] = at;
            auto before = _places.find(who);
            if (before != _places.end()) seen.push_back({at, (at - before->second) / FrameLength, radius});
        };
        for (auto& [id, groups] : BulletGroupManager::Instance().GetBulletGroupMap())
            for (auto& group : groups) {
                if (!group || !group->IsActive || group->IsPlayerBullet()) continue;
                if (auto blast = platform::RefCast<FixedExploreGroup>(group)) {
                    seen.push_back({blast->transform()->position(), Vector3(0), blast->exlporeRange});
                    continue;
                }
                for (auto& bullet : group->bulletList)
                    if (bullet && bullet->gameObject()->activeInHierarchy())
                        moving(bullet.get(), bullet->transform()->position(), 0.5f);
            }
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) // who walks can be touched, who runs can't
            moving(enemy.get(), enemy->transform()->position(), enemy->MvSpd() > 8 ? 1.6f : 0.2f);
        for (auto& mark : platform::scenes::FindComponents<platform::MeshRenderer>())
            if (mark->gameObject()->name() == "Mark") seen.push_back({mark->transform()->position(), Vector3(0), 3});
        for (auto& beam : platform::scenes::FindComponents<StoreForceLaserCurve>()) {
            if (beam->isStoringForce)
                seen.push_back({beam->firePoint->position(), Vector3(0), 1.3f, beam->firePoint->forward() * 20.0f});
        }
        _places = std::move(places);
        _memory.push_back(std::move(seen));
        if (_memory.size() > ReactionFrames) _memory.erase(_memory.begin());
    }

    void Decide() {
        _sinceDecision = DecisionFrames;
        auto hero = GameContext::hero;
        Vector3 at = hero->transform()->position(), best(0);
        float least = 1e9f;
        for (int x = -1; x <= 1; ++x)
            for (int z = -1; z <= 1; ++z) {
                Vector3 way(static_cast<float>(x), 0, static_cast<float>(z));
                if (x && z) way = way * 0.707f;
                float cost = CostOf(at, way) + (way == _way ? 0.0f : 0.3f);
                if (cost < least) least = cost, best = way;
            }
        _way = best;
        _rolls = least > 40 && !_rolls;
    }

    float CostOf(Vector3 at, Vector3 way) const {
        constexpr float Speed = 4.2f, Body = 0.4f, Delay = ReactionFrames * FrameLength;
        float cost = 0;
        auto wall = platform::physics::Raycast(at + platform::Up * 0.5f, way, 1.5f, {.layers = 1u << GameLayer::Wall});
        if (way != Vector3(0) && wall) cost += 15;
        for (float seconds : {0.1f, 0.25f, 0.45f, 0.7f}) {
            Vector3 then = at + way * (Speed * seconds);
            for (auto& danger : _memory.front()) {
                float distance = danger.DistanceTo(then, seconds + Delay) - Body;
                if (distance < 0.8f) cost += (distance < 0.15f ? 30 : 4) / (0.5f + seconds);
            }
        }
        return cost + Wish(at + way * (Speed * 0.7f));
    }

    // Where he would like to be: in range, at the energy that lies about, or close enough to strike when he has none.
    float Wish(Vector3 place) const {
        auto hero = GameContext::hero;
        float nearest = 1e9f;
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList())
            nearest = std::min(nearest, platform::Distance(enemy->transform()->position(), place));
        auto weapon = hero->WeaponCtrl->GetCurWeapon();
        bool shoots = hero->EgEnough() && weapon && weapon->GetWeaponData()->weaponType != WeaponStyle::SWORD;
        float cost = std::abs(nearest - (shoots ? 6.5f : 2.2f));
        for (auto& crystal : DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Energy)])
            if (crystal->BIsAwake)
                cost += std::min(4.0f, platform::Distance(crystal->transform()->position(), place)) * 0.2f;
        return cost;
    }

    Hands _hands;
    bool _rolls = false;                      // out of danger
    std::map<const void*, Vector3> _places;   // a frame ago
    std::vector<std::vector<Danger>> _memory; // he acts on the oldest
    Vector3 _way{0};
    int _sinceDecision = 0;
};

struct Fight {
    float seconds = 0;
    int lost = 0, lives = 1;
    std::map<std::string, int> hits; // by the latest plan of attack
    bool won = false;
};

Ref<Boss_Common> BossOf(int id) {
    return EnemyManager::Exist() ? platform::RefCast<Boss_Common>(EnemyManager::Instance().GetEnemyById(id)) : nullptr;
}

Fight Play(int bossId, int weaponId, const std::string& pictures) {
    GameRun game(
        {.display = pictures.empty() ? platform::window::Display::None : platform::window::Display::Offscreen});
    auto frame = [&] { game.engine().Frame(FrameLength); };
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
    const int full = fight.lives = stats.hp;
    int shield = stats.es;
    Duellist player;
    std::string plan = "walking into it";
    auto& arena = *SceneMain::Instance().BossScene;
    while (fight.seconds < 400 && !arena.PortalPoint->activeSelf()) {
        auto boss = BossOf(bossId);
        if (boss && boss->ActionGroupPlan) plan = std::filesystem::path(boss->ActionGroupPlan->path).stem();
        player.Play();
        frame();
        if (boss && boss->Sensitize && boss->IsAlive()) fight.seconds += FrameLength;
        int lost = full - std::exchange(stats.hp, full);
        if (lost > 0 || stats.es < shield) ++fight.hits[plan];
        fight.lost += lost;
        shield = stats.es;
        int second = static_cast<int>(fight.seconds), before = static_cast<int>(fight.seconds - FrameLength);
        if (!pictures.empty() && second != before)
            platform::render::SavePicture(fmt::format("{}/{}_{:03}.png", pictures, bossId, second));
    }
    fight.won = arena.PortalPoint->activeSelf();
    player.LetGo();
    return fight;
}

} // namespace

int main(int argc, char** argv) {
    int weapon = 41071, times = 3;
    std::string pictures;
    std::vector<int> bosses;
    for (int i = 1; i < argc; ++i) {
        std::string word = argv[i];
        auto next = [&] { return ++i < argc ? argv[i] : "0"; };
        if (word == "--weapon") weapon = std::atoi(next());
        else if (word == "--times") times = std::atoi(next());
        else if (word == "--picture") pictures = next();
        else bosses.push_back(std::atoi(word.c_str()));
    }
    for (int boss : bosses)
        for (int time = 0; time < times; ++time) {
            auto fight = Play(boss, weapon, pictures);
            fmt::print("{}: {} after {:.0f} s, {:.1f} lives lost", boss, fight.won ? "won" : "given up", fight.seconds,
                       static_cast<float>(fight.lost) / static_cast<float>(fight.lives));
            for (auto& [plan, count] : fight.hits) fmt::print("; {} {}", plan, count);
            fmt::print("\n");
            std::fflush(stdout);
        }
}
