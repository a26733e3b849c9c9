#pragma once

#include "city/hud/widgets/component_window.h"
#include "city/promotions/promotion.h"
#include "city/tutorials/tutorial_step.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Ostrel {

class LocationLockModel;
class QuestChainPromotion;
enum class LocationState;

// A promotion's window that its template puts together from widgets.
class ComponentPromoWindow final : public ComponentWindow<Promotion> {
 public:
  static void Describe(platform::Description<ComponentPromoWindow>);

  using ComponentWindow::Init;
  void Init(const platform::Ptr<Promotion>& promotion) override;

 private:
  void OnClose() override;
  bool IsTracked() const { return windowData && !windowData->TravelLocations.empty(); }
};

// One place of a quest chain: the way there, or to the quest that opens it.
class LocationTravelWidget final : public platform::Component, public IOwnedWidget {
 public:
  static void Describe(platform::Description<LocationTravelWidget>);
  class Step;

  void Init(IOwner& owner) override;
  void UpdateState(LocationState state);
  static std::string ChestsCountText(int count, int total);

 private:
  int GetFoundChestsCount() const;
  bool CheckHaveProfits() const;
  void Travel();
  void ShowHowToUnlock();

  std::optional<std::string> location;  // else the promotion's first
  platform::Ref<platform::SceneObject> lockedLayout, travelLayout, profitsMark, currentLocationMark;
  platform::Ref<platform::Button> travelLayoutButton, lockedLayoutButton;
  platform::Ref<platform::Text> chestsCount;

  std::string targetLocation;
  platform::Ref<LocationLockModel> model;
  platform::Ref<QuestChainPromotion> chain_;
  platform::Ref<IOwner> owner_;
};

// Points at the widget of a location. When that is still locked, the tutorial ends with the tap.
class LocationTravelWidget::Step final : public WindowedTutorialStep {
 public:
  Step(std::string_view windowName, std::string locationId, const TutorialStepOptions& options = {})
      : WindowedTutorialStep(windowName, options), targetLocation(std::move(locationId)) {}

 private:
  void OnStartWindowStep() override;
  const std::string targetLocation;
};

// On a button: leads from a promotion's window to that of its "linkedPromo".
class OpenLinkedPromoWindow final : public platform::Component, public IOwnedWidget {
 public:
  static void Describe(platform::Description<OpenLinkedPromoWindow>);
  void Init(IOwner& owner) override;
};

}  // namespace Ostrel
