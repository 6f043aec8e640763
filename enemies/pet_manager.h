#pragma once

#include <vector>

#include "foundation/singleton.h"
#include "platform/scene/object.h"

namespace Tessar {

class Pet;

// Owner of all pets.
class PetManager : public Singleton<PetManager> {
public:
    PetManager();
    ~PetManager() override;

    platform::Ref<Pet> GetPetByObj(platform::Ref<platform::SceneObject> obj) const; // or null

private:
    std::vector<platform::Own<Pet>> _pets;
};

} // namespace Tessar
