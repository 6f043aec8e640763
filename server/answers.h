/*
 * Declares one overload of Answer for each request, so the type of the message picks the rule that
 * handles it. A handler gets the player and the request and returns the reply by value; Refuse
 * ends it early with a result code. The groups name the source files that their handlers belong
 * to.
 */
#pragma once
// The rules: what each request of a logged-in player does, and its answer. Anything sent besides is pushed.

#include "net/proto/city_generated.h"
#include "net/proto/common_generated.h"
#include "net/proto/dungeon_generated.h"
#include "net/proto/login_generated.h"
#include "net/proto/mail_generated.h"
#include "net/proto/pack_generated.h"
#include "net/proto/shop_generated.h"
#include "server/player.h"

namespace Tessar::Server {

// ANSWER(GetMail) becomes a function from GetMailTosT to GetMailTocT. The semicolon is part of the
// macro, so the lines below need none.
#define ANSWER(Name) Proto::Name##TocT Answer(Player& player, const Proto::Name##TosT& tos);

// debug.cpp
ANSWER(DebugCommand)

// guide.cpp
ANSWER(UpdateGuide)
ANSWER(CleanWeaponPack)
ANSWER(ChangeNoviceStep)
ANSWER(SkipAllNoviceStep)
ANSWER(UpdateSetting)

// shop.cpp
ANSWER(ShopData)
ANSWER(ShopRefresh)
ANSWER(ShopBuy)
ANSWER(GetGiftFromCode)
ANSWER(AdsDailyAwardData)
ANSWER(GetAdsDailyAward)

// city.cpp
ANSWER(UpdateCity)
ANSWER(EnterNextGrid)
ANSWER(CompleteGrid)
ANSWER(CompleteCityStep)

// dungeon.cpp
ANSWER(UpdateCopy)
ANSWER(ChangeSceneType)
ANSWER(CompleteTraining)
ANSWER(BuyTrainingChallengeCount)
ANSWER(RefreshTrainingChallengeCount)
ANSWER(CompleteRoom)
ANSWER(PlayerDie)
ANSWER(PlayerRelive)
ANSWER(GetReliveInfo)

// boss_train.cpp
ANSWER(RefreshBossTrainChallengeCount)
ANSWER(BuyBossTrainChallengeCount)
ANSWER(EnterBossTrain)
ANSWER(EnterBossTrainRoom)
ANSWER(CompleteBossTrainRoom)

// weapons.cpp
ANSWER(MoveWeapon)
ANSWER(SwitchWeapon)
ANSWER(WeaponCompose)
ANSWER(PartInlay)
ANSWER(PartUpgrade)
ANSWER(PartUnload)

// pack.cpp
ANSWER(GetItem)
ANSWER(GetGold)
ANSWER(DiscardItem)
ANSWER(GetDay2Award)
ANSWER(ArrangePack)
ANSWER(SellItem)

// mail.cpp
ANSWER(GetMail)
ANSWER(GetMailAttachments)
ANSWER(MailDelete)
ANSWER(MailOneKeyDelete)
ANSWER(MailOneKeyGet)

#undef ANSWER

template <class Toc, class Result> Toc Refuse(Toc& toc, Result result) {
    // Whatever the reply holds already goes along with the result. It is moved out, so the caller
    // must return at once and not use toc again.
    toc.result = result;
    return std::move(toc);
}

// The record must not be null.
template <class T> std::unique_ptr<T> Copy(const std::unique_ptr<T>& record) { return std::make_unique<T>(*record); }

} // namespace Tessar::Server
