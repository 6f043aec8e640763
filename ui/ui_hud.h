#pragma once

#include <deque>
#include <string>

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"
#include "ui/hud_num.h"
#include "ui/ui_monster_info_ctrl.h"

namespace platform {
class Text;
struct Template;
} // namespace platform

namespace Tessar {

// One speech bubble.
struct HudTalkTip {
    platform::Ref<platform::SceneObject> sceneObject;
    platform::Ref<platform::Image> talkImg;
    platform::Ref<platform::Text> talkText;
};

// One arrow at the edge of the screen.
struct HudEnemyArrow {
    platform::Ref<platform::SceneObject> sceneObject;
    platform::Ref<platform::Transform> circleRoot; // turns towards the enemy
};

// Marks a piece of the screen that the arrows leave free while it is shown.
class NoArrows : public platform::Component {
public:
    static inline std::vector<platform::Ref<NoArrows>> shown;

    void OnEnable() override { shown.push_back(this); }
    void OnDisable() override { std::erase(shown, this); }
    FIELDS_OF(NoArrows, platform::Component)
};

// What is shown over the things in the world. Whoever shows a bubble, text or arrow gets its index, which stays valid,
// and moves and hides it by that; indices that nobody gave out do nothing. All marks are kept and used again.
// Some of it has no caller yet.
class UIHUD : public UIBehaviour {
public:
    // ---- hit numbers: at most one each 0.1 s, the others wait

    void ShowHudNum(platform::Vector3 pos, int num, const platform::Color& color, bool isCrit,
                    Battle::DamageAttr damageAttr);

    // ---- speech bubbles

    int ShowTalkHud(const std::string& text, const platform::Color& color);
    void MoveTalkHud(int index, platform::Vector3 pos);
    void HideTalkHud(int index);
    void HideAllTalk();

    // ---- floating texts: nothing shows any yet

    int ShowHudText(const std::string& text, const platform::Color& color);
    void MoveHUDText(int index, platform::Vector3 pos);
    void HideHudText(int index);

    // ---- arrows at the edge of the screen that point at enemies outside

    bool CheckIsInScreen(platform::Vector3 position) const;
    int ShowEnemyArrow();
    void MoveEnemyArrow(int index, platform::Vector3 position);
    void HideEnemyArrow(int index);
    void HideAllEnemyArrow();

    // ---- bars

    void ShowStoreForceProgressBar(float value); // the charge, 0 to 1
    void HideStoreForceProgress();
    // The energy shield of a unit, by its guid.
    void ShowMonsterEs(uint32_t guid, bool show, platform::Vector3 position, int es, int esMax);
    void UpdateMonsterEsPos(uint32_t guid, platform::Vector3 position);
    void ClearAllMonsterEs();

    platform::Ref<platform::Transform> numRoot; // as large as the screen
    std::shared_ptr<const platform::Template> hudNumPre;
    platform::Ref<platform::Image> storeForceImge;
    int fontMax = 50;                  // largest size of floating texts
    platform::Vector2 posOffset{0};    // of texts and bubbles from their points, units
    platform::Vector2 hudPosOffset{0}; // of hit numbers
    float _lastHudTime = 0;            // game time at which the last hit number came
    size_t _numbersShown = 0;
    std::deque<HUDNum> hudNums;                   // those that wait
    std::vector<platform::Ref<HudNum>> hudNumMap; // all that were ever made; likewise the following
    platform::Ref<platform::Transform> enemyArrowRoot;
    platform::Ref<platform::SceneObject> enemyArrowPre;
    std::vector<HudEnemyArrow> enemyArrList;
    std::vector<platform::Ref<platform::Text>> hudTextMap;
    std::shared_ptr<const platform::Template> _talkHudPre;
    std::vector<HudTalkTip> hudTalkMap;
    UIMonsterInfoCtrl _monsterInfoCtrl;

    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(UIHUD, UIBehaviour, fontMax, posOffset, hudPosOffset)

private:
    bool NumberIsDue() const;
    void ShowNumber(const HUDNum& number);
    void MoveMark(platform::Ref<platform::Transform> mark, platform::Vector3 pos, platform::Vector2 offset);
    platform::Vector2 HalfScreen() const;
    platform::Vector2 BeforeOtherThings(platform::Vector2 arrow) const;
};

} // namespace Tessar
