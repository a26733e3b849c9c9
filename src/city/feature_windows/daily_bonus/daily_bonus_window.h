#pragma once

#include "city/windows/base_window.h"

namespace Ostrel {

class DailyBonusCasinoPanel;
class DailyBonusDayElement;
class DailyRoll;

// The five days of the daily bonus. The server decides what today's brings.
class DailyBonusWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<DailyRoll>> {
 public:
  static void Describe(platform::Description<DailyBonusWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/DailyBonusWindow/DailyBonusWindow";

  static void AddWindowToQueue(DailyRoll& dailyBonusData);
  using BaseWindow::Init;
  void Init(const platform::Ptr<DailyRoll>& roll) override;
  void ShowCasino(bool forceReceive);

 private:
  void OnChipSelected();

  std::vector<platform::Ref<DailyBonusDayElement>> DayElements;
  platform::Ref<DailyBonusCasinoPanel> CasinoPanel;
  platform::Ref<platform::SceneObject> CloseButton, receivePanel;
  platform::Ref<platform::Button> tipsButton;
};

}  // namespace Ostrel
