/*
 * Lists the difficulties, shows what the chosen one awards and starts a training run with it. Open
 * calls Init, which fills the list and selects an entry through SetSelect; that ends in
 * UpdateDifficulty, which redraws locks, button and awards. Progress comes from
 * GameContext::training, and without it nothing counts as completed. Difficulties count from 1 but
 * selectIndex from 0, so 1 is added wherever a difficulty is needed.
 */
#include "ui/ui_difficulty_select.h"

#include <sstream>

#include "app/audio_manager.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/guide_config.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "dungeon/dungeon_helper.h"
#include "dungeon/room_ctrl.h"
#include "net/proto/records_generated.h"
#include "platform/ui/button.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/training_vo.h"
#include "ui/item_cell.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

constexpr int Difficulties = 6;

int Completed() { return GameContext::training ? GameContext::training->completeDifficulty : 0; }

} // namespace

void DifficultyItem::Choose() {
    if (UIDifficultySelect::IsUnlocked(difficulty)) UI::Panel<UIDifficultySelect>()->SetSelect(difficulty - 1);
}

void UIDifficultySelect::Open() {
    UIBehaviour::Open();
    if (auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigUI>(AudioType::UICfg))
        AudioManager::Instance().PlaySE(sounds->LevelUIOpenClip, false);
    Init();
}

void UIDifficultySelect::Init() {
    std::vector<int> all;
    for (int difficulty = 1; difficulty <= Difficulties; ++difficulty) all.push_back(difficulty);
    _items->Fill(all, [](DifficultyItem& item, int difficulty) {
        item.difficulty = difficulty;
        item.name->text = DifficultyHelper::GetDifficultyName(difficulty);
    });
    // With 2 completed this picks index 2, which is difficulty 3. With all 6 completed, min(6, 5)
    // stays on the last entry. The list must be filled before, as SetSelect marks its cells.
    SetSelect(std::min(Completed(), Difficulties - 1));
}

void UIDifficultySelect::SetSelect(int index) {
    selectIndex = index;
    for (int i = 0; i < _items->Count(); ++i) _items->At<DifficultyItem>(i)->select->SetActive(i == index);
    UpdateDifficulty();
}

void UIDifficultySelect::UpdateDifficulty() {
    constexpr platform::Color Dark(0.5f, 0.5f, 0.5f, 0.5f), Bright(1, 1, 1, 1);
    for (int i = 0; i < _items->Count(); ++i) {
        auto item = _items->At<DifficultyItem>(i);
        // One more than the completed ones is open: with 2 completed, i = 0 to 2 are bright and
        // the rest dark.
        item->plate->color = IsUnlocked(i + 1) ? Bright : Dark;
        item->lock->SetActive(!IsUnlocked(i + 1));
    }
    _btnEnter->interactable = selectIndex >= 0;
    _weaponLayout->gameObject()->SetActive(selectIndex >= 0);
    bool taken = GameContext::training && GameContext::training->GetAwardGet(selectIndex + 1);
    _awardTitle->text = taken ? "奖励已领" : "通关奖励";
    _weaponLayout->Fill(Awards(), [](ItemCell& cell, const std::shared_ptr<const ItemCo>& item) { cell.Show(*item); });
}

std::vector<std::shared_ptr<const ItemCo>> UIDifficultySelect::Awards() const {
    if (selectIndex < 0 || LevelIds.empty()) return {};
    // The awards depend on the run's last level only, at the chosen difficulty.
    auto row = DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(selectIndex + 1, LevelIds.back());
    std::vector<std::shared_ptr<const ItemCo>> awards;
    // Without a row the string is empty, so the loop ends at once and the list stays empty.
    std::istringstream ids(row ? row->awardItemIds : "");
    // atoi stops at the underscore: "1001_2_50" gives item 1001, and its count and weight are not
    // used here. Ids without an item row are left out.
    for (std::string award; std::getline(ids, award, ',');) // "item_count_weight"
        if (auto item = DataLoader::Instance().GetItem(std::atoi(award.c_str()))) awards.push_back(item);
    return awards;
}

void UIDifficultySelect::OnButtonEnterClick() {
    Close();
    // A copy, so that the novice levels can take their place for this run while LevelIds stays
    // unchanged.
    auto levels = LevelIds;
    if (selectIndex < 0) {
        auto novice = ResourceManager::Instance().SyncLoad<NoviceConfig>("Prefabs/Config/NoviceConfig.asset");
        levels = novice ? novice->levels : std::vector<int>();
    }
    // Without a choice selectIndex is -1, so the novice levels run with difficulty 0.
    auto run = DungeonHelper::CreateTraining(levels, selectIndex + 1);
    // No request has been sent yet at this point, but the panel is already closed.
    if (!run) return;
    RoomCtrl::Instance().TosUpdateCopy(*run);
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Copy);
    TransitionHelper::ToNewBattle(run);
    AnalyticsSdk::EnterTraining(selectIndex + 1);
}

// ---- progress

bool UIDifficultySelect::IsUnlocked(int difficulty) { return difficulty <= Completed() + 1; }
int UIDifficultySelect::GetStar(int difficulty) {
    return GameContext::training ? GameContext::training->GetStar(difficulty) : 0;
}

// One star is enough. Anything outside 0 to 6 is false without a look at the stars.
bool UIDifficultySelect::CheckComplete(int difficulty) {
    return difficulty >= 0 && difficulty <= Difficulties && GetStar(difficulty) >= 1;
}

bool UIDifficultySelect::CheckCanGetAward(int difficulty) {
    // GetStar gives 0 without training data, so CheckComplete is then false and the pointer on the
    // right is not touched.
    return CheckComplete(difficulty) && !GameContext::training->GetAwardGet(difficulty);
}

} // namespace Tessar

RECORD(Tessar::DifficultyItem)
RECORD(Tessar::UIDifficultySelect)
