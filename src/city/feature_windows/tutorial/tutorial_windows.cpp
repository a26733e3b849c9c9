/*
 * Runs two tutorial windows: one turns through panels of text, the other fetches a gift. The gift
 * window goes through TryToClose, RequestGift and OnInitRequestCompleted, with IsTryingClose
 * remembering that a request is under way. These close it once TheTutorials() has the request
 * marked as completed, while a change of net status calls Reset, after which the request can be
 * sent again.
 */
#include "city/feature_windows/tutorial/tutorial_windows.h"

#include "city/config/languages/localization.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/award.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- Explanations

DESCRIBE(TutorialInfoWindow::ItemView) { FIELDS(Panel, Description); }

DESCRIBE(TutorialInfoWindow) {
  BASE(BaseWindow);
  FIELDS(views, buttonText);
  OPERATIONS(NextStep);
}

void TutorialInfoWindow::Init(const Data& data) {
  for (std::size_t i = 0; i < views.size(); ++i) {
    const bool hasText = i < data.DescriptionKeys.size();
    views[i].Panel->SetActive(hasText && i == 0);
    if (hasText) views[i].Description->SetText(Localization::Loc(data.DescriptionKeys[i]));
  }
  if (buttonText) buttonText->SetText(Localization::Loc(data.ButtonTextKey));
}

void TutorialInfoWindow::NextStep() {
  // With three views, the presses at index 0 and 1 turn the panel and the one at 2 closes. Adding
  // to the index also closes a window without views, where size() - 1 would wrap round.
  if (_currIndex + 1 >= views.size()) return Close();
  views[_currIndex].Panel->SetActive(false);
  views[++_currIndex].Panel->SetActive(true);
}

// --- The gift

DESCRIBE(TutorialGiftWindow) {
  BASE(BaseWindow);
  FIELDS(description, CloseButton, Loader, ButtonText);
  OPERATIONS(TryToClose);
}

void TutorialGiftWindow::Init(const Data& data) {
  description->SetText(Localization::Loc(data.DescriptionKey));
  lastStep = data.Step;
  ShowWaiting(false);
  TheTutorials().OnInitRequestCompleted.Add(this, &TutorialGiftWindow::OnInitRequestCompleted);
  NetworkController::Instance->Transport().OnNetStatusChange.Add(this, &TutorialGiftWindow::Reset);
}

void TutorialGiftWindow::Reset() {
  ShowWaiting(false);
  IsTryingClose = false;
}

void TutorialGiftWindow::ShowWaiting(bool isWaiting) {
  Loader->SetActive(isWaiting);
  SetShown(*ButtonText, !isWaiting);
}

void TutorialGiftWindow::TryToClose() {
  ShowWaiting(true);
  if (TheTutorials().IsInitRequestCompleted) return Close();
  // exchange sets the flag and hands back its old value, so a second press while waiting sends
  // nothing.
  if (!std::exchange(IsTryingClose, true)) RequestGift();
}

void TutorialGiftWindow::RequestGift() {
  constexpr int kGift = 673;
  // The step is copied and the controller, not the window, is given as the callback's owner, so
  // this needs nothing of a window that has closed.
  const auto take = [step = lastStep](Ptr<MapAward> award) {
    TheTutorials().InitRequestCompleted();
    if (!step || step->IsFinished) return award->Release();
    step->EndStepObservable().Take(1).Subscribe(TutorialController::Instance, [award] { award->Release(); });
  };
  CityServer().GetAward(kGift, {}, false, ShowAwardType::drop, {}, {TutorialController::Instance, take});
}

void TutorialGiftWindow::OnInitRequestCompleted() {
  if (TheTutorials().IsInitRequestCompleted && IsTryingClose) Close();
}

}  // namespace Ostrel
