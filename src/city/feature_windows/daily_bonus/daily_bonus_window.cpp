#include "city/feature_windows/daily_bonus/daily_bonus_window.h"

#include "city/economy/inventory.h"
#include "city/feature_windows/daily_bonus/casino_panel.h"
#include "city/feature_windows/daily_bonus/day_elements.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DailyBonusWindow) {
  BASE(BaseWindow);
  FIELDS(DayElements, CasinoPanel, CloseButton, receivePanel, tipsButton);
}

void DailyBonusWindow::AddWindowToQueue(DailyRoll& dailyBonusData) {
  TheWindows().AddWindowToQueue(PREFAB_PATH, Ptr<DailyRoll>(dailyBonusData));
}

void DailyBonusWindow::Init(const Ptr<DailyRoll>& roll) {
  for (const Ref<DailyBonusDayElement>& day : DayElements) {
    day->Init(*roll);
    day->OnAwardsReceived.Add(this, [this] { Close(); });
  }
  CloseButton->SetActive(false);

  const bool offersBuilding = DailyRoll::CanHaveMoreBonusEntity();
  SetShown(*tipsButton, offersBuilding);
  if (!offersBuilding) return;
  tipsButton->OnClick.Add(this, [this] { ShowCasino(false); });
  CasinoPanel->Init(DailyRoll::GetEnableEntityBonusData());
  CasinoPanel->OnCasinoReceived.Add(this, [this] { Close(); });
  auto& lastDay = dynamic_cast<DailyBonusFifthDayElement&>(*DayElements.at(DailyRoll::DaysTotal - 1));
  lastDay.OnChipSelected.Add(this, &DailyBonusWindow::OnChipSelected);
}

void DailyBonusWindow::OnChipSelected() {
  Inventory& inventory = TheInventory();
  const auto& chips = DailyBonus::CHIPS;
  const auto missing = std::ranges::find_if(
      chips, [&](const auto& chip) { return !inventory.HaveItems(chip.ItemID, chip.Count); });
  if (missing != chips.end()) inventory.AddItem(missing->ItemID, missing->Count);
  if (missing >= chips.end() - 1) return ShowCasino(true);
  CityServer().GetDailyBonusChoose(false, false, {});
  CloseButton->SetActive(true);
}

void DailyBonusWindow::ShowCasino(bool forceReceive) {
  CasinoPanel->ShowTip(forceReceive);
  CasinoPanel->InitBackTo(*receivePanel);
  receivePanel->SetActive(false);
}

}  // namespace Ostrel
