#include "dungeon/room.h"

#include "app/resource_manager.h"
#include "dungeon/decorate.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/room_manager.h"
#include "dungeon/wall.h"
#include "enemies/traps/trap.h"
#include "enemies/traps/trap_manager.h"
#include "guide/tech_npc_tip.h"
#include "platform/render/atmosphere.h"
#include "ui/key_text.h"

namespace Tessar {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

Room::Room(Tessar::RoomStyle style, bool needCreateEnemy) : NeedCreateEnemy(needCreateEnemy), RoomStyle(style) {}
Room::~Room() = default;

Vector3 Room::LocalCenter() const {
    return Vector3(static_cast<float>(SizeX), 0, static_cast<float>(SizeY)) * (RoomConst::RoomSize / 2);
}

Vector3 Room::Center() const {
    return Vector3(static_cast<float>(pt.x), 0, static_cast<float>(pt.y)) * RoomConst::RoomSize + LocalCenter();
}

// ---- look

void Room::SetSmallStyle(int smallStyle, int room, int floor, int wall) {
    SmallStyle = smallStyle;
    _roomElements[static_cast<int>(RoomElement::Element)] = room;
    _roomElements[static_cast<int>(RoomElement::Floor)] = floor;
    _roomElements[static_cast<int>(RoomElement::Wall)] = wall;
}

void Room::SetSmallStyle(int smallStyle, int room, const std::vector<int>& floor, const std::vector<int>& wall) {
    int floorId = RoomHelper::Pick(floor);
    SetSmallStyle(smallStyle, room, floorId, RoomHelper::Pick(wall));
}

void Room::SetSmallStyle(int smallStyle, const std::vector<int>& room, const std::vector<int>& floor,
                         const std::vector<int>& wall) {
    SetSmallStyle(smallStyle, RoomHelper::Pick(room), floor, wall);
}

int Room::GetElementIndex(RoomElement element) const { return _roomElements[static_cast<int>(element)].value_or(1); }

void Room::AddWall(Ref<Wall> wall) {
    if (std::ranges::find(Walls, wall) == Walls.end()) Walls.push_back(wall);
}

void Room::UpdateWalls() {
    for (auto& wall : Walls)
        if (wall && wall->dir == WallDirection::Horizontal)
            wall->EnableTransparent(RoomState == RoomState::Current && wall->pt.y == pt.y);
}

// ---- the hero comes and goes

void Room::Enter() {
    RoomState = RoomState::Current;
    if (auto next = PostAisle ? PostAisle->postRoom : nullptr; next && next->RoomState == RoomState::Invisible)
        next->RoomState = RoomState::Visible;
    UpdateWalls();
    if (_light || !gameObject()) return;
    _light = SceneObject::Create("Light");
    _light->transform()->SetParent(transform(), false);
    _light->transform()->SetLocalPosition(LocalCenter());
    _light->AddComponent<platform::LitRoom>()->size =
        platform::Vector2(static_cast<float>(SizeX), static_cast<float>(SizeY)) * RoomConst::RoomSize;
}

void Room::Exit() {
    if (_light) _light->Destroy();
    _light = nullptr;
    if (RoomState == RoomState::Current) {
        NeedCreateEnemy = false;
        RoomState = RoomState::Entered;
    }
    UpdateWalls();
    if (!TechNPCTip) return;
    if (TechNPCTip->sceneObject) TechNPCTip->sceneObject->Destroy();
    TechNPCTip->HideTip();
    TechNPCTip = nullptr;
}

// ---- what stands in it

Ref<SceneObject> Room::Place(const std::string& path, Vector3 localPosition) {
    auto object = ResourceManager::Instance().Instantiate(path, transform());
    if (object) object->transform()->SetLocalPosition(localPosition);
    return object;
}

void Room::PlaceLayout(const std::string& path, float degrees) {
    ElementGo = Place(path);
    if (!ElementGo) return;
    ElementGo->SetName("Element");
    ElementGo->transform()->SetLocalEulerAngles({0, degrees, 0});
    for (auto& prop : ElementGo->GetComponentsInChildren<Decorate>(true)) prop->owner = this;
    for (auto& trap : ElementGo->GetComponentsInChildren<TrapDef>(true)) TrapManager::Instance().AddTrap(trap);
}

void Room::PlaceRobot(Vector3 localPosition, const std::string& tip, bool noticeSkill) {
    auto robot = Place("Prefabs/Monster/orobot.prefab", localPosition);
    if (!robot) return;
    robot->transform()->SetEulerAngles({0, 180, 0});
    constexpr float HearingDistance = 2;
    if (!tip.empty()) TechNPCTip = platform::Make<Tessar::TechNPCTip>(this, tip, robot, noticeSkill, HearingDistance);
}

void NormalRoom::Generate() {
    auto path = RoomManager::Instance().GetElementPath(RoomElement::Element, SmallStyle,
                                                       GetElementIndex(RoomElement::Element), Size());
    PlaceLayout(path, static_cast<float>(Rotate) * 90);

    if (!RoomHelper::IsTeaching()) return;
    int element = GetElementIndex(RoomElement::Element);
    auto middle = LocalCenter() + Vector3(0, 1, 0);
    if (element == RoomHelper::RollLesson) {
        NeedCreateEnemy = false;
        PlaceRobot(middle, KeyText::Choose("点击技能按钮\n使用翻滚技能", "按{Skill1}键\n使用翻滚技能"), true);
    } else if (element == RoomHelper::FireLesson) {
        PlaceRobot(middle, KeyText::Choose("点击攻击按钮\n开火射击敌人", "按住{Attack}键\n开火射击敌人"));
    }
}

} // namespace Tessar
