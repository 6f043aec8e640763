#pragma once

#include "ui/ui.h"

namespace Tessar {

// All panels there are.
inline constexpr const char* AllPanels[] = {UI::MAIN,
                                            UI::MINI_MAP,
                                            UI::HUD,
                                            UI::START,
                                            UI::UIMASK,
                                            UI::BOSS_WARNING,
                                            UI::RELIVE,
                                            UI::BattleResult,
                                            UI::HUD_TIP,
                                            UI::Difficulty_Select,
                                            UI::Dialog,
                                            UI::UICOMPELETE,
                                            UI::UIPACK,
                                            UI::Copy,
                                            UI::UIGuide,
                                            UI::Shop,
                                            UI::NetWaiting,
                                            UI::UIOP,
                                            UI::Mail,
                                            UI::GiftCode,
                                            UI::UITimeLine,
                                            UI::MainFunc,
                                            UI::GetAwardEffect,
                                            UI::DifficultySelectBossTrain,
                                            UI::UIPlayEntrancePanel,
                                            UI::UIEarth,
                                            UI::UIBroadcastTip};

} // namespace Tessar
