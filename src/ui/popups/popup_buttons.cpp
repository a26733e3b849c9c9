/*
 * Connects clicks in popups and screens with the view controller. Closing goes through the popup
 * where there is one, since it may refuse, and otherwise straight to the view. Opening goes by the
 * view's name, and one button just empties the stack. Apart from the pointer click, which needs no
 * button, the click handlers are set up only if the object has one.
 */
#include "ui/popups/popup_buttons.h"

#include "core/reactive/click_streams.h"
#include "merge/city_link.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "ui/popups/base_popup.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ButtonHidePopup) { BASE(Component); }
DESCRIBE(ShowViewButton) {
  BASE(Component);
  FIELDS(_name, _hideAll);
}
DESCRIBE(ShowViewOnPointerClick) {
  BASE(Component);
  FIELDS(_name);
}
DESCRIBE(ClearUIStackButton) { BASE(Component); }

// --- Closes its popup

void ButtonHidePopup::OnWake() {
  button_ = Object().Find<Button>();
  view_ = Object().Find<UIView>();
  popup_ = Object().Find<BasePopup>();
  if (button_) ValuesOf(button_->OnClick, *button_).OncePer(0.5f).Subscribe(this, [this] { Click(); });
}

void ButtonHidePopup::Click() {
  if (!popup_) return view_->Hide();
  if (popup_->CanHide()) popup_->Hide();
}

void ButtonHidePopup::OnEnable() { Release().WhileActive(this); }

Task<> ButtonHidePopup::Release() {
  if (!button_) co_return;
  // Each enabling starts this anew, so a popup that is shown again also holds its button for 0.75
  // s.
  button_->SetInteractable(false);
  co_await Seconds(ReleaseTime);
  button_->SetInteractable(true);
}

// --- Open others

void ShowViewButton::OnStart() {
  const auto button = Object().Find<Button>();
  if (!button) return;
  UniRxAssistant::OnClickSoundAsObservable(*button, 0.25f).Subscribe(this, [this] {
    // First the others go, then the new one comes: the other way round, HideAll would close it as
    // well.
    if (_hideAll && UIViewController::Instance) UIViewController::Instance->HideAll();
    UIViewController::ShowView(_name);
  });
}

void ShowViewOnPointerClick::OnStart() {
  ComponentObservableTriggerExtensions::OnPointerClickAsObservable(*this).Subscribe(this,
                                                                                    [this] { Click(); });
}

// The player's level is told on his page in the city's book.
void ShowViewOnPointerClick::Click() {
  // A pointer click is no button click, so a disabled control has to be asked for here.
  const auto control = Object().Find<Selectable>();
  if (control && !control->IsInteractable()) return;
  if (GameSoundController::Instance) GameSoundController::Instance->PlaySfx(SFX::xu_changjiande_dianji);
  // The sound has been played by now, so a touch is heard even if the view is open already and
  // nothing more happens.
  if (UIViewController::CheckView(_name)) return;
  if (_name == "PlayerLevel") return CityLink::OpenPlayersPage();
  UIViewController::ShowView(_name);
}

void ClearUIStackButton::OnStart() {
  const auto button = Object().Find<Button>();
  if (!button) return;
  button->OnClick.Add(this, [] {
    if (UIViewController::Instance) UIViewController::Instance->ClearStack();
  });
}

}  // namespace Vestra
