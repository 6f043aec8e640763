/*
 * Runs props that react to attacks: breakable ones burst and leave a drop, unbreakable ones play a
 * hit animation with particles. OnStart loads the configuration by id and prepares the pieces and
 * the bomb effect hidden, so that breaking only has to show them. BreakDecorate takes effect once,
 * guarded by _broken, and then starts a routine that either fades the pieces or waits a while
 * before it hides the prop. CalcDrop chooses the loot by scene and kind of run. The derived prop
 * adds a figure, which gets its fall before the shared breaking runs.
 */
#include "dungeon/decorate.h"

#include <charconv>

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/decorate_config.h"
#include "app/data/difficulty_helper.h"
#include "app/data/drop_tables.h"
#include "app/effect_limit_manager.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_helper.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "guide/guide_city_scene.h"
#include "platform/animation/animator.h"
#include "platform/assets/template.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "platform/navigation/navigation.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/collider.h"
#include "platform/physics/fractured_object.h"
#include "platform/render/renderer.h"

namespace Tessar {

using platform::Ref;
using platform::Vector3;
using utils::Debugger;

bool Decorate::IsInCurrentRoom() const {
    if (!gameObject()->activeInHierarchy()) return false;
    // Without a dungeon being active is enough. Inside one a prop without an owner never counts,
    // even while curRoom is null too.
    return !SceneMain::Instance().Dungeon || (owner && owner == RoomManager::Instance().curRoom);
}

// ---- set-up

void Decorate::OnStart() {
    // from_chars leaves the number alone when it can't parse, so an id like "tree" counts as 1 and
    // is set up, while "0" stops here with init still false. The path below uses the whole id, not
    // the number.
    int number = 1;
    std::from_chars(id.data(), id.data() + id.size(), number);
    if (number <= 0) return;
    curHp = 1;
    std::string path = "Prefabs/Config/Decorate/" + id + ".asset";
    _cfg = ResourceManager::Instance().SyncLoad<DecorateConfig>(path);
    if (type == DecorateType::Breakable) {
        // Leaves init false, so a breakable prop without its configuration never counts as set up.
        if (!_cfg) return Debugger::LogError("{0} not found!", path);
        SetUpBreakable();
    } else {
        _animator = gameObject()->GetComponent<platform::Animator>();
        particleSystems = gameObject()->GetComponentsInChildren<platform::ParticleSystem>();
        // They stay quiet until Hit restarts them.
        for (auto& particles : particleSystems) particles->Stop();
    }
    init = true;
}

void Decorate::SetUpBreakable() {
    curHp = _cfg->hp;
    // Collected before the pieces and the bomb effect become children of this prop. Taken later,
    // the list would hold their renderers too, and BreakDecorate would hide the burst along with
    // the prop.
    _meshRenderers = gameObject()->GetComponentsInChildren<platform::MeshRenderer>();
    // The angle is drawn from one side and then mirrored half the time: a startRotate of 90 and a
    // roateRate of 2 give 0 to 180, and after the next line -180 to 180.
    float turn = platform::random::Range(0.0f, _cfg->startRotate) * _cfg->roateRate;
    if (platform::random::Value() < 0.5f) turn = -turn;
    if (auto pieces = _cfg->breakObj.get()) {
        _breakObj = pieces->Instantiate(transform());
        _breakObj->SetActive(false);
    }
    if (auto bomb = _cfg->bombEffect.get()) {
        _bombEffect = bomb->Instantiate(transform());
        auto place = _bombEffect->transform();
        place->SetLocalPosition(Vector3(0));
        place->SetEulerAngles({0, turn, 0});
        place->SetLocalScale(Vector3(_cfg->effectScale));
        _bombEffect->SetActive(false);
    }
    _collier = gameObject()->GetComponent<platform::Collider>();
}

// ---- it is struck

void Decorate::Hit(int) {
    // Only an unbreakable prop gets an _animator in OnStart, so a breakable one ignores this call.
    if (!_animator) return;
    _animator->Play("Hit");
    for (auto& particles : particleSystems)
        if (particles) particles->Restart();
}

void Decorate::BreakDecorate(int force) {
    constexpr float EffectDistance = 10;
    if (!_cfg || _broken) return;
    _broken = true;
    curHp = 0;
    if (auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigEnv>(AudioType::EnvCfg))
        AudioManager::Instance().PlaySE(sounds->DecorateBreakClip, false);
    if (_collier) _collier->SetEnabled(false);
    // Only the renderers are switched off. The object itself must stay active, because the pieces
    // and the bomb effect are its children and the routines below run on it.
    for (auto& renderer : _meshRenderers)
        if (renderer) renderer->SetEnabled(false);
    if (auto obstacle = gameObject()->GetComponent<platform::NavigationObstacle>()) obstacle->SetEnabled(false);

    // The limit is asked only if there are pieces to show. When it refuses, the prop breaks
    // without them and takes the plain path below.
    bool burst = _breakObj && EffectLimitManager::Instance().CheckAndShow(
                                  _cfg->breakObj.get(), _breakObj->transform()->position(), EffectDistance);
    Ref<platform::Animator> pieces;
    if (burst) {
        _breakObj->SetActive(true);
        pieces = _breakObj->GetComponent<platform::Animator>();
        // A force equal to atkValue still counts as the weaker break: with atkValue 10, a force of
        // 10 plays "Break01" and 11 plays "Break02".
        if (pieces) pieces->Play(static_cast<float>(force) <= _cfg->atkValue ? "Break01" : "Break02");
    }
    ShowBomb();
    // An inactive prop starts no routine and leaves no drop.
    if (!gameObject()->activeInHierarchy()) return;
    if (burst) {
        StartRoutine(HideAndDestroy(pieces));
    } else {
        StartRoutine(HideObj());
        // HideAndDestroy drops the loot itself, HideObj doesn't, so it is done here and each path
        // drops once.
        CalcDrop(transform()->position());
    }
}

void Decorate::ShowBomb() {
    if (!_bombEffect) return;
    _bombEffect->SetActive(true);
    if (auto particles = _bombEffect->GetComponent<platform::ParticleSystem>()) particles->Play();
}

platform::Routine Decorate::HideAndDestroy(Ref<platform::Animator> anim) {
    constexpr int SeeThrough = 3000;
    constexpr float FadeSpeed = 5; // a second
    static const int Cutoff = platform::PropertyId("_Cutoff");
    // The loot comes out at once, not after the pieces have come to rest and faded.
    CalcDrop(transform()->position());
    while (anim && !anim->CurrentState().empty() && anim->NormalizedTime() < 1) co_await platform::NextFrame{};

    std::vector<std::shared_ptr<platform::Material>> materials;
    for (auto& renderer : _breakObj->GetComponentsInChildren<platform::Renderer>()) {
        for (int i = 0; i < renderer->MaterialCount(); ++i) {
            auto shared = renderer->SharedMaterial(i);
            // Parts with another shader aren't faded; they stay visible until the whole prop is
            // hidden at the end.
            if (!shared || shared->shader != "AI/AI_scens") continue;
            materials.push_back(renderer->material(i));
            materials.back()->renderQueue = SeeThrough;
        }
    }
    // At 5 a second the fade takes about 0.2 seconds: frames of 0.02 seconds take off 0.1 each, so
    // some ten of them. The clamp makes the last value exactly 0, and the wait after it leaves
    // that value in place for a frame before the prop is hidden.
    for (float left = 1; left > 0;) {
        left = std::max(0.0f, left - FadeSpeed * platform::time::Delta());
        for (auto& material : materials) material->SetFloat(Cutoff, left);
        co_await platform::NextFrame{};
    }
    gameObject()->SetActive(false);
}

platform::Routine Decorate::HideObj() {
    // _cfg is set here, since BreakDecorate returns early without it.
    co_await platform::Seconds{_cfg->destoryDelay};
    gameObject()->SetActive(false);
}

platform::Routine Decorate::Fractured(Ref<platform::FracturedObject> fracturedObj, Vector3 position, float force,
                                      float stopTime) {
    co_await platform::NextFrame{};
    // Checked again after each wait, because the object may be gone by then.
    if (fracturedObj) fracturedObj->Explode(position, force);
    co_await platform::Seconds{stopTime};
    if (fracturedObj) fracturedObj->Freeze();
}

// ---- what it leaves

void Decorate::CalcDrop(Vector3 position) {
    if (GameContext::curScene == SceneType::Guide) return;
    if (SceneHelper::IsTraining()) DropInTraining(position);
    else DropInCity(position);
}

void Decorate::DropInTraining(Vector3 position) {
    auto& data = DataLoader::Instance();
    auto row = data.GetDropByTypeAndId(DropType::Breakable, 0);
    if (!row) return Debugger::LogError("未配置本周目的怪物掉落");
    auto& dungeon = SceneMain::Instance().Dungeon;
    // Layers count from 1 in this lookup, so index 0 asks for layer 1; 0 stands for having no
    // dungeon.
    auto weights = data.GetDropLayerWeight(1, dungeon ? dungeon->CurrentLayerIndex + 1 : 0);
    if (!weights) return Debugger::LogError("DropLayerWeight不存在");
    DropExtraParam extra;
    int group = extra.TakeLevel(*row);
    DropManager::Instance().GeneralDrop(*row,
                                        {weights->breakDropEnergy, weights->breakDropGold, weights->breakDropGroup},
                                        position, group, row->copyGoodsCount, extra);
}

void Decorate::DropInCity(Vector3 position) {
    auto city = OpenCity::CityAreaBlockManager::Instance().Data;
    // Without city data or without any blocks in it, the drop is that of difficulty 1.
    int difficulty = city && !city->AreaBlocks.empty() ? city->Difficulty : 1;
    auto row = WorldDropHelper::GetDrop(GameConst::UniqueDecorateId, difficulty);
    if (!row) return Debugger::LogError("世界装饰物掉落 {0}，难度{1} 未配置", GameConst::UniqueDecorateId, difficulty);
    DropExtraParam extra;
    if (SceneMain::Instance().Dungeon) extra.TakeAffixes();
    DropManager::Instance().GeneralWorldDrop(*row, position, DropType::Breakable, extra);
}

// ---- with a character

void DocorateScifi::OnStart() {
    constexpr float BombScale = 0.25f;
    // Must run first, as it creates the _bombEffect that is rescaled at the end, in place of the
    // configured effectScale.
    Decorate::OnStart();
    // A given id is kept. For 0 the figure is number 5 in about 70 of 100 cases, and otherwise
    // comes from the random range.
    if (actorId == 0) actorId = platform::random::Value() <= 0.7f ? 5 : platform::random::Range(2, 5);
    actorPoint = transform()->Find("ActorPoint");
    auto& scene = SceneMain::Instance().GuideCityScene;
    auto figure = scene ? scene->GetActorAsset(actorId) : nullptr;
    // Without the guide scene, the asset or the point, actor stays null and the prop breaks
    // without a figure.
    if (figure && actorPoint) {
        actor = figure->Instantiate(actorPoint);
        actor->transform()->SetLocalPosition(Vector3(0));
        actor->transform()->SetLocalEulerAngles(Vector3(0));
        actor->transform()->SetLocalScale(Vector3(1));
    }
    if (_bombEffect) _bombEffect->transform()->SetLocalScale(Vector3(BombScale));
}

void DocorateScifi::BreakDecorate(int force) {
    // The base method has its own guard, but that would come too late: a second blow would already
    // have triggered and turned the figure again.
    if (!init || Broken()) return;
    if (actor) {
        if (auto animator = actor->GetComponent<platform::Animator>()) animator->SetTrigger("Die");
        actor->transform()->Rotate({0, platform::random::Range(0.0f, 180.0f), 0});
    }
    Decorate::BreakDecorate(force);
}

} // namespace Tessar

RECORD(Tessar::Decorate)
RECORD(Tessar::DocorateScifi)
