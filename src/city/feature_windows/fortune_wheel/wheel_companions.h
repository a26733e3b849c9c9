#pragma once

#include "city/feature_windows/rewards/reward_window.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "platform/stream/event.h"

namespace Ostrel {

// Lies over the wheel's window once for each player, and lifts out one part of it after the other.
class FortuneWheelRules final : public platform::Component {
 public:
  static void Describe(platform::Description<FortuneWheelRules>);
  static constexpr std::string_view CLIENT_VARS_KEY = "FORTUNE_WHEEL_RULES";
  static constexpr int STEPS_COUNT = 3;

  bool TryShow();
  void NextStep();
  void PrevStep();
  void Close();
  platform::Event<> OnClosed;

 private:
  void CopyContent(int index);
  void ShowStep(int index);

  std::vector<platform::Ref<platform::Animator>> stepsAnimators;
  std::vector<platform::Ref<platform::SceneObject>> stepsContent;
  platform::Ref<platform::Text> rulesTextField, nextButtonTetField;
  platform::Ref<platform::SceneObject> backButton;
  int stepIndex = 0;
};

// It goes when it is paged past either end.
class FortuneWheelInfoHelpPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<FortuneWheelInfoHelpPanel>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/FortuneWheelWindow/FWHelpPanel";

  void Init(const OpenButtons& openButtons) override;
  void OnNextClick() { OnSetPage(currentPage + 1); }
  void OnPrevClick() { OnSetPage(currentPage - 1); }
  void OnSetPage(int page);

 private:
  void ShowPage(int page);

  std::vector<platform::Ref<platform::SceneObject>> Pages, Dots;
  int currentPage = 0;
};

struct FortuneWheelRewardData : RewardWindowData {
  FortuneWheelRewardData(Ostrel::Resources resources, bool needTutorial, std::string_view headerKey,
                         std::string_view descKey, Vestra::Callback<Ostrel::Resources> callback);

  bool NeedTutorial;  // a coupon leads to the wheel
};

// For the wheel's awards that come without a spin.
class FortuneWheelRewardWindow final : public RewardWindow, public IWindowFromData<FortuneWheelRewardData> {
 public:
  static void Describe(platform::Description<FortuneWheelRewardWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/FortuneWheelWindow/FortuneWheelAward";
  using Data = FortuneWheelRewardData;

  using RewardWindow::Init;
  void Init(const Data& given) override;
  void OkButton();

 private:
  static constexpr int kCoupon = 10686, kWheel = 376;
  void LoadPrefabs() override;

  platform::Ref<platform::SceneObject> couponImage, yourAwardText;
  platform::Ref<LocalizationComponent> buttonLoc;
  bool needTutorial = false;
};

}  // namespace Ostrel
