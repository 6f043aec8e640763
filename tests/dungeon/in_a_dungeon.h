/*
 * Sets up what dungeon tests share on top of Fight: prefabs for the crate, some effects and one
 * enemy with 5 hp, and a game with network mode off. A derived fixture passes its own files, which
 * go to Fight before these are written. Items() and Crates() then read the outcome from
 * DropManager and from the room's children.
 */
#pragma once
// A hero with real weapons among what dungeons are made of.

#include "app/data/item_tables.h"
#include "dungeon/drop_manager.h"
#include "dungeon/room.h"
#include "net/net_proxy.h"
#include "services/item_vo.h"
#include "tests/support/fight.h"

namespace Tessar {

struct InADungeon : Fight {
    explicit InADungeon(std::map<std::string, std::string> files) : Fight(std::move(files)) {
        world.Write("Assets/Res/Prefabs/scenes/Interactive/Crate.prefab", R"({"name": "Crate"})");
        for (auto* effect : {"EnemyGrow", "GuideArrow"})
            world.Write(std::string("Assets/Res/Prefabs/Effect/") + effect + ".prefab", "{}");
        world.Write("Assets/Res/Prefabs/Effect/WrapperMoveScale.prefab", R"({"WrapperEngineObject": {}})");
        world.Write("Assets/Res/Prefabs/Monster/1.prefab", R"({"name": "Enemy", "Animator": {}})");
        world.Write(
            "Assets/Res/Prefabs/Config/Enemy/1.asset",
            R"({"class": "EnemyConfig", "enemyId": 1, "enemyProperty": {"enemyHp": 5, "enemyAtkInterval": 1}})");
        GameContext::game->config.networkMode = false;
        GameContext::NetClient = std::make_shared<Network::NetProxy>();
    }
    // The items that lie on the ground, by their numbers.
    static std::vector<int> Items() {
        std::vector<int> ids;
        for (auto& drop : DropManager::Instance().dropObjects) ids.push_back(drop->itemData->itemId);
        return ids;
    }
    // Looks at the room's direct children by name, so a crate deeper in the tree isn't counted.
    static int Crates(const Room& room) {
        return static_cast<int>(std::ranges::count_if(
            room.transform()->Children(), [](auto* child) { return child->gameObject()->name() == "Crate"; }));
    }
};

} // namespace Tessar
