#pragma once

#include "city/economy/fortune_wheel_controller.h"
#include "city/windows/base_window.h"
#include "platform/loop/task.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class FortuneWheelRotationHelper;
class FortuneWheelRules;
class TimerBehaviour;

// The server says where the wheel stops; the prize counts when the player has confirmed it.
class FortuneWheelWindow final : public BaseWindow {
 public:
  static void Describe(platform::Description<FortuneWheelWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/FortuneWheelWindow/FortuneWheelWindow";

  void Init() override;
  void OnSpin();
  void OnPrizeOk();
  void OnShowHelp();

 private:
  bool RefreshWheelData();  // whether there are sectors
  void RefreshTicketCount();
  void RefreshSectors();
  void RefreshShowAdData();
  void ResetTimer();
  void OnRefreshWheelWindow();
  void ShowRules();
  void OnRulesClosed();

  void StartSpin();
  void OnSpinWheelFinished();
  void OnAdButton();
  void OnShowAdComplete(platform::Ptr<Resource> singleAward);

  void AllowLeaving(bool allowed);
  void SetPrizeIcon(const platform::Ptr<Resource>& resource);
  void PresentPrize();
  platform::Task<> showPrizePanel();
  platform::Task<> hidePrizePanel();
  void OnClose() override;

  std::vector<platform::Ref<platform::Image>> SectorsIconList;
  std::vector<platform::Ref<platform::Text>> SectorsTextList;
  platform::Ref<platform::CanvasGroup> PrizeCanvasGroup;
  platform::Ref<platform::Image> PrizeIcon, TicketIcon, CashIcon;
  platform::Ref<platform::Text> PrizeText, TicketText, CashText;
  platform::Ref<platform::SceneObject> SpinPanel, AdWaitPanel, HelpContainer, DownPanel, Loader;
  platform::Ref<platform::Button> AdButton, HelpButton, CloseButton;
  platform::Ref<TimerBehaviour> AdWaitTimer;
  platform::Ref<FortuneWheelRotationHelper> RotationHelper;
  platform::Ref<FortuneWheelRules> Rules;

  platform::Ptr<Vestra::TimerManager::ITimer> Timer;  // until the next film
  platform::Ptr<platform::Job> popping_;
  bool isBlocked = false;  // by the rules, a spin or a film
};

}  // namespace Ostrel
