#pragma once
// The six kinds of pets, by the type in their configuration. Those without a class of their own there say nothing more.

#include <vector>

#include "enemies/pets/pet.h"
#include "platform/tween/tween.h"

namespace Tessar {

class LightningCurve;
struct PetBomberConfig;
struct PetCrystalConfig;
struct PetTankConfig;

// A drone that falls to the ground when it is knocked out. Its template has the model as its first child, the propeller
// as that one's first, and the hidden smoke "DieObj".
class PetNormal : public Pet {
public:
    using Pet::Pet;
    void InitComponents() override;
    void EnterHurt() override;
    void EnterRecover() override;
    void ExitRecover() override;

private:
    void Lie(); // it has reached the ground

    platform::Ref<platform::Transform> petModelTrans;
    platform::Ref<platform::SceneObject> petFanModel, dieObj;
    platform::Vector3 petModelOriginPos{0}, petOriginAngel{0}; // from before its fall
    platform::Tween fall;
    bool lies = false;
};

// The head of a crystal pet: what it has gathered stands on it.
class CrystalHead {
public:
    explicit CrystalHead(platform::Ref<platform::SceneObject> headObj);
    void ResetCrystal();
    void SetCrystalNum(float ratio); // shows this share of them

    platform::Ref<platform::Animator> animator;

private:
    std::vector<platform::Ref<platform::SceneObject>> crystalList;
};

struct PetCrystalLife {
protected:
    int curCrystalNum = 0;
    float createCrystalTime = 0, dropCrystalTime = 0; // seconds since the last one
};

// Shoots, grows crystals, and brings energy in between.
class PetCrystal : public Pet, public PetCrystalLife {
public:
    using Pet::Pet;
    void InitComponents() override;
    void DoUpdate() override;
    void OnSpwan(int skillId, int skillIndex) override;
    void StartMoveAnim() override;
    void StopMoveAnim() override;
    void StartAttackAnim() override;
    void EnterRecover() override;

private:
    void CrystalUpdate();
    void DropEnergy(int value);

    std::unique_ptr<CrystalHead> m_CrystalHead;
    std::shared_ptr<const PetCrystalConfig> petCrystalConfig;
};

// Helps only when it is knocked out: then it flies at an enemy and blows up.
class PetBomber : public Pet {
public:
    using Pet::Pet;
    std::shared_ptr<const PetBomberConfig> BomberConfig;

    void InitComponents() override;
    void OnDespwan() override;
    void FireBomb();

protected:
    platform::Own<FSM::FSMBase> MakeDecisions() override;

private:
    void Blast();
    platform::Tween blast; // that is about to hurt
};

// Holds enemies with chain lightning.
class PetLightning : public Pet {
public:
    using Pet::Pet;
    void InitComponents() override;
    void ExitAttak() override;
    void StartCreateLighting();

private:
    platform::Ref<LightningCurve> _lightningCurve;
};

struct PetTankLife {
    bool CanTransTank = true;

protected:
    bool _canHurt = true;
    float _canHurtTimer = 0, _tankCDTimer = 0; // seconds since the last hit, and since it became a tank
    float _sinceRammed = 0;
};

// Becomes a tank that runs into enemies and soaks up hits: each costs it a single hit point.
class PetTank : public Pet, public PetTankLife {
public:
    using Pet::Pet;
    std::shared_ptr<const PetTankConfig> PetTankCfg;

    void InitComponents() override;
    void DoUpdate() override;
    void OnSpwan(int skillId, int skillIndex) override;
    void TakeDamage(Battle::Damage& damage) override;
    void EnterTankState();
    void Ram();
    void ExitTankeState();

protected:
    platform::Own<FSM::FSMBase> MakeDecisions() override;
};

// A floating cannon that sinks down and rises again.
class PetWZT : public Pet {
public:
    using Pet::Pet;
    void EnterRecover() override;
    void ExitRecover() override;
};

} // namespace Tessar
