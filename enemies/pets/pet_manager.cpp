/*
 * Creates, pools and moves the hero's pets, and passes the frame updates on to them. Pets are kept
 * in one pool per id; a dismissed one stays there and is used again before another is loaded.
 * Whatever works on the present pets goes through GetPetList, which gathers the active ones from
 * all pools.
 */
#include "enemies/pets/pet_manager.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/data/pet_config.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "enemies/pets/pet_kinds.h"
#include "foundation/game_const.h"
#include "platform/assets/template.h"
#include "platform/core/log.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "units/player.h"
#include "units/walk.h"

namespace Tessar {

using platform::Vector3;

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
    // Null means that the configuration or the model couldn't be loaded; CreatePet then gives up
    // without calling spawnAction.
    if (!config || !model) return nullptr; // the loader has told
    auto pet = MakeKind(config);
    // The object has to be attached before Init, as the kinds' InitComponents look up children in
    // it.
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
        // Inserting can move the pool's storage, so the iterator is taken anew from the result.
        free = pool.insert(pool.end(), std::move(made));
    }
    platform::Ref<Pet> pet = free->get();
    pet->OnSpwan(skillId, skillIndex);
    // The place is set after OnSpwan and before spawnAction, which therefore sees the pet where it
    // belongs.
    pet->transform()->SetPosition(position);
    if (spawnAction) spawnAction(pet);
}

void PetManager::DespwanPet(platform::Ref<Pet> pet) { pet->OnDespwan(); }

static void Call(const std::vector<platform::Ref<Pet>>& pets) {
    constexpr float Reach = 1;
    if (pets.empty()) return;
    auto hero = GameContext::hero->transform()->position();
    auto places = Walk::From(hero, Reach).places; // the furthest last
    for (auto& pet : pets) {
        pet->PutAt(places.empty() ? hero : places.back());
        // Places are handed out from the furthest to the nearest, and the last one is shared. With
        // 3 places and 5 pets, the last three pets stand on the nearest. The callers make sure
        // that there is a hero.
        if (places.size() > 1) places.pop_back();
    }
}

void PetManager::CallAll() {
    if (Exists() && GameContext::hero) Call(Instance().GetPetList());
}

void PetManager::CallThroughDoor() {
    if (!Exists() || !GameContext::hero) return;
    constexpr Vector3 Middle(0, 0.5f, 0);
    auto from = GameContext::hero->transform()->position() + Middle;
    uint32_t barriers = platform::layers::GetRules().blockedBy[GameLayer::Pet];
    auto pets = Instance().GetPetList();
    std::erase_if(pets, [&](auto& pet) {
        auto way = pet->transform()->position() + Middle - from;
        // A clear way takes the pet off the list, so only those with a barrier between them and
        // the hero are called. Both ends of the ray are raised by half a unit.
        return !platform::physics::Raycast(from, way, platform::Length(way), {.layers = barriers});
    });
    Call(pets);
}

void PetManager::DoUpdate() {
    // The list is a copy, so pets may be summoned or dismissed during the loop. A newly summoned
    // one gets its first update in the next round.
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
    // The first match wins, and null means that there is none.
    for (auto& [petId, pool] : _petMap)
        for (auto& pet : pool)
            if (petId == id && pet->SkillIndex == index) return pet.get();
    return nullptr;
}

} // namespace Tessar
