/*
 * One list of numbers and names drives the rest: PROTO_MESSAGES hands each pair to the macro it is
 * given, and three passes make the enum, the declarations of the tables and the way from a table's
 * type to its number. A message is therefore added in one place. Both of its tables get the same
 * number, which is how NetProxy leads an answer to the handler given with the request.
 */
#pragma once
// All messages by number. Each has two tables: <Name>Tos goes to the server, <Name>Toc comes from it.

#include <cstdint>

// clang-format off
#define PROTO_MESSAGES(MESSAGE)                                                                                       \
    MESSAGE(1, Heartbeat) MESSAGE(2, DebugCommand)                                                                    \
    MESSAGE(100, AccountRegister) MESSAGE(101, AccountLogin) MESSAGE(102, SDKVerify) MESSAGE(103, GameLogin)          \
    MESSAGE(104, KickOff) MESSAGE(105, GuestLogin)                                                                    \
    MESSAGE(200, UpdateGuide) MESSAGE(201, CleanWeaponPack) MESSAGE(202, ChangeNoviceStep)                            \
    MESSAGE(203, SkipAllNoviceStep)                                                                                   \
    MESSAGE(300, ShopData) MESSAGE(301, ShopRefresh) MESSAGE(302, ShopBuy)                                            \
    MESSAGE(400, UpdateSetting)                                                                                       \
    MESSAGE(500, UpdateCity) MESSAGE(501, EnterNextGrid) MESSAGE(502, CompleteGrid) MESSAGE(503, CompleteCityStep)    \
    MESSAGE(600, UpdateCopy) MESSAGE(601, ChangeSceneType) MESSAGE(602, CompleteTraining)                             \
    MESSAGE(604, BuyTrainingChallengeCount) MESSAGE(605, RefreshTrainingChallengeCount) MESSAGE(606, CompleteRoom)    \
    MESSAGE(700, MoveWeapon) MESSAGE(701, PartInlay) MESSAGE(702, PartUpgrade) MESSAGE(703, PartUnload)               \
    MESSAGE(704, UpdatePack) MESSAGE(705, GetItem) MESSAGE(706, GetGold) MESSAGE(707, DiscardItem)                    \
    MESSAGE(708, GetDay2Award) MESSAGE(709, ArrangePack) MESSAGE(710, SellItem)                                       \
    MESSAGE(800, UpdatePlayerAttr) MESSAGE(801, SwitchWeapon) MESSAGE(802, PlayerDie) MESSAGE(803, PlayerRelive)      \
    MESSAGE(804, GetReliveInfo)                                                                                       \
    MESSAGE(900, WeaponCompose)                                                                                       \
    MESSAGE(1000, GetMail) MESSAGE(1001, NotifyNewMail) MESSAGE(1002, GetMailAttachments) MESSAGE(1003, MailDelete)   \
    MESSAGE(1004, MailOneKeyDelete) MESSAGE(1005, MailOneKeyGet)                                                      \
    MESSAGE(1100, GetGiftFromCode) MESSAGE(1101, BroadcastTip)                                                        \
    MESSAGE(1200, RefreshBossTrainChallengeCount) MESSAGE(1201, BuyBossTrainChallengeCount)                           \
    MESSAGE(1202, EnterBossTrain) MESSAGE(1203, EnterBossTrainRoom) MESSAGE(1204, CompleteBossTrainRoom)              \
    MESSAGE(1300, AdsDailyAwardData) MESSAGE(1301, GetAdsDailyAward)
// clang-format on

namespace Tessar::Proto {

// Each pass defines its macro just before use and removes it afterwards, so these short-lived
// names don't reach the files that include this one. PROTO_MESSAGES itself stays defined.
#define PROTO_NUMBER(number, Name) Name = number,
// MESSAGE(707, DiscardItem) becomes DiscardItem = 707. Gaps such as 603 do no harm, but 0 has to
// stay free for None. A name used twice doesn't compile; a number used twice does, and its two
// messages would then share one handler, so a new number has to be checked by hand.
enum class ProtoType : int32_t { None = 0, PROTO_MESSAGES(PROTO_NUMBER) };
#undef PROTO_NUMBER

// UpdateCity yields UpdateCityTos and UpdateCityToc. Declaring them is enough here, because the
// types serve only as template arguments; code that builds or reads a table needs its full
// definition.
#define PROTO_TABLES(number, Name)                                                                                     \
    struct Name##Tos;                                                                                                  \
    struct Name##Toc;
PROTO_MESSAGES(PROTO_TABLES)
#undef PROTO_TABLES

// The number that a table travels under; None for records.
template <class Table> inline constexpr ProtoType NumberOf = ProtoType::None;
// For Heartbeat, NumberOf<HeartbeatTos> and NumberOf<HeartbeatToc> both become
// ProtoType::Heartbeat. This pass needs the enum and the declared tables, so it comes last. A type
// outside the list keeps None, and the static_assert in NetProxy::SendMessage then refuses it at
// compile time.
#define PROTO_NUMBERS_OF(number, Name)                                                                                 \
    template <> inline constexpr ProtoType NumberOf<Name##Tos> = ProtoType::Name;                                      \
    template <> inline constexpr ProtoType NumberOf<Name##Toc> = ProtoType::Name;
PROTO_MESSAGES(PROTO_NUMBERS_OF)
#undef PROTO_NUMBERS_OF

} // namespace Tessar::Proto
