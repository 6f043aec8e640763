// Buildings, and the ways down below them.

#include <algorithm>

#include "app/data/affix_config.h"
#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/game_context.h"
#include "app/holds.h"
#include "app/resource_manager.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_door.h"
#include "combat/effects/affix_helper.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/room_ctrl.h"
#include "foundation/debugger.h"
#include "foundation/timer.h"
#include "hall/hub_triggers.h"
#include "net/proto/records_generated.h"
#include "platform/animation/animator.h"
#include "platform/physics/collider.h"
#include "services/analytics_sdk.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "ui/key_view.h"
#include "ui/ui.h"
#include "ui/ui_copy.h"
#include "units/player.h"

namespace Tessar::OpenCity::Build {

using platform::Ref;
using platform::SceneObject;
using Tessar::Battle::Affix::AffixHelper;

// Null when the building has no such child; the callers tell kinds of building apart by that.
Ref<SceneObject> Build_Common::Child(const char* name) const {
    auto child = transform() ? transform()->Find(name) : nullptr;
    return child ? child->gameObject() : nullptr;
}

bool Build_Common::isBossCopyEntrance() const { return static_cast<bool>(Child("BossCopyEnter")); }

void Build_Common::Init() {
    constexpr int SafeHouseKind = 11;
    CityGridCommon::Init();
    if (auto triggers = Child("triggers")) triggers->SetActive(false);
    auto place = Child("PortalPoint");
    // A portal makes a valid dungeon entrance unless the house is of kind 11, which gets a city
    // door there instead; without a portal, the boss entrance counts.
    copyValid = (place && config->type != SafeHouseKind) || (!place && isBossCopyEntrance());
    if (place && config->type == SafeHouseKind) CityDoor::Place(transform(), place->transform()->localPosition());
}

// ---- the entrance of a dungeon

void Build_Common::GenCopyEntrance(const CopyVo& copy) {
    // Id 0 means that there is no dungeon here; a completed one stays shut.
    bool isOpen = copy.id != 0 && !copy.complete;
    // A boss entrance brings its own parts, which are shown or hidden together, and does not use
    // the portal.
    if (auto enter = Child("BossCopyEnter")) {
        for (auto* part : {"BossCopyEnter", "EntranceArrows", "Object003"})
            if (auto child = Child(part)) child->SetActive(isOpen);
        if (isOpen) OpenEntrance(enter, copy);
        return;
    }
    auto place = Child("PortalPoint");
    if (!place) return;
    place->SetActive(isOpen);
    if (!isOpen) return;
    if (auto mark = ResourceManager::Instance().Instantiate("Prefabs/Room/RoomCheckCube.prefab", place->transform())) {
        mark->transform()->SetLocalPosition({0, 0.6f, 0});
        for (auto& volume : mark->GetComponentsInChildren<platform::Collider>(true))
            volume->SetEnabled(false); // only a mark
    }
    OpenEntrance(place, copy);
}

void Build_Common::OpenEntrance(Ref<SceneObject> place, const CopyVo& copy) {
    auto entrance = place->AddComponent<EnterCityCopy>();
    entrance->buildConfig = config;
    entrance->copyConfig = copy;
    entrance->CheckAction = [] { return !CityAreaBlockManager::Instance().BattleCtrl.CurBattleArea; };
    // The handler runs later, so it holds a Ref that it can test, and a copy of the dungeon's data
    // instead of the caller's reference.
    Ref<Build_Common> self = this;
    entrance->HandleAction = [self, copy] {
        if (!self) return;
        if (self->isBossCopyEntrance()) self->RideDown(copy);
        else self->TransToCopy(copy);
    };
}

// The building sinks, and the hero with it.
void Build_Common::RideDown(const CopyVo& copy) {
    constexpr float Seconds = 1.5f;
    auto hero = GameContext::hero;
    if (!hero || !hero->EnableInput()) return;
    // Shared, so that the hold lives on in the timer's handler after this method has returned.
    auto rides = std::make_shared<Hold>(Holds::controls);
    rides->Take();
    if (auto lift = Child("Object003")) hero->transform()->SetParent(lift->transform());
    if (auto animator = gameObject()->GetComponentInChildren<platform::Animator>()) animator->Play("Down");

    Ref<Build_Common> self = this;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, Seconds, gameObject(), false);
    timer->EndHandler = [self, copy, rides] {
        // Released before the test below, so that the controls come back even if the building or
        // the hero is gone.
        rides->Release();
        if (!self || !GameContext::hero) return;
        // Off the lift before the scene changes, else he would still hang on the building.
        GameContext::hero->transform()->SetParent(nullptr);
        GameContext::hero->gameObject()->KeepAcrossScenes();
        self->TransToCopy(copy);
    };
}

namespace {

bool IsAffix(int id) {
    if (AffixHelper::GetAffixConfig(id)) return true;
    utils::Debugger::LogError("没有此词缀：{0}", id);
    return false;
}

// Each brings its reward along.
std::vector<int> WithAwards(const std::vector<int>& ids) {
    // With ids 7 and 8, where 7 brings 20 and 8 has no reward, the list is 7, 20, 8. An unknown id
    // is logged and dropped together with its reward.
    std::vector<int> affixes;
    for (int id : ids) {
        if (!IsAffix(id)) continue;
        affixes.push_back(id);
        auto award = DataLoader::Instance().GetCityAwardAffix(id);
        if (!award) utils::Debugger::LogError("没有此词缀的奖励词缀：{0}", id);
        else if (IsAffix(award->relateAffix)) affixes.push_back(award->relateAffix);
    }
    return affixes;
}

bool ChangesNothing(const AffixConfig& key, const std::vector<int>& affixes, const CopyVo& copy) {
    auto isOfBosses = [](auto& feature) {
        return feature.type == AffixFeatureType::BossDropItemCountChange ||
               feature.type == AffixFeatureType::BossDropWeaponQuality;
    };
    // Affixes about what bosses drop are no use without a boss; one such feature is enough to hold
    // the whole key back.
    if (copy.bossId < 1 && std::ranges::any_of(key.features, isOfBosses)) return true;
    // A second copy of an affix that counts once adds nothing.
    return std::ranges::count(affixes, key.id) && AffixHelper::CountsOnce(key);
}

// Those that the player has put into the panel's slots are used up, and add their affixes. He keeps one that would change
// nothing.
void UseKeys(std::vector<int>& affixes, const CopyVo& copy) {
    auto panel = UI::IsOpened(UI::Copy) ? UI::Panel<UICopy>() : nullptr;
    if (!panel) return;
    for (auto& slot : panel->KeyViews) {
        // The slot is emptied in each case, even when the key is then kept.
        auto item = std::exchange(slot->item, nullptr);
        if (!item || !item->key) continue;
        int id = item->key->affixId;
        auto affix = AffixHelper::GetAffixConfig(id);
        // The list grows as keys are used: of two equal keys whose affix counts once, the first is
        // spent and the second kept.
        if (affix && ChangesNothing(*affix, affixes, copy)) continue;
        PackCtrl::Instance().TosDiscardItem(item->oid, 1);
        if (IsAffix(id)) affixes.push_back(id);
    }
}

void TellAnalytics(const CopyVo& copy, int difficulty) {
    constexpr int LargestFight = 3, HiddenBoss = 5;
    if (difficulty <= 0) return;
    AnalyticsSdk::EnterDiffCopy(difficulty);
    auto row = DataLoader::Instance().GetCityCopy(copy.id);
    if (!row) return;
    // Types 1 to 3 count only with a boss: type 2 at difficulty 4 then sends city_fight_boss_4.
    // Type 5 sends city_hidden_boss_4 whether or not a boss is set.
    if (row->type >= 1 && row->type <= LargestFight && copy.bossId > 0)
        AnalyticsSdk::eventCustom(fmt::format("city_fight_boss_{}", difficulty), true);
    else if (row->type == HiddenBoss) AnalyticsSdk::eventCustom(fmt::format("city_hidden_boss_{}", difficulty), true);
}

} // namespace

// Gathers the affixes, first the dungeon's own with their rewards, then those of the keys, and
// makes the run from them. The move to the new battle comes last, after the room and scene
// controllers have been told.
void Build_Common::TransToCopy(const CopyVo& copy) {
    auto affixes = WithAwards(copy.affixIds);
    auto city = CityAreaBlockManager::CurrentCity();
    if (city && GameContext::hero) {
        city->position = GameContext::hero->transform()->position(); // he comes back to this door
        // The ride may have taken him below the street.
        city->position.y = 0;
    }
    int difficulty = city ? city->Difficulty : 1;
    UseKeys(affixes, copy);

    auto run = DungeonHelper::CreateCopy(config->copyStyle, copy, difficulty, affixes);
    run->gridPt = pt;
    RoomCtrl::Instance().TosUpdateCopy(*run);
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Copy);
    TellAnalytics(copy, difficulty);
    TransitionHelper::ToNewBattle(run);
}

} // namespace Tessar::OpenCity::Build
