/*
 * Runs one beam: its path, its look and the damage along it. CreateLine does a frame's work: Trace
 * fills _laserLinePoint with the start and the end of each straight piece, Draw lays the pieces
 * between them, and for each tick that is due FindTargets and Hurt work along the same points.
 * Trace must therefore run first. The pieces and effects are clones that are hidden and used
 * again, since the path may change from frame to frame.
 */
#include "combat/bullets/laser_line.h"

#include <algorithm>

#include "combat/bullets/strike.h"
#include "dungeon/decorate.h"
#include "enemies/enemy.h"
#include "foundation/game_const.h"
#include "foundation/ticks.h"
#include "platform/physics/physics.h"
#include "platform/render/renderer.h"
#include "platform/scene/layers.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Transform;
using platform::Vector3;

namespace {

void SetWidth(SceneObject& piece, float width) {
    if (auto renderer = piece.GetComponent<platform::LineRenderer>()) renderer->startWidth = renderer->endWidth = width;
}

} // namespace

LaserLine::LaserLine(LaserCurve& owner, Ref<Transform> firePoint)
    : root(SceneObject::Create("LaserLine", firePoint)), laserData(owner.calcLaserData), owner_(&owner) {
    auto& parts = owner.laserCurveData;
    startEffect = MakePart(parts.startEffect, root->transform());
    startEffect->SetActive(true); // for as long as the beam
    line = MakePart(parts.lineEffect, root->transform());
    endEffect = MakePart(parts.endEffect, root->transform());
    // MakePart gave the line a local scale of 1, so this is the scale that comes from its parents.
    // Draw divides by it, hence the lower bound.
    _zOriginValue = std::max(line->transform()->lossyScale().z, 1e-4f);
    // The hidden line and endEffect serve as patterns for the clones and aren't shown themselves.
    _lineList.Init(line, root->transform());
    _connectFxList.Init(endEffect, root->transform());
    _endFxList.Init(endEffect, root->transform());
}

void LaserLine::Dispose() {
    // The pieces and effects are children of the root and go with it. The root may already have
    // gone with its scene.
    if (root) root->Destroy();
}

void LaserLine::ShowLine() {
    root->SetActive(true);
    _lineList.Hide();
    _connectFxList.Hide();
    _endFxList.Hide();
    _checkDamageTimer = 0;
    // The values are copied at the start of a shot, so the curve must have worked them out before.
    laserData = owner_->calcLaserData;
}

void LaserLine::HideLine() { root->SetActive(false); }

void LaserLine::SetLaseWidth(float width) {
    for (auto& piece : _lineList.All()) SetWidth(*piece, width);
}

void LaserLine::CreateLine(bool changeWidth, float passed) {
    Trace();
    Draw(changeWidth);
    bool single = owner_->laserCurveData.laserType == LaserType::SINGLETYPE;
    // Time is gathered over the frames, so the damage follows the clock and not the frame rate.
    _checkDamageTimer += passed;
    // A flash hurts twice.
    for (int ticks = TakeTicks(_checkDamageTimer, single ? 0.1f : laserData.damageCheckInterval); ticks > 0; --ticks) {
        if (!root || !root->activeSelf() || !owner_) return; // the last hit ended it
        auto& curve = owner_->laserCurveData;
        // A held beam of the hero pays before it hurts. When the payment fails the beam is still
        // drawn, but the rest of its ticks do nothing.
        if (!single && curve.isPlayerLaser && !Strike::PayForTick(curve.laserCost)) return; // for each beam
        // Targets are looked up again for each tick, because the one before may have killed or
        // broken some.
        FindTargets();
        Hurt();
    }
}

void LaserLine::Trace() {
    bool isPlayer = owner_->laserCurveData.isPlayerLaser;
    // Walls stop every beam. Enemies stop a beam of the player unless it goes through them, while
    // a beam of the other side passes enemies and stops at the player.
    platform::physics::Filter path{platform::layers::Set({GameLayer::Wall})};
    if (isPlayer && !laserData.isThroughEnemy) path.layers |= platform::layers::Set({GameLayer::Enemy});
    if (!isPlayer) path.layers |= platform::layers::Set({GameLayer::Player});
    if (!laserData.isThroughDecorate) path.layers |= platform::layers::Set({GameLayer::Decorate});

    auto from = startEffect->transform()->position();
    auto direction = startEffect->transform()->forward();
    _laserLinePoint.assign(1, from);
    // The length is shared by all pieces: with 10 and a wall after 4, the reflected piece has 6
    // left. Anything hit other than a wall ends the path, even for a beam that reflects.
    for (float left = laserData.laserLenght; left > 0;) {
        auto hit = platform::physics::Raycast(from, direction, left, path);
        _laserLinePoint.push_back(hit ? hit->point : from + direction * left);
        if (!hit || !laserData.isReflect || hit->collider->gameObject()->tag() != GameTag::Wall) break;
        // Pieces of almost no length would hardly use up what is left, and the loop could go on
        // nearly forever.
        if (hit->distance < 1e-3f) break; // caught in a corner
        direction = platform::Normalize(glm::reflect(direction, hit->normal));
        from = hit->point;
        left -= hit->distance;
    }
}

void LaserLine::Draw(bool changeWidth) {
    // Trace puts in at least the start, so this can't fall below 0; a beam without length has no
    // pieces.
    size_t pieces = _laserLinePoint.size() - 1;
    for (size_t i = 0; i < pieces; ++i) {
        auto from = _laserLinePoint[i], to = _laserLinePoint[i + 1];
        auto& piece = _lineList.At(i);
        piece.place().SetPosition(from);
        // With a parent scale of 2, a piece 6 long gets a local scale of 3, which makes 6 in the
        // world.
        piece.place().SetLocalScale({1, 1, platform::Distance(from, to) / _zOriginValue});
        piece.place().LookAt(to);
        if (!changeWidth) SetWidth(piece, owner_->laserCurveData.laserWidth * 0.8f);
        piece.SetActive(true);
        _connectFxList.ShowAt(i, to);
    }
    // A path of 3 pieces in the last frame and 1 in this one leaves two clones to hide.
    _lineList.Hide(pieces);
    _connectFxList.Hide(pieces);
}

void LaserLine::FindTargets() {
    _damageUnits.clear();
    _damageDecorates.clear();
    platform::physics::Filter filter{platform::layers::Set({GameLayer::Decorate}), true, true};
    // These are the layers to be hurt, not those that stop the beam, so a target that the beam
    // passes through is found as well.
    filter.layers |= laserData.isPlayerLaser ? platform::layers::Set({GameLayer::Enemy})
                                             : platform::layers::Set({GameLayer::Player, GameLayer::Pet});
    for (size_t i = 0; i + 1 < _laserLinePoint.size(); ++i) {
        auto from = _laserLinePoint[i], way = _laserLinePoint[i + 1] - from;
        float length = platform::Length(way);
        Vector3 half{owner_->laserCurveData.laserDamageWidth * 0.5f, 1, length * 0.5f};
        for (auto& hit : platform::physics::BoxCastAll(from, half, platform::LookRotation(way), way, length, filter)) {
            auto object = hit.collider->gameObject();
            auto& tag = object->tag();
            if (tag == GameTag::Breakable) {
                auto prop = object->GetComponent<Decorate>();
                // Props that are switched off are left out, and one met by two pieces is listed
                // once.
                if (prop && object->activeInHierarchy() &&
                    std::ranges::find(_damageDecorates, prop) == _damageDecorates.end())
                    _damageDecorates.push_back(prop);
            } else if (tag == GameTag::Enemy || tag == GameTag::Player || tag == GameTag::Pet) {
                auto unit = UnitOf(object);
                auto enemy = platform::RefCast<Enemy>(unit);
                // Enemies that are inactive or dead are skipped; the player and pets aren't asked.
                if (!unit || (enemy && (!enemy->bIsActive || !enemy->IsAlive()))) continue;
                // An enemy at a bend can be met by both pieces but is hurt once in a tick.
                if (enemy && std::ranges::find(_damageUnits, unit) != _damageUnits.end()) continue;
                _damageUnits.push_back(unit);
            }
        }
    }
}

void LaserLine::Hurt() {
    // The marks of a tick stay until the next one, which hides them and hands out the clones again
    // from the first.
    _endFxList.Hide();
    size_t effects = 0;
    // HitAll gets copies of both lists, so it doesn't depend on what a hit may do to the members.
    Strike::HitAll(Strike::MakeDamage(laserData.damageProperty, laserData.natureDamageProperty, owner_->source),
                   std::vector(_damageUnits), std::vector(_damageDecorates), [&](Vector3 position, bool) {
                       position.y = _laserLinePoint.front().y; // where the beam is, not at the feet
                       _endFxList.ShowAt(effects++, position);
                   });
}

} // namespace Tessar
