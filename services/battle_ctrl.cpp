/*
 * Handles revivals between the hero's death and his return. The panel's counts and the revival
 * itself are each asked of the server; a refusal is shown or logged, while consent updates the
 * purse and then runs ReliveHero. That one checks the hero again, because the answer comes later
 * than the request.
 */
#include "services/battle_ctrl.h"

#include <array>

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "foundation/debugger.h"
#include "foundation/fsm.h"
#include "guide/boss_train_vo.h"
#include "net/net_proxy.h"
#include "net/proto/common_generated.h"
#include "net/proto_read.h"
#include "services/package_mgr.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_relive.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

using Proto::PlayerReliveResultPo;
using Proto::ReliveTypePo;

void BattleCtrl::TosGetPlayerReliveInfo() {
    GameContext::NetClient->Request<Proto::GetReliveInfoTos>({this, &BattleCtrl::TocGetPlayerReliveInfo});
}

void BattleCtrl::TocGetPlayerReliveInfo(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::GetReliveInfoToc>();
    if (toc.result() != Proto::GetReliveInfoResultPo::Success) return;
    std::array<int, 4> counts{}; // by kind
    // The kind serves as the index. One that does not fit is skipped, a negative one too, as it
    // becomes a huge number when cast to size_t. Kinds the answer does not mention stay at 0.
    for (auto* relive : Each(toc.relives()))
        if (auto kind = static_cast<size_t>(relive->type()); kind < counts.size()) counts[kind] = relive->count();
    if (auto panel = UI::Panel<UIRelive>()) panel->FreshReliveBtnState(counts[0], counts[1], counts[2], counts[3]);
}

void BattleCtrl::TosPlayerRelive(std::optional<ReliveTypePo> reliveType) {
    // A request that names no kind is sent as Free.
    GameContext::NetClient->Request<Proto::PlayerReliveTos>({this, &BattleCtrl::TocPlayerRelive},
                                                            reliveType.value_or(ReliveTypePo::Free));
}

void BattleCtrl::TocPlayerRelive(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::PlayerReliveToc>();
    if (toc.result() != PlayerReliveResultPo::Success) {
        if (auto panel = UI::Panel<UIRelive>()) panel->OnRefused();
        if (toc.result() == PlayerReliveResultPo::NoEnoughGold) UIDialog::Show("金币不足");
        else if (toc.result() == PlayerReliveResultPo::NoEnoughDiamond) UIDialog::Show("钻石不足");
        else utils::Debugger::LogError("复活失败：{0}", toc.result());
        return;
    }
    // The purse is set even if ReliveHero then finds nobody to revive, since it must match what
    // the server holds.
    PackageMgr::Instance().SetPurse({.gold = toc.leftGold(), .diamond = toc.leftDiamond()});
    ReliveHero();
}

void BattleCtrl::ReliveHero() {
    auto hero = GameContext::hero;
    // Returning here also keeps the counters below unchanged, so a second answer for a hero
    // already up counts nothing.
    if (!hero || !hero->FSM->IsInState(PlayerState::DIE)) return; // he gave up before the answer came
    if (auto& dungeon = SceneMain::Instance().Dungeon) ++dungeon->reliveTimes;
    // Training data alone is not enough; the revival counts for it only while the boss training
    // scene is the current one.
    if (auto& training = GameContext::bossTrainData; training && GameContext::curScene == SceneType::BossTrain)
        ++training->reliveTimes;

    UI::Close(UI::RELIVE);
    if (auto clips = AudioManager::Instance().GetAudioCfg<AudioConfigPlayer>(AudioType::PlayerCfg))
        AudioManager::Instance().PlaySE(clips->RelifeClip, false);
    hero->FSM->SetTrigger(FSM::Player::PlayerFSMParam::Relive, true);
    hero->ShowPlayer(true);
}

} // namespace Tessar
