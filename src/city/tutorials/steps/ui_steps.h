#pragma once

#include "city/tutorials/tutorial_step.h"
#include "merge/guide/guide_hand.h"
#include "platform/loop/task.h"
#include "platform/ui/layout/rect_transform.h"

namespace platform {
class Button;
}

// Steps that lead to a control.
namespace Ostrel {

namespace HudPath {
using Path = std::string_view;
inline constexpr Path Setting = "TopPanel/RightPanelOverall/LeftPanel/Setting";
inline constexpr Path Friend = "TopPanel/RightPanelOverall/LeftPanel/Friend";
inline constexpr Path LevelStar = "TopPanel/XpProgress/LevelStar";
inline constexpr Path MainQuest = "TopPanel/MainQuestPanel/Root/Content";
inline constexpr Path Shop = "BottomPanel/TopLeftPanel/ShopButton";
inline constexpr Path Warehouse = "BottomPanel/TopLeftPanel/WarehouseButton";
inline constexpr Path Quests = "BottomPanel/TopLeftPanel/QuestButtonLayout/animation/QuestButton";
inline constexpr Path Map = "BottomPanel/LeftBottomPanel/MapWindowButton";
inline constexpr Path MainBoard = "BottomPanel/RightBottomPanel/ButtonBoardMain";
inline constexpr Path Ship = "BottomPanel/RightBottomPanel/ShipButtonLayout/animation/ShipButton";
inline constexpr Path AlphaMode = "BuildingMode/AlphaModeButton";
inline constexpr Path HomeFromExpedition = "BottomPanel/RightBottomPanel/HomeButton";
// In a friend's city.
inline constexpr Path HelpEnergy = "TopPanel/EnergyPanel";
inline constexpr Path HomeFromFriend = "BottomPanel/LeftBottomPanel/HomeButton";
inline constexpr Path NextFriend = "BottomPanel/MainPanel/NextFriendButton";
inline constexpr Path NextGoodFriend = "BottomPanel/MainPanel/NextGoodFriendButton";
inline constexpr Path AddFriend =
    "BottomPanel/RecommendedFriendPanel/Background/BottomLayout/ButtonsLayout/FriendButton";
}  // namespace HudPath

// Locks all but one element. Its kinds say how it ends.
class UIElementTutorialStep : public TutorialStep {
 public:
  explicit UIElementTutorialStep(platform::Ref<platform::SceneObject> uiElement = {},
                                 const TutorialStepOptions& options = {}, bool lockVisual = false)
      : TutorialStep(options), UIElement(std::move(uiElement)), lockVisual(lockVisual) {}

  platform::Ref<platform::SceneObject> UIElement;  // may be given as late as OnStart

 protected:
  void OnStartStep() override;

 private:
  const bool lockVisual;
};

// Ends with a tap on the element, which need not be a control. It points at nothing by itself.
class ClickUiStep : public UIElementTutorialStep {
 public:
  using UIElementTutorialStep::UIElementTutorialStep;

 protected:
  void OnStartStep() override;
  void OnEndStep() override;
  virtual bool IsBuildingModeSupported() const;

 private:
  platform::Ref<platform::Button> buttonAddedBySelf;
};

struct HudStepOptions {
  Vestra::Callback<> callbackFinished = {}, callbackStart = {};
  EndCallbackType endCallbackType = EndCallbackType::individually;
  bool canPass = true;
  bool isBuildingModeSupported = false;  // else that mode is switched off
  int sizeScale = 2;
  std::optional<platform::Color> maskColor = {};
  bool canClickMask = false;                     // a tap beside the button counts as one on it
  float arrowAngle = 0;                          // for elements that have no angle of their own
  std::optional<Vestra::HandOptions> hand = {};  // the guide's hand points instead of the arrow
};

// Points at an element of the HUD. One that is missing, or stays hidden, ends the tutorial.
class HudTutorialStep : public ClickUiStep {
 public:
  using Element = platform::Ref<platform::SceneObject>;
  explicit HudTutorialStep(std::string_view way, const HudStepOptions& options = {});
  explicit HudTutorialStep(Getter<Element> uiElementGetter, const HudStepOptions& options = {});

  static Element Find(std::string_view way);
  float GetAngle(HoleType holeType) const;

 protected:
  void OnStartStep() override;
  bool IsBuildingModeSupported() const override { return look_.isBuildingModeSupported; }

 private:
  void PointAtElement();
  void KeepHand() const;
  platform::Task<> FollowElement();

  const Getter<Element> uiElementGetter;
  const HudStepOptions look_;
  std::string way;
};

// The base of steps that find their control when they start.
class UiElementTutorialStepBase : public TutorialStep {
 public:
  using Element = platform::Ref<platform::SceneObject>;
  explicit UiElementTutorialStepBase(Getter<Element> uiElementGetter, const TutorialStepOptions& options = {},
                                     bool lockVisual = false, bool lockWindow = false)
      : TutorialStep(options),
        uiElementGetter(std::move(uiElementGetter)),
        lockVisual(lockVisual),
        lockWindow(lockWindow) {}

 protected:
  void OnStartStep() override;
  virtual bool Validate() { return ValidateUiElement(uiElement); }
  virtual bool ValidateUiElement(const Element& element) { return static_cast<bool>(element); }
  virtual void OnValidationFailed() { AssertAndEnd("<unknown>"); }
  virtual void StartStep() = 0;

  Element uiElement;

 private:
  const Getter<Element> uiElementGetter;
  const bool lockVisual, lockWindow;  // the element too
};

// Leaves the window to the player until he closes it.
class CloseWindowStep final : public WindowedTutorialStep {
 public:
  using WindowedTutorialStep::WindowedTutorialStep;

 private:
  void OnStartWindowStep() override;
  void OnStepInterruptedByWindowClose() override { Finish(); }
};

}  // namespace Ostrel
