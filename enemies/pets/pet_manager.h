#pragma once

#include <vector>

#include "foundation/ordered_map.h"
#include "foundation/singleton.h"
#include "platform/core/delegate.h"
#include "platform/scene/object.h"

namespace Tessar {

class Pet;

// Owner of all pets.
class PetManager : public Singleton<PetManager> {
public:
    PetManager();
    ~PetManager() override;

    // `spawnAction` may be null.
    void CreatePet(int id, int skillId, int skillIndex, platform::Vector3 position,
                   platform::Delegate<void(platform::Ref<Pet>)> spawnAction);
    void DespwanPet(platform::Ref<Pet> pet);
    // They come to the hero's side at once: all, when he appears somewhere, or those on the other side of a door that
    // has just been shut.
    static void CallAll();
    static void CallThroughDoor();
    std::vector<platform::Ref<Pet>> GetPetList() const;        // the summoned ones
    platform::Ref<Pet> GetPetByIndex(int id, int index) const; // by SkillIndex, summoned or not; or null
    void DoUpdate();                                           // each frame: all think,
    void DoFixUpdate();                                        // then all move

private:
    OrderedMap<int, std::vector<platform::Own<Pet>>> _petMap; // by pet id, in the order of their making
    platform::Ref<platform::Transform> _petRoot;              // parent of their bodies; outlives all scenes
};

} // namespace Tessar
