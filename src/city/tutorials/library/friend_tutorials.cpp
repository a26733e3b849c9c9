/*
 * Fills the step lists that lead a player to the friends window, through helping in a friend's
 * city, and then on to another friend or home. The constructors just queue steps, built by a few
 * shared helpers, and targets that depend on the city are passed as functions to be looked up
 * later. HelpInFriendTownTutorial::Skip is the exception: it acts at run time, on the pointer's
 * position.
 */
#include "city/tutorials/library/friend_tutorials.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/buildings/building_entity.h"
#include "city/profile/friend_profile_controller.h"
#include "city/social/settings/settings_window.h"
#include "city/tutorials/entity_search_engine.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/map_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "platform/input/input.h"
#include "platform/motion/animator.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// Ends when a window opens and not at the tap, so a FriendsWindowStep queued after it finds its
// window there.
Ptr<TutorialStep> FriendsButtonStep(bool canPass = true) {
  return New<HudTutorialStep>(
      HudPath::Friend, HudStepOptions{.endCallbackType = EndCallbackType::onWindowOpen, .canPass = canPass});
}

Ptr<TutorialStep> FriendsWindowStep(TutorialStepInfo what, bool canPass = true) {
  return New<WindowedTutorialStep>("Prefabs/UI/Windows/SocialWindow/SocialWindow",
                                   TutorialStepOptions{.canPass = canPass}, 0, what);
}

// Gives null when no building of the friend can be helped. The condition dereferences the cast
// unchecked, so it relies on entityType narrowing the search to buildings.
Ptr<Entity> NearestBuildingToHelp() {
  const auto needsHelp = [](const Entity& entity) {
    return FriendProfileController::Instance->CanHelpFriendBuilding(*entity.As<BuildingEntity>());
  };
  return EntitySearchEngine{.entityType = EntityType::Building,
                            .entityCondition = needsHelp,
                            .belongsToFriend = true,
                            .nearest = true}
      .FindExisting();
}

void AddNextFriendSteps(BaseTutorial& tutorial, std::string_view button, std::string text) {
  // The button is looked up anew at each call, and a missing button or one without an animator
  // gives null. The lambda keeps the view and not the text, so the path must outlive the step.
  tutorial.Step(New<WaitAnimationEndStep>([button] {
    const Ref<SceneObject> found = HudTutorialStep::Find(button);
    return found ? found->FindBelow<Animator>() : nullptr;
  }));
  tutorial.Step(New<HudTutorialStep>(button), Bubble(std::move(text), {AssistDataPosition::Top}));
}

}  // namespace

ShowFriendsWindowTutorial::ShowFriendsWindowTutorial() { Step(FriendsButtonStep()); }

HelpFriendTutorial::HelpFriendTutorial() {
  Step(FriendsButtonStep());
  Step(FriendsWindowStep(TutorialStepInfo::helpFriendWithEnergy));
}

HelpWillTutorial::HelpWillTutorial() {
  // Both steps refuse to be passed, unlike the same two in HelpFriendTutorial, and the list ends
  // by waiting for a location to load.
  Step(FriendsButtonStep(false), Bubble("#MOBILE_TUTORIAL_HELP_FRIEND_1", {AssistDataPosition::Top}));
  Step(FriendsWindowStep(TutorialStepInfo::botCity, false),
       Bubble("#MOBILE_TUTORIAL_HELP_FRIEND_2", {AssistDataPosition::Bottom}));
  Step(New<WaitLocationLoadStep>(true, true));
}

AddRandomFriendTutorial::AddRandomFriendTutorial() {
  Step(FriendsButtonStep());
  Step(FriendsWindowStep(TutorialStepInfo::showFirstRecommendedFriend));
}

ShowConnectFB::ShowConnectFB() {
  Step(New<HudTutorialStep>(HudPath::Setting, HudStepOptions{.endCallbackType = EndCallbackType::onClick}));
  Step(New<SettingsWindow::TutorialStep>(SettingsWindow::TutorialStep::TutorialType::Facebook));
}

// --- A visit

HelpInFriendTownTutorial::HelpInFriendTownTutorial() {
  using enum AssistDataPosition;
  constexpr Vector2 aboveHome{0, 225};
  // The search is handed over as a function, so the building is chosen when the step asks for it
  // and not while the list is being built.
  Step(New<TStepToClickBuilding>(&NearestBuildingToHelp),
       Bubble("#MOBILE_TUTORIAL_HELP_FRIEND_4", {.PositionType = Bottom,
                                                 .HoleType = HoleType::Hand,
                                                 .Diviation = aboveHome,
                                                 .SkipTutorialEnabled = true,
                                                 .SkipStepEnabled = true}));
  // Five rounds of help follow the first tap. Their bubbles let the player skip the tutorial, but
  // unlike the first one they do not enable skipping the step.
  for (int turn = 0; turn < 5; ++turn) {
    Step(New<TStepHelpInFriendTown>(),
         Bubble("#MOBILE_TUTORIAL_HELP_YOUR_FRIEND_2",
                {.PositionType = Bottom, .Diviation = aboveHome, .SkipTutorialEnabled = true}));
  }
}

// Does not call the base's Skip. A tap outside the home button, or a missing button, changes
// nothing here; a tap on it is passed on as a click, so leaving the city is what follows.
void HelpInFriendTownTutorial::Skip() {
  const Ref<SceneObject> home = HudTutorialStep::Find(HudPath::HomeFromFriend);
  if (!home) return;
  // The pointer is in screen units and the rectangle in those of the canvas, so the point is
  // converted before the two are compared.
  const Vector3 finger = Canvas::Around(*home)->FromScreen(Input::PointerPosition());
  if (RectTransform::Of(*home).Contains(finger)) home->Find<Button>()->Click();
}

ViewRecommendedFriendTown::ViewRecommendedFriendTown() {
  constexpr Vector2 aboveQuestion{0, 190};
  Step(New<HudTutorialStep>(HudPath::AddFriend),
       Bubble("#MOBILE_TUTORIAL_GO_TO_RANDOM",
              {AssistDataPosition::Bottom, HoleType::NoVisual, aboveQuestion}));
}

HelperGoesHomeTutorial::HelperGoesHomeTutorial() {
  Step(New<HudTutorialStep>(HudPath::HomeFromFriend),
       Bubble("#MOBILE_TUTORIAL_LEAVE_FRIENDS_CITY", {AssistDataPosition::Top}));
}

// Differs from the next tutorial just in the button and the text; both first wait for the button's
// animation, so that the step does not point at a moving target.
HelperGoesToNextHelpfulFriend::HelperGoesToNextHelpfulFriend() {
  AddNextFriendSteps(*this, HudPath::NextGoodFriend, "#MOBILE_TUTORIAL_HELP_ONE_MORE_FRIEND_2");
}

HelperGoesToNextNonHelpfulFriend::HelperGoesToNextNonHelpfulFriend() {
  AddNextFriendSteps(*this, HudPath::NextFriend, "#MOBILE_TUTORIAL_HELP_ONE_MORE_FRIEND");
}

}  // namespace Ostrel
