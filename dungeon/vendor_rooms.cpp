/*
 * Runs the rooms that trade with the hero: a water cooler that restores energy, a gambling
 * machine, and two vendors who sell a chance of a higher limit. Each offers its action while the
 * hero is near and takes the offer back when he leaves or the room is used up. Uses are counted in
 * triggerCount and measured by IsUsedUp. The shield and food vendors share one course: TakePrice
 * collects the gold and raises the price, then Draw decides about the prize.
 */
#include "dungeon/vendor_rooms.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/data/data_loader.h"
#include "app/data/drop_tables.h"
#include "app/data/room_tables.h"
#include "app/game_context.h"
#include "combat/property.h"
#include "dungeon/drop_manager.h"
#include "foundation/debugger.h"
#include "foundation/random_mananger.h"
#include "platform/animation/animator.h"
#include "services/item_helper.h"
#include "services/package_mgr.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

using platform::Vector3;

// ---- water cooler

void WaterCoolerRoom::Generate() {
    EventRoom::Generate();
    auto cooler = Place("Prefabs/scenes/Interactive/WaterCooler.prefab");
    if (!cooler) return;
    waterCooler = cooler->AddComponent<WaterCooler>();
    waterCooler->room = this;
    waterCooler->hasUsed = complete;
    // The cooler sleeps until Enter wakes it, so OnFrame makes no offer while the hero is
    // elsewhere.
    waterCooler->SetEnabled(false);
}

void WaterCoolerRoom::Enter() {
    EventRoom::Enter();
    if (waterCooler) waterCooler->SetEnabled(true);
}

void WaterCoolerRoom::Exit() {
    EventRoom::Exit();
    if (waterCooler) waterCooler->SetEnabled(false);
}

void WaterCoolerRoom::AddTriggerCount() {
    if (IsUsedUp(++triggerCount)) waterCooler->SetEnabled(false);
}

void WaterCooler::OnFrame() {
    constexpr float Reach = 2;
    if (hasUsed || !room || !GameContext::hero) return;
    bool near = platform::Distance(GameContext::hero->transform()->position(), transform()->position()) <= Reach;
    // Acts on a change alone: exchange stores the new state and returns the old one, so the offer
    // is made once on coming within reach and taken back once on leaving, not in each frame.
    if (near == std::exchange(_near, near)) return;
    if (near) room->Offer(HandleType::WaterCooler, {this, &WaterCooler::UseWater});
    else room->TakeBack();
}

void WaterCooler::OnDisable() {
    // Forgetting _near lets the next OnFrame after waking see a fresh arrival, even if the hero
    // already stands within reach.
    _near = false;
    if (room) room->TakeBack();
}

void WaterCooler::UseWater() {
    auto hero = GameContext::hero;
    if (hasUsed || !room || !hero) return;
    // Set before anything is given, so a second call ends at the check above.
    hasUsed = true;
    int energy = room->Property->data->recoverEp;
    hero->RecoverEp(energy);
    if (auto hud = UI::Panel<UIHUD>())
        hud->ShowHudNum(hero->transform()->position(), energy, {0, 1, 0, 1}, false, Battle::DamageAttr::None);
    room->TakeBack();
    room->Given();
    room->AddTriggerCount();
}

// ---- gambling

void GambleRoom::Generate() {
    EventRoom::Generate();
    triggerWrapper = AddZone("colliders/collider1", {this, &GambleRoom::TriggerEnter}, {this, &EventRoom::TakeBack});
    if (complete && triggerWrapper) triggerWrapper->SetEnabled(false);
    if (auto shelves = AddTo<EngineNative::AnimationEventWrapper>("shelves"))
        shelves->AnimationEndAction = {this, &GambleRoom::GambleAnimationEnd};
}

void GambleRoom::TriggerEnter() { Offer(HandleType::Gamble, {this, &GambleRoom::Gamble}, Property->gold); }

void GambleRoom::Gamble() {
    // Gold is tested first, so a press he can't afford does not raise triggerCount; it goes on to
    // Pay, which decides. The press that shuts the machine costs nothing.
    if (PackageMgr::Instance().gold >= Property->gold && IsUsedUp(++triggerCount)) { // the last press only shuts it
        if (triggerWrapper) triggerWrapper->SetEnabled(false);
        return TakeBack();
    }
    if (Pay(Property->gold)) GambleAnimationEnd();
}

void GambleRoom::GambleAnimationEnd() {
    constexpr float LossRate = 0.2f, Height = 0.1f;
    // A draw of 0.15 loses, one of 0.2 or more goes on to the prize. The gold is already paid by
    // then.
    if (RandomMananger::Instance().Next(0.0f, 1.0f) < LossRate) return Complain("赌博失败，无任何奖励");
    auto row = DataLoader::Instance().GetDrop(Property->data->dropId);
    if (!row) return utils::Debugger::LogError("掉落配置{0}不存在", Property->data->dropId);
    auto mouth = Part("shelves/FirePosition");
    if (!mouth) return;
    // One step out in front of the mouth; the height is then set outright, whatever the mouth's
    // own.
    Vector3 place = mouth->transform()->position() + mouth->transform()->forward();
    place.y = Height;
    DropExtraParam extra;
    extra.fixedPosOffset = extra.ignoreGoldDropRate = extra.ignoreEnergyDropRate = extra.ignoreItemDropRate = true;
    int group = extra.TakeLevel(*row);
    Given();
    DropManager::Instance().GeneralDrop(*row, {}, place, group, row->copyGoodsCount, extra);
}

// ---- shield and food

void ChanceRoom::Generate() {
    EventRoom::Generate();
    _npcTrigger =
        AddZone("colliders/collider1", {this, &ChanceRoom::NpcTriggerEnter}, {this, &ChanceRoom::NpcTriggerExit});
    _npcAnimator = Get<platform::Animator>("orobot");
    if (complete) Close();
}

void ChanceRoom::NpcTriggerEnter() {
    // Once used up he neither warns nor makes an offer.
    if (IsUsedUp(triggerCount)) return;
    Warn();
    ShowPrice();
}

void ChanceRoom::ShowPrice() { Offer(_handleType, {this, &ChanceRoom::Buy}, Property->gold); }

void ChanceRoom::NpcTriggerExit() {
    if (!IsUsedUp(triggerCount)) TakeBack();
}

bool ChanceRoom::TakePrice(int prizeId) {
    // The limit is checked before Pay, so a hero who can't gain any more keeps his gold.
    if (!ItemHelper::CanRaiseLimit(prizeId)) return Complain("已经达到上限"), false;
    if (!Pay(Property->gold)) return false;
    Given(); // whoever resumes the run would begin with the first price
    ++triggerCount;
    if (_npcAnimator) _npcAnimator->SetTrigger("BuySuccess");
    // The raised price stays in Property for the next purchase: from 50 with a goldPlus of 20 he
    // asks 50, 70, 90. A standing offer still shows the old price, so it is made anew.
    Property->gold += Property->data->goldPlus;
    if (IsOffered()) ShowPrice(); // the next one costs more
    return true;
}

// Tells whether the draw was won, and lowers the caller's `chance` on a win; a loss leaves it
// alone. With 30, a draw of 29 wins and 30 loses. With a fall of 12 the chance goes 30, 18, 6 and
// then 1, since it is not let down to zero.
bool ChanceRoom::Draw(int& chance, int fall, int prizeId) const {
    constexpr float Aside = 3, Height = 0.1f;
    auto& random = RandomMananger::Instance();
    if (random.Next(100) >= chance) return false;
    chance -= fall;
    if (chance <= 0) chance = 1;
    auto item = DataLoader::Instance().GetItem(prizeId);
    auto prize = item ? DropManager::Instance().DropItemCo(item, Center(), false) : nullptr;
    // Still a win: returning false would make the caller announce a failure, and in the food room
    // cost health.
    if (!prize) return true; // told by the loader
    float x = random.Next(-Aside, Aside), z = random.Next(-Aside, Aside);
    // The parent comes first, because the position is meant relative to the room's element.
    prize->transform()->SetParent(ElementGo->transform());
    prize->transform()->SetLocalPosition({x, Height, z});
    DropManager::Instance().AddDropObject(prize);
    return true;
}

void ChanceRoom::Close() {
    TakeBack();
    if (_npcTrigger) _npcTrigger->SetEnabled(false);
}

ShieldRoom::ShieldRoom() : ChanceRoom(HandleType::ShieldUpgrade) {}

void ShieldRoom::ShieldUpgrade() {
    if (!TakePrice(ItemHelper::MoreShield)) return;
    if (!Draw(Property->esMaxPlusPct, Property->data->esMaxMinusPct, ItemHelper::MoreShield)) Complain("护盾升级失败");
    // TakePrice has already counted this purchase, so testing one less closes him a purchase later
    // than FoodBuy would.
    if (IsUsedUp(triggerCount - 1)) Close(); // he lets one more pass than he says
}

FoodRoom::FoodRoom() : ChanceRoom(HandleType::FoodBuy) {}

// recoverHp is what a failed meal costs here, not what it heals.
void FoodRoom::Warn() const {
    TipHelper::ShowTip(fmt::format("可能提高生命上限，也可能失去{}点生命", Property->data->recoverHp), {1, 1, 1, 1});
}

void FoodRoom::FoodBuy() {
    if (!TakePrice(ItemHelper::MoreHp)) return;
    auto hero = GameContext::hero;
    // Draw stands before the test for the hero, so the chance is played in either case.
    if (!Draw(Property->hpMaxPlusPct, Property->data->hpMaxMinusPct, ItemHelper::MoreHp) && hero) {
        int spare = hero->propertyMgr->UnitProperty.hp - 1; // nobody dies of it
        // With 10 hp and a recoverHp of 15 he loses 9 and keeps 1. At 1 hp nothing is lost, and
        // the message names no number.
        int lost = std::min(Property->data->recoverHp, spare);
        hero->CostHealth(lost);
        Complain(lost > 0 ? fmt::format("吃坏了肚子，生命-{}", lost) : "吃坏了肚子");
    }
    if (IsUsedUp(triggerCount)) Close();
}

} // namespace Tessar

RECORD(Tessar::WaterCooler)
