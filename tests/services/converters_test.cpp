/*
 * Checks that items, dungeon runs, boss training, training progress, cities, mails and awards
 * survive the way between the game's view objects and their flatbuffers tables. The round trips
 * fill an object, write it into a Record, read that into an object that still holds other data,
 * and compare fields or the bytes of a second writing. The damage tests start from the mutable
 * form of a table, break it, pack it, and expect a refusal or a sound remainder, counting the
 * logged errors. Item and difficulty expectations rest on the small config tables that the fixture
 * writes first.
 */
#include <gmock/gmock.h>

#include "app/data/data_loader.h"
#include "app/data/difficulty_tables.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_vo.h"
#include "foundation/random_mananger.h"
#include "guide/boss_train_vo.h"
#include "net/proto/mail_generated.h"
#include "net/proto/records_generated.h"
#include "services/boss_train_proto_converter.h"
#include "services/city_proto_converter.h"
#include "services/dungeon_vo.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/mail_proto_converter.h"
#include "services/room_proto_converter.h"
#include "services/setting_vo.h"
#include "services/training_proto_converter.h"
#include "services/training_vo.h"
#include "tests/support/item.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using flatbuffers::FlatBufferBuilder;
using testing::ElementsAre;
using testing::IsEmpty;

// A finished record, which lives as long as this does.
template <class Table> struct Record {
    template <class Write> explicit Record(Write write) { builder.Finish(flatbuffers::Offset<Table>(write(builder))); }
    explicit Record(const typename Table::NativeTableType& values) { builder.Finish(Table::Pack(builder, &values)); }
    // The reference points into the builder's buffer and dies with the Record. A temporary such as
    // *Record<Proto::ItemPo>(po) lasts to the end of the full expression, long enough for the
    // converter that reads it.
    const Table& operator*() const { return *flatbuffers::GetRoot<Table>(builder.GetBufferPointer()); }
    const Table* operator->() const { return &**this; }
    // Equal bytes ask for more than equal fields: a default that was written and one that was left
    // out read alike, but differ here.
    std::string Bytes() const { return {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()}; }
    FlatBufferBuilder builder;
};

struct ConverterTest : testing::Test {
    ConverterTest() {
        // The rows differ by what they leave out: 12 has no quality, 31 has no row in the Key
        // table, and 40 is neither weapon, part nor key.
        world.WriteTable("Item", R"(
            {"id": 10, "gType": 4, "quality": 3}, {"id": 11, "gType": 4, "quality": 9}, {"id": 12, "gType": 4},
            {"id": 20, "gType": 2, "quality": 2}, {"id": 30, "gType": 5, "quality": 3}, {"id": 31, "gType": 5},
            {"id": 40, "gType": 3})");
        world.WriteTable("Key", R"({"id": 30, "relateAffix": [7, 7]})");
        world.WriteTable("BossTrainLevelDifficulty",
                         R"({"id": 1, "difficulty": 2, "level": 1}, {"id": 2, "difficulty": 2, "level": 5})");
    }

    static Record<Proto::ItemPo> Written(const ItemVo& item) {
        return Record<Proto::ItemPo>([&](auto& builder) { return ItemProtoConverter::ToItemPo(builder, item); });
    }

    World world;
    LogCapture log;
};

// The slots for parts follow the quality up to a limit: quality 3 gives 3, quality 9 gives 6, and
// the row without a quality gives none.
TEST_F(ConverterTest, FreshItemsHaveTheDataOfTheirKind) {
    EXPECT_EQ(MakeItem(10)->weapon->parts.size(), 3u);
    EXPECT_EQ(MakeItem(11)->weapon->parts.size(), 6u);
    EXPECT_EQ(MakeItem(12)->weapon->parts.size(), 0u);
    EXPECT_EQ(MakeItem(30)->key->affixId, 7);
    EXPECT_EQ(MakeItem(31)->key->affixId, 0);
    EXPECT_TRUE(MakeItem(20)->part);
    auto drug = MakeItem(40);
    EXPECT_TRUE(!drug->part && !drug->weapon && !drug->key);
    EXPECT_EQ(drug->itemNum, 1);
}

TEST_F(ConverterTest, AFreshItemIsWrittenWithoutWhatItLacks) {
    auto po = Written(*MakeItem(10));
    // The accessors return the default for an absent field, so they can't tell a missing oid from
    // a zero one. The generated class inherits Table privately, hence the cast; CheckField then
    // looks for the slot itself.
    auto& slots = reinterpret_cast<const flatbuffers::Table&>(*po);
    for (auto absent : {Proto::ItemPo::VT_OID, Proto::ItemPo::VT_CELLID, Proto::ItemPo::VT_KEY, Proto::ItemPo::VT_PART})
        EXPECT_FALSE(slots.CheckField(absent)) << absent;
    EXPECT_EQ(po->itemNum(), 1);
    EXPECT_EQ(po->weapon()->weaponHole(), 3);
    EXPECT_TRUE(po->weapon()->parts() && po->weapon()->parts()->size() == 0);
    EXPECT_TRUE(po->weapon()->affixIds() && po->weapon()->affixIds()->size() == 0);
}

TEST_F(ConverterTest, ReadingAWeaponInPlaceKeepsThePartsThatStay) {
    auto weapon = MakeItem(10, 5), stays = MakeItem(20, 9, 0), goes = MakeItem(20, 7, 1);
    weapon->weapon->parts = {stays, goes, nullptr};
    auto sent = MakeItem(10, 5, 4);
    // In the sent state part 9 has moved from slot 0 to slot 2, part 12 is new in slot 1, and part
    // 7 is gone.
    sent->weapon->parts = {nullptr, MakeItem(20, 12, 1), MakeItem(20, 9, 2)};
    sent->weapon->parts[2]->part->exp = 33;
    sent->weapon->affixIds = {4, 5};
    sent->weapon->composeExp = 40;
    // Kept to compare addresses: reading must fill the weapon data that is there, or whoever holds
    // it would go on seeing the old values.
    auto heldWeapon = weapon->weapon;

    ItemProtoConverter::ToItemVo(*Written(*sent), *weapon);
    EXPECT_EQ(weapon->cellId, 4);
    EXPECT_EQ(weapon->weapon, heldWeapon);
    auto& parts = weapon->weapon->parts;
    ASSERT_EQ(parts.size(), 3u);
    EXPECT_EQ(parts[0], nullptr);
    EXPECT_EQ(parts[1]->oid, 12);
    EXPECT_EQ(parts[2], stays);
    EXPECT_EQ(stays->part->exp, 33);
    EXPECT_THAT(weapon->weapon->affixIds, ElementsAre(4, 5));
    EXPECT_EQ(weapon->GetItemComposeExp(), 40);
}

TEST_F(ConverterTest, DamagedItemsKeepWhatIsSound) {
    Proto::ItemPoT po;
    po.itemId = 10;
    po.weapon = std::make_unique<Proto::WeaponPoT>();
    po.weapon->weaponHole = 2;
    // With two holes, cells 0 and 1 exist. Cells -1 and 2 lie outside and account for the two
    // errors, while the last two parts both claim cell 1. Their oids run from 100 to 103, because
    // the size is taken before the push.
    for (int cell : {-1, 2, 1, 1}) {
        auto part = std::make_unique<Proto::ItemPoT>();
        part->itemId = 20;
        part->cellId = cell;
        part->oid = static_cast<int>(100 + po.weapon->parts.size());
        po.weapon->parts.push_back(std::move(part));
    }
    auto item = ItemProtoConverter::ToItemVo(*Record<Proto::ItemPo>(po));
    ASSERT_EQ(item->weapon->parts.size(), 2u);
    EXPECT_EQ(item->weapon->parts[0], nullptr);
    EXPECT_EQ(item->weapon->parts[1]->oid, 103) << "the later one holds the slot";
    EXPECT_EQ(log.errors.size(), 2u);

    // The hole count sizes a vector. Taken as it is, -1 would turn into an enormous size and
    // INT_MAX into some two thousand million slots, so the converter has to bound it.
    for (int hole : {-1, INT_MAX}) {
        po.weapon->weaponHole = hole;
        EXPECT_LE(ItemProtoConverter::ToItemVo(*Record<Proto::ItemPo>(po))->weapon->parts.size(), 100u);
    }
    po.weapon = nullptr;
    EXPECT_TRUE(ItemProtoConverter::ToItemVo(*Record<Proto::ItemPo>(po))->weapon->parts.empty());
    po.itemId = 999;
    po.itemNum = 4;
    auto unknown = ItemProtoConverter::ToItemVo(*Record<Proto::ItemPo>(po));
    EXPECT_EQ(unknown->config, nullptr);
    EXPECT_EQ(unknown->itemNum, 4);
    EXPECT_EQ(unknown->GetItemComposeExp(), 0);
}

TEST_F(ConverterTest, ClonesShareThePartItemsOnly) {
    auto weapon = MakeItem(10);
    weapon->weapon->parts[1] = MakeItem(20);
    weapon->SetItemComposeExp(40);
    auto clone = weapon->Clone();
    clone->SetItemComposeExp(50);
    // Changing a slot of the clone must not show in the original, whose slot 0 stays empty. Slot 1
    // holds the same part item in both, so a change to that item would reach both weapons.
    clone->weapon->parts[0] = clone->weapon->parts[1];
    EXPECT_EQ(weapon->GetItemComposeExp(), 40);
    EXPECT_EQ(weapon->weapon->parts[0], nullptr);
    EXPECT_EQ(weapon->weapon->parts[1], clone->weapon->parts[1]);
}

TEST_F(ConverterTest, ItemsCompareByQualityThenId) {
    auto unknown = std::make_shared<ItemVo>();
    unknown->itemId = 15;
    // Among items with a config, quality 2 is below 3, equal quality lets id 30 beat 10, and two
    // items of id 10 are equal. Where one has no config the ids alone decide: 11 against 15 gives
    // -1 in spite of quality 9, and 20 against 15 gives 1.
    struct {
        int expected;
        std::shared_ptr<ItemVo> a, b;
    } cases[] = {
        {-1, MakeItem(20), MakeItem(10)}, {1, MakeItem(30), MakeItem(10)}, {0, MakeItem(10), MakeItem(10)},
        {-1, MakeItem(11), unknown},      {1, MakeItem(20), unknown},
    };
    for (auto& c : cases) EXPECT_EQ(c.a->CompareTo(*c.b), c.expected) << c.a->itemId << " and " << c.b->itemId;
}

TEST_F(ConverterTest, ADungeonRunComesBackAsItWas) {
    Model::DungeonVo run;
    run.type = Proto::DungeonTypePo::City;
    run.difficulty = 3;
    run.playMode = 2;
    run.affixIds = {5, 6, 7};
    run.layerStyles = {{1, 2, 300}, {4, 5, 6}};
    run.gridPt = {7, 8};
    run.curLayer = std::make_shared<Model::LayerVo>();
    run.curLayer->index = 1;
    run.curLayer->curRoomIndex = 1;
    auto start = std::make_shared<Model::RoomVo>(), boss = std::make_shared<Model::RoomVo>();
    start->type = RoomStyle::Start;
    // The list is present but holds no waves, which isn't the same as no list. It goes out as an
    // empty vector and comes back as absent.
    start->enemyWaves.emplace();
    // This doesn't match the room's position, which is 1. The reader numbers the rooms by
    // position, so 9 comes back as 1, and the bytes compared at the end don't depend on it.
    boss->index = 9;
    boss->type = RoomStyle::Boss;
    boss->direction = Direction::Down;
    boss->pt = {0, -2};
    boss->doorPt = {1, -1};
    boss->eventData = Model::EventRoomVo{4, {}};
    // The wire keeps one signed byte for this, so 130 - 256 = -126 is read back. Writing -126
    // gives the same byte again.
    boss->floorId = 130;
    boss->wallId = 3;
    boss->bossId = 7301;
    boss->enemyWaves = {{{{1001, 2}, {1002, 1}}}, {}};
    boss->complete = true;
    run.curLayer->rooms = {start, boss};
    auto write = [&](auto& builder) { return RoomProtoConverter::ToDungeonPo(builder, run); };
    Record<Proto::DungeonPo> po(write);
    EXPECT_TRUE(po->curLayer()->rooms()->Get(0)->enemyWaves());
    EXPECT_TRUE(po->curLayer()->rooms()->Get(0)->doorPt());
    EXPECT_FALSE(po->curLayer()->rooms()->Get(0)->eventData());
    EXPECT_TRUE(po->curLayer()->rooms()->Get(1)->eventData()->items());

    Model::DungeonVo back;
    // Leftovers that the reader has to replace and not extend: an affix, a style or a room too
    // many would show in the bytes at the end.
    back.affixIds = {1};
    back.layerStyles.resize(5);
    back.curLayer = std::make_shared<Model::LayerVo>(*run.curLayer);
    ASSERT_TRUE(RoomProtoConverter::ToDungeonVo(*po, back));
    auto& rooms = back.curLayer->rooms;
    ASSERT_EQ(rooms.size(), 2u);
    EXPECT_EQ(rooms[1]->index, 1);
    EXPECT_EQ(rooms[1]->floorId, -126) << "one byte on the wire";
    EXPECT_FALSE(rooms[0]->enemyWaves);
    EXPECT_FALSE(rooms[0]->eventData);

    // Apart from that nothing differs, so written again it gives the same bytes.
    start->enemyWaves.reset();
    Record<Proto::DungeonPo> again([&](auto& builder) { return RoomProtoConverter::ToDungeonPo(builder, back); });
    // The writer holds run by reference, so calling it anew sees that the waves are gone, while po
    // still has the bytes from before.
    EXPECT_EQ(again.Bytes(), Record<Proto::DungeonPo>(write).Bytes());
}

TEST_F(ConverterTest, ADamagedRunIsRefusedAndChangesNothing) {
    auto damaged = [](auto damage) {
        Proto::DungeonPoT po;
        // A mark that would show in run if a refused reading had begun to write before it finished
        // checking.
        po.difficulty = 9;
        po.curLayer = std::make_unique<Proto::LayerPoT>();
        auto room = std::make_unique<Proto::RoomPoT>();
        room->roomPt = std::make_unique<Proto::PtPo>();
        room->doorPt = std::make_unique<Proto::PtPo>();
        po.curLayer->rooms.push_back(std::move(room));
        damage(po);
        return Record<Proto::DungeonPo>(po);
    };
    Model::DungeonVo run;
    run.curLayer = std::make_shared<Model::LayerVo>();
    EXPECT_FALSE(RoomProtoConverter::ToDungeonVo(*damaged([](auto& po) { po.curLayer = nullptr; }), run));
    EXPECT_FALSE(
        RoomProtoConverter::ToDungeonVo(*damaged([](auto& po) { po.curLayer->rooms[0]->doorPt = nullptr; }), run));
    // The single room has index 0, so 1 is just past the end. Without rooms, as in the next case,
    // even the default index 0 is outside.
    EXPECT_FALSE(RoomProtoConverter::ToDungeonVo(*damaged([](auto& po) { po.curLayer->curRoomIndex = 1; }), run));
    EXPECT_FALSE(RoomProtoConverter::ToDungeonVo(*damaged([](auto& po) { po.curLayer->rooms.clear(); }), run));
    EXPECT_EQ(run.difficulty, 0);
    EXPECT_EQ(log.errors.size(), 4u);
    // The same run without damage is accepted, so the refusals above came from the damage and not
    // from the groundwork.
    EXPECT_TRUE(RoomProtoConverter::ToDungeonVo(*damaged([](auto&) {}), run));
}

TEST_F(ConverterTest, BossTrainingComesBackWithItsRows) {
    BossTrainVo run;
    run.difficulty = 2;
    run.curRoomIndex = 1;
    run.maxCompleteDifficulty = 1;
    run.challengeCount = 3;
    run.challengeCountTime = 1'600'000'000'000;
    run.resetTimes = 1;
    run.reliveTimes = 2;
    run.rooms.resize(3);
    run.rooms[1].type = Proto::BossTrainRoomTypePo::Boss;
    // The number differs from the position and must come back as 5: here the index travels with
    // the room, unlike in a dungeon run.
    run.rooms[1].index = 5;
    run.rooms[1].level = 5;
    run.rooms[1].mainBossId = 7301;
    run.rooms[1].extraBossIds = {7302, 7303};
    run.rooms[1].complete = true;
    run.rooms[2].type = Proto::BossTrainRoomTypePo::Crate;
    run.rooms[2].level = 6;
    run.rooms[2].awardGet = true;
    auto write = [](const BossTrainVo& vo) {
        return Record<Proto::BossTrainPo>(
            [&](auto& builder) { return BossTrainProtoConverter::ToBossTrainPo(builder, vo); });
    };
    auto po = write(run);
    EXPECT_FALSE(po->rooms()->Get(0)->bossIds());
    BossTrainVo back;
    back.rooms.resize(7);
    BossTrainProtoConverter::ToBossTrainVo(back, *po);
    EXPECT_EQ(write(back).Bytes(), po.Bytes());
    EXPECT_EQ(back.rooms[1].index, 5);
    // The config is looked up while reading, by difficulty and level together: 2 and 5 find row 2,
    // and for level 6 there is no row, which leaves null.
    EXPECT_EQ(back.rooms[1].config->id, 2);
    EXPECT_EQ(back.rooms[2].config, nullptr);

    EXPECT_FALSE(write({})->rooms());
}

TEST_F(ConverterTest, TrainingProgressIsReplaced) {
    Proto::TrainingPoT po;
    po.completeDifficulty = 2;
    // The star is the size after the push, which makes the rows (2, 1), (1, 2) and (2, 3).
    // Difficulty 2 comes twice, and GetStar answers with the first.
    for (int difficulty : {2, 1, 2}) {
        po.levelInfos.push_back(std::make_unique<Proto::TrainingLevelPoT>());
        po.levelInfos.back()->difficulty = difficulty;
        po.levelInfos.back()->star = static_cast<int>(po.levelInfos.size());
    }
    TrainingVo training;
    training.levelInfos = {{6, 3, true}};
    training.challengeCount = 4;
    TrainingProtoConverter::ToTrainingVo(training, *Record<Proto::TrainingPo>(po));
    EXPECT_EQ(training.challengeCount, 4) << "no counters came";
    EXPECT_EQ(training.GetStar(2), 1);
    EXPECT_EQ(training.GetStar(6), 0);
    EXPECT_FALSE(training.GetAwardGet(6));
    training.SetStar(1, 3);
    // SetStar changes the row that exists for 1 but adds one for 5, so the three rows that came
    // become four.
    training.SetStar(5, 2);
    EXPECT_EQ(training.GetStar(1), 3);
    EXPECT_EQ(training.levelInfos.size(), 4u);

    // The counters travel in a table of their own. While it was absent the old count of 4 stood;
    // now its unset challengeCount is a real 0 and replaces it.
    po.challengeInfo = std::make_unique<Proto::ChallengeInfoPoT>();
    po.challengeInfo->resetTimes = 2;
    TrainingProtoConverter::ToTrainingVo(training, *Record<Proto::TrainingPo>(po));
    EXPECT_EQ(training.challengeCount, 0);
    EXPECT_EQ(training.resetTimes, 2);
}

struct CityTest : ConverterTest {
    CityTest() {
        city.CityId = 4;
        city.BuildCellSize = 4;
        city.Difficulty = 2;
        city.Progress = 1;
        city.HeroIndex = 1;
        city.ReliveTimes = 3;
        city.position = {1.5f, 0, -3};
        city.lastCreateTimes = {0, 1'600'000'000'000};
        city.AreaBlocks.resize(2);
        auto& first = city.AreaBlocks[0];
        first.id = 1;
        first.postLink = Direction::Right;
        first.finalBossId = 7301;
        // The order is not a sorted one, so the comparison of bytes also notices a container that
        // gives the cells back in another order.
        for (int x : {5, 2, 9})
            first.gridVos->Set({x, 1}, {.pt = {x, 1},
                                        .parentPt = {x, 0},
                                        .type = SpAreaType::Copy,
                                        .bossId = -1,
                                        .copy = {.id = 11, .affixIds = {3}, .complete = true},
                                        .battleComplete = true});
        first.BattleVos->push_back(std::make_shared<OpenCity::BattleGridVo>(
            OpenCity::BattleGridVo{{1, 1}, {{1, 1}, {1, 2}, {2, 2}}, {4, 5, 6}, true, 8}));
        city.AreaBlocks[1].id = 2;
        city.AreaBlocks[1].pt = {1, 0};
    }
    static Record<Proto::CityPo> Write(const OpenCity::CityVo& vo) {
        return Record<Proto::CityPo>(
            [&](auto& builder) { return OpenCity::CityProtoConverter::ToCityPo(builder, vo); });
    }
    OpenCity::CityVo city;
};

TEST_F(CityTest, ComesBackAsItWas) {
    // The writer takes this from the global context, not from the city, and sends it as
    // maxCompleteStep. It has to stay the same until the last comparison, which writes twice more.
    GameContext::worldDifficulty = 6;
    auto po = Write(city);
    EXPECT_EQ(po->maxCompleteStep(), 6);
    EXPECT_TRUE(po->areas()->Get(0)->battles());
    EXPECT_FALSE(po->areas()->Get(1)->battles());

    OpenCity::CityVo back;
    // InitialAreaBlockNum outlasts the reading, while ReliveTimes is set to 0: the 1 in back goes,
    // and the 3 in city isn't brought over.
    back.InitialAreaBlockNum = 3;
    back.ReliveTimes = 1;
    back.AreaBlocks.resize(9);
    ASSERT_TRUE(OpenCity::CityProtoConverter::ToCityVo(*po, back));
    EXPECT_EQ(back.ReliveTimes, 0);
    EXPECT_EQ(back.InitialAreaBlockNum, 3);
    ASSERT_EQ(back.AreaBlocks.size(), 2u);
    // The fixture sets no prevLink. The reader works it out: nothing comes before the first area,
    // and the second takes Right from the first one's postLink.
    EXPECT_EQ(back.AreaBlocks[0].prevLink, Direction::None);
    EXPECT_EQ(back.AreaBlocks[1].prevLink, Direction::Right);
    auto& cell = *back.AreaBlocks[0].gridVos->Find({2, 1});
    EXPECT_EQ(cell.copy.id, 11);
    EXPECT_TRUE(cell.copy.complete && cell.battleComplete);
    EXPECT_EQ(back.AreaBlocks[0].BattleVos->at(0)->rangePtList[2], (OpenCity::Pt{2, 2}));
    EXPECT_EQ(Write(back).Bytes(), Write(city).Bytes()) << "cells keep their order, too";
}

TEST_F(CityTest, ADamagedCityIsRefusedAndChangesNothing) {
    // With two areas, curAreaId 2 is refused as a position past the end, even though an area with
    // the id 2 exists. The last damage leaves three points with two decoration values, and the
    // lists must be equally long.
    std::function<void(Proto::CityPoT&)> damages[] = {
        [](auto& po) { po.playerPos = nullptr; },
        [](auto& po) { po.curAreaId = 2; },
        [](auto& po) { po.areas[1]->pt = nullptr; },
        [](auto& po) { po.areas[0]->grids[2]->parentPt = nullptr; },
        [](auto& po) { po.areas[0]->battles[0]->rangeDecorateList.pop_back(); },
    };
    OpenCity::CityVo back;
    for (auto& damage : damages) {
        Proto::CityPoT po;
        // Unpacked afresh for each damage, so that they don't add up and a refusal can be put down
        // to one of them.
        Write(city)->UnPackTo(&po);
        damage(po);
        EXPECT_FALSE(OpenCity::CityProtoConverter::ToCityVo(*Record<Proto::CityPo>(po), back));
        EXPECT_EQ(back.CityId, 0);
    }
    EXPECT_EQ(log.errors.size(), std::size(damages));
}

TEST_F(ConverterTest, MailsAndAwards) {
    Proto::MailPoT po;
    po.mailId = 5;
    po.status = Proto::MailStatusPo::AlreadyGet;
    po.subject = "你好";
    MailVo mail = MailProtoConverter::ToMailVo(*Record<Proto::MailPo>(po));
    EXPECT_EQ(mail.subject, "你好");
    EXPECT_EQ(mail.status, Proto::MailStatusPo::AlreadyGet);
    EXPECT_THAT(mail.award.items, IsEmpty());

    po.award = std::make_unique<Proto::AwardPoT>();
    po.award->yzCoin = 3;
    for (int count : {3, 0, INT_MAX}) {
        po.award->items.push_back(std::make_unique<Proto::AwardItemPoT>());
        po.award->items.back()->itemId = 5;
        po.award->items.back()->itemNum = count;
        po.award->items.back()->isNew = true;
    }
    Record<Proto::MailPo> record(po);
    mail = MailProtoConverter::ToMailVo(*record);
    EXPECT_EQ(mail.award.yzCoin, 3);
    ASSERT_EQ(mail.award.items.size(), 3u);
    EXPECT_EQ(mail.award.items[0].itemNum, 3);
    // Split into single pieces, 3 gives three items, 0 gives none and INT_MAX stops at 1000, which
    // makes 1003. The limit holds for a row, not for the sum.
    auto split = MailProtoConverter::ToAwardVo(*record->award(), true);
    EXPECT_EQ(split.items.size(), 1003u) << "no more than anybody could look at";
    EXPECT_EQ(split.items[2].itemNum, 1);
    EXPECT_TRUE(split.items[2].isNew);
}

TEST(SettingVo, KeepsEachKeyOnceAndReadsWholeNumbers) {
    SettingVo setting;
    setting.Set("audio_bgm", "10");
    setting.Set("graphics", "2");
    setting.Set("audio_bgm", "30");
    ASSERT_EQ(setting.pairs.size(), 2u);
    EXPECT_EQ(setting.pairs[0].value, "30");
    EXPECT_EQ(setting.GetInt("audio_bgm", 50), 30);
    // The whole text must be a number that fits an int: 3x and 3.5 aren't read as 3, and
    // 9999999999 is beyond 2147483647. The fallback is given instead.
    for (const char* text : {"", "x", "3x", "3.5", "9999999999"}) {
        setting.Set("graphics", text);
        EXPECT_EQ(setting.GetInt("graphics", 1), 1) << text;
    }
    EXPECT_EQ(setting.GetInt("none", 7), 7);
}

} // namespace
} // namespace Tessar
