/*
 * Declares the map of the city's locations as a window opened with one flag, the player's own city
 * or a friend's, together with the tutorial step that runs on top of it. The window holds a list
 * of location elements and the name of a location being loaded. The step is built from a list of
 * destination names and works on the same kind of element, reaching the window through a cast of
 * its own window pointer.
 */
#pragma once

#include "city/tutorials/tutorial_step.h"
#include "city/windows/base_window.h"
#include "platform/loop/task.h"

namespace platform {
class Text;
}  // namespace platform

namespace Ostrel {

class AvatarBehaviour;
class ChangingCounter;
class GradientRadialProgressBar;
class LocalizationComponent;
class LocationElement;

// All places of the player's city, or of the friend's whom he visits. It closes when a journey begins.
class MapWindow final : public BaseWindow, public IWindowFromData<bool> {
 public:
  static void Describe(platform::Description<MapWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/MapWindow/MapWindow";
  // Declared here and defined below, once the window is complete; being nested, it may use the
  // window's private members.
  class Step;

  static void AddToQueue(bool isFriend);
  using BaseWindow::Init;
  void Init(const bool& isFriend) override;
  void OpenCashBank();

 private:
  static constexpr float userInactiveSeconds = 2;

  void ShowFriend();
  void FollowPlayer();
  void UpdatePlayerExperience();
  platform::Task<> JumpWhileIdle(platform::Ref<LocationElement> here);
  void OnLocationStartLoad(const std::string& location);
  void OnClose() override;

  platform::Ref<platform::Button> closeButton, openCashBank;
  platform::Ref<platform::SceneObject> playerPanel, friendPanel, cashPanel;
  std::vector<platform::Ref<LocationElement>> locationsElements;
  platform::Ref<ChangingCounter> cashCount;
  platform::Ref<LocalizationComponent> levelCount;
  platform::Ref<GradientRadialProgressBar> levelProgressBar;
  platform::Ref<AvatarBehaviour> friendAvatar;
  platform::Ref<platform::Text> friendLevelCount, friendName, cityNameField;

  bool markerAnimationEnabled = false;
  std::string loadingLocation = "none";
};

// Leads the player to one of the destinations, and is finished when he sets out for it.
class MapWindow::Step final : public WindowedTutorialStep {
 public:
  Step(bool canPass, std::vector<std::string> destinations);

  bool SurvivesTravel() const override { return true; }

 private:
  void OnStartWindowStep() override;
  void OnStepInterruptedByWindowClose() override;
  void OnEndStep() override;
  void PointAt(LocationElement& element);
  void OnClickLocation(LocationElement& element);
  void OnBubbleClosed(const platform::Ref<LocationElement>& place);
  // Needs an open window of this type: a null pointer must not be dereferenced, and the cast of a
  // reference throws std::bad_cast for any other window.
  MapWindow& Atlas() const { return dynamic_cast<MapWindow&>(*window); }

  const std::vector<std::string> destinations;
  std::vector<platform::Ptr<platform::Tie>> taps_;
  std::vector<platform::Ref<LocationElement>> blinking_;
};

}  // namespace Ostrel
