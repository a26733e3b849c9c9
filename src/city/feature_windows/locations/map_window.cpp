#include "city/feature_windows/locations/map_window.h"

#include <algorithm>

#include "city/config/ground/locations_db.h"
#include "city/config/languages/localization_component.h"
#include "city/config/progress/levels_db.h"
#include "city/economy/currency_manager.h"
#include "city/feature_windows/locations/location_elements.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/hud/ways_out.h"
#include "city/map/map.h"
#include "city/offer_windows/bank_type.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_lock.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/changing_counter.h"
#include "city/windows/widgets/progress_bar.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(MapWindow) {
  BASE(BaseWindow);
  FIELDS(closeButton, openCashBank, playerPanel, friendPanel, locationsElements, cashCount, levelCount,
         levelProgressBar, friendAvatar, friendLevelCount, friendName, cityNameField, cashPanel);
}

void MapWindow::AddToQueue(bool isFriend) {
  Ostrel::WindowManager& windows = TheWindows();
  if (!windows.IsWindowInQueueOrOpen(PREFAB_PATH)) windows.AddWindowToQueue(PREFAB_PATH, isFriend);
}

void MapWindow::Init(const bool& isFriend) {
  closeButton->OnClick.Add(this, [this] { Close(); });
  openCashBank->OnClick.Add(this, &MapWindow::OpenCashBank);
  playerPanel->SetActive(!isFriend);
  cashPanel->SetActive(!isFriend);
  friendPanel->SetActive(isFriend);
  if (isFriend) {
    ShowFriend();
  } else {
    FollowPlayer();
  }
  for (const auto& element : locationsElements) element->Init(isFriend);
  const auto here = std::ranges::find(locationsElements, TheMap().CurrentLocation->Id,
                                      [](const auto& element) { return element->Location(); });
  if (here != locationsElements.end()) JumpWhileIdle(*here).WhileActive(this);
  markerAnimationEnabled = true;
  TheMap().OnLocationStartLoad.Add(this, &MapWindow::OnLocationStartLoad);
}

void MapWindow::ShowFriend() {
  const Friend& host = *FriendProfileController::Instance->Friend;
  cityNameField->SetText(host.CityName);
  SetShown(*friendName, host.PersonalName.has_value());
  friendName->SetText(host.PersonalName.value_or(""));
  friendAvatar->SetAvatar(host.Avatar);
  friendLevelCount->SetText(std::to_string(host.Level));
}

void MapWindow::FollowPlayer() {
  const ProfileController& player = TheProfile();
  UpdatePlayerExperience();
  cashCount->Init(player.GetCurrencyCount(AwardType::cash));
  player.Level->OnExperienceChanged.Add(this, &MapWindow::UpdatePlayerExperience);
  player.CurrencyManager->OnCurrencyCountChanged.Add(this, [this](AwardType type, int count) {
    if (type == AwardType::cash) cashCount->ChangeTo(count);
  });
}

void MapWindow::UpdatePlayerExperience() {
  const Level& level = *TheProfile().Level;
  levelCount->SetAsFunc([now = level.Value.Get()] { return std::to_string(now); });
  const int total = level.CurrentLevelData()->TotalExpToNextLevel.value_or(1);
  levelProgressBar->SetProgress(1 - static_cast<float>(level.ExpToNextLevel().value_or(0)) /
                                        static_cast<float>(total));
}

void MapWindow::OpenCashBank() { OpenBankWindow(BankType::Cash); }

Task<> MapWindow::JumpWhileIdle(Ref<LocationElement> here) {
  co_await Until([&] {
    return std::ranges::none_of(locationsElements,
                                [](const auto& element) { return element->IsAnimating(); });
  });
  for (;;) {
    bool wasTouched = false;
    for (float passed = 0; passed < userInactiveSeconds; passed += FrameStep()) {
      co_await NextFrame();
      wasTouched |= Input::IsPointerHeld();
    }
    if (!wasTouched && markerAnimationEnabled) here->TriggerMapMarkerJump();
  }
}

void MapWindow::OnLocationStartLoad(const std::string& location) {
  loadingLocation = location;
  Close();
}

void MapWindow::OnClose() {
  for (const auto& element : locationsElements) element->OnClose();
}

// --- For tutorials

MapWindow::Step::Step(bool canPass, std::vector<std::string> destinations)
    : WindowedTutorialStep(PREFAB_PATH, {.canPass = canPass}), destinations(std::move(destinations)) {}

void MapWindow::Step::OnStartWindowStep() {
  Atlas().markerAnimationEnabled = false;
  for (const auto& element : Atlas().locationsElements) {
    if (!std::ranges::count(destinations, element->Location())) continue;
    blinking_.emplace_back(element)->MakeBlinking();
    taps_.push_back(element->OnClicked.Add(this, &Step::OnClickLocation));
    UILock->UnlockChild(element->Object());
    if (destinations.size() == 1) PointAt(*element);
  }
  if (destinations.size() > 1 && CanPass) UILock->UnlockChild(Atlas().closeButton->Object());
}

void MapWindow::Step::PointAt(LocationElement& element) {
  CreateHole().SetTo(*element.Object().FindBelow<Button>(), {.canPass = CanPass, .sizeScale = 2});
}

// The journey begins only when the server has answered, and by then the window has gone.
void MapWindow::Step::OnClickLocation(LocationElement& element) {
  if (element.State() != LocationState::CanBeVisited) return EndCurrentTutorial();
  OpenedTooltip& tooltip = dynamic_cast<OpenedTooltip&>(*element.Tooltip);
  Button& travel = *tooltip.button;
  const Ptr<Tie> closing = tooltip.OnDestroyed.Add(this, [this, place = Ref(element)] {
    InNextFrame(this, [this, place] { OnBubbleClosed(place); });  // there is none when the whole game ends
  });
  taps_.push_back(tooltip.OnSetOut.Add(this, [this, closing, location = element.Location()] {
    closing->Cut();
    if (window && location != TheMap().CurrentLocation->Id) Atlas().loadingLocation = location;
  }));
  RebuildLayout();
  CreateHole().SetTo(travel, {.side = 180, .canPass = CanPass});  // the place's name stands above it
  UILock->UnlockChild(travel.Object());
}

// By a tap beside its button, which would leave the arrow pointing at nothing: the way begins anew.
void MapWindow::Step::OnBubbleClosed(const Ref<LocationElement>& place) {
  if (!place || !window || window->State() != WindowState::Opened) return;
  DeactivateHole();
  if (destinations.size() == 1) PointAt(*place);
}

void MapWindow::Step::OnStepInterruptedByWindowClose() {
  if (std::ranges::count(destinations, Atlas().loadingLocation)) return Finish();
  EndCurrentTutorial();
}

void MapWindow::Step::OnEndStep() {
  for (const auto& tap : taps_) tap->Cut();
  for (const auto& element : blinking_) {
    if (element) element->StopBlinking();
  }
  if (window) Atlas().markerAnimationEnabled = true;
  WindowedTutorialStep::OnEndStep();
}

}  // namespace Ostrel
