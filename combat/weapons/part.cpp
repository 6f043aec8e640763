/*
 * Builds weapon parts from configuration and switches the affix a part carries on and off.
 * CreatePart joins the part's asset with its item row, and Init makes the affix from that; it is
 * entered in OnActive, once the part has an owner, and left in OnDisactive. Fits tells beforehand
 * whether a part is of use to a weapon.
 */
#include "combat/weapons/part.h"

#include "app/data/affix_config.h"
#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/weapon_data.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "combat/effects/affix.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/buff.h"
#include "combat/weapons/weapon_base.h"
#include "dungeon/dungeon.h"
#include "foundation/debugger.h"
#include "services/item_helper.h"
#include "units/player.h"

namespace Tessar {

Part::Part() = default;
Part::~Part() = default;

platform::Ref<Battle::Affix::Affix> Part::Affix() const { return affix_.get(); }

void Part::Init() {
    // Dropped first, so that a part whose configuration has no affix ends up without one.
    affix_.reset();
    if (!CfgData->AffixConfig) return;
    affix_ = platform::Make<Battle::Affix::Affix>();
    affix_->config = CfgData->AffixConfig;
    affix_->level = CfgData->level;
    affix_->source = this;
}

void Part::OnActive() {
    if (!affix_) return;
    affix_->target = Owner->owner;
    // Starts from the configured level again, since the dungeon's change is added on top: 2 with a
    // change of 1 gives 3, however often the part is switched on.
    affix_->level = CfgData->level;
    if (auto& dungeon = SceneMain::Instance().Dungeon)
        affix_->level +=
            Battle::Affix::AffixHelper::GetFeatureIntValue(dungeon->affixConfigs, AffixFeatureType::PartLevelChange);
    affix_->OnEnter();
}

void Part::OnDisactive() {
    if (Owner && Owner->owner) Owner->owner->buffMgr->RemoveBuffBySource(this);
    if (affix_) affix_->OnExit();
}

std::shared_ptr<const PartConfig> PartHelper::GetPartConfig(int partId) {
    auto path = fmt::format("Prefabs/Config/Part/{}.asset", partId);
    auto config = ResourceManager::Instance().SyncLoad<PartConfig>(path, 0, true);
    if (!config) utils::Debugger::LogError("{0}资源不存在", path);
    return config;
}

platform::Own<Part> PartHelper::CreatePart(int partId) {
    auto config = GetPartConfig(partId);
    auto item = config ? DataLoader::Instance().GetItem(partId) : nullptr;
    if (!item) return nullptr;
    auto part = platform::Make<Part>();
    // The loaded configuration is shared and const, so name and icon go into a copy. Init reads
    // CfgData and must come after it.
    auto named = std::make_shared<PartConfig>(*config);
    named->name = item->name;
    named->icon = platform::AssetRef<platform::Sprite>(item->icon);
    part->CfgData = named;
    part->Init();
    return part;
}

// Fits passes the affix type on as a plain int, so ItemHelper's number has to match the enum.
static_assert(static_cast<int>(Battle::Affix::AffixType::PetProtect) == ItemHelper::PetProtect);

bool PartHelper::Fits(int partId, int weaponId) {
    using enum Battle::Affix::AffixType;
    auto weapon =
        ResourceManager::Instance().SyncLoad<WeaponData>(fmt::format("Prefabs/Config/Weapon/{}.asset", weaponId));
    auto part = GetPartConfig(partId);
    // What can't be judged is let through: a weapon or part without configuration, or a part
    // without an affix.
    if (!weapon || !part || !part->AffixConfig) return true;
    auto kind = part->AffixConfig->type;
    if (weapon->weaponType == WeaponStyle::SUMMON) return ItemHelper::WorksOnPets(static_cast<int>(kind));
    if (weapon->weaponType != WeaponStyle::SWORD) return true;
    switch (kind) {
    // clang-format off
    case Fire: case Ice: case Poison: case Lightning: case ElementEasyHurt: case Reflect: case Scatter: case Through:
        return false;
    default: return true;
    }
    // clang-format on
}

} // namespace Tessar
