#pragma once

#include "city/windows/base_window.h"
#include "platform/loop/task.h"

namespace platform {
class Image;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class Promotion;

// Scenes that tell the story of an event: two texts that announce it, and later each stage that is won.

class HolidayScene : public BaseWindow, public IWindowFromData<platform::Ptr<Promotion>> {
 public:
  static void Describe(platform::Description<HolidayScene>);

  using BaseWindow::Init;
  void Init(const platform::Ptr<Promotion>& told) final;

 protected:
  virtual void ShowIntro() = 0;
  virtual void ShowStage(int stage) = 0;
  bool IsIntro() const { return isIntro_; }
  void GoOnToEvent();

  platform::Ptr<Promotion> promotion;

 private:
  bool isIntro_ = false;
};

// A machine with a lamp for each stage.
class HalloweenWindow final : public HolidayScene {
 public:
  static void Describe(platform::Description<HalloweenWindow>);
  static constexpr std::string_view PATH_PREFAB_AWARD =
      "Prefabs/UI/Windows/RandomQuestsWindow/Halloween/HalloweenAwardWindow";

  void ClickHandler();
  void ShowFail();
  void OnGift();  // the machine has delivered it

 private:
  enum class HalloweenMachineState { Intro, Intro2, GiftMachine };

  void ShowIntro() override;
  void ShowIntro2();
  void ShowStage(int stage) override;
  void ShowGift();
  platform::Task<> SuccessAnim(int index);

  platform::Ref<platform::Image> gift;
  platform::Ref<platform::SceneObject> bubble, glow, tapToContinue;
  std::vector<platform::Ref<platform::SceneObject>> lamps;
  platform::Ref<platform::Animator> machine, Skeleton;
  platform::Ref<LocalizationComponent> description;
  HalloweenMachineState machineState_ = HalloweenMachineState::Intro;
  bool hasDelivered_ = false;
};

// A feast with one more guest for each stage.
class ThanksgivingWindow final : public HolidayScene {
 public:
  static void Describe(platform::Description<ThanksgivingWindow>);
  static constexpr std::string_view PATH_PREFAB_AWARD =
      "Prefabs/UI/Windows/RandomQuestsWindow/Thanksgiving/ThanksgivingAwardWindow";

  void OnClick();
  void CloseWindow();  // the closing animations end with it

 private:
  void ShowIntro() override;
  void ShowStage(int stage) override;
  void ShowPictures(int left, int right, int table) const;

  std::vector<platform::Ref<platform::SceneObject>> characterLeftImage, characterRightImage, tableImage;
  platform::Ref<LocalizationComponent> characterLeftText, characterRightText;
  platform::Ref<platform::Animator> scene;
  int clickNumber = 0;
};

// Sizes a bubble for the height of the screen: between its share on a low one and that on a tall one.
class BubleFitter final : public platform::Component {
 public:
  static void Describe(platform::Description<BubleFitter>);

  void MyUpdate();

 private:
  platform::Vector2 scale{1, 1};
  platform::Ref<platform::RectTransform> parent;
  platform::Ref<platform::SceneObject> scaledParent;
  platform::Vector2 ipad{1536, 100}, iphoneX{1125, 90};  // a height, and its percentage
};

// Scales a scene with the height of its parent.
class ScaleFitter final : public platform::Component {
 public:
  static void Describe(platform::Description<ScaleFitter>);

 private:
  void OnStart() override { OnLateUpdate(); }
  void OnLateUpdate() override;

  platform::Vector2 scale{1, 1};
  platform::Ref<platform::RectTransform> parent;
  float referenceHeight = 1920;
};

// A fir with one more decoration for each stage.
class NewYearCutSceneWindow final : public HolidayScene {
 public:
  static void Describe(platform::Description<NewYearCutSceneWindow>);
  static constexpr std::string_view PATH_PREFAB_AWARD =
      "Prefabs/UI/Windows/RandomQuestsWindow/NewYear2018/NewYear2018AwardWindow";

  void OnAnimationEnd();  // of a decoration

 private:
  void ShowIntro() override;
  void ShowStage(int stage) override;
  void Reset();
  void OnClick();
  void ShowSadNeighbour();
  platform::Task<> ShowBubble(std::string key, platform::Ref<BubleFitter> bubble);
  platform::Task<> SetFirstFrame(std::string trigger);

  platform::Ref<platform::Animator> snow, derarozSad, derarozFinal, boxes, firAnimator;
  platform::Ref<platform::SceneObject> goodFirTree, badFirTree;
  platform::Ref<BubleFitter> bubbleDerarozSad, bubbleDerarozFinal, bubbleDerarozBoxes;
  platform::Ref<platform::Button> button;
  bool firstTap = true;
};

// --- Beside the animators of the scenes: each hands the call of its clips on to its window

class HalloweenAnimationListener final : public platform::Component {
 public:
  static void Describe(platform::Description<HalloweenAnimationListener>);
  void OnGiftRecieved() { Object().FindAbove<HalloweenWindow>()->OnGift(); }
};

class ThanksgivingWindowAnimatorHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<ThanksgivingWindowAnimatorHelper>);
  void OnClose() { Object().FindAbove<ThanksgivingWindow>()->CloseWindow(); }
};

class NewYearFirAnimationHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<NewYearFirAnimationHelper>);
  void OnAnimationEnd() { Object().FindAbove<NewYearCutSceneWindow>()->OnAnimationEnd(); }
};

}  // namespace Ostrel
