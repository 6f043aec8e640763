/*
 * Keeps the current scene's main objects, drives the game's frame and moves the hero between
 * tutorial, city and dungeon. DoUpdate() steps the managers in a fixed order. CreateGuideScene()
 * builds a tutorial stage behind the mask. A dungeon run starts with CreateDungeon(), which must
 * come before EnterNextLayer(), EnterCurLayer() and CheckBox(), as these use Dungeon without a
 * check.
 */
#include "app/scene_main.h"

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "city/safe_house.h"
#include "combat/effects/magic_circle.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_check_box.h"
#include "dungeon/room_ctrl.h"
#include "dungeon/room_manager.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet_manager.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/debugger.h"
#include "foundation/frame_step.h"
#include "guide/boss_scene.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "hall/hall.h"
#include "services/dungeon_vo.h"
#include "ui/ui.h"
#include "ui/ui_mask.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

using namespace Tessar;
using platform::Vector3;

SceneMain::SceneMain() = default;
SceneMain::~SceneMain() = default;

void SceneMain::OnSceneLoaded() {
    // These refer to objects of the scene before. Dungeon is not among them: it lives until
    // ClearDungeon() or the next CreateDungeon().
    Hall = nullptr;
    SafeHouse = nullptr;
    BossScene = nullptr;
    BossTrainScene = nullptr;
}

void SceneMain::DoUpdate() {
    // Without a hero the whole frame is skipped, enemies, traps and dungeon included.
    if (!GameContext::hero) return;
    auto step = [](const char* name, auto&& action) { FrameStep(name, action); };

    // All think before anybody moves.
    if (GuideManager::Exists()) step("Guide DoFixedUpdate", [] { GuideManager::Instance().Update(); });
    step("Hero DoUpdate", [] { GameContext::hero->DoUpdate(); });
    step("Cariier DoUpdate", [] { Carrier::CarrierCtrl::Instance().DoUpdate(); });
    // Managers asked with Exist() or Exists() take part only once they are there; a scene that
    // doesn't use them skips the step.
    if (EnemyManager::Exist()) step("Enemies DoUpdate", [] { EnemyManager::Instance().DoUpdate(); });
    step("Pets DoUpdate", [] { PetManager::Instance().DoUpdate(); });

    step("Hero DoFixedUpdate", [] { GameContext::hero->DoFixedUpdate(); });
    if (EnemyManager::Exist()) step("Enemies DoFixedUpdate", [] { EnemyManager::Instance().DoFixedUpdate(); });
    step("Pets DoFixedUpdate", [] { PetManager::Instance().DoFixUpdate(); });

    if (TrapManager::Exists()) step("Traps", [] { TrapManager::Instance().DoUpdate(); });
    if (MagicCircleManager::Exists()) step("Magic circles", [] { MagicCircleManager::Instance().DoUpdate(); });
    if (OpenCity::CityAreaBlockManager::Exists())
        step("City", [] { OpenCity::CityAreaBlockManager::Instance().DoUpdate(); });
    // Comes last, so the dungeon sees where everybody stands after this frame's moves.
    if (Dungeon) step("Dungeon", [this] { Dungeon->DoUpdate(); });
}

// ---- tutorial

void SceneMain::SetGuideCityScene(platform::Own<Tessar::GuideCityScene> scene) { GuideCityScene = std::move(scene); }

void SceneMain::ClearGuideScene() {
    // The owner may outlive its game object, so that is checked before it is destroyed.
    if (GuideCityScene && GuideCityScene->gameObject()) GuideCityScene->gameObject()->Destroy();
    GuideCityScene = nullptr;
}

void SceneMain::CreateGuideScene(platform::Action createGuideSceneAction, bool needMaskDirec, bool needCacheActor,
                                 const std::vector<int>& enemyTempIds, const std::vector<int>& tempTimeLineIndexs) {
    // Everything is captured by copy, because the mask may call this after CreateGuideScene() has
    // returned and its reference parameters are gone.
    auto build = [=] {
        auto& scene = SceneMain::Instance();
        // The old stage and its cutscenes go first, so that two stages never stand together and
        // the indexes added below are the only ones.
        scene.ClearGuideScene();
        auto& cutscenes = TimeLineManager::Instance();
        cutscenes.ClearTempTimeLine();
        for (int index : tempTimeLineIndexs) cutscenes.AddTempTimeLineAsset(index);
        if (GameContext::hero) GameContext::hero->HidePlayer(false);

        auto path = fmt::format("Prefabs/scenes/StartScene_{}.prefab", GuideManager::Instance().GuideSceneIndex);
        auto stage = ResourceManager::Instance().Instantiate(path);
        // On this path curScene, the music and the caller's action are left alone.
        if (!stage) return; // told by the loader
        scene.SetGuideCityScene(platform::Make<Tessar::GuideCityScene>(stage));
        for (int id : enemyTempIds) EnemyManager::Instance().AddTempEnemy(id);
        constexpr int Actors = 5;
        // Actors are numbered from 1 to 5, and none is loaded unless needCacheActor is set.
        for (int i = 1; needCacheActor && i <= Actors; ++i) scene.GuideCityScene->AddActorAsset(i);
        GameContext::curScene = SceneType::Guide;
        auto& audio = AudioManager::Instance();
        audio.PlayBGM(audio.BGMConfig->CityId);
        // Runs last, so the action finds the stage, its enemies and curScene in place.
        if (createGuideSceneAction) createGuideSceneAction();
    };

    AudioManager::Instance().StopBGM();
    UI::OpenMask(build);
    // The panel can be asked for only after OpenMask(), and may still be null.
    if (auto mask = UI::Panel<UIMask>(); mask && needMaskDirec) mask->ShowDirecMask(true);
}

// ---- dungeon

namespace {

constexpr float HeroHeight = 0.5f;

void PutHero(Vector3 place) {
    // The height of the place is ignored: (10, 3, 40) puts him at (10, 0.5, 40). Callers must make
    // sure that there is a hero.
    GameContext::hero->transform()->SetPosition({place.x, HeroHeight, place.z});
    GameContext::hero->ResetAllPoint();
}

// A fight that goes on begins at the door to the next room.
Vector3 EntryOf(const Room& room) {
    bool inMiddle =
        room.RoomStyle == RoomStyle::Start || room.RoomStyle == RoomStyle::End || room.RoomStyle == RoomStyle::Boss;
    // Start, end and boss rooms use their middle, and so does a room without an aisle behind it or
    // without a check box on that aisle.
    auto door = room.PostAisle ? room.PostAisle->prevCheckBox : nullptr;
    return inMiddle || !door ? room.Center() : door->transform()->position();
}

} // namespace

void SceneMain::CreateDungeon() {
    Dungeon = platform::Make<Tessar::Dungeon>();
    Dungeon->Init(RoomCtrl::Instance().Data);
}

void SceneMain::ClearDungeon() {
    Dungeon = nullptr;
    // RoomManager would otherwise go on naming a room of the dungeon that was just dropped.
    RoomManager::Instance().curRoom = nullptr;
}

// An index of -1 means that the dungeon exists but no layer has been entered.
bool SceneMain::HasEnteredDungeon() const { return Dungeon && Dungeon->CurrentLayerIndex != -1; }
void SceneMain::CheckBox(platform::Ref<Room> room) { Dungeon->EnterRoom(room); }

void SceneMain::EnterNextLayer() {
    OpenCity::CityAreaBlockManager::Instance().ClearAllEntity();
    auto hero = GameContext::hero;
    if (hero) hero->HidePlayer(false);
    Dungeon->EnterNextLayer();
    // CurrentRoom is read only after EnterNextLayer(), which may change it. The hero is placed and
    // his shield filled only if there is a room.
    if (hero && Dungeon->CurrentRoom) {
        PutHero(EntryOf(*Dungeon->CurrentRoom));
        hero->FullShield();
    }
    UI::Close(UI::UIMASK);
}

void SceneMain::EnterCurLayer(int roomIndex, const Vector3* pos) {
    auto hero = GameContext::hero;
    if (hero) hero->HidePlayer(false);
    // The entities are created before the layer and the room are entered. An unknown room index
    // returns after this step, with neither entered.
    Dungeon->CurrentLayer->CreateEntities();
    auto room = Dungeon->CurrentLayer->GetRoom(roomIndex);
    if (!room) return utils::Debugger::LogError("the layer has no room {0}", roomIndex);
    Dungeon->CurrentLayer->OnEnter();
    Dungeon->EnterRoom(room);
    if (hero) {
        PutHero(room->Center());
        // A given position replaces the room's centre and keeps its own height, while PutHero()
        // would force 0.5. Unlike in EnterNextLayer(), the shield is left as it is.
        if (pos) hero->transform()->SetPosition(*pos);
    }
    if (auto mask = UI::Panel<UIMask>()) mask->CloseMask();
}
