#pragma once

#include "city/windows/tooltips/tooltip_panel.h"
#include "core/time/timer_manager.h"

namespace Ostrel {

class TimerBehaviour;
class TooltipMessageController;
enum class MainBingoStatus;

// On the HUD: it tells when the bingo waits for the player, and how long he waits for it.
class BingoButton final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoButton>);
  static constexpr std::string_view BINGO_TOOLTIP = "#BINGO_TOOLTIP", NEW_TOOLTIP = "#NEW_TOOLTIP",
                                    PROGRESS_TOOLTIP = "#PROGRESS_TOOLTIP";
  static BingoButton& Create(platform::SceneObject& parent);

  bool IsBingoShop = false;  // it wears the look of one
  platform::Button& Button() const { return *button; }

  void Init(bool isBingoShop);
  void ClearMessageTooltips();

 private:
  void OnMainStatusChanged(MainBingoStatus status);
  void UpdateProgressIndicator();
  void ShowTooltipMessage(std::string_view key);

  platform::Ref<TooltipMessageController> tooltipMessageController;
  platform::Ref<TimerBehaviour> timer;
  platform::Ref<platform::Button> button;
  platform::Ref<platform::SceneObject> progressIndicator, spinner, defaultImg, withTimeImg;
};

// The time until the next card, and what it cost not to wait when this was opened.
class HUDBingoWaitingObject final : public TooltipPanel {
 public:
  static void Describe(platform::Description<HUDBingoWaitingObject>);
  static constexpr std::string_view PATH = "Prefabs/UI/Windows/Bingo/HUDBingoWaitingObject";
  static HUDBingoWaitingObject& Create(Vestra::TimerManager::IReadOnlyTimer& timer,
                                       platform::SceneObject& openButton);

  using TooltipPanel::Init;
  void Init(Vestra::TimerManager::IReadOnlyTimer& timer, platform::SceneObject& openButton);
  void OnSpeedUpClick();

 private:
  platform::Ref<platform::Text> Cost;
  platform::Ref<Ostrel::TimerBehaviour> TimerBehaviour;
};

}  // namespace Ostrel
