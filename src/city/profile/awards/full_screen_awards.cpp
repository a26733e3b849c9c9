/*
 * Shows single awards large, one after another, and hands each over when its view is gone.
 * AddAward shows an award, queues it or, while a location loads, gives it at once. The end of a
 * view leads to OnViewDestroyed, which gives the award and tries the next in the queue; the
 * closing of the last window tries it too. An opening window or a starting load ends the current
 * view early.
 */
#include "city/profile/awards/full_screen_awards.h"

#include "city/hud/awards/full_screen_award_view.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"

namespace Ostrel {

using namespace platform;

void FullScreenResourceAward::GiveAward(bool isInstant, std::optional<Vector3> position) {
  if (isInstant) return TheProfile().AddResource(*Resource);
  if (Resource->Count() > 1) {
    AwardController::Instance->GiveAwards({Resource});
    return;
  }
  if (position) {
    // The view stands on the canvas but the award flies over the map, so the point is converted
    // and then laid on the plane z = 0.
    position = MapUtils::MakeWorldFromCanvas(*position);
    position->z = 0;
  }
  AwardController::Instance->GiveSingleAward(Resource, position);
}

void FullScreenStickerAward::GiveAward(bool isInstant, std::optional<Vector3>) {
  if (isInstant) return TheStickerbook().AddSticker(StickerId);
  AwardController::Instance->GiveStickerAward(StickerId);
}

FullScreenAwardController::FullScreenAwardController() {
  using Self = FullScreenAwardController;
  TheWindows().OnLastWindowClosed.Add(this, &Self::TryShowNext);
  TheWindows().OnWindowOpeningStart.Add(this, &Self::OnWindowOpeningStart);
  FriendProfileController::Instance->OnLoadingStarted.Add(this, &Self::OnLocationStartLoad);
  TheMap().OnLocationStartLoad.Add(this, &Self::OnLocationStartLoad);
  TheMap().OnLocationLoaded.Add(this, &Self::OnLocationLoaded);
}

void FullScreenAwardController::AddAward(Ptr<IFullScreenAward> award) {
  if (isLocationLoading) return GiveAward(*award, {});
  // The queue is not looked at here, so an award with AllowOverWindow can overtake those that wait
  // for the windows.
  if (!MayShow(*award)) return queue.push_back(std::move(award));
  CreateView(std::move(award));
}

bool FullScreenAwardController::MayShow(const IFullScreenAward& award) const {
  return !currentView && (award.AllowOverWindow || !TheWindows().IsAnyWindowInQueueOrOpen());
}

// One that must wait for the windows holds back those behind it.
void FullScreenAwardController::TryShowNext() {
  if (isLocationLoading || queue.empty() || !MayShow(*queue.front())) return;
  const Ptr<IFullScreenAward> next = queue.front();
  queue.erase(queue.begin());
  CreateView(next);
}

void FullScreenAwardController::CreateView(Ptr<IFullScreenAward> award) {
  currentView = FullScreenAwardView::Create(std::move(award), TheWindows().IsAnyWindowInQueueOrOpen());
  currentView->OnDestroyed.Add(this, &FullScreenAwardController::OnViewDestroyed);
}

// The view lets go first: giving may open a window or begin a journey, and both would end it again.
void FullScreenAwardController::OnViewDestroyed() {
  const Ptr<FullScreenAwardView> view = std::exchange(currentView, nullptr);
  if (!view) return;
  GiveAward(*view->Award(), view->Object().Position());
  TryShowNext();
}

void FullScreenAwardController::GiveAward(IFullScreenAward& award, std::optional<Vector3> position) {
  award.GiveAward(isLocationLoading || TheWindows().IsAnyWindowOpen(), position);
  // The flag is read again after the giving, which may itself have begun a load.
  award.OnComplete(isLocationLoading);
}

void FullScreenAwardController::OnWindowOpeningStart() {
  if (currentView) currentView->Destroy();
}

void FullScreenAwardController::OnLocationStartLoad() {
  // Set before anything is given, so that awards go out instantly and TryShowNext brings up no new
  // view.
  isLocationLoading = true;
  if (currentView) currentView->Destroy();
  // The queue is emptied before the loop, so an award that leads to another while it is given
  // cannot disturb the iteration. Two events lead here, and a second call finds nothing left to
  // give.
  for (const auto& award : std::exchange(queue, {})) GiveAward(*award, {});
}

}  // namespace Ostrel
