/*
 * Shows a closed box, asks for its contents when the player presses the button, and credits them
 * to the profile. Init wires the button and the animation events, so control passes from the
 * button to FetchAwards, from the answer to OpenBox, from the end of the animation to OnBoxOpened,
 * and from the button again to GetAwards. In between the awards wait in resources, which Credit
 * empties.
 */
#include "city/feature_windows/rewards/unknown_reward_window.h"

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/profile/profile_controller.h"
#include "core/widgets/widget_extensions.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

using Vestra::ButtonClickedEventExt::SetListener;

UnknownRewardData::UnknownRewardData(std::string_view name, Fetcher fetchAwards)
    : DefaultWindowInitializer(Format("{}{}", UnknownRewardWindow::PREFAB_PATH, name)),
      FetchAwards(std::move(fetchAwards)) {}

DESCRIBE(AnimationEvents) {
  BASE(Component);
  OPERATIONS(OnShowedEvent, OnOpenedEvent, OnHiddenEvent);
}

DESCRIBE(UnknownRewardWindow) {
  BASE(BaseWindow);
  FIELDS(button, spinner, buttonText, animationEvents, awardsAnimator, prizes);
}

void UnknownRewardWindow::Init(const Data& data) {
  // OnShowed enables it again, so a press during the show animation does not reach FetchAwards.
  button->SetInteractable(false);
  SetListener(*button, this, [this, fetch = data.FetchAwards] { FetchAwards(fetch); });
  animationEvents->OnShowed.Add(this, [this] { button->SetInteractable(true); });
  animationEvents->OnOpened.Add(this, &UnknownRewardWindow::OnBoxOpened);
  animationEvents->OnHidden.Add(this, [this] { Close(); });
  buttonText->SetText(Localization::Loc("#BINGO_GET_REWARD"));
  awardsAnimator->SetTrigger("show");
}

void UnknownRewardWindow::FetchAwards(const Data::Fetcher& fetch) {
  spinner->SetWaiting(true);
  // The answer may come after the window has gone or left the Opened state. Nobody would then take
  // the awards out of resources, so they go straight to the profile.
  fetch({ProfileController::Instance, [window = Ref(*this)](const Resources& fetched) {
           if (window && window->State() == WindowState::Opened) return window->OpenBox(fetched);
           TheProfile().AddResources(fetched);
         }});
}

// Without a panel for so many it opens all the same, and they can be taken unseen.
void UnknownRewardWindow::OpenBox(const Resources& fetched) {
  resources = fetched;
  const auto prize = std::ranges::find(prizes, std::ssize(resources), &AwardWindowPrize::DataCount);
  if (prize != prizes.end()) {
    prize->parent->SetActive(true);
    prize->Init(resources, {});
  }
  awardsAnimator->SetTrigger("open");
}

void UnknownRewardWindow::OnBoxOpened() {
  buttonText->SetText(Localization::Loc("#GET"));
  SetListener(*button, this, &UnknownRewardWindow::GetAwards);
  spinner->SetWaiting(false);
}

void UnknownRewardWindow::GetAwards() {
  button->SetInteractable(false);
  Credit();
  awardsAnimator->SetTrigger("hide");
}

// The exchange leaves resources empty, so OnClose after GetAwards adds nothing a second time,
// while a window closed before GetAwards still credits what was fetched.
void UnknownRewardWindow::Credit() { TheProfile().AddResources(std::exchange(resources, {})); }

}  // namespace Ostrel
