/*
 * Switches the HUD's panels to suit the window in front and decides when the lobby's canvas may be
 * seen. A change of the active window goes through StateFor and SetState to the virtual
 * OnStateChange, which derived HUDs extend and which ends in CheckEditorModeChange. Subscriptions
 * handed to UntilClose last until OnClose cuts them. The rest moves groups of animated elements
 * with one callback at the end and shows a bubble for new mail.
 */
#include "city/hud/panels/hud_base.h"

#include "city/config/languages/localization.h"
#include "city/hud/panels/hud_anim_element.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/map_object.h"
#include "city/profile/profile_controller.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/windows/social_window.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/base_window.h"
#include "city/windows/tooltips/tooltip_message.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Ostrel {

using namespace platform;

using Vestra::LobbyUIController;

DESCRIBE(HudBase) {
  BASE(Component);
  FIELDS(TopPanel, BottomPanel, AnimationElements, AnimationElementsClose, hideInEditor, hideWhileInHand,
         mailTooltipMessageController);
  OPERATIONS(OpenWarehouse);
}

namespace {

// What opens above a window with a purse of its own must not bring back the HUD's purse behind that one.
HudState StateFor(const Ref<BaseWindow>& front) {
  // With no window in front the whole HUD is shown.
  if (!front) return HudState::Show;
  // The children include the front window itself. If the front asks for OnlyTopNoExp while a
  // window beside it is open with Hide, the answer is Hide.
  for (const Ptr<SceneObject>& beside : front->Object().Parent()->Children()) {
    const auto window = beside->Find<BaseWindow>();
    const bool isOpen =
        window && (window->State() == WindowState::Opening || window->State() == WindowState::Opened);
    if (isOpen && window->HudState == HudState::Hide) return HudState::Hide;
  }
  // A front window that is neither opening nor opened is passed over by the loop, but its own wish
  // still counts here.
  return front->HudState;
}

}  // namespace

void HudBase::Init() {
  // A repeated Show does nothing after this, because SetState returns early on an equal state.
  state_ = HudState::Show;
  UntilClose(TheWindows().OnActiveWindowChanged.Add(
      this, [this](const Ref<BaseWindow>& window) { SetState(StateFor(window)); }));
  const ProfileController& player = TheProfile();
  UntilClose(player.RequestMessagesManager->OnNewMessage.Add(this, &HudBase::ShowMailTooltip));
  UntilClose(player.GiftMessagesManager->OnNewMessage.Add(this, &HudBase::ShowMailTooltip));
}

void HudBase::OnClose() {
  // The exchange empties the list before the first Cut, so a second OnClose finds nothing left to
  // cut.
  for (const Ptr<Tie>& subscription : std::exchange(whileOpen_, {})) subscription->Cut();
}

void HudBase::SetState(Ostrel::HudState hudState) {
  if (hudState == state_) return;
  // The handler runs before state_ changes, so an override that calls HudState() still gets the
  // old state.
  OnStateChange(hudState);
  state_ = hudState;
}

void HudBase::OnStateChange(Ostrel::HudState newHudState) {
  // Any state but Hide keeps the top panel, while the bottom one needs Show; OnlyTopNoExp
  // therefore leaves just the top.
  TopPanel->SetActive(newHudState != HudState::Hide);
  BottomPanel->SetActive(newHudState == HudState::Show);
  CheckEditorModeChange();
}

void HudBase::CheckEditorModeChange() {
  for (const Ref<SceneObject>& object : hideInEditor) object->SetActive(!isEditorMode);
  // The merge game's buttons stand above what the map offers, and would cover its prices.
  const auto tooltips = TooltipController::Instance ? TooltipController::Instance->ActionTooltipController
                                                    : Ptr<ActionTooltipController>();
  if (LobbyUIController::Instance)
    LobbyUIController::Instance->ShowCanvas(!isEditorMode && !isInHand_ &&
                                            !(tooltips && tooltips->IsAnyShown()) &&
                                            !UIController::Instance->IsFriend());
}

void HudBase::MakeWay(bool isInHand) {
  // This has to be set before CheckEditorModeChange below, which reads it for the lobby's canvas.
  isInHand_ = isInHand;
  for (const Ref<SceneObject>& part : hideWhileInHand) {
    // The parts stay active and are changed through their group, so their own active flag, which
    // other code may set, is left alone.
    CanvasGroup& group = part->FindOrAdd<CanvasGroup>();
    group.SetAlpha(isInHand ? 0 : 1);
    group.SetBlocksTouches(!isInHand);
  }
  CheckEditorModeChange();
}

void HudBase::OpenWarehouseCheat() {
  TheWindows().AddWindowToQueue("Prefabs/UI/Windows/Warehouse/WarehouseWindow");
}

void HudBase::Appear(const Elements& elements, bool isAppear, Vestra::Callback<bool> endCallback) {
  Ref<HUDAnimElement> slowest;
  for (const Ref<HUDAnimElement>& element : elements) {
    // The comparison is strict and starts from 0: of ends at 0.2, 0.5 and 0.5 seconds the first
    // 0.5 is kept, and an element ending at 0 is not chosen.
    if (element->EndSec() > (slowest ? slowest->EndSec() : 0)) slowest = element;
    if (isAppear) {
      element->Show(false);
    } else {
      element->Hide(false);
    }
  }
  if (const auto lobby = LobbyUIController::Instance; lobby && isAppear) {
    lobby->Hide(0.3f);
  } else if (lobby && !TheTutorials().IsActive()) {  // they would stand above its mask
    lobby->Show(Vestra::LobbyBtnType::Default, 0);
  }
  // With an empty list, or one where no end is above 0, nothing would report back, so the callback
  // runs at once.
  if (!slowest) return endCallback(isAppear);
  slowest->SetCallback({this, [endCallback, isAppear] { endCallback(isAppear); }});
}

bool HudBase::MayShowBubbleAbout(std::string_view window) const {
  // No bubble while the HUD is inactive, in building mode, or when the window it would lead to is
  // already queued or open.
  return IsActive() && MapInput().InputMode() != InputMode::Building &&
         !TheWindows().IsWindowInQueueOrOpen(window);
}

void HudBase::ShowMailTooltip() {
  if (!MayShowBubbleAbout(WindowPaths::Social)) return;
  TooltipMessage::Data bubble;
  bubble.Text = Localization::Loc("#NEW_MESSAGE");
  bubble.Callback = {this, [] { SocialWindow::AddToQueue(SocialWindow::Tab::Mail); }};
  bubble.HideAfterDelay = bubble.VibrationEnabled = true;
  mailTooltipMessageController->Show(bubble);
}

}  // namespace Ostrel
