/*
 * One room of the boss training: it finds its parts in the scene, and entering it starts what its
 * type calls for. A boss room shuts its doors and creates the bosses, a crate room heals the hero,
 * and the last room also holds the way back to the hall. Rooms reach each other through their
 * owner, whose curRoom moves on with each entry. Completion is sent to the server by room index,
 * and a crate's award, once passed in, is shown as things flying out.
 */
#include "guide/boss_train_room.h"

#include <fmt/format.h>

#include "app/data/data_loader.h"
#include "app/data/difficulty_tables.h"
#include "app/data/item_tables.h"
#include "app/data/room_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "dungeon/door_trigger.h"
#include "dungeon/drop_manager.h"
#include "dungeon/portal.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/traps/trap.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/debugger.h"
#include "guide/boss_train_scene.h"
#include "hall/hub_triggers.h"
#include "net/proto/records_generated.h"
#include "platform/animation/animator.h"
#include "platform/tween/tween.h"
#include "services/award_helper.h"
#include "services/boss_train_ctrl.h"
#include "services/common_award_vo.h"
#include "services/item_vo.h"
#include "ui/ui.h"
#include "ui/ui_hud_tip.h"
#include "units/player.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;
using platform::Vector3;
using RoomType = Proto::BossTrainRoomTypePo;

// The owner is kept as a plain pointer, so it must outlive its rooms.
BossTrainRoom::BossTrainRoom(BossTrainScene& owner, BossTrainRoomVo data) : Data(std::move(data)), Owner(&owner) {}

// ---- the place

void BossTrainRoom::Init() {
    auto component = [this]<class T>(const char* path, Ref<T>& part) {
        // A part that the scene lacks stays null, which is why later uses check for it.
        if (auto child = transform()->Find(path)) part = child->gameObject()->template GetComponent<T>();
    };
    auto points = [this](const char* path, std::vector<Ref<Transform>>& list) {
        if (auto root = transform()->Find(path)) list.assign(root->Children().begin(), root->Children().end());
    };
    component("EnterBox", _enterTrigger);
    component("DoorTrigger", _doorTrigger);
    component("CratePoint/Object006/chest", _crateAnim);
    points("BossPoints", BossPoints);
    points("MonsterPoints", MonsterPoints);
    _heroPoint = transform()->Find("HeroPoint");
    if (auto crate = transform()->Find("CratePoint")) _crate = crate->gameObject();

    if (_enterTrigger) _enterTrigger->PlayerEnterAction = {this, &BossTrainRoom::EnterRoom};
    // The owner must have its current room set before the rooms are initialised, for it is read
    // here and below. If that is room 2, rooms 0 and 1 get their doors closed.
    if (Owner->curRoom == this) { // he is in it from the start
        if (_enterTrigger) _enterTrigger->gameObject()->SetActive(false);
    } else if (Data.index < Owner->curRoom->Data.index) {
        CloseDoorTrigger();
    }

    // Boss rooms have neither crate nor portal, so the rest does not concern them.
    if (Data.type == RoomType::Boss) return PlaceTraps();
    // The owner's list must be complete by now, or a middle room would take itself for the last.
    bool begins = Data.type == RoomType::Start, ends = Owner->roomList.back().get() == this;
    if (_crate && begins) _crate->SetActive(false);
    // Started at the end of the animation, so the chest stands open or shut without being seen to
    // move.
    if (_crateAnim && !begins) _crateAnim->Play(Data.awardGet ? "Open" : "Close", 0, 1);
    if (begins || ends) PlacePortal(begins, ends);
}

void BossTrainRoom::PlacePortal(bool begins, bool ends) {
    // Both the first and the last room need a PortalPoint in the scene.
    auto place = transform()->Find("PortalPoint")->localPosition();
    auto portal = ResourceManager::Instance().Instantiate(Portal::Path, transform());
    if (!portal) return;
    portal->transform()->SetLocalPosition(place);
    Portal::HideNextLevel(portal);
    // Both places are local to the room, so they can be added directly. The hero starts half a
    // unit above the portal's place.
    if (begins && _heroPoint) _heroPoint->SetLocalPosition(place + Vector3(0, 0.5f, 0));
    if (!ends) return;
    auto way = portal->GetOrAddComponent<TriggerUIHandle>();
    way->HandleType = HandleType::BackToHall;
    way->HandleAction = [] {
        SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall); // else the next login leads back here
        TransitionHelper::ToHall();
    };
}

void BossTrainRoom::PlaceTraps() {
    // An id of 0 means a room without traps.
    auto row = Data.bossTrapId > 0 ? DataLoader::Instance().GetBossTrap(Data.bossTrapId) : nullptr;
    auto traps = row ? ResourceManager::Instance().Instantiate(row->prefab, transform()) : nullptr;
    if (!traps) return;
    traps->transform()->SetLocalPosition(Vector3(0));
    // Inactive traps are registered as well.
    for (auto& trap : traps->GetComponentsInChildren<TrapDef>(true)) TrapManager::Instance().AddTrap(trap);
}

// A room without a HeroPoint puts him at its own origin.
Vector3 BossTrainRoom::GetHeroBornPosition() const { return (_heroPoint ? _heroPoint : transform())->position(); }

// ---- the fight

void BossTrainRoom::EnterRoom() {
    // Set before the check for completion, so that a finished room becomes the current one as
    // well.
    Owner->curRoom = this;
    if (_enterTrigger) _enterTrigger->gameObject()->SetActive(false);
    if (GameContext::NavPlane) GameContext::NavPlane->transform()->SetPosition(transform()->position());
    // A finished room does not heal, fight or report again.
    if (Data.complete) return;

    // The first room asks for index -1 here, hence the null checks below.
    auto previous = Owner->RoomAt(Data.index - 1);
    if (Data.type == RoomType::Crate) {
        HealHero();
        // The way back to the beaten boss is shut behind him.
        if (previous && previous->Data.type == RoomType::Boss) previous->CloseDoorTrigger();
    } else if (Data.type == RoomType::Boss) {
        // His own door ahead is closed as well as the one behind, so he is held here for the
        // fight.
        CloseDoorTrigger();
        if (previous) previous->CloseDoorTrigger();
        CreateBosses();
    }
    // The start room has index 0 and is not reported.
    if (Data.index > 0) BossTrainCtrl::Instance().TosEnterRoom(Data.index);
}

void BossTrainRoom::CreateBosses() {
    std::vector<int> bosses{Data.mainBossId};
    bosses.insert(bosses.end(), Data.extraBossIds.begin(), Data.extraBossIds.end());
    auto fight = [](Ref<Enemy> boss) { boss->EnterSearchState(); };
    // The main boss is first in the list and so gets the first point. With three bosses and two
    // points, the last one is left out.
    for (size_t i = 0; i < std::min(bosses.size(), BossPoints.size()); ++i)
        EnemyManager::Instance().CreateEnemyById(bosses[i], BossPoints[i]->position(), fight,
                                                 OpenCity::EnemyBorthType::Immediately);
    // With no boss alive there is nobody to beat, and the door closed on entry would stay shut.
    if (EnemyManager::Instance().GetAliveBossCount(nullptr) > 0) return;
    utils::Debugger::LogError("no boss came into training room {0}", Data.index); // so the hero may go on
    OpenDoorTrigger();
}

void BossTrainRoom::HealHero() const {
    constexpr float Seconds = 2;
    auto hero = GameContext::hero;
    // The row must hold all three amounts; a shorter one heals nothing, and shows no effect
    // either.
    if (!hero || !Data.config || Data.config->heal.size() < 3) return;
    auto& heal = Data.config->heal; // health, shield, energy
    // A negative cost gives back. Amounts of {50, 0, 20} restore 50 health, leave the shield alone
    // and add 20 energy.
    if (heal[0] > 0) hero->CostHealth(-heal[0]);
    if (heal[1] > 0) hero->CostShild(-heal[1]);
    if (heal[2] > 0) hero->RecoverEp(heal[2]);
    if (auto effect = ResourceManager::Instance().Instantiate("Prefabs/Effect/char/addhp.prefab", hero->transform())) {
        effect->SetActive(true);
        effect->DestroyAfter(Seconds);
    }
}

// This only tells the server; the door is opened by a separate call.
void BossTrainRoom::CompleteBoss() { BossTrainCtrl::Instance().TosComplateRoom(Data.index); }

void BossTrainRoom::OpenDoorTrigger() {
    if (_doorTrigger) _doorTrigger->gameObject()->SetActive(true);
}

void BossTrainRoom::CloseDoorTrigger() {
    if (!_doorTrigger) return;
    // Closed while its object is still active, and only then switched off.
    _doorTrigger->Close();
    _doorTrigger->gameObject()->SetActive(false);
}

// ---- the reward

namespace {

// Out of the crate, and then to the hero: he has it already, this only shows him.
void Lift(Ref<Transform> thing, float height, platform::Action then) {
    constexpr float Wait = 0.5f, Seconds = 0.3f;
    auto top = thing->localPosition() + Vector3(0, height, 0);
    // The follow-up runs 0.8 seconds after the call: half a second of waiting, then 0.3 of rising.
    platform::tween::MoveLocal(thing, top, Seconds).SetDelay(Wait).OnComplete(std::move(then));
}

void SpillCoins(FlyItemType type, int amount, int stack, Vector3 place, float height) {
    std::vector<Ref<FlyingItem>> coins;
    DropManager::Instance().DropFlyingItem(type, amount, stack, place, true, nullptr, &coins);
    for (auto& coin : coins) {
        // Set before the lift, and manualControl is cleared again only when the rise is over.
        coin->manualControl = coin->effectItem = true;
        Lift(coin->transform(), height, [coin] {
            // The coin may have been destroyed during the rise.
            if (coin) coin->manualControl = false;
        });
    }
}

void Spill(const ItemVo& item, Vector3 place) {
    using enum FlyItemType;
    auto& config = GameContext::game->config;
    switch (item.itemId) {
    // Each currency has its own stack size and leaves the function here; only other items go on to
    // DropItemCo.
    case CurrencyItem::Gold: return SpillCoins(Gold, item.itemNum, config.GoldStackNumber, place, 1);
    case CurrencyItem::YzCoin: return SpillCoins(YzCoin, item.itemNum, config.YzCoinStackNumber, place, 1.6f);
    case CurrencyItem::TzCoin: return SpillCoins(TzCoin, item.itemNum, config.TzCoinStackNumber, place, 1);
    }
    auto drop = DropManager::Instance().DropItemCo(item.config, place, false);
    if (!drop) return;
    drop->isEffectItem = true;
    // Handed to the manager only at the top of its rise, not when it is created.
    Lift(drop->transform(), 1, [drop] { DropManager::Instance().AddDropObject(drop); });
}

void Tell(const ItemVo& item) {
    constexpr int FontSize = 20;
    constexpr platform::Color Yellow(1, 0.92f, 0.016f, 1), White(1, 1, 1, 1);
    int id = item.itemId;
    bool coins = id == CurrencyItem::Gold || id == CurrencyItem::YzCoin || id == CurrencyItem::TzCoin;
    auto& name = item.config->name;
    // Coins are told with their amount, so 30 of them end in "+30"; other items show just their
    // name, however many there are.
    if (coins) UIHUDTip::Show(fmt::format("{}：+{}", name, item.itemNum), Yellow, FontSize);
    else UIHUDTip::Show("获得：" + name, White, FontSize);
}

} // namespace

void BossTrainRoom::OpenCrateAward(const CommonAwardVo& award) {
    if (_crateAnim) _crateAnim->Play("Open");
    UI::Open(UI::HUD_TIP);
    // A room without a crate spills from its own origin.
    auto place = (_crate ? _crate->transform() : transform())->position();
    for (auto& item : AwardHelper::AwardToItems(award)) {
        Spill(*item, place);
        Tell(*item);
    }
}

} // namespace Tessar
