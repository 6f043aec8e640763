#pragma once
// Event rooms with a fight.

#include "dungeon/event_room.h"

namespace Tessar {

// The hero pays for a fight behind closed doors, and wins a crate.
class ChallengeRoom : public EventRoom {
public:
    void Generate() override;
    void Challenge();
    void OnEnemyDie() override;

private:
    platform::Routine ShowChallengeTip(); // counts down, then they come
    void TriggerEnter();

    platform::Ref<EngineNative::TriggerWrapper> _npcTrigger; // the character who takes the money
    platform::Ref<platform::Transform> _monsterBox;          // its children are the places where they appear
    platform::Ref<EngineNative::BaseScript> _script;
    bool _fighting = false; // what he paid for has come
};

// Something rare lives here. It appears when the hero comes in for the first time.
class GoldMonsterRoom : public EventRoom {
public:
    void Enter() override;

private:
    bool _monsterGen = false;
};

} // namespace Tessar
