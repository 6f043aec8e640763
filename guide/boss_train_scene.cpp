/*
 * Lays the rooms of a run along the z axis, each beginning where the one before ends, and picks
 * the one in which the hero starts. Init must run once before the other methods are of use, since
 * it fills roomList and curRoom. RoomAt looks rooms up by their place in the run, and
 * OpenCrateAward uses it to go back from the current room.
 */
#include "guide/boss_train_scene.h"

#include <algorithm>
#include <map>

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/proto/records_generated.h"

namespace Tessar {

using platform::Ref;
using RoomType = Proto::BossTrainRoomTypePo;

namespace {

// The run to be played. Who comes here without one finds the first room.
std::vector<BossTrainRoomVo> RoomsOfRun() {
    auto& run = GameContext::bossTrainData;
    return run && !run->rooms.empty() ? run->rooms : std::vector<BossTrainRoomVo>(1);
}

} // namespace

void BossTrainScene::Init() {
    constexpr float NormalLength = 15, BossLength = 28.55f, BossMiddle = 15;
    std::map<std::string, int> used; // templates; all but their first room are copies
    auto rooms = RoomsOfRun();
    float z = -NormalLength / 2;
    for (size_t i = 0; i < rooms.size(); ++i) {
        rooms[i].index = static_cast<int>(i);
        bool last = i + 1 == rooms.size(), boss = !last && rooms[i].type == RoomType::Boss;
        std::string name = last ? "EndRoom" : boss ? "BossRoom" : "NormalRoom";
        auto body = transform()->Find(name)->gameObject();
        if (used[name]++ > 0) body = platform::SceneObject::Instantiate(body, transform());
        // With a normal room first, it lands at -7.5 + 7.5 = 0 and ends at 7.5; a boss room after
        // it stands at 22.5 and ends at 36.05.
        body->transform()->SetLocalPosition({0, 0, z + (boss ? BossMiddle : NormalLength / 2)});
        z += boss ? BossLength : NormalLength;

        auto room = platform::Make<BossTrainRoom>(*this, rooms[i]);
        room->SetGameObject(body);
        roomList.push_back(std::move(room));
    }

    // An unfinished fight begins anew, by walking in.
    int index = GameContext::bossTrainData ? GameContext::bossTrainData->curRoomIndex : 0;
    curRoom = RoomAt(std::clamp(index, 0, static_cast<int>(roomList.size()) - 1));
    auto& data = curRoom->Data;
    if (data.type == RoomType::Boss && !data.complete && data.index > 0) curRoom = RoomAt(data.index - 1);
    // Only now, since curRoom is settled and the templates were copied before any room set itself
    // up.
    for (auto& room : roomList) room->Init();
}

Ref<BossTrainRoom> BossTrainScene::RoomAt(int index) const {
    return index >= 0 && index < static_cast<int>(roomList.size()) ? roomList[index].get() : nullptr;
}

void BossTrainScene::OpenCrateAward(const CommonAwardVo& award) {
    for (auto room = curRoom; room; room = RoomAt(room->Data.index - 1))
        if (room->Data.type == RoomType::Crate) return room->OpenCrateAward(award);
}

} // namespace Tessar
