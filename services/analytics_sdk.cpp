/*
 * Turns events of the game into named events with text attributes and hands them to the platform's
 * analytics service. Most methods go through SendOfUser, which adds the user's id, or through Send
 * alone, some with the place in the dungeon added by WithRun. The calls to the service check first
 * that there is one, so callers need not. Numbers end up either in the event's name or in its
 * attributes, and the strings here are what the service sees, so changing one starts a different
 * event.
 */
#include "services/analytics_sdk.h"

#include "app/data/affix_config.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/dungeon.h"
#include "foundation/debugger.h"
#include "units/player.h"

namespace Tessar {

using platform::outside::analytics;
using platform::outside::Attributes;

namespace {

std::string Text(int number) { return std::to_string(number); }

// Counts beyond what is told apart are all one.
int UpTo(int highest, int number) { return number >= 0 && number <= highest ? number : 0; }

// And where in the dungeon it happened, if in one.
Attributes WithRun(Attributes attributes) {
    // Outside a dungeon the attributes come back unchanged. The layer index counts from 0 and is
    // sent counting from 1: difficulty 2 on the first layer gives the level "2_1".
    if (auto& run = SceneMain::Instance().Dungeon) {
        std::string difficulty = Text(run->Difficulty());
        attributes.emplace_back("difficulty", difficulty);
        attributes.emplace_back("level", difficulty + "_" + Text(run->CurrentLayerIndex + 1));
    }
    return attributes;
}

} // namespace

void AnalyticsSdk::Init() {
    if (analytics) analytics->Start("", "");
}

void AnalyticsSdk::Send(const std::string& eventName, const Attributes& attributes) {
    if (analytics) analytics->Event(eventName, attributes);
}

// Takes its own copy of the attributes, so the id can be put in front of them without touching the
// caller's list.
void AnalyticsSdk::SendOfUser(const std::string& eventName, Attributes attributes) {
    attributes.insert(attributes.begin(), {"user_id", Text(GameContext::userId)});
    Send(eventName, attributes);
}

void AnalyticsSdk::eventCustom(const std::string& eventName, bool withUserId) {
    // A standard exception thrown while sending is logged and goes no further, so the caller
    // carries on. The other methods here let it through.
    try {
        withUserId ? SendOfUser(eventName) : Send(eventName, {});
    } catch (const std::exception& e) {
        utils::Debugger::LogException(e);
    }
}

void AnalyticsSdk::StartLevel(const std::string& level) {
    if (analytics) analytics->StartLevel(level);
}
void AnalyticsSdk::FinishLevel(const std::string& level) {
    if (analytics) analytics->FinishLevel(level);
}
void AnalyticsSdk::FailLevel(const std::string& level) {
    if (analytics) analytics->FailLevel(level);
}
void AnalyticsSdk::UserLogin(int userId) {
    if (analytics) analytics->SignIn(Text(userId));
}
// The id is ignored: the service signs out whoever is signed in.
void AnalyticsSdk::UserLogout(int) {
    if (analytics) analytics->SignOut();
}

// The number goes into the name as it is, so difficulty 3 is counted as "enter_diff_copy_3", an
// event of its own.
void AnalyticsSdk::EnterDiffCopy(int diff) { SendOfUser("enter_diff_copy_" + Text(diff)); }
void AnalyticsSdk::DieInDiff(int diff) { SendOfUser("die_diff_" + Text(diff)); }
void AnalyticsSdk::OpenEarth() { SendOfUser("open_earth"); }
// The event is spelled "part_upgrade_", unlike the method; a search by the method's name will not
// find it.
void AnalyticsSdk::PartUngrade(int diff) { SendOfUser("part_upgrade_" + Text(diff)); }
void AnalyticsSdk::ShopOpen() { SendOfUser("shop_open"); }
void AnalyticsSdk::ShopBuy() { SendOfUser("shop_buy"); }
void AnalyticsSdk::ShopBuyEx(int itemId, int priceType) {
    SendOfUser("shop_buy_ex", {{"item_id", Text(itemId)}, {"price_type", Text(priceType)}});
}
void AnalyticsSdk::ShopRefresh() { SendOfUser("shop_refresh"); }
void AnalyticsSdk::InlayPart(int diff) { SendOfUser("inlay_part_" + Text(diff)); }
void AnalyticsSdk::DropPackGoods() { SendOfUser("drop_pack_goods"); }
void AnalyticsSdk::PackFull() { SendOfUser("pack_full"); }
void AnalyticsSdk::ReplaceWeapon() { SendOfUser("replace_weapon"); }
void AnalyticsSdk::Advertisement() { SendOfUser("advertisement"); }
void AnalyticsSdk::SkipNovice() { SendOfUser("skip_novice"); }
void AnalyticsSdk::ContinueNovice() { SendOfUser("continue_novice"); }
// The number is bounded to keep the set of event names small. A sixth revival gives
// "gold_relive_6", but a seventh gives "gold_relive_0", the same as 0 or a negative number, not
// the highest one.
void AnalyticsSdk::GoldRelive(int times) { SendOfUser("gold_relive_" + Text(UpTo(6, times))); }
void AnalyticsSdk::FreeRelive(int times) { SendOfUser("free_relive_" + Text(UpTo(6, times))); }
void AnalyticsSdk::DiamondRelive(int times) { SendOfUser("diamond_relive_" + Text(UpTo(6, times))); }
void AnalyticsSdk::BuyTrainCount() { SendOfUser("buy_train_count"); }
void AnalyticsSdk::BuyBossTrainCount() { SendOfUser("buy_boss_train_count"); }
// The three entrances differ in their highest number: 6 here, 7 for boss training and 8 for the
// city. A higher difficulty is counted under 0 until its bound is raised.
void AnalyticsSdk::EnterTraining(int diff) { SendOfUser("enter_training_" + Text(UpTo(6, diff))); }
void AnalyticsSdk::EnterBossTrain(int diff) { SendOfUser("enter_bosstrain_" + Text(UpTo(7, diff))); }
void AnalyticsSdk::EnterCity(int diff) { SendOfUser("enter_city_" + Text(UpTo(8, diff))); }
void AnalyticsSdk::PlayTimeline(int index) { SendOfUser("play_timeline_" + Text(index)); }
void AnalyticsSdk::BegintToGuide(int index) { SendOfUser("beginToGuide_" + Text(index)); }
void AnalyticsSdk::FinishGuideStep(int index) { SendOfUser("finishGuideStep_" + Text(index)); }
// The difficulty is part of the name while the boss is an attribute, so bosses can be compared
// within one event.
void AnalyticsSdk::EnterCityFinalBoss(int diff, int bossId) {
    SendOfUser("enter_city_final_boss_" + Text(diff), {{"boss_id", Text(bossId)}});
}
void AnalyticsSdk::KillBoss(int diff, int bossId) {
    SendOfUser("kill_boss_in_city_" + Text(diff), {{"boss_id", Text(bossId)}});
}
void AnalyticsSdk::KillByBoss(int diff, int bossId) {
    SendOfUser("kill_by_boss_in_city_" + Text(diff), {{"boss_id", Text(bossId)}});
}
void AnalyticsSdk::EnterNewCity(int cityId) { SendOfUser("enter_new_city", {{"city_id", Text(cityId)}}); }

void AnalyticsSdk::PlayerDead() {
    Attributes attributes = WithRun({});
    // WithRun adds just the difficulty and the level, so the run is asked again for its revivals.
    // Outside a run the event goes out without attributes.
    if (auto& run = SceneMain::Instance().Dungeon) attributes.emplace_back("reliveTimes", Text(run->reliveTimes));
    Send("player_dead", attributes);
}
void AnalyticsSdk::MonsterDead(int monsterId) { Send("monster_dead", WithRun({{"monsterId", Text(monsterId)}})); }
void AnalyticsSdk::RoleSkill() { Send("role_skill", WithRun({})); }
void AnalyticsSdk::SwitchWeapon(int weaponId, int oldWeaponId) {
    Send("switch_weapon", WithRun({{"weaponId", Text(weaponId)}, {"oldWeaponId", Text(oldWeaponId)}}));
}
void AnalyticsSdk::CompleteLevel() {
    Attributes left;
    // Without a hero or his properties the event is still sent, just without what he had left.
    if (GameContext::hero && GameContext::hero->propertyMgr) {
        auto& property = GameContext::hero->propertyMgr->UnitProperty;
        left = {{"left_hp", Text(property.hp)}, {"left_ep", Text(property.ep)}};
    }
    Send("complete_level", WithRun(left));
}

void AnalyticsSdk::GiveUpPart(const std::string& partSelect) {
    int count = 0;
    std::string ids;
    // With no hero or no weapon in hand the event still goes out, with a count of 0 and no ids.
    if (auto weapon = GameContext::hero ? GameContext::hero->WeaponCtrl->GetCurWeapon() : nullptr)
        for (auto& part : weapon->InLayParts) {
            // Empty places and parts without a table row are skipped in both the count and the
            // ids, so the two agree. Parts 12 and 30 give a count of 2 and "12_30_", with the
            // underscore at the end too.
            if (!part || !part->CfgData) continue;
            ++count;
            ids += Text(part->CfgData->id) + "_";
        }
    Send("giveup_part", {{"curPartsCount", Text(count)}, {"curParts", ids}, {"selectParts", partSelect}});
}
void AnalyticsSdk::GetWeapon(int weaponId) { Send("get_weapon", {{"weaponId", Text(weaponId)}}); }
void AnalyticsSdk::EquipWeapon(int weaponId) { Send("equip_weapon", {{"weaponId", Text(weaponId)}}); }
// Carries the part's id as an attribute, whereas InlayPart puts a difficulty into its event's
// name.
void AnalyticsSdk::InstallPart(int partId) { Send("install_part", {{"partId", Text(partId)}}); }
void AnalyticsSdk::ReplacePart(int partId, int oldPartId) {
    Send("replace_part", {{"partId", Text(partId)}, {"oldPartId", Text(oldPartId)}});
}
// The key is "itemId" here but "item_id" in ShopBuyEx, so the two are separate attributes to the
// service.
void AnalyticsSdk::StallBuy(int itemId) { Send("stall_buy", {{"itemId", Text(itemId)}}); }

} // namespace Tessar
