#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/core/math.h"
#include "platform/scene/object.h"

namespace platform {
struct PointerEvent;
class CellList;
class Image;
class Text;
} // namespace platform

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}
class CharSkillBase;
class Part;
class UIPart;

// What the hero can do where he stands. While there is something, the fire button does it instead of firing.
enum class HandleType {
    Drop,
    Crate,
    InlayStation,
    ShopMan,
    SpacePlayer,
    WaterCooler,
    Weapon,
    Gamble,
    CrateSelect,
    FoodBuy,
    Challenge,
    ShieldUpgrade,
    LevelEnter,
    CityEnter,
    LevelComplete,
    WeaponRack,
    CityBuildEnter,
    Carrier,
    TankWar,
    HallShop,
    GuideCity,
    BossEnter,
    BackToHall,
    GetServerAward,
    BossTrain,
    ShowAD
};

enum class HandleMode { FIRE, HANDLE };

// One bar of the main screen.
struct PropertyInfo {
    platform::Ref<platform::SceneObject> sceneObject; // all of it
    platform::Ref<platform::Image> rect;              // what fills it
    platform::Ref<platform::Text> propertyText;
    void SetWidth(int cur, int max); // the filled part
    FIELDS(PropertyInfo, sceneObject, rect, propertyText)
};

// The button of a character skill.
struct SkillButton {
    platform::Ref<platform::SceneObject> sceneObject;
    platform::Ref<platform::Image> icon;
    platform::Ref<platform::Image> mask; // covers what is still to come of the cooldown
    FIELDS(SkillButton, sceneObject, icon, mask)
};

// The main play screen. The game pushes into it what it shows.
class UIMain : public UIBehaviour {
public:
    PropertyInfo healthInfo, shildInfo, energyInfo, carrayInfo;
    platform::Ref<platform::SceneObject> _bossHpObj;
    platform::Ref<platform::Image> _bossHpBar;
    platform::Ref<platform::CellList> _uiPartRoot; // of the weapon in hand
    platform::Ref<platform::SceneObject> fireBtn, handleBtn_, switchBtn, packBtn, homeBtn, mailBtn;
    platform::Ref<platform::SceneObject> packRedPoint, packFullObj;
    platform::Ref<platform::Text> WeaponEnergyTxt, _copyTimeTxt;
    platform::Ref<platform::Text> handleName; // what the green key does here
    platform::Ref<platform::Text> _goldTxt, _diamondTxt, _tzCoinTxt, _yzCoinTxt;
    std::vector<SkillButton> skillBtns;                  // two
    platform::Ref<platform::SceneObject> guideSkillAnim; // beckons from the first of them
    platform::Ref<platform::SceneObject> _coinRoot, _joystickArea, _leftJoystick;
    platform::Ref<platform::SceneObject> hurtImag;   // red edges
    platform::Ref<platform::Text> _worldProgressTxt; // its text in the template is the format of the line
    platform::Ref<platform::SceneObject> _worldProgressGo, _touchMask, _giftObj;
    std::vector<platform::Ref<platform::SceneObject>> mainProps; // what makes up the play controls, the stick included

    void SetHealth(int health, int maxHealth);
    void SetShild(int shild, int maxShild);
    void SetEnergy(int energy, int maxEnergy);
    void SetCarrier(int health, int maxHealth);
    void SetCarrierState(bool flag);                  // the vehicle's bar in place of the hero's
    void SetShildColor(const platform::Color& color); // white gives the bar its own again
    void ShowBossHp(bool show, int hp, int maxHp);
    void SetWeaponEnergyCost(int cost);
    void ShowHurt(); // a short red flash

    void UpdateGold(int gold);
    void UpdateDiamond(int diamond);
    void UpdateTzCoin(int tzCoin);
    void UpdateYzCoin(int yzCoin);

    void SetSKillInfo(int index, const CharSkillBase& skill); // on button 1 or 2
    // Cooldown masks of the two skill buttons, counted from 0.
    void SetSkillMaskEnable(int index, bool enable);
    void FreshSkillCdMask(int index, float value); // the part that is still to come
    void SetSkillAni(bool flag);                   // the hint on the first skill button

    void SetPartInfo(const std::vector<platform::Own<Part>>& parts); // of the weapon in hand; null is an empty slot

    // An empty action takes the offer back. Of several, the earliest runs.
    void SetHandleAction(HandleType handleType, platform::Action action);
    void SetHandleAction(HandleType handleType, platform::Action action, int price); // in gold, which shows at the key
    bool HaveHandleAction() const;
    void DoHandleAction();
    bool coversHero = false;       // a window lies over the fire button: keys don't steer him meanwhile
    bool attackKeyIsTaken = false; // what lies over the fire button had the last frame's press of the key for itself

    void ShowWorldProgress(bool show, float progress, int killBoss, int totalBoss, int roadBattleCount);
    void ShowCopyTime(bool show, const std::string& text);
    void HideAllMainProps();
    void ShowAllProps();
    void ShowHomeBtn(bool show);
    void CloseWays(bool closed); // below the city and to its final boss: nobody slips out of a fight by a held fire key
    void SetSwitchBtnState(bool flag);
    void SetCoinBtnState(bool flag);
    void SetPackBtnState(bool flag);
    void SetPackRedPoint(bool flag);
    void SetPackFullObJ(bool flag);
    void SetMailBtnState(bool flag); // whether a mail holds something
    void EnableTouchMask(bool enable);
    void ChangeVideoLv();         // to the next quality of the picture, after the best the lowest
    void ShowGiftPanel();         // tells of a gift, and remembers when
    bool HasGift() const;         // in a mail, or by the code in one
    void UpdateJoystickControl(); // after a change of that setting

    using UIBehaviour::Open;
    void Open() override;
    void OnCreate() override;
    void OnDestroy() override;
    void OnFrame() override;
    void OpenPack();
    void OpenPause();
    void OpenMail();
    void OpenGifts(); // the shop's page for money and presents
    void GoHome();
    void HideGiftPanel();
    FIELDS_OF(UIMain, UIBehaviour, healthInfo, shildInfo, energyInfo, carrayInfo, _bossHpObj, _bossHpBar, _uiPartRoot,
              fireBtn, handleBtn_, switchBtn, packBtn, homeBtn, mailBtn, packRedPoint, packFullObj, pauseRedPoint,
              WeaponEnergyTxt, handleName, _copyTimeTxt, _goldTxt, _diamondTxt, _tzCoinTxt, _yzCoinTxt, skillBtns,
              guideSkillAnim, _coinRoot, _joystickArea, _leftJoystick, hurtImag, _worldProgressTxt, _worldProgressGo,
              _touchMask, _giftObj, mainProps)
    METHODS(UIMain, DoHandleAction, OpenPack, OpenPause, OpenMail, OpenGifts, GoHome, HideGiftPanel, ChangeVideoLv)

private:
    bool FireButtonIsCovered() const;
    void OnNewMail(const Network::ProtoWrapper&) { SetMailBtnState(true); }
    SkillButton* SkillAt(int index); // null while it has no skill
    void ShowCooldown(UIPart& slot, const Part* part) const;
    struct HandleOffer {
        HandleType type;
        platform::Action action; // empty when it was taken back
        int price = 0;
    };
    const HandleOffer* Offer() const; // what the hero can do; null when there is nothing
    void ShowOffer();
    void SetHandleMode(HandleMode mode);
    void MoveJoystick(const platform::PointerEvent& event);

    HandleMode handleMode = HandleMode::FIRE;
    bool waysClosed_ = false;
    bool mailHolds_ = false;      // something
    platform::Color shieldColor_; // of the shield's bar, unless it is a super shield
    std::vector<HandleOffer> _handleActions;
    std::vector<size_t> _freedActions;           // places of those taken back, the last one freed last
    platform::Vector2 _leftJoystickOriginPos{0}; // from its corner, as the screen may change its size
    std::string _worldProgressOriginString;
    int curLevel = 0;           // quality that ChangeVideoLv has set last
    size_t skills = 0;          // buttons that have one
    float showHurtTimer = 0.2f; // seconds that the flash stays
    float showHurtime = 0;      // that it has been shown
    bool isShowHurt = false;
    platform::Ref<platform::SceneObject> pauseRedPoint; // a gift waits
};

} // namespace Tessar
