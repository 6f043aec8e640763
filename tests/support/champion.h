/*
 * Plays through a dungeon by itself for tests. Cross runs the engine frame by frame, notes music
 * and rooms, and at intervals lets Act take one step: answer a panel, strike the enemies, or move
 * on to the next aisle or portal. Everything is read anew from the game's shared state, so hero,
 * room and dungeon may come and go between frames.
 */
#pragma once

#include <set>

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/damage.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_check_box.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "platform/engine.h"
#include "platform/physics/collider.h"
#include "platform/ui/button.h"
#include "ui/ui.h"
#include "ui/ui_complete.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

// Goes from door to door, with blows that fell anybody.
class Champion {
public:
    explicit Champion(platform::Engine& engine) : engine_(engine) {}

    std::set<int> music; // that he has heard

    // Until there is nothing more to do, or too much time has passed. The rooms as he saw them, by their index.
    std::vector<int> Cross() {
        std::vector<int> seen;
        // At 30 frames a second this is 9000 frames, or 300 seconds of game time.
        for (int frame = 0; frame < 30 * 300 && !IsOut(); ++frame) {
            engine_.Frame(1 / 30.0f);
            if (AudioManager::Exist()) music.insert(AudioManager::Instance().GetCurBGMIndex());
            auto& dungeon = SceneMain::Instance().Dungeon;
            auto room = dungeon ? dungeon->CurrentRoom : nullptr;
            // Without a room or a hero nothing is done, not even for an open dialog.
            if (!room || !GameContext::hero) continue;
            // Layer 1, room 4 gives 104, so indices must stay below 100. Only a change is noted; a
            // room entered again later appears again.
            if (int key = dungeon->CurrentLayerIndex * 100 + room->Index; seen.empty() || seen.back() != key)
                seen.push_back(key);
            if (frame % 45 == 0) Act(*room); // slower than waves come
        }
        return seen;
    }

private:
    static bool IsOut() { return GameContext::curScene == SceneType::Hall || GameContext::curScene == SceneType::City; }
    // The order matters: panels come before input, and fighting before walking.
    void Act(Room& room) {
        auto hero = GameContext::hero;
        if (UI::IsOpened(UI::Dialog)) return UI::Panel<UIDialog>()->OnOK();
        if (UI::IsOpened(UI::UICOMPELETE)) return Press("BackGround/ConfirmBtn");
        if (!hero->EnableInput()) return;
        hero->FullHp();
        bool fights = false;
        for (auto& enemy : EnemyManager::Instance().GetAliveRoomEnemyList()) {
            enemy->TakeDamage(Battle::Damage().AddOne(100'000, Battle::DamageAttr::None));
            fights = true;
        }
        // After a blow he waits a turn, so that a next wave can appear before he leaves.
        if (fights || IsShut()) return;
        if (room.PostAisle) return Go(room.PostAisle->postCheckBox->transform()->position());
        auto portal = room.transform()->Find("Portal");
        if (!portal) return;
        Go(portal->position());
        // If no action is offered yet, the next turn goes to the portal and tries again.
        if (auto main = UI::Panel<UIMain>(); main && main->HaveHandleAction()) main->DoHandleAction();
    }
    // Judges by the first door alone; a room without doors counts as open.
    static bool IsShut() {
        auto& doors = RoomManager::Instance().doors;
        return !doors.empty() && doors.front()->GetComponent<platform::BoxCollider>()->Enabled();
    }
    static void Go(platform::Vector3 place) { GameContext::hero->transform()->SetPosition({place.x, 0, place.z}); }
    static void Press(const char* button) {
        UI::Get(UI::UICOMPELETE)->transform()->Find(button)->gameObject()->GetComponent<platform::Button>()->Click();
    }

    // Not owned; it must outlive the champion.
    platform::Engine& engine_;
};

} // namespace Tessar
