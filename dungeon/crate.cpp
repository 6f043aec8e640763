/*
 * Opens a crate when the hero comes near and spills its reward when the opening animation fires
 * its trigger event. OnFrame watches the distance and calls OpenCrate, which starts the animation;
 * the event bound in OnCreate then runs CreateInsertItem, which picks the drop by scene, kind of
 * run and crateType. hasOpened is set as soon as the opening starts, so the frames before the
 * reward don't start it again, and ResetCrate clears it for another use. Init looks up the
 * animator, the item place and the glow, and a step whose part is missing is skipped or falls
 * back.
 */
#include "dungeon/crate.h"

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/game_context.h"
#include "app/scene_helper.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon_helper.h"
#include "foundation/debugger.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "guide/guide_manager.h"
#include "platform/animation/animator.h"
#include "services/item_vo.h"
#include "units/player.h"

namespace Tessar {

using utils::Debugger;

namespace {

// The tutorial's crate has a weapon with two parts, and more parts to try.
void DropLesson(platform::Vector3 place) {
    constexpr int Part = 2001, OtherPart = 2049, MoreParts = 4;
    auto& data = DataLoader::Instance();
    auto& drops = DropManager::Instance();
    auto make = [&](int id, int cell) {
        auto item = std::make_shared<ItemVo>();
        item->Init(data.GetItem(id));
        item->cellId = cell;
        return item;
    };
    auto weapon = make(GameConst::GuideDefaultWeaponId, 0);
    if (weapon->weapon) {
        auto& parts = weapon->weapon->parts;
        // Both slots are written below, so there must be at least two. A weapon with three keeps
        // its third, and one with none grows to two.
        parts.resize(std::max<size_t>(parts.size(), 2));
        parts[0] = make(Part, 0);
        parts[1] = make(OtherPart, 1);
    }
    drops.AddDropObject(drops.DropItemCo(weapon, place, true));
    // Each pass makes a new ItemVo, so the four dropped parts are separate items.
    for (int i = 0; i < MoreParts; ++i) drops.AddDropObject(drops.DropItemCo(make(Part, 0), place, true));
}

// What the Drop table calls a crate of this type.
int CodeOf(CrateType type) {
    // These codes don't follow the enum's order: WEAPON is 0 there but 1 here, so a cast can't
    // replace the switch. SpecifyDrop also ends at 3, but TrainingDrop finds its row by DropId, so
    // that code matters only for CHALLENGE.
    switch (type) {
    case CrateType::SUPPLY: return 0;
    case CrateType::WEAPON: return 1;
    case CrateType::DRUG: return 2;
    case CrateType::SpecifyDrop:
    case CrateType::CHALLENGE: break;
    }
    return 3;
}

} // namespace

void Crate::OnCreate() {
    gameObject()->AddComponent<EngineNative::AnimationEventWrapper>()->AnimationTriggerAction = {
        this, &Crate::CreateInsertItem};
}

void Crate::Init() {
    animator = gameObject()->GetComponent<platform::Animator>();
    itemPos = transform()->Find("ItemPos");
    auto effect = transform()->Find("crate01_fx");
    _effect = effect ? effect->gameObject() : nullptr;
}

platform::Vector3 Crate::ItemPlace() const { return itemPos ? itemPos->position() : transform()->position(); }

// DropId isn't touched here, so a reused crate keeps its old one until somebody sets it.
void Crate::ResetCrate(Tessar::CrateType type) {
    if (_effect) _effect->SetActive(true);
    gameObject()->SetActive(true);
    if (animator) animator->Play("idle");
    hasOpened = false;
    crateType = type;
}

void Crate::OnFrame() {
    constexpr float Reach = 5;
    auto hero = GameContext::hero ? GameContext::hero->transform() : nullptr;
    // A distance of exactly 5 already opens it. Without a hero the crate just waits.
    if (!hasOpened && hero && platform::Distance(hero->position(), transform()->position()) <= Reach) OpenCrate();
}

void Crate::OpenCrate() {
    hasOpened = true;
    if (auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigEnv>(AudioType::EnvCfg))
        AudioManager::Instance().PlaySE(sounds->OpenBoxClip, false);
    if (animator) animator->Play("open");
}

void Crate::StandOpen() {
    // Keeps OnFrame from opening the crate again when the hero comes by.
    hasOpened = true;
    if (_effect) _effect->SetActive(false);
    if (animator) animator->Play("open", 0, 1);
}

void Crate::CreateInsertItem() {
    if (_effect) _effect->SetActive(false);
    // Told before anything is dropped, so a listener can still change DropId or crateType for the
    // drop below.
    if (Opened) Opened();
    // The lesson doesn't end the method; the choice below is made as well.
    if (GameContext::curScene == SceneType::Guide &&
        !GuideManager::Instance().GetGuideStepState(GuideStep::ToOpenWorld))
        DropLesson(transform()->position());
    // Training looks at every type by itself. Elsewhere only SUPPLY and DRUG use DropId, while
    // WEAPON, SpecifyDrop and CHALLENGE go by the city's level.
    if (SceneHelper::IsTraining()) TrainingDrop();
    else if (crateType == CrateType::SUPPLY || crateType == CrateType::DRUG) CityRoomCrateDrop();
    else CitySpecifyDrop();
}

void Crate::TrainingDrop() {
    auto& data = DataLoader::Instance();
    bool specified = crateType == CrateType::SpecifyDrop;
    int code = CodeOf(crateType);
    auto row = specified ? data.GetDrop(DropId) : data.GetDropByTypeAndId(DropType::Crate, code);
    if (!row && specified) return Debugger::LogError("掉落配置id {0} 不存在", DropId);
    if (!row) return Debugger::LogError("宝箱掉落 {0} 未配置", code);
    Debugger::Log("掉落{0}", row->id);

    DropExtraParam extra;
    extra.fixedPosOffset = true;
    extra.ignoreGoldDropRate = extra.ignoreEnergyDropRate = extra.ignoreItemDropRate = true;
    extra.ignoreItems = DropManager::HeroWeapons();
    // SUPPLY and DRUG take the row's fixed copyGroup. For the other types TakeLevel supplies the
    // group, and it works on extra, so it has to run before extra is passed on.
    bool ofLevel = specified || crateType == CrateType::WEAPON || crateType == CrateType::CHALLENGE;
    int group = ofLevel ? extra.TakeLevel(*row) : row->copyGroup;
    constexpr int LessonGroup = 9999;
    // Overrides the group just chosen, but only for a crate with a specified drop in a teaching
    // room.
    if (specified && RoomHelper::IsTeaching()) group = LessonGroup;
    DropManager::Instance().GeneralDrop(*row, {}, ItemPlace(), group, row->copyGoodsCount, extra);
}

void Crate::CityRoomCrateDrop() {
    auto row = DataLoader::Instance().GetOpenWorldRoomCrateDrop(DropId);
    if (!row) return Debugger::LogError("OpenWorldRoomCrateDrop不存在：{0}", DropId);
    auto& drops = DropManager::Instance();
    // A DRUG crate is done with its group of goods; what follows, gold and energy, is for SUPPLY
    // alone.
    if (crateType == CrateType::DRUG)
        return drops.DropByGroup(row->dropGroup, row->dropGoodsCount, ItemPlace(), {}, false);
    DropExtraParam extra;
    extra.ignoreGoldDropRate = extra.ignoreEnergyDropRate = extra.ignoreItemDropRate = true;
    drops.DropGold(DropType::Monster, 100, row->goldRange, ItemPlace(), extra);
    drops.DropEnergy(DropType::Monster, 100, row->energyRange, ItemPlace(), extra);
}

void Crate::CitySpecifyDrop() {
    auto level = DifficultyHelper::GetCurCityLevelDifficultyCo();
    // Both ends of the level range are read below, so a list with fewer than two entries drops
    // nothing.
    if (!level || level->crateDropLeverls.size() < 2) return;
    DropExtraParam extra;
    extra.fixedPosOffset = true;
    auto& levels = level->crateDropLeverls;
    DropManager::Instance().DropWorldItemByLevel(level->difficulty, levels[0], levels[1], 1, 1, ItemPlace(), extra, 0);
}

} // namespace Tessar

RECORD(Tessar::Crate)
