#pragma once

#include <string>

#include "platform/outside/services.h"

namespace Tessar {

// What the makers want to know of how the game is played. Where nothing counts it, all this does nothing.
struct AnalyticsSdk {
    static void Init();
    static void eventCustom(const std::string& eventName, bool withUserId);
    static void StartLevel(const std::string& level);
    static void FinishLevel(const std::string& level);
    static void FailLevel(const std::string& level);
    static void UserLogin(int userId);
    static void UserLogout(int userId);

    // With the user's id. A difficulty or another number becomes part of the name.
    static void EnterDiffCopy(int diff);
    static void DieInDiff(int diff);
    static void OpenEarth();
    static void PartUngrade(int diff);
    static void ShopOpen();
    static void ShopBuy();
    static void ShopBuyEx(int itemId, int priceType);
    static void ShopRefresh();
    static void InlayPart(int diff);
    static void DropPackGoods();
    static void PackFull();
    static void ReplaceWeapon();
    static void Advertisement();
    static void SkipNovice();
    static void ContinueNovice();
    static void GoldRelive(int times);
    static void FreeRelive(int times);
    static void DiamondRelive(int times);
    static void BuyTrainCount();
    static void BuyBossTrainCount();
    static void EnterTraining(int diff);
    static void EnterBossTrain(int diff);
    static void EnterCity(int diff);
    static void PlayTimeline(int index);
    static void BegintToGuide(int index);
    static void FinishGuideStep(int index);
    static void EnterCityFinalBoss(int diff, int bossId);
    static void KillBoss(int diff, int bossId);
    static void KillByBoss(int diff, int bossId);
    static void EnterNewCity(int cityId);

    // Without it, but with what is known of the dungeon run. Nothing reports these yet, nor those below.
    static void PlayerDead();
    static void MonsterDead(int monsterId);
    static void RoleSkill();
    static void SwitchWeapon(int weaponId, int oldWeaponId);
    static void CompleteLevel();

    // With neither.
    static void GetWeapon(int weaponId);
    static void EquipWeapon(int weaponId);
    static void InstallPart(int partId);
    static void ReplacePart(int partId, int oldPartId);
    static void GiveUpPart(const std::string& partSelect);
    static void StallBuy(int itemId);

private:
    static void Send(const std::string& eventName, const platform::outside::Attributes& attributes);
    static void SendOfUser(const std::string& eventName, platform::outside::Attributes attributes = {});
};

} // namespace Tessar
