/*
 * Holds lightning on a changing set of enemies and hurts them at intervals. A frame first drops
 * targets that are dead, out of range or behind the shooter, then fills the free places, stretches
 * a line to each target, gathers the props close to the muzzle and finally deals the damage that
 * is due. Drawing and damage use the target list without checking it again, so pruning has to come
 * first. ShowLightingLine must run before the updates of a shot, since it copies the owner's
 * figures and empties the lists.
 */
#include "combat/bullets/lightning_line.h"

#include <algorithm>

#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/bullets/strike.h"
#include "dungeon/decorate.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/game_const.h"
#include "foundation/math_utils.h"
#include "foundation/ticks.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/render/renderer.h"
#include "platform/render/shader_kind.h"
#include "platform/scene/layers.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

namespace {

constexpr float PropRange = 1; // from the muzzle

} // namespace

LightningLine::LightningLine(LightningCurve& curve)
    : gameObject(SceneObject::Create("Ligtning", curve.FirePoint)), owner(&curve) {
    auto& parts = curve.lightCurveData;
    auto place = gameObject->transform();
    startEffect = MakePart(parts.startEffect, place);
    lineFxList.Init(MakePart(parts.lightLine, place), place);
    endFxList.Init(MakePart(parts.endEffect, place), place);
    // The lines inherit this world scale, so Draw divides by it: with a scale of 2, a distance of
    // 6 becomes a local length of 3. The lower bound keeps a muzzle scaled to zero from causing a
    // division by zero.
    zOriginVal = std::max(place->lossyScale().z, 1e-4f);
}

void LightningLine::FitPicture(platform::LineRenderer& line, float length) {
    auto look = line.SharedMaterial();
    // The texture's x scale is the inverse of the length, so a line of length 4 gets 0.25. A
    // length of zero is left out because it has no inverse.
    if (look && look->shader == "AI/AI_Anim" && length > 0)
        line.material()->SetTextureScale(platform::PropertyId("_maps"), {1 / length, 1});
}

void LightningLine::ShowLightingLine() {
    damageTimer = 0;
    damageUnitList.clear();
    damageDecorateList.clear();
    lineFxList.Hide();
    endFxList.Hide();
    lightingData = owner->calcLightData;
    gameObject->SetActive(true);
    startEffect->SetActive(true);
}

void LightningLine::UpdateLightningLine() {
    Prune();
    Acquire();
    Draw();
    FindDecorates();
    damageTimer += platform::time::Delta();
    for (int ticks = TakeTicks(damageTimer, lightingData.damageInterval); ticks > 0; --ticks) {
        if (!gameObject || !gameObject->activeSelf() || !owner) return; // the last hit ended it
        if (!owner->isPlayer || PayForTick()) Hurt();
    }
}

float LightningLine::DistanceTo(const Enemy& enemy) const {
    return platform::Distance(owner->transform()->position(), enemy.transform()->position());
}

bool LightningLine::InFront(const Enemy& enemy) const {
    // Position is judged from the body but direction from the emitter, so an enemy standing
    // between body and muzzle still counts as in front. Exactly sideways gives 0 and counts too.
    auto body = owner->body ? owner->body : owner->transform();
    auto way = enemy.transform()->position() - body->position();
    return glm::dot(way, owner->transform()->forward()) >= 0;
}

// The tests run from left to right: the enemy and its transform must be known to exist before
// DistanceTo and InFront use them.
void LightningLine::Prune() {
    std::erase_if(damageUnitList, [&](auto& enemy) {
        return !enemy || !enemy->transform() || !enemy->IsAlive() || !enemy->bIsActive ||
               DistanceTo(*enemy) > lightingData.searchRange || !InFront(*enemy);
    });
}

// The farthest come first, as long as neither wall nor prop is in between.
void LightningLine::Acquire() {
    // Targets already held keep their places; with searchNum 3 and one held, up to two are added.
    // The cast keeps the subtraction signed, so a surplus gives a negative number instead of a
    // huge one.
    int missing = lightingData.searchNum - static_cast<int>(damageUnitList.size());
    if (missing <= 0 || !EnemyManager::Exist()) return;
    auto muzzle = startEffect->transform()->position();
    muzzle = owner->BeforeMuzzle(muzzle, false).value_or(muzzle);
    platform::physics::Filter cover{platform::layers::Set({GameLayer::Wall, GameLayer::Decorate})};
    std::vector<std::pair<float, Ref<Enemy>>> candidates;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemies()) {
        float distance = DistanceTo(*enemy);
        if (distance > lightingData.searchRange || (owner->isPlayer && !InFront(*enemy))) continue;
        if (std::ranges::find(damageUnitList, enemy) != damageUnitList.end()) continue;
        auto way = enemy->transform()->position() - muzzle;
        if (!platform::physics::Raycast(muzzle, way, platform::Length(way), cover))
            candidates.emplace_back(distance, enemy);
    }
    // Sorting looks at the distance alone, and equal distances keep the manager's order. With
    // candidates at 3, 7 and 5 and two places free, those at 7 and 5 are taken.
    std::ranges::stable_sort(candidates, std::greater(), &std::pair<float, Ref<Enemy>>::first);
    for (auto& [distance, enemy] : candidates)
        if (missing-- > 0) damageUnitList.push_back(enemy);
}

// Line i belongs to target i, so when a target is dropped the later ones move down a line, and the
// lines left over at the end are hidden.
void LightningLine::Draw() {
    auto from = owner->FirePoint->position();
    for (size_t i = 0; i < damageUnitList.size(); ++i) {
        auto way = damageUnitList[i]->transform()->position() - from;
        float length = platform::Length(way) / zOriginVal;
        auto& line = lineFxList.At(i);
        line.place().SetLocalScale({1, 1, length});
        line.place().SetRotation(platform::LookRotation(MathUtils::Flat(way)));
        if (auto renderer = line.GetComponent<platform::LineRenderer>()) FitPicture(*renderer, length);
        line.SetActive(true);
    }
    lineFxList.Hide(damageUnitList.size());
}

void LightningLine::FindDecorates() {
    damageDecorateList.clear();
    auto muzzle = startEffect->transform()->position();
    for (auto& prop : SceneMain::Instance().SceneDecorates) {
        if (!prop || platform::Distance(prop->transform()->position(), muzzle) > PropRange) continue;
        if (prop->type != DecorateType::Breakable || prop->curHp > 0) damageDecorateList.push_back(prop);
    }
}

// The hero pays only when he hits somebody, but must be able to.
bool LightningLine::PayForTick() const {
    auto hero = GameContext::hero;
    return !hero || Strike::PayForTick(static_cast<float>(hero->EpCost()), damageUnitList.empty());
}

// Effects are reused from index 0 at each tick, after those of the last tick are hidden. Both
// lists are passed as copies, so what a hit does to the members can't disturb the walk through the
// targets.
void LightningLine::Hurt() {
    endFxList.Hide();
    size_t effects = 0;
    Strike::HitAll(Strike::MakeDamage(lightingData.damageProperty, lightingData.natureDamageProperty, owner->source),
                   {damageUnitList.begin(), damageUnitList.end()}, std::vector(damageDecorateList),
                   [&](Vector3 position, bool isUnit) {
                       endFxList.ShowAt(effects++, isUnit ? position + platform::Up : position);
                   });
}

} // namespace Tessar
