/*
 * Saves the running game as one FlatBuffers record, written as hex text under a single preference
 * key, and reads it back. Store gathers purse, weapons, pack, city and training from the live
 * objects; Resume turns the text into bytes, verifies them and hands the record to LoginCtrl.
 * OfferGuide looks at the same key: once something is stored there, the tutorial is no longer
 * offered. The preference GUIDESCENE links it with Store, which writes nothing while the tutorial
 * is needed and that value is 0.
 */
#include "services/offline_game.h"

#include <charconv>
#include <fmt/ranges.h>

#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/boss_train_vo.h"
#include "net/proto/records_generated.h"
#include "net/proto_read.h"
#include "platform/prefs/prefs.h"
#include "platform/scene/scene.h"
#include "services/boss_train_proto_converter.h"
#include "services/city_proto_converter.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/login_ctrl.h"
#include "services/package_mgr.h"
#include "services/training_vo.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {

using flatbuffers::FlatBufferBuilder;
using flatbuffers::Offset;

namespace {

// FlatBuffers can't build one table inside another, so the items and their vector are finished
// before the PlayerPoBuilder is opened. Empty slots are skipped; each weapon keeps its slot number
// in cellId.
Offset<Proto::PlayerPo> ToPlayerPo(FlatBufferBuilder& builder) {
    std::vector<Offset<Proto::ItemPo>> weapons;
    for (int slot = 0; slot < WeaponCtrl::WeaponNum + WeaponCtrl::PackWeaponNum; ++slot) {
        auto carried = GameContext::hero->WeaponCtrl->ItemAt(slot);
        if (!carried) continue;
        // The slot is written into a copy, so that saving doesn't alter the item in play.
        auto item = carried->Clone();
        item->cellId = slot; // it may have changed hands since
        weapons.push_back(ItemProtoConverter::ToItemPo(builder, *item));
    }
    auto list = builder.CreateVector(weapons);
    auto& purse = PackageMgr::Instance();
    Proto::PlayerPoBuilder player(builder);
    player.add_gold(purse.gold);
    player.add_diamond(purse.diamond);
    player.add_tzCoin(purse.tzCoin);
    player.add_yzCoin(purse.yzCoin);
    player.add_weapons(list);
    return player.Finish();
}

// Empty cells are left out, so an item's place is known only from its own cellId, not from its
// position in the list.
Offset<Proto::PackPo> ToPackPo(FlatBufferBuilder& builder) {
    std::vector<Offset<Proto::ItemPo>> items;
    for (auto& item : PackageMgr::Instance().playerPackageItems)
        if (item) items.push_back(ItemProtoConverter::ToItemPo(builder, *item));
    return Proto::CreatePackPo(builder, PackageMgr::CellLimit, builder.CreateVector(items));
}

// Two digits make one byte: "0aff" becomes 10 and 255. An odd last digit is dropped, and a pair
// that doesn't start with a hex digit leaves 0. No error is reported here; Resume verifies the
// result.
std::vector<uint8_t> FromHex(std::string_view text) {
    std::vector<uint8_t> bytes(text.size() / 2);
    for (size_t i = 0; i < bytes.size(); ++i)
        std::from_chars(text.data() + 2 * i, text.data() + 2 * i + 2, bytes[i], 16);
    return bytes;
}

} // namespace

bool OfflineGame::OfferGuide() {
    auto& game = *GameContext::game;
    if (!game.config.keepGame || !game.config.needGuide || platform::prefs::Has(GamePlayerPrefs::OFFLINEGAME))
        return false;
    // Set before the scene loads, so that a Store during the tutorial finds 0 and writes nothing.
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::GUIDESCENE, 0);
    // Put in place before the load is started, so that it is there when the scene is ready.
    game.SceneLoadedAction = [] {
        UI::GetCreate(UI::MAIN); // for the hero, who shows his skills there
        Login::LoginCtrl::Instance().OfferGuide(1);
    };
    ResourceManager::Instance().LoadScene("Assets/Scenes/BackGround.scene");
    platform::scenes::Load("BackGround");
    return true;
}

void OfflineGame::Store() {
    auto& config = GameContext::game->config;
    if (!config.keepGame || !GameContext::hero) return;
    // Without a stored game Has stays false, and OfferGuide asks again at the next start.
    if (config.needGuide && PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0) return; // it begins anew
    FlatBufferBuilder builder;
    auto player = ToPlayerPo(builder);
    auto pack = ToPackPo(builder);
    auto& city = OpenCity::CityAreaBlockManager::Instance().Data;
    // A missing city is stored as a default one, and so is missing boss training below, so the
    // record has both tables in any case.
    auto cityPo = OpenCity::CityProtoConverter::ToCityPo(builder, city ? *city : OpenCity::CityVo());
    // Whoever gets past the check above needs no tutorial or has got beyond its start, so it is
    // recorded as finished.
    std::vector finished{Proto::CreateKeyValuePairPoDirect(builder, "Finish", "True")};
    auto guide = Proto::CreateGuidePoDirect(builder, &finished);
    int difficulty = GameContext::training ? GameContext::training->completeDifficulty : 0;
    auto training = Proto::CreateTrainingPo(builder, difficulty, 0, Proto::CreateChallengeInfoPo(builder));
    auto bossTrain = BossTrainProtoConverter::ToBossTrainPo(
        builder, GameContext::bossTrainData ? *GameContext::bossTrainData : BossTrainVo());
    // Opened only now that the nested tables are complete; from here on just their offsets are
    // added.
    Proto::GamePoBuilder game(builder);
    game.add_guide(guide);
    game.add_player(player);
    game.add_pack(pack);
    game.add_city(cityPo);
    game.add_training(training);
    game.add_bossTrain(bossTrain);
    builder.Finish(game.Finish());
    auto bytes = builder.GetBufferSpan();
    // The format applies to each byte: 10 and 255 become "0aff", which FromHex reads back. `bytes`
    // is a view into the builder, which must still exist here.
    platform::prefs::SetString(GamePlayerPrefs::OFFLINEGAME, fmt::format("{:02x}", fmt::join(bytes, "")));
}

bool OfflineGame::Resume() {
    auto text = platform::prefs::GetString(GamePlayerPrefs::OFFLINEGAME);
    if (!GameContext::game->config.keepGame || text.empty()) return false;
    auto bytes = FromHex(text);
    // Offsets and bounds are verified before any field is read, so a text that was cut short ends
    // as null instead of being read past its end.
    auto* game = flatbuffers::Verifier(bytes.data(), bytes.size()).VerifyBuffer<Proto::GamePo>(nullptr)
                     ? flatbuffers::GetRoot<Proto::GamePo>(bytes.data())
                     : nullptr;
    // A record can pass the verifier and still lack optional tables, so player and pack are tested
    // on their own.
    if (!game || !game->player() || !game->pack()) {
        utils::Debugger::LogError("the stored offline game is damaged: a new one begins");
        return false;
    }
    // `game` points into `bytes`, which is freed when this function returns.
    Login::LoginCtrl::Instance().Continue(*game);
    return true;
}

} // namespace Tessar
