#pragma once

#include "city/windows/base_window.h"

namespace Ostrel {

class Promotion;
class UniversalQuestChainPromotionAward;
class WaitingSpinner;

// The box of a stage that is won: it opens, shows what it holds, and is claimed. Each layer has a child for
// each stage, "prize_1" and so on.
class RandomQuestAwardBehaviour : public platform::Component {
 public:
  static void Describe(platform::Description<RandomQuestAwardBehaviour>);
  static void CreateBeside(BaseWindow& scene, std::string_view path, Promotion& promotion);

  // With `closesAtOnce` the window does not wait for the box to go.
  virtual void Init(Promotion& claimed, BaseWindow& window, bool closesAtOnce);
  void GetAward();
  // For its animations.
  void OnAppeared();
  void Close();

 protected:
  virtual std::string_view HideTrigger() const { return "hide"; }
  virtual bool HasLayers() const { return true; }

  platform::Ref<platform::Animator> animator;
  int stage = 0;  // that was won
  bool closeCutScene = true;

 private:
  void ShowPrizes();
  void ShowLayers();
  void OnCompleteGettingAward();

  platform::Ref<platform::SceneObject> back, prize, front, top;
  platform::Ref<platform::Button> button;
  platform::Ref<WaitingSpinner> waitingSpinner;
  platform::Ptr<Promotion> promotion;
  platform::Ref<BaseWindow> promotionWindow;
  bool appeared = false;
};

// Its last stage has an animation of its own, which switches the layers itself.
class NewYearAwardAnimationHelper final : public RandomQuestAwardBehaviour {
 public:
  static void Describe(platform::Description<NewYearAwardAnimationHelper>);
  static constexpr int finalStage = 3;

  void Init(Promotion& claimed, BaseWindow& window, bool closesAtOnce) override;

 private:
  std::string_view HideTrigger() const override { return stage == finalStage ? "hideFinal" : "hide"; }
  bool HasLayers() const override { return stage < finalStage; }
};

class RandomQuestAwardWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<Promotion>> {
 public:
  static void Describe(platform::Description<RandomQuestAwardWindow>);

  using BaseWindow::Init;
  void Init(const platform::Ptr<Promotion>& promotion) override;

 private:
  platform::Ref<RandomQuestAwardBehaviour> awardManager;
};

class UniversalQuestAwardWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<Promotion>> {
 public:
  static void Describe(platform::Description<UniversalQuestAwardWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/RandomQuestsWindow/UniversalAwardWindow/UniversalAwardWindow";

  using BaseWindow::Init;
  void Init(const platform::Ptr<Promotion>& promotion) override;
  void PlayUE();

 private:
  platform::Ref<UniversalQuestChainPromotionAward> awardManager;
};

}  // namespace Ostrel
