/*
 * Puts drops into the scene, brings them to the hero and hands over what they hold. Items belong
 * to _drops, while dropObjects and _pickingUpObjs only refer to them: AddDropObject makes one
 * takeable, CheckNearDrop moves it to the flying list once the hero is near and has room, and
 * CheckPickingUpObjs carries it to him and calls PickUp. Coins and crystals are reused from
 * flyItemMap and report through touchCallback, which DropGoldCoin and DropEnergy bind to
 * FlyOnTouch. OnFrame drives both kinds and does nothing without a hero.
 */
#include "dungeon/drop_manager.h"

#include <cmath>

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "combat/effects/buff.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/position_util.h"
#include "foundation/color_util.h"
#include "foundation/debugger.h"
#include "foundation/shader_util.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/render/renderer.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "units/player.h"
#include "units/wrapper_engine_object.h"

namespace Tessar {

using platform::Ref;
using platform::Vector3;
namespace random = platform::random;

namespace {

constexpr float OverGround = 0.1f;

const char* TemplateOf(FlyItemType type) {
    switch (type) {
    case FlyItemType::Energy: return "Prefabs/Effect/BlueCrystal.prefab";
    case FlyItemType::Gold: return "Prefabs/Effect/GoldCoin.prefab";
    case FlyItemType::TzCoin: return "Prefabs/Effect/drop_out/tzCoin.prefab";
    case FlyItemType::YzCoin: return "Prefabs/Effect/drop_out/yzCoin.prefab";
    }
    return "";
}

// The sign on the ground below weapons and parts.
void ShowIcon(platform::SceneObject& wrapper, const ItemCo& item) {
    auto icon = wrapper.transform()->Find("DropIcon");
    auto renderer = icon ? icon->gameObject()->GetComponent<platform::Renderer>() : nullptr;
    if (!renderer) return;
    bool shown = (item.gType == ItemType::Weapon || item.gType == ItemType::Part) && !item.dropTexture.empty();
    // Set both ways, so that it doesn't matter whether the prefab has the sign on or off.
    renderer->SetEnabled(shown);
    if (!shown) return;
    auto material = renderer->material();
    material->SetColor(ShaderUtil::ColorId, ColorUtil::GetLevelColor(item.quality));
    material->SetTexture(ShaderUtil::ICON, ResourceManager::Instance().SyncLoad<platform::Sprite>(item.dropTexture));
    if (item.gType != ItemType::Part) return;
    material->SetTextureOffset(ShaderUtil::ICON, {-0.12f, -0.2f});
    material->SetTextureScale(ShaderUtil::ICON, {1.2f, 1.4f});
}

// On the ground a weapon does nothing but shine, unless it is a pet's.
void LayDown(const DropObject& drop, const ItemCo& item, bool petsLive) {
    // The model must be in the wrapper by now, so this runs after MakeDrop. Without a wrapper
    // script or a model nothing is changed.
    auto model = drop.WrapperScript ? drop.WrapperScript->managedObj() : nullptr;
    if (!model) return;
    // The table counts in thousandths: a dropScale of 1500 gives 1.5.
    model->transform()->SetLocalScale(Vector3(static_cast<float>(item.dropScale) / 1000));
    auto weapon = item.gType == ItemType::Weapon ? model->GetComponent<WeaponBase>() : nullptr;
    if (!weapon) return;
    // Only the drop of an existing ItemVo looks for a pet here. Its weapon then stays enabled and
    // gets no grade effect.
    auto row = petsLive ? DataLoader::Instance().GetWeapon(item.pType) : nullptr;
    if (row && row->petId > 0) return;
    weapon->SetEnabled(false);
    weapon->ShowGradeEffect(true);
}

// The hero's place at the height of the drop.
Vector3 HeroBeside(Vector3 drop) {
    // With the drop's own height in it, distance and flight are level: a hero standing 3 units
    // above a drop counts as right beside it.
    auto hero = GameContext::hero->transform()->position();
    return {hero.x, drop.y, hero.z};
}

// What is only shown needs no room in his pack.
bool Fits(const DropObject& drop) { return drop.isEffectItem || ItemHelper::HasRoomFor(drop.itemData); }

} // namespace

// ---- items

DropManager::Drop DropManager::MakeDrop(std::shared_ptr<const ItemCo> itemCo, Vector3 dropPos, bool randomPosOffset) {
    auto& resources = ResourceManager::Instance();
    auto wrapper = resources.Instantiate("Prefabs/Effect/WrapperMoveScale.prefab", transform());
    if (!wrapper) wrapper = platform::SceneObject::Create("Drop", transform()); // it can be taken all the same
    ShowIcon(*wrapper, *itemCo);
    auto drop = platform::Make<DropObject>(wrapper);
    auto model = itemCo->prefab.empty() ? nullptr : resources.Instantiate("Prefabs/" + itemCo->prefab);
    if (model) {
        model->SetActive(true);
        // Without the script the model hangs directly below the wrapper. LayDown doesn't find it
        // there, so it keeps its own scale.
        if (drop->WrapperScript) drop->WrapperScript->SetManagedObj(model);
        else model->transform()->SetParent(wrapper->transform(), false);
    }
    // The lift is added after the random shift, so it comes on top of the height that the new
    // place has.
    if (randomPosOffset) dropPos = utils::PositionUtil::GetRandomNearPos(dropPos);
    wrapper->transform()->SetPosition(dropPos + Vector3(0, OverGround, 0));
    // This list owns the drop and the caller gets a reference. Until AddDropObject is called with
    // it, the hero can't take it, and neither ClearAll nor MoveDropObjectPosition reaches it.
    _drops.push_back(std::move(drop));
    return _drops.back().get();
}

DropManager::Drop DropManager::DropItemCo(std::shared_ptr<const ItemCo> itemCo, Vector3 pos, bool randomPosOffset) {
    if (!itemCo) return nullptr;
    auto drop = MakeDrop(itemCo, pos, randomPosOffset);
    drop->SetItemData(itemCo);
    LayDown(*drop, *itemCo, false);
    return drop;
}

DropManager::Drop DropManager::DropItemCo(std::shared_ptr<ItemVo> itemVo, Vector3 pos, bool randomPosOffset) {
    // The ItemVo must not be null. Its row only decides the looks; the drop keeps the very object
    // passed in, so what is special about this item isn't lost.
    auto row = DataLoader::Instance().GetItem(itemVo->itemId);
    if (!row) {
        utils::Debugger::LogError("Item {0} 未配置", itemVo->itemId);
        return nullptr;
    }
    auto drop = MakeDrop(row, pos, randomPosOffset);
    drop->SetItemVo(std::move(itemVo));
    LayDown(*drop, *row, true);
    return drop;
}

std::vector<int> DropManager::HeroWeapons() {
    return GameContext::hero ? GameContext::hero->WeaponCtrl->GetWeaponIds() : std::vector<int>();
}

void DropManager::AddDropObject(Drop dropObj) {
    // Ignores null, so the result of DropItemCo can be passed on unchecked, and ignores a drop
    // that is already listed, which would otherwise be sent flying twice.
    if (dropObj && std::ranges::find(dropObjects, dropObj) == dropObjects.end()) dropObjects.push_back(dropObj);
}

// ---- coins and crystals

void DropManager::DropFlyingItem(FlyItemType itemType, int itemValue, int stackNumber, Vector3 dropPos,
                                 bool randomPosOffset, platform::Delegate<void(Ref<FlyingItem>)> touchCallback,
                                 std::vector<Ref<FlyingItem>>* flyingItems) {
    constexpr float Scatter = 1;
    // At least 1, or the loop below would never count down to its end.
    stackNumber = std::max(stackNumber, 1);
    // A value of 25 in stacks of 10 gives items worth 10, 10 and 5. Without an item the share is
    // still counted off, so a missing prefab can't keep the loop running. A value of 0 or less
    // drops nothing.
    for (int left = itemValue; left > 0; left -= stackNumber) {
        auto item = GetFlyingItem(itemType);
        if (!item) continue;
        // Set anew each time, since a reused item may still hold the callback of its last use.
        item->touchCallback = touchCallback;
        Vector3 place = dropPos + Vector3(0, OverGround, 0);
        if (randomPosOffset) place += Vector3{random::Range(-Scatter, Scatter), 0, random::Range(-Scatter, Scatter)};
        item->Start(std::min(left, stackNumber), place);
        if (flyingItems) flyingItems->push_back(item);
    }
}

void DropManager::DropGoldCoin(int goldValue, Vector3 dropPos, bool randomPosOffset, int stackNumber) {
    if (stackNumber <= 0) stackNumber = GameContext::game->config.GoldStackNumber;
    DropFlyingItem(FlyItemType::Gold, goldValue, stackNumber, dropPos, randomPosOffset,
                   {this, &DropManager::FlyOnTouch});
}

void DropManager::DropEnergy(int energyValue, Vector3 dropPos, bool randomPosOffset, int stackNumber) {
    if (stackNumber <= 0) stackNumber = GameContext::game->config.EnergyStackNumber;
    DropFlyingItem(FlyItemType::Energy, energyValue, stackNumber, dropPos, randomPosOffset,
                   {this, &DropManager::FlyOnTouch});
}

Ref<FlyingItem> DropManager::GetFlyingItem(FlyItemType itemType) {
    auto& items = flyItemMap[static_cast<size_t>(itemType)];
    // An idle item isn't marked as taken here, so the caller has to start it before asking for the
    // next one, or it may get the same one again.
    for (auto& item : items)
        if (!item->BIsAwake) return item.get();
    auto body = ResourceManager::Instance().Instantiate(TemplateOf(itemType), transform());
    if (!body) {
        utils::Debugger::LogError("No prefab for type:{0}", itemType);
        return nullptr;
    }
    auto item = platform::Make<FlyingItem>(itemType);
    item->SetGameObject(body);
    items.push_back(std::move(item));
    return items.back().get();
}

void DropManager::FlyOnTouch(Ref<FlyingItem> item) {
    // The sounds are optional: without their configuration the hero still gets the energy or gold.
    auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigItem>(AudioType::ItemCfg);
    // The two other coin types do nothing here; whoever drops them passes a callback of his own to
    // DropFlyingItem.
    if (item->ItemType == FlyItemType::Energy) {
        if (sounds) AudioManager::Instance().PlaySE(sounds->GetEgClip, false);
        if (GameContext::hero) GameContext::hero->RecoverEp(item->itemNum);
    } else if (item->ItemType == FlyItemType::Gold) {
        if (sounds) AudioManager::Instance().PlaySE(sounds->GetCoinClip, false);
        auto& pack = PackageMgr::Instance();
        // In network mode only the gain is sent, say 10. Otherwise the new total is written, so 10
        // on top of 200 sets 210.
        if (GameContext::game->config.networkMode) PackCtrl::Instance().TosGetGold(item->itemNum);
        else pack.SetPurse({.gold = pack.gold + item->itemNum});
    }
}

// ---- each frame

void DropManager::OnFrame() {
    if (!GameContext::hero || !GameContext::hero->transform()) return;
    for (auto& items : flyItemMap)
        for (size_t i = 0; i < items.size(); ++i) // what is taken may drop more, or clear all
            if (items[i]->BIsAwake && items[i]->gameObject() && items[i]->gameObject()->activeInHierarchy())
                items[i]->DoUpdate();
    // Near drops are sorted out first, so one that comes into reach already makes its first step
    // in this frame.
    CheckNearDrop();
    CheckPickingUpObjs();
    // Drops are freed only here, after the loops, so none is destroyed while its own PickUp is
    // still running. References to it may stand in the lists until then, which is why the loops
    // also ask for the body.
    std::erase_if(_drops, [](auto& drop) { return !drop->gameObject(); });
}

void DropManager::CheckNearDrop() {
    constexpr float Reach = 4;
    // The pack may have filled up while a drop was flying. It then stops where it is and can be
    // taken again later. Going backwards keeps the indexes still to come valid after an erase.
    for (size_t i = _pickingUpObjs.size(); i-- > 0;) {
        auto drop = _pickingUpObjs[i];
        if (drop && Fits(*drop)) continue;
        _pickingUpObjs.erase(_pickingUpObjs.begin() + i);
        AddDropObject(drop);
    }
    // The buff widens the reach in units: with a value of 2 the hero draws drops from less than 6
    // units away.
    float radius = Reach + GameContext::hero->buffMgr->GetFloatValueByType(Buff::BuffType::ST_PickUpRg);
    for (size_t i = dropObjects.size(); i-- > 0;) {
        auto drop = dropObjects[i];
        bool gone = !drop || !drop->gameObject();
        if (!gone) {
            auto place = drop->transform()->position();
            bool near = drop->isEffectItem || platform::Distance(place, HeroBeside(place)) < radius;
            // Such a drop stays listed and is tried again in the next frame. Those that get past
            // this line leave the list, either to fly or because they are gone.
            if (!near || !Fits(*drop)) continue;
            _pickingUpObjs.push_back(drop);
        }
        dropObjects.erase(dropObjects.begin() + i);
    }
}

void DropManager::CheckPickingUpObjs() {
    // The way for this frame: at a speed of 10 and a frame of 0.02 seconds it is 0.2 units.
    float step = flySpeed * platform::time::Delta();
    for (size_t i = _pickingUpObjs.size(); i-- > 0;) {
        if (i >= _pickingUpObjs.size()) continue; // taking one has cleared others
        auto drop = _pickingUpObjs[i];
        bool gone = !drop || !drop->gameObject();
        auto place = gone ? Vector3(0) : drop->transform()->position();
        Vector3 way = gone ? Vector3(0) : HeroBeside(place) - place;
        // A drop within one step counts as arrived, so it can't shoot past the hero, and a way of
        // length 0 is never normalized.
        if (!gone && platform::Length(way) > step) {
            drop->transform()->SetPosition(place + platform::Normalize(way) * step);
            continue;
        }
        // Leaves the list before PickUp, which may put the drop back into dropObjects or clear the
        // lists; an erase afterwards could hit another entry.
        _pickingUpObjs.erase(_pickingUpObjs.begin() + i);
        if (!gone) drop->PickUp();
    }
}

// ---- all of them

void DropManager::ClearAll() {
    // Unlike the drops below, the coins are owned by these lists, so clearing frees them, idle
    // ones included. The drops lose only their bodies here, and OnFrame frees the objects later.
    for (auto& items : flyItemMap) {
        for (auto& item : items)
            if (item->gameObject()) item->gameObject()->Destroy();
        items.clear();
    }
    for (auto* list : {&dropObjects, &_pickingUpObjs}) {
        for (auto& drop : *list)
            if (drop) drop->Dispose();
        list->clear();
    }
}

void DropManager::MoveDropObjectPosition(Vector3 offset) {
    // Shifts everything by the same offset, flying drops too, so that their places relative to
    // each other stay the same. What has no transform is passed over.
    auto move = [&](EngineNative::EngineObject& object) {
        if (object.transform()) object.transform()->SetPosition(object.transform()->position() + offset);
    };
    for (auto& items : flyItemMap)
        for (auto& item : items) move(*item);
    for (auto* list : {&dropObjects, &_pickingUpObjs})
        for (auto& drop : *list)
            if (drop) move(*drop);
}

} // namespace Tessar

RECORD(Tessar::DropManager)
