#pragma once

#include <string_view>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"

// The energy of the merge game, and how the player looks at its shop.
namespace Vestra::AnalyticsController {

void LogEvent_ENERGY_CONSUME(MergeBoardIdent board, int amount);
void LogEvent_CHARGE_ENERGY(MergeBoardIdent boardIdent, std::string_view key, int amount);
void LogEvent_ZERO_ENERGE(MergeBoardIdent boardIdent, ItemType itemType);
void LogEvent_LACK_BALANCE(bool isLackOfEnergy, ItemType itemType);

void LogEvent_VIEW_SHOP_POPUP(std::string_view category);
void LogEvent_VIEW_SHOP_PACKAGE(std::string_view package);
void LogEvent_VIEW_SHOP_TIME(int time);  // seconds
void LogEvent_VIEW_SHOP_PREV_PAY(std::string_view shopKey);

}  // namespace Vestra::AnalyticsController
