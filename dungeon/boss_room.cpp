/*
 * Runs a boss fight's room from its layout to the way out. Enter starts an entrance whose steps
 * hand over to each other: a warning panel polled by a handler, an animation event from a placed
 * prefab, the end of the floor's animation, and last BossReady, where the boss begins to search.
 * If the prefab or the floor's animator is missing, the chain jumps straight to BossReady.
 * _announcing is true from the warning until BossReady, and whichever of BossReady and Exit finds
 * it set gives back the holds on panels and controls. ShowTransport later places the portal, and
 * Leave chooses between the next layer and the end of the run.
 */
#include "dungeon/boss_room.h"

#include "app/arrival.h"
#include "app/camera_controller.h"
#include "app/data/data_loader.h"
#include "app/data/enemy_config.h"
#include "app/data/room_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_ctrl.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "combat/effects/buff_factory.h"
#include "dungeon/dungeon.h"
#include "dungeon/portal.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/traps/trap.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/debugger.h"
#include "foundation/engine_wrappers.h"
#include "foundation/follow_target.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/random_mananger.h"
#include "foundation/update_manager.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "hall/hub_triggers.h"
#include "platform/animation/animator.h"
#include "platform/physics/collider.h"
#include "services/common_award_vo.h"
#include "ui/ui.h"
#include "ui/ui_boss_warning.h"
#include "ui/ui_complete.h"
#include "ui/ui_dialog.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar {

using EngineNative::AnimationEventWrapper;
using platform::Ref;
using platform::Vector3;

namespace {

const ConfigData& Settings() { return GameContext::game->config; }
// True only while the configuration wants the guide and the stored GUIDESCENE value is still 0.
// IsShort and Finish both branch on it.
bool InGuide() { return Settings().needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0; }

// The layer style becomes a directory, so one file name leads to a different prefab in each style:
// folder "Room", style S and file F give "Room/S/boss/F" below ResoucePath::ROOM.
std::string BossPath(const char* folder, const std::string& file) {
    return fmt::format("{}{}/{}/boss/{}", ResoucePath::ROOM, folder, RoomManager::Instance().LayerStyle(), file);
}

} // namespace

// ---- the place

std::string BossRoom::ElementPath() { return BossPath("Room", RoomManager::Instance().RoomStyle->bossElementPref); }
std::string BossRoom::FloorPath() { return BossPath("Floor/Indoor", RoomManager::Instance().RoomStyle->bossFloorPref); }

void BossRoom::BuildFloor() {
    _floor = Place(FloorPath());
    if (!_floor) return;
    // The floor has to lie still until WelcomeBoss enables this animator again.
    if (auto animator = _floor->GetComponent<platform::Animator>()) animator->SetEnabled(false);
    // Stays null when the floor or this node is missing; SpawnBoss then leaves the boss where he
    // was created.
    _follow = _floor->transform()->Find("Group001/Shape001");
}

void BossRoom::Generate() {
    auto path = ElementPath();
    // A BossTrapId of 0 or less skips the lookup, and an id without a row keeps the usual room. A
    // row always brings its trap prefab, but replaces the layout only if its roomElementPrefab
    // isn't empty.
    if (auto row = BossTrapId > 0 ? DataLoader::Instance().GetBossTrap(BossTrapId) : nullptr) {
        if (!row->roomElementPrefab.empty()) path = row->roomElementPrefab;
        _bossTrap = Place(row->prefab);
        if (_bossTrap)
            for (auto& trap : _bossTrap->GetComponentsInChildren<TrapDef>(true)) TrapManager::Instance().AddTrap(trap);
    }
    PlaceLayout(path, 0);
    if (!ElementGo) return;
    // May be null. SpawnBoss and ShowTransport then use the room's centre instead.
    _monsterPoint = ElementGo->transform()->Find("BossBorn");
    if (auto barrier = ElementGo->transform()->Find("OutCollider")) _outCollider = barrier->gameObject();
}

// ---- his entrance

bool BossRoom::IsShort() const { return Settings().skipBossAnim || InGuide(); }

void BossRoom::Enter() {
    BattleRoom::Enter();
    if (!NeedCreateEnemy) return;
    // A room already won gets its portal back and no new boss, and the barrier isn't raised.
    if (complete) return ShowTransport();
    if (_outCollider) _outCollider->SetActive(true);
    // The short entrance leaves the hero his controls and sets the boss down without a follower.
    // The long one takes the controls before anything is shown, and the boss rides on the floor's
    // node until BossReady. Both go through ShowWarning, so both end in BossReady.
    if (IsShort()) {
        HeroUpdate();
        SpawnBoss(false);
        ShowWarning();
    } else {
        _controls.Take();
        ShowWarning();
        SpawnBoss(true);
        HeroUpdate();
    }
}

void BossRoom::SpawnBoss(bool follow) {
    Ref<BossRoom> self = this;
    auto spawned = [self, follow](Ref<Enemy> boss) {
        self->_boss = boss->transform();
        boss->room = self;
        if (!self->_follow) return;
        // Done for the short entrance too; BossReady moves him on to "BossBorn" if the room has
        // that point.
        self->_boss->SetPosition(self->_follow->position());
        if (follow) boss->gameObject()->GetOrAddComponent<FollowTarget>()->target = self->_follow;
    };
    auto place = _monsterPoint ? _monsterPoint->position() : Center();
    EnemyManager::Instance().CreateEnemyById(BossId, place, spawned, OpenCity::EnemyBorthType::Immediately);
}

void BossRoom::ShowWarning() {
    // Set before the hold is taken and the handler added, because Exit undoes these only when it
    // finds the flag set.
    _announcing = true;
    _panels.Take();
    UI::Open(UI::BOSS_WARNING);
    UpdateManager::Instance().AddHandler({this, &BossRoom::CheckWarning}, gameObject());
}

void BossRoom::CheckWarning() {
    constexpr float Passes = 3;
    auto warning = UI::Panel<UIBossWarning>();
    // Waits for the panel to exist and for its animation time to reach 3: at 2.9 the handler
    // stays, at 3.0 the entrance goes on.
    if (!warning || warning->GetAnimStateTime() < Passes) return;
    // Removed first, so that the steps below run once and not again on the next frame.
    UpdateManager::Instance().RemoveHandler({this, &BossRoom::CheckWarning});
    UI::Close(UI::BOSS_WARNING);
    // The short entrance places nothing here, so _animSwitch stays null and the next line goes
    // directly to BossReady.
    if (!IsShort()) _animSwitch = Place("Prefabs/Effect/Boss/7001BornAnim.prefab");
    if (!_animSwitch) return BossReady();
    _animSwitch->GetOrAddComponent<AnimationEventWrapper>()->AnimationTriggerAction = {this, &BossRoom::WelcomeBoss};
    ResourceManager::Instance().SyncLoad<EnemyConfig>(fmt::format("Prefabs/Config/Enemy/{}.asset", BossId), 0, true);
}

void BossRoom::WelcomeBoss() {
    auto animator = _floor ? _floor->GetComponent<platform::Animator>() : nullptr;
    if (!animator) return BossReady();
    // The callback is in place before the animator starts, so the end of the animation finds it.
    _floor->GetOrAddComponent<AnimationEventWrapper>()->AnimationEndAction = {this, &BossRoom::BossReady};
    animator->SetEnabled(true);
}

void BossRoom::BossReady() {
    if (!_announcing) return; // the floor may say so again
    _announcing = false;
    Arrival::UseBossView();
    if (_animSwitch) _animSwitch->Destroy();
    _panels.Release();
    UI::Open(UI::HUD_TIP);
    if (_boss) {
        // The follower must go before the boss is moved, since its target is still the floor's
        // node.
        if (auto follower = _boss->gameObject()->GetComponent<FollowTarget>())
            _boss->gameObject()->RemoveComponent(follower);
        if (_monsterPoint) _boss->SetPosition(_monsterPoint->position());
    }
    _controls.Release();

    if (auto boss = EnemyManager::Instance().GetEnemyById(BossId)) {
        boss->EnterSearchState();
    } else { // nobody to fight, so the hero may go on
        utils::Debugger::LogError("boss {0} of the room didn't come", BossId);
        RoomManager::Instance().SetDoorState(false);
        ShowTransport();
    }
    SpawnExtraBosses();
}

void BossRoom::SpawnExtraBosses() {
    if (WaveCount() == 0 || waveData->front().enemyNums.empty()) return;
    auto& extra = waveData->front().enemyNums;
    auto points = RoomManager::Instance().GetMonsterPoints(this);
    // Each extra boss needs a point of its own, so the shorter list decides: three entries and two
    // points give two bosses, and the third entry is left out. Without points the count is 0 and
    // nobody comes.
    int count = static_cast<int>(std::min(extra.size(), points.size()));
    auto drawn = RandomMananger::Instance().RandomSelectIndex(count, static_cast<int>(points.size()));
    // Entry i goes to the point at the i-th drawn index. A null draw ends the loop before it
    // starts.
    for (int i = 0; drawn && i < count; ++i)
        EnemyManager::Instance().CreateEnemyById(
            extra[i].id, points[(*drawn)[i]]->position(), [](Ref<Enemy> boss) { boss->EnterSearchState(); },
            OpenCity::EnemyBorthType::Immediately);
}

// ---- the hero here

void BossRoom::HeroUpdate() {
    // The buff takes its parameters as text, so a rate of 0.25 is passed as "0.2500". The room is
    // given as the source, by which Exit finds the buff again.
    auto rate = fmt::format("{:.4f}", Settings().ViewRangeRateInBoss);
    Buff::BuffHelper::AddPermanentBuff(Buff::BuffType::ST_ViewRgRate, {rate}, this, GameContext::hero);
}

void BossRoom::Exit() {
    BattleRoom::Exit();
    // Tests and clears the flag in one step. An animation event that still arrives later then
    // makes BossReady return at once, and the holds aren't released twice.
    if (std::exchange(_announcing, false)) { // the scene ends in the middle of the entrance
        UpdateManager::Instance().RemoveHandler({this, &BossRoom::CheckWarning});
        UI::Close(UI::BOSS_WARNING);
        _panels.Release();
        _controls.Release();
    }
    Arrival::UseNormalView();
    if (GameContext::hero) GameContext::hero->buffMgr->RemoveBuffBySource(this);
    SceneCtrl::Instance().UnResigterGetTraninAction({this, &BossRoom::ShowTrainingAwardAction});
}

// ---- the way out

void BossRoom::ShowTransport() {
    // Several paths lead here, from Enter, from BossReady and from outside the class; the first
    // portal placed stays the only one.
    if (_portal) return;
    if (_outCollider) _outCollider->SetActive(false);
    _portal = Place(Portal::Path);
    if (!_portal) return;
    constexpr float BehindBoss = 7;
    // Seven units further along z than the boss's point: a point at z = 10 puts the portal at z =
    // 17, with x and y unchanged.
    _portal->transform()->SetPosition((_monsterPoint ? _monsterPoint->position() : Center()) +
                                      Vector3(0, 0, BehindBoss));
    Portal::SetAction(_portal, {this, &BossRoom::Leave});

    // The lesson about the portal is given only if the guide is wanted and its OutCopy step isn't
    // done yet.
    if (!Settings().needGuide || GuideManager::Instance().GetGuideStepState(GuideStep::OutCopy)) return;
    auto point = _portal->transform()->Find("Point");
    GameContext::game->SetSublens(_portal->transform(), [point] {
        GuideManager::Instance().ShowGuide(GuideStep::OutCopy, point ? point->gameObject() : nullptr);
    });
}

void BossRoom::Leave() {
    if (SceneMain::Instance().Dungeon->IsLastLayer()) Finish();
    else UIDialog::Show("进入下一关卡", &TransitionHelper::ToNextBattle, {}, true);
}

namespace {

// The tutorial goes on in the street, with a tank.
void ReturnToGuide() {
    if (auto& stage = SceneMain::Instance().GuideCityScene) stage->CloseCopyPoint(1); // he stands right before it
    GameContext::cameraCtrl->SetFile(30);
    TimeLineManager::Instance().PlayTimeLine(1006, true, true, nullptr, true, TimeLineAudioCtrl::Stop);
    Carrier::CarrierCtrl::Instance().CreateEmptyCarrier(1001, {2.6f, 0, 7}, {0, 0, 0});
}

} // namespace

// The guide is asked first, because it has its own way back whatever kind of run this is. Outside
// training the portal simply returns to the city. Only a training run goes on to the award below.
void BossRoom::Finish() {
    if (InGuide()) return TransitionHelper::ToGuideScene(&ReturnToGuide);
    if (!SceneHelper::IsTraining()) return Portal::BackToCity();

    // The hero still stands in the portal while the award is shown. Its collider is switched off
    // and the exit reported by hand. _portal is set here, since Leave is wired only to the
    // portal's own action.
    if (auto capsule = _portal->GetComponent<platform::CapsuleCollider>()) capsule->SetEnabled(false);
    if (auto zone = _portal->GetComponent<TriggerUIHandle>()) zone->OnPlayerExit();
    if (!Settings().networkMode) return ShowTrainingAwardAction({}); // nobody gives any
    // Registered before the request is sent, so that the answer finds its handler. Exit takes it
    // off again.
    SceneCtrl::Instance().ResigterGetTrainAction({this, &BossRoom::ShowTrainingAwardAction});
    SceneCtrl::Instance().TosCompleteTraining(SceneMain::Instance().Dungeon->Difficulty(), 3);
}

void BossRoom::ShowTrainingAwardAction(const CommonAwardVo& awardVo) {
    UI::Open(UI::UICOMPELETE);
    // The panel gets Exit as its callback, so the room's clean-up hangs on the panel.
    if (auto panel = UI::Panel<UIComplete>())
        panel->SetCompleteInfo(SceneMain::Instance().Dungeon->Difficulty(), awardVo, {this, &BossRoom::Exit});
}

} // namespace Tessar
