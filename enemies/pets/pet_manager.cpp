#include "enemies/pets/pet_manager.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/data/pet_config.h"
#include "app/effect_manager.h"
#include "app/resource_manager.h"
#include "enemies/pets/pet_kinds.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"

namespace Tessar {

namespace {

platform::Own<Pet> MakeKind(const std::shared_ptr<const PetConfig>& config) {
    switch (config->petType) {
    case PetType::Normal: return platform::Make<PetNormal>(config);
    case PetType::Crystal: return platform::Make<PetCrystal>(config);
    case PetType::Bomber: return platform::Make<PetBomber>(config);
    case PetType::Coil: return platform::Make<PetLightning>(config);
    case PetType::Tank: return platform::Make<PetTank>(config);
    case PetType::WZT: return platform::Make<PetWZT>(config);
    }
    return nullptr;
}

platform::Own<Pet> Make(int id, platform::Ref<platform::Transform> root) {
    auto& resources = ResourceManager::Instance();
    auto config = resources.SyncLoad<PetConfig>(fmt::format("Prefabs/Config/Pet/{}.asset", id), 0, true);
    auto model = resources.SyncLoad<platform::Template>(fmt::format("Prefabs/Pet/{}.prefab", id), 0, true);
    if (!config || !model) return nullptr; // the loader has told
    auto pet = MakeKind(config);
    pet->SetGameObject(model->Instantiate(root));
    pet->Init(Unit::TYPE_PET);
    return pet;
}

} // namespace

PetManager::PetManager() {
    auto root = platform::SceneObject::Create("PetRoot");
    root->KeepAcrossScenes();
    _petRoot = root->transform();
}
PetManager::~PetManager() = default;

void PetManager::CreatePet(int id, int skillId, int skillIndex, platform::Vector3 position,
                           platform::Delegate<void(platform::Ref<Pet>)> spawnAction) {
    EffectManager::Instance().SpwanEffect(8001, 2, position, nullptr);
    if (!_petMap.Find(id)) _petMap.Set(id, {});
    auto& pool = *_petMap.Find(id);
    auto free = std::ranges::find_if(pool, [](auto& pet) { return !pet->IsActive; });
    if (free == pool.end()) {
        auto made = Make(id, _petRoot);
        if (!made) return;
        free = pool.insert(pool.end(), std::move(made));
    }
    platform::Ref<Pet> pet = free->get();
    pet->OnSpwan(skillId, skillIndex);
    pet->transform()->SetPosition(position);
    if (spawnAction) spawnAction(pet);
}

void PetManager::DespwanPet(platform::Ref<Pet> pet) { pet->OnDespwan(); }

void PetManager::DoUpdate() {
    for (auto& pet : GetPetList()) platform::Guarded("pet", [&] { pet->DoUpdate(); });
}

void PetManager::DoFixUpdate() {
    for (auto& pet : GetPetList()) platform::Guarded("pet's movement", [&] { pet->DoFixedUpdate(); });
}

std::vector<platform::Ref<Pet>> PetManager::GetPetList() const {
    std::vector<platform::Ref<Pet>> active;
    for (auto& [id, pool] : _petMap)
        for (auto& pet : pool)
            if (pet->IsActive) active.emplace_back(pet.get());
    return active;
}

platform::Ref<Pet> PetManager::GetPetByIndex(int id, int index) const {
    for (auto& [petId, pool] : _petMap)
        for (auto& pet : pool)
            if (petId == id && pet->SkillIndex == index) return pet.get();
    return nullptr;
}

} // namespace Tessar
