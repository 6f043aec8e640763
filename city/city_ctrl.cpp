/*
 * Reports the city's progress to the server and applies what comes back to the local city. A Tos
 * method builds a FlatBuffers message and names the handler for its answer, and the matching Toc
 * method checks the result before it touches anything, logging a refusal. Completed cells take the
 * longest path: the answer is first matched to the city it was asked for, then updates progress
 * and cells, and may open the way to the final boss.
 */
#include "city/city_ctrl.h"

#include <algorithm>

#include "app/game.h"
#include "app/game_context.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "net/net_proxy.h"
#include "net/proto/city_generated.h"
#include "net/proto_read.h"
#include "services/analytics_sdk.h"
#include "services/city_proto_converter.h"
#include "ui/tip_helper.h"

namespace Tessar::OpenCity {

namespace {

// The cell must already be in the block's map. The flag is written to the data first, then the
// portal is shown if the cell has a grid object in the scene.
void OpenWayToFinalBoss(const AreaBlockVo& block, Pt pt) {
    auto* grid = block.gridVos->Find(pt);
    if (!grid)
        return utils::Debugger::LogError("the block {0} has no cell {1} for its final boss", block.id, pt.ToString());
    grid->bossId = GameConst::CityFinalBossFlag;
    TipHelper::ShowTip("通往关底首领的传送门已开启", {1, 1, 1, 1});
    if (auto place = CityAreaBlockManager::Instance().GetCityGrid(block, pt))
        place->ShowBossTransport(block.finalBossId);
}

// The player comes back to this city until the day is over.
void RememberCreation(int64_t time) {
    auto& city = CityAreaBlockManager::Instance().Data;
    // Difficulties count from 1 and the list from 0: difficulty 3 writes entry 2 and grows a
    // shorter list to three. A difficulty of 0 would wrap around as an unsigned index, hence the
    // check.
    if (!city || city->Difficulty < 1) return;
    size_t place = city->Difficulty - 1;
    if (city->lastCreateTimes.size() <= place) city->lastCreateTimes.resize(place + 1);
    city->lastCreateTimes[place] = time;
}

} // namespace

void CityCtrl::TosUpdateCity() {
    auto& city = CityAreaBlockManager::Instance().Data;
    if (!city) return;
    GameContext::NetClient->Request<Proto::UpdateCityTos>(
        {this, &CityCtrl::TocUpdateCity}, [&](auto& builder) { return CityProtoConverter::ToCityPo(builder, *city); });
}

void CityCtrl::TocUpdateCity(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::UpdateCityToc>();
    if (toc.result() != Proto::UpdateCityResultPo::Success)
        return utils::Debugger::LogError("上传失败:{0}", toc.result());
    RememberCreation(toc.lastCreateTime());
}

void CityCtrl::TosEnterNextGrid(platform::Vector3 playerPos, int curAreaId) {
    flatbuffers::FlatBufferBuilder builder;
    Proto::Vec3Po place(playerPos.x, playerPos.y, playerPos.z);
    // FlatBuffers copies the struct into the table, so a pointer to a local is enough.
    builder.Finish(Proto::CreateEnterNextGridTos(builder, &place, curAreaId));
    GameContext::NetClient->SendMessage<Proto::EnterNextGridTos>(builder, {this, &CityCtrl::TocEnterNextGrid});
}

void CityCtrl::TocEnterNextGrid(const Network::ProtoWrapper& wrapper) {
    if (wrapper.As<Proto::EnterNextGridToc>().result() != Proto::EnterNextGridResultPo::Success)
        utils::Debugger::LogError("同步区域位置失败");
}

void CityCtrl::TosCompleteGrid(int areaId, const std::vector<Pt>& pts) {
    flatbuffers::FlatBufferBuilder builder;
    std::vector<Proto::PtPo> gridPts;
    for (Pt pt : pts) gridPts.emplace_back(pt.x, pt.y);
    // The vector is an argument and so is finished before the table is begun; FlatBuffers doesn't
    // allow one to be built inside the other.
    builder.Finish(Proto::CreateCompleteGridTos(builder, areaId, builder.CreateVectorOfStructs(gridPts)));
    // The player may have gone on to a new city when the answer comes, whose blocks have the same ids.
    auto cells = [] {
        auto city = CityAreaBlockManager::CurrentCity();
        return city && !city->AreaBlocks.empty() ? city->AreaBlocks.front().gridVos : nullptr;
    };
    // The first block's cell map serves as the mark of a city. It is held weakly, so a waiting
    // request doesn't keep an old city's cells alive.
    GameContext::NetClient->SendMessage<Proto::CompleteGridTos>(
        builder, [this, cells, told = std::weak_ptr(cells())](const Network::ProtoWrapper& answer) {
            // Once locked, the old map can't be freed and its address reused, so equal pointers
            // mean the same city. If there was no city when the request was sent, lock gives null
            // and the answer is dropped.
            if (auto old = told.lock(); old && old == cells()) TocCompleteGrid(answer);
        });
}

void CityCtrl::TocCompleteGrid(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::CompleteGridToc>();
    if (toc.result() != Proto::CompleteGridResultPo::Success)
        return utils::Debugger::LogError("完成单元格同步失败：{0}", toc.result());
    auto city = CityAreaBlockManager::CurrentCity();
    if (!city) return;
    // Progress belongs to the whole city, so it is taken over even when the area id matches no
    // block.
    city->Progress = toc.progress();
    auto block = std::ranges::find(city->AreaBlocks, toc.areaId(), &AreaBlockVo::id);
    if (block != city->AreaBlocks.end()) {
        for (auto* grid : Each(toc.grids())) {
            if (!CityProtoConverter::IsReadable(*grid)) continue;
            auto vo = CityProtoConverter::ToGridVo(*grid);
            block->gridVos->Set(vo.pt, vo);
        }
        // Must follow the loop: storing a cell later could replace the entry that has just been
        // given the boss flag.
        if (auto* place = toc.finalBossPt()) OpenWayToFinalBoss(*block, {place->x(), place->y()});
    }
    CityHelper::ShowWorldProgress(true);
}

void CityCtrl::TosCompleteCityStep() {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Proto::CreateCompleteCityStepTos(builder));
    GameContext::NetClient->SendMessage<Proto::CompleteCityStepTos>(builder, {this, &CityCtrl::TocCompleteCityStep});
    // The message goes out even without a city; only the analytics need one. They are sent at
    // once, whatever the server answers.
    auto city = CityAreaBlockManager::CurrentCity();
    if (!city) return;
    AnalyticsSdk::FinishLevel(fmt::format("diff_{}", city->Difficulty));
    AnalyticsSdk::eventCustom(fmt::format("complete_city_diff_{}", city->Difficulty), true);
}

void CityCtrl::TocCompleteCityStep(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::CompleteCityStepToc>();
    if (toc.result() != Proto::CompleteCityStepResultPo::Success)
        return utils::Debugger::LogError("城市阶段完成同步出错");
    // The server's highest completed step is taken as it is, not counted up here, so a repeated
    // answer does no harm.
    GameContext::worldDifficulty = toc.maxCompleteStep();
}

} // namespace Tessar::OpenCity
