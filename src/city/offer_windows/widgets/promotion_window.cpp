/*
 * Binds a window to a promotion for as long as it is open. Init starts the promotion if the window
 * wants that, lets the subclass fill itself, and then follows the status; each change either
 * closes the window or updates the countdown and calls Refresh.
 */
#include "city/offer_windows/widgets/promotion_window.h"

#include "city/config/languages/localization_component.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PromotionWindow) {
  BASE(BaseWindow);
  FIELDS(title, timer, timerPanel);
}

void PromotionWindow::Init(const Ptr<Promotion>& data) {
  promotion = data;
  if (StartsPromotion()) promotion->StartIfShown();
  if (title && !promotion->HeaderKey.empty()) title->SetAsLangKey(promotion->HeaderKey);
  // Leaves before Fill and before the subscription, so a subclass gets neither hook for a
  // promotion that is over.
  if (promotion->HasEnded()) return Close();
  Fill();
  promotion->OnStatusChanged.Add(this, &PromotionWindow::OnPromotionStatusChanged);
  // Called by hand for the first countdown and the first Refresh, which must come after Fill.
  OnPromotionStatusChanged();
}

void PromotionWindow::Queue(std::string_view path, Ptr<Promotion> promotion) {
  // Compares the path alone: a second promotion with the same path is not queued while the first
  // one waits or is open.
  if (!TheWindows().IsWindowInQueueOrOpen(path)) TheWindows().AddWindowToQueue(path, std::move(promotion));
}

void PromotionWindow::OnPromotionStatusChanged() {
  if (promotion->HasEnded() && (promotion->Status() == PromotionStatus::finished || ClosesOnFailure()))
    return Close();
  const auto time = promotion->Timer();
  if (timerPanel) timerPanel->SetActive(static_cast<bool>(time));
  if (timer && time) timer->SetTimer(*time);
  Refresh();
}

Ref<SceneObject> PromotionWindow::ShowContent(std::string_view name, SceneObject& parent) const {
  return ResourcesManagerExt::TryInstantiatePrefab(
      *ResourcesManager::Instance, PromotionUiPathsResolver::GetContentResourcePath(promotion->Type, name),
      &parent);
}

}  // namespace Ostrel
