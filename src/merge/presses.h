#pragma once

#include "telemetry/analytics/button_categories.h"
#include "ui/sound/sounds.h"

// What goes with nearly every press in the merge game.
namespace Vestra {

using BoardPress = AnalyticsController::MissiongameButtonCategory;
using LobbyPress = AnalyticsController::LobbyHUDButtonCategory;

void PlaySfx(SFX sound);
inline void PlayClick() { PlaySfx(SFX::xu_changjiande_dianji); }

// For the daily report.
void CountPress(BoardPress category);
void CountPress(LobbyPress category);

void ShowToast(std::string_view term);

}  // namespace Vestra
