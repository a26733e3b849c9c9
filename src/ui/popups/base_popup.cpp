/*
 * Ties a view's show and hide events to the popup stack and the two HUDs. Show and Hide only
 * decide whether the view moves or changes at once, and then call it. Its events do the rest: they
 * push or pop the stack and call OnStartShow or OnStartHide, which report to the HUDs.
 */
#include "ui/popups/base_popup.h"

#include "core/helpers/debug.h"
#include "platform/object/described.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(BasePopup) {
  BASE(Component);
  FIELDS(_useStack, _useBackButton, _topUIType);
  OPERATIONS(Close);
}

void BasePopup::OnInjected() {
  // The view and its handlers come first, so that a derived Construct can already use View.
  ConstructBase();
  Construct();
}

void BasePopup::ConstructBase() {
  View = Object().Find<UIView>();
  // Outside the stack no handler is added, so the view's events don't reach isShown or the HUDs.
  if (!_useStack || !View) return;
  View->OnShowStart.Add(this, [this] {
    if (_viewManager) _viewManager->Push(*View);
    Object().MoveLast();
    OnStartShow();
  });
  View->OnHideStart.Add(this, [this] {
    if (_viewManager) _viewManager->Pop(*View);
    OnStartHide();
  });
  View->OnShowEnd.Add(this, [this] { OnFinishedShow(); });
  View->OnHideEnd.Add(this, [this] { OnFinishedHide(); });
}

// The first popup moves in, one over others is there at once.
void BasePopup::Show(bool instantAction, const ViewArguments&) {
  if (IsOpen()) return;
  // The view is pushed only when it starts to show, so this popup is not counted yet.
  const bool isOverOthers = _viewManager && !_viewManager->IsEmpty();
  View->Show(instantAction || (isOverOthers && !UIViewController::CheckCantInstant(View->ViewName())));
}

bool BasePopup::IsGone(std::string_view error) const {
  if (IsOpen()) return false;
  Debug::LogErrorFormat("{} / {} / IsHidden: {}, IsHiding: {}, activeSelf: {}", error, Object().Name(),
                        View->IsHidden(), View->IsHiding(), Object().IsSwitchedOn());
  return true;
}

void BasePopup::Hide(bool instantAction) {
  if (IsGone("UI Hide 错误")) return;
  // This popup is still on the stack here, hence more than 1: a count of 2 means one other popup.
  const bool hasOthersBelow = _viewManager && _viewManager->GetStackCount() > 1;
  View->Hide(instantAction || (hasOthersBelow && !UIViewController::CheckCantInstant(View->ViewName())));
}

void BasePopup::Close() {
  if (IsOpen() && CanHide()) Hide();
}

void BasePopup::HideForce() {
  if (!IsGone("UI HideForce 错误")) View->Hide(true);
  // Also runs when the popup was already gone, so that no entry stays behind.
  if (_viewManager) _viewManager->Remove(*View);
}

void BasePopup::ClearStack() {
  if (_viewManager) _viewManager->ClearStack();
}

// While the shop is open, the top HUD stays as the shop wants it.
bool BasePopup::IsPushingTop() const {
  return !UIViewController::CheckView("Shop") || View->ViewName() == "Shop";
}

void BasePopup::OnStartShow() {
  isShown = true;
  const std::string name = View->ViewName();
  if (TopHudController::Instance && IsPushingTop()) TopHudController::Instance->Push(name, _topUIType);
  if (LobbyUIController::Instance) LobbyUIController::Instance->Push(name, LobbyBtnType::Default);
}

void BasePopup::OnStartHide() {
  // A hide without a show before it, or a second one, must not pop the HUDs.
  if (!std::exchange(isShown, false)) return;
  const std::string name = View->ViewName();
  if (TopHudController::Instance) TopHudController::Instance->Pop(name);
  if (LobbyUIController::Instance) LobbyUIController::Instance->Pop(name);
}

}  // namespace Vestra
