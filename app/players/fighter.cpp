/*
 * Works out which keys a fighter who plays by himself should hold in the next frame. Keys() first
 * has Look() note what threatens him; every fourth call Decide() then weighs nine ways to step,
 * standing still among them. CostOf() prices each by the dangers in the oldest snapshot kept and
 * by what Wish() says of range and energy. The chosen way lasts until the next decision, while
 * switching weapons and firing are looked at between decisions too. Speeds come from the places
 * seen one call earlier, so there has to be one call per frame of 1/30 s.
 */
#include "app/players/fighter.h"

#include "app/data/weapon_data.h"
#include "app/game_context.h"
#include "app/players/hands.h"
#include "city/city_area_block_manager.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_curve.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/bullets/explosion.h"
#include "combat/bullets/store_force_curve_bullet.h"
#include "combat/bullets/store_force_curve_fire.h"
#include "combat/bullets/store_force_laser_curve.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/drop_manager.h"
#include "dungeon/flying_item.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "platform/physics/physics.h"
#include "platform/render/renderer.h"
#include "platform/scene/scene.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

using platform::Vector3;

namespace {

constexpr float FrameLength = 1 / 30.0f;
constexpr int ReactionFrames = 6, DecisionFrames = 4; // a fifth of a second, and how often he changes his mind

// How far the blow reaches that he would strike now; 0 when he shoots.
float Reach() {
    auto hero = GameContext::hero;
    auto weapon = hero->WeaponCtrl->GetCurWeapon();
    if (!weapon) return 0;
    auto data = weapon->GetWeaponData();
    // Energy is asked about first, so the lack of it sets the reach of a sword too.
    if (!hero->EgEnough()) return data->noEgAtkDis;
    return data->weaponType == WeaponStyle::SWORD ? data->atkRange : 0;
}

} // namespace

// Gap over the ground between the place and the danger's edge after that time, if it keeps its
// speed; below 0 the place lies inside.
float Fighter::Danger::DistanceTo(Vector3 place, float seconds) const {
    Vector3 way = place - at - velocity * seconds;
    way.y = 0;
    float length = platform::Length(until);
    // Measures from the nearest point of the beam, the clamp keeping it between both ends. For a
    // beam of 20, a place 5 along and 2 aside gives 100 / 400 = 0.25 and leaves a distance of 2.
    if (length > 0) way -= until * std::clamp(glm::dot(way, until) / (length * length), 0.0f, 1.0f);
    return platform::Length(way) - radius;
}

std::vector<platform::Ref<Enemy>> Fighter::Foes() {
    auto foes = EnemyManager::Instance().GetAliveEnemyList();
    bool inCity = GameContext::curScene == SceneType::City && OpenCity::CityAreaBlockManager::Exists();
    auto street = inCity ? OpenCity::CityAreaBlockManager::Instance().BattleCtrl.CurBattleArea : nullptr;
    if (street) std::erase_if(foes, [&](auto& enemy) { return enemy->enemyArea != street; });
    return foes;
}

std::set<int> Fighter::Keys() {
    Look();
    // Has to come after Look(): CostOf() reads the front of memory_, which is empty before the
    // first snapshot.
    if (--sinceDecision_ <= 0) Decide();
    auto keys = Hands::KeysOf(way_);
    if (rolls_) keys.insert(Hands::KeyE);
    // In a frame in which he switches, fire isn't held and LetsGo() isn't asked, so charged_ stays
    // as it was.
    if (TakesOtherWeapon()) keys.insert(Hands::KeyQ);
    else if (GameContext::hero->EnableInput() && !LetsGo()) keys.insert(Hands::KeySpace);
    return keys;
}

bool Fighter::LetsGo() {
    constexpr int Charge = 37; // frames
    auto weapon = GameContext::hero->WeaponCtrl->GetCurWeapon();
    if (!weapon || !platform::RefCast<StoreForceCurveBullet>(weapon->BulletCurve())) return false;
    // The count starts again from 0 as soon as he is out of the charging state. 37 frames are
    // about 1.2 s.
    charged_ = GameContext::hero->FSM->IsInState(PlayerState::STOREFORCE) ? charged_ + 1 : 0;
    return charged_ >= Charge;
}

bool Fighter::TakesOtherWeapon() {
    constexpr int Pause = 30, Plenty = 80; // frames; energy that is worth a gun
    auto& hero = *GameContext::hero;
    auto& weapons = hero.WeaponCtrl->GetWeaponList();
    if (--untilSwitch_ > 0 || !weapons[0] || !weapons[1] || weapons[1]->PetId()) return false;
    auto isBlade = [](auto& weapon) { return weapon->GetWeaponData()->weaponType == WeaponStyle::SWORD; };
    // A blade stays in use until there is plenty of energy again, so that a little of it doesn't
    // make him switch to and fro.
    bool needsGun = isBlade(weapons[0]) && hero.propertyMgr->UnitProperty.ep >= Plenty;
    if (isBlade(weapons[0]) == isBlade(weapons[1]) || !(needsGun || !hero.EgEnough())) return false;
    untilSwitch_ = Pause;
    return true;
}

void Fighter::Look() {
    std::map<const void*, Vector3> places;
    std::vector<Danger> seen;
    // A speed takes two sightings: what is new is only noted, and counts as a danger from the next
    // frame. A move of 0.4 in one frame makes 12 per second.
    auto moving = [&](const void* who, Vector3 at, float radius) {
        places[who] = at;
        auto before = places_.find(who);
        if (before != places_.end()) seen.push_back({at, (at - before->second) / FrameLength, radius});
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
    bool strikes = Reach() > 0;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
        bool runs = enemy->MvSpd() > 8; // into him; who walks has to come close before he can be struck
        if (runs || !strikes) moving(enemy.get(), enemy->transform()->position(), runs ? 1.6f : 0.2f);
    }
    for (auto& mark : platform::scenes::FindComponents<platform::MeshRenderer>())
        if (mark->gameObject()->name() == "Mark") seen.push_back({mark->transform()->position(), Vector3(0), 3});
    for (auto& beam : platform::scenes::FindComponents<StoreForceLaserCurve>()) {
        if (beam->isStoringForce)
            seen.push_back({beam->firePoint->position(), Vector3(0), 1.3f, beam->firePoint->forward() * 20.0f});
    }
    // Replacing the whole map also forgets whatever wasn't seen in this frame.
    places_ = std::move(places);
    memory_.push_back(std::move(seen));
    if (memory_.size() > ReactionFrames) memory_.erase(memory_.begin());
}

void Fighter::Decide() {
    sinceDecision_ = DecisionFrames;
    auto hero = GameContext::hero;
    Vector3 at = hero->transform()->position(), best(0);
    float least = 1e9f;
    for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) {
            Vector3 way(static_cast<float>(x), 0, static_cast<float>(z));
            if (x && z) way = way * 0.707f;
            // Another way has to be better by more than 0.3, which keeps him from wavering between
            // two that are nearly equal.
            float cost = CostOf(at, way) + (way == way_ ? 0.0f : 0.3f);
            if (cost < least) least = cost, best = way;
        }
    way_ = best;
    // Rolls when even the best way costs more than 40, but never in two decisions running, so that
    // E goes up before it is pressed again.
    rolls_ = least > 40 && !rolls_;
}

float Fighter::CostOf(Vector3 at, Vector3 way) const {
    constexpr float Speed = 4.2f, Body = 0.4f, Delay = ReactionFrames * FrameLength;
    float cost = 0;
    auto wall = platform::physics::Raycast(at + platform::Up * 0.5f, way, 1.5f, {.layers = 1u << GameLayer::Wall});
    // Less than a hit costs, as even one 0.7 s ahead adds 30 / 1.2 = 25: he would sooner press
    // against a wall than be struck.
    if (way != Vector3(0) && wall) cost += 15;
    for (float seconds : {0.1f, 0.25f, 0.45f, 0.7f}) {
        Vector3 then = at + way * (Speed * seconds);
        for (auto& danger : memory_.front()) {
            // The snapshot is old, so each danger is moved on by Delay as well.
            float distance = danger.DistanceTo(then, seconds + Delay) - Body;
            // Sooner weighs more: a hit at 0.1 s costs 30 / 0.6 = 50, a near miss then about 6.7.
            if (distance < 0.8f) cost += (distance < 0.15f ? 30 : 4) / (0.5f + seconds);
        }
    }
    // At speed 4.2 that is a step of about 1 with a blade and 2.9 with a gun.
    float ahead = Reach() > 0 ? 0.25f : 0.7f; // seconds; a longer step would lead past whom he wants to strike
    return cost + Wish(at + way * (Speed * ahead));
}

// How far from the nearest enemy he likes to stand: well within the reach of what he holds, as enemies step back.
float Fighter::Range() {
    constexpr float Shot = 6.5f, Ease = 0.7f; // so much farther away he doesn't bother to take another step
    if (float reach = Reach()) return reach - Ease;
    auto weapon = GameContext::hero->WeaponCtrl->GetCurWeapon();
    if (!weapon) return Shot;
    if (auto flame = platform::RefCast<StoreForceCurveFire>(weapon->BulletCurve()))
        return flame->_checkDisPerFire * 0.8f;
    auto volley = platform::RefCast<BulletCurve>(weapon->BulletCurve());
    if (!volley) return Shot;
    auto& bullet = volley->bulletCurveData_.bulletGroupData;
    // Bullets of speed 10 that last 0.5 s fly 5, so he stands at 3; from a flight of about 10.8
    // on, Shot is the limit.
    return std::min(Shot, bullet.bulletSpeed * bullet.bulletLifeTime * 0.6f);
}

// Where he would like to be: in range, at the energy that lies about, or close enough to strike when he has none.
float Fighter::Wish(Vector3 place) const {
    float nearest = 1e9f;
    for (auto& enemy : Foes()) nearest = std::min(nearest, platform::Distance(enemy->transform()->position(), place));
    float cost = std::abs(nearest - Range());
    // A crystal more than 4 away adds the same 0.8 everywhere, so only near ones draw him, and
    // more weakly than the right range does.
    for (auto& crystal : DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Energy)])
        if (crystal->BIsAwake)
            cost += std::min(4.0f, platform::Distance(crystal->transform()->position(), place)) * 0.2f;
    return cost;
}

} // namespace Tessar
