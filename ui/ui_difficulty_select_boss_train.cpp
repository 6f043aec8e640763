/*
 * Steps through the offered boss difficulties and begins a training with the chosen one. Init
 * selects the hardest open entry, the two step buttons move _selectIndex between 0 and
 * _maxSelectIndex, and each change ends in UpdateDiff, which redraws name and buttons. Both
 * indices are positions in difficultys, not difficulties themselves.
 */
#include "ui/ui_difficulty_select_boss_train.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/data/difficulty_helper.h"
#include "app/game_context.h"
#include "guide/boss_train_helper.h"
#include "guide/boss_train_vo.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"

namespace Tessar {

void UIDifficultySelectBossTrain::Open() {
    UIBehaviour::Open();
    if (auto sounds = AudioManager::Instance().GetAudioCfg<AudioConfigUI>(AudioType::UICfg))
        AudioManager::Instance().PlaySE(sounds->LevelUIOpenClip, false);
    Init();
}

void UIDifficultySelectBossTrain::Init() {
    int hardest = (GameContext::bossTrainData ? GameContext::bossTrainData->maxCompleteDifficulty : 0) + 1;
    // Finds the last entry that is not above hardest, which needs ascending order. With {1, 3, 5}
    // and hardest 4, upper_bound points at index 2, so the result is 1, difficulty 3. It is -1 if
    // no entry is open.
    _maxSelectIndex = static_cast<int>(std::ranges::upper_bound(difficultys, hardest) - difficultys.begin()) - 1;
    _selectIndex = _maxSelectIndex;
    UpdateDiff();
    _maxDiffText->text = _curDiffText->text; // after the last one nothing harder opens
}

void UIDifficultySelectBossTrain::UpdateDiff() {
    bool chosen = _selectIndex >= 0;
    _curDiffText->text = chosen ? DifficultyHelper::GetDifficultyName(difficultys[_selectIndex]) : "";
    _btnEnter->interactable = chosen;
    _btnLast->interactable = _selectIndex > 0;
    _btnNext->interactable = _selectIndex < _maxSelectIndex;
}

void UIDifficultySelectBossTrain::OnLastClick() {
    if (_selectIndex > 0) --_selectIndex;
    UpdateDiff();
}

void UIDifficultySelectBossTrain::OnNextClick() {
    if (_selectIndex < _maxSelectIndex) ++_selectIndex;
    UpdateDiff();
}

void UIDifficultySelectBossTrain::OnButtonEnterClick() {
    if (_selectIndex < 0) return;
    Close();
    BossTrainHelper::Begin(difficultys[_selectIndex]);
    AnalyticsSdk::EnterBossTrain(difficultys[_selectIndex]);
}

} // namespace Tessar

RECORD(Tessar::UIDifficultySelectBossTrain)
